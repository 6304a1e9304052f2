#pragma once

#include <string>

#include "controls/grid/feedback/drag_marks.h"
#include "controls/grid/grid_types.h"
#include "controls/grid/markup/html_renderer.h"
#include "platform/ui/forms.h"
#include "platform/ui/grids.h"
#include "platform/ui/list_controls.h"

// What the user does. Each handler takes its own steps around those of the platform's grid.
namespace quillbox {

class TAdvStringGrid;

class GridKeys {
 public:
  explicit GridKeys(TAdvStringGrid& grid) : grid_(grid) {}
  void KeyDown(TKeyMessage& m);
  void Char(TKeyMessage& m);
  void KeyUp(int key);
  void KeyPress(char& key);
  void TabAdvance(bool backward);
  int FindLookupRow(const std::string& upper_text) const;  // -1: none begins so
  void ForgetSearch() { search_.clear(); }

 private:
  bool Clipboard(int key, TShiftState shift);
  void SelectByKey(int key, TShiftState shift);
  void PageToLastDataRow(TShiftState shift);
  void InsertRow();
  void DeleteRow();
  bool ToggleCurrent();
  TAdvStringGrid& grid_;
  std::string search_;
};

class GridMouse {
 public:
  explicit GridMouse(TAdvStringGrid& grid);
  void LeftDown(TMouseMessage& m);
  void LeftUp(TMouseMessage& m);
  void DoubleClick(TMouseMessage& m);
  void RightDown(TMouseMessage& m);
  void Move(TShiftState shift, int x, int y);
  bool Up(TMouseButton button, TShiftState shift, int x, int y);  // false: the platform's handling is left out
  TCursor CursorAt(TPoint p);
  void Hint(THintInfo& info);
  void HideMarkupHint();
  static constexpr int kTimer = 111, kTimerPeriod = 500;
  void Timer();  // hovering and blinking
  void ReleasePressed();
  void DropDown(TCustomComboBox& combo);     // during a press it waits for the release, which would close the list
  void OperateControlCell(TGridCoord cell);  // as a click into its corner does
  void ClickSort(int real_col, bool extend);
  void PaintOverlay(TCanvas& canvas);  // pressed headings, sizes and columns being dragged

  bool Blink() const { return blink_on_; }
  bool ControlPressed() const { return pressed_control_ != TGridCoord{}; }
  bool DisjunctDrag() const { return disjunct_drag_; }
  bool ClickAllowed() const { return !sizing_ends_; }

 private:
  enum class Zone { None, Column, Row, All, Resizer };
  Zone ZoneAt(TPoint p) const;
  void StartSelectionDrag();
  bool SelectZone(TGridCoord cell);
  void DragZone(TPoint p);
  bool PressOwnCell(TGridCoord cell, TPoint p);  // nodes, radio groups, buttons
  bool PressAnchor(TGridCoord cell, TPoint p);
  void PressControl(TGridCoord cell, const HtmlResult& hit);
  bool PressCheck(TGridCoord cell);
  void PressText(TMouseMessage& m, TGridCoord cell, bool user_fixed);
  HtmlResult HitText(TGridCoord cell, TPoint p) const;
  void RadioClick(TGridCoord cell, TPoint p);
  TGridCoord CellAt(TPoint p) const;  // shown numbers, the base of a merged range; -1 outside
  bool IsHeading(TGridCoord cell) const;
  bool NearBorder(TPoint p, TGridCoord cell) const;
  bool OnFixedColumnBorder(TPoint p) const;
  void EndOwnClick(TPoint p);
  void EndSizing(TMouseMessage& m);
  void SelectPressedRows(TGridCoord cell);
  void SortByClick(TMouseMessage& m, TGridCoord cell, bool moved);
  void FollowLink(TPoint p);
  std::string HintText(TGridCoord cell, THintInfo& info) const;
  std::string SizingText() const;
  void ShowDragMarks();

  TAdvStringGrid& grid_;
  DragMarks drag_marks_;
  TPoint grab_offset_;  // of the press inside its cell
  TPoint press_, pointer_;
  int zone_anchor_ = -1;
  Zone pressed_zone_ = Zone::None;
  TGridCoord pressed_button_, pressed_control_, hint_cell_;
  TRect pressed_heading_;
  std::string markup_hint_;  // drawn by the grid itself, as its cells are
  TPoint markup_hint_place_;
  std::string anchor_;  // under the pointer
  TRef<TCustomComboBox> drop_on_release_;
  bool pressing_ = false;   // the left button is down
  bool click_due_ = false;  // its release is a click of which the platform's grid does not know
  bool disjunct_drag_ = false;
  bool pressed_data_ = false;
  int row_to_clear_ = -1;
  bool sizing_ends_ = false;  // the release is no click
  bool sized_by_double_click_ = false;
  int fixed_column_x_ = -1;  // while column 0 is being sized
  bool paste_on_release_ = false;
  bool blink_on_ = true;
};

// The wheel, zooming, and panning with the middle button.
class GridWheel {
 public:
  explicit GridWheel(TAdvStringGrid& grid) : grid_(grid) {}
  void Wheel(TWheelMessage& m);
  void Zoom(int step);
  int ZoomLevel() const { return zoom_; }
  static constexpr int kPanTimer = 999;
  bool StartPan(TPoint p);
  void StopPan();
  bool Panning() const { return panning_; }
  TPoint PanDirection(TPoint pointer) const;
  void PanStep(TPoint pointer);
  void PaintOverlay(TCanvas& canvas);

 private:
  TAdvStringGrid& grid_;
  int zoom_ = 0;
  int rest_ = 0;
  bool panning_ = false;
  TPoint pan_origin_;
};

}  // namespace quillbox
