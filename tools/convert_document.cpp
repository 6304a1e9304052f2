// convert_document IN OUT
//
// Converts between .rtf, .htm or .html, and .txt (in UTF-8), as the extensions say; or prints
// the pages to a .pdf file.
#include <cstdio>
#include <cstdlib>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/ui/forms.h"
#include "wordproc/document/io/format_choice.h"
#include "wordproc/document/objects/entries.h"
#include "wordproc/engine/objects/object_classes.h"
#include "wordproc/engine/paint/print_layout.h"
#include "wordproc/formats/formats.h"
#include "wordproc/formats/text/text_writer.h"

namespace quillbox::wp {
namespace {

TextFormat FormatOf(const std::string& name) {
  const std::string extension = LowerCase(ExtractFileExt(name));
  if (extension == ".rtf") return TextFormat::Rtf;
  if (extension == ".htm" || extension == ".html") return TextFormat::Html;
  if (extension == ".txt") return TextFormat::Plain;
  throw Exception(name + ": the name must end in .rtf, .htm, .html or .txt.");
}

void SaveAsUtf8(TWPRTFText& text, const std::string& name) {
  SaveFile(name, [&](TStream& stream) {
    TWPTextWriter writer;
    writer.WriteUtf8 = true;
    if (text.Io.WriteWithWriter(stream, writer) != IoResult::Ok)
      throw EWriteError("Cannot write to file " + name + "!");
  });
}

void Load(TWPRTFText& text, const std::string& source) {
  UseFileSettings(text);
  text.Events.OnTextObjectCheck = [&text](TObject*, ObjectPtr& object, bool&) {
    IgnoringErrors([&] { LoadLinkedFile(text, *object); });
  };
  if (FormatOf(source) == TextFormat::Rtf && SniffFormat(ReadFile(source)) != TextFormat::Rtf)
    throw EReadError(source + " is no RTF document.");
  if (OpenDocumentFile(text, source) != IoResult::Ok)
    throw EReadError("Cannot read " + source + ". " + text.Io.LastErrorMessage);
}

void Convert(const std::string& source, const std::string& target) {
  const TextFormat to = FormatOf(target);
  TWPRTFText text;
  Load(text, source);
  if (to == TextFormat::Plain)
    SaveAsUtf8(text, target);
  else
    text.Io.SaveToFile(target);
}

// To paper, or to a page for a browser, which gets drawings as bitmaps.
void Draw(const std::string& source, const std::string& target, bool on_paper) {
  RegisterObjectClasses();
  TWPRTFTextPaint engine;
  engine.View.SetPaintMode({PaintMode::NoCanvas});
  Load(engine.Text, source);
  on_paper ? PrintToPdf(engine, target) : engine.Text.Io.SaveToFile(target);
}

}  // namespace
}  // namespace quillbox::wp

int main(int argc, char** argv) try {
  using namespace quillbox;
  if (argc != 3) {
    std::fprintf(stderr, "usage: convert_document IN OUT    (.rtf, .htm, .html or .txt; OUT also .pdf)\n");
    return 2;
  }
  const std::string source = NameFromSystem(argv[1]), target = NameFromSystem(argv[2]);
  const bool on_paper = LowerCase(ExtractFileExt(target)) == ".pdf";
  if (!on_paper && wp::FormatOf(target) != wp::TextFormat::Html) {
    wp::Convert(source, target);
    return 0;
  }
  setenv("QT_QPA_PLATFORM", "offscreen", 1);  // fonts are needed, a display is not
  const TApplication application(argc, argv);
  wp::Draw(source, target, on_paper);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "convert_document: %s\n", quillbox::AnsiToUtf8(error.what()).c_str());
  return 1;
}
