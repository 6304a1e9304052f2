#include "engine/fate_reader.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/lemmatizer.h"
#include "engine/text_functions.h"
#include "platform/base/ansi.h"

namespace quillbox {
namespace {

EngineOptions WithoutBrackets(EngineOptions options) {
  options.InBracket = options.IgnoreBracket = options.InBraces = false;
  return options;
}

// Any letter for "*" and "?".
std::string TextFor(std::string entry) {
  for (char& c : entry)
    if (c == '*' || c == '?') c = 'Q';
  return entry;
}

// One that the code page lacks, so that no text here holds it.
bool HasLostLetter(const std::string& entry) { return entry.find(kStandInOfTexts) != entry.npos; }

}  // namespace

FateReader::FateReader(const EngineOptions& options, const TS_StringList& exclusion, const TS_StringList& entries)
    : options_(WithoutBrackets(options)),
      rules_(options_),
      exclusion_(exclusion),
      entries_(entries),
      lemmatizer_(LemmatizerFor(options_)),
      meanings_(options_, rules_, exclusion, entries, words_, lemmatizer_.get()),
      reader_(rules_, words_) {}

FateReader::~FateReader() = default;

bool FateReader::Read(const std::string& entry) {
  const std::string wanted = TextFor(entry);
  text_ = ReplaceText(wanted, "_", " ");
  reader_.StartCase();
  read_ = reader_.Read(text_);
  std::string words;
  for (const TextWord& word : read_) words.append(words.empty() ? "" : "_").append(words_.Text(word.form));
  return !read_.empty() && words == wanted;
}

void FateReader::Add(const WordMeanings::Meaning& meaning, Effect& effect) const {
  if (meaning.action != WordMeanings::Meaning::kEntry) return;
  for (const WordMeanings::Target& target : meanings_.Targets(meaning))
    if (!target.excluded) effect.emplace_back(target.category, target.weight);
}

EntryFate FateReader::OfEntry(int index) {
  const std::string &entry = entries_.Text(index), &category = entries_.GetCategory(index);
  if (HasLostLetter(entry)) return {entry, Fate::InNoText, {}};
  if (!Read(entry)) return {entry, Fate::NoWord, {}};
  const WordMeanings::Meaning first = meanings_.Of(read_);
  if (first.action == WordMeanings::Meaning::kExcluded)
    return {entry, Fate::Excluded, exclusion_.Text(static_cast<int>(first.id))};
  if (const int by = meanings_.ExclusionOf(category); by >= 0)
    return {entry, Fate::CategoryExcluded, exclusion_.Text(by)};
  if (first.action != WordMeanings::Meaning::kEntry) return {entry, Fate::NoWord, {}};
  Effect own, found;
  const int answering = entries_.IndexOf(entry);
  Add({WordMeanings::Meaning::kEntry, 1, static_cast<std::uint32_t>(answering)}, own);
  for (std::size_t i = 0; i < read_.size();) {
    const WordMeanings::Meaning meaning = meanings_.Of(read_.subspan(i));
    Add(meaning, found);
    i += meaning.length;
  }
  std::sort(own.begin(), own.end());
  std::sort(found.begin(), found.end());
  if (static_cast<int>(first.id) == answering || own == found) return {entry, Fate::InNoText, {}};
  return {entry, Fate::Replaced, entries_.Text(static_cast<int>(first.id))};
}

EntryFate FateReader::OfExclusion(int index) {
  const std::string& entry = exclusion_.Text(index);
  if (HasLostLetter(entry)) return {entry, Fate::InNoText, {}};
  if (!Read(entry)) return {entry, Fate::NoWord, {}};
  const bool excludes = meanings_.Of(read_).action == WordMeanings::Meaning::kExcluded;
  return {entry, excludes ? Fate::InNoText : Fate::NoWord, {}};
}

}  // namespace quillbox
