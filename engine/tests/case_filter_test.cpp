#include "engine/case_filter.h"
#include "engine/kwic_order.h"

#include "engine/table_case_source.h"
#include "engine/tests/fixture.h"
#include "tableaccess/table.h"

namespace quillbox {
namespace {

TEST(CaseFilter, TellsWhatItAsksFor) {
  CaseFilter filter;
  EXPECT_EQ(filter.Description(), "");
  EXPECT_EQ(filter.Condition(), "!DELETED()");
  filter.FilterActive = true;
  filter.FilterExpression = "AGE>30";
  filter.FilterCategory1 = "FOOD";
  EXPECT_EQ(filter.Description(), "FOOD");
  EXPECT_EQ(filter.Condition(), "(AGE>30) AND !DELETED()");
  filter.FilterCategory2 = "DRINK";
  filter.CodeBoolean = CaseFilter::And;
  filter.DoNotContains = true;
  EXPECT_EQ(filter.Description(), "NOT(FOOD AND DRINK)");
}

class TableFilterTest : public EngineTest {
 protected:
  TableFilterTest() {
    table_.SetDatabaseName(folder_);
    table_.SetTableName("STUDY.DBF");
    table_.SetTableType(ttAdsCDX);
    table_.SetExclusive(true);
    table_.CreateTable(JoinPath(folder_, "STUDY.DBF"), ttAdsCDX, false, 64, "ANSWER,M,10,0;AGE,N,4,0;");
    table_.Open();
    Add("Bread and wine", 40);
    Add("Only water", 35);
    Add("Hot dogs", 20);
    Add("Food", 50);
    Add("Nothing", 60);
    Add("Hot soup, wine, bread", 0);
    UseDictionary("FOOD\r\n\tBREAD (1)\r\n\tHOT_DOG* (1)\r\nDRINK\r\n\tWINE (1)\r\n\tWATER (1)\r\n\tHOT (1)\r\n");
  }
  void Add(const std::string& answer, int age) {
    table_.Append();
    table_.FieldByName("ANSWER").SetAsString(answer);
    if (age) table_.FieldByName("AGE").SetAsInteger(age);
    table_.Post();
  }
  std::string Records(TableCaseSource& cases) {
    std::string records;
    for (cases.First(); !cases.Eof(); cases.Next()) records += IntToStr(cases.RecordNumber());
    return records;
  }
  TAdsTable table_;
};

TEST_F(TableFilterTest, LeavesTheCasesThatSaySo) {
  struct Case {
    const char *first, *second;
    CaseFilter::Boolean joint;
    bool negate;
    const char* condition;
    const char* records;
  };
  // "Hot dogs" is food alone, as in the count, although HOT is a drink.
  const Case filters[] = {
      {"", "", CaseFilter::Or, false, "", "123456"},        {"", "", CaseFilter::Or, false, "AGE>30", "1245"},
      {"FOOD", "", CaseFilter::Or, false, "", "1346"},      {"FOOD", "DRINK", CaseFilter::Or, false, "", "12346"},
      {"FOOD", "DRINK", CaseFilter::And, false, "", "16"},  {"FOOD", "DRINK", CaseFilter::Not, false, "", "34"},
      {"FOOD", "DRINK", CaseFilter::And, true, "", "2345"}, {"FOOD", "", CaseFilter::Or, false, "AGE>30", "14"},
  };
  engine_.PrepareDictionaries();
  TableCaseSource cases(table_, {"ANSWER"}, {});
  for (const Case& c : filters) {
    CaseFilter filter{*c.condition != 0, c.condition, c.first, c.second, c.joint, c.negate};
    ASSERT_TRUE(engine_.BuildCaseFilterIndex(table_, JoinPath(folder_, "FILTER.CDX"), filter, cases, progress_));
    EXPECT_EQ(Records(cases), c.records) << filter.Description() << " " << c.condition;
    EXPECT_EQ(table_.GetIndexName(), *c.condition ? "STUDY" : "MAIN");
  }

  UseExclusion("bread\r\n");
  engine_.PrepareDictionaries();
  CaseFilter filter;
  filter.FilterCategory1 = "FOOD";
  ASSERT_TRUE(engine_.BuildCaseFilterIndex(table_, JoinPath(folder_, "FILTER.CDX"), filter, cases, progress_));
  EXPECT_EQ(Records(cases), "34");

  // A condition that cannot be understood leaves the order as it is.
  filter.FilterActive = true;
  filter.FilterExpression = "AGE>>";
  EXPECT_ANY_THROW(engine_.BuildCaseFilterIndex(table_, JoinPath(folder_, "FILTER.CDX"), filter, cases, progress_));
  EXPECT_EQ(Records(cases), "34");
  EXPECT_FALSE(engine_.Running());

  // So does a search that the user stops.
  filter = {};
  filter.FilterCategory1 = "DRINK";
  struct Stopping : TableCaseSource {
    using TableCaseSource::TableCaseSource;
    Passages Text(int) override {
      progress->Stop();
      return "wine";
    }
    TProgress* progress = nullptr;
  } stopping(table_, {"ANSWER"}, {});
  stopping.progress = &progress_;
  EXPECT_FALSE(engine_.BuildCaseFilterIndex(table_, JoinPath(folder_, "FILTER.CDX"), filter, stopping, progress_));
  EXPECT_EQ(Records(cases), "34");
}

TEST_F(TableFilterTest, CountsTheTable) {
  TableCaseSource cases(table_, {"ANSWER"}, {"AGE"});
  cases.OnIsMissing = [](const std::string& value, const std::string& variable) {
    return variable == "AGE" && value == "60";
  };
  Add("{\\rtf1 wi\\b ne}", 20);
  ASSERT_TRUE(engine_.CountWords(cases, progress_));
  EXPECT_EQ(Show(engine_.IncludedList), "DRINK 3 FOOD 3");  // without record 5 (missing) and 6 (no value)
  EXPECT_EQ(engine_.AllCaseLines.Value(0, 0), "40");
  EXPECT_EQ(engine_.AllCaseLines.RecordNumber(4), 7);

  engine_.Options.KWICWord = "DRINK";
  std::string rows;
  for (const KwicRow& row : engine_.BuildKwicList(cases, progress_))
    rows += IntToStr(row.RecordNumber) + ":" + row.Left + "|" + row.Keyword + "|" + row.Values[0] + " ";
  EXPECT_EQ(rows, "1:Bread and|wine|40 2:Only|water|35 7:|wine|20 ");
}

TEST_F(TableFilterTest, ValuesAreShownWithoutWhatIsLeftOut) {
  TableCaseSource cases(table_, {"ANSWER"}, {"ANSWER", "AGE"});
  cases.Segments = {CodesMode::WithoutCodes, {"A"}};
  Add(R"({\rtf1 wine {\*\bkmkstart A}from Ann{\*\bkmkend A} cold})", 20);
  table_.Last();
  const Passages text = cases.Text(0);
  EXPECT_EQ(cases.Value(0), "wine [...] cold");
  EXPECT_EQ(cases.Value(1), "20");
  EXPECT_EQ(text.text, "wine from Ann cold");
}

TEST_F(TableFilterTest, ASampleHoldsNoCaseWithoutAValue) {
  for (int i = 0; i < 300; ++i) Add("bread", i % 2);
  Add("bread", 0);
  TableCaseSource cases(table_, {"ANSWER"}, {"AGE"});
  engine_.Options.SampleOnly = true;
  engine_.Options.SkipSize = 2;
  ASSERT_TRUE(engine_.CountWords(cases, progress_));
  EXPECT_GT(engine_.CasesProcessed, 30);
  for (const std::string& age : engine_.AllCaseLines.DistinctValues(0)) EXPECT_NE(age, "");
}

TEST_F(TableFilterTest, DatesKeepTheirOrder) {
  table_.Close();
  table_.CreateTable(JoinPath(folder_, "STUDY.DBF"), ttAdsCDX, false, 64, "ANSWER,C,5,0;BORN,D,8,0;");
  table_.Open();
  const std::vector<double> days = {36901, 36525, 36540};  // 10 January 2001, 31 December 1999, 15 January 2000
  for (const double day : days) {
    table_.Append();
    table_.FieldByName("ANSWER").SetAsString("wine");
    table_.FieldByName("BORN").SetAsFloat(day);
    table_.Post();
  }
  TableCaseSource cases(table_, {"ANSWER"}, {"BORN"});
  ASSERT_TRUE(engine_.CountWords(cases, progress_));
  EXPECT_EQ(engine_.AllCaseLines.DistinctMoments(0), days);
  engine_.Options.KWICWord = "DRINK";
  std::vector<KwicRow> rows = engine_.BuildKwicList(cases, progress_);
  TProgress progress;
  SortKwicRows(rows, {KwicOrder::ValueAndKeyword, 0}, cases, WordRules(engine_.Options), progress);
  std::string records;
  for (const KwicRow& row : rows) records += IntToStr(row.RecordNumber);
  EXPECT_EQ(records, "231");
}

}  // namespace
}  // namespace quillbox
