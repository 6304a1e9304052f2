#include "engine/dictionary_hits.h"

#include "engine/engine.h"
#include "engine/lemmatizer.h"

namespace quillbox {

DictionaryHits::DictionaryHits(const Engine& counted)
    : rules_(counted.Options),
      lemmatizer_(LemmatizerFor(counted.Options)),
      meanings_(counted.Options, rules_, counted.ExclusionList, counted.WordCategoryList, words_,
                lemmatizer_.get()),
      reader_(rules_, words_) {}

DictionaryHits::~DictionaryHits() = default;

std::vector<DictionaryHits::Hit> DictionaryHits::Find(const Passages& text, std::string_view earlier_texts) {
  std::vector<Hit> hits;
  reader_.StartCase();
  if (!earlier_texts.empty()) reader_.Read(earlier_texts);
  const std::span<const TextWord> words = reader_.Read(text);
  for (std::size_t i = 0; i < words.size(); ++i) {
    if (words[i].length == 0) continue;
    const WordMeanings::Meaning meaning = meanings_.Of(words.subspan(i));
    const TextWord& first = words[i];
    i += meaning.length - 1;
    const std::optional<WordMeanings::WordId> category = meanings_.CategoryOf(meaning);
    if (!category) continue;
    hits.push_back({static_cast<int>(first.begin), static_cast<int>(words[i].begin + words[i].length - first.begin),
                    std::string(words_.Text(*category)), meanings_.EntryOf(meaning)});
  }
  return hits;
}

}  // namespace quillbox
