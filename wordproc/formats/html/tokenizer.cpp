#include "wordproc/formats/html/tokenizer.h"

#include "platform/base/ansi.h"
#include "wordproc/document/defs/characters.h"
#include "wordproc/formats/html/entities.h"
#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/encodings.h"

namespace quillbox::wp::html {
namespace {

using Kind = Token::Kind;

constexpr size_t kLongestName = 20;
constexpr size_t kMostAttributes = 64;
constexpr std::u16string_view kCommentStart = u"<!--", kCommentEnd = u"-->";

bool StartsWithName(std::u16string_view text, std::string_view name) {
  return text.size() >= name.size() &&
         std::equal(name.begin(), name.end(), text.begin(), [](char a, char16_t b) { return a == (b | 0x20); });
}

}  // namespace

const Attribute* Token::Find(std::string_view attribute_name) const {
  for (const Attribute& attribute : attributes)
    if (ascii::Same(attribute.name, attribute_name)) return &attribute;
  return nullptr;
}

std::string Token::Value(std::string_view attribute_name) const {
  const Attribute* attribute = Find(attribute_name);
  return attribute ? Utf16ToAnsi(WithoutEntities(attribute->value)) : "";
}

const Token& Tokenizer::Next() {
  const size_t start = at_;
  token_.name.clear();
  token_.attributes.clear();
  token_.kind = ReadToken();
  at_ = std::min(at_, page_.size());
  token_.source = page_.substr(start, at_ - start);
  return token_;
}

Kind Tokenizer::ReadToken() {
  if (AtEnd()) return Kind::End;
  if (Peek() == u'&') return ReadEntity();
  if (Peek() != u'<') return ReadText();
  if (page_.substr(at_).starts_with(kCommentStart)) return ReadComment();
  const bool is_tag = ascii::IsLetter(Peek(1)) || Peek(1) == u'/' || Peek(1) == u'!' || Peek(1) == u'?';
  return is_tag ? ReadTag() : ReadText();
}

Kind Tokenizer::ReadText() {
  for (++at_; !AtEnd() && Peek() != u'<' && Peek() != u'&';) ++at_;
  return Kind::Text;
}

Kind Tokenizer::ReadEntity() {
  if (Peek(1) == u'#') return ReadCharacterNumber();
  std::string name;
  while (name.size() < kLongestName &&
         (ascii::IsLetter(Peek(name.size() + 1)) || ascii::IsDigit(Peek(name.size() + 1))))
    name += static_cast<char>(Peek(name.size() + 1));
  const bool closed = !name.empty() && Peek(name.size() + 1) == u';';
  token_.character = EntityCharacter(name);
  if (!token_.character && !closed) return ReadText();  // "AT&T"
  at_ += 1 + name.size() + closed;
  return token_.character ? Kind::Character : Kind::UnknownEntity;
}

Kind Tokenizer::ReadCharacterNumber() {
  constexpr char32_t kBeyondUnicode = 0x110000;
  const bool hexadecimal = (Peek(2) | 0x20) == u'x';
  const int base = hexadecimal ? 16 : 10;
  const size_t first_digit = hexadecimal ? 3 : 2;
  size_t length = first_digit;
  char32_t number = 0;
  for (int digit; (digit = HexDigitValue(Peek(length))) >= 0 && digit < base; ++length)
    number = std::min<char32_t>(number * base + digit, kBeyondUnicode);
  if (length == first_digit) return ReadText();
  at_ += length + (Peek(length) == u';');
  // Pages give the numbers of Windows' quotes and dashes as if they were Unicode.
  if (number >= 0x80 && number < 0xA0) number = ByteToUnicode(static_cast<unsigned char>(number), 1252);
  token_.character = number;
  return Kind::Character;
}

// Comments nest, and a third dash keeps one open. Gives the place behind the end, or npos.
size_t Tokenizer::FindNestedCommentEnd() const {
  int depth = 0, dashes = 0;
  for (size_t i = at_; i < page_.size(); ++i) {
    const std::u16string_view rest = page_.substr(i);
    if (rest.starts_with(u"<!-->")) return i + kCommentStart.size() + 1;
    if (rest.starts_with(kCommentStart)) {
      ++depth;
      dashes = 0;
      i += kCommentStart.size() - 1;
      continue;
    }
    if (rest[0] == u'>' && dashes == 2 && --depth == 0) return i + 1;
    dashes = rest[0] == u'-' ? dashes % 2 + 1 : 0;
  }
  return page_.npos;
}

Kind Tokenizer::ReadComment() {
  size_t end = comments_nest_ ? FindNestedCommentEnd() : page_.npos;
  if (end == page_.npos) {  // it must not take the rest of the page with it
    comments_nest_ = false;
    end = std::min(page_.find(kCommentEnd, at_ + 2), page_.size()) + kCommentEnd.size();
  }
  at_ = end;
  return Kind::Comment;
}

Kind Tokenizer::ReadTag() {
  const bool is_end = Peek(1) == u'/';
  at_ += is_end ? 2 : 1;
  token_.name = ReadName();
  bool closes_itself = false;
  for (SkipBlanks(); !AtEnd() && Peek() != u'>'; SkipBlanks()) {
    closes_itself = Peek() == u'/';
    Attribute attribute{ReadName(), {}};
    SkipBlanks();
    if (Peek() == u'=')
      attribute.value = ReadValue();
    else if (Peek() == u'/' && attribute.name.empty())
      ++at_;
    if (!attribute.name.empty() && token_.attributes.size() < kMostAttributes)
      token_.attributes.push_back(std::move(attribute));
  }
  ++at_;
  if (is_end) return Kind::EndTag;
  if (closes_itself || (token_.name != "script" && token_.name != "style")) return Kind::StartTag;
  SkipCodeElement();
  return Kind::Comment;
}

void Tokenizer::SkipCodeElement() {
  while ((at_ = page_.find(u"</", at_)) != page_.npos) {
    at_ += 2;
    if (!StartsWithName(page_.substr(at_), token_.name)) continue;
    at_ = std::min(page_.find(u'>', at_), page_.size()) + 1;
    return;
  }
}

std::string Tokenizer::ReadName() {
  std::string name;
  for (char16_t c; (c = Peek()) > u' ' && c != u'>' && c != u'/' && c != u'='; ++at_)
    if (name.size() < kLongestName) name += c < 128 ? ascii::Lower(static_cast<char>(c)) : '?';
  return name;
}

std::u16string_view Tokenizer::ReadValue() {
  ++at_;
  SkipBlanks();
  const char16_t quote = Peek();
  if (quote != u'"' && quote != u'\'') {
    const size_t start = at_;
    while (Peek() > u' ' && Peek() != u'>') ++at_;
    return page_.substr(start, at_ - start);
  }
  ++at_;
  std::u16string_view value = page_.substr(at_, page_.find(quote, at_) - at_);
  const char16_t behind = Peek(value.size() + 1);
  const bool ends_well = behind != 0 && (behind <= u' ' || behind == u'>' || behind == u'/');
  // A quote that was left open ends with its tag.
  if (const size_t tag_end = value.find(u'>'); tag_end != value.npos && !ends_well) {
    at_ += tag_end;
    return value.substr(0, tag_end);
  }
  at_ += value.size() + 1;
  return value;
}

void Tokenizer::SkipBlanks() {
  while (!AtEnd() && Peek() <= u' ') ++at_;
}

std::u16string WithoutEntities(std::u16string_view value) {
  constexpr size_t kLongestEntity = kLongestName + 2;
  std::u16string text;
  while (!value.empty()) {
    size_t length = 1;
    Tokenizer tokenizer(value.substr(0, kLongestEntity));
    if (value[0] == u'&' && tokenizer.Next().kind == Kind::Character &&
        tokenizer.Current().source.ends_with(u';')) {
      AppendCodePoint(tokenizer.Current().character, text);
      length = tokenizer.Position();
    } else {
      text += value[0];
    }
    value.remove_prefix(length);
  }
  return text;
}

}  // namespace quillbox::wp::html
