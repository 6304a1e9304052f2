#include "wordproc/ui/dialogs/page_dialog.h"

#include "wordproc/document/defs/published.h"
#include "wordproc/ui/base/context.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

void SetPage(TWPCustomRichText& editor, const PageBlock& page) {
  TWPRTFText& text = editor.Document();
  if (page == text.Header.Page) return;
  {
    const SeparateStep step(text, UndoAction::ChangePage);
    text.History.SaveUndo(text.Cursor.par, SnapshotKind::PageLayout);
    text.Header.BeginUpdate();
    text.Header.SetLandscape(page.Landscape);  // first: it exchanges the sizes
    text.Header.SetPageWidth(page.Landscape ? page.Height : page.Width);
    text.Header.SetPageHeight(page.Landscape ? page.Width : page.Height);
    text.Header.Page = page;
    text.Header.EndUpdate();
  }
  editor.KeepCursorVisible();
  editor.Changed();
}

}  // namespace

const ClassInfo& TWPPagePropDlg::Info() {
  static const ClassInfo info = ClassTable<TWPPagePropDlg>("TWPPagePropDlg", TWPCustomAttrDlg::Info())
                                    .Field("UpdatePrinter", &TWPPagePropDlg::UpdatePrinter, false)
                                    .Set("Options", ValueNames<TWPPagePropOption>(), &TWPPagePropDlg::Options);
  return info;
}

bool TWPPagePropDlg::Execute() {
  const TRef<TWPCustomRichText> editor = GetActiveRichText(GetEditBox());
  if (!editor || !MayExecute()) return false;
  auto* window = new TWPPageProp(this, editor->GetHeader(), editor->PrintParameter(), Options);
  const ScopeExit release([window] { window->Free(); });
  if (!HookAllows(*window) || window->ShowModal() != mrOk || !editor) return false;
  SetPage(*editor, window->Page());
  if (UpdatePrinter) window->ApplyToPrinter();
  return true;
}

}  // namespace quillbox::wp
