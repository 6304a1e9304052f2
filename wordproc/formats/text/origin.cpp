#include "wordproc/formats/text/origin.h"

namespace quillbox::wp {

// Other word processors name themselves; the writer of pages begins with the font of their text.
bool IsFromElsewhere(std::string_view document, TextFormat format) {
  switch (format) {
    case TextFormat::Rtf: return document.find("{\\*\\generator") != document.npos;
    case TextFormat::Html: return document.find("<BASEFONT") == document.npos;
    default: return false;
  }
}

}  // namespace quillbox::wp
