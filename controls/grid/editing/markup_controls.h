#pragma once

#include <memory>
#include <string>

#include "controls/grid/markup/html_renderer.h"
#include "platform/ui/grids.h"

namespace quillbox {

class TAdvStringGrid;

// The editors of the EDIT and COMBO controls that stand inside the markup of a cell.
class MarkupControls {
 public:
  explicit MarkupControls(TAdvStringGrid& grid) : grid_(grid) {}
  void Open(TGridCoord cell, const HtmlResult& control);  // real column; other types have no editor
  void Done();                                            // writes the value into the markup
  void Cancel();
  void Destroy();

 private:
  TWinControl& PrepareEdit();
  TWinControl& PrepareCombo();
  void Hide();

  TAdvStringGrid& grid_;
  std::unique_ptr<TEdit> edit_;
  std::unique_ptr<TCustomComboBox> combo_;
  TWinControl* open_ = nullptr;
  TGridCoord cell_;
  HtmlResult control_;
};

}  // namespace quillbox
