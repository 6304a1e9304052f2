#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/base/errors.h"
#include "platform/base/object.h"

namespace quillbox {

QUILLBOX_ERROR(ETpsStringResourceError, Exception);

// A table of texts by number, in the binary form in which the program carries it:
// "STR0", the count, an index sorted by number (number, offset, length in
// characters; 32 bits each, little-endian) and the texts in UTF-16.
class TOvcStringResource : public TObject {
 public:
  explicit TOvcStringResource(std::string_view resource = {});
  // Borrows the bytes. Raises "Invalid TPString resource" when they are no such table.
  void Open(std::string_view resource);
  void Close();
  std::string GetString(int id) const;  // as ANSI text; empty when the number is missing
  bool RaiseMissing = false;            // a missing number raises "String not found: %d"

 private:
  std::uint32_t Word(size_t offset) const;
  std::string_view data_;
  std::uint32_t count_ = 0;
};

// The texts of the entry controls: messages from 30169, names of the key commands
// from 33768. A missing number gives "Unknown".
std::string LibraryString(int id);

}  // namespace quillbox
