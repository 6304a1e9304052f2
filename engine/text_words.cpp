#include "engine/text_words.h"

#include <algorithm>

#include "platform/base/ansi.h"

namespace quillbox {

TextReader::TextReader(const WordRules& rules, WordTable& words, OccurrenceUnit unit)
    : rules_(rules), words_(words), tokenizer_(rules), unit_(unit) {}

void TextReader::Fold(std::string_view text) {
  folded_.resize(text.size());
  std::transform(text.begin(), text.end(), folded_.begin(), [&](char c) { return rules_.Fold(c); });
  places_.clear();
  if (text.find(kSoftHyphen) == text.npos) return;
  places_.reserve(text.size() + 1);
  std::size_t length = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == kSoftHyphen) continue;
    places_.push_back(static_cast<std::uint32_t>(i));
    folded_[length++] = folded_[i];
  }
  folded_.resize(length);
  places_.push_back(static_cast<std::uint32_t>(text.size()));
}

// A word belongs to the stretch in which it begins.
void TextReader::PassOver(std::span<const Stretch> left_out) {
  const WordTable::Id no_word = words_.Add("");
  auto word = result_.begin();
  const auto next_from = [&](std::size_t place) {
    return std::partition_point(word, result_.end(), [place](const TextWord& each) { return each.begin < place; });
  };
  for (const Stretch& stretch : left_out)
    for (word = next_from(stretch.begin); word != result_.end() && word->begin < stretch.end; ++word)
      if (word->length > 0) *word = {word->begin, 0, no_word, word->unit, true};
}

std::span<const TextWord> TextReader::Read(const Passages& passages) {
  Fold(passages.text);
  tokenizer_.SetText(folded_);
  const int one = 1, none = 0;
  const int* const units[] = {&one, &tokenizer_.ParagraphNo, &tokenizer_.SentenceNo, &tokenizer_.SectionNo, &none};
  const int* const unit = units[static_cast<int>(unit_)];

  // Until the words are found, `form` holds their hashes.
  result_.clear();
  std::size_t used = 0;
  while (!tokenizer_.AtEnd()) {
    const std::string_view word = tokenizer_.NextWord();
    const std::uint32_t hash = WordTable::Hash(word);
    words_.FetchSlot(hash);
    result_.push_back({static_cast<std::uint32_t>(word.data() - folded_.data()),
                       static_cast<std::uint32_t>(word.size()), hash, static_cast<std::uint32_t>(*unit)});
    if (!word.empty()) used = result_.size();
  }
  result_.resize(used);

  constexpr std::size_t kAhead = 8;
  for (std::size_t i = 0; i < std::min(kAhead, used); ++i) words_.FetchWord(result_[i].form);
  for (std::size_t i = 0; i < used; ++i) {
    if (i + kAhead < used) words_.FetchWord(result_[i + kAhead].form);
    TextWord& word = result_[i];
    word.form = words_.Add({folded_.data() + word.begin, word.length}, word.form);
  }
  for (TextWord& word : places_.empty() ? std::span<TextWord>() : std::span(result_)) {
    const std::uint32_t last = word.begin + word.length - 1, begin = places_[word.begin];
    if (word.length > 0) word.length = places_[last] + 1 - begin;
    word.begin = begin;
  }
  if (!passages.left_out.empty()) PassOver(passages.left_out);
  return result_;
}

}  // namespace quillbox
