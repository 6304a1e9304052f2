#include "wordproc/formats/css/css_parser.h"

#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp {
namespace {

bool IsQuote(char c) { return c == '"' || c == '\''; }
bool PartsAtoms(char c) { return c == ',' || ascii::IsBlank(c); }

std::string_view Take(std::string_view& text, size_t count) {
  const std::string_view taken = text.substr(0, count);
  text.remove_prefix(taken.size());
  return taken;
}

// Takes the comment that `text` begins with off it; empty when it begins with none.
std::string_view TakeComment(std::string_view& text) {
  if (text.starts_with("//")) return Take(text, text.find('\n'));
  if (!text.starts_with("/*")) return {};
  const size_t end = text.find("*/", 2);
  return Take(text, end == text.npos ? end : end + 2);
}

// Takes one declaration and its ending character off `text`; gives it without its comments.
std::string TakeDeclaration(std::string_view& text) {
  std::string declaration;
  for (char quote = 0; !text.empty();) {
    if (!quote && !TakeComment(text).empty()) continue;
    const char c = Take(text, 1).front();
    if (c == ';' || (c == '}' && !quote)) break;
    if (!quote && IsQuote(c))
      quote = c;
    else if (c == quote || c == '\n')
      quote = 0;
    declaration += c;
  }
  return declaration;
}

std::string_view TakeAtom(std::string_view& value) {
  if (!IsQuote(value.front()))
    return Take(value, std::find_if(value.begin(), value.end(), PartsAtoms) - value.begin());
  const size_t end = value.find(value.front(), 1);
  return Take(value, end == value.npos ? end : end + 1);
}

}  // namespace

void TWPCSSParserStyle::Parse(std::string_view text) {
  using Kind = TWPCSSParserStyleElement::Kind;
  Clear();
  while (text.size() > 1 && IsQuote(text.front()) && text.front() == text.back())
    text = text.substr(1, text.size() - 2);
  while ((text = ascii::TrimLeft(text)).size() > 1) {
    if (const std::string_view comment = TakeComment(text); !comment.empty())
      elements_.emplace_back(Kind::Comment).SetText(comment);
    else if (const std::string declaration = TakeDeclaration(text); !declaration.empty())
      elements_.emplace_back(Kind::Declaration).SetText(declaration);
  }
  AfterParse();
}

void TWPCSSParserStyleElement::SetText(std::string_view text) {
  atoms_.clear();
  comment_ = kind_ == Kind::Comment ? text : "";
  const size_t colon = text.find(':');
  if (kind_ == Kind::Comment || colon == text.npos) return;
  property_ = LookupProperty(text.substr(0, colon));
  std::string_view value = ascii::Trim(text.substr(colon + 1));
  if (value.find_first_of(", ") == value.npos) return atoms_.emplace_back().SetText(value);
  while (!value.empty()) {
    if (PartsAtoms(value.front()))
      value.remove_prefix(1);
    else
      atoms_.emplace_back().SetText(TakeAtom(value));
  }
}

CssProperty TWPCSSParserStyleElement::LookupProperty(std::string_view name) {
  for (size_t index = 1; index < std::size(CSSPropertyNames); ++index)
    if (ascii::Same(CSSPropertyNames[index], name)) return static_cast<CssProperty>(index);
  return CssProperty::Unknown;
}

int TWPCSSParserStyleElement::GetTwips(int index, int otherwise) const {
  return index < AtomCount() && atoms_[index].IsLength() ? atoms_[index].AsTwips() : otherwise;
}

TColor TWPCSSParserStyleElement::GetColor(TColor otherwise) const {
  const TColor color = atoms_.empty() ? clNone : atoms_[0].AsColor();
  return color == clNone ? otherwise : color;
}

std::string TWPCSSParserStyleElement::GetString(const std::string& otherwise) const {
  return !atoms_.empty() && atoms_[0].IsWord() ? atoms_[0].GetText() : otherwise;
}

bool TWPCSSParserStyleElement::IsValue(std::string_view word) const {
  return !atoms_.empty() && atoms_[0].IsWord() && ascii::Same(atoms_[0].GetText(), word);
}

bool TWPCSSParserStyleElement::HasValue(std::string_view word) const {
  return std::any_of(atoms_.begin(), atoms_.end(), [word](const TWPCSSParserAtom& atom) {
    return atom.IsWord() && ascii::Same(atom.GetText(), word);
  });
}

}  // namespace quillbox::wp
