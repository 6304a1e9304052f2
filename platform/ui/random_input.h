#pragma once

#include <functional>
#include <memory>
#include <string>

namespace quillbox::testing {

// A user who clicks, drags and types at random for as long as this lives, in whatever window,
// list or menu of the program would take it. One event goes at a time, and from the event loop, so
// they also come while a dialog is open or a long pass runs.
class RandomInput {
 public:
  // `tell` hears of each action before it begins: the window's title, and what is done there.
  using Teller = std::function<void(const std::string& window, const std::string& action)>;
  RandomInput(unsigned seed, Teller tell);
  ~RandomInput();

 private:
  class User;
  std::unique_ptr<User> user_;
};

}  // namespace quillbox::testing
