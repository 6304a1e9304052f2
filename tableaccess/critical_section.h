#pragma once

#include <mutex>

#include "platform/base/object.h"

namespace quillbox {

// A lock that its own thread may enter again. std::lock_guard takes it as well.
class TCriticalSection : public TObject {
 public:
  void Enter() { mutex_.lock(); }
  void Leave() { mutex_.unlock(); }
  void lock() { Enter(); }
  void unlock() { Leave(); }

 private:
  std::recursive_mutex mutex_;
};

}  // namespace quillbox
