#include "controls/el/forms/image_form.h"

#include <algorithm>
#include <utility>

#include "controls/el/forms/messages.h"
#include "controls/el/tools/change.h"
#include "platform/base/reference_property.h"
#include "platform/ui/forms.h"
#include "platform/ui/layout.h"

namespace quillbox::el {
namespace {

using Kind = TControlEvent::Kind;

TBitmap BitmapOf(TImage& image) {
  TBitmap bitmap;
  bitmap.Assign(image.Picture());
  return bitmap;
}

TPoint ScrolledBy(const TWinControl& host) {
  const auto* control = dynamic_cast<const TCustomControl*>(&host);
  return control ? TPoint{control->GetScrollBar(false).position, control->GetScrollBar(true).position} : TPoint();
}

}  // namespace

// ---- Links ----

void TImgFormChangeLink::Follow(TCustomElImageForm* form) {
  if (form_) form_->DetachLink(*this);
  if (form) form->AttachLink(*this);
}

bool TImgFormChangeLink::PaintBehind(const TControl& control, TCanvas& canvas) const {
  const TWinControl* host = form_ ? form_->HostControl() : nullptr;
  if (!host || host == &control) return false;
  form_->PaintFormBackground(canvas, control.ClientRect(), false, host->ScreenToClient(control.ClientOrigin()));
  return true;
}

void TImgFormChangeLink::DoChange() {
  if (OnChange) OnChange(form_);
}

void TCustomElImageForm::AttachLink(TImgFormChangeLink& link) {
  if (link.form_) link.form_->DetachLink(link);
  link.form_ = this;
  links_.push_back(&link);
}

void TCustomElImageForm::DetachLink(TImgFormChangeLink& link) {
  if (std::erase(links_, &link) > 0) link.form_ = nullptr;
}

void TCustomElImageForm::NotifyLinks() {
  for (size_t i = 0; i < links_.size(); ++i) links_[i]->DoChange();
}

// ---- Life ----

const ClassInfo& TCustomElImageForm::Info() {
  using T = TCustomElImageForm;
  static const ClassInfo info =
      ClassTable<T>("TElImageForm", TComponent::Info())
          .Add(Reference<T, TWinControl>("Control", &T::GetControl, &T::SetControl))
          .Object("Background", &T::Background)
          .Enumeration("BackgroundType", BackgroundTypeNames(), &T::GetBackgroundType, &T::SetBackgroundType,
                       bgtColorFill)
          .Property("GradientStartColor", &T::GetGradientStartColor, &T::SetGradientStartColor)
          .Property("GradientEndColor", &T::GetGradientEndColor, &T::SetGradientEndColor)
          .Property("GradientSteps", &T::GetGradientSteps, &T::SetGradientSteps, std::int64_t{16})
          .Add(Reference<T, TImage>("FormImage", &T::GetFormImage, &T::SetFormImage))
          .Property("ChangeFormRegion", &T::GetChangeFormRegion, &T::SetChangeFormRegion, false)
          .Property("TransparentColor", &T::GetTransparentColor, &T::SetTransparentColor)
          .Field("MoveForm", &T::MoveForm, false)
          .Add(ReferenceField("CaptionControl", &T::CaptionControl));
  return info;
}
const ClassInfo& TCustomElImageForm::Class() const { return Info(); }

TCustomElImageForm::TCustomElImageForm(TComponent* owner) : TComponent(owner) {
  background_.OnChange = [this](TObject*) { BackgroundChanged(); };
  hook_.OnBeforeProcess = [this](TObject*, TControlEvent& event, bool& handled) { HostEventComes(event, handled); };
  hook_.OnAfterProcess = [this](TObject*, TControlEvent& event, bool&) { HostEventPassed(event); };
  hook_.SetControl(HostControl());
  hook_.SetActive(true);
}

TCustomElImageForm::~TCustomElImageForm() { Destroying(); }

void TCustomElImageForm::BeforeDestruction() {
  SetFormImage(nullptr);
  while (!links_.empty()) {
    TImgFormChangeLink& link = *links_.back();
    DetachLink(link);
    link.DoChange();
  }
}

void TCustomElImageForm::Loaded() {
  TComponent::Loaded();
  if (transparent_color_ == clNone) return PictureChanged();
  UpdateRegion();
  NotifyLinks();
}

void TCustomElImageForm::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed && component == control_) SetControl(nullptr);
  if (operation == TOperation::Removed && component == watched_image_) SetFormImage(nullptr);
  TComponent::Notification(component, operation);
}

TWinControl* TCustomElImageForm::HostControl() const {
  return control_ ? control_ : dynamic_cast<TWinControl*>(Owner());
}

void TCustomElImageForm::SetControl(TWinControl* control) {
  if (!Changes(control_, control)) return;
  if (control) FreeNotification(control);
  hook_.SetControl(HostControl());
  hook_.SetActive(true);
  UpdateRegion();
  BackgroundChanged();
}

// ---- The host's events ----

void TCustomElImageForm::HostEventComes(TControlEvent& event, bool& handled) {
  TWinControl& host = *HostControl();
  if (event.kind == Kind::MouseDown) Pressed(host, event);
  if (event.kind != Kind::PaintBackground) return;
  WatchForDrags(host);
  const bool plain_window = type_ == bgtColorFill && &host == Owner();
  if (plain_window || Perform(host, {EL_OWNBKGND})) return;
  if (Changes(scrolled_, ScrolledBy(host))) {  // which moves the background of all, and not only of what is painted
    host.Invalidate();
    Broadcast(host, {EL_BKGNDCHANGED});
  }
  PaintFormBackground(*event.canvas, event.canvas->ClipRect(), true, {});
  handled = true;
}

void TCustomElImageForm::HostEventPassed(const TControlEvent& event) {
  if (event.kind != Kind::Resize && event.kind != Kind::MouseWheel) return;
  HostControl()->Invalidate();
  Broadcast(*HostControl(), {EL_BKGNDCHANGED});
}

// Presses on the host's empty places go to the rows and columns that cover them.
void TCustomElImageForm::WatchForDrags(TControl& control) {
  auto* holder = dynamic_cast<TWinControl*>(&control);
  for (int i = 0; holder && i < holder->ControlCount(); ++i) {
    TControl* child = holder->Controls(i);
    child->RemoveHook(this);
    if (dynamic_cast<TBox*>(child) || dynamic_cast<TGraphicControl*>(child))
      child->AddHook(this, [this, child](TControlEvent& event) { Pressed(*child, event); });
    if (dynamic_cast<TBox*>(child)) WatchForDrags(*child);
  }
}

void TCustomElImageForm::Pressed(const TControl& control, TControlEvent& event) {
  if (!MoveForm || event.kind != Kind::MouseDown || event.mouse->button != mbLeft) return;
  const bool empty_place = &control == HostControl() || dynamic_cast<const TBox*>(&control);
  if (CaptionControl ? CaptionControl.Get() != &control : !empty_place) return;
  event.handled = true;
  if (TForm* form = control.ParentForm()) form->BeginMove();
}

// ---- The background ----

TRect TCustomElImageForm::LayoutOf(TWinControl& host, TPoint& origin) {
  TRect layout = host.ClientRect();
  if (const auto* scrolled = dynamic_cast<TCustomControl*>(&host)) {
    const auto across = scrolled->GetScrollBar(false), down = scrolled->GetScrollBar(true);
    layout.right = std::max(layout.right, across.max - across.min);
    layout.bottom = std::max(layout.bottom, down.max - down.min);
    origin = origin + ScrolledBy(host);
  }
  Perform(host, {EL_BKGNDAREA, &layout});
  return layout;
}

const TBitmap& TCustomElImageForm::Stretched(TSize size) {
  if (size != TSize{stretch_cache_.GetWidth(), stretch_cache_.GetHeight()}) {
    stretch_cache_.SetSize(size.cx, size.cy);
    if (!stretch_cache_.Empty()) stretch_cache_.Canvas().StretchDraw({0, 0, size.cx, size.cy}, background_);
  }
  return stretch_cache_;
}

void TCustomElImageForm::PaintFormBackground(TCanvas& canvas, const TRect& rect, bool direct, TPoint origin) {
  TWinControl* host = HostControl();
  if (!host) return;
  const TRect layout = LayoutOf(*host, origin);
  TColor color = host->GetColor();
  if (IsGradient(type_)) {
    FillSolidRect(canvas, rect, color);
    gradient_.vertical = type_ == bgtVertGradient;
    return GradientFillClipped(canvas, rect, layout, gradient_, origin);
  }
  if (type_ == bgtColorFill || background_.Empty()) return FillSolidRect(canvas, rect, color);
  if (type_ == bgtTopLeftBitmap) color = BottomRightColor(background_);
  const bool stretched = type_ == bgtStretchBitmap;
  const TBitmap& picture = stretched ? Stretched({host->GetWidth(), host->GetHeight()}) : background_;
  const TElBkGndType type = stretched ? bgtTileBitmap : type_;
  if (direct && origin == TPoint())
    PaintBackgroundLayer(canvas, rect, picture, {type, color, layout});
  else
    PaintBackgroundArea(canvas, rect, type, picture, color, origin, layout);
}

void TCustomElImageForm::BackgroundChanged() {
  stretch_cache_.SetSize(0, 0);
  if (TWinControl* host = HostControl(); host && !host->BeingDestroyed()) host->Invalidate();
  NotifyLinks();
}

void TCustomElImageForm::GradientChanged() {
  if (IsGradient(type_)) BackgroundChanged();
}

void TCustomElImageForm::SetBackgroundType(TElBkGndType type) {
  if (Changes(type_, type)) BackgroundChanged();
}
void TCustomElImageForm::SetGradientStartColor(TColor color) {
  if (Changes(gradient_.start, color)) GradientChanged();
}
void TCustomElImageForm::SetGradientEndColor(TColor color) {
  if (Changes(gradient_.end, color)) GradientChanged();
}
void TCustomElImageForm::SetGradientSteps(int steps) {
  if (Changes(gradient_.steps, steps)) GradientChanged();
}

// ---- The window's shape ----

void TCustomElImageForm::SetFormImage(TImage* image) {
  if (!Changes(watched_image_, image)) return;
  if (image_) image_->Picture().OnChange = std::exchange(saved_picture_change_, {});
  image_ = image;
  if (!image) return RemoveRegion();
  FreeNotification(image);
  saved_picture_change_ = std::exchange(image->Picture().OnChange, [this](TObject* picture) {
    if (saved_picture_change_) saved_picture_change_(picture);
    PictureChanged();
  });
  PictureChanged();
}

void TCustomElImageForm::PictureChanged() {
  if (Loading() || !image_) return;
  const TBitmap picture = BitmapOf(*image_);
  transparent_color_ = picture.Empty() ? clNone : picture.GetTransparentColor();
  UpdateRegion();
  NotifyLinks();
}

void TCustomElImageForm::SetChangeFormRegion(bool on) {
  if (Changes(change_region_, on)) UpdateRegion();
}

void TCustomElImageForm::SetTransparentColor(TColor color) {
  if (!Changes(transparent_color_, color) || Loading()) return;
  UpdateRegion();
  NotifyLinks();
}

void TCustomElImageForm::RemoveRegion() {
  if (shaped_ && !shaped_->BeingDestroyed()) shaped_->SetRegion({});
  shaped_ = nullptr;
}

void TCustomElImageForm::UpdateRegion() {
  RemoveRegion();
  if (!change_region_ || !image_ || !HostControl()) return;
  shaped_ = HostControl();
  shaped_->SetRegion(RegionFromBitmap(BitmapOf(*image_), transparent_color_));
}

}  // namespace quillbox::el
