#include "platform/base/component.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/properties.h"

namespace quillbox {

const ClassInfo& TComponent::Info() {
  static const ClassInfo info = [] {
    PropertyInfo tag;
    tag.name = "Tag";
    tag.default_value = std::int64_t{0};
    tag.get = [](const TPersistent& o) -> PropertyValue {
      return static_cast<std::int64_t>(static_cast<const TComponent&>(o).Tag);
    };
    tag.set = [](TPersistent& o, const PropertyValue& v) {
      static_cast<TComponent&>(o).Tag = static_cast<std::intptr_t>(std::get<std::int64_t>(v));
    };
    return ClassTable<TComponent>("TComponent", TPersistent::Info()).Add(std::move(tag));
  }();
  return info;
}

const ClassInfo& TComponent::Class() const { return Info(); }

TComponent::TComponent(TComponent* owner) : life_(std::make_shared<char>()) {
  if (owner) owner->InsertComponent(this);
}

TComponent::~TComponent() {
  destroying_ = true;
  life_.reset();
  while (!notify_.empty()) {
    TComponent* other = notify_.back();
    notify_.pop_back();
    std::erase(other->notify_, this);
    other->Notification(this, TOperation::Removed);
  }
  while (!components_.empty()) {
    TComponent* child = components_.back();
    components_.pop_back();
    child->owner_ = nullptr;
    child->Free();
  }
  if (owner_) owner_->RemoveComponent(this);
}

void TComponent::Free() {
  Destroying();
  delete this;
}

void TComponent::Destroying() {
  if (destroying_) return;
  destroying_ = true;
  BeforeDestruction();
  // What it owns dies with it and must hear of it while its owner is still whole.
  for (size_t i = components_.size(); i > 0; i = std::min(i - 1, components_.size()))
    components_[i - 1]->Destroying();
}

void TComponent::InsertComponent(TComponent* component) {
  if (component->owner_ == this) return;
  if (!component->name_.empty() && FindComponent(component->name_))
    throw EComponentError("A component named " + component->name_ + " already exists");
  if (component->owner_) component->owner_->RemoveComponent(component);
  components_.push_back(component);
  component->owner_ = this;
  Notification(component, TOperation::Inserted);
}

void TComponent::RemoveComponent(TComponent* component) {
  const auto at = std::find(components_.rbegin(), components_.rend(), component);
  if (at == components_.rend()) return;
  components_.erase(std::next(at).base());
  component->owner_ = nullptr;
  Notification(component, TOperation::Removed);
}

void TComponent::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed) RemoveFreeNotification(component);
  if (destroying_) return;
  for (size_t i = 0; i < components_.size(); ++i)
    if (components_[i] != component) components_[i]->Notification(component, operation);
}

void TComponent::FreeNotification(TComponent* other) {
  if (!other || other == this || std::find(notify_.begin(), notify_.end(), other) != notify_.end()) return;
  notify_.push_back(other);
  other->notify_.push_back(this);
}

void TComponent::RemoveFreeNotification(TComponent* other) {
  std::erase(notify_, other);
  std::erase(other->notify_, this);
}

void TComponent::GetChildren(const std::function<void(TComponent*)>& visit) {}

TComponent* TComponent::FindComponent(const std::string& name) const {
  if (name.empty()) return nullptr;
  for (TComponent* component : components_)
    if (SameText(component->name_, name)) return component;
  return nullptr;
}

int TComponent::GetComponentIndex() const {
  if (!owner_) return -1;
  const auto& all = owner_->components_;
  return static_cast<int>(std::find(all.begin(), all.end(), this) - all.begin());
}

void TComponent::SetComponentIndex(int index) {
  if (!owner_) return;
  auto& all = owner_->components_;
  std::erase(all, this);
  all.insert(all.begin() + std::clamp(index, 0, static_cast<int>(all.size())), this);
}

void TComponent::SetName(const std::string& name) {
  if (name == name_) return;
  const auto letter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; };
  const bool valid =
      name.empty() ||
      (letter(name[0]) && std::all_of(name.begin(), name.end(), [&](char c) { return letter(c) || IsDigit(c); }));
  if (!valid) throw EComponentError("''" + name + "'' is not a valid component name");
  if (owner_ && !SameText(name, name_) && owner_->FindComponent(name))
    throw EComponentError("A component named " + name + " already exists");
  name_ = name;
}

}  // namespace quillbox
