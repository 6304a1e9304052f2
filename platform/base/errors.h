#pragma once

#include <stdexcept>
#include <string>

namespace quillbox {

// Base of every error that the program raises on purpose. The message is ANSI
// text that a user can read: it says what went wrong and, where it helps, what
// to do. Raising one from an event handler is normal control flow; the
// application shows the message and goes on.
class Exception : public std::runtime_error {
 public:
  explicit Exception(const std::string& message) : std::runtime_error(message) {}
  std::string Message() const { return what(); }
};

// Ends the current action without telling the user anything.
class EAbort : public Exception {
 public:
  EAbort() : Exception("Operation aborted") {}
};

#define QUILLBOX_ERROR(name, base) \
  class name : public base {       \
   public:                         \
    using base::base;              \
  }

QUILLBOX_ERROR(EConvertError, Exception);      // text that is no number, date, ...
QUILLBOX_ERROR(EListError, Exception);         // an index outside a list
QUILLBOX_ERROR(EStringListError, EListError);  // a rule of a sorted string list
QUILLBOX_ERROR(EStreamError, Exception);
QUILLBOX_ERROR(EReadError, EStreamError);  // damaged or short component stream
QUILLBOX_ERROR(EWriteError, EStreamError);
QUILLBOX_ERROR(EFOpenError, EStreamError);    // "Cannot open file ..."
QUILLBOX_ERROR(EFCreateError, EStreamError);  // "Cannot create file ..."
QUILLBOX_ERROR(EFileError, EStreamError);     // a save that did not succeed
QUILLBOX_ERROR(EComponentError, Exception);   // names, owners
QUILLBOX_ERROR(EClassNotFound, Exception);    // "Class %s not found"
QUILLBOX_ERROR(EInvalidOperation, Exception);
QUILLBOX_ERROR(EMathError, Exception);

}  // namespace quillbox
