// Which cases pass a filter, and what becomes of it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <bitset>
#include <random>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "study/data/filter_condition.h"
#include "study/study.h"
#include "study/testing/study_folder.h"

using namespace quillbox;
using namespace quillbox::study;
using ::testing::AllOf;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

namespace {

CaseFilter Asking(const std::string& condition, const std::string& first = {}, const std::string& second = {}) {
  CaseFilter filter;
  filter.FilterActive = true;
  filter.FilterExpression = condition;
  filter.FilterCategory1 = first;
  filter.FilterCategory2 = second;
  return filter;
}

class FilterTest : public ::testing::Test {
 protected:
  FilterTest() {
    WriteDictionary("PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\nNOISE\r\n\tBARK (1)\r\n");
    folder.WriteOptions("Category List=Own.CAT\r\n");
    Open();
  }
  void WriteDictionary(const std::string& lines) { SaveFile(folder.InFolder("Own.CAT"), lines); }
  void Open() {
    study.reset();
    study = std::make_unique<Study>(folder.Line(),
                                    Questions{[this](const OverlapQuestion& question) {
                                                asked.push_back(question.Lines[0]);
                                                return answer;
                                              },
                                              {},
                                              [this](const std::string& text) { notices.push_back(text); }});
    study->RestoreFilter(progress);
  }
  void MakeHostIndex(const std::string& condition, const std::function<void(TAdsTable&)>& first = {}) const {
    TAdsTable table;
    table.SetDatabaseName(folder.folder);
    table.SetTableName("Study.DBF");
    table.SetTableType(ttAdsCDX);
    table.Open();
    if (first) first(table);
    table.CreateIndex(folder.InFolder("Study.IDX"), "HOST", "RECNO()", condition, "", 0);
  }
  std::vector<int> Counted() {
    study->Recount(progress);
    std::vector<int> records;
    for (int c = 0; c < study->LastCount()->Records().CaseCount(); ++c)
      records.push_back(study->LastCount()->Records().RecordNumber(c));
    return records;
  }

  const TableFolder folder{"AGE,N,3,0;TEXT,M,10,0;",
                           {{"30", "A dog"}, {"4", "An owl"}, {"9", "A cat, a bark"}, {"50", "Dogs"}}};
  TProgress progress;
  std::vector<std::string> notices, asked;
  OverlapAnswer answer = OverlapAnswer::Ignore;
  std::unique_ptr<Study> study;
};

std::vector<int> RecordsThatPass(TAdsTable& table, const std::string& term) {
  std::vector<int> records;
  for (table.First(); !table.Eof(); table.Next())
    if (table.EvalLogicalExpr(term)) records.push_back(table.GetRecordNum());
  return records;
}

}  // namespace

TEST(FilterCondition, FindsTheCasesThatItNames) {
  const TableFolder folder(
      "SEX,C,3,0;AGE,N,5,1;BORN,D,8,0;OWNER,L,1,0;TEXT,M,10,0;",
      {{"F", "30", "19991231", "T", "Busy \"Bees\""},
       {"M", "4", "20210102", "F", "Dogs"},
       {"", "", "", "", ""},
       {"9", "99", "", "", "{\\rtf1\\ansi{\\fonttbl{\\f0 Arial;}}\\f0 A caf\\'e9, mon\\b ey isn`t}"},
       {"F", "0", "20000101", "F", "an\xADts don\x92t"},
       {"8", "", "", "", ""},
       {"7\xB4z", "", "", "", ""},
       {"8", "", "", "", "Can\x92t say"}});
  SaveFile(folder.InFolder("Study.STR"),
           "[Quillbox variables 1]\r\nAGE\t99\t-3\t-1\t1\t\t\r\nSEX\t9\t7\t8\t1\t\t\r\nTEXT\tCan\x92t say\r\n");
  DataFile data(folder.Line());
  TAdsTable& table = data.Table1();
  struct Case {
    std::string variable, comparison, value;
    std::vector<int> records;
  };
  const Case cases[] = {
      {"AGE", ">=", "30", {1}},
      {"AGE", "<", "4.5", {2, 5}},
      {"AGE", "contains", "4", {2}},
      {"AGE", "=", "0", {5}},
      {"AGE", "<>", "4", {1, 5}},
      {"AGE", "=", "99", {4}},  // she asks for it
      {"AGE", ">", "0.00001", {1, 2}},
      {"SEX", "=", "M", {2}},
      {"SEX", "=", "", {3}},
      {"SEX", "<>", "M", {1, 5, 7}},
      {"SEX", "<>", "", {1, 2, 5, 7}},
      {"SEX", "<", "M", {1, 5, 7}},
      {"SEX", "contains", "7'Z", {7}},
      {"TEXT", "<>", "Dog", {1, 2, 4, 5}},
      {"TEXT", ">", "Dog", {2, 5}},
      {"TEXT", "<=", "Dog", {1, 4}},
      {"TEXT", "<=", "Dogs", {1, 2, 4}},
      {"TEXT", "<>", "Busy \"Bees\"", {2, 4, 5}},
      {"TEXT", "contains", "'s \"b", {}},
      {"TEXT", "contains", "busy \"b", {1}},
      {"TEXT", "contains", "CAF\xC9, money", {4}},
      {"TEXT", "contains", "arial", {}},
      {"TEXT", "contains", "ants don't", {5}},
      {"TEXT", "contains", "DON\x92T", {5}},
      {"TEXT", "contains", "don\xB4t", {5}},
      {"TEXT", "contains", "isn't", {4}},
      {"BORN", ">", "12/31/1999", {2, 5}},
      {"BORN", "=", "12/31/1999", {1}},
      {"BORN", "<=", "01/01/2000", {1, 5}},
      {"OWNER", "=", ".t.", {1}},
      {"OWNER", "=", "no", {2, 5}},
      {"OWNER", "<>", "True", {2, 5}},
  };
  for (const Case& c : cases) {
    const std::string term = ConditionTerm(c.variable, table.GetFieldType(c.variable), c.comparison, c.value,
                                           data.Variables().Find(c.variable));
    EXPECT_EQ(RecordsThatPass(table, term), c.records) << term;
  }

  // No other comparison lets a case pass that the count would leave out.
  for (const std::string variable : {"SEX", "AGE", "BORN", "OWNER", "TEXT"}) {
    const TField& field = table.FieldByName(variable);
    const auto value_in = [&](int record) {
      table.GotoRecord(record);
      return field.GetAsString();
    };
    for (int record = 1; record <= 8; ++record) {
      const std::string value = value_in(record);
      for (const char* comparison : {"<>", "<", ">", "<=", ">="}) {
        if (value.empty()) continue;
        const std::string term = ConditionTerm(variable, table.GetFieldType(variable), comparison, value,
                                               data.Variables().Find(variable));
        for (const int passed : RecordsThatPass(table, term))
          EXPECT_FALSE(data.Variables().IsMissing(value_in(passed), variable)) << term << " passes " << passed;
      }
    }
  }
  Formats().decimal_separator = ',';
  EXPECT_EQ(ConditionTerm("AGE", TAdsFieldKind::Numeric, ">", "4,5"), "AGE>4.5");
  Formats().decimal_separator = '.';
  EXPECT_THROW(ConditionTerm("AGE", TAdsFieldKind::Numeric, "<", "old"), Exception);
  EXPECT_THROW(ConditionTerm("BORN", TAdsFieldKind::Date, "<", "1999"), Exception);
  EXPECT_THROW(ConditionTerm("OWNER", TAdsFieldKind::Logical, "=", "oui"), Exception);
  EXPECT_THROW(ConditionTerm("OWNER", TAdsFieldKind::Logical, "=", ""), Exception);
  EXPECT_THROW(ConditionTerm("2019", TAdsFieldKind::Numeric, ">", "4"), Exception)
      << "it would compare two numbers";
}

TEST(FilterCondition, TellsLongNumbersApartByTheirLastDigits) {
  const std::string user = "123456789012345000";
  const TableFolder folder(
      "USER,C,20,0;TEXT,M,10,0;",
      {{user + "1", "A"}, {user + "2", "A"}, {user + "3", "A"}, {"9999999999999999", "A"}, {"5", "A"}});
  std::string table = ReadSmallFile(folder.InFolder("Study.DBF"));
  table[32 + 11] = 'N';  // other programs write such numbers, we don't
  SaveFile(folder.InFolder("Study.DBF"), table);
  SaveFile(folder.InFolder("Study.STR"), "[Quillbox variables 1]\r\nUSER\t9999999999999999\r\n");
  SaveFile(folder.InFolder("Study.VLB"), "[Quillbox labels 1]\r\n[USER]\r\n" + user + "1 'Ann'\r\n");
  DataFile data(folder.Line());
  const VariableDictionary& variables = data.Variables();
  const std::pair<const char*, std::vector<int>> cases[] = {{"=", {2}},        {"<>", {1, 3, 5}}, {"<", {1, 5}},
                                                            {"<=", {1, 2, 5}}, {">", {3}},        {">=", {2, 3}}};
  for (const auto& [comparison, records] : cases) {
    const std::string term =
        ConditionTerm("USER", TAdsFieldKind::Numeric, comparison, user + "2", variables.Find("USER"));
    EXPECT_THAT(term, HasSubstr(comparison + user + "2"));
    EXPECT_EQ(RecordsThatPass(data.Table1(), term), records) << term;
  }
  EXPECT_EQ(variables.GetValueLabel(user + "1", "USER"), "Ann");
  EXPECT_EQ(variables.GetValueLabel(user + "2", "USER"), user + "2");
}

TEST(FilterCondition, AsksForAllValuesOfALabel) {
  const TableFolder folder("PLACE,N,1,0;TEXT,M,10,0;", {{"1", "A"}, {"2", "A"}, {"3", "A"}, {"", "A"}});
  SaveFile(folder.InFolder("Study.VLB"),
           "[Quillbox labels 1]\r\n[PLACE]\r\n1 'Town'\r\n2 'Town'\r\n3 'Village'\r\n");
  DataFile data(folder.Line());
  const std::pair<const char*, std::vector<int>> cases[] = {
      {"=", {1, 2}}, {"<>", {3}}, {">", {3}}, {">=", {1, 2, 3}}};
  for (const auto& [comparison, records] : cases) {
    const std::string term =
        ConditionTerm("PLACE", TAdsFieldKind::Numeric, comparison, data.Variables().GetRawValues("Town", "PLACE"));
    EXPECT_EQ(RecordsThatPass(data.Table1(), JoinTerm(term, "AND", "TEXT=\"A\"")), records) << term;
  }
}

TEST(FilterCondition, FindsATurkishCapitalInSmallLetters) {
  SetProcessCodePage(CodePage::Windows1254);
  const TableFolder folder("TEXT,M,10,0;", {{"\xDDyi"}});
  {
    DataFile data(folder.Line());
    EXPECT_TRUE(data.Table1().EvalLogicalExpr(ConditionTerm("TEXT", TAdsFieldKind::Memo, "contains", "iyi")));
  }
  SetProcessCodePage(CodePage::Windows1252);
}

TEST(FilterCondition, LeavesOutTheMissingValuesThatTheCountLeavesOut) {
  const std::string sentence = "Has not been asked (short form)";
  const struct {
    std::string field, missing, other, code, comparison, value;
    TAdsFieldKind kind;
  } cases[] = {
      {"WHY,C,40,0;", sentence, "Walks", sentence, "<>", "Runs", TAdsFieldKind::String},
      {"WHY,D,8,0;", "19000101", "20200101", "01/01/1900", "<", "12/31/2020", TAdsFieldKind::Date},
  };
  for (const auto& c : cases) {
    const TableFolder folder(c.field + "TEXT,M,10,0;", {{c.missing, "A dog"}, {c.other, "A dog"}});
    SaveFile(folder.InFolder("Study.STR"), "[Quillbox variables 1]\r\nWHY\t" + c.code + "\r\n");
    Study study(folder.Line());
    TProgress progress;
    study.Recount(progress);
    EXPECT_EQ(study.LastCount()->Records().CaseCount(), 1);
    const TVariableInfo* info = study.Data().Variables().Find("WHY");
    study.SetFilter(Asking(ConditionTerm("WHY", c.kind, c.comparison, c.value, info)), progress);
    EXPECT_EQ(study.RecordCount(), 1);
    study.SetFilter(Asking(ConditionTerm("WHY", c.kind, "=", c.code, info)), progress);  // she asks for it
    EXPECT_EQ(study.RecordCount(), 1);
  }
}

TEST(FilterCondition, IsReadInTheOrderOfItsTerms) {
  std::string condition;
  const std::pair<const char*, const char*> steps[] = {
      {"AND", "A=1"}, {"OR", "A=2"}, {"AND", "B=\" OR \""}, {"AND", "C=3"}, {"OR", "D=4"}};
  for (const auto& [joint, term] : steps) condition = JoinTerm(condition, joint, term);
  EXPECT_EQ(condition, "(A=1 OR A=2) AND B=\" OR \" AND C=3 OR D=4");
  const struct {
    const char *before, *term, *after;
  } ors[] = {
      {"NOT EMPTY(N3) AND Q2=1", "Q2=2", "NOT EMPTY(N3) AND (Q2=1 OR Q2=2)"},
      {"NOT EMPTY(N3) AND (Q2=1 OR Q2=2)", "Q2=3", "NOT EMPTY(N3) AND (Q2=1 OR Q2=2 OR Q2=3)"},
      {"RECNO()<9 .and. .not. q2=1", "Q2=2", "RECNO()<9 .and. (.not. q2=1 OR Q2=2)"},
      {"SEX=1 AND AGE>=20 AND AGE<30", "AGE=9", "SEX=1 AND (AGE>=20 AND AGE<30 OR AGE=9)"},
      {"AGE>=20 AND AGE<30", "AGE=9", "AGE>=20 AND AGE<30 OR AGE=9"},
      {"N3=1 AND Q2=1 OR N3=2", "Q2=2", "N3=1 AND Q2=1 OR N3=2 OR Q2=2"},
      {"N3=1 AND Q2=\" AND Q3=\"", "Q3=2", "N3=1 AND Q2=\" AND Q3=\" OR Q3=2"},
  };
  for (const auto& [before, term, after] : ors) EXPECT_EQ(JoinTerm(before, "OR", term), after);
  EXPECT_EQ(AsOnePart("A=1 .or. FOR=2"), "(A=1 .or. FOR=2)");
  EXPECT_EQ(AsOnePart("FOR=2 AND (A=1 OR A=2)"), "FOR=2 AND (A=1 OR A=2)");
  for (const std::string heading : {"Age (years", "b) Bus", "Don't know", "Age [years"})
    EXPECT_EQ(JoinTerm(heading + "=1 OR " + heading + "=2", "AND", "C=3"),
              "(" + heading + "=1 OR " + heading + "=2) AND C=3");
  EXPECT_EQ(FilterText(Asking("A=1 OR A=2", "PETS", "NOISE")), "(A=1 OR A=2) AND (PETS OR NOISE)");
  EXPECT_EQ(FilterText(Asking("", "PETS", "NOISE")), "PETS OR NOISE");
}

// Each comparison narrows or widens what she has picked. One that widens another of the same variable leaves alone
// what was asked of the others before.
TEST(FilterCondition, PassesWhomShePicks) {
  const TableFolder folder("AGE,N,3,0;SEX,C,1,0;TEXT,M,10,0;", {{"30", "F", "A"},
                                                                {"4", "M", "B"},
                                                                {"99", "F", "A"},
                                                                {"", "", "B"},
                                                                {"30", "M", "A"},
                                                                {"4", "F", "B"},
                                                                {"50", "M", ""},
                                                                {"50", "F", "A"}});
  SaveFile(folder.InFolder("Study.STR"), "[Quillbox variables 1]\r\nAGE\t99\r\n");
  DataFile data(folder.Line());
  const auto passing = [&](const std::string& condition) {
    std::bitset<9> records;
    for (const int record : RecordsThatPass(data.Table1(), condition)) records.set(static_cast<size_t>(record));
    return records;
  };
  const std::pair<std::string, std::vector<std::string>> variables[] = {
      {"AGE", {"4", "30", "50"}}, {"SEX", {"F", "M"}}, {"TEXT", {"A", "B"}}};
  std::minstd_rand random;
  const auto any = [&](const auto& items) { return *(std::begin(items) + random() % std::size(items)); };
  for (int round = 0; round < 500 && !HasFailure(); ++round) {
    std::string condition, last;
    const std::bitset<9> all = passing("RECNO()>0");
    std::bitset<9> before = all, here = all;  // `here`: by the last comparisons, as far as they are of one variable
    for (int step = 0; step < 5; ++step) {
      const auto [variable, values] = any(variables);
      const std::string joint = any(std::vector{"AND", "OR"}), sign = any(std::vector{"=", "<>", ">", "<="});
      const std::string term = ConditionTerm(variable, data.Table1().GetFieldType(variable), sign, any(values),
                                             data.Variables().Find(variable));
      const bool first = condition.empty(), same = variable == last;
      condition = JoinTerm(condition, joint, term);
      if (first || (joint == "AND" && !same)) {
        before &= here;
        here = passing(term);
      } else if (same) {
        here = joint == "AND" ? here & passing(term) : here | passing(term);
      } else {
        here = (before & here) | passing(term);
        before = all;
      }
      last = joint == "AND" || first || same ? variable : "";
      EXPECT_EQ(passing(condition), before & here) << condition;
    }
  }
}

TEST_F(FilterTest, FollowsTheDictionaryAndTheTexts) {
  ASSERT_TRUE(study->SetFilter(Asking("AGE>5", "PETS"), progress));
  EXPECT_THAT(Counted(), ElementsAre(1, 3));

  WriteDictionary("PETS\r\n\tDOG* (1)\r\nNOISE\r\n\tBARK (1)\r\n");
  EXPECT_THAT(Counted(), ElementsAre(1, 4));
  study->SetCaseText(1, 0, "An ant");
  EXPECT_THAT(Counted(), ElementsAre(4));
  // Its category stays the one that was chosen.
  study->ChangeOptions([](Options& options) { options.SubstitutionActive = false; });
  EXPECT_THAT(Counted(), ElementsAre(4));

  EXPECT_THAT(notices, IsEmpty());
  WriteDictionary("ANIMALS\r\n\tDOG* (1)\r\n");
  EXPECT_THAT(Counted(), ElementsAre(1, 2, 3, 4));
  EXPECT_THAT(notices, ElementsAre(HasSubstr("no category PETS")));
  EXPECT_FALSE(study->Filter().FilterActive);
}

TEST(FilterSearch, IsRepeatedWhenTheDictionaryChangesMeanwhile) {
  const TableFolder folder("TEXT,M,10,0;", std::vector<std::vector<std::string>>(100, {"A cat"}));
  SaveFile(folder.InFolder("Own.CAT"), "PETS\r\n\tDOG (1)\r\n");
  folder.WriteOptions("Category List=Own.CAT\r\n");
  Study study(folder.Line());
  struct AddsAWord : TProgress {
    explicit AddsAWord(Study& study) : study(study) {}
    void Percent(double) override {
      if (std::exchange(done, true)) return;
      study.Words().Edit(study.Dictionary(), [this] {
        study.Dictionary().Tree().AddChild(*study.Dictionary().Tree().GetItem(1), "CAT (1)");
      });
    }
    Study& study;
    bool done = false;
  } progress(study);
  ASSERT_TRUE(study.SetFilter(Asking("", "PETS"), progress));
  ASSERT_TRUE(progress.done);
  study.Recount(progress);
  EXPECT_EQ(study.LastCount()->CasesProcessed(), 100);
}

TEST_F(FilterTest, StaysStoredWhenTheSearchForItsCasesIsGivenUpAtTheStart) {
  WriteDictionary("PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\nNOISE\r\n\tDOG (1)\r\n");
  ASSERT_TRUE(study->SetFilter(Asking("AGE>5", "PETS"), progress));
  study->SaveOptions();
  answer = OverlapAnswer::Abort;
  Open();
  EXPECT_THAT(notices, ElementsAre(HasSubstr("stopped")));
  EXPECT_FALSE(study->Filter().FilterActive);
  study->SaveOptions();
  answer = OverlapAnswer::Ignore;
  Open();
  EXPECT_THAT(Counted(), ElementsAre(1, 3));
}

TEST_F(FilterTest, StaysStoredWhileTheDictionaryThatItNeedsIsAway) {
  ASSERT_TRUE(study->SetFilter(Asking("AGE>5", "PETS"), progress));
  study->SaveOptions();
  const std::string words = ReadFile(folder.InFolder("Own.CAT"));
  DeleteFile(folder.InFolder("Own.CAT"));
  Open();
  EXPECT_THAT(notices, ElementsAre(AllOf(HasSubstr("cannot be used"), HasSubstr("next start"))));
  EXPECT_THAT(Counted(), ElementsAre(1, 2, 3, 4));
  study->SaveOptions();
  WriteDictionary(words);
  Open();
  EXPECT_THAT(Counted(), ElementsAre(1, 3));
}

TEST_F(FilterTest, AsksForNoTextThatItsConditionDoesNotRead) {
  study.reset();
  const std::string memos = folder.InFolder("Study.FPT"), whole = ReadFile(memos);
  SaveFile(memos, whole.substr(0, whole.size() - 70));  // cut off by a full disk
  Open();
  ASSERT_TRUE(study->SetFilter(Asking("AGE<>4 AND !ISBLANK(TEXT)"), progress));
  EXPECT_EQ(study->RecordCount(), 3);
  EXPECT_EQ(study->Filter().FilterExpression, "AGE<>4 AND !ISBLANK(TEXT)");
}

TEST_F(FilterTest, IsNamedBesideEveryResultOfIt) {
  ASSERT_TRUE(study->SetFilter(Asking("AGE>5"), progress));
  study->ChangeOptions([](Options& options) { options.Segments = {CodesMode::WithoutCodes, {"GOOD", "BAD"}}; });
  Counted();
  ASSERT_TRUE(study->SetFilter({}, progress));
  const Origin origin = study->LastCount()->GetOrigin();
  const std::string narrowing = "Filter: AGE>5\r\nWithout coded segments: GOOD, BAD";
  EXPECT_EQ(origin.For(Reader::Picture), narrowing);
  EXPECT_EQ(origin.For(Reader::Table, study->Revision()),
            "\r\nText variable: TEXT\r\nDictionary: Own.CAT\r\n" + narrowing +
                "\r\nNumber of cases: 3\r\nOut of date: the study has changed since");
  EXPECT_EQ(origin.For(Reader::Program), "");
}

TEST_F(FilterTest, OffersWhatItCanFind) {
  WriteDictionary("LIFE\r\n\tPETS\r\n\t\tDOG (1)\r\n\t\tCAT (1)\r\nNOISE\r\n\tBARK (1)\r\n");
  study->RefreshWordFiles();
  study->ChangeOptions([](Options& options) { options.IncludeLevel = 2; });
  EXPECT_THAT(study->FilterCategories(), ElementsAre("BARK", "PETS"));
  ASSERT_TRUE(study->SetFilter(Asking("", "PETS"), progress));
  study->ChangeOptions([](Options& options) { options.IncludeLevel = 1; });
  ASSERT_TRUE(study->SetFilter(Asking("AGE>5", "PETS"), progress));
  EXPECT_THAT(Counted(), ElementsAre(1, 3));
  EXPECT_THROW(study->SetFilter(Asking("AGE>5", "PETS", "NOISE"), progress), Exception) << "no level has both";

  // Without a dictionary, a word.
  study->ChangeOptions([](Options& options) {
    options.SubstitutionActive = false;
    options.UncodedInfo = true;
    options.MinStat = 1;
  });
  ASSERT_TRUE(study->SetFilter({}, progress));
  ASSERT_TRUE(study->SetFilter(Asking("", "OWL"), progress));
  EXPECT_THAT(Counted(), ElementsAre(2));

  // Beside a category, a word of other letter case.
  WriteDictionary("OWL\r\n\tcat (1)\r\n");
  study->RefreshWordFiles();
  study->ChangeOptions([](Options& options) {
    options.SubstitutionActive = options.CaseSensitive = options.ForceInclude = true;
    options.UncodedInfo = false;
  });
  ASSERT_TRUE(study->SetFilter({}, progress));
  ASSERT_TRUE(study->SetFilter(Asking("", "owl"), progress));
  EXPECT_THAT(Counted(), ElementsAre(2));
}

TEST_F(FilterTest, AsksOnceAboutWordsInSeveralCategories) {
  const auto edit = [&](int place, const std::string& word) {
    study->Words().Edit(study->Dictionary(), [&] {
      outline::TOutlineTree& tree = study->Dictionary().Tree();
      tree.AddChild(*tree.GetItem(place), word + " (1)");
    });
  };
  WriteDictionary("PETS\r\n\tDOG (1)\r\nNOISE\r\n\tDOG (1)\r\n\tBARK (1)\r\n");
  ASSERT_TRUE(study->SetFilter(Asking("", "PETS", "NOISE"), progress));
  Counted();
  EXPECT_THAT(asked, ElementsAre("DOG -> PETS  NOISE"));
  edit(1, "CAT");
  Counted();
  EXPECT_EQ(asked.size(), 1u);

  edit(1, "BARK");
  answer = OverlapAnswer::Abort;
  EXPECT_FALSE(study->SetFilter(Asking("", "NOISE"), progress));
  EXPECT_EQ(study->Filter().FilterCategory1, "PETS");
  answer = OverlapAnswer::Yes;
  ASSERT_TRUE(study->SetFilter(Asking("", "NOISE"), progress));
  EXPECT_THAT(Counted(), ElementsAre(1, 3));
  EXPECT_TRUE(study->GetOptions().Overlap);
  EXPECT_EQ(asked.size(), 3u);
}

TEST_F(FilterTest, TheHostsIsNotStoredAsTheUsers) {
  study.reset();
  MakeHostIndex("(AGE>9) AND !DELETED()");
  for (const bool applied : {false, true}) {  // as it is, from the dialog
    Open();
    if (applied) study->SetFilter(study->Filter(), progress);
    EXPECT_THAT(Counted(), ElementsAre(1, 4));
    study->SaveOptions();
  }
  DeleteFile(folder.InFolder("Study.IDX"));
  Open();
  EXPECT_THAT(Counted(), ElementsAre(1, 2, 3, 4));
}

TEST_F(FilterTest, ADeletedRecordInTheHostsIndexIsNoCase) {
  study.reset();
  MakeHostIndex("AGE<50", [](TAdsTable& table) { table.Delete(); });
  Open();
  EXPECT_THAT(Counted(), ElementsAre(2, 3));
  EXPECT_EQ(study->RecordCount(), 2);
  EXPECT_EQ(study->PositionOfCase(3), 2);
}

TEST_F(FilterTest, AHostsIndexThatIsMissingOrAnotherStudysIsTold) {
  study.reset();
  const TableFolder other("WAVE,N,3,0;TEXT,M,10,0;", {{"1", "A dog"}});  // its folders are the program's now
  {
    DataFile data(other.Line());
    data.Table1().CreateIndex(other.InFolder("Host.IDX"), "HOST", "WAVE", "WAVE>9", "", 0);
  }
  SaveFile(JoinPath(SettingsFolder(), "Corva32.ini"),
           "[Quillbox]\r\nIndexName=" + other.InFolder("Host.IDX") + "\r\n");
  for (const bool there : {true, false}) {
    if (!there) DeleteFile(other.InFolder("Host.IDX"));
    notices.clear();
    Open();
    EXPECT_THAT(Counted(), ElementsAre(1, 2, 3, 4));
    EXPECT_THAT(notices,
                ElementsAre(AllOf(HasSubstr("Host.IDX"), HasSubstr("IndexName"), HasSubstr("Corva32.ini"))));
  }
}

// Which records the host chose is in its index, also when it chose them by a function that is not known here.
TEST_F(FilterTest, AHostsIndexHoldsWhateverFunctionsItUses) {
  study.reset();
  const auto make = [&](const std::string& condition) {
    {
      DataFile data(folder.Line());
      data.Table1().CreateIndex(folder.InFolder("Host.IDX"), "HOST", "RECNO()", condition, "", 0);
    }
    std::string bytes = ReadSmallFile(folder.InFolder("Host.IDX"));
    const size_t known = bytes.find("ROUND(");
    ASSERT_NE(known, std::string::npos);
    SaveFile(folder.InFolder("Host.IDX"), bytes.replace(known, 5, "FLOOR"));
    SaveFile(JoinPath(SettingsFolder(), "Corva32.ini"), "[Quillbox]\r\nIndexName=Host.IDX\r\n");
  };
  make("ROUND(AGE,0)>9 AND !DELETED()");
  Open();
  EXPECT_THAT(notices, IsEmpty());
  EXPECT_THAT(Counted(), ElementsAre(1, 4));
  EXPECT_EQ(study->Filter().FilterExpression, "FLOOR(AGE,0)>9");
}

TEST_F(FilterTest, ADamagedIndexBesideTheDataIsNamedWithWhatToDo) {
  study.reset();
  SaveFile(folder.InFolder("Study.IDX"), std::string(3000, 'x'));
  try {
    Open();
    ADD_FAILURE() << "All cases would pass";
  } catch (const Exception& error) {
    EXPECT_THAT(error.Message(), AllOf(HasSubstr("Study.IDX"), HasSubstr("another folder")));
  }
}

TEST_F(FilterTest, WhenNoCasePassesTheCountSaysSo) {
  ASSERT_TRUE(study->SetFilter(Asking("AGE>99"), progress));
  EXPECT_THAT(Counted(), IsEmpty());
  EXPECT_EQ(study->LastCount()->NoKeywordText(), "No case passes the filter.");
}

TEST(EmptyTexts, AreCountedAlikeByAllWhoSayPercentOfCases) {
  const TableFolder folder("TEXT,M,10,0;", {{"busy bees"}, {""}, {"busy bees"}, {"-"}});
  Study study(folder.Line());
  TProgress progress;
  study.Recount(progress);
  for (const Origin& origin : {study.LastCount()->GetOrigin(), study.FindPhrases(progress).origin})
    EXPECT_EQ(origin.For(Reader::StatusLine),
              ".  4 cases, 2 without words in TEXT. Filter NOT EMPTY(...) leaves out the empty ones");
}

TEST(RandomSample, IsOneForAllResultsOfARevision) {
  TableFolder::Rows rows;
  for (int i = 0; i < 300; ++i) rows.push_back({"busy bees " + std::string(1 + i % 20, 'x')});
  const TableFolder folder("TEXT,M,10,0;", rows);
  folder.WriteOptions("Random sample=1\r\nSample size=3\r\n");
  Study study(folder.Line());
  TProgress progress;
  const Phrases phrases = study.FindPhrases(progress);
  const auto contexts = [&] { return study.FindContexts("BEES", KwicSource::UserDefined, progress).rows.size(); };
  EXPECT_EQ(phrases.list.Phrases.at(0).Text, "BUSY BEES");
  EXPECT_EQ(phrases.list.Phrases[0].Frequency, contexts());
  study.Recount(progress);
  EXPECT_EQ(study.LastCount()->CasesProcessed(), phrases.list.CasesRead);
  EXPECT_EQ(phrases.list.CasesRead, contexts());
  for (const Origin& origin : {study.LastCount()->GetOrigin(), phrases.origin})
    EXPECT_EQ(origin.For(Reader::Picture), "Random sample of the cases: 1 out of 3");
}
