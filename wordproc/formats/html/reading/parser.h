#pragma once

#include "wordproc/formats/html/reading/blocks.h"
#include "wordproc/formats/html/reading/objects.h"
#include "wordproc/formats/html/reading/tables.h"

namespace quillbox::wp::html {

// Takes the tokens of one page and hands each to the part that it concerns.
class Parser {
 public:
  Parser(TWPHTMLReader& reader, std::u16string_view page) : tokens_(page), flow_(reader), tables_(flow_, page) {}

  void Run();
  const Token& CurrentToken() const { return tokens_.Current(); }

  struct Element;

 private:
  void ReadCharacter(char32_t code_point);
  void ReadTag(const Token& tag);
  void ReadStartTag(const Token& tag, const Element& element);
  void ReadEndTag(const Token& tag, const Element& element);

  Tokenizer tokens_;
  Flow flow_;
  Inlines inlines_{flow_};
  Blocks blocks_{flow_, inlines_};
  Tables tables_;
  Objects objects_{flow_};
};

}  // namespace quillbox::wp::html
