#include "controls/grid/editing/markup_controls.h"

#include "controls/grid/entry/flat_combo.h"
#include "controls/grid/markup/html_markup.h"
#include "controls/grid/parts.h"

namespace quillbox {
namespace {

// Enter and the loss of the focus end the edit, Escape drops it.
template <class Base>
class MarkupControl : public Base {
 public:
  explicit MarkupControl(TAdvStringGrid& grid) : Base(nullptr), grid_(grid) { ParkOnGrid(*this, grid); }
  unsigned WantedKeys() const override { return kWantArrows | kWantChars | kWantAllKeys; }

 protected:
  void KeyDown(int& key, TShiftState shift) override {
    Base::KeyDown(key, shift);
    if (key != vkReturn && key != vkEscape) return;
    if (std::exchange(key, 0) == vkEscape) PartsOf(grid_).markup_controls.Cancel();
    grid_.FocusIfPossible();
  }
  void DoExit() override {
    grid_.ControlEditDone();
    Base::DoExit();
  }

 private:
  TAdvStringGrid& grid_;
};

using TControlEdit = MarkupControl<TEdit>;
using TControlCombo = MarkupControl<TASGComboBox>;

}  // namespace

void TAdvStringGrid::ControlEditDone() { parts_->markup_controls.Done(); }

void MarkupControls::Open(TGridCoord cell, const HtmlResult& control) {
  const bool combo = control.control_type == "COMBO";
  if (!combo && control.control_type != "EDIT") return;
  grid_.CloseCellEditor();
  cell_ = cell;
  control_ = control;
  open_ = combo ? &PrepareCombo() : &PrepareEdit();
  const TRect rect = control.control_rect.Inflated(-1, -1);
  open_->SetBounds(rect.left, rect.top, rect.Width(), rect.Height());
  open_->Show();
  open_->BringToFront();
  open_->FocusIfPossible();
  if (combo) PartsOf(grid_).mouse.DropDown(*combo_);
}

TWinControl& MarkupControls::PrepareEdit() {
  if (!edit_) edit_ = std::make_unique<TControlEdit>(grid_);
  edit_->SetBorderStyle(bsNone);
  edit_->SetText(control_.control_value);
  edit_->SelectAll();
  return *edit_;
}

TWinControl& MarkupControls::PrepareCombo() {
  if (!combo_) combo_ = std::make_unique<TControlCombo>(grid_);
  bool can_type = true;
  int drop_count = 8;
  combo_->Items().Clear();
  if (grid_.OnControlComboList) {
    grid_.OnControlComboList(&grid_, cell_.y, cell_.x, control_.control_id, control_.control_type,
                             control_.control_value, combo_->Items(), can_type, drop_count);
  }
  combo_->SetStyle(can_type ? csDropDown : csDropDownList);
  combo_->SetDropDownCount(drop_count);
  combo_->SetText(control_.control_value);
  return *combo_;
}

void MarkupControls::Done() {
  if (!open_) return;
  const bool nothing_chosen =
      open_ == combo_.get() && combo_->GetStyle() == csDropDownList && combo_->GetItemIndex() < 0;
  const std::string value = nothing_chosen ? control_.control_value : open_->GetText();
  Hide();
  std::string text = grid_.StoredText(cell_.x, cell_.y);
  if (SetHtmlControlValue(text, control_.control_id, value)) grid_.SetCellText(cell_.x, cell_.y, text);
  if (grid_.OnControlEditDone)
    grid_.OnControlEditDone(&grid_, cell_.y, cell_.x, control_.control_id, control_.control_type, value);
}

void MarkupControls::Cancel() {
  if (open_) Hide();
}

void MarkupControls::Hide() { std::exchange(open_, nullptr)->Hide(); }

void MarkupControls::Destroy() {
  open_ = nullptr;
  edit_.reset();
  combo_.reset();
}

}  // namespace quillbox
