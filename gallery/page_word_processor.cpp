#include "gallery/pages.h"
#include "wordproc/ui/dialogs/page_dialog.h"
#include "wordproc/ui/rich_text/rich_text.h"
#include "wordproc/ui/ruler/ruler.h"
#include "wordproc/ui/toolbar/tool_bar.h"

namespace quillbox {
namespace {

using namespace wp;

constexpr const char* kLetter =
    R"({\rtf1\ansi\deff0{\fonttbl{\f0 Arial;}}{\colortbl;\red0\green0\blue128;})"
    R"({\stylesheet{\s0 Normal;}{\s1\b\fs32\sa120 Heading;}}\margl1134\margr1134\margt850)"
    R"(\pard\fi360\li360\ri720\tx3690\tqr\tx6520\tqdec\tx7650\sa200\fs20 Answers to the question:\tab first wave)"
    R"(\tab spring\tab 12.5\par)"
    R"(\pard\s1\b\fs32\sa120 What people like about the neighbourhood\par)"
    R"(\pard\plain\fs20\qj\sa120 The {\b\cf1 park}, above all. My neighbours walk their dogs there in the morning, )"
    R"(and the children play until dark. The {\i market on Saturdays} is {\ul lovely} too, though the traffic gets )"
    R"(worse every year.\par)"
    R"(\trowd\clbrdrt\brdrs\clbrdrl\brdrs\clbrdrb\brdrs\clbrdrr\brdrs\cellx3000)"
    R"(\clbrdrt\brdrs\clbrdrl\brdrs\clbrdrb\brdrs\clbrdrr\brdrs\cellx6000\pard\intbl\b Word\cell Cases\b0\cell\row )"
    R"(\pard\intbl park\cell 41\cell\row\pard\par})";

template <class Set>
Set All() {
  return Set::FromBits(~0U);
}

}  // namespace

void AddWordProcessorPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Word processor");
  auto* frame = Make<TPanel>(page);
  frame->SetStretch(1);
  frame->SetBorderStyle(bsSingle);

  auto* bar = Make<TWPToolBar>(frame);
  bar->SetAlign(alTop);
  bar->SetBevels({esNone, esNone, 1, {wplBottom}});
  bar->SetLook({.WidthBetweenGroups = 8});
  bar->SetListBoxes(All<TwpTbListboxen>());
  bar->SetListOptions({.ShowFont = true});
  bar->SetIcons({All<TwpTbIcons>(), All<TwpTbIcons2>(), All<TwpTbIcons3>(), All<TwpTbIcons4>(), All<TwpTbIcons5>(),
                 All<TwpTbIcons6>()});
  auto* ruler = Make<TWPRuler>(frame);
  ruler->SetAlign(alTop);

  auto* editor = Make<TWPRichText>(frame);
  editor->SetAlign(alClient);
  editor->SetEditOptions(editor->GetEditOptions() | TWPEditOptions{wpActivateRedo, wpActivateRedoHotkey});
  editor->Display.SetLayoutMode(wplayFullLayout);
  editor->Document().ProtectedProp = {ppProtected, ppParProtected};  // or their two buttons would only mark
  editor->SetText(kLetter);
  editor->SetCursorPosition(0);
  editor->SetModified(false);
  editor->Tools.SetWPToolBar(bar);
  editor->Tools.SetWPRuler(ruler);

  auto* page_setup = new TWPPagePropDlg(frame);
  page_setup->SetEditBox(editor);
  Make<TSpeedButton>(bar, "Page layout...")->OnClick = [page_setup](TObject*) { page_setup->Execute(); };
  Make<TSpeedButton>(bar, "Print...")->OnClick = [editor](TObject*) { editor->Commands.PrintDialog(); };
}

}  // namespace quillbox
