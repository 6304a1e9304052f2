#pragma once

#include <functional>
#include <string>

namespace quillbox {

// Letters typed in a row, which go to the next item that begins with them.
class TypedStart {
 public:
  bool GoesOn() const;  // a blank would belong to them
  // The item that `letter` leads to from the current one; -1: there is none.
  int Find(char letter, int count, int current, const std::function<std::string(int)>& text);

 private:
  std::string letters_;
  unsigned last_ = 0;
};

}  // namespace quillbox
