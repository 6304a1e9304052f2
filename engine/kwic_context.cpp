#include <algorithm>

#include "engine/kwic.h"
#include "engine/text_functions.h"
#include "platform/base/text_tools.h"

namespace quillbox {

namespace {

constexpr std::size_t kLongest = 1000;
// Paragraph marks can halve a text, so this much of it decides the result, however
// long the text is.
constexpr std::size_t kRead = 2 * kLongest + 10;
// Tables of other programs have either of them alone, too.
constexpr std::string_view kLineBreaks = "\r\n";

constexpr std::string_view kPassedOver = " \xAD";

// A part of a text in one line, as a row of the list shows it, but with all that is left out.
struct Line : OwnPassages {
  std::string Shown(std::string_view context) const {
    const auto start = static_cast<std::size_t>(context.data() - text.data());
    const std::string shown = ShownPart(*this, start, start + context.size());
    return left_out.empty() ? shown : std::string(TrimBlanks(shown));
  }
};

void AppendInOneLine(std::string_view text, const EngineOptions& options, std::string& line) {
  for (std::size_t at; (at = text.find_first_of("\r\n\xAD")) != text.npos;) {
    line += text.substr(0, at);
    if (text[at] != kSoftHyphen) line += options.ParagraphMarks ? " \xB6 " : " ";
    text.remove_prefix(at + (text.substr(at, 2) == "\r\n" ? 2 : 1));
  }
  line += text;
}

Line InOneLine(const Passages& passages, std::string_view part, const EngineOptions& options) {
  Line line;
  std::size_t at = static_cast<std::size_t>(part.data() - passages.text.data());
  const std::size_t to = at + part.size();
  const auto go_on = [&](std::size_t end) {
    AppendInOneLine(passages.text.substr(at, end - at), options, line.text);
    at = end;
    return line.text.size();
  };
  for (const Stretch& stretch : passages.LeftOutIn(at, to)) {
    const std::size_t begin = go_on(std::max(stretch.begin, at));
    line.left_out.push_back({begin, go_on(std::min(stretch.end, to))});
  }
  go_on(to);
  return line;
}

// The last words of a text, with the character before them.
std::string_view LeftWordWindow(std::string_view text, int words, const WordRules& rules) {
  std::size_t at = text.size();
  for (int i = 0; i < words; ++i) {
    while (at > 0 && !rules.StartsWord(text[at - 1])) --at;
    if (at == 0) return TrimBlanks(text);
    while (at > 0 && rules.GoesOn(text, at - 1)) --at;
  }
  return TrimBlanks(text.substr(at - std::min<std::size_t>(at, 1)));
}

// The first words of a text, with the character behind them.
std::string_view RightWordWindow(std::string_view text, int words, const WordRules& rules) {
  std::size_t at = 0;
  for (int i = 0; i < words; ++i) {
    while (at < text.size() && !rules.StartsWord(text[at])) ++at;
    while (at < text.size() && rules.GoesOn(text, at)) ++at;
  }
  return TrimBlanks(text.substr(0, at + 1));
}

// What the options leave of it. `cut` and `window` know on which side of the keyword it stands.
std::string_view Delimited(std::string_view context, const EngineOptions& options, const WordRules& rules,
                           std::string_view (*cut)(std::string_view, const SentenceEnds&),
                           std::string_view (*window)(std::string_view, int, const WordRules&)) {
  const SentenceEnds sentences{".?!", " ", rules.FoldsCase()};
  switch (options.ContextDelimitor) {
    case ContextDelimiter::None:
    case ContextDelimiter::Paragraph: return context;
    case ContextDelimiter::Sentences: return cut(context, sentences);
    case ContextDelimiter::UserDefined: return cut(context, {"/", "", rules.FoldsCase()});
    case ContextDelimiter::WindowOfWords: break;
  }
  context = window(context, options.NbWords, rules);
  return options.WithinSentence ? cut(context, sentences) : context;
}

}  // namespace

std::string LeftContext(const Passages& text, std::size_t begin, bool memo, const EngineOptions& options,
                        const WordRules& rules) {
  std::string_view before = Trimmed(text.text.substr(0, begin), kPassedOver);
  before.remove_prefix(before.size() - std::min(kRead, before.size()));
  if (options.ContextDelimitor == ContextDelimiter::Paragraph && memo)
    before.remove_prefix(before.find_last_of(kLineBreaks) + 1);
  const Line line = InOneLine(text, Trimmed(before, kPassedOver), options);
  const std::string shown =
      line.Shown(Delimited(line.text, options, rules, TextAfterLastSentenceEnd, LeftWordWindow));
  return shown.substr(shown.size() - std::min(kLongest, shown.size()));
}

std::string RightContext(const Passages& text, std::size_t end, bool memo, const EngineOptions& options,
                         const WordRules& rules) {
  std::string_view after = TrimmedLeft(text.text.substr(end), kPassedOver).substr(0, kRead);
  if (options.ContextDelimitor == ContextDelimiter::Paragraph && memo)
    after = after.substr(0, after.find_first_of(kLineBreaks));
  const Line line = InOneLine(text, TrimmedRight(after, kPassedOver), options);
  return line.Shown(Delimited(line.text, options, rules, TextBeforeFirstSentenceEnd, RightWordWindow))
      .substr(0, kLongest);
}

}  // namespace quillbox
