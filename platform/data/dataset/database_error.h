#pragma once

#include "platform/base/component.h"
#include "platform/base/errors.h"

namespace quillbox {

QUILLBOX_ERROR(EDatabaseError, Exception);  // what data sets, fields and their links raise

// Raises EDatabaseError; a component with a name is named before the message.
[[noreturn]] void DatabaseError(const std::string& message, const TComponent* component = nullptr);

}  // namespace quillbox
