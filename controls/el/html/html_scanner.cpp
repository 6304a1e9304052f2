#include "controls/el/html/html_scanner.h"

#include "controls/el/tools/strings.h"
#include "platform/base/ansi.h"

namespace quillbox::el {
namespace {

bool IsQuote(char c) { return c == '"' || c == '\''; }

std::string_view TakeUntil(std::string_view& text, std::string_view end) {
  const std::string_view taken = text.substr(0, text.find(end));
  text.remove_prefix(std::min(text.size(), taken.size() + end.size()));
  return taken;
}

void AddAttribute(HtmlTag& tag, const std::string& piece) {
  const size_t equals = piece.find('=');
  if (equals == std::string::npos) return;
  std::string value = piece.substr(equals + 1);
  if (value.size() >= 2 && IsQuote(value.front()) && value.back() == value.front())
    value = value.substr(1, value.size() - 2);
  tag.attributes.emplace(LowerCase(piece.substr(0, equals)), value);
}

void ScanAttributes(std::string_view& text, HtmlTag& tag) {
  tag.has_attributes = true;
  std::string piece;
  char quote = '\0';
  while (!text.empty()) {
    const char c = text.front();
    text.remove_prefix(1);
    if (!quote && c == '>') break;
    if (!quote && c == ' ') {
      AddAttribute(tag, piece);
      piece.clear();
      continue;
    }
    if (IsQuote(c) && (!quote || c == quote)) quote = quote ? '\0' : c;
    if (c != ' ' || !piece.ends_with(' ')) piece += c;
  }
  AddAttribute(tag, piece);
}

}  // namespace

std::string HtmlTag::Value(const std::string& attribute) const {
  const auto found = attributes.find(attribute);
  return found == attributes.end() ? std::string() : found->second;
}

HtmlTag ScanTag(std::string_view& text) {
  constexpr std::string_view kComment = "!--";
  HtmlTag tag;
  if (text.starts_with(kComment)) {
    text.remove_prefix(kComment.size());
    TakeUntil(text, "-->");
    return tag;
  }
  const size_t end = text.find_first_of(" >");
  if (end == std::string_view::npos) {
    text = {};
    return tag;
  }
  tag.name = LowerCase(text.substr(0, end));
  const bool goes_on = text[end] == ' ';
  text.remove_prefix(end + 1);
  if (goes_on) ScanAttributes(text, tag);
  return tag;
}

HtmlEntity ScanEntity(std::string_view& text) {
  static constexpr std::pair<const char*, char> kNamed[] = {
      {"amp", '&'},     {"quot", '"'},   {"gt", '>'},      {"lt", '<'},      {"euro", '\x80'},
      {"sect", '\xA7'}, {"reg", '\xAE'}, {"copy", '\xA9'}, {"para", '\xB6'}, {"trade", '\x99'}};
  const std::string name = LowerCase(TakeUntil(text, ";"));
  if (name.starts_with('#')) {
    const bool decimal = name.find_first_not_of("0123456789", 1) == std::string::npos;
    return {static_cast<char>(decimal ? TextToIntDef(name.substr(1), ' ') : ' ')};
  }
  if (name == "nbsp") return {' ', true};
  for (const auto& [known, character] : kNamed)
    if (name == known) return {character};
  return {};
}

}  // namespace quillbox::el
