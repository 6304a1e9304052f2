#include "benchmark/bench.h"
#include "platform/ui/forms.h"
#include "platform/ui/testing.h"
#include "wordproc/ui/rich_text/rich_text.h"
#include "wordproc/ui/ruler/ruler.h"
#include "wordproc/ui/toolbar/tool_bar.h"

namespace quillbox::wp {
namespace {

constexpr int kContexts = 50'000;
constexpr int kKeys = 200;

// An editor of whole pages under toolbar and ruler, as the report window has it.
class Window : public TForm {
 public:
  Window() {
    SetClientSize(900, 700);
    auto* tool_bar = Make<TWPToolBar>(this);
    auto* ruler = Make<TWPRuler>(this);
    tool_bar->SetAlign(alTop);
    ruler->SetAlign(alTop);
    editor.SetAlign(alClient);
    editor.Display.SetLayoutMode(wplayFullLayout);
    editor.Tools.SetWPToolBar(tool_bar);
    editor.Tools.SetWPRuler(ruler);
    Show();
    editor.SetFocus();
    testing::ProcessEvents();
  }

  // Each is a line that names the case, and a paragraph with its keyword in bold.
  void AppendContexts(int count) {
    static const std::u16string side =
        u"when we moved to the coast the children had to change schools twice and nobody had told us that it "
        u"would take so long to find our feet again ";
    TParProps plain;
    plain.Mask = {ParProp::ByMask};
    plain.Attr = editor.GetCurrentAttr();
    TParProps bold = plain;
    bold.Attr.Style.Add(afsBold);
    plain.Text = side;
    for (int i = 0; i < count; ++i) {
      bold.Text = u"[Case #1234  AGE = 47  REGION = north]";
      editor.AppendParagraph(bold);
      editor.AppendParagraph(plain);
      bold.Text = u"family ";
      editor.AppendText(bold);
      editor.AppendText(plain);
    }
    editor.SetCursorPosition(0);
  }

  void FillPages(int pages) {
    while (editor.Engine().Layout.PageCount() < pages) {
      const BulkUpdate bulk(editor);
      editor.SetCurrentParagraph(editor.Document().Body().Last());
      AppendContexts(pages * 2);
    }
    editor.SetCursorPosition(editor.Document().Body().At(editor.Document().ParCount() / 2 | 1)->Start() + 20);
    testing::ProcessEvents();
  }

  // With all that follows: layout, painting, toolbar and ruler.
  void PressKeys() {
    for (int i = 0; i < kKeys; ++i) testing::PressKey(editor, i % 2 == 0 ? int{'X'} : int{vkBack});
  }

  TWPRichText& editor = *Make<TWPRichText>(this);
};

// From the first paragraph appended until the first page is on the screen.
double FirstPageAgainstAppending() {
  std::vector<double> ratios;
  Window window;
  for (int run = 0; run < 7; ++run) {
    window.editor.Clear();
    window.editor.BeginBulkUpdate();
    const double appending = bench::Seconds([&] { window.AppendContexts(kContexts); });
    const double showing = bench::Seconds([&] {
      window.editor.EndBulkUpdate();
      window.editor.Repaint();
    });
    ratios.push_back((appending + showing) / appending);
  }
  std::sort(ratios.begin(), ratios.end());
  return ratios[ratios.size() / 2];
}

}  // namespace
}  // namespace quillbox::wp

int main(int argc, char** argv) {
  using namespace quillbox;
  TApplication app(argc, argv);
  bench::Group group("editor");
  group.Value("first page of 50,000 contexts / appending them", wp::FirstPageAgainstAppending(), 3);
  wp::Window few, many;
  few.FillPages(3);
  many.FillPages(300);
  const auto press_keys = [](wp::Window& window) {
    window.Show();
    window.editor.SetFocus();
    testing::ProcessEvents();
    window.PressKeys();
  };
  group.Ratio(
      "a key in 300 pages / in 3, with toolbar and ruler", 2, [&] { press_keys(few); }, [&] { press_keys(many); });
  return group.Finish();
}
