#pragma once

#include <optional>
#include <string>

#include "controls/grid/grid_types.h"

namespace quillbox {

class GridEditing;
class TAdvStringGrid;

// What the grid asks of an editor that it lays over a cell.
class CellEditor {
 public:
  explicit CellEditor(TAdvStringGrid& grid) : grid_(grid) {}
  virtual ~CellEditor() = default;

  // In the order of an edit.
  virtual void Prepare(TEditorType type, const std::string& text) {}
  virtual TWinControl& Control() = 0;
  virtual void Place(const TRect& cell);
  virtual void Load(const std::string& text) = 0;
  virtual void Opened() {}                         // it is shown and has the focus
  virtual std::optional<std::string> Value() = 0;  // none: it writes nothing into the cell
  virtual void Refused() {}                        // it has the cell's text again
  virtual void Closing() {}

 protected:
  GridEditing& Editing() const;
  unsigned KeysOfAnEditor() const;
  // Escape drops the value; any other key has it validated and goes on to the grid.
  void LeaveBy(int key, TShiftState shift);

  TAdvStringGrid& grid_;
};

// A control of the kind Base as an editor. It sees keys before the control does.
template <class Base>
class CellControl : public Base, public CellEditor {
 public:
  template <class Grid, class... Args>
  explicit CellControl(Grid* grid, Args... args) : Base(grid, args...), CellEditor(*grid) {}
  TWinControl& Control() override { return *this; }
  unsigned WantedKeys() const override { return KeysOfAnEditor(); }
  void WMKeyDown(TKeyMessage& m) override {
    if (TakeKey(m.key, m.shift))
      m.handled = true;
    else
      Base::WMKeyDown(m);
  }

 protected:
  virtual bool TakeKey(int key, TShiftState shift) = 0;
};

}  // namespace quillbox
