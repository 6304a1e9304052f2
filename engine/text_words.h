#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/options.h"
#include "engine/passages.h"
#include "engine/tokenizer.h"
#include "engine/word_table.h"

namespace quillbox {

// A word where it stands in its text.
struct TextWord {
  std::uint32_t begin;  // offset in the text as it was passed
  // There, with what `form` leaves out. 0 where brackets hid something, and for a word that is left out: no phrase
  // reaches across it.
  std::uint32_t length;
  WordTable::Id form;     // its folded text
  std::uint32_t unit;     // the co-occurrence unit; 0 for a window of words
  bool left_out = false;  // it only takes its place
};

// Reads whole texts into words: every pass of the engine sees the same ones.
class TextReader {
 public:
  TextReader(const WordRules& rules, WordTable& words, OccurrenceUnit unit = OccurrenceUnit::ByCase);

  void StartCase() { tokenizer_.StartCase(); }
  // Valid until the next call.
  std::span<const TextWord> Read(const Passages& passages);

 private:
  void Fold(std::string_view text);
  void PassOver(std::span<const Stretch> left_out);

  const WordRules& rules_;
  WordTable& words_;
  Tokenizer tokenizer_;
  const OccurrenceUnit unit_;
  std::string folded_;
  std::vector<std::uint32_t> places_;  // of its characters in the text; empty when nothing was left out
  std::vector<TextWord> result_;
};

}  // namespace quillbox
