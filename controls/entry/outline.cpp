#include "controls/entry/outline.h"

#include <algorithm>
#include <cstdlib>

#include "platform/base/properties.h"
#include "platform/ui/forms.h"

namespace quillbox {

using namespace outline;

const ClassInfo& TOutlinePlus::Info() {
  static const ClassInfo info = ClassTable<TOutlinePlus>("TOutlinePlus", TCustomOutline::Info());
  return info;
}
const ClassInfo& TOutlinePlus::Class() const { return Info(); }

const ClassInfo& TOutlineCPlus::Info() {
  static const ClassInfo info =
      ClassTable<TOutlineCPlus>("TOutlineCPlus", TCustomOutline::Info())
          .Property("CheckChildren", &TOutlineCPlus::GetCheckChildren, &TOutlineCPlus::SetCheckChildren)
          .Property("ShowCheckBox", &TOutlineCPlus::GetShowCheckBox, &TOutlineCPlus::SetShowCheckBox);
  return info;
}
const ClassInfo& TOutlineCPlus::Class() const { return Info(); }

// ---- Check marks ----

void TOutlineCPlus::SetShowCheckBox(bool on) {
  show_check_box_ = on;
  UpdateExtent();
  Invalidate();
}

// The pictures for plus and minus stand for checked and unchecked here.
void TOutlineCPlus::DrawCheck(const TOutlineNodePlus& node, const TRect& cell) {
  const TRect box = TRect::Sized(cell.left, cell.top + (cell.Height() - kBoxSize) / 2, kBoxSize, kBoxSize);
  const TOutlinePicture kind = node.GetChecked() ? opPlus : opMinus;
  if (!HasOwnPicture(kind)) {
    const unsigned state = (node.GetChecked() ? fcChecked : 0u) | (IsEnabledWithParents() ? 0u : fcInactive);
    return Canvas().DrawFrameControl(box, TFrameControl::CheckBox, state);
  }
  const TBitmap& bitmap = GetPicture(kind);
  if (!bitmap.Empty()) Canvas().BrushCopy(box, bitmap, {0, 0, kBoxSize, kBoxSize}, bitmap.GetTransparentColor());
}

void TOutlineCPlus::NodePressed(TOutlineNodePlus& node, Part part) {
  TCustomOutline::NodePressed(node, part);
  if (part == Part::Check) {
    EndDrag();
    node.SetChecked(!node.GetChecked());
    if (OnChecked) OnChecked(this, node.Index());
  } else if (part == Part::Rest && DragNodes) {
    EndDrag();  // the grid would move the selection along with the pointer
    can_drag_ = true;
    dragged_ = &node;
  }
}

// ---- Dragging a node ----

namespace {
constexpr int kDragTimer = 2, kDragPeriod = 60;
}

void TOutlineCPlus::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  can_drag_ = false;
  pressed_at_ = {x, y};
  pressed_when_ = GetTickCount();
  TCustomOutline::MouseDown(button, shift, x, y);
}

// What moves a little while it clicks is a slip, which must not take a whole branch elsewhere.
void TOutlineCPlus::MouseMove(TShiftState shift, int x, int y) {
  constexpr unsigned kHold = 400;
  const TPoint way = TPoint{x, y} - pressed_at_;
  const bool held = GetTickCount() - pressed_when_ >= kHold;
  const int slip = held ? SystemMetrics::drag_distance : GetItemHeight() * 2 / 3;
  if (can_drag_ && shift.left && std::max(std::abs(way.x), std::abs(way.y)) > slip) {
    can_drag_ = false;
    BeginDrag(true);
    return;
  }
  TCustomOutline::MouseMove(shift, x, y);
}

TOutlineCPlus::Target TOutlineCPlus::TargetAt(int x, int y) {
  const TOutlineNodePlus* dragged = dragged_.Get();
  if (!dragged) return {};
  Target target;
  const int row = MouseToCell(x, y).y;
  TOutlineNodePlus* node = Tree().NodeAtRow(row);
  if (!node) {  // below all rows
    target.node = Tree().Root().LastChild();
    target.mode = oaAdd;
    const TRect last = RowRect(Tree().RowCount() - 1);
    target.mark = {0, last.bottom - 1, ClientWidth(), last.bottom + 1};
  } else {
    const TRect rect = RowRect(row);
    const int left = rect.left + PartsOf(node->GetLevel()).mark;
    const int quarter = rect.Height() / 4;
    const bool above = y < rect.top + quarter, below = y >= rect.bottom - quarter;
    if (above) {
      target = {node, oaInsert, {left, rect.top - 1, ClientWidth(), rect.top + 1}};
    } else if (below && node->GetExpanded() && node->HasChildren()) {
      target = {
          node->FirstChild(), oaInsert, {left + rect.Height(), rect.bottom - 1, ClientWidth(), rect.bottom + 1}};
    } else if (below) {
      target = {node->NextSibling() ? node->NextSibling() : node,
                node->NextSibling() ? oaInsert : oaAdd,
                {left, rect.bottom - 1, ClientWidth(), rect.bottom + 1}};
    } else {
      target = {node, oaAddChild, {left, rect.top, ClientWidth(), rect.bottom}};
    }
  }
  for (const TOutlineNodePlus* up = target.node; up; up = up->Parent()) {
    if (up == dragged) return {};
  }
  return target;
}

void TOutlineCPlus::ShowTarget(const Target& target) {
  if (target == target_) return;
  target_ = target;
  InvalidateOverlay();
}

void TOutlineCPlus::DragOver(TObject* source, int x, int y, bool& accept) {
  SetTimer(kDragTimer, kDragPeriod);
  TCustomOutline::DragOver(source, x, y, accept);
  if (source != this || !DragNodes) return;
  ShowTarget(TargetAt(x, y));
  accept = target_.node != nullptr;
}

void TOutlineCPlus::DragDrop(TObject* source, int x, int y) {
  TCustomOutline::DragDrop(source, x, y);
  const Target target = source == this && DragNodes ? TargetAt(x, y) : Target();
  ShowTarget({});
  if (!target.node) return;
  if (OnMove) return OnMove(this, *dragged_, *target.node, target.mode);
  Tree().MoveTo(*target.node, *dragged_, target.mode);
  SelectNode(*dragged_, false);
}

// Scrolls while the pointer stands at an edge, and tidies up when it has left.
void TOutlineCPlus::WMTimer(int id) {
  if (id != kDragTimer) return TCustomOutline::WMTimer(id);
  const TPoint p = ScreenToClient(GetCursorPos());
  if (!Dragging() || !ClientRect().Contains(p)) {
    KillTimer(kDragTimer);
    return ShowTarget({});
  }
  const int step = p.y < GetDefaultRowHeight() ? -1 : p.y >= ClientHeight() - GetDefaultRowHeight() ? 1 : 0;
  if (step == 0) return;
  SetTopRow(GetTopRow() + step);
  bool accept = false;
  DragOver(Dragging(), p.x, p.y, accept);  // other rows lie there now
}

void TOutlineCPlus::PaintOverlay(TCanvas& canvas) {
  TCustomOutline::PaintOverlay(canvas);
  if (!target_.node) return;
  canvas.Brush().SetColor(clHighlight);
  if (target_.mode == oaAddChild)
    canvas.FrameRect(target_.mark);
  else
    canvas.FillRect(target_.mark);
}

}  // namespace quillbox
