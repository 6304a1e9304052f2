#pragma once

#include <optional>
#include <string>

#include "controls/grid/editing/editors.h"
#include "platform/ui/grids.h"

namespace quillbox {

// The course of an edit: an editor opens on the current cell, its value is written into the cell
// and validated, and it closes. The cell never keeps a value that was refused.
class GridEditing {
 public:
  explicit GridEditing(TAdvStringGrid& grid) : editors(grid), grid_(grid) {}
  CellEditors editors;

  bool IsOpen() const { return active_ != nullptr; }
  bool ControlIsOpen() const { return active_ && !IsTextEditorType(type_); }
  bool Validating() const { return validating_; }
  TEditorType Type() const { return type_; }
  TGridCoord Cell() const { return cell_; }  // real column

  // ---- Opening ----
  void Open(bool take_focus);  // nothing where the cell may not be edited
  void OpenWith(char typed);
  void Place();
  std::optional<TPoint> caret_request;  // where in the grid the click was that opens an editor

  // ---- Ending. False: the value was refused, and the editor is open on what the cell holds now. ----
  bool Commit();  // the editor stays open
  bool Finish();
  void Close();  // also after a refusal
  void Cancel();
  void Leave();                               // the focus goes elsewhere
  void HandOver(int key, TShiftState shift);  // the key that ended the edit moves the current cell
  void FocusArrived();
  void Destroy();

  // ---- The cell's text (hand_back.cpp) ----
  void Snapshot(int shown_col, int row);
  void Store(const std::string& value);  // as the editor has it
  void Write(int col, int row, const std::string& value);
  void RestoreStartText();
  bool Validate(std::string& value);
  void CellWritten(int col, int row);
  std::string EditMaskOfCell() const;
  std::string AskEllipsis(std::string text);

  // ---- Moving on (advance.cpp) ----
  void Advance(TGridCoord from, bool forward, bool open_control, TAdvanceDirection direction);
  bool Advancing() const { return advancing_; }

  void PaintFrame(TCanvas& canvas) const;

 private:
  void Dress(TWinControl& control) const;
  TRect VisibleRect() const;
  void Load();
  void Focus();
  void StartTyping();
  void Hide();
  bool Judge(std::string& value);
  void ReturnToCell();
  TGridCoord StepForward(TGridCoord from, TAdvanceDirection direction, bool& may_grow);
  TGridCoord StepBack(TGridCoord from, TAdvanceDirection direction) const;
  void Arrive(TGridCoord from, TGridCoord to, bool open_control);

  TAdvStringGrid& grid_;
  CellEditor* active_ = nullptr;
  TEditorType type_ = edNormal;
  TGridCoord cell_;
  std::string edit_text_;     // the cell's text after the last hand-back; only another one is validated
  std::string start_text_;    // what Escape puts back
  std::string offered_text_;  // edit_text_ as the editor got it, without markup
  std::string stored_value_;  // the editor's value that the cell has got last
  bool validating_ = false, writing_ = false, advancing_ = false;
  bool moving_focus_ = false, leaving_ = false;
};

}  // namespace quillbox
