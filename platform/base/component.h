#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/base/errors.h"
#include "platform/base/object.h"

namespace quillbox {

// An object with a name, an owner that frees it, and news of the death of the
// components that it refers to.
//
// Make components with `new` and an owner, or without an owner and free them with
// Free(). Free() and the owner both run BeforeDestruction() while every derived
// part is still alive; a plain `delete` (or a component on the stack) does so only
// when the class's own destructor calls Destroying().
class TComponent : public TPersistent {
 public:
  explicit TComponent(TComponent* owner = nullptr);
  ~TComponent() override;
  void Free();

  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TComponent* Owner() const { return owner_; }
  int ComponentCount() const { return static_cast<int>(components_.size()); }
  TComponent* Components(int index) const { return components_.at(index); }
  TComponent* FindComponent(const std::string& name) const;  // ignores case
  int GetComponentIndex() const;
  void SetComponentIndex(int index);
  void InsertComponent(TComponent* component);
  void RemoveComponent(TComponent* component);

  const std::string& GetName() const { return name_; }
  // Raises "''%s'' is not a valid component name" or "A component named %s already exists".
  virtual void SetName(const std::string& name);

  std::intptr_t Tag = 0;
  TObject* TagObject = nullptr;  // borrowed

  // States. Loading lasts from the stream's first property to Loaded().
  bool Loading() const { return loading_; }
  bool BeingDestroyed() const { return destroying_; }
  virtual void Loaded() { loading_ = false; }

  // Asks for Notification(other, Removed) when `other` dies, both ways.
  void FreeNotification(TComponent* other);
  void RemoveFreeNotification(TComponent* other);

  // Alive as long as the component; queued calls and TRef look at it.
  std::weak_ptr<const void> Life() const { return life_; }

 protected:
  enum class TOperation { Inserted, Removed };
  virtual void Notification(TComponent* component, TOperation operation);
  virtual void BeforeDestruction() {}
  void Destroying();  // runs BeforeDestruction() once
  // For streaming: the components written as this one's children, and the one
  // that owns what is read inside this one.
  virtual void GetChildren(const std::function<void(TComponent*)>& visit);
  virtual TComponent* ChildOwner() { return this; }
  virtual void SetParentComponent(TComponent* parent) {}

 private:
  friend class TReader;
  friend class TWriter;
  TComponent* owner_ = nullptr;
  std::vector<TComponent*> components_;
  std::vector<TComponent*> notify_;
  std::string name_;
  bool loading_ = false;
  bool destroying_ = false;
  std::shared_ptr<const void> life_;
};

// A reference that becomes null when the component dies.
template <class T>
class TRef {
 public:
  TRef() = default;
  TRef(T* target) { *this = target; }
  TRef& operator=(T* target) {
    target_ = target;
    life_ = target ? target->Life() : std::weak_ptr<const void>();
    return *this;
  }
  T* Get() const { return life_.expired() ? nullptr : target_; }
  T* operator->() const { return Get(); }
  T& operator*() const { return *Get(); }
  explicit operator bool() const { return Get() != nullptr; }
  friend bool operator==(const TRef& a, const T* b) { return a.Get() == b; }

 private:
  T* target_ = nullptr;
  std::weak_ptr<const void> life_;
};

}  // namespace quillbox
