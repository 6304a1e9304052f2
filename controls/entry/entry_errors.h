#pragma once

#include "controls/entry/string_resources.h"
#include "platform/base/errors.h"

namespace quillbox {

// The errors of the entry controls. Those with a number bring their own text.
class EOvcException : public Exception {
 public:
  using Exception::Exception;
  int ErrorCode = 0;
};

#define QUILLBOX_ENTRY_ERROR(name, base, id) \
  class name : public base {                 \
   public:                                   \
    using base::base;                        \
    name() : base(LibraryString(id)) {}      \
  }

QUILLBOX_ENTRY_ERROR(ENoTimersAvailable, EOvcException, 30189);

QUILLBOX_ERROR(EControllerError, EOvcException);
QUILLBOX_ENTRY_ERROR(ENoControllerAssigned, EControllerError, 30172);

QUILLBOX_ERROR(ECmdProcessorError, EOvcException);
QUILLBOX_ENTRY_ERROR(EDuplicateCommand, ECmdProcessorError, 30169);
QUILLBOX_ENTRY_ERROR(ETableNotFound, ECmdProcessorError, 30170);

QUILLBOX_ERROR(ENotebookError, EOvcException);
QUILLBOX_ENTRY_ERROR(EInvalidPageIndex, ENotebookError, 30193);
QUILLBOX_ENTRY_ERROR(EInvalidTabFont, ENotebookError, 30195);

QUILLBOX_ENTRY_ERROR(ESparseArrayError, EOvcException, 30217);
QUILLBOX_ENTRY_ERROR(ESAEAtMaxSize, ESparseArrayError, 30218);
QUILLBOX_ENTRY_ERROR(ESAEOutOfBounds, ESparseArrayError, 30219);

}  // namespace quillbox
