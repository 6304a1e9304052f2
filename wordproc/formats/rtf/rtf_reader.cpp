#include "wordproc/formats/rtf/rtf_reader.h"

#include "wordproc/formats/rtf/reading/parser.h"

namespace quillbox::wp {

size_t TWPRtfReader::ReadDocument(std::string_view input) {
  rtf::Parser parser(*this, input);
  broke_off_ = !parser.Run();
  return parser.Position();
}

}  // namespace quillbox::wp
