#pragma once

#include <exception>
#include <type_traits>
#include <utility>

namespace quillbox::wp {

// Gives a variable a value until the scope ends, however it ends:
//   const ScopedValue quiet(text.Switches.QuietProtection, true);
template <class T>
class [[nodiscard]] ScopedValue {
 public:
  ScopedValue(T& variable, std::type_identity_t<T> value)
      : variable_(variable), before_(std::exchange(variable, std::move(value))) {}
  ScopedValue(const ScopedValue&) = delete;
  ScopedValue& operator=(const ScopedValue&) = delete;
  ~ScopedValue() { variable_ = std::move(before_); }

 private:
  T& variable_;
  T before_;
};

// Runs a step when the scope ends. The step must not raise.
template <class Step>
class [[nodiscard]] AtScopeEnd {
 public:
  explicit AtScopeEnd(Step step) : step_(std::move(step)) {}
  AtScopeEnd(const AtScopeEnd&) = delete;
  AtScopeEnd& operator=(const AtScopeEnd&) = delete;
  ~AtScopeEnd() { step_(); }

 private:
  Step step_;
};

// For the events that a destructor fires: an error of the handler must not end the program.
template <class Step>
void IgnoringErrors(Step step) noexcept {
  try {
    step();
  } catch (const std::exception&) {
    return;
  }
}

}  // namespace quillbox::wp
