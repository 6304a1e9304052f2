#include "controls/memo/marks/rules.h"

#include "platform/base/ansi.h"
#include "platform/base/filer.h"

namespace quillbox::memo {
namespace {

char (*g_user_upper_case)(char) = nullptr;

}  // namespace

DynFormatEntry RuleInfo::Inside(const DynFormatEntry& outer, int rule) const {
  DynFormatEntry entry = outer;
  entry.style = static_cast<std::uint8_t>(style | kInSpan | kRuleMade);
  entry.stack[++entry.level] = rule;
  entry.cursor = static_cast<std::int16_t>(cursor);
  entry.background = background;
  entry.text_color = text_color;
  entry.context = context;
  return entry;
}

void RuleInfo::Write(TWriter& writer) const {
  for (const int value : {static_cast<int>(options), static_cast<int>(style), context, cursor,
                          static_cast<int>(background), static_cast<int>(text_color)})
    writer.WriteInteger(value);
}

RuleInfo RuleInfo::Read(TReader& reader) {
  const auto bits = [&] { return static_cast<unsigned>(reader.ReadInteger()); };
  const auto number = [&] { return static_cast<int>(reader.ReadInteger()); };
  return {bits(), bits(), number(), number(), bits(), bits()};
}

SeparatorSet::SeparatorSet(std::string_view characters) {
  for (const char c : characters) bits_.set(static_cast<unsigned char>(c));
}

std::string SeparatorSet::Characters() const {
  std::string characters;
  for (size_t c = 0; c < bits_.size(); ++c)
    if (bits_[c]) characters += static_cast<char>(c);
  return characters;
}

void SetUserUpperCase(char (*upper)(char)) { g_user_upper_case = upper; }

char ToUpper(char c, TpmUpperCase how) {
  if (how == pmuAnsi) return UpperChar(c);
  if (how == pmuUserDefined && g_user_upper_case) return g_user_upper_case(c);
  return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
}

std::string ToUpper(std::string_view text, TpmUpperCase how) {
  std::string upper(text);
  for (char& c : upper) c = ToUpper(c, how);
  return upper;
}

}  // namespace quillbox::memo
