#pragma once

#include <string_view>

namespace quillbox::wp::rtf {

struct Token {
  enum class Kind {
    End,  // of the input, or a NUL byte
    GroupStart,
    GroupEnd,
    Control,  // a control word or symbol
    Text,     // bytes as they stand
    Byte,     // \'hh, in `value`
    BrokenByte,
  };

  Kind kind = Kind::End;
  std::string_view text;  // the name of a control, or the bytes
  int value = 0;
  bool has_value = false;
};

// Cuts RTF into tokens. Line ends between them mean nothing.
class Scanner {
 public:
  explicit Scanner(std::string_view input) : input_(input) {}

  Token Next();
  size_t Position() const { return at_; }

  std::string_view TakeBytes(int count);             // as many as there are
  std::string_view TakeUntil(std::string_view end);  // `end` is taken too, but not given
  // Passes the characters that stand in for a Unicode one, up to the next brace or control word.
  void SkipFallback(int count);
  // Passes the rest of the open group up to its closing brace, binary data included.
  void SkipGroup();
  void SkipNextGroup();  // if one opens here

 private:
  char Peek(size_t ahead = 0) const { return at_ + ahead < input_.size() ? input_[at_ + ahead] : '\0'; }
  Token ReadText();
  Token ReadControl();
  Token ReadHexByte();
  void ReadParameter(Token& token);

  std::string_view input_;
  size_t at_ = 0;
};

}  // namespace quillbox::wp::rtf
