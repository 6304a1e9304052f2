#include "charting/editors/dialogs/select_list.h"

#include "charting/editors/common/editor_utilities.h"
#include "platform/ui/layout.h"

namespace quillbox::chart {

TSelectListForm::TSelectListForm(TComponent* owner) : TForm(owner) {
  auto* row = Make<TRow>(this);
  row->Padding = 8;
  FromList = AddList(row, "A&vailable:");
  row->CrossAlign = TCrossAlign::Fill;
  auto* moves = Make<TColumn>(row);
  moves->AddSpring();
  BRightOne = MakeButton(moves, ">", [this] { SelectMarked(); });
  BRightAll = MakeButton(moves, ">>", [this] { MoveAll(*FromList, *ToList); });
  BLeftOne = MakeButton(moves, "<", [this] { UnselectMarked(); });
  BLeftAll = MakeButton(moves, "<<", [this] { MoveAll(*ToList, *FromList); });
  for (TButton* one : {BRightOne, BLeftOne}) one->SetStepping(true);
  moves->AddSpring();
  ToList = AddList(row, "&Selected: ");
  auto* arrows = Make<TColumn>(row);
  arrows->AddSpring();
  BMoveUP = MakeArrowButton(arrows, Arrow::Up, [this] { MoveCurrent(-1); });
  BMoveDown = MakeArrowButton(arrows, Arrow::Down, [this] { MoveCurrent(1); });
  arrows->AddSpring();
  FromList->OnDblClick = [this](TObject*) { SelectMarked(); };
  ToList->OnDblClick = [this](TObject*) { UnselectMarked(); };
}

TListBox* TSelectListForm::AddList(TWinControl* parent, const std::string& caption) {
  auto* column = Make<TColumn>(parent);
  column->SetStretch(1);
  auto* label = Make<TLabel>(column, caption);
  auto* list = Make<TListBox>(column);
  label->FocusControl = list;
  list->MultiSelect = true;
  list->SetStretch(1);
  list->SetWidth(120);
  list->OnClick = [this](TObject*) { EnableButtons(); };
  return list;
}

void TSelectListForm::DoShow() {
  EnableButtons();
  (FromList->Items().Empty() ? ToList : FromList)->FocusIfPossible();
  TForm::DoShow();
}

void TSelectListForm::EnableButtons() {
  const int current = ToList->GetItemIndex();
  EnableControls(!FromList->Items().Empty(), {BRightOne, BRightAll});
  EnableControls(!ToList->Items().Empty(), {BLeftOne, BLeftAll});
  BMoveUP->SetEnabled(current > 0);
  BMoveDown->SetEnabled(current >= 0 && current < ToList->Items().GetCount() - 1);
}

void TSelectListForm::Changed() {
  EnableButtons();
  if (OnChange) OnChange(this);
}

void TSelectListForm::SelectMarked() {
  MoveSelectedListItems(*FromList, *ToList);
  Changed();
  if (FromList->Items().Empty()) ToList->FocusIfPossible();
}

void TSelectListForm::UnselectMarked() {
  MoveSelectedListItems(*ToList, *FromList);
  Changed();
}

void TSelectListForm::MoveAll(TListBox& from, TListBox& to) {
  MoveAllListItems(from.Items(), to.Items());
  Changed();
}

void TSelectListForm::MoveCurrent(int step) {
  const int current = ToList->GetItemIndex();
  ToList->Items().Exchange(current, current + step);
  ToList->SetItemIndex(current + step);
  ToList->FocusIfPossible();
  Changed();
}

}  // namespace quillbox::chart
