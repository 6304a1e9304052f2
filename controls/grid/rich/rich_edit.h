#pragma once

#include "controls/grid/editing/cell_editor.h"
#include "wordproc/ui/editor/rtf_edit.h"

namespace quillbox {

// The word processor's editor in a cell. Only who wants to format its text includes this.
class TAdvRichEdit : public CellControl<wp::TWPCustomRtfEdit> {
 public:
  explicit TAdvRichEdit(TAdvStringGrid* grid);
  // In pixels: the room that its text asks for.
  int ReqWidth() const { return Engine().View.ContentWidth(); }
  int ReqHeight() const;

  void Load(const std::string& text) override;
  void Opened() override;
  std::optional<std::string> Value() override;
  void Changed() override;

 private:
  bool TakeKey(int key, TShiftState shift) override;
  void GrowRow();

  std::string given_;
  bool loading_ = false;  // the row does not grow meanwhile
};

}  // namespace quillbox
