#include "wordproc/formats/rtf/rtf_reader.h"

#include <algorithm>

#include "wordproc/formats/rtf/reading/parser.h"

namespace quillbox::wp {
namespace {

// What follows the last brace: more than spare braces and line ends means that it came too early.
bool HoldsText(std::string_view rest) {
  rest = rest.substr(0, rest.find('\0'));
  return std::any_of(rest.begin(), rest.end(), [](unsigned char c) { return c > ' ' && c != '}'; });
}

}  // namespace

size_t TWPRtfReader::ReadDocument(std::string_view input) {
  rtf::Parser parser(*this, input);
  const bool complete = parser.Run();
  if (!complete) {
    Error = IoResult::Incomplete;
    Text->Io.LastErrorMessage = "The document is damaged or cut off.";
  }
  broke_off_ = !complete || HoldsText(input.substr(std::min(parser.Position(), input.size())));
  return parser.Position();
}

}  // namespace quillbox::wp
