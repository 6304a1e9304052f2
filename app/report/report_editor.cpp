#include "app/report/report_editor.h"

#include <algorithm>
#include <utility>

#include "app/case_editor/coded_text.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/find_dialogs.h"
#include "platform/ui/printers.h"
#include "wordproc/document/edit/removal.h"
#include "wordproc/formats/formats.h"
#include "wordproc/ui/base/context.h"

namespace quillbox {

using namespace wp;

namespace {

constexpr int kLeastGap = 8;  // pixels beside the sheet
constexpr double kTenthMillimetresPerCm = 100;

void EraseBookmarks(TWPRTFText& text, ParChain& chain) {
  for (TWPParRecord& par : chain) {
    for (int i = par.Length(); i-- > 0;) {
      const TWPCharAttrRecord& attr = par.AttrAt(i);
      const TTextObj* entry = attr.Style.Has(afsIsObject) ? text.References.FindReference(attr.Obj) : nullptr;
      if (entry && entry->IsCode(kBookmarkKind)) EraseChars(text, par, i, i + 1);
    }
  }
}

}  // namespace

ReportEditor::ReportEditor(TComponent* owner) : TWPRichText(owner) {
  SetEditOptions(GetEditOptions() | TWPEditOptions{wpActivateRedo, wpActivateRedoHotkey, wpAutoInsertRow});
  UseFileSettings(Document());
  Document().Highlights.BookmarkTextAttr.SetUnderline(tsIgnore);
  Display.SetLayoutMode(wplayFullLayout);
  const TSize paper = Printer().GetPaper().size;
  GetHeader().DefaultPageWidth = CmToTwips(paper.cx / kTenthMillimetresPerCm);
  GetHeader().DefaultPageHeight = CmToTwips(paper.cy / kTenthMillimetresPerCm);
}

// ---- Commands ----

void ReportEditor::DoToolBarIcon(TObject* sender, TWpSelNr& kind, const std::string& text, int group, int number,
                                 int id) {
  const TWPAction action = ActionOf(group, number);
  if (action == wpaPrint || action == wpaSave || action == wpaFindNext) {
    Tools.SetButtonDown(action, false);
    if (action == wpaPrint) Commands.PrintDialog();  // there may be no printer but a PDF file
    if (action == wpaSave) Files.Save();
    if (action == wpaFindNext) FindNext();
    return;
  }
  const bool fits = action == wpaFitWidth || action == wpaFitHeight;
  if (fits) KeepFreeBesideSheet(kLeastGap);  // what is kept free is no room for the sheet
  TWPRichText::DoToolBarIcon(sender, kind, text, group, number, id);
  if (fits) CentreSheet();
}

// The codes of a quotation are not for whoever gets the report, where nothing shows them.
void ReportEditor::PasteFromClipboard() {
  TBeforePasteEvent erase;
  if (Clipboard().HasFormat(kCodedTextFormat))
    erase = [this](TObject*, bool&, ParChain& read) { EraseBookmarks(Document(), read); };
  const ScopedValue without_codes(Transfer.OnBeforePasteEvent, erase);
  TWPRichText::PasteFromClipboard();
}

void ReportEditor::FindNext() {
  const TFindDialog* dialog = WPContext().FindDialog.Get();
  if (dialog && !dialog->FindText.empty())
    Search.Find(*dialog);
  else
    Search.FindDialog();
}

// ---- The place of the sheet ----

void ReportEditor::SetZooming(int percent) {
  TWPRichText::SetZooming(percent);
  CentreSheet();
}

void ReportEditor::UpdateSize() {
  TWPRichText::UpdateSize();
  // An automatic zoom follows, and centres.
  Display.GetAutoZoom() == wpAutoZoomOff ? CentreSheet() : KeepFreeBesideSheet(kLeastGap);
}

void ReportEditor::ChangePageSize() {
  TWPRichText::ChangePageSize();
  const TSize paper{GetHeader().GetPaperWidth(), GetHeader().GetPaperHeight()};
  if (std::exchange(paper_, paper) != paper && Display.GetAutoZoom() != wpAutoZoomOff)
    Display.WindowResized();  // fits the other sheet
  else
    CentreSheet();
}

void ReportEditor::CentreSheet() {
  const int sheet = MulDiv(GetHeader().GetPaperWidth(), kScreenPixelsPerInch * GetZooming(), kTwipsPerInch * 100);
  // One pixel less, or rounding brings a scroll bar.
  KeepFreeBesideSheet(std::max(kLeastGap, (ClientWidth() - sheet) / 2 - 1));
}

void ReportEditor::KeepFreeBesideSheet(int pixels) {
  if (placing_ || !HandleAllocated()) return;
  const ScopedValue placing(placing_, true);
  const EditorDisplay::TopFirst top_first(Display);
  Display.SetXOffset(pixels);
}

}  // namespace quillbox
