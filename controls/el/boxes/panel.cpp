// The panel's properties, its room, and moving and sizing it.
#include "controls/el/boxes/panel.h"

#include "controls/el/drawing/frames.h"
#include "platform/ui/forms.h"
#include "platform/ui/layout.h"

namespace quillbox::el {

TCustomElPanel::TCustomElPanel(TComponent* owner, const std::string& caption) : Themed(owner) {
  text_ = caption;
  background_.OnChange = [this](TObject*) { PictureChanged(); };
  image_form_.OnChange = [this](TObject*) { Invalidate(); };
  AddHook(this, [this](TControlEvent& event) {
    if (event.kind == TControlEvent::Kind::Move) Receive({EL_BKGNDCHANGED});
  });
}

void TCustomElPanel::SetBackgroundType(TElBkGndType type) {
  const bool needs_picture = type == bgtTileBitmap || type == bgtStretchBitmap || type == bgtCenterBitmap;
  type_ = needs_picture && background_.Empty() ? bgtColorFill : type;
  if (type_ == bgtTopLeftBitmap && !background_.Empty()) SetColor(BottomRightColor(background_));
  Receive({EL_BKGNDCHANGED});
}

void TCustomElPanel::PictureChanged() { SetBackgroundType(type_); }

void TCustomElPanel::SetImageForm(TCustomElImageForm* form) {
  image_form_.Follow(form);
  Invalidate();
}

void TCustomElPanel::DoMove() {
  if (OnMove) OnMove(this);
}

void TCustomElPanel::DoPaint() {
  if (OnPaint) OnPaint(this);
}

void TCustomElPanel::DoMouseEnter() {
  mouse_in_panel_ = true;
  if (OnMouseEnter) OnMouseEnter(this);
}

void TCustomElPanel::DoMouseLeave() {
  mouse_in_panel_ = false;
  if (OnMouseLeave) OnMouseLeave(this);
}

// ---- Room ----

void TCustomElPanel::FrameChanged() {
  SizeChangedByContent();
  Realign();
  BevelsChanged();
  Invalidate();
}

int TCustomElPanel::FrameWidth() const {
  return border_width_ + bevel_width_ * ((inner_ != bvNone) + (outer_ != bvNone));
}

void TCustomElPanel::AdjustClientRect(TRect& rect) const {
  rect = {rect.left + handles_[kLeft].Room(), rect.top + handles_[kTop].Room(),
          rect.right - handles_[kRight].Room(), rect.bottom - handles_[kBottom].Room()};
}

void TCustomElPanel::AlignControls(TRect& rect) {
  rect = rect.Inflated(-FrameWidth(), -FrameWidth());
  AdjustClientRect(rect);
  Themed::AlignControls(rect);
}

TSize TCustomElPanel::WithEdges(TSize content) const {
  TRect inside = TRect().Inflated(-FrameWidth(), -FrameWidth());
  AdjustClientRect(inside);
  return {content.cx - inside.Width(), content.cy - inside.Height()};
}

TSize TCustomElPanel::PreferredSize() {
  constexpr TSize kAroundCaption{8, 4};
  if (ControlCount() > 0) return WithEdges(Themed::PreferredSize());
  const FontMetrics& metrics = Font().Metrics();
  return WithEdges({metrics.Width(text_) + kAroundCaption.cx, metrics.height + kAroundCaption.cy});
}

TSize TCustomElPanel::MinimumSize() {
  return ControlCount() > 0 ? WithEdges(Themed::MinimumSize()) : Themed::MinimumSize();
}

// ---- Moving and sizing ----

TRect TCustomElPanel::Strip(const TRect& rect, int side, int size) {
  TRect strip = rect;
  if (side == kLeft) strip.right = rect.left + size;
  if (side == kRight) strip.left = rect.right - size;
  if (side == kTop) strip.bottom = rect.top + size;
  if (side == kBottom) strip.top = rect.bottom - size;
  return strip;
}

std::optional<TCustomElPanel::Side> TCustomElPanel::HandleAt(TPoint point) const {
  const int frame = std::max(FrameWidth(), 1);
  const TRect inside = ClientRect().Inflated(-frame, -frame);
  for (const Side side : {kLeft, kRight, kTop, kBottom})
    if (handles_[side].Enabled && Strip(inside, side, handles_[side].Size).Contains(point)) return side;
  return std::nullopt;
}

TRect TCustomElPanel::SizeGripRect() const {
  constexpr int kSide = SystemMetrics::scroll_bar_width;
  return size_grip_ && resizable_ ? TRect::Sized(ClientWidth() - kSide, ClientHeight() - kSide, kSide, kSide)
                                  : TRect();
}

unsigned TCustomElPanel::GraspedEdges(TPoint point) const {
  static constexpr unsigned kEdges[kSides] = {ebLeft, ebRight, ebTop, ebBottom};
  if (resizable_) {
    const unsigned edges = SizingHitTest(ClientRect(), point, bevel_width_, ClientHeight() / 8);
    return edges == 0 && SizeGripRect().Contains(point) ? ebRight | ebBottom : edges;
  }
  const std::optional<Side> side = HandleAt(point);
  const TElPanelGrabHandleKind kind = side ? handles_[*side].Kind : ghkNone;
  return kind == ghkMove ? unsigned{ebRect} : kind == ghkResize ? kEdges[*side] : 0;
}

TCursor TCustomElPanel::CursorAt(TPoint p) {
  switch (drag_ ? drag_->edges : GraspedEdges(p)) {
    case ebLeft:
    case ebRight: return crSizeWE;
    case ebTop:
    case ebBottom: return crSizeNS;
    case ebLeft | ebTop:
    case ebRight | ebBottom: return crSizeNWSE;
    case ebRight | ebTop:
    case ebLeft | ebBottom: return crSizeNESW;
    default: return GetCursor();
  }
}

void TCustomElPanel::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  const auto life = Life();
  Themed::MouseDown(button, shift, x, y);
  if (life.expired() || button != mbLeft) return;
  const unsigned edges = GraspedEdges({x, y});
  const std::optional<Side> side = HandleAt({x, y});
  if (!edges && side && handles_[*side].Kind == ghkMoveParent) return BeginMovingParent(ClientToScreen({x, y}));
  if (edges || movable_) drag_ = Drag{this, edges ? edges : unsigned{ebRect}, ClientToScreen({x, y}), BoundsRect()};
}

// Rows and columns only arrange: the parent is what holds them.
void TCustomElPanel::BeginMovingParent(TPoint screen) {
  TWinControl* parent = GetParent();
  while (dynamic_cast<TBox*>(parent)) parent = parent->GetParent();
  if (auto* form = dynamic_cast<TForm*>(parent))
    form->BeginMove();
  else if (parent)
    drag_ = Drag{parent, ebRect, screen, parent->BoundsRect()};
}

void TCustomElPanel::MouseMove(TShiftState shift, int x, int y) {
  const auto life = Life();
  Themed::MouseMove(shift, x, y);
  if (life.expired() || !drag_ || !drag_->control || !shift.left) return;
  const TPoint way = ClientToScreen({x, y}) - drag_->from;
  TRect to = drag_->bounds;
  if (drag_->edges == ebRect) {
    to = to.Offset(way.x, way.y);
  } else {
    const TSize least = WithEdges({SystemMetrics::scroll_bar_width, SystemMetrics::scroll_bar_width});
    if (drag_->edges & ebLeft) to.left = std::min(to.left + way.x, to.right - least.cx);
    if (drag_->edges & ebTop) to.top = std::min(to.top + way.y, to.bottom - least.cy);
    if (drag_->edges & ebRight) to.right = std::max(to.right + way.x, to.left + least.cx);
    if (drag_->edges & ebBottom) to.bottom = std::max(to.bottom + way.y, to.top + least.cy);
  }
  drag_->control->SetBounds(to.left, to.top, to.Width(), to.Height());
}

void TCustomElPanel::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  const auto life = Life();
  if (button == mbLeft && drag_) {
    const bool moved = drag_->control == this && drag_->bounds.TopLeft() != BoundsRect().TopLeft();
    drag_.reset();
    if (GetParent()) GetParent()->Realign();
    if (moved && !life.expired()) DoMove();
  }
  if (!life.expired()) Themed::MouseUp(button, shift, x, y);
}

}  // namespace quillbox::el
