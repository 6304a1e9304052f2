#include "wordproc/document/defs/defaults.h"

#include "platform/base/numbers.h"

namespace quillbox::wp {

char WPDecimalSeparator() { return Formats().decimal_separator; }

TDefaultReaderWriter& WPDefaultReaderWriter() {
  static TDefaultReaderWriter names;
  return names;
}

}  // namespace quillbox::wp
