#pragma once

#include <utility>
#include <vector>

#include "platform/base/object.h"

namespace quillbox::spelling {

// Any number of listeners to one event, each known by its address.
class TEventList {
 public:
  void AddListener(const TObject* listener, TNotifyEvent event) {
    entries_.emplace_back(listener, std::move(event));
  }
  void RemoveListener(const TObject* listener) {
    std::erase_if(entries_, [listener](const auto& entry) { return entry.first == listener; });
  }
  void Notify(TObject* sender) const {
    for (const auto& entry : std::vector(entries_)) entry.second(sender);
  }

 private:
  std::vector<std::pair<const TObject*, TNotifyEvent>> entries_;
};

}  // namespace quillbox::spelling
