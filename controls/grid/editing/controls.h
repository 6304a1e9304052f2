#pragma once

#include "controls/grid/editing/cell_editor.h"
#include "controls/grid/entry/edit_button.h"
#include "controls/grid/entry/flat_combo.h"
#include "controls/grid/entry/spin_edit.h"

// The controls that edit cells which are more than text. Their value goes into the cell when the
// edit ends.
namespace quillbox {

class TGridSpin : public CellControl<TAsgSpinEdit> {
 public:
  explicit TGridSpin(TAdvStringGrid* grid);
  void Prepare(TEditorType type, const std::string& text) override;
  void Load(const std::string& text) override;
  void Opened() override { SelectAll(); }
  std::optional<std::string> Value() override;
  void UpClick() override;
  void DownClick() override;

 private:
  bool TakeKey(int key, TShiftState shift) override;
  void Jump(int key);
  void TellStep(bool up);
  std::string given_, shown_;  // the cell's text, and the value made of it
};

class TGridCombo : public CellControl<TASGComboBox> {
 public:
  explicit TGridCombo(TAdvStringGrid* grid);
  TNotifyEvent OnReturnKey;
  int DefaultIndex = -1;  // of a list, for a text that is none of its items; -1: the first

  void Prepare(TEditorType type, const std::string& text) override;
  void Load(const std::string& text) override;
  void Opened() override;
  std::optional<std::string> Value() override { return GetText(); }
  void Refused() override { Select(static_cast<int>(GetText().size()), 0); }
  void Closing() override;
  void Click() override;
  void WMChar(TKeyMessage& m) override;
  void WMKeyUp(TKeyMessage& m) override;
  void WMMouseWheel(TWheelMessage& m) override;

 private:
  bool TakeKey(int key, TShiftState shift) override;
  bool PassesListKey(int key, bool writes) override;
  void Change() override;
  void TellChoice(TObject* sender);
  int FittingDropWidth();
  bool typing_ = false, lookup_allowed_ = false;
};

class TGridEditBtn : public CellControl<TAsgEditBtn> {
 public:
  explicit TGridEditBtn(TAdvStringGrid* grid);
  void Load(const std::string& text) override;
  void Opened() override { SelectAll(); }
  std::optional<std::string> Value() override { return GetText(); }
  void Refused() override { Select(static_cast<int>(GetText().size()), 0); }
  void ClickBtn(TObject* sender) override;
  void WMChar(TKeyMessage& m) override;

 private:
  bool TakeKey(int key, TShiftState shift) override;
};

class TGridUnitEditBtn : public CellControl<TAsgUnitEditBtn> {
 public:
  explicit TGridUnitEditBtn(TAdvStringGrid* grid);
  void Load(const std::string& text) override;
  void Opened() override { SelectAll(); }
  std::optional<std::string> Value() override { return GetText() + GetUnitID(); }

 private:
  bool TakeKey(int key, TShiftState shift) override;
};

class TGridDatePicker : public CellControl<TDateTimePicker> {
 public:
  TGridDatePicker(TAdvStringGrid* grid, TDateTimeKind kind);
  bool ShowCheckbox = false;            // a check mark before a date, which a click or Space takes away
  TCheckBox& Mark() { return *mark_; }  // not checked: there is no date, and the cell becomes empty
  void Prepare(TEditorType type, const std::string& text) override;
  void Place(const TRect& cell) override;
  void Load(const std::string& text) override;
  std::optional<std::string> Value() override;

 private:
  bool TakeKey(int key, TShiftState shift) override;
  bool time_;
  TCheckBox* mark_;
};

class TGridCheckBox : public CellControl<TCheckBox> {
 public:
  explicit TGridCheckBox(TAdvStringGrid* grid);
  void Load(const std::string& text) override;
  std::optional<std::string> Value() override { return std::nullopt; }

 private:
  bool TakeKey(int key, TShiftState shift) override;
};

class TGridButton : public CellControl<TButton> {
 public:
  explicit TGridButton(TAdvStringGrid* grid);
  void Place(const TRect& cell) override;
  void Load(const std::string& text) override { SetCaption(text); }
  std::optional<std::string> Value() override { return std::nullopt; }
  void Click() override;

 private:
  bool TakeKey(int key, TShiftState shift) override;
};

}  // namespace quillbox
