#include <cstdlib>

#include "benchmark/bench.h"
#include "platform/ui/forms.h"
#include "wordproc/engine/editing/bench/editing_benchmarks.h"
#include "wordproc/formats/formats.h"

namespace quillbox::wp {
namespace {

constexpr TSize kWindow{900, 700};

// A heading, a table row and paragraphs with bold and italic words; each page has some of all.
std::string RtfOfPages(int pages) {
  constexpr int kParagraphsOnAPage = 7;
  const std::string sentence =
      "The answers were {\\b read twice} and sorted into the {\\i categories} that the two coders had agreed on. ";
  std::string rtf = "{\\rtf1\\ansi\\deff0{\\fonttbl{\\f0 Times New Roman;}{\\f1 Arial;}}";
  for (int page = 0; page < pages; ++page) {
    rtf += "\\pard\\plain\\sb240\\sa120\\f1\\fs28\\b Interview " + std::to_string(page + 1) + "\\par\n";
    rtf += "\\pard\\plain\\trowd\\cellx3000\\cellx8000\\intbl\\fs20 Speaker\\cell " + sentence + "\\cell\\row\n";
    for (int par = 0; par < kParagraphsOnAPage; ++par)
      rtf += "\\pard\\plain\\qj\\sa120\\fs24 " + sentence + sentence + sentence + sentence + sentence + "\\par\n";
  }
  return rtf + "}";
}

// The least that any reader must do.
std::string WithoutControlWords(std::string_view rtf) {
  std::string text;
  text.reserve(rtf.size());
  for (size_t i = 0; i < rtf.size();) {
    const char c = rtf[i++];
    if (c == '\\')
      while (i < rtf.size() && std::isalnum(static_cast<unsigned char>(rtf[i]))) ++i;
    else if (c != '{' && c != '}')
      text += c;
  }
  return text;
}

std::unique_ptr<TWPRTFTextPaint> LaidOut(const std::string& rtf) {
  auto engine = std::make_unique<TWPRTFTextPaint>();
  engine->View.SetWindowSize(kWindow);
  TMemoryStream stream(rtf);
  if (engine->Text.Io.LoadFromStream(stream) != IoResult::Ok) throw Exception("The text cannot be read");
  bench::Keep(engine->Layout.PageCount());
  return engine;
}

void PaintTheMiddle(TWPRTFTextPaint& engine, TBitmap& screen) {
  const int middle = engine.Layout.GetTextHeight() / 2;
  for (int step = 0; step < 20; ++step) {
    engine.View.ScrollTo(0, middle + 16 * (step - 10));
    engine.Painter.PaintWindow(screen.Canvas());
  }
}

int Run() {
  RegisterFormats();
  bench::Group group("layout");
  const std::string rtf = RtfOfPages(300);
  const auto many = LaidOut(rtf), few = LaidOut(RtfOfPages(3));
  if (many->Layout.PageCount() < 300) throw Exception("The text has fewer than 300 pages");
  group.Ratio(
      "reading and laying out 300 pages / a bare pass", 20, [&] { bench::Keep(WithoutControlWords(rtf)); },
      [&] { LaidOut(rtf); });
  TBitmap screen(kWindow.cx, kWindow.cy);
  group.Ratio(
      "a screen painted in 300 pages / in 3", 2, [&] { PaintTheMiddle(*few, screen); },
      [&] { PaintTheMiddle(*many, screen); });
  RunEditingBenchmarks(group);
  return group.Finish();
}

}  // namespace
}  // namespace quillbox::wp

int main(int argc, char** argv) {
  setenv("QT_QPA_PLATFORM", "offscreen", 1);
  const quillbox::TApplication application(argc, argv);
  return quillbox::wp::Run();
}
