#include "controls/entry/entry_labels.h"

#include <utility>

#include "controls/entry/controller.h"
#include "controls/entry/string_resources.h"
#include "platform/base/reference_property.h"
#include "platform/ui/forms.h"

namespace quillbox {

// ---- The label ----

const ClassInfo& TOvcAttachedLabel::Info() {
  static const ClassInfo info = ClassTable<TOvcAttachedLabel>("TOvcAttachedLabel", TLabel::Info())
                                    .Add(Reference<TOvcAttachedLabel, TControl>(
                                        "Control", &TOvcAttachedLabel::GetControl, &TOvcAttachedLabel::SetControl));
  return info;
}
const ClassInfo& TOvcAttachedLabel::Class() const { return Info(); }

TOvcAttachedLabel::TOvcAttachedLabel(TComponent* owner, TControl* control) : TLabel(owner) { SetControl(control); }

void TOvcAttachedLabel::SetControl(TControl* control) {
  control_ = control;
  FocusControl = dynamic_cast<TWinControl*>(control);
}

void TOvcAttachedLabel::SetBounds(int left, int top, int width, int height) {
  const TRect old = BoundsRect();
  TLabel::SetBounds(left, top, width, height);
  if (old != BoundsRect()) TellControl();
}

void TOvcAttachedLabel::Loaded() {
  TLabel::Loaded();
  TellControl();
}

void TOvcAttachedLabel::TellControl() {
  auto* labelled = dynamic_cast<TOvcLabelledControl*>(control_.Get());
  if (!labelled || !GetParent()) return;
  if (!labelled->LabelInfo().placing_) labelled->LabelInfo().Attach(this);
}

// ---- The control's side ----

const ClassInfo& TOvcLabelInfo::Info() {
  static const ClassInfo info =
      ClassTable<TOvcLabelInfo>("TOvcLabelInfo", TPersistent::Info())
          .Property("OffsetX", &TOvcLabelInfo::GetOffsetX, &TOvcLabelInfo::SetOffsetX)
          .StoredIf([](const TOvcLabelInfo& i) { return i.GetVisible(); })
          .Property("OffsetY", &TOvcLabelInfo::GetOffsetY, &TOvcLabelInfo::SetOffsetY)
          .StoredIf([](const TOvcLabelInfo& i) { return i.GetVisible(); })
          .Property("Visible", &TOvcLabelInfo::GetVisible, &TOvcLabelInfo::SetVisible, false);
  return info;
}
const ClassInfo& TOvcLabelInfo::Class() const { return Info(); }

TOvcLabelInfo::~TOvcLabelInfo() {
  if (label_) label_->Free();
}

TOvcAttachedLabel& TOvcLabelInfo::Label() const {
  if (!visible_ || !label_) throw Exception(LibraryString(30244));
  return *label_;
}

void TOvcLabelInfo::SetVisible(bool visible) {
  if (visible == visible_) return;
  visible_ = visible;
  TForm* form = NearestParentForm(&control_);
  if (control_.Loading() || !form) return;
  if (TOvcAttachedLabel* old = std::exchange(label_, nullptr)) old->Free();
  if (!visible) return;
  const std::string name = NextFreeComponentName(*form, control_.GetName() + "Label");
  label_ = new TOvcAttachedLabel(form, &control_);
  control_.FreeNotification(label_);
  label_->SetName(name);
  label_->SetCaption(name);
  offset_x_ = offset_y_ = 0;
  placing_ = true;
  label_->SetParent(control_.GetParent());
  const TSize size = label_->PreferredSize();
  label_->SetBounds(control_.GetLeft(), control_.GetTop() - size.cy, size.cx, size.cy);
  placing_ = false;
  label_->BringToFront();
}

void TOvcLabelInfo::SetOffsetX(int offset) {
  offset_x_ = offset;
  RepositionAttachedLabel();
}

void TOvcLabelInfo::SetOffsetY(int offset) {
  offset_y_ = offset;
  RepositionAttachedLabel();
}

// The offsets are taken when the current event is over: a control and its label are
// often moved together.
void TOvcLabelInfo::Attach(TOvcAttachedLabel* label) {
  if (label != label_) {
    if (label_) label_->SetControl(nullptr);
    label_ = label;
    control_.FreeNotification(label);
  }
  Application().Post(&control_, [this] {
    if (!label_) return;
    visible_ = true;
    TakeOffsets();
  });
}

void TOvcLabelInfo::TakeOffsets() {
  offset_x_ = label_->GetLeft() - control_.GetLeft();
  offset_y_ = label_->GetTop() + label_->GetHeight() - control_.GetTop();
}

void TOvcLabelInfo::RepositionAttachedLabel() {
  if (!visible_ || !label_) return;
  placing_ = true;
  label_->SetBounds(control_.GetLeft() + offset_x_, control_.GetTop() + offset_y_ - label_->GetHeight(),
                    label_->GetWidth(), label_->GetHeight());
  placing_ = false;
}

void TOvcLabelInfo::ControlMoved() {
  if (!visible_ || !label_) return;
  Application().Post(&control_, [this] { RepositionAttachedLabel(); });
}

void TOvcLabelInfo::ControlShownOrHidden() {
  if (visible_ && label_) label_->SetVisible(control_.GetVisible());
}

void TOvcLabelInfo::ComponentRemoved(const TComponent* component) {
  if (component != label_) return;
  label_ = nullptr;
  visible_ = false;
}

}  // namespace quillbox
