#include "engine/phrase_finder.h"

#include <map>
#include <random>

#include "engine/tests/fixture.h"

namespace quillbox {
namespace {

class PhraseTest : public EngineTest {
 protected:
  // "THE CAR 3/2": frequency and cases.
  std::string Find(const std::vector<std::string>& texts) {
    MemoryCaseSource cases(texts);
    const PhraseList found = engine_.FindPhrases(cases, progress_);
    EXPECT_EQ(found.CasesRead, static_cast<int>(texts.size()));
    std::string list;
    for (const Phrase& phrase : found.Phrases) {
      list += (list.empty() ? "" : ", ") + phrase.Text + " " + IntToStr(phrase.Frequency) + "/" +
              IntToStr(phrase.CaseCount);
      EXPECT_EQ(phrase.Length, 1 + std::count(phrase.Text.begin(), phrase.Text.end(), ' '));
    }
    return list;
  }
};

TEST_F(PhraseTest, FindsWhatRecurs) {
  struct Case {
    const char* what;
    std::function<void(EngineOptions&)> set;
    std::vector<std::string> texts;
    const char* phrases;
  };
  const auto none = [](EngineOptions&) {};
  const auto exclude = [&](EngineOptions& o) {
    o.ExclusionL = Write("test.exc", "THE\r\n");
    o.ExclusionActive = true;
  };
  const Case cases[] = {
      {"twice in one case", none, {"a car. A car", "a car", "x"}, "A CAR 3/2"},
      {"inside a longer one", none, {"the red car", "The red car", "the red car"}, "THE RED CAR 3/3"},
      {"more often alone",
       none,
       {"the red car", "the red car", "the red", "the red"},
       "THE RED 4/4, THE RED CAR 2/2"},
      {"words, not letters, stand inside",
       none,
       {"illegal aliens. Illegal aliens", "legal aliens; legal aliens; legal alien", "legal alien"},
       "ILLEGAL ALIENS 2/1, LEGAL ALIEN 2/2, LEGAL ALIENS 2/1"},
      {"punctuation parts, lines do not", none, {"big, cat big\r\ndog", "big, cat big dog"}, "CAT BIG DOG 2/2"},
      {"only the first word is excluded", exclude, {"the car the", "the car the"}, "CAR THE 2/2"},
      {"words begin and end as in the count", none, {"-- the 'big car'- x", "-- the 'big car'- x"}, "BIG CAR 2/2"},
      {"blanks of any kind",
       none,
       {"red\xA0"
        "car\there",
        "red car\r\n here"},
       "RED CAR HERE 2/2"},
      {"braces", [](EngineOptions& o) { o.InBraces = true; }, {"a {x}{y} b", "a b {"}, "A B 2/2"},
      {"minimum above maximum", [](EngineOptions& o) { o.MinWords = 3, o.MaxWords = 2; }, {"a b c", "a b c"}, ""},
      {"longest", [](EngineOptions& o) { o.MaxWords = 2; }, {"a b c", "a b c"}, "A B 2/2, B C 2/2"},
      {"minimum frequency", [](EngineOptions& o) { o.MinFreqPhrase = 3; }, {"a b c", "a b c", "a b"}, "A B 3/3"},
      {"numbers", [](EngineOptions& o) { o.ProcessNumeric = true; }, {"in 1999", "in 1999"}, "IN 1999 2/2"},
      {"letter case",
       [](EngineOptions& o) { o.CaseSensitive = true; },
       {"the car. The car", "the car. The car"},
       "the car 2/2, The car 2/2"},
  };
  const EngineOptions start = engine_.Options;
  for (const Case& c : cases) {
    engine_.Options = start;
    c.set(engine_.Options);
    EXPECT_EQ(Find(c.texts), c.phrases) << c.what;
  }
}

// Against the plainest way to do it: every sequence in a map, every pair compared.
TEST_F(PhraseTest, AgreesWithCountingEverySequence) {
  std::mt19937 random(7);
  const std::vector<std::string> words = {"A", "AB", "B", "BA", "ABA", "C", "CAB"};
  for (int round = 0; round < 20; ++round) {
    std::vector<std::string> texts;
    std::map<std::string, std::pair<int, int>> counts;  // frequency, cases
    for (int c = 0; c < 8; ++c) {
      std::vector<std::string> run;
      for (int i = 0; i < 12; ++i) run.push_back(words[random() % words.size()]);
      std::map<std::string, int> here;
      std::string text;
      for (std::size_t i = 0; i < run.size(); ++i) {
        text += run[i] + " ";
        std::string phrase = run[i];
        for (std::size_t j = i + 1; j < std::min(run.size(), i + 6); ++j) ++here[phrase += " " + run[j]];
      }
      for (const auto& [phrase, count] : here) counts[phrase].first += count, ++counts[phrase].second;
      texts.push_back(text);
    }
    std::map<std::string, std::pair<int, int>> expected;
    for (const auto& [phrase, count] : counts) {
      bool contained = count.first < 2;
      for (const auto& [other, more] : counts)
        contained |= other != phrase && more.first >= count.first &&
                     (" " + other + " ").find(" " + phrase + " ") != std::string::npos;
      if (!contained) expected[phrase] = count;
    }
    MemoryCaseSource cases(texts);
    std::map<std::string, std::pair<int, int>> found;
    for (const Phrase& phrase : engine_.FindPhrases(cases, progress_).Phrases)
      found[phrase.Text] = {phrase.Frequency, phrase.CaseCount};
    ASSERT_EQ(found, expected);
  }
}

TEST_F(EngineTest, AStoppedPhraseSearchGivesTheTrueListOfItsFirstCases) {
  struct StopAt : TProgress {
    void Status(const std::string& text) override {
      if (text == stage) Stop();
    }
    std::string stage;
  } progress;
  MemoryCaseSource cases(std::vector<std::string>(50000, "big red car"));
  for (const char* stage : {"Creating phrase list", "Removing shorter phrases", "Sorting"}) {
    progress.stage = stage;
    const PhraseList list = engine_.FindPhrases(cases, progress);
    EXPECT_TRUE(engine_.StopPressed);
    EXPECT_LT(list.CasesRead, 50000);
    ASSERT_EQ(list.Phrases.size(), 1u) << stage;
    EXPECT_EQ(list.Phrases[0].Frequency, list.CasesRead);
  }
}

}  // namespace
}  // namespace quillbox
