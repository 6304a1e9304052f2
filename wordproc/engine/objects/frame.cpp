#include "wordproc/engine/objects/frame.h"

#include "platform/base/numbers.h"
#include "platform/ui/forms.h"
#include "wordproc/document/objects/entries.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/objects/object_env.h"

namespace quillbox::wp {
namespace {

constexpr int kLeastSize = 16;  // pixels, of the frame
constexpr int kLeastRuleHeight = 8;
constexpr int kLeastTwips = 10;
constexpr int kTremor = 1;  // pixels that are no drag yet
constexpr unsigned kDeafAfterDoubleClickMs = 300;

constexpr TPoint kEdgesOfHandle[] = {{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}};
constexpr TCursor kCursorOfHandle[] = {crSizeNWSE, crSizeNS, crSizeNESW, crSizeWE};  // and so the opposite ones

bool Floats(const TTextObj& entry) {
  return entry.Type == RefType::ParRelative || entry.Type == RefType::PageRelative;
}

// In place of an object that cannot be drawn.
void CrossOut(TCanvas& canvas, const TRect& rect) {
  canvas.Pen().Assign(TPen());
  canvas.MoveTo(rect.left, rect.top);
  canvas.LineTo(rect.right, rect.bottom);
  canvas.MoveTo(rect.left, rect.bottom);
  canvas.LineTo(rect.right, rect.top);
}

}  // namespace

// ---- A handle ----

TWPFrameObjectIcon::TWPFrameObjectIcon(TWPFrameObject& frame, int number)
    : TGraphicControl(&frame), frame_(frame), number_(number) {
  TControl::SetParent(&frame);
  TControl::SetCursor(kCursorOfHandle[number % std::size(kCursorOfHandle)]);
}

TPoint TWPFrameObjectIcon::Edges() const { return kEdgesOfHandle[number_]; }

void TWPFrameObjectIcon::Paint() {
  TCanvas& canvas = Canvas();
  canvas.Pen().Assign(TPen());
  canvas.Pen().SetColor(WPFrameColor);
  canvas.Brush().SetStyle(bsSolid);
  canvas.Brush().SetColor(clWindow);
  canvas.Rectangle(ClientRect());
}

void TWPFrameObjectIcon::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  if (button == mbLeft) frame_.HandleMouseDown(*this, ClientToScreen({x, y}));
}

void TWPFrameObjectIcon::MouseMove(TShiftState shift, int x, int y) {
  frame_.HandleMouseMove(*this, ClientToScreen({x, y}));
}

void TWPFrameObjectIcon::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  if (button == mbLeft) frame_.HandleMouseUp();
}

// ---- Showing ----

TWPFrameObject::TWPFrameObject(TWPObjectEnv& env, TWinControl& editor)
    : TCustomControl(&editor), env_(env), engine_(env.Engine()) {
  Hide();
  TControl::SetCursor(crArrow);
  for (size_t i = 0; i < handles_.size(); ++i) handles_[i] = new TWPFrameObjectIcon(*this, static_cast<int>(i));
  TControl::SetParent(&editor);
}

void TWPFrameObject::ShowEntry(TTextObj* entry) {
  if (std::exchange(entry_, entry) != entry) drag_.reset();
  if (drag_) return;
  if (entry) engine_.Layout.Update();
  if (!entry_ || !entry_->Placed) return Hide();
  ShowHandles();
  Place(engine_.View.ToWindow(entry_->Rect).Inflated(kBorder, kBorder));
  Show();
  BringToFront();
  Invalidate();
}

void TWPFrameObject::Follow(int dx, int dy) {
  if (entry_ && !drag_) Place(BoundsRect().Offset(dx, dy));
}

void TWPFrameObject::ShowHandles() {
  const TWPObject& object = *entry_->Object;
  const bool is_fixed = object.NoSharing || dynamic_cast<const TWPObjectField*>(&object);
  for (TWPFrameObjectIcon* handle : handles_) {
    const TWPEditOption option = handle->IsCorner()       ? wpObjectResizingKeepRatio
                                 : handle->Edges().x != 0 ? wpObjectResizingWidth
                                                          : wpObjectResizingHeight;
    handle->SetVisible(!is_fixed && engine_.Text.EditOptions.Has(option));
  }
}

void TWPFrameObject::SetBounds(int left, int top, int width, int height) {
  TCustomControl::SetBounds(left, top, std::max(width, 2 * kBorder), std::max(height, 2 * kBorder));
  PlaceHandles();
}

void TWPFrameObject::PlaceHandles() {
  constexpr int kSize = TWPFrameObjectIcon::kSize;
  for (TWPFrameObjectIcon* handle : handles_) {
    if (!handle) continue;
    const TPoint edges = handle->Edges();
    handle->SetBounds((GetWidth() - kSize) * (edges.x + 1) / 2, (GetHeight() - kSize) * (edges.y + 1) / 2, kSize,
                      kSize);
  }
}

void TWPFrameObject::Paint() {
  TCanvas& canvas = Canvas();
  const bool thin = engine_.Text.ViewOptions.Has(wpThinObjectFrames);
  const TRect inner = ClientRect().Inflated(-kBorder, -kBorder);
  canvas.Brush().SetStyle(bsSolid);
  canvas.Brush().SetColor(engine_.Painter.GetPaperColor());
  canvas.FillRect(ClientRect());
  if (!thin) {
    canvas.Brush().SetColor(WPFrameColor);
    canvas.Brush().SetStyle(bsBDiagonal);
    canvas.FillRect(ClientRect());
  }
  if (entry_) {
    const SavedCanvas saved(canvas);
    canvas.IntersectClipRect(inner);
    ObjectSurface surface(engine_, canvas, MulDiv(kScreenPixelsPerInch, engine_.View.GetZooming(), 100));
    surface.FillBackground(*entry_->Object, inner);
    surface.SelectFont(*entry_->Object);
    try {
      entry_->Object->PaintTo(surface, inner);
    } catch (const std::exception&) {
      CrossOut(canvas, inner);
    }
  }
  canvas.Brush().SetStyle(bsClear);
  canvas.Pen().Assign(TPen());
  canvas.Pen().SetColor(WPFrameColor);
  canvas.Pen().SetStyle(thin ? psDot : psSolid);
  canvas.Rectangle(inner.Inflated(1, 1));
}

// ---- Resizing ----

void TWPFrameObject::HandleMouseDown(TWPFrameObjectIcon& handle, TPoint point) {
  if (!entry_) return;
  const bool has_ratio = entry_->Object->GetWidthTW() > 0 && entry_->Object->GetHeightTW() > 0;
  drag_ = Drag{point, BoundsRect(), true, handle.IsCorner() && has_ratio};
}

void TWPFrameObject::HandleMouseMove(TWPFrameObjectIcon& handle, TPoint point) {
  if (!drag_ || !drag_->resizes) return;
  const TPoint distance = point - drag_->start;
  const bool trembles = std::abs(distance.x) <= kTremor && std::abs(distance.y) <= kTremor;
  Place(trembles ? drag_->bounds : Resized(handle, distance));
  Invalidate();
}

TRect TWPFrameObject::Resized(const TWPFrameObjectIcon& handle, TPoint distance) const {
  const TWPObject& object = *entry_->Object;
  const TRect& old = drag_->bounds;
  const TPoint edges = handle.Edges();
  TPoint growth{distance.x * edges.x, distance.y * edges.y};
  if (handle.IsCorner()) growth.x = growth.y = std::abs(growth.x) < std::abs(growth.y) ? growth.x : growth.y;

  const int least_height = dynamic_cast<const TWPOHorzLine*>(&object) ? kLeastRuleHeight : kLeastSize;
  const int height = edges.y == 0 ? old.Height() : std::max(old.Height() + growth.y, least_height);
  int width = edges.x == 0 ? old.Width() : std::max(old.Width() + growth.x, kLeastSize);
  if (drag_->keeps_ratio)
    width = MulDiv(height - 2 * kBorder, object.GetWidthTW(), object.GetHeightTW()) + 2 * kBorder;
  return TRect::Sized(edges.x < 0 ? old.right - width : old.left, edges.y < 0 ? old.bottom - height : old.top,
                      width, height);
}

void TWPFrameObject::HandleMouseUp() {
  if (!drag_ || !drag_->resizes) return;
  const Drag drag = *drag_;
  const bool changes = BoundsRect() != drag.bounds && env_.MayEdit() && entry_;
  if (changes) {
    const SeparateStep step(engine_.Text, UndoAction::ResizeGraphic);
    const bool moves = Floats(*entry_) && BoundsRect().TopLeft() != drag.bounds.TopLeft();
    const TPoint place = PlaceInText();
    TakeSize(*entry_, drag);
    if (moves && entry_ && env_.OnObjectMove) env_.OnObjectMove(engine_.Editor(), *entry_, place);
  }
  drag_.reset();
  env_.RefreshFrame();
  if (!changes) return;
  engine_.View.MakeCursorVisible();
  if (env_.OnChanged)
    env_.OnChanged(engine_.Editor());
  else
    env_.ChangePending = true;
}

// A side that was not dragged keeps its twips, which pixels would round.
void TWPFrameObject::TakeSize(TTextObj& entry, const Drag& drag) {
  const auto twips = [this](int frame_pixels) {
    constexpr int kTwipsPerPixelInPercent = 100 * kTwipsPerInch / kScreenPixelsPerInch;
    return std::max(MulDiv(frame_pixels - 2 * kBorder, kTwipsPerPixelInPercent, engine_.View.GetZooming()),
                    kLeastTwips);
  };
  const ObjectPtr object = entry.Object;
  const int old_width = object->GetWidthTW();
  const int old_height = object->GetHeightTW();
  const int height = GetHeight() == drag.bounds.Height() && old_height > 0 ? old_height : twips(GetHeight());
  int width = GetWidth() == drag.bounds.Width() && old_width > 0 ? old_width : twips(GetWidth());
  if (drag.keeps_ratio) width = MulDiv(height, old_width, old_height);

  TWPRTFText& text = engine_.Text;
  for (TTextObj& one : text.References)
    if (one.Object == object)
      text.History.SaveObjectUndo(&one, SnapshotKind::ObjectSize, UndoAction::ResizeGraphic);
  for (TTextObj& one : text.References)
    if (one.Object == object) SetObjectSize(text, &one, width, height);
  engine_.FormatAndShow();
}

// ---- Moving ----

TMouseMessage TWPFrameObject::ForEditor(TMouseButton button, TShiftState shift, int x, int y) const {
  return {button, shift, GetLeft() + x, GetTop() + y};
}

void TWPFrameObject::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  if (shift.double_click || button != mbLeft) {
    TMouseMessage message = ForEditor(button, shift, x, y);
    if (button == mbLeft && GetParent()->OnMouseDown)
      GetParent()->OnMouseDown(GetParent(), button, shift, message.x, message.y);
    if (button == mbRight) GetParent()->WMRButtonDown(message);
  } else if (entry_ && engine_.Text.EditOptions.Has(wpObjectMoving)) {
    drag_ = Drag{ClientToScreen({x, y}), BoundsRect(), false, false};
  }
}

void TWPFrameObject::MouseMove(TShiftState shift, int x, int y) {
  if (drag_) {
    if (!drag_->resizes) MoveBody(ClientToScreen({x, y}));
    return;
  }
  TMouseMessage message = ForEditor(mbLeft, shift, x, y);
  GetParent()->WMMouseMove(message);
}

// Beyond the top or bottom of the window the text scrolls under it.
void TWPFrameObject::MoveBody(TPoint point) {
  const TPoint distance = point - drag_->start;
  if (BoundsRect() == drag_->bounds && std::abs(distance.x) <= kTremor && std::abs(distance.y) <= kTremor) return;
  Place(drag_->bounds.Offset(distance.x, distance.y));
  TextView& view = engine_.View;
  const int above = -GetTop();
  const int below = BoundsRect().bottom - view.WindowSize().cy;
  if (above > 0 && distance.y < 0) view.ScrollUp(above);
  if (below > 0 && distance.y > 0) view.ScrollDown(below);
  engine_.Text.Cursor = DropTarget();
  view.MakeCursorVisible();
}

TextPos TWPFrameObject::DropTarget() const {
  const TPoint corner = engine_.View.FromWindow({GetLeft() + kBorder, GetTop() + kBorder});
  const TextPos place = engine_.Positions.PosAtPoint(corner);
  return Floats(*entry_) ? TextPos{place.par, 0} : place;
}

// Of its inner top left corner, in pixels at 100 %.
TPoint TWPFrameObject::PlaceInText() const {
  const TPoint corner = engine_.View.FromWindow({GetLeft() + kBorder, GetTop() + kBorder});
  const auto pixels = [this](int units) {
    return MulDiv(units, kScreenPixelsPerInch, engine_.Layout.Settings.Resolution);
  };
  return {pixels(corner.x), pixels(corner.y)};
}

void TWPFrameObject::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  if (!drag_) {
    TMouseMessage message = ForEditor(button, shift, x, y);
    if (button == mbRight) GetParent()->WMRButtonUp(message);
    return;
  }
  if (button != mbLeft || drag_->resizes) return;
  const bool is_deaf = double_clicked_ && GetTickCount() - *double_clicked_ < kDeafAfterDoubleClickMs;
  const bool moved = BoundsRect() != drag_->bounds;
  const ScopeExit show_again([this] {
    drag_.reset();
    IgnoringErrors([this] { env_.RefreshFrame(); });
  });
  if (moved && !is_deaf && env_.MayEdit() && entry_) Drop();
}

void TWPFrameObject::Drop() {
  if (Floats(*entry_)) {
    if (env_.OnObjectMove) env_.OnObjectMove(engine_.Editor(), *entry_, PlaceInText());
  } else if (env_.OnObjectDrop) {
    env_.OnObjectDrop(engine_.Editor(), *entry_, DropTarget());
  }
  engine_.FormatAndShow();
}

void TWPFrameObject::DblClick() {
  if (!entry_) return;
  const ObjectPtr object = entry_->Object;
  const int number = entry_->Number;
  drag_.reset();
  double_clicked_ = GetTickCount();
  object->DoubleClicked();
  if (TTextObj* entry = engine_.Text.References.FindReference(number); entry && env_.OnTextObjectEdit)
    env_.OnTextObjectEdit(engine_.Editor(), *entry, object->Editing);
  env_.HideFrame();
  if (object->Editing) object->Changed();
  if (auto* control = dynamic_cast<TWinControl*>(object->GetControl())) {
    IgnoringErrors([&] {
      object->PaintObject();  // it was hidden under the frame
      control->FocusIfPossible();
    });
  }
}

}  // namespace quillbox::wp
