#include "charting/editors/common/editor_utilities.h"

#include "charting/editors/common/translate.h"
#include "charting/engine/core/formats.h"
#include "charting/engine/core/texts.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"

namespace quillbox::chart {

void AddFormTo(TForm& form, TWinControl& parent, TObject* tag) {
  form.SetPosition(poDesigned);
  form.SetBorderStyle(bsNoBorder);
  form.TagObject = tag;
  form.SetParent(&parent);
  form.SetAlign(alClient);
  PlotTranslateControl(form);
  const bool was_visible = parent.GetVisible();
  parent.SetVisible(true);
  form.Show();
  parent.SetVisible(was_visible);
}

bool PlotYesNo(const std::string& question) {
  Screen().SetCursor(crDefault);
  return MessageDlg(question, mtConfirmation, mbYesNo | mbNoIsDefault) == mrYes;
}

bool PlotYesNoDelete(const std::string& name) { return PlotYesNo(Format(PlotConst::kSureToDelete, {name})); }

void AddDefaultValueFormats(TStrings& formats) {
  for (const char* format : {PlotConst::kDefaultValueFormat, "0", "0.0", "0.#", "#.#", "#,##0.00;(#,##0.00)",
                             "00e-0", "#.0 \"x10\" E+0", "#.# x10E-#"})
    formats.Add(format);
}

void LoadArrowBitmaps(TBitmap& up, TBitmap& down) {
  up = NamedGlyph("up");
  down = NamedGlyph("down");
}

std::vector<std::string> LocalValueFormats() {
  TStringList stored;
  AddDefaultValueFormats(stored);
  std::vector<std::string> shown;
  for (int i = 0; i < stored.GetCount(); ++i) shown.push_back(LocalizeNumberText(stored[i]));
  return shown;
}

TButton* MakeArrowButton(TWinControl* parent, Arrow arrow, std::function<void()> click) {
  TBitmap up, down;
  LoadArrowBitmaps(up, down);
  auto* button = Make<TButton>(parent);
  button->SetGlyph(arrow == Arrow::Up ? up : down);
  button->SetHint(arrow == Arrow::Up ? "Move up" : "Move down");
  button->SetStepping(true);
  button->OnClick = [click = std::move(click)](TObject*) { click(); };
  return button;
}

TButton* MakeButton(TWinControl* parent, const std::string& caption, std::function<void()> click) {
  auto* button = Make<TButton>(parent, caption);
  button->OnClick = [click = std::move(click)](TObject*) { click(); };
  return button;
}

void MoveSelectedListItems(TListBox& from, TListBox& to) {
  std::vector<int> selected;
  for (int i = 0; i < from.Items().GetCount(); ++i)
    if (from.GetSelected(i)) selected.push_back(i);
  for (const int i : selected) to.Items().AddObject(from.Items()[i], from.Items().GetObject(i));
  for (auto i = selected.rbegin(); i != selected.rend(); ++i) from.Items().Delete(*i);
}

void MoveAllListItems(TStrings& from, TStrings& to) {
  for (int i = 0; i < from.GetCount(); ++i) to.AddObject(from[i], from.GetObject(i));
  from.Clear();
}

void ShowControls(bool visible, std::initializer_list<TControl*> controls) {
  for (TControl* control : controls) control->SetVisible(visible);
}

void EnableControls(bool enabled, std::initializer_list<TControl*> controls) {
  for (TControl* control : controls) control->SetEnabled(enabled);
}

}  // namespace quillbox::chart
