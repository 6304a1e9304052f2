// None of these has an application object.
#include "study/study.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <random>

#include "platform/base/numbers.h"
#include "study/testing/study_folder.h"

using namespace quillbox;
using namespace quillbox::study;
using ::testing::AllOf;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::Not;

namespace {

CaseFilter Where(const std::string& condition, const std::string& category = {}) {
  CaseFilter filter;
  filter.FilterActive = true;
  filter.FilterExpression = condition;
  filter.FilterCategory1 = category;
  return filter;
}

struct Log : StudyListener {
  using StudyListener::StudyListener;
  void OptionsChanged() override { events.emplace_back("options"); }
  void CountBegins() override { events.emplace_back("begins"); }
  void CountEnded() override { events.emplace_back("ended"); }
  std::vector<std::string> events;
};

// Does something whenever a pass says what it is doing.
struct Meddler : TProgress {
  void Status(const std::string&) override { act(); }
  std::function<void()> act;
};

class StudyTest : public ::testing::Test {
 protected:
  StudyTest() {
    SaveFile(folder.InFolder("Pets.CAT"), "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\nBEES AND WASPS\r\n\tBEES (1)\r\n");
    folder.WriteOptions("Category List=Pets.CAT\r\n");
    Open();
  }
  void Open() {
    study.reset();
    study = std::make_unique<Study>(
        folder.Line(), Questions{{}, {}, [this](const std::string& text) { notices.push_back(text); }});
    study->RestoreFilter(progress);
  }
  int CasesCounted() {
    study->Recount(progress);
    return study->LastCount()->CasesProcessed();
  }

  const PeopleFolder folder{
      {{"F", 30, "19991231", "My dog chases bees"}, {"M", 4, "20210102", "A cat"}, {"F", 9, "20160102", "Bees"}}};
  TProgress progress;
  std::vector<std::string> notices;
  std::unique_ptr<Study> study;
};

}  // namespace

TEST(Study, CountsFiltersAndTabulatesTheSample) {
  const SampleFolder sample;
  Study study(sample.Line());
  TProgress progress;
  CrosstabChoices choices;
  choices.other_variables = study.Data().OtherVariables();
  choices.with = 2;  // PLACE
  choices.statistic = static_cast<int>(Statistic::ChiSquare);
  choices.sort = static_cast<int>(CrosstabOrder::Probability);

  ASSERT_TRUE(study.Recount(progress));
  const CountPtr all = study.LastCount();
  const auto by_place = study.Crosstab(*all, choices, progress);
  EXPECT_THAT(by_place->table.headings, ElementsAre("City centre", "Suburb", "Seaside town", "Village"));
  EXPECT_EQ(all->IncludedWords().Text(0), "ANIMALS");  // the table was sorted, not the count
  EXPECT_NE(by_place->keywords.Text(0), "ANIMALS");

  ASSERT_TRUE(study.SetFilter(Where("PLACE=4"), progress));
  ASSERT_TRUE(study.Recount(progress));
  const auto village = study.Crosstab(*study.LastCount(), choices, progress);
  EXPECT_EQ(village->table.case_count, 50);
  EXPECT_THAT(village->table.column_bases, ElementsAre(by_place->table.column_bases[3]));
}

TEST_F(StudyTest, TellsItsListenersAndKnowsWhatOutdatesACount) {
  Log log(*study);
  EXPECT_TRUE(study->Recount(progress));
  study->ChangeOptions([](Options&) {});
  study->ChangeOptions([](Options& options) { options.PctDecimals = 3; });
  EXPECT_FALSE(study->RecountNeeded());
  study->ChangeOptions([](Options& options) { options.OccIndicator = OccurrenceUnit::SameSentence; });
  EXPECT_TRUE(study->RecountNeeded());
  EXPECT_THAT(log.events, ElementsAre("begins", "ended", "options", "options"));
}

TEST_F(StudyTest, ACountStaysAsItIs) {
  study->Recount(progress);
  const CountPtr first = study->LastCount();
  study->ChangeOptions([](Options& options) { options.IncludeLevel = 2; });
  EXPECT_THAT(study->FilterCategories(), ElementsAre("BEES", "CAT", "DOG"));
  study->SetFilter(Where("AGE>5"), progress);
  study->FindPhrases(progress);
  EXPECT_EQ(study->LastCount(), first);
  EXPECT_EQ(CasesCounted(), 2);

  EXPECT_EQ(first->IncludedWords().GetTextStr(), "BEES AND WASPS\r\nPETS\r\n");
  EXPECT_EQ(first->Records().CaseCount(), 3);
  EXPECT_EQ(first->Options().IncludeLevel, 1);
  EXPECT_FALSE(first->GetOrigin().filter.FilterActive);
  EXPECT_EQ(study->LastCount()->GetOrigin().filter.FilterExpression, "AGE>5");
}

TEST_F(StudyTest, AFailedCountLeavesTheLastOne) {
  study->Recount(progress);
  const CountPtr first = study->LastCount();
  SaveFile(folder.InFolder("Pets.CAT"), "PETS\r\n\tDOG (many)\r\n");
  Log log(*study);
  EXPECT_THROW(study->Recount(progress), Exception);
  EXPECT_THAT(log.events, ElementsAre("options", "begins", "ended"));
  EXPECT_EQ(study->LastCount(), first);
  EXPECT_LT(first->Duration(), 0.01);
  EXPECT_TRUE(study->RecountNeeded());
}

TEST_F(StudyTest, WhatHappensDuringACountIsNotTakenForPartOfIt) {
  Meddler meddler;
  meddler.act = [&] {
    EXPECT_THROW(study->SetFilter(Where("AGE>5"), progress), Exception);
    EXPECT_EQ(study->CaseText(2, 0), "A cat");
    study->ChangeOptions([](Options& options) { options.CaseSensitive = true; });
  };
  study->Recount(meddler);
  EXPECT_FALSE(study->LastCount()->Options().CaseSensitive);
  EXPECT_TRUE(study->RecountNeeded());
}

TEST_F(StudyTest, ARefusedFilterLeavesTheOneInForce) {
  ASSERT_TRUE(study->SetFilter(Where("SEX=\"F\""), progress));
  std::string endless = "AGE>0";
  while (endless.size() < 536) endless += " AND AGE>0";
  for (const std::string& condition : {endless, std::string("HEIGHT>1")}) {
    EXPECT_THROW(study->SetFilter(Where(condition), progress), Exception);
    EXPECT_EQ(study->Filter().FilterExpression, "SEX=\"F\"");
    EXPECT_EQ(CasesCounted(), 2);
  }

  study.reset();
  folder.WriteOptions("Record filter=" + endless + "\r\n");
  Open();
  EXPECT_THAT(notices, ElementsAre(HasSubstr("cannot be used")));
  EXPECT_EQ(CasesCounted(), 3);
}

TEST_F(StudyTest, AFilterByContentComesBackWithItsCases) {
  study->SetFilter(Where("AGE>5", "PETS"), progress);
  study->ChangeOptions([](Options& options) { options.SubstitutionActive = false; });  // to see their own words
  study->SaveOptions();
  Open();
  EXPECT_EQ(FilterText(study->Filter()), "AGE>5 AND PETS");
  EXPECT_EQ(CasesCounted(), 1);
  EXPECT_FALSE(study->Words().TakesPart(study->Dictionary()));
}

TEST_F(StudyTest, ACategoryWithBlanksCanBeExcluded) {
  SaveFile(folder.InFolder("Own.EXC"), "");
  study->Words().Open(study->ExclusionList(), folder.InFolder("Own.EXC"));
  EXPECT_EQ(study->AddToExclusionList({"BEES AND WASPS"}), 1);
  study->Recount(progress);
  EXPECT_EQ(study->LastCount()->IncludedWords().GetTextStr(), "PETS\r\n");
}

TEST_F(StudyTest, AnEditedCaseIsCountedAnew) {
  study->Recount(progress);
  study->SetCaseText(3, 0, "Dog");
  EXPECT_TRUE(study->RecountNeeded());
  study->Recount(progress);
  EXPECT_EQ(study->FindContexts("PETS", KwicSource::Included, progress).rows.size(), 3u);
}

void ShiftTime(const std::string& file, std::chrono::seconds by) {
  const std::string name = NameToSystem(file);
  std::filesystem::last_write_time(name, std::filesystem::last_write_time(name) + by);
}

// Against a plain list of texts: filters that hide cases, also all of them and also the one that was
// just changed, must neither move a text to another record nor show it there.
TEST(Study, ACaseIsReadWrittenAndLeftByItsNumberWhateverTheFilter) {
  constexpr int kCases = 12;
  TableFolder::Rows rows;
  std::vector<std::string> texts(kCases + 1);  // by record number
  for (int record = 1; record <= kCases; ++record) {
    texts[record] = Format("Record %d %s", {record, record % 2 ? "dog" : "cat"});
    rows.push_back({IntToStr(record), texts[record], "Memo " + texts[record]});
  }
  TableFolder folder("N,N,3,0;SHORT,C,40,0;TEXT,M,10,0;", rows);
  auto study = std::make_unique<Study>(CommandLine{folder.DataFileName(), {"SHORT", "TEXT"}, {"N"}});
  const std::string memos = ChangeFileExt(folder.DataFileName(), ".FPT");
  TProgress progress;
  std::mt19937 random(7);
  const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };

  std::function<bool(int)> passes = [](int) { return true; };
  std::string trail;
  for (int round = 0; round < 200; ++round) {
    const int record = 1 + any(kCases), limit = any(kCases + 2);
    switch (any(6)) {
      case 0:
        trail = Format("N>%d", {limit});
        passes = [limit](int number) { return number > limit; };
        ASSERT_TRUE(study->SetFilter(Where(trail), progress));
        break;
      case 1:
        trail = "dogs only";
        passes = [&texts](int number) { return texts[number].ends_with("dog"); };
        ASSERT_TRUE(study->SetFilter(Where("'dog' $ SHORT"), progress));
        break;
      default:
        texts[record] = Format("Record %d, round %d %s", {record, round, any(2) ? "dog" : "cat"});
        study->SetCaseText(record, 0, texts[record]);
        study->SetCaseText(record, 1, "Memo " + texts[record]);
        ShiftTime(folder.DataFileName(), std::chrono::seconds(any(50)));
        ShiftTime(memos, std::chrono::seconds(any(50)));
    }
    SCOPED_TRACE(Format("round %d, %s, record %d", {round, trail, record}));
    std::vector<int> shown;
    for (int number = 1; number <= kCases; ++number) {
      if (passes(number)) shown.push_back(number);
      ASSERT_EQ(study->CaseText(number, 0), texts[number]);
      ASSERT_EQ(study->StoredCaseText(number, 1), "Memo " + texts[number]);
      ASSERT_EQ(study->FieldText(number, "N", {}), IntToStr(number));
    }
    const auto from = std::ranges::lower_bound(shown, record), behind = std::ranges::upper_bound(shown, record);
    const auto at = [&](auto place) { return place == shown.end() ? std::nullopt : std::optional<int>(*place); };
    ASSERT_EQ(study->RecordCount(), std::ssize(shown));
    ASSERT_EQ(study->PositionOfCase(record), from == behind ? 0 : behind - shown.begin());
    ASSERT_EQ(study->CaseFrom(record, Study::Step::First), at(shown.begin()));
    ASSERT_EQ(study->CaseFrom(record, Study::Step::Next), at(behind));
    ASSERT_EQ(study->CaseFrom(record, Study::Step::Previous), at(from == shown.begin() ? shown.end() : from - 1));
    ASSERT_EQ(study->CaseFrom(record, Study::Step::Last), at(shown.empty() ? shown.end() : shown.end() - 1));
  }
  for (const int nobody : {0, kCases + 1}) {
    EXPECT_THROW(study->CaseText(nobody, 0), Exception);
    EXPECT_THROW(study->SetCaseText(nobody, 0, "Nobody's"), Exception);
  }
  study.reset();
  const std::string in_file = ReadFile(memos);
  for (size_t at = in_file.find("Record"); at != in_file.npos; at = in_file.find("Record", at + 1))
    EXPECT_TRUE(std::ranges::any_of(
        texts,
        [&](const std::string& text) { return !text.empty() && in_file.compare(at, text.size(), text) == 0; }))
        << "a text that was replaced is still there: " << in_file.substr(at, 30);
  study = std::make_unique<Study>(CommandLine{folder.DataFileName(), {"SHORT"}, {}});
  EXPECT_EQ(study->RecordCount(), kCases) << "no record was added";
  for (int record = 1; record <= kCases; ++record) EXPECT_EQ(study->CaseText(record, 0), texts[record]);
}

TEST_F(StudyTest, NothingIsWrittenOverTheWorkOfAnotherProgram) {
  const std::string table = folder.DataFileName(), memos = ChangeFileExt(table, ".FPT");
  study->SetCaseText(3, 0, "Dog");
  study->SetCaseText(3, 0, "Cat");
  std::ofstream(NameToSystem(memos), std::ios::app) << "a memo of theirs";
  const std::string theirs = ReadFile(memos);
  EXPECT_THROW(study->SetCaseText(3, 0, "Owl"), Exception);
  EXPECT_EQ(ReadFile(memos), theirs);

  study.reset();
  Open();
  const std::string copy = ReadFile(table);
  DeleteFile(table);
  SaveFile(table, copy);
  EXPECT_THROW(study->SetCaseText(3, 0, "Owl"), Exception) << "it would go to a file without a name";
}

TEST_F(StudyTest, ALateTimeOfItsOwnWritingIsNoObstacle) {
  const std::string table = folder.DataFileName();
  study->SetCaseText(3, 0, "Dog");
  ShiftTime(table, std::chrono::seconds(3));
  EXPECT_TRUE(study->Recount(progress));
  study->SetCaseText(3, 0, "Cat");
  EXPECT_EQ(study->CaseText(3, 0), "Cat");
  ShiftTime(table, std::chrono::minutes(10));
  EXPECT_THROW(study->SetCaseText(3, 0, "Owl"), Exception)
      << "another program may have put the cases in another order";
  EXPECT_THROW(study->Recount(progress), Exception);
}

TEST_F(StudyTest, ATableThatIsWrittenBackAtOnceIsAnothers) {
  const std::string table = folder.DataFileName();
  for (const bool header : {true, false}) {
    study.reset();
    Open();
    study->SetCaseText(3, 0, "Dog");
    std::string recoded = ReadFile(table);
    const size_t place = header ? 1 : recoded.size() - 3;  // the date, as R writes it; the last value
    recoded[place] = static_cast<char>(recoded[place] ^ 1);
    std::ofstream(NameToSystem(table), std::ios::binary) << recoded;
    EXPECT_THROW(study->SetCaseText(1, 0, "Owl"), Exception);
    EXPECT_THROW(study->SetCaseText(3, 0, "Owl"), Exception);
    EXPECT_THROW(study->Recount(progress), Exception);
    EXPECT_EQ(ReadFile(table), recoded);
  }
}

// R reads the place of a long text as a text, and writes it back as one.
TEST_F(StudyTest, ATableThatWasSavedWithoutItsLongTextsIsNoticed) {
  EXPECT_THAT(notices, ElementsAre());
  study.reset();
  std::string table = ReadFile(folder.DataFileName());
  const size_t type = table.find("TEXT") + 11;
  ASSERT_EQ(table[type], 'M');
  table[type] = 'C';
  table[0] = 3;
  SaveFile(folder.DataFileName(), table);
  Open();
  EXPECT_THAT(notices, ElementsAre(HasSubstr("Numbers stand in place of the texts of TEXT")));
  notices.clear();
  study->SetCaseText(1, 0, "Owl");
  Open();
  EXPECT_THAT(notices, ElementsAre()) << "a table with texts, beside an old memo file";
}

// On Linux it looks for a memo file in small letters.
TEST_F(StudyTest, ATableThatWasSavedWithAllLongTextsEmptyIsNoticed) {
  study.reset();
  std::string table = ReadFile(folder.DataFileName());
  const std::size_t records = static_cast<unsigned char>(table[8]) + 256u * static_cast<unsigned char>(table[9]);
  const std::size_t length = static_cast<unsigned char>(table[10]), count = 3;
  for (std::size_t end = records + length; end <= records + count * length; end += length)
    table.replace(end - 10, 10, 10, ' ');
  SaveFile(folder.DataFileName(), table);
  Open();
  EXPECT_THAT(notices, ElementsAre(AllOf(HasSubstr("are empty"), HasSubstr("Study.FPT"))));
  notices.clear();
  study->SetCaseText(1, 0, "Owl");
  Open();
  EXPECT_THAT(notices, ElementsAre());
}

// A host may name whatever is selected there.
TEST_F(StudyTest, TextsThatAnotherProgramHasCutAreNoticedOnce) {
  const auto notices_on = [](int width) {
    TableFolder::Rows rows = {{"short"}, {""}};
    for (int length = 100; length <= 130; length += 3)
      rows.push_back({(IntToStr(length) + std::string(length, '\xE9')).substr(0, std::min(length, width))});
    const TableFolder table("TEXT,C," + IntToStr(width) + ",0;", rows);
    CommandLine line = table.Line();
    line.text_variables = {"TEXT"};
    std::vector<std::string> notices;
    const Questions questions{{}, {}, [&](const std::string& text) { notices.push_back(text); }};
    for (int start = 0; start < 2; ++start) Study(line, questions).SaveOptions();
    return notices;
  };
  EXPECT_THAT(notices_on(117), ElementsAre(HasSubstr("answers in TEXT are just as long")));
  EXPECT_THAT(notices_on(125), IsEmpty());  // as wide as the longest
}

TEST_F(StudyTest, VariablesThatAreNoFurtherTextsAreLeftOut) {
  CommandLine line = folder.Line();
  line.text_variables.insert(line.text_variables.end(), {"AGE", "TEXT"});
  study.reset();
  study =
      std::make_unique<Study>(line, Questions{{}, {}, [&](const std::string& text) { notices.push_back(text); }});
  EXPECT_EQ(study->Data().TextVariables(), std::vector<std::string>{"TEXT"});
  EXPECT_THAT(notices, ElementsAre(HasSubstr("no text is in there: AGE"), HasSubstr("counted once: TEXT")));
}

// A table that another program writes anew keeps its file: values read before would meet the texts of other cases.
TEST_F(StudyTest, NothingIsCountedInWhatAnotherProgramHasChanged) {
  ASSERT_TRUE(study->Recount(progress));
  const CountPtr before = study->LastCount();
  study->RefreshWordFiles();
  EXPECT_FALSE(study->CountIsOutdated());
  std::ofstream(NameToSystem(ChangeFileExt(folder.DataFileName(), ".FPT")), std::ios::app) << "a memo of theirs";
  study->RefreshWordFiles();
  EXPECT_TRUE(study->CountIsOutdated()) << "nobody may take it for one of the new data";
  const int revision = study->Revision();
  study->RefreshWordFiles();
  EXPECT_EQ(study->Revision(), revision);
  EXPECT_THROW(study->Recount(progress), Exception);
  EXPECT_THROW(study->FindPhrases(progress), Exception);
  EXPECT_THROW(study->CaseText(1, 0), Exception) << "a window may show it beside a value of before";
  EXPECT_THROW(study->FieldText(1, "SEX", {}), Exception);
  EXPECT_EQ(study->LastCount(), before);

  study.reset();
  Open();
  EXPECT_TRUE(study->Recount(progress));
  study->SetCaseText(3, 0, "Dog");
  EXPECT_TRUE(study->Recount(progress)) << "what the program has written itself is no obstacle";
}

TEST_F(StudyTest, TextsKeptAtALogoutAreNamedUntilTheyAreGone) {
  const std::string text = folder.InFolder("Study case 3 TEXT kept.txt"), report = "Study report kept 2.rtf";
  SaveFile(text, "bees and wasps");
  ForceDirectories(ProgramFolder());  // for a data folder that cannot be written
  SaveFile(JoinPath(ProgramFolder(), report), "notes");
  SaveFile(folder.InFolder("Others report kept.rtf"), "of another study");
  Open();
  EXPECT_THAT(notices, ElementsAre(AllOf(HasSubstr(text), HasSubstr(report), Not(HasSubstr("Others")))));
  study->SaveOptions();
  DeleteFile(JoinPath(ProgramFolder(), report));
  for (const bool there : {true, false}) {
    notices.clear();
    if (!there) DeleteFile(text);
    Open();
    EXPECT_EQ(notices.size(), there);
  }
}

TEST_F(StudyTest, StoredNumbersAreBroughtIntoTheirRange) {
  study.reset();
  folder.WriteOptions("Category List=Pets.CAT\r\nCategory level=9\r\nSample size=0\r\nOccurrence=77\r\n");
  Open();
  EXPECT_EQ(study->GetOptions().IncludeLevel, 2);
  EXPECT_EQ(study->GetOptions().SkipSize, 1);
  EXPECT_EQ(study->GetOptions().OccIndicator, OccurrenceUnit::ByCase);
}
