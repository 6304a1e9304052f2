#include "controls/entry/entry_control.h"

#include "platform/base/reference_property.h"

namespace quillbox {

const ClassInfo& TOvcGraphicControl::Info() {
  static const ClassInfo info = ClassTable<TOvcGraphicControl>("TOvcGraphicControl", TControl::Info())
                                    .ReadOnlyText("About", kEntryControlsVersion);
  return info;
}
const ClassInfo& TOvcGraphicControl::Class() const { return Info(); }

// ---- Window controls ----

const ClassInfo& TOvcCustomControl::Info() {
  static const ClassInfo info = ClassTable<TOvcCustomControl>("TOvcCustomControl", TCustomControl::Info())
                                    .ReadOnlyText("About", kEntryControlsVersion)
                                    .Object("LabelInfo", &TOvcCustomControl::LabelInfo);
  return info;
}
const ClassInfo& TOvcCustomControl::Class() const { return Info(); }

TOvcCustomControl::TOvcCustomControl(TComponent* owner) : TCustomControl(owner), label_info_(*this) {}

TOvcCustomControl::~TOvcCustomControl() { Destroying(); }

void TOvcCustomControl::SetBounds(int left, int top, int width, int height) {
  const TRect old = BoundsRect();
  TCustomControl::SetBounds(left, top, width, height);
  if (HandleAllocated() && old != BoundsRect()) label_info_.ControlMoved();
}

void TOvcCustomControl::CMVisibleChanged() {
  TCustomControl::CMVisibleChanged();
  label_info_.ControlShownOrHidden();
}

void TOvcCustomControl::WMSetFocus(TWinControl* previous) {
  TCustomControl::WMSetFocus(previous);
  Application().Post(this, [this] {
    if (AfterEnter) AfterEnter(this);
  });
}

void TOvcCustomControl::WMKillFocus(TWinControl* next) {
  TCustomControl::WMKillFocus(next);
  Application().Post(this, [this] {
    if (AfterExit) AfterExit(this);
  });
}

void TOvcCustomControl::Loaded() {
  TCustomControl::Loaded();
  CollectionsLoaded();
}

void TOvcCustomControl::Notification(TComponent* component, TOperation operation) {
  TCustomControl::Notification(component, operation);
  if (operation == TOperation::Removed) label_info_.ComponentRemoved(component);
}

void TOvcCustomControl::GetChildren(const std::function<void(TComponent*)>& visit) {
  TCustomControl::GetChildren([&](TComponent* child) {
    if (!HasItem(child)) visit(child);
  });
  VisitStoredItems(visit);
}

// ---- With a controller ----

const ClassInfo& TOvcCustomControlEx::Info() {
  static const ClassInfo info =
      ClassTable<TOvcCustomControlEx>("TOvcCustomControlEx", TOvcCustomControl::Info())
          .Add(Reference<TOvcCustomControlEx, TOvcController>("Controller", &TOvcCustomControlEx::GetController,
                                                              &TOvcCustomControlEx::SetController));
  return info;
}
const ClassInfo& TOvcCustomControlEx::Class() const { return Info(); }

TOvcController* TOvcCustomControlEx::GetController() const {
  return controller_ ? controller_.Get() : LocateFormController(NearestParentForm(this));
}

void TOvcCustomControlEx::CreateWnd() {
  if (!GetController() && !Loading()) throw ENoControllerAssigned();
  TOvcCustomControl::CreateWnd();
}

// ---- Items of a collection ----

const ClassInfo& TOvcCollectibleControl::Info() {
  static const ClassInfo info =
      ClassTable<TOvcCollectibleControl>("TOvcCollectibleControl", TOvcCustomControl::Info());
  return info;
}
const ClassInfo& TOvcCollectibleControl::Class() const { return Info(); }

TOvcCollectibleControl::TOvcCollectibleControl(TComponent* owner) : TOvcCustomControl(owner) {}

TOvcCollectibleControl::~TOvcCollectibleControl() {
  Destroying();
  if (collection_) collection_->Remove(this);
}

void TOvcCollectibleControl::JoinCollection() {
  auto* owner = dynamic_cast<TOvcCollectionStreamer*>(Owner());
  if (!owner) throw Exception(LibraryString(30242));
  TOvcCollection& collection = owner->CollectionFor(Class());
  collection.Insert(this);
  collection_ = &collection;
}

void TOvcCollectibleControl::SetName(const std::string& name) {
  TOvcCustomControl::SetName(name);
  if (collection_) collection_->Changed();
}

}  // namespace quillbox
