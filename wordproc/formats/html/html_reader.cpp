#include "wordproc/formats/html/html_reader.h"

#include "wordproc/formats/html/reading/parser.h"
#include "wordproc/formats/text/encodings.h"

namespace quillbox::wp {

size_t TWPHTMLReader::ReadDocument(std::string_view input) {
  const std::u16string page = DecodeDocumentBytes(input);
  html::Parser parser(*this, page);
  const ScopedValue tag(tag_, &parser.CurrentToken());
  parser.Run();
  return input.size();
}

std::optional<std::string> TWPHTMLReader::GetTagParam(std::string_view name) const {
  return tag_ && tag_->Find(name) ? std::optional(tag_->Value(name)) : std::nullopt;
}

}  // namespace quillbox::wp
