#pragma once

#include <memory>

#include "controls/grid/editing/cell_editor.h"
#include "controls/grid/entry/edit_mask.h"
#include "platform/base/component.h"

namespace quillbox {

// The text editor of the grid. It shows one of two boxes, that for one line or that for several,
// and writes every change into the cell at once.
class TAdvInplaceEdit : public TObject, public CellEditor {
 public:
  explicit TAdvInplaceEdit(TAdvStringGrid* grid);
  ~TAdvInplaceEdit() override;

  int LengthLimit;  // 0: none; the grid's MaxEditLength until another one is set
  // Taken from the grid and the cell each time it opens.
  bool VAlign = false;  // the text stands at the right
  bool WordWrap = false;

  TCustomEdit& Box() { return *box_; }
  void DoLookup();  // completes the text from the grid's LookupItems

  void Prepare(TEditorType type, const std::string& text) override;
  TWinControl& Control() override { return *box_; }
  void Load(const std::string& text) override;
  void Opened() override;
  std::optional<std::string> Value() override;
  void Refused() override { CaretToEnd(); }
  void Closing() override;

 private:
  template <class Edit>
  class BoxOf;

  // inplace_keys.cpp. True: the box is not to see it.
  bool TakeKey(int key, TShiftState shift);
  bool TakeReturn(TShiftState shift);
  bool TakeSideways(int key, TShiftState shift);
  bool TakeChar(TKeyMessage& m);
  void TypeIntoMask(char character);
  void CharTyped();
  void KeyReleased(int key, TShiftState shift);
  bool GridTakes(char& character);
  bool OnLineOf(int place);
  void MoveOn(int key, TShiftState shift);

  void Changed();
  bool Allowed(const TEvent<bool&>& event);
  void Cut();
  void Paste();
  std::optional<std::string> AsItsType(const std::string& text) const;
  void CaretToEnd();
  void SizeCell();
  int Length() const { return static_cast<int>(box_->GetText().size()); }
  bool HasLines() const { return box_ == lines_.get(); }

  std::unique_ptr<TEdit> line_;
  std::unique_ptr<TMemo> lines_;
  TCustomEdit* box_;
  TEditorType type_ = edNormal;
  EditMask mask_;
  std::string given_, shown_;  // the cell's text, and what the box has made of it
  bool secret_ = false;
  bool loading_ = false;
  bool lookup_allowed_ = false;
};

}  // namespace quillbox
