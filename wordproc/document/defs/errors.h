#pragma once

#include "platform/base/errors.h"

namespace quillbox::wp {

QUILLBOX_ERROR(EWPIOClassError, EClassNotFound);  // no reader or writer of that name
QUILLBOX_ERROR(EWPEngineError, Exception);
QUILLBOX_ERROR(EWPEngineModeError, Exception);  // not allowed in the present mode

}  // namespace quillbox::wp
