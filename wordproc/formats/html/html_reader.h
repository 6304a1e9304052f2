#pragma once

#include "wordproc/formats/text/text_reader.h"

namespace quillbox::wp {

namespace html {
struct Token;
}

// Reads HTML, forgivingly and in one pass. The work is done in reading/.
class TWPHTMLReader : public TWPTextReader {
 public:
  std::optional<std::string> GetTagParam(std::string_view name) const override;

  bool KeepWhiteSpace = false;  // an object that takes the characters of its element may set it

 protected:
  size_t ReadDocument(std::string_view input) override;

 private:
  const html::Token* tag_ = nullptr;
};

}  // namespace quillbox::wp
