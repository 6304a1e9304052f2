#pragma once

#include "controls/grid/adv_grid.h"

namespace quillbox {

// BeginUpdate and EndUpdate on every way out.
class UpdateLock {
 public:
  explicit UpdateLock(TAdvStringGrid& grid) : grid_(grid) { grid_.BeginUpdate(); }
  ~UpdateLock() { grid_.EndUpdate(); }
  UpdateLock(const UpdateLock&) = delete;
  UpdateLock& operator=(const UpdateLock&) = delete;

 private:
  TAdvStringGrid& grid_;
};

}  // namespace quillbox
