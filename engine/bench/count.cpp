// The whole way from text to word lists, on made-up answers whose words are as
// often and as rare as those of a real language.
#include <cmath>
#include <random>
#include <unordered_map>
#include <unordered_set>

#include "benchmark/bench.h"
#include "engine/engine.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

using namespace quillbox;

namespace {

constexpr int kWords = 100000;

// Words of two to five syllables, each once; the frequent ones are short.
std::vector<std::string> MakeWords(std::mt19937& random) {
  const char* const kSyllables[] = {"a",  "be", "con", "da",  "en", "fi", "go",  "hu", "in", "ja", "ke",  "lo",
                                    "ma", "ne", "or",  "per", "qu", "re", "sta", "ti", "un", "ve", "wil", "ty"};
  std::vector<std::string> words;
  std::unordered_set<std::string> known;
  while (words.size() < kWords) {
    std::string word;
    const std::size_t syllables = 1 + words.size() / 100 % 2 + std::log10(words.size() + 1);
    for (std::size_t i = 0; i < syllables; ++i) word += kSyllables[random() % std::size(kSyllables)];
    if (known.insert(word).second) words.push_back(word);
  }
  return words;
}

// The n-th word of a language stands about 1/n times as often as the first.
MemoryCaseSource MakeCases(const std::vector<std::string>& words, int cases, std::mt19937& random) {
  std::vector<double> weights;
  for (int i = 0; i < kWords; ++i) weights.push_back(1 / (i + 2.7));
  std::discrete_distribution<int> pick(weights.begin(), weights.end());
  MemoryCaseSource source({"ANSWER"}, {"GROUP"});
  for (int c = 0; c < cases; ++c) {
    std::string text;
    for (int i = 0; i < 200; ++i) {
      std::string word = words[pick(random)];
      if (i % 12 == 0) word[0] = static_cast<char>(word[0] - 32);
      text += word + (i % 12 == 11 ? ". " : i % 7 == 6 ? ", " : " ");
    }
    source.cases.push_back({{text}, {std::to_string(1 + random() % 12)}, 0});
  }
  return source;
}

// What anybody would write for a start.
std::size_t CountPlainly(const MemoryCaseSource& source) {
  std::unordered_map<std::string, int> counts;
  std::string word;
  for (const auto& one : source.cases) {
    for (const char c : one.texts[0]) {
      if ((c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z')) {
        word += static_cast<char>(c & ~32);
      } else if (!word.empty()) {
        ++counts[word];
        word.clear();
      }
    }
    if (!word.empty()) ++counts[word];
    word.clear();
  }
  return counts.size();
}

// 20,000 entries in 200 categories; every tenth is a pattern, every tenth a phrase.
void WriteDictionary(const std::vector<std::string>& words, const std::string& folder, EngineOptions& options) {
  std::string dictionary, exclusion;
  for (int i = 0; i < 20000; ++i) {
    if (i % 100 == 0) dictionary += "CATEGORY" + std::to_string(i / 100) + "\r\n";
    std::string entry = words[100 + i * 4];
    if (i % 10 == 3) entry = entry.substr(0, std::max<std::size_t>(4, entry.size() - 2)) + "*";
    if (i % 10 == 7) entry = words[i / 10] + "_" + words[i % 100];
    dictionary += "\t" + entry + " (1)\r\n";
  }
  for (int i = 0; i < 100; ++i) exclusion += words[i * 3] + "\r\n";
  ForceDirectories(JoinPath(folder, "Proof"));
  SaveFile(options.ChangeL = JoinPath(folder, "bench.cat"), dictionary);
  SaveFile(options.ExclusionL = JoinPath(folder, "bench.exc"), exclusion);
  SaveFile(JoinPath(folder, "Proof/Bench.lem"),
           "[Exceptions]\r\nbe=is\r\n[1]\r\nting=t\r\nies=y\r\ner=\r\n[2]\r\nin=\r\n");
  options.SubstitutionActive = options.ExclusionActive = options.StemmingActive = true;
  options.StemmingList = "Bench";
}

}  // namespace

int main() {
  bench::Group group("count");
  std::mt19937 random(1);
  const std::vector<std::string> words = MakeWords(random);
  MemoryCaseSource cases = MakeCases(words, 50000, random);
  MemoryCaseSource half({"ANSWER"}, {"GROUP"});
  half.cases.assign(cases.cases.begin(), cases.cases.begin() + 25000);
  const std::string folder = TempFolder();
  SetFolders({folder, folder, folder});

  TProgress progress;
  const auto plain = [&] { bench::Keep(CountPlainly(cases)); };

  Engine engine;
  group.Ratio("all words / plain loop", 2, plain, [&] { engine.CountWords(cases, progress); });
  engine.AllCaseLines.WordRecords(0);
  group.Value("bytes for a record, both orders",
              static_cast<double>(engine.AllCaseLines.MemoryBytes()) / engine.AllCaseLines.RecordCount(), 24);
  group.Ratio(
      "twice the cases", 2.5, [&] { engine.CountWords(half, progress); },
      [&] { engine.CountWords(cases, progress); });

  Engine full;
  WriteDictionary(words, folder, full.Options);
  group.Ratio("with dictionary, exclusion and stemming / plain loop", 4, plain,
              [&] { full.CountWords(cases, progress); });

  // A word of about 50,000 occurrences, and all phrases of two to six words.
  int common = 0;
  for (int i = 0; i < engine.CountedWords.GetCount(); ++i)
    if (std::abs(engine.CountedWords.GetValue(i, kWordFrequency) - 50000) <
        std::abs(engine.CountedWords.GetValue(common, kWordFrequency) - 50000))
      common = i;
  engine.Options.KWICWord = engine.CountedWords.Text(common);
  group.Ratio("keywords in context, " + FloatToStr(engine.CountedWords.GetValue(common, kWordFrequency)) +
                  " rows / plain loop",
              10, plain, [&] { bench::Keep(engine.BuildKwicList(cases, progress).size()); });
  group.Ratio("phrases / plain loop", 10, plain,
              [&] { bench::Keep(engine.FindPhrases(cases, progress).Phrases.size()); });
  return group.Finish();
}
