#pragma once

#include <string>
#include <string_view>

#include "engine/options.h"

namespace quillbox {

// A text with its letters as they are, but with straight apostrophes and without soft hyphens.
std::string PlainSpelling(std::string text);
// That in one letter case, to find a text in another as the count would.
std::string SearchForm(const std::string& text);

// Which characters make words, and how words are compared.
class WordRules {
 public:
  explicit WordRules(const EngineOptions& options);

  bool StartsWord(char c) const { return flags_[Byte(c)] & kStart; }
  bool IsWordChar(char c) const { return flags_[Byte(c)] & kInside; }
  // Whether the word in which the character before `at` stands goes on there. An apostrophe or a
  // hyphen is a part of it only in front of a letter: dog's, but not 'dogs' nor dogs--cats.
  bool GoesOn(std::string_view text, std::size_t at) const { return GoesOn(&text[at], text.data() + text.size()); }

  char Fold(char c) const { return fold_[Byte(c)]; }
  // As words are compared: in upper case unless the case counts, with plain apostrophes and without
  // soft hyphens.
  std::string Fold(std::string_view text) const;
  bool FoldsCase() const { return fold_case_; }
  // An entry of a word file, folded, with apostrophes and hyphens only where words have them. "*" and
  // "?" are like letters.
  std::string Entry(std::string_view written) const;
  // The words of a text as one entry: "New York" is NEW_YORK.
  std::string EntryFor(std::string_view text) const;

 private:
  friend class Tokenizer;
  enum Flag : unsigned char { kStart = 1, kInside = 2, kMark = 4, kJoint = 8, kBlank = 16 };
  static unsigned char Byte(char c) { return static_cast<unsigned char>(c); }
  bool GoesOn(const char* at, const char* end) const {
    const unsigned char flags = flags_[Byte(*at)];
    if (!(flags & kJoint)) return flags & kInside;
    return flags & kInside && at + 1 != end && StartsWord(at[1]);
  }

  unsigned char flags_[256];
  char fold_[256];
  bool fold_case_;
  bool in_bracket_, ignore_bracket_, in_braces_;
};

// Cuts a text into words, one a call, and counts its paragraphs, sentences and
// sections on the way.
class Tokenizer {
 public:
  explicit Tokenizer(const WordRules& rules) : rules_(&rules) {}

  void StartCase();  // resets brackets and counters
  void SetText(std::string_view text) { at_ = text.data(), end_ = at_ + text.size(); }
  bool AtEnd() const { return at_ == end_; }

  // The word is empty at the end, and may be empty where text is hidden: go on
  // until AtEnd().
  std::string_view NextWord();

  int ParagraphNo = 1;
  int SentenceNo = 1;
  int SectionNo = 1;

 private:
  std::string_view NoWord() const { return {at_, at_}; }  // empty, but with its place
  void PassMark();
  void SkipHidden(char end_mark, bool& hidden);

  const WordRules* rules_;
  const char* at_ = nullptr;
  const char* end_ = nullptr;
  bool in_bracket_ = false;
  bool in_brace_ = false;
};

}  // namespace quillbox
