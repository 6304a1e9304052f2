#pragma once

#include <optional>

#include "platform/ui/cursors.h"
#include "platform/ui/input.h"
#include "wordproc/ui/base/part.h"
#include "wordproc/ui/editor/column_resizing.h"

namespace quillbox::wp {

using THyperLinkEvent = TEvent<const std::string& /*text*/, const std::string& /*target*/, int /*lines before*/>;
// The handler may change the word and its look.
using TMouseDownRightEvent = TEvent<TMouseButton, TShiftState, TPoint, int /*position*/, int /*length*/,
                                    std::u16string& /*word*/, TWPCharAttrRecord&>;

// Cursor, selection, links and the shape of the pointer. Points are pixels of the client area.
class EditorMouse : public EditorPart {
 public:
  explicit EditorMouse(TWPCustomRtfEdit& editor) : PartOf(editor), columns_(editor) {}

  void Down(TMouseButton button, TShiftState shift, TPoint at);
  void Move(TShiftState shift, TPoint at);
  void Up(TMouseButton button, TShiftState shift, TPoint at);
  void Click();
  void DblClick();
  void Leave();
  void FocusLost();
  void EndTracking();  // what was begun with a button is over
  void AutoScroll();   // from a timer, while a selection is dragged beyond the window
  void FocusTaken() { focus_only_next_press_ = false; }
  static constexpr int kScrollTimer = 1;

  TCursor ShapeAt(TPoint at);
  bool PointInSelection(TPoint at) const;                              // false without DragAndDropSupport
  bool DoubleClickAt(TPoint at, bool is_double);                       // true: it was a link
  bool DoMouseDownRight(TextPos place, TShiftState shift, TPoint at);  // whether the handler was called

  TCursor HyperLinkCursor = crDefault;  // for these two crDefault is the editor's own
  TCursor TextObjectCursor = crArrow;
  bool OneClickHyperlink = false;
  THyperLinkEvent HyperLinkEvent;  // without a handler, web and mail addresses are opened
  TMouseDownRightEvent OnMouseDownRight;

 private:
  template <class Event, class... Args>
  bool FireGuarded(const Event& event, Args... args);
  TextPos CharAt(TPoint at) const;
  bool IsSelected(TextPos place) const;
  bool BesidePage(TPoint at) const;
  void OtherButtonDown(TShiftState shift, TPoint at);
  void LeftDown(TShiftState shift, TPoint at);
  void BeginSelecting();
  void SelectTo(TPoint at);
  void PlaceCursorAt(TPoint at);

  ColumnResizing columns_;
  std::optional<TPoint> drag_armed_;
  TPoint press_;
  TPoint last_;
  TMouseButton button_ = mbLeft;
  bool selecting_ = false;
  bool press_taken_ = false;  // by an object, a link, a column or a double click: the release leaves the cursor
  bool in_handler_ = false;
  bool focus_lost_ = false;
  bool focus_only_next_press_ = false;
};

}  // namespace quillbox::wp
