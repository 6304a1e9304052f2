#pragma once

#include <cstdint>
#include <string>

#include "platform/base/errors.h"

namespace quillbox {

// Raised inside the engine; the interface turns it into a code and a last error.
class EngineError : public Exception {
 public:
  EngineError(std::uint32_t code, const std::string& message) : Exception(message), code_(code) {}
  std::uint32_t Code() const { return code_; }

 private:
  std::uint32_t code_;
};

}  // namespace quillbox
