#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/data/engine/engine_api.h"

namespace quillbox {

enum class HandleKind { Connection = 1, Table = 2, Order = 3, Statement = 4, Search = 5 };

// What a handle stands for. Classes with handles name their kind as kKind.
class HandleObject {
 public:
  explicit HandleObject(HandleKind kind) : kind_(kind) {}
  HandleObject(const HandleObject&) = delete;
  virtual ~HandleObject() = default;
  HandleKind Kind() const { return kind_; }
  TAdsHandle Handle() const { return handle_; }

 private:
  friend class HandleTable;
  HandleKind kind_;
  TAdsHandle handle_ = 0;
};

// An SQL statement, as far as the calls for tables know it.
class StatementObject : public HandleObject {
 public:
  static constexpr HandleKind kKind = HandleKind::Statement;
  StatementObject() : HandleObject(kKind) {}
  virtual std::uint32_t ChangedRows() const = 0;  // raises kAdsNoRowCount
  virtual void SetEmpty(int parameter) = 0;
};

class HandleTable {
 public:
  HandleTable() = default;
  ~HandleTable();
  TAdsHandle Add(std::unique_ptr<HandleObject> object);
  HandleObject* Find(TAdsHandle handle) const {
    const std::size_t slot = handle & kSlotMask;
    return slot < slots_.size() && slots_[slot] && slots_[slot]->handle_ == handle ? slots_[slot].get() : nullptr;
  }
  void Close(TAdsHandle handle);
  std::vector<HandleObject*> All(HandleKind kind) const;

 private:
  static constexpr std::uint32_t kSlotBits = 20, kSlotMask = (1u << kSlotBits) - 1;
  std::vector<std::unique_ptr<HandleObject>> slots_{1};  // handle 0 is none
  std::uint32_t turn_ = 0;                               // in the upper bits: a closed handle never comes back soon
};
HandleTable& Handles();

[[noreturn]] void RefuseHandle(HandleKind wanted);

// Raises kAdsBadHandle.
template <class T>
T& Resolve(TAdsHandle handle) {
  HandleObject* const object = Handles().Find(handle);
  if (!object || object->Kind() != T::kKind) RefuseHandle(T::kKind);
  return static_cast<T&>(*object);
}

}  // namespace quillbox
