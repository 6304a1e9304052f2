#include "platform/data/engine/api/handles.h"

#include <algorithm>
#include <utility>

#include "platform/data/engine/engine_error.h"

namespace quillbox {

HandleTable& Handles() {
  static HandleTable table;
  return table;
}

HandleTable::~HandleTable() {
  for (auto& slot : slots_) const std::unique_ptr<HandleObject> object = std::move(slot);
}

TAdsHandle HandleTable::Add(std::unique_ptr<HandleObject> object) {
  const auto free = std::find(slots_.begin() + 1, slots_.end(), nullptr);
  const std::size_t slot = static_cast<std::size_t>(free - slots_.begin());
  if (slot > kSlotMask) throw EngineError(kAdsBadHandle, "Too many tables are open.");
  turn_ = (turn_ + 1) & 0x7FF;  // handles stay positive as signed numbers
  object->handle_ = turn_ << kSlotBits | static_cast<std::uint32_t>(slot);
  if (free == slots_.end())
    slots_.push_back(std::move(object));
  else
    *free = std::move(object);
  return slots_[slot]->handle_;
}

void HandleTable::Close(TAdsHandle handle) {
  if (!Find(handle)) return;
  // The object may close handles of its own while it goes.
  const std::unique_ptr<HandleObject> object = std::move(slots_[handle & kSlotMask]);
}

std::vector<HandleObject*> HandleTable::All(HandleKind kind) const {
  std::vector<HandleObject*> found;
  for (const auto& object : slots_)
    if (object && object->Kind() == kind) found.push_back(object.get());
  return found;
}

void RefuseHandle(HandleKind wanted) {
  switch (wanted) {
    case HandleKind::Connection: throw EngineError(kAdsBadHandle, "There is no such connection.");
    case HandleKind::Table: throw EngineError(kAdsBadHandle, "The table is not open.");
    case HandleKind::Order: throw EngineError(kAdsBadHandle, "There is no active index.");
    case HandleKind::Statement: throw EngineError(kAdsBadStatement, "There is no such statement.");
    default: throw EngineError(kAdsBadHandle, "There is no such search.");
  }
}

}  // namespace quillbox
