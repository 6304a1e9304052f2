#include "engine/phrase_finder.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "engine/case_walk.h"
#include "engine/dictionary.h"
#include "engine/lookup_set.h"
#include "engine/run.h"
#include "engine/text_words.h"
#include "engine/word_sequences.h"
#include "platform/base/ansi.h"
#include "platform/base/collation.h"

namespace quillbox {

namespace {

// Takes out every segment from a "{" to the next "}".
void RemoveBracedText(std::string& text) {
  std::size_t to = 0, from = 0;
  for (std::size_t open; (open = text.find('{', from)) != text.npos;) {
    const std::size_t close = text.find('}', open);
    if (close == text.npos) break;
    std::copy(text.begin() + from, text.begin() + open, text.begin() + to);
    to += open - from;
    from = close + 1;
  }
  text.erase(to, from - to);
}

// Cuts texts into runs of words. Blanks of any kind part words; any other character between them
// ends the run.
class RunReader {
 public:
  RunReader(const WordRules& rules, WordTable& words, WordSequences& sequences)
      : reader_(rules, words), sequences_(sequences) {}

  void Read(std::string_view text) {
    std::size_t end = 0;
    for (const TextWord& word : reader_.Read(text)) {
      if (!std::all_of(text.begin() + end, text.begin() + word.begin, IsBetweenWords)) EndRun();
      if (word.length > 0) run_.push_back(word.form);
      end = word.begin + word.length;
    }
    EndRun();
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

// Tells which phrases stand inside others that are at least as frequent. The texts
// count, not the words: "ED CAR" stands inside "RED CAR". So the first word of the
// shorter one ends a word of the longer one, the last one begins a word of it, and
// the words between are the same.
class ContainedPhrases {
 public:
  ContainedPhrases(const WordTable& words, const WordSequences& sequences,
                   const std::vector<WordSequences::Sequence>& phrases, TProgress& progress)
      : words_(words),
        sequences_(sequences),
        phrases_(phrases),
        endings_(words.Count()),
        beginnings_(words.Count()),
        first_of_hash_(std::bit_ceil(phrases.size() * 2), -1),
        next_of_hash_(phrases.size()) {
    starts_.resize(words.Count());
    ends_.resize(words.Count());
    for (std::size_t i = 0; i < phrases.size(); ++i) {
      AbortIfStopped(progress);
      const auto phrase = sequences.Words(phrases[i]);
      starts_[phrase.front()] = ends_[phrase.back()] = true;
      std::uint64_t hash = 0;
      for (const WordTable::Id word : phrase) hash = Mix(hash, word);
      next_of_hash_[i] = std::exchange(first_of_hash_[Slot(hash)], static_cast<int>(i));
    }
  }

  // Marks what is contained in phrase `q`.
  void Mark(int q, std::vector<bool>& contained) {
    const auto words = sequences_.Words(phrases_[q]);
    for (std::size_t i = 0; i + 1 < words.size(); ++i) {
      for (const WordTable::Id first : Endings(words[i])) {
        std::uint64_t hash = Mix(0, first);
        for (std::size_t j = i + 1; j < words.size(); ++j) {
          for (const WordTable::Id last : Beginnings(words[j])) MarkPhrase(q, hash, i, j, first, last, contained);
          hash = Mix(hash, words[j]);
        }
      }
    }
  }

 private:
  static std::uint64_t Mix(std::uint64_t hash, WordTable::Id word) {
    hash = (hash ^ word) * 0x9E3779B97F4A7C15u;
    return hash ^ hash >> 29;
  }

  std::size_t Slot(std::uint64_t hash) const { return hash & (first_of_hash_.size() - 1); }

  void MarkPhrase(int q, std::uint64_t hash, std::size_t i, std::size_t j, WordTable::Id first, WordTable::Id last,
                  std::vector<bool>& contained) const {
    const auto words = sequences_.Words(phrases_[q]);
    for (int p = first_of_hash_[Slot(Mix(hash, last))]; p >= 0; p = next_of_hash_[p]) {
      if (p == q || contained[p] || phrases_[p].frequency > phrases_[q].frequency) continue;
      const auto other = sequences_.Words(phrases_[p]);
      if (other.size() == j - i + 1 && other.front() == first && other.back() == last &&
          std::equal(other.begin() + 1, other.end() - 1, words.begin() + i + 1))
        contained[p] = true;
    }
  }

  // The word itself and the words that it ends with and that begin phrases.
  const std::vector<WordTable::Id>& Endings(WordTable::Id word) {
    return Parts(word, endings_[word], starts_,
                 [](std::string_view text, std::size_t n) { return text.substr(n); });
  }
  const std::vector<WordTable::Id>& Beginnings(WordTable::Id word) {
    return Parts(word, beginnings_[word], ends_,
                 [](std::string_view text, std::size_t n) { return text.substr(0, text.size() - n); });
  }
  template <class Cut>
  const std::vector<WordTable::Id>& Parts(WordTable::Id word, std::vector<WordTable::Id>& parts,
                                          const std::vector<bool>& wanted, const Cut& cut) {
    if (!parts.empty()) return parts;
    parts.push_back(word);
    const std::string_view text = words_.Text(word);
    for (std::size_t n = 1; n < text.size(); ++n)
      if (const WordTable::Id part = words_.Find(cut(text, n)); part != WordTable::kNone && wanted[part])
        parts.push_back(part);
    return parts;
  }

  const WordTable& words_;
  const WordSequences& sequences_;
  const std::vector<WordSequences::Sequence>& phrases_;
  std::vector<bool> starts_, ends_;                               // words at either end of a phrase
  std::vector<std::vector<WordTable::Id>> endings_, beginnings_;  // of each word, when asked for
  std::vector<int> first_of_hash_, next_of_hash_;                 // chains of phrases; -1 ends one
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
  ContainedPhrases contained(words, sequences, found, progress);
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
    for (int t = 0; t < cases.TextVariableCount(); ++t) {
      if (!options.InBraces) {
        reader.Read(cases.Text(t));
        continue;
      }
      std::string text(cases.Text(t));
      RemoveBracedText(text);
      reader.Read(text);
    }
  }

  progress.Status("Creating phrase list");
  LoadExclusionList(options, ExclusionList);
  const LookupSet excluded(ExclusionList);
  std::vector<bool> may_start(words.Count());
  for (int i = 0; i < words.Count(); ++i)
    may_start[i] = !options.ExclusionActive || excluded.LookUp(words.Text(i)).entry < 0;
  try {
    result.Phrases = ListPhrases(words, sequences, may_start, options, progress);
  } catch (const EAbort&) {
    constexpr std::size_t kWordsAfterStop = 100'000;  // a twentieth of a second
    result.CasesRead = sequences.KeepFirstCases(kWordsAfterStop);
    TProgress unstopped;
    result.Phrases = ListPhrases(words, sequences, may_start, options, unstopped);
    StopPressed = true;
  }
  return result;
}

}  // namespace quillbox
