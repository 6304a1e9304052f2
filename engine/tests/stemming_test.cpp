#include <map>
#include <optional>
#include <set>

#include "engine/lookup_set.h"
#include "engine/tests/fixture.h"
#include "platform/base/ansi.h"
#include "spell/dictionary_compiler.h"

namespace quillbox {
namespace {

// SEE is no word of this language, though its rules make SE of it, and THOUGHT is a word of its own.
const std::map<std::string, std::string> kBases = {
    {"TAX", "TAX"},       {"TAXES", "TAX"},   {"TAXED", "TAX"},   {"GO", "GO"},         {"WENT", "GO"},
    {"GOES", "GO"},       {"LEAVE", "LEAVE"}, {"LEFT", "LEAVE"},  {"LEAVES", "LEAVE"},  {"SE", "SE"},
    {"SEE", "SE"},        {"AT", "AT"},       {"HOME", "HOME"},   {"ECOLE", "ECOLE"},   {"ECOLES", "ECOLE"},
    {"L'ECOLE", "ECOLE"}, {"HOMES", "HOME"},  {"THINK", "THINK"}, {"THOUGHT", "THINK"}, {"THOUGHTS", "THOUGHT"}};

class StemmingTest : public EngineTest {
 protected:
  StemmingTest() {
    std::string rules = "[Exceptions]\r\n";
    std::vector<std::string> known;
    for (const auto& [word, base] : kBases) {
      if (word.find('\'') == word.npos) rules += word + "=" + base + "\r\n";
      if (word != "SEE") known.push_back(AnsiLowerCase(word));
    }
    ForceDirectories(JoinPath(folder_, "Proof/Stems"));
    Write("Proof/Stems/Test.adm", CompileDictionary(known, {"Test", 9}));
    Write("Proof/Test.adm", CompileDictionary(known, {"Test", 9}));
    UseStemming(rules + "[]\r\n[]\r\n[]\r\n[]\r\nStems/Test.adm\r\n[]\r\nl'\r\n");
  }
};

// How well an entry, or the first word of a phrase, fits a word: 0 is best.
std::optional<int> FitOf(const std::string& entry, const std::string& word, bool all_forms) {
  const std::string& base = kBases.at(word);
  if (entry == word) return 0;
  if (entry == base) return 1;
  const bool own_word = entry == "SEE" || entry == "THOUGHT";
  if (all_forms && !own_word && kBases.contains(entry) && kBases.at(entry) == base) return 2;
  if (entry.find('*') == entry.npos) return {};
  if (entry[0] == base[0] && WildcardMatch(entry, base)) return 3;
  return entry[0] == word[0] && WildcardMatch(entry, word) ? std::optional(4) : std::nullopt;
}

struct Belonging {
  std::string entry;  // empty: none
  size_t length = 1;
};

// The entry that the words from `at` on belong to. Longer patterns go first, then the alphabet.
Belonging Find(const std::set<std::string>& entries, const std::vector<std::string>& text, size_t at, bool phrases,
               bool all_forms) {
  Belonging found;
  std::tuple<int, int> best(9, 0);
  for (const std::string& entry : entries) {
    const size_t joint = entry.find('_');
    if (phrases != (joint != entry.npos)) continue;
    if (phrases && (at + 1 == text.size() || text[at + 1] != entry.substr(joint + 1))) continue;
    const std::optional<int> fit = FitOf(entry.substr(0, joint), text[at], all_forms);
    const std::tuple<int, int> rank(fit.value_or(9), fit.value_or(0) > 2 ? -static_cast<int>(entry.size()) : 0);
    if (rank < best) best = rank, found = {entry, phrases ? size_t{2} : size_t{1}};
  }
  return found;
}

TEST_F(StemmingTest, AWordBelongsToTheEntryThatIsMostLikeIt) {
  const std::vector<std::string> patterns = {"T*", "TAXE*", "L*", "LEF*", "G*", "WE*", "SE*", "EC*"};
  const std::vector<std::string> last_words = {"AT", "HOME"};  // few, so that phrases vie with each other
  std::vector<std::string> words;
  for (const auto& [word, base] : kBases) words.push_back(word);
  RandomGenerator random(7);
  const auto any = [&](const std::vector<std::string>& list) {
    return list[static_cast<size_t>(random.Next(static_cast<int>(list.size())))];
  };
  const auto some_entries = [&](int most) {
    std::set<std::string> entries;
    for (int i = random.Next(most); i > 0; --i) {
      const int kind = random.Next(4);
      entries.insert(kind == 0 ? any(patterns) : any(words) + (kind == 1 ? "_" + any(last_words) : ""));
    }
    return entries;
  };
  for (int round = 0; round < 250; ++round) {
    const std::set<std::string> entries = some_entries(12), excluded = some_entries(4);
    std::vector<std::string> text;
    for (int i = 0; i < 60; ++i) text.push_back(any(i % 2 ? last_words : words));

    std::string dictionary, exclusion, written;
    for (const std::string& entry : entries) dictionary += "FOR " + entry + "\r\n\t" + entry + " (1)\r\n";
    for (const std::string& entry : excluded) exclusion += entry + "\r\n";
    for (const std::string& word : text) written += word + " ";
    UseDictionary(dictionary);
    UseExclusion(exclusion);

    std::map<std::string, int> expected;
    for (size_t i = 0; i < text.size();) {
      const bool word_excluded = !Find(excluded, text, i, false, false).entry.empty();
      Belonging found = Find(excluded, text, i, true, false);
      if (found.entry.empty() && !word_excluded) {
        found = Find(entries, text, i, true, true);
        if (found.entry.empty()) found = Find(entries, text, i, false, true);
        ++expected[found.entry.empty() ? kBases.at(text[i]) : "FOR " + found.entry];
      }
      i += found.length;
    }
    Count({written});
    std::map<std::string, int> counted;
    for (int i = 0; i < engine_.CountedWords.GetCount(); ++i)
      counted[engine_.CountedWords.Text(i)] = static_cast<int>(engine_.CountedWords.GetValue(i, kWordFrequency));
    ASSERT_EQ(counted, expected) << dictionary << "\nexcluded:\n" << exclusion << "\n" << written;
  }
}

TEST_F(StemmingTest, TheNameOfACategoryCountsInAllFormsToo) {
  for (const char* name : {"TAX", "TAXES"}) {
    UseDictionary(std::string(name) + "\r\n\tMONEY (1)\r\n");
    for (const int level : {1, 2}) {
      engine_.Options.IncludeLevel = level;
      EXPECT_EQ(Count({"tax taxes taxed"}), std::string(name) + " 3") << level;
    }
  }
  engine_.Options.IncludeLevel = 1;
  UseExclusion("TAXES\r\n");
  EXPECT_EQ(Count({"tax taxes taxed money"}), "TAX 2");
}

TEST_F(StemmingTest, AWordOfItsOwnIsNoFormOfAnother) {
  engine_.Options.CaseSensitive = true;
  UseDictionary("IDEAS\r\n\tthought (1)\r\nMONEY\r\n\ttaxes (1)\r\n");
  EXPECT_EQ(Count({"thought, thoughts, think, taxes, taxed, tax"}), "IDEAS 2 MONEY 3 think 1");
}

// Of an entry WENT_AT, "goes at" counts, and is marked where hits are shown.
TEST_F(StemmingTest, PhrasesAndWordsAreNotedAsTheyAreWritten) {
  UseDictionary("MOVES\r\n\tWENT_AT (1)\r\nMONEY\r\n\tTAXES (1)\r\n");
  Count({"Goes at taxed tax"});
  std::string noted;
  for (int i = 0; i < engine_.MatchedWords.GetCount(); ++i)
    noted += engine_.MatchedWords.Text(i) + "=" + engine_.MatchedWords.GetCategory(i) + " ";
  EXPECT_EQ(noted, "GOES_AT=MOVES TAXED=MONEY TAX=MONEY ");
}

// Such a phrase could not be counted.
TEST_F(StemmingTest, NoPhraseBeginsWithAFormOfAnExcludedWord) {
  UseExclusion("GO\r\nLEFT\r\n");
  MemoryCaseSource cases({"went home. went home. left home. left home. leave home. leave home"});
  const PhraseList found = engine_.FindPhrases(cases, progress_);
  ASSERT_EQ(found.Phrases.size(), 1u);
  EXPECT_EQ(found.Phrases[0].Text, "LEAVE HOME");
}

}  // namespace
}  // namespace quillbox
