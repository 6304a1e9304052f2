#include "engine/dictionary_hits.h"
#include "engine/tests/fixture.h"

#include "platform/base/errors.h"

namespace quillbox {
namespace {

class CountTest : public EngineTest {
 protected:
  CountTest() { engine_.Options.MinStat = 1; }

  // Every record as a line of text, cases and their words in order.
  std::string Lines() const {
    const RecordStore& store = engine_.AllCaseLines;
    std::string lines;
    for (int c = 0; c < store.CaseCount(); ++c) {
      lines += store.CaseLine(c) + "=" + IntToStr(store.WordTotal(c)) + "\n";
      for (int t = 0; t < store.TextVariableCount(); ++t)
        for (const auto& record : store.Records(c, t))
          lines += store.WordLine(c, t, record) + "=" + FloatToStr(store.Weight(record)) + "\n";
    }
    return lines;
  }
};

TEST_F(CountTest, OptionsDecideWhatAWordCountsFor) {
  UseDictionary("CITIES\r\n\tNEW_YORK (2)\r\n\tPARIS ( 0,5 )\r\nANIMALS\r\n\tDOG* (1)\r\n");
  const std::string text = "I love New York";
  EXPECT_EQ(Count({text}), "CITIES 2 I 1 LOVE 1");
  EXPECT_EQ(Show(engine_.IncludedList), "CITIES 2");
  EXPECT_EQ(engine_.DictionaryHits, 1);
  EXPECT_EQ(engine_.WordsProcessed, 3);
  EXPECT_EQ(engine_.CountedTotal, 3);
  EXPECT_EQ(engine_.IncludedCount, 1);
  EXPECT_EQ(Show(engine_.MatchedWords, 2), "NEW_YORK 0");
  EXPECT_EQ(DictionaryHits(engine_).Find("A dog, and cities").size(),
            2u);  // also what counts by its category's name

  struct Case {
    const char* what;
    std::function<void(EngineOptions&)> set;
    const char *text, *counted, *included;
  };
  const auto none = [](EngineOptions&) {};
  const Case cases[] = {
      {"twice in a case", none, "Paris, dogs, doggy, Paris", "ANIMALS 2 CITIES 1", "ANIMALS 2 CITIES 1"},
      {"only coded words", [](EngineOptions& o) { o.UncodedInfo = true; }, "I love New York", "CITIES 2",
       "CITIES 2"},
      {"the category's own name", none, "animals run", "ANIMALS 1 RUN 1", "ANIMALS 1"},
      {"... kept apart", [](EngineOptions& o) { o.ExcludeCName = true; }, "animals and a dog",
       "_ANIMALS 1 A 1 AND 1 ANIMALS 1", "ANIMALS 1"},
      {"... also among all words", [](EngineOptions& o) { o.ExcludeCName = o.ForceInclude = true; },
       "animals, a dog", "_ANIMALS 1 A 1 ANIMALS 1", "_ANIMALS 1 A 1 ANIMALS 1"},
      {"all words too", [](EngineOptions& o) { o.ForceInclude = true; }, "a dog a cat", "A 2 ANIMALS 1 CAT 1",
       "A 2 ANIMALS 1 CAT 1"},
      {"all frequent words too", [](EngineOptions& o) { o.ForceInclude = true, o.MinStat = 2; }, "a dog a cat",
       "A 2 ANIMALS 1 CAT 1", "A 2 ANIMALS 1"},
      {"only frequent categories", [](EngineOptions& o) { o.ForceExclude = true, o.MinStat2 = 2; },
       "dogs dog Paris", "ANIMALS 2 CITIES 0.5", "ANIMALS 2"},
      {"no dictionary", [](EngineOptions& o) { o.SubstitutionActive = false, o.MinStat = 2; }, "b a b", "A 1 B 2",
       "B 2"},
      {"case counts", [](EngineOptions& o) { o.SubstitutionActive = false, o.CaseSensitive = true; }, "Car car",
       "car 1 Car 1", "car 1 Car 1"},
  };
  const EngineOptions start = engine_.Options;
  for (const Case& c : cases) {
    engine_.Options = start;
    c.set(engine_.Options);
    EXPECT_EQ(Count({c.text}), c.counted) << c.what;
    EXPECT_EQ(Show(engine_.IncludedList), c.included) << c.what;
  }
}

TEST_F(CountTest, ACategoryWhoseWeightsCancelStaysAKeyword) {
  UseDictionary("TONE\r\n\tGOOD (1)\r\n\tBAD (-1)\r\nFEAR\r\n\tCALM (-1)\r\nFILLER\r\n\tWELL (0)\r\n");
  Count({"well, good", "bad"});
  EXPECT_EQ(Show(engine_.IncludedList, kWordCases), "TONE 2");
}

TEST_F(CountTest, TheExclusionListComesFirst) {
  UseDictionary("CITIES\r\n\tNEW_YORK (1)\r\nVERBS\r\n\tLOVE (1)\r\n\tLIKE (1)\r\n");
  UseExclusion("love\r\nthe_*\r\n");
  EXPECT_EQ(Count({"I love the city New York"}), "CITIES 1 I 1");  // a phrase goes as a whole
  EXPECT_EQ(engine_.ExcludedCount, 2);
  UseExclusion("cit*");  // also takes categories
  EXPECT_EQ(Count({"I like New York"}), "I 1 VERBS 1");
  EXPECT_EQ(engine_.ExcludedCount, 1);
  EXPECT_EQ(engine_.DictionaryHits, 2);
}

TEST_F(CountTest, StemsWordsAndTheFirstWordOfPhrases) {
  UseStemming("[Exceptions]\r\nmice=MOUSE\r\n[1]\r\ns=\r\n");
  UseDictionary("ANIMALS\r\n\tMOUSE (1)\r\nMACHINES\r\n\tCAR_WASH (1)\r\n");
  EXPECT_EQ(Count({"Mice, cars wash boats"}), "ANIMALS 1 BOAT 1 MACHINES 1");
  EXPECT_EQ(Show(engine_.MatchedWords, 2), "MICE 0 CARS_WASH 0");
  engine_.Options.SubstitutionActive = false;
  engine_.Options.CaseSensitive = true;
  EXPECT_EQ(Count({"Boats boats BOATS"}), "boat 1 Boat 1 BOAT 1");
}

TEST_F(CountTest, OverlapsAreAskedFor) {
  UseDictionary("FINANCE\r\n\tBANK (1)\r\nRIVERS\r\n\tBANK (3)\r\n\tBOAT (1)\r\n");
  UseExclusion("FINANCE\r\n");
  OverlapQuestion asked;
  OverlapAnswer answer = OverlapAnswer::Ignore;
  engine_.OnOverlaps = [&](const OverlapQuestion& question) {
    asked = question;
    return answer;
  };
  engine_.Options.ExclusionActive = false;
  EXPECT_EQ(Count({"bank"}), "FINANCE 1");
  EXPECT_EQ(asked.Text, "1 overlap(s) in dictionary.\r\rDo you want to enable overlaps?");
  EXPECT_EQ(asked.Lines, std::vector<std::string>{"BANK -> FINANCE  RIVERS"});
  EXPECT_FALSE(engine_.StopPressed);

  answer = OverlapAnswer::Abort;
  EXPECT_EQ(Count({"bank"}), "");
  EXPECT_TRUE(engine_.StopPressed);

  answer = OverlapAnswer::Yes;
  EXPECT_EQ(Count({"bank"}), "FINANCE 1 RIVERS 3");
  EXPECT_TRUE(engine_.Options.Overlap);
  UseDictionary("FINANCE\r\n\tMONEY\r\n\t\tBANK (1)\r\n\tWORK\r\n\t\tBANK (1)\r\nRIVERS\r\n\tBANK (3)\r\n");
  EXPECT_EQ(Count({"bank"}), "FINANCE 1 RIVERS 3") << "once for each category";
  // An excluded category takes none of the others with it.
  engine_.Options.ExclusionActive = true;
  EXPECT_EQ(Count({"bank"}), "RIVERS 3");
}

TEST_F(CountTest, OrdersTheWordList) {
  UseDictionary("WATER\r\n\tSEA (1)\r\nAIR\r\n\tWIND (1)\r\n");
  const std::vector<std::string> texts = {"sea wind wind zoo", "zoo sea", "sea bar"};
  const std::pair<WordOrder, const char*> orders[] = {
      {WordOrder::Word, "AIR 2 BAR 1 WATER 3 ZOO 2"},
      {WordOrder::Frequency, "WATER 3 AIR 2 ZOO 2 BAR 1"},
      {WordOrder::CaseOccurrence, "WATER 3 ZOO 2 AIR 2 BAR 1"},
      {WordOrder::DictionaryOrder, "WATER 3 AIR 2 BAR 1 ZOO 2"},
      {WordOrder::WordEnding, "ZOO 2 BAR 1 WATER 3 AIR 2"},
  };
  for (const auto& [order, words] : orders) {
    engine_.Options.SortWordList = order;
    EXPECT_EQ(Count(texts), words);
  }

  // A category that is too rare for the analyses keeps its place in the list.
  engine_.Options.SortWordList = WordOrder::DictionaryOrder;
  engine_.Options.ForceExclude = true;
  engine_.Options.MinStat2 = 3;
  EXPECT_EQ(Count(texts), "WATER 3 AIR 2 BAR 1 ZOO 2");

  // So do the keywords of the crosstab: the words stand behind the categories.
  engine_.Options.ForceExclude = false;
  engine_.Options.ForceInclude = true;
  engine_.Options.MinStat = 1;
  Count(texts);
  EXPECT_EQ(Show(engine_.IncludedList, 5), "AIR 1 BAR 2 WATER 0 ZOO 2");
}

TEST_F(CountTest, KeepsWhoSaidWhatInMemoryAndOnDisk) {
  UseDictionary("CITIES\r\n\tNEW_YORK (0.5)\r\n");
  engine_.Options.ForceInclude = true;
  const std::string long_word(400, 'x');
  MemoryCaseSource cases({"LIKES", "FEARS"}, {"CASENO", "WORDS"});
  cases.cases = {{{"New York. New York\r\nrain", "rain"}, {"1", "F"}, 1000000},
                 {{"", "..."}, {"2", "M"}, 7},
                 {{"", long_word}, {"1", "M"}, 12}};
  for (const bool on_disk : {false, true}) {
    engine_.Options.WorkOnDisk = on_disk;
    engine_.Options.OccIndicator = OccurrenceUnit::ByCase;
    ASSERT_TRUE(engine_.CountWords(cases, progress_));
    // A case without a keyword is still a case.
    EXPECT_EQ(Lines(),
              "!!!!!!\t1000000\t1\tF\t1=4\n"
              "CITIES\t1000000\t1\tF\t1\t1=1\n"
              "RAIN\t1000000\t1\tF\t1\t1=1\n"
              "RAIN\t1000000\t1\tF\t2\t1=1\n"
              "!!!!!!\t7\t2\tM\t1=0\n"
              "!!!!!!\t12\t1\tM\t1=1\n" +
                  std::string(400, 'X') + "\t12\t1\tM\t2\t1=1\n");

    engine_.Options.OccIndicator = OccurrenceUnit::SameSentence;
    ASSERT_TRUE(engine_.CountWords(cases, progress_));
    EXPECT_NE(Lines().find("CITIES\t1000000\t1\tF\t1\t1=0.5\nCITIES\t1000000\t1\tF\t1\t2=0.5\n"),
              std::string::npos);

    // By word the units are added up, one record for each text.
    const RecordStore& store = engine_.AllCaseLines;
    const auto cities = store.WordRecords(store.WordOf("CITIES")), rain = store.WordRecords(store.WordOf("RAIN"));
    ASSERT_EQ(cities.size(), 1u);
    EXPECT_EQ(store.Weight(cities[0]), 1);
    ASSERT_EQ(rain.size(), 2u);
    EXPECT_EQ(store.CaseOfText(rain[1].text), 0);
    EXPECT_EQ(store.TextVariableOfText(rain[1].text), 1);
    EXPECT_TRUE(store.WordRecords(store.WordOf("SNOW")).empty());
  }
}

TEST_F(CountTest, UnitsOfCoOccurrence) {
  const std::pair<OccurrenceUnit, const char*> units[] = {
      {OccurrenceUnit::ByCase, "1 1 1 1"},        {OccurrenceUnit::SameParagraph, "1 1 1 2"},
      {OccurrenceUnit::SameSentence, "1 2 2 2"},  {OccurrenceUnit::UserSection, "1 1 2 2"},
      {OccurrenceUnit::WindowOfWords, "1 2 3 4"},
  };
  for (const auto& [unit, expected] : units) {
    engine_.Options.OccIndicator = unit;
    Count({"A. B / C\r\nD"});
    std::string found;
    for (const auto& record : engine_.AllCaseLines.Records(0))
      found += (found.empty() ? "" : " ") + IntToStr(record.unit);
    EXPECT_EQ(found, expected);
  }
}

TEST_F(CountTest, WithoutRecordsTheCountsAreTheSame) {
  engine_.Options.CrossInfo = true;
  EXPECT_EQ(Count({"a b", "b"}), "A 1 B 2");
  EXPECT_EQ(engine_.AllCaseLines.CaseCount(), 0);
  EXPECT_EQ(engine_.CasesProcessed, 2);
}

TEST_F(CountTest, SamplesAndLeavesOutInvalidCases) {
  MemoryCaseSource cases({"TEXT"}, {"AGE"});
  for (int i = 0; i < 1000; ++i)
    cases.cases.push_back({{"word w" + std::string(i % 26, 'x')}, {i % 4 ? "1" : ""}, 0});
  ASSERT_TRUE(engine_.CountWords(cases, progress_));
  EXPECT_EQ(engine_.CasesProcessed, 750);

  for (auto& one : cases.cases) one.values[0] = "1";
  engine_.Options.SampleOnly = true;
  ASSERT_TRUE(engine_.CountWords(cases, progress_));
  EXPECT_NEAR(engine_.CasesProcessed, 1000 / 5.5, 60);
  // The keyword list finds the word in the cases that the count visited.
  engine_.Options.KWICWord = "WORD";
  std::vector<int> records;
  for (const KwicRow& row : engine_.BuildKwicList(cases, progress_)) records.push_back(row.RecordNumber);
  std::vector<int> counted;
  for (int c = 0; c < engine_.AllCaseLines.CaseCount(); ++c)
    counted.push_back(engine_.AllCaseLines.RecordNumber(c));
  EXPECT_EQ(records, counted);
}

TEST_F(CountTest, AnEmptyTableHasNoCase) {
  EXPECT_EQ(Count({}), "");
  EXPECT_EQ(engine_.CasesProcessed, 0);
}

TEST_F(CountTest, StopsWithWhatItHasAndRunsOnce) {
  struct Stopper : TProgress {
    void Pump() override {
      EXPECT_FALSE(engine->CountWords(*cases, inner));
      EXPECT_TRUE(engine->FindPhrases(*cases, inner).Phrases.empty());
      Stop();
    }
    Engine* engine;
    CaseSource* cases;
    TProgress inner;
  } stopper;
  MemoryCaseSource cases(std::vector<std::string>(300000, "one two three four five six seven eight nine ten"));
  stopper.engine = &engine_;
  stopper.cases = &cases;
  engine_.Options.MinStat = 10000;
  ASSERT_TRUE(engine_.CountWords(cases, stopper));
  EXPECT_TRUE(engine_.StopPressed);
  EXPECT_FALSE(engine_.Running());
  EXPECT_GT(engine_.CasesProcessed, 0);
  EXPECT_LT(engine_.CasesProcessed, 300000);
  EXPECT_EQ(engine_.IncludedList.GetCount(), 10);  // untrimmed
  EXPECT_EQ(engine_.AllCaseLines.CaseCount(), engine_.CasesProcessed);
}

TEST_F(CountTest, AWrongDictionaryIsReportedAndNothingStaysBusy) {
  UseDictionary("ANIMALS\r\n\tDOG (one)\r\n");
  MemoryCaseSource cases({"dog"});
  try {
    engine_.CountWords(cases, progress_);
    FAIL() << "no error";
  } catch (const EConvertError& error) {
    EXPECT_EQ(error.Message(),
              "Line 2 of the dictionary has no valid weight: \"DOG (one)\". Write the weight as a "
              "number after the word, for example \"HOUSE (1)\". If it is a category that has lost its last "
              "entry, delete it or rename it without the brackets.");
  }
  EXPECT_FALSE(engine_.Running());
  UseDictionary("ANIMALS\r\n\tDOG (1)\r\n");
  EXPECT_EQ(Count({"dog"}), "ANIMALS 1");
}

}  // namespace
}  // namespace quillbox
