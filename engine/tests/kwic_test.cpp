#include "engine/kwic.h"
#include "engine/kwic_order.h"

#include "engine/tests/fixture.h"
#include "engine/text_functions.h"

namespace quillbox {
namespace {

class KwicTest : public EngineTest {
 protected:
  KwicTest() { engine_.Options.MinStat = 1; }

  // "left|keyword|right" for each occurrence.
  std::vector<std::string> Rows(const std::vector<std::string>& texts, const std::string& keyword,
                                KwicSource source = KwicSource::Included) {
    MemoryCaseSource cases(texts);
    cases.memo = memo_;
    engine_.Options.KWICWord = keyword;
    engine_.Options.KWICList = source;
    std::vector<std::string> rows;
    for (const KwicRow& row : engine_.BuildKwicList(cases, progress_)) {
      rows.push_back(row.Left + "|" + row.Keyword + "|" + row.Right);
      EXPECT_EQ(cases.cases[row.RecordNumber - 1].texts[0].substr(row.Position, 1), row.Keyword.substr(0, 1));
    }
    return rows;
  }
  bool memo_ = true;
};

using Rows_ = std::vector<std::string>;

TEST_F(KwicTest, FindsTheKeywordOfARowInTheEditedText) {
  struct Case {
    const char *keyword, *then, *now;
    std::vector<int> places;  // of each row, or -1
  };
  const Case cases[] = {
      {"bees", "our bees hum", "More bees: our bees hum", {15}},
      {"bees", "our bees hum", "our owls hum", {-1}},
      {"bees", "bees and bees", "big bees and bees", {4, 13}},
      {"bus stop", "the bus,stop", "the bus,stop", {4}},
      {"bus stop", "the bus, stop", "the bus, stop", {4}},
      {"bus stop", "the bus, stop", "by the bus, stop", {-1}},
  };
  engine_.Options.KWICList = KwicSource::UserDefined;
  for (const Case& c : cases) {
    MemoryCaseSource source({c.then});
    engine_.Options.KWICWord = c.keyword;
    std::vector<int> places;
    for (const KwicRow& row : engine_.BuildKwicList(source, progress_))
      places.push_back(PositionIn(c.now, row).value_or(-1));
    EXPECT_EQ(places, c.places) << c.now;
  }
}

TEST_F(KwicTest, CutsContexts) {
  const std::string text = "First one. J. Smith saw /a big\r\nred car, blue/ etc. and more. Then\r\nnothing";
  struct Case {
    ContextDelimiter delimiter;
    int words;
    bool within_sentence, marks, memo;
    const char* row;
  };
  using enum ContextDelimiter;
  const Case cases[] = {
      {None, 5, false, false, true, "First one. J. Smith saw /a big red|car|, blue/ etc. and more. Then nothing"},
      {None, 5, false, true, true,
       "First one. J. Smith saw /a big \xB6 red|car|, blue/ etc. and more. Then \xB6 nothing"},
      {Paragraph, 5, false, true, true, "red|car|, blue/ etc. and more. Then"},
      {Paragraph, 5, false, false, false,
       "First one. J. Smith saw /a big red|car|, blue/ etc. and more. Then nothing"},
      {Sentences, 5, false, false, true, "J. Smith saw /a big red|car|, blue/ etc. and more."},
      {UserDefined, 5, false, false, true, "a big red|car|, blue"},
      {WindowOfWords, 2, false, false, true, "big red|car|, blue/ etc."},
      {WindowOfWords, 3, false, false, true, "/a big red|car|, blue/ etc. and"},
      {WindowOfWords, 7, true, false, true, "J. Smith saw /a big red|car|, blue/ etc. and more."},
      {WindowOfWords, 50, false, false, true,
       "First one. J. Smith saw /a big red|car|, blue/ etc. and more. Then nothing"},
  };
  Count({text});
  for (const Case& c : cases) {
    engine_.Options.ContextDelimitor = c.delimiter;
    engine_.Options.NbWords = c.words;
    engine_.Options.WithinSentence = c.within_sentence;
    engine_.Options.ParagraphMarks = c.marks;
    memo_ = c.memo;
    EXPECT_EQ(Rows({text}, "CAR"), Rows_{c.row}) << static_cast<int>(c.delimiter) << " " << c.words;
  }

  engine_.Options.ContextDelimitor = None;
  const std::string left = "x" + std::string(3000, '-'), right = std::string(3000, '.') + "y";
  EXPECT_EQ(Rows({left + " car " + right}, "CAR"),
            Rows_{std::string(1000, '-') + "|car|" + std::string(1000, '.')});
}

TEST_F(KwicTest, KnowsTheLineBreaksOfOtherPrograms) {
  engine_.Options.ParagraphMarks = true;
  for (const std::string line_break : {"\r\n", "\n", "\r"}) {
    const std::string text = ReplaceText("one#a car here#two", "#", line_break);
    engine_.Options.ContextDelimitor = ContextDelimiter::Paragraph;
    EXPECT_EQ(Rows({text}, "car", KwicSource::UserDefined), Rows_{"a|car|here"});
    engine_.Options.ContextDelimitor = ContextDelimiter::None;
    EXPECT_EQ(Rows({text}, "car", KwicSource::UserDefined), Rows_{"one \xB6 a|car|here \xB6 two"});
    engine_.Options.ContextDelimitor = ContextDelimiter::Sentences;
    EXPECT_EQ(Rows({ReplaceText("One.#A car#here.#Two.", "#", line_break)}, "car", KwicSource::UserDefined),
              Rows_{"\xB6 A|car|\xB6 here."});
  }
}

TEST_F(KwicTest, FindsPlacesBehindSoftHyphens) {
  engine_.Options.ContextDelimitor = ContextDelimiter::WindowOfWords;
  engine_.Options.NbWords = 1;
  EXPECT_EQ(Rows({"My neigh\xAD"
                  "bour's\xAD dog--won\x92t bark\xAD"
                  "ing"},
                 "won't", KwicSource::UserDefined),
            Rows_{"dog--|won\x92t|barking"});
}

TEST_F(KwicTest, APhraseMayBeTypedWithBlanks) {
  for (const char* typed : {"bus_stop", "bus stop", " bus  st* ", "(bus, stop)."})
    EXPECT_EQ(Rows({"a bus, the Bus stop"}, typed, KwicSource::UserDefined), Rows_{"a bus, the|Bus stop|"})
        << typed;
  EXPECT_EQ(Rows({"a bus"}, " ", KwicSource::UserDefined), Rows_{});
}

TEST_F(KwicTest, ListsWhatTheCountAddedToAKeyword) {
  UseDictionary("FOOD\r\n\tHOT_DOG (1)\r\n\tPIZZA* (1)\r\nPETS\r\n\tDOG* (1)\r\n\tPIZZAS (1)\r\n");
  UseExclusion("GUARD_*\r\n");
  UseStemming("[1]\r\n[2]\r\nies=y\r\n");
  const std::vector<std::string> texts = {"Hot   dog, doggies and PETS. pizzas", "guard dog; hot\r\ndog pizza"};
  EXPECT_EQ(Count(texts), "AND 1 FOOD 3 PETS 3");

  engine_.Options.ContextDelimitor = ContextDelimiter::WindowOfWords;
  engine_.Options.NbWords = 1;
  EXPECT_EQ(Rows(texts, "FOOD"), (Rows_{"|Hot dog|, doggies", "dog;|hot dog|pizza", "dog|pizza|"}));
  EXPECT_EQ(Rows(texts, "PETS"), (Rows_{"dog,|doggies|and", "and|PETS|. pizzas", "PETS.|pizzas|"}));
  EXPECT_EQ(Rows(texts, "AND", KwicSource::Leftover), Rows_{"doggies|and|PETS."});

  // The user's own word is searched in the text as it stands.
  EXPECT_EQ(Rows(texts, "dog", KwicSource::UserDefined),
            (Rows_{"Hot|dog|, doggies", "guard|dog|; hot", "hot|dog|pizza"}));
  EXPECT_EQ(Rows(texts, "HOT_DOG", KwicSource::UserDefined), (Rows_{"|Hot dog|, doggies", "dog;|hot dog|pizza"}));
  EXPECT_EQ(Rows(texts, "dogg*", KwicSource::UserDefined), Rows_{"dog,|doggies|and"});
  EXPECT_TRUE(Rows(texts, "", KwicSource::UserDefined).empty());

  engine_.Options.ExcludeCName = true;
  Count(texts);
  EXPECT_EQ(Rows(texts, "PETS"), (Rows_{"dog,|doggies|and", "PETS.|pizzas|"}));
  EXPECT_EQ(Rows(texts, "_PETS", KwicSource::Leftover), Rows_{"and|PETS|. pizzas"});
}

TEST_F(KwicTest, OverlapsShowUnderEveryCategory) {
  UseDictionary("FINANCE\r\n\tBANK (1)\r\nRIVERS\r\n\tBANK (1)\r\n");
  for (const bool overlap : {false, true}) {
    engine_.Options.Overlap = overlap;
    Count({"bank"});
    EXPECT_EQ(Rows({"bank"}, "FINANCE").size(), 1u);
    EXPECT_EQ(Rows({"bank"}, "RIVERS").size(), overlap ? 1u : 0u);
  }
}

TEST_F(KwicTest, RowsCarryTheirCase) {
  struct Labelled : MemoryCaseSource {
    using MemoryCaseSource::MemoryCaseSource;
    std::string ValueLabel(int, const std::string& value) const override { return value == "1" ? "Male" : value; }
  } cases({"LIKES", "FEARS"}, {"SEX", "AGE"});
  cases.cases = {{{"x", "no cats"}, {"1", "30"}, 17}};
  engine_.CountWords(cases, progress_);
  engine_.Options.KWICWord = "CATS";
  const auto rows = engine_.BuildKwicList(cases, progress_);
  ASSERT_EQ(rows.size(), 1u);
  EXPECT_EQ(rows[0].RecordNumber, 17);
  EXPECT_EQ(rows[0].TextVariable, 1);
  EXPECT_EQ(rows[0].Position, 3);
  EXPECT_EQ(rows[0].Values, (std::vector<std::string>{"Male", "30"}));
}

TEST_F(KwicTest, SortsRows) {
  const WordRules rules(engine_.Options);
  EXPECT_EQ(ReverseContextKey("the big, RED", rules), " RED big the");
  EXPECT_EQ(ReverseContextKey("(x", rules), " x");
  EXPECT_EQ(ReverseContextKey("a b c d e f g h i j k l m n o p q r", rules), " r q p o n m l k j i h g f e d c");

  MemoryCaseSource cases({"LIKES", "FEARS"}, {"AGE"});
  const auto row = [](int record, int text, const char* left, const char* keyword, const char* right,
                      const char* age) { return KwicRow{record, text, 0, 0, left, keyword, right, {age}}; };
  const std::vector<KwicRow> rows = {
      row(1000, 1, "the big", "Dogs", "bark", "1234567890123450001"),
      row(9, 0, "a big,", "dog", "sleeps", "1234567890123450002"),
      row(9, 1, "his", "cat", "runs", ""),
      row(70, 0, "Small", "DOG", "barks", "old"),
      row(71, 1, "my small", "dog", "Ate", "9"),
  };
  struct Case {
    KwicOrder order;
    const char* records;
  };
  const Case orders[] = {
      {{KwicOrder::CaseNumber}, "9cat 9dog 70DOG 71dog 1000Dogs "},
      {{KwicOrder::KeywordAndBefore}, "9cat 9dog 70DOG 71dog 1000Dogs "},
      {{KwicOrder::KeywordAndAfter}, "9cat 71dog 70DOG 9dog 1000Dogs "},
      {{KwicOrder::KeywordAndValue, 0}, "9cat 71dog 9dog 70DOG 1000Dogs "},
      {{KwicOrder::KeywordAndValue, 1}, "9cat 71dog 70DOG 9dog 1000Dogs "},
      {{KwicOrder::ValueAndKeyword, 0}, "9cat 71dog 1000Dogs 9dog 70DOG "},
      {{KwicOrder::ValueAndKeyword, 1}, "9cat 71dog 1000Dogs 70DOG 9dog "},
  };
  for (const Case& c : orders) {
    std::vector<KwicRow> sorted = rows;
    TProgress progress;
    SortKwicRows(sorted, c.order, cases, rules, progress);
    std::string records;
    for (const KwicRow& r : sorted) records += IntToStr(r.RecordNumber) + r.Keyword + " ";
    EXPECT_EQ(records, c.records) << c.order.By << " " << c.order.Variable;
  }
}

TEST_F(KwicTest, RowsThatAreSortedAgainStandAsInTheText) {
  MemoryCaseSource cases({"LIKES", "FEARS"}, {});
  cases.cases = {{{"a cat, the cat, a cat", "no cat"}, {}, 1}, {{"the cat", "a cat"}, {}, 2}};
  engine_.CountWords(cases, progress_);
  engine_.Options.KWICWord = "CAT";
  const auto places = [](const std::vector<KwicRow>& rows) {
    std::string text;
    for (const KwicRow& row : rows)
      text += IntToStr(row.RecordNumber) + "/" + IntToStr(row.TextVariable) + "/" + IntToStr(row.Position) + " ";
    return text;
  };
  std::vector<KwicRow> rows = engine_.BuildKwicList(cases, progress_);
  const std::string as_in_the_text = places(rows);
  for (const auto order : {KwicOrder::KeywordAndBefore, KwicOrder::CaseNumber}) {
    TProgress progress;
    SortKwicRows(rows, {order}, cases, WordRules(engine_.Options), progress);
    EXPECT_EQ(places(rows) == as_in_the_text, order == KwicOrder::CaseNumber) << places(rows);
  }
}

}  // namespace
}  // namespace quillbox
