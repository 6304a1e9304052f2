#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace quillbox::wp::html {

struct Attribute {
  std::string name;           // in lower case
  std::u16string_view value;  // without its quotes
};

struct Token {
  enum class Kind { End, Text, Character, UnknownEntity, StartTag, EndTag, Comment };

  const Attribute* Find(std::string_view attribute_name) const;
  std::string Value(std::string_view attribute_name) const;  // in the process code page; empty when missing

  Kind kind = Kind::End;
  std::u16string_view source;  // as it stands in the page
  char32_t character = 0;      // what an entity stands for
  std::string name;            // of a tag, in lower case and without "/"
  std::vector<Attribute> attributes;
};

// Cuts a page into text, entities, tags and comments. It forgives everything: what is no markup is text.
// Scripts and style sheets are no text; they come as comments.
class Tokenizer {
 public:
  explicit Tokenizer(std::u16string_view page) : page_(page) {}

  const Token& Next();  // lasts until the next call
  const Token& Current() const { return token_; }
  size_t Position() const { return at_; }

 private:
  char16_t Peek(size_t ahead = 0) const { return at_ + ahead < page_.size() ? page_[at_ + ahead] : u'\0'; }
  bool AtEnd() const { return at_ >= page_.size(); }
  Token::Kind ReadToken();
  Token::Kind ReadText();
  Token::Kind ReadEntity();
  Token::Kind ReadCharacterNumber();
  Token::Kind ReadComment();
  size_t FindNestedCommentEnd() const;
  Token::Kind ReadTag();
  void SkipCodeElement();
  std::string ReadName();
  std::u16string_view ReadValue();
  void SkipBlanks();

  std::u16string_view page_;
  size_t at_ = 0;
  Token token_;
  bool comments_nest_ = true;  // until one of them never ends that way
};

// An attribute's value with its entities replaced; those without ";" stay, as links are full of them.
std::u16string WithoutEntities(std::u16string_view value);

}  // namespace quillbox::wp::html
