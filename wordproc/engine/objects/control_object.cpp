#include "wordproc/engine/objects/control_object.h"

#include "wordproc/document/document.h"
#include "wordproc/engine/objects/object_drawing.h"
#include "wordproc/formats/html/escaping.h"

namespace quillbox::wp {
namespace {

constexpr int kOutOfSight = -1000;

// Passes an event of the control on to the object's handler of the moment.
template <class... Args>
TEvent<Args...> Relay(const TEvent<Args...>& handler) {
  return [&handler](TObject* sender, Args... args) {
    if (handler) handler(sender, args...);
  };
}

}  // namespace

void ControlObject::SetControl(TComponent* component) {
  auto* control = dynamic_cast<TWinControl*>(component);
  if (control == control_.Get()) return;
  if (control_) control_->Free();
  control_ = control;
  ParentWindow = nullptr;
  if (!control) return;
  if (control->Owner() != this) InsertComponent(control);
  control->TagObject = this;
  control->Hide();
  control->SetLeft(kOutOfSight);
  control->OnExit = [this](TObject*) { StopEdit(); };
  control->OnMouseDown = Relay(OnMouseDown);
  control->OnMouseMove = Relay(OnMouseMove);
  control->OnMouseUp = Relay(OnMouseUp);
  control->OnClick = Relay(OnClick);
  control->OnDblClick = Relay(OnDblClick);
  WatchControl();
}

void ControlObject::ControlChanged() {
  if (!showing_) FontChanged();
}

void ControlObject::MoveControlTo(TComponent* window) {
  control_->Hide();
  control_->SetParent(dynamic_cast<TWinControl*>(window));
}

// ---- On the screen ----

void ControlObject::PaintObject() {
  TWinControl* editor = WindowOf(*this);
  if (!editor || ForeignCanvas) return Paint();
  if (!control_) return;
  const ScopedValue showing(showing_, true);
  Place();
  SetParentWindow(editor);
  TFont font;
  AssignObjectFont(font, *this);
  if (font.Spec() != control_->Font().Spec() || font.GetColor() != control_->Font().GetColor())
    control_->Font().Assign(font);
  control_->SetColor(ColorToRGB(GetColor()));            // the system's would be grey behind a check box
  if (Canvas) Canvas->FillRect(ScreenRect, GetColor());  // which is seen through it
  PlaceControl(*control_);
  control_->Show();
  ValidateObjectRect();
}

void ControlObject::PlaceControl(TWinControl& control) {
  if (control.BoundsRect() != ScreenRect)
    control.SetBounds(ScreenRect.left, ScreenRect.top, ScreenRect.Width(), ScreenRect.Height());
}

void ControlObject::HideObject() {
  if (control_) control_->Hide();
}

// ---- On paper ----

void ControlObject::Paint() {
  TCanvas* canvas = CanvasOf(*this);
  if (!canvas || !control_) return;
  const SavedCanvas saved(*canvas);
  canvas->IntersectClipRect(ScreenRect);
  Canvas->SelectFont(*this);
  canvas->Brush().SetColor(GetColor());
  canvas->Brush().SetStyle(bsSolid);
  canvas->FillRect(ScreenRect);
  canvas->Brush().SetStyle(bsClear);
  PaintContent(*canvas);
}

void ControlObject::PaintOneLine(TCanvas& canvas, int indent) {
  const int pixel = PixelOf(*this);
  canvas.TextOut(ScreenRect.left + indent * pixel, ScreenRect.top + pixel, GetText());
}

// ---- HTML ----

void ControlObject::ReadNameAndText(const TWPCustomTextReader& reader) {
  constexpr int kHeightOfOneLine = 300;
  if (const auto name = reader.GetTagParam("name")) {
    ObjName = *name;
    SetText({});
  }
  if (const auto text = reader.GetTagParam("text")) SetText(*text);
  SetHeightTW(kHeightOfOneLine);
}

std::string ControlObject::NameAttribute() const { return " NAME=\"" + html::Escaped(ObjName) + "\""; }

}  // namespace quillbox::wp
