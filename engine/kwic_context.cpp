#include <algorithm>

#include "engine/kwic.h"
#include "engine/text_functions.h"
#include "platform/base/ansi.h"

namespace quillbox {

namespace {

constexpr std::size_t kLongest = 1000;
// Paragraph marks can halve a text, so this much of it decides the result, however
// long the text is.
constexpr std::size_t kRead = 2 * kLongest + 10;
// Tables of other programs have either of them alone, too.
constexpr std::string_view kLineBreaks = "\r\n";

std::string MarkParagraphs(std::string_view text, const EngineOptions& options) {
  std::string marked;
  for (std::size_t at; (at = text.find_first_of(kLineBreaks)) != text.npos;) {
    marked.append(text.substr(0, at)) += options.ParagraphMarks ? " \xB6 " : " ";
    text.remove_prefix(at + (text.substr(at, 2) == "\r\n" ? 2 : 1));
  }
  return marked.append(text);
}

// Without soft hyphens, and with a sign for each stretch that the choice of coded segments has left out. One that
// spans paragraphs gets it on both sides of the break, as a context may end there.
std::string AsShown(std::string_view text) {
  constexpr char kInGap[] = {kLeftOut, '\r', '\n', 0};
  std::string shown;
  for (std::size_t at; (at = text.find(kLeftOut)) != text.npos;) {
    const std::size_t end = text.rfind(kLeftOut, text.find_first_not_of(kInGap, at)) + 1;
    shown.append(text.substr(0, at));
    shown += shown.ends_with(' ') ? "[...]" : " [...]";
    if (text.substr(at, end - at).find('\r') != text.npos) shown += "\r\n[...]";
    text.remove_prefix(end);
    if (!text.starts_with(' ')) shown += ' ';
  }
  shown.append(text);
  std::erase(shown, kSoftHyphen);
  return shown;
}

std::string WithoutRepeatedSigns(std::string context) {
  constexpr std::string_view kSign = "[...]";
  for (std::size_t at = context.find(kSign); at != context.npos;) {
    const std::size_t next = context.find_first_not_of(" \r\n\xB6", at + kSign.size());
    if (next != context.npos && context.compare(next, kSign.size(), kSign) == 0)
      context.erase(at, next - at);
    else
      at = context.find(kSign, next);
  }
  return context;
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

std::string CutLeft(std::string_view before, bool memo, const EngineOptions& options, const WordRules& rules) {
  const SentenceEnds sentences{".?!", " ", rules.FoldsCase()};
  before = TrimBlanks(before);
  const std::string shown = AsShown(before.substr(before.size() - std::min(kRead, before.size())));
  before = TrimBlanks(shown);
  if (options.ContextDelimitor == ContextDelimiter::Paragraph && memo) {
    before = TextAfterLastSentenceEnd(before, {kLineBreaks, "", rules.FoldsCase()});
    return std::string(before.substr(before.size() - std::min(kLongest, before.size())));
  }
  const std::string marked = MarkParagraphs(before, options);
  std::string_view context = marked;
  switch (options.ContextDelimitor) {
    case ContextDelimiter::None:
    case ContextDelimiter::Paragraph: break;
    case ContextDelimiter::Sentences: context = TextAfterLastSentenceEnd(context, sentences); break;
    case ContextDelimiter::UserDefined:
      context = TextAfterLastSentenceEnd(context, {"/", "", rules.FoldsCase()});
      break;
    case ContextDelimiter::WindowOfWords:
      context = LeftWordWindow(context, options.NbWords, rules);
      if (options.WithinSentence) context = TextAfterLastSentenceEnd(context, sentences);
      break;
  }
  return std::string(context.substr(context.size() - std::min(kLongest, context.size())));
}

std::string CutRight(std::string_view after, bool memo, const EngineOptions& options, const WordRules& rules) {
  const SentenceEnds sentences{".?!", " ", rules.FoldsCase()};
  after.remove_prefix(std::min(after.find_first_not_of(' '), after.size()));
  const std::string shown = AsShown(after.substr(0, kRead));
  after = std::string_view(shown).substr(shown.starts_with(' '));
  if (options.ContextDelimitor == ContextDelimiter::Paragraph && memo)
    after = after.substr(0, after.find_first_of(kLineBreaks));
  const std::string marked = MarkParagraphs(TrimBlanks(after), options);  // a row of the list has one line
  after = marked;
  switch (options.ContextDelimitor) {
    case ContextDelimiter::None:
    case ContextDelimiter::Paragraph: break;
    case ContextDelimiter::Sentences: after = TextBeforeFirstSentenceEnd(after, sentences); break;
    case ContextDelimiter::UserDefined:
      after = TextBeforeFirstSentenceEnd(after, {"/", "", rules.FoldsCase()});
      break;
    case ContextDelimiter::WindowOfWords:
      after = RightWordWindow(after, options.NbWords, rules);
      if (options.WithinSentence) after = TextBeforeFirstSentenceEnd(after, sentences);
      break;
  }
  return std::string(after.substr(0, kLongest));
}

}  // namespace

// Signs that stand in a text itself are the writer's own, and stay as they are.
std::string LeftContext(std::string_view before, bool memo, const EngineOptions& options, const WordRules& rules) {
  std::string context = CutLeft(before, memo, options, rules);
  const bool has_gaps = before.find(kLeftOut, before.size() - std::min(kRead, before.size())) != before.npos;
  return has_gaps ? WithoutRepeatedSigns(std::move(context)) : std::move(context);
}

std::string RightContext(std::string_view after, bool memo, const EngineOptions& options, const WordRules& rules) {
  std::string context = CutRight(after, memo, options, rules);
  const bool has_gaps = after.substr(0, kRead).find(kLeftOut) != after.npos;
  return has_gaps ? WithoutRepeatedSigns(std::move(context)) : std::move(context);
}

}  // namespace quillbox
