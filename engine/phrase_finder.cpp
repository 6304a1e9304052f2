#include "engine/phrase_finder.h"

#include <algorithm>
#include <bit>
#include <span>
#include <utility>

#include "engine/case_walk.h"
#include "engine/dictionary.h"
#include "engine/lemmatizer.h"
#include "engine/run.h"
#include "engine/text_words.h"
#include "engine/word_meanings.h"
#include "engine/word_sequences.h"
#include "platform/base/ansi.h"
#include "platform/base/collation.h"

namespace quillbox {

namespace {

// Hides every segment from a "{" to the next "}" behind the signs that all readers pass over.
void HideBracedText(std::string& text) {
  for (std::size_t open = 0; (open = text.find('{', open)) != text.npos;) {
    const std::size_t close = text.find('}', open);
    if (close == text.npos) break;
    text.replace(open, close + 1 - open, close + 1 - open, kSoftHyphen);
  }
}

// Cuts texts into runs of words. Blanks of any kind part words; any other character between them
// ends the run.
class RunReader {
 public:
  RunReader(const WordRules& rules, WordTable& words, WordSequences& sequences)
      : reader_(rules, words), sequences_(sequences) {}

  // Tells whether it has words.
  bool Read(const Passages& passages) {
    const std::string_view text = passages.text;
    std::size_t end = 0;
    bool has_words = false;
    for (const TextWord& word : reader_.Read(passages)) {
      if (!std::all_of(text.begin() + end, text.begin() + word.begin, IsBetweenWords)) EndRun();
      if (word.length > 0) run_.push_back(word.form);
      has_words |= word.length > 0;
      end = word.begin + word.length;
    }
    EndRun();
    return has_words;
  }

 private:
  static bool IsBetweenWords(char c) { return IsBlankChar(c) || c == kSoftHyphen; }
  void EndRun() {
    if (run_.size() > 1) sequences_.AddRun(run_);
    run_.clear();
  }

  TextReader reader_;
  WordSequences& sequences_;
  std::vector<WordTable::Id> run_;
};

// The options on brackets do not count here.
EngineOptions WithoutBrackets(EngineOptions options) {
  options.InBracket = options.IgnoreBracket = options.InBraces = false;
  return options;
}

// Tells which phrases stand, word for word, inside longer ones that are at least as frequent.
class ContainedPhrases {
 public:
  ContainedPhrases(const WordSequences& sequences, const std::vector<WordSequences::Sequence>& phrases,
                   TProgress& progress)
      : sequences_(sequences),
        phrases_(phrases),
        first_of_hash_(std::bit_ceil(phrases.size() * 2), -1),
        next_of_hash_(phrases.size()) {
    for (std::size_t i = 0; i < phrases.size(); ++i) {
      AbortIfStopped(progress);
      std::uint64_t hash = 0;
      for (const WordTable::Id word : sequences.Words(phrases[i])) hash = Mix(hash, word);
      next_of_hash_[i] = std::exchange(first_of_hash_[Slot(hash)], static_cast<int>(i));
    }
  }

  // Marks what is contained in phrase `q`.
  void Mark(int q, std::vector<bool>& contained) const {
    const auto words = sequences_.Words(phrases_[q]);
    for (std::size_t begin = 0; begin + 1 < words.size(); ++begin) {
      std::uint64_t hash = Mix(0, words[begin]);
      for (std::size_t length = 2; begin + length <= words.size(); ++length) {
        hash = Mix(hash, words[begin + length - 1]);
        if (length < words.size()) MarkPhrase(words.subspan(begin, length), hash, phrases_[q].frequency, contained);
      }
    }
  }

 private:
  static std::uint64_t Mix(std::uint64_t hash, WordTable::Id word) {
    hash = (hash ^ word) * 0x9E3779B97F4A7C15u;
    return hash ^ hash >> 29;
  }

  std::size_t Slot(std::uint64_t hash) const { return hash & (first_of_hash_.size() - 1); }

  void MarkPhrase(std::span<const WordTable::Id> words, std::uint64_t hash, int frequency,
                  std::vector<bool>& contained) const {
    for (int p = first_of_hash_[Slot(hash)]; p >= 0; p = next_of_hash_[p])
      if (!contained[p] && phrases_[p].frequency <= frequency &&
          std::ranges::equal(sequences_.Words(phrases_[p]), words))
        contained[p] = true;
  }

  const WordSequences& sequences_;
  const std::vector<WordSequences::Sequence>& phrases_;
  std::vector<int> first_of_hash_, next_of_hash_;  // chains of phrases; -1 ends one
};

std::vector<Phrase> InTextOrder(const WordTable& words, const WordSequences& sequences,
                                const std::vector<WordSequences::Sequence>& found, TProgress& progress) {
  const auto text_of = [&](const WordSequences::Sequence& sequence) {
    std::string text;
    for (const WordTable::Id word : sequences.Words(sequence))
      (text += text.empty() ? "" : " ") += words.Text(word);
    return text;
  };
  // The keys lie in one piece of memory, so that a Stop has not millions to free.
  struct Place {
    std::size_t key, length, phrase;
  };
  std::string keys;
  std::vector<Place> places;
  for (std::size_t i = 0; i < found.size(); ++i) {
    AbortIfStopped(progress);
    const std::string key = CollationKey(text_of(found[i]));
    places.push_back({keys.size(), key.size(), i});
    keys += key;
  }
  std::sort(places.begin(), places.end(), [&](const Place& a, const Place& b) {
    AbortIfStopped(progress);
    return std::string_view(keys.data() + a.key, a.length) < std::string_view(keys.data() + b.key, b.length);
  });
  std::vector<Phrase> phrases;
  phrases.reserve(places.size());
  for (const Place& place : places) {
    AbortIfStopped(progress);
    const WordSequences::Sequence& sequence = found[place.phrase];
    phrases.push_back({text_of(sequence), sequence.frequency, sequence.cases, sequence.length});
  }
  return phrases;
}

// Raises EAbort when the user stops it: half a list would hold phrases that do not belong.
std::vector<Phrase> ListPhrases(const WordTable& words, const WordSequences& sequences,
                                const std::vector<bool>& may_start, const EngineOptions& options,
                                TProgress& progress) {
  std::vector<WordSequences::Sequence> found =
      sequences.Find(std::max(options.MinWords, 2), options.MaxWords, options.MinFreqPhrase, may_start, progress);

  progress.Status("Removing shorter phrases");
  // Long ones first. What a removed phrase contains is also contained in whatever
  // removed that phrase, so nobody needs to look into it.
  std::reverse(found.begin(), found.end());
  std::vector<bool> removed(found.size());
  const ContainedPhrases contained(sequences, found, progress);
  for (std::size_t i = 0; i < found.size(); ++i) {
    AbortIfStopped(progress);
    if (!removed[i]) contained.Mark(static_cast<int>(i), removed);
    if ((i & 4095) == 0) progress.Percent(50 + 50.0 * i / found.size());
  }
  std::vector<WordSequences::Sequence> kept;
  for (std::size_t i = 0; i < found.size(); ++i)
    if (!removed[i]) kept.push_back(found[i]);

  progress.Status("Sorting");
  return InTextOrder(words, sequences, kept, progress);
}

}  // namespace

PhraseList Engine::FindPhrases(CaseSource& cases, TProgress& progress) {
  PhraseList result;
  Run run(*this, progress);
  if (!run.Granted()) return result;

  const EngineOptions options = Options;
  const WordRules rules(WithoutBrackets(options));
  WordTable words;
  WordSequences sequences;
  RunReader reader(rules, words, sequences);
  CaseWalk walk(cases, options, sample_seed_, progress);
  while (walk.Next()) {
    walk.TimeToReport();
    ++result.CasesRead;
    sequences.StartCase();
    bool has_words = false;
    for (int t = 0; t < cases.TextVariableCount(); ++t) {
      const Passages passages = cases.Text(t);
      std::string text;
      if (options.InBraces) HideBracedText(text = passages.text);
      has_words |= reader.Read(options.InBraces ? Passages{text, passages.left_out} : passages);
    }
    walk.Silent.without_words += !has_words;
  }
  Silent = walk.Silent;

  progress.Status("Creating phrase list");
  LoadExclusionList(options, ExclusionList);
  const std::unique_ptr<TLemmatizer> lemmatizer = options.ExclusionActive ? MakeLemmatizer() : nullptr;
  const TS_StringList no_entries;
  WordMeanings meanings(options, rules, ExclusionList, no_entries, words, lemmatizer.get());
  std::vector<bool> may_start(words.Count());  // base forms come to the words
  for (std::size_t i = 0; i < may_start.size(); ++i) {
    const TextWord word{0, 1, static_cast<WordTable::Id>(i), 0};
    may_start[i] = meanings.Of({&word, 1}).action != WordMeanings::Meaning::kExcluded;
  }
  try {
    result.Phrases = ListPhrases(words, sequences, may_start, options, progress);
  } catch (const EAbort&) {
    constexpr std::size_t kWordsAfterStop = 100'000;  // a twentieth of a second
    result.CasesRead = sequences.KeepFirstCases(kWordsAfterStop);
    TProgress unstopped;
    result.Phrases = ListPhrases(words, sequences, may_start, options, unstopped);
    StopPressed = true;
    Silent.without_words = 0;  // among these nobody has counted them
  }
  return result;
}

}  // namespace quillbox
