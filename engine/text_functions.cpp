#include "engine/text_functions.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/text_tools.h"

namespace quillbox {

std::string GetTabField(std::string_view text, int n) {
  for (; n > 1; --n) {
    const std::size_t tab = text.find('\t');
    if (tab == text.npos) return {};
    text.remove_prefix(tab + 1);
  }
  return std::string(text.substr(0, text.find('\t')));
}

int CountTabFields(std::string_view text) {
  int count = 1;
  for (const char c : text) count += c == '\t';
  return count;
}

std::string_view TrimBlanks(std::string_view text) { return Trimmed(text); }

std::string AsPhrase(std::string_view words) {
  return ReplaceText(ReplaceText(std::string(TrimBlanks(words)), "  ", " "), " ", "_");
}

bool HasEmptyWord(std::string_view phrase) {
  return phrase.starts_with('_') || phrase.ends_with('_') || phrase.find("__") != phrase.npos;
}

void SplitOnBlanks(std::string_view words, TStrings& list) {
  std::string line(words);  // or the cells of a worksheet
  std::replace_if(
      line.begin(), line.end(), [](char c) { return c == '\t' || c == '\r' || c == '\n'; }, ' ');
  std::string_view text = TrimBlanks(line);
  for (std::size_t blank; (blank = text.find(' ')) != text.npos; text = TrimBlanks(text.substr(blank)))
    list.Add(std::string(text.substr(0, blank)));
  list.Add(std::string(text));
}

std::string LinesAsEntries(std::string_view text) {
  constexpr std::string_view kBreaks = "\t\r\n";
  std::string entries;
  if (text.find_first_of(kBreaks) == text.npos) return std::string(TrimBlanks(text));
  while (!text.empty()) {
    const std::string_view line = text.substr(0, text.find_first_of("\t\r\n,;"));
    std::string_view entry = TrimBlanks(line);
    const bool has_bullet = entry.size() > 1 && entry[1] == ' ' && !IsCharAlpha(entry[0]) && !IsDigit(entry[0]);
    if (has_bullet) entry.remove_prefix(2);
    if (const std::string phrase = AsPhrase(entry); !phrase.empty())
      entries += (entries.empty() ? "" : " ") + phrase;
    text.remove_prefix(std::min(line.size() + 1, text.size()));
  }
  return entries;
}

std::string ReplaceText(std::string text, std::string_view old, std::string_view replacement) {
  if (old.empty()) return text;
  const bool contains_old = replacement.find(old) != replacement.npos;
  for (std::size_t at = 0; (at = text.find(old, at)) != text.npos;) {
    text.replace(at, old.size(), replacement);
    if (contains_old) {
      at += replacement.size();
    } else {
      at -= std::min(at, old.size() - 1);  // the new text may complete another occurrence
    }
  }
  return text;
}

void OemToAnsiText(std::string& text) { text = OemToAnsi(text); }

namespace {

// Texts are read as if blanks followed their end.
char CharAt(std::string_view text, std::size_t at) { return at < text.size() ? text[at] : ' '; }

bool EndsSentence(std::string_view text, std::size_t at, const SentenceEnds& ends) {
  if (ends.marks.find(text[at]) == ends.marks.npos) return false;
  for (std::size_t i = 0; i < ends.follow.size(); ++i)
    if (const char c = CharAt(text, at + 1 + i); c != ends.follow[i] && !(ends.follow[i] == ' ' && IsBlankChar(c)))
      return false;
  return !IsAbbreviationDot(text, at, ends.fold_case);
}

bool CountsInContext(char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '-'; }

bool ContextFollows(std::string_view context, std::string_view text) {
  std::size_t at = 0;
  for (const char c : context) {
    if (!CountsInContext(c)) continue;
    while (at < text.size() && !CountsInContext(text[at])) ++at;
    if (at == text.size() || text[at] != c) return false;
    ++at;
  }
  return true;
}

}  // namespace

bool IsAbbreviationDot(std::string_view text, std::size_t at, bool fold_case) {
  if (CharAt(text, at) != '.') return false;
  const bool initial = at > 0 && IsCharAlpha(text[at - 1]) && (at == 1 || !IsCharAlpha(text[at - 2]));
  const bool goes_on = IsBlankChar(CharAt(text, at + 1)) && fold_case && IsCharLower(CharAt(text, at + 2));
  return initial || goes_on;
}

std::string_view TextAfterLastSentenceEnd(std::string_view text, const SentenceEnds& ends) {
  for (std::size_t at = text.size(); at-- > 0;)
    if (EndsSentence(text, at, ends)) return TrimBlanks(text.substr(at + 1));
  return TrimBlanks(text);
}

std::string_view TextBeforeFirstSentenceEnd(std::string_view text, const SentenceEnds& ends) {
  for (std::size_t at = 0; at + 1 < text.size(); ++at)
    if (EndsSentence(text, at, ends)) return TrimBlanks(text.substr(0, ends.follow.empty() ? at : at + 1));
  return TrimBlanks(text);
}

int LocateContextInText(std::string_view keyword, std::string_view context, std::string_view text) {
  for (std::size_t at = text.find(keyword); at != text.npos; at = text.find(keyword, at + 1)) {
    const std::size_t after = std::min(at + keyword.size() + 1, text.size());
    if (ContextFollows(context, text.substr(after))) return static_cast<int>(at) + 1;
  }
  return -1;
}

}  // namespace quillbox
