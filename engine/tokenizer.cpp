#include "engine/tokenizer.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/text_tools.h"

namespace quillbox {

namespace {

constexpr char kApostrophe = '\'', kJoints[] = {kApostrophe, '-'};

bool IsJoint(char c) { return std::find(std::begin(kJoints), std::end(kJoints), c) != std::end(kJoints); }

// What people type for one: also a curly one, an opening quotation mark (war‘s) and an accent that stands alone
// (don´t, don`t).
bool IsApostrophe(char c) {
  constexpr char kOpeningQuote = '\x91', kAcute = '\xB4';  // the latter is a letter in Cyrillic
  return c == kApostrophe || c == kCurlyApostrophe || c == kOpeningQuote || c == '`' ||
         (c == kAcute && !IsCharAlpha(c));
}

}  // namespace

std::string PlainSpelling(std::string text) {
  std::erase(text, kSoftHyphen);
  std::replace_if(text.begin(), text.end(), IsApostrophe, kApostrophe);
  return text;
}

std::string SearchForm(const std::string& text) { return FoldedLetters(PlainSpelling(text)); }

WordRules::WordRules(const EngineOptions& options)
    : fold_case_(!options.CaseSensitive),
      in_bracket_(options.InBracket),
      ignore_bracket_(options.IgnoreBracket),
      in_braces_(options.InBraces) {
  for (int i = 0; i < 256; ++i) {
    const char c = static_cast<char>(i);
    flags_[i] = IsCharAlpha(c) || (options.ProcessNumeric && IsDigit(c)) ? kStart | kInside : 0;
    fold_[i] = fold_case_ ? FoldedLetter(c) : c;
    if (IsBlankChar(c)) flags_[i] |= kBlank;
  }
  for (const char c : options.ValidChar2) flags_[Byte(c)] |= kInside;
  for (const char c : kJoints) flags_[Byte(c)] |= kJoint;
  for (int i = 0; i < 256 && IsWordChar(kApostrophe); ++i) {
    if (!IsApostrophe(static_cast<char>(i))) continue;
    flags_[i] = flags_[Byte(kApostrophe)];
    fold_[i] = kApostrophe;
  }
  for (const char c : {'\r', '\n', '.', '!', '?', '/', '[', ']', '{', '}'}) flags_[Byte(c)] |= kMark;
}

std::string WordRules::Fold(std::string_view text) const {
  std::string folded;
  folded.reserve(text.size());
  for (const char c : text)
    if (c != kSoftHyphen) folded += Fold(c);
  return folded;
}

std::string WordRules::Entry(std::string_view written) const {
  const std::string folded = Fold(written);
  std::string entry;
  for (std::size_t at = 0; at < folded.size();) {
    const std::size_t end =
        static_cast<std::size_t>(std::find_if_not(folded.begin() + at, folded.end(), IsJoint) - folded.begin());
    const bool inside = !entry.empty() && entry.back() != '_' && end < folded.size() && folded[end] != '_';
    if (end > at && inside) entry += end == at + 1 ? folded[at] : '_';  // several part two words
    if (end < folded.size()) entry += folded[end];
    at = end + 1;
  }
  return entry;
}

std::string WordRules::EntryFor(std::string_view text) const {
  const std::string folded = Fold(text);
  std::string entry;
  for (std::size_t at = 0; at < folded.size(); ++at) {
    if (!StartsWord(folded[at])) continue;
    if (!entry.empty()) entry += '_';
    do entry += folded[at++];
    while (at < folded.size() && GoesOn(folded, at));
  }
  return entry;
}

void Tokenizer::StartCase() {
  in_bracket_ = in_brace_ = false;
  ParagraphNo = SentenceNo = SectionNo = 1;
}

std::string_view Tokenizer::NextWord() {
  const WordRules& rules = *rules_;
  if (rules.in_bracket_ && !in_bracket_) {
    at_ = std::find(at_, end_, '[');
    if (at_ != end_) ++at_, in_bracket_ = true;
  }
  for (; at_ != end_; ++at_) {
    const unsigned char flags = rules.flags_[WordRules::Byte(*at_)];
    if (flags & WordRules::kStart) break;
    if (flags & WordRules::kMark) PassMark();
  }
  if (in_brace_ && (rules.in_braces_ || rules.in_bracket_)) SkipHidden('}', in_brace_);
  if (in_bracket_ && rules.ignore_bracket_) SkipHidden(']', in_bracket_);
  if (rules.in_bracket_ && !in_bracket_) return NoWord();

  const char* const word = at_;
  if (at_ != end_ && rules.StartsWord(*at_))
    while (++at_ != end_ && rules.GoesOn(at_, end_)) {
    }
  return {word, static_cast<std::size_t>(at_ - word)};
}

void Tokenizer::PassMark() {
  switch (*at_) {
    case '[': in_bracket_ = true; break;
    case ']': in_bracket_ = false; break;
    case '{': in_brace_ = true; break;
    case '}': in_brace_ = false; break;
    case '\r': ParagraphNo += at_ + 1 == end_ || at_[1] != '\n'; break;  // CR LF is one line break
    case '\n': ++ParagraphNo; break;
    case '/': ++SectionNo; break;
    default: SentenceNo += at_ + 1 == end_ || rules_->flags_[WordRules::Byte(at_[1])] & WordRules::kBlank;
  }
}

void Tokenizer::SkipHidden(char end_mark, bool& hidden) {
  at_ = std::find(at_, end_, end_mark);
  if (at_ != end_) ++at_, hidden = false;
}

}  // namespace quillbox
