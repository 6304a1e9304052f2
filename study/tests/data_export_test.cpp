#include "study/export/data_export.h"

#include <gtest/gtest.h>

#include <set>

#include "platform/base/files.h"
#include "study/study.h"
#include "study/testing/study_folder.h"
#include "tableaccess/table.h"

using namespace quillbox;
using namespace quillbox::study;

namespace {

class Rows : public ExportRows {
 public:
  explicit Rows(std::vector<ExportColumn> columns, int count = 2) : count_(count) { columns_ = std::move(columns); }
  int Count() const override { return count_; }
  std::string Cell(int row, int) const override { return std::to_string(row + 1); }

 private:
  int count_;
};

}  // namespace

TEST(DataExport, FieldNamesAreShortAndDiffer) {
  std::vector<ExportColumn> columns = {
      {"CARS AND ROADS"}, {"CARS AND ROOFS"}, {"2ND"}, {""}, {"sex"}, {"V"}, {"A-B"}, {"A/B"}, {"A B"}};
  EXPECT_EQ(FieldNames(columns), (std::vector<std::string>{"CARS_AND_R", "CARS_AND_2", "V2ND", "V", "SEX", "V_2",
                                                           "A_B", "A_B_2", "A_B_3"}));
  columns.assign(200, {"CARS AND ROADS"});
  const std::vector<std::string> names = FieldNames(columns);
  EXPECT_EQ(std::set<std::string>(names.begin(), names.end()).size(), 200u);
  for (const std::string& name : names) EXPECT_LE(name.size(), 10u);
}

TEST(DataExport, WritesAWholeFileOrNone) {
  const std::string name = JoinPath(TempFolder(), "export_test.dbf");
  TProgress progress;
  WriteDataFile(name, Rows({{"RECNO", 'N', 9, 0}, {"CARS AND ROADS", 'N', 12, 2}, {"BEFORE", 'M', 10, 0}}), "",
                progress);
  EXPECT_EQ(ReadFile(ChangeFileExt(name, ".txt")), "Variable\tContent\r\nCARS_AND_R\tCARS AND ROADS\r\n");
  TAdsTable table;
  table.SetDatabaseName(TempFolder());
  table.SetTableName("export_test.dbf");
  table.SetTableType(ttAdsCDX);
  table.Open();
  table.Last();
  EXPECT_EQ(table.FieldByName("CARS_AND_R").GetAsInteger(), 2);
  EXPECT_EQ(table.FieldByName("BEFORE").GetAsString(), "2");
  table.Close();

  // What cannot be written, or is stopped, leaves the file as it was.
  const std::string before = ReadFile(name);
  EXPECT_THROW(WriteDataFile(name, Rows(std::vector<ExportColumn>(256, {"A", 'N', 5, 0})), "", progress),
               Exception);
  progress.Stop();
  EXPECT_FALSE(WriteDataFile(name, Rows({{"OTHER", 'N', 9, 0}}), "", progress));
  EXPECT_EQ(ReadFile(name), before);
}

TEST(DataExport, AStopAtAnyStepLeavesTheOldTableAndNothingElse) {
  struct StopAtStep : TProgress {
    void Percent(double) override {
      if (--steps == 0) Stop();
    }
    int steps = 0;
  };
  const PeopleFolder folder({{"F", 30, "19991231", "Busy bees"}});
  const std::string name = folder.InFolder("out.dbf"), memos = folder.InFolder("out.fpt");
  const std::vector<ExportColumn> columns = {{"BEFORE", 'M', 10, 0}};
  TProgress never;
  WriteDataFile(name, Rows(columns, 1), "", never);
  const std::string before = ReadFile(name) + ReadFile(memos);
  const std::vector<std::string> files = FindFiles(folder.folder, "*");

  for (const int step : {1, 2, 3}) {  // the rows, the copy of the memos, that of the table
    StopAtStep progress;
    progress.steps = step;
    EXPECT_FALSE(WriteDataFile(name, Rows(columns, 5), "", progress)) << step;
    EXPECT_TRUE(ReadFile(name) + ReadFile(memos) == before) << step;
    EXPECT_EQ(FindFiles(folder.folder, "*"), files) << step;
  }
}

TEST(DataExport, SparesWhatTheUserDidNotName) {
  const PeopleFolder folder({{"F", 30, "19991231", "Busy bees"}});
  TProgress progress;
  const Rows rows({{"CAF\xC9S AND BARS", 'N', 12, 2}, {"BEFORE", 'M', 10, 0}});

  // The table that is being analysed, and its memos.
  const std::string table = ReadFile(folder.DataFileName()), memos = ReadFile(folder.InFolder("Study.FPT"));
  {
    DataFile data(folder.Line());
    EXPECT_THROW(WriteDataFile(folder.DataFileName(), rows, "", progress), Exception);
  }
  EXPECT_EQ(ReadFile(folder.DataFileName()), table);
  EXPECT_EQ(ReadFile(folder.InFolder("Study.FPT")), memos);
  EXPECT_TRUE(FindFiles(folder.folder, "*.new").empty());

  // A text that has the name of the new table.
  SaveFile(folder.InFolder("notes.txt"), "My notes");
  for (int i = 0; i < 2; ++i) WriteDataFile(folder.InFolder("notes.dbf"), rows, "", progress);
  EXPECT_EQ(ReadFile(folder.InFolder("notes.txt")), "My notes");
  EXPECT_EQ(FindFiles(folder.folder, "notes*").size(), 4u);
  EXPECT_EQ(ReadFile(folder.InFolder("notes_2.txt")),
            "\xEF\xBB\xBFVariable\tContent\r\nCAF_S_AND_\tCAFÉS AND BARS\r\n");
}

TEST(DataExport, LongValuesOfFurtherVariablesStayWhole) {
  const PeopleFolder folder({{"F", 30, "19991231", "Busy bees"}});
  DataFile data(folder.Line());
  const std::string label(150, 'x'), answer(300, 'y');  // the second is too long for a field of characters
  std::vector<KwicRow> found = {{1, 0, 5, 4, "Busy ", "bees", "", {label, answer}}};
  TProgress progress;
  WriteDataFile(folder.InFolder("kwic.dbf"), *KwicListRows(found, data), "", progress);
  TAdsTable table;
  table.SetDatabaseName(folder.folder);
  table.SetTableName("kwic.dbf");
  table.SetTableType(ttAdsCDX);
  table.Open();
  EXPECT_EQ(table.FieldByName("SEX").GetAsString(), label);
  EXPECT_EQ(table.FieldByName("AGE").GetAsString(), answer);
  EXPECT_EQ(table.FieldByName("KEYWORD").GetAsString(), "bees");
  // Statistics programs read no memos, so whatever fits stands in the table.
  EXPECT_EQ(table.GetFieldType("BEFORE"), TAdsFieldKind::String);
  EXPECT_EQ(table.FieldByName("BEFORE").GetAsString(), "Busy");
  table.Close();
  found[0].Values = {"F", "30"};
  WriteDataFile(folder.InFolder("kwic.dbf"), *KwicListRows(found, data), "", progress);
  EXPECT_FALSE(FileExists(folder.InFolder("kwic.fpt")));
}

TEST(DataExport, VariablesKeepTheirKindAndWeightsTheirDecimals) {
  const TableFolder folder("SCORE,N,8,3;RESIDUAL,N,10,6;TWEET,N,16,0;BORN,D,8,0;ZIP,C,5,0;TEXT,M,10,0;",
                           {{"-12.125", "-0.000031", "1234567890123456", "19991231", "01234", "Bees"},
                            {"7", "12.5", "1234567890123457", "20210102", "99", "Bees"}});
  SaveFile(folder.InFolder("Study.CAT"), "INSECTS\r\n\tBEES (0.375)\r\n");
  folder.WriteOptions("Category List=Study.CAT\r\nCategorization=1\r\n");
  Study study(folder.Line());
  TProgress progress;
  study.Recount(progress);
  ASSERT_TRUE(
      WriteDataFile(folder.InFolder("counts.dbf"), *CaseCountRows(study.LastCount(), study.Data()), "", progress));
  TAdsTable table;
  table.SetDatabaseName(folder.folder);
  table.SetTableName("counts.dbf");
  table.SetTableType(ttAdsCDX);
  table.Open();
  EXPECT_EQ(table.GetFieldType("SCORE"), TAdsFieldKind::Numeric);
  EXPECT_EQ(table.FieldByName("SCORE").GetAsFloat(), -12.125);
  EXPECT_EQ(table.GetFieldType("RESIDUAL"), TAdsFieldKind::Numeric);
  EXPECT_EQ(table.FieldByName("RESIDUAL").GetAsFloat(), -0.000031);
  EXPECT_EQ(table.FieldByName("TWEET").GetAsString(), "1234567890123456");
  EXPECT_EQ(table.GetFieldType("BORN"), TAdsFieldKind::Date);
  EXPECT_EQ(table.FieldByName("BORN").GetAsDateTime(), EncodeDate(1999, 12, 31));
  EXPECT_EQ(table.FieldByName("ZIP").GetAsString(), "01234");
  EXPECT_EQ(table.FieldByName("INSECTS").GetAsFloat(), 0.375);
}

// So that both can be joined in a statistics program.
TEST(DataExport, HasTheLettersOfTheTableThatItComesFrom) {
  const std::string region = "\xCEle-de-France", long_text = std::string(250, '\xE9');
  const auto read = [](const std::string& name) {
    TAdsTable table;
    table.SetDatabaseName(ExtractFileDir(name));
    table.SetTableName(ExtractFileName(name));
    table.SetTableType(ttAdsCDX);
    table.Open();
    std::string text = table.GetEncoding() + ": " + table.FieldByName("KEYWORD").GetAsString();
    if (table.FieldByName("AFTER").GetAsString() != std::string(250, '\xE9')) text += ", cut short";
    return text;
  };
  const PeopleFolder folder({{"F", 30, "19991231", "Busy bees"}});
  DataFile data(folder.Line());
  std::vector<KwicRow> found = {{1, 0, 5, 4, "", region, long_text, {"F", "30"}}};
  const std::string name = folder.InFolder("out.dbf");
  TProgress progress;
  const struct {
    const char *encoding, *stored, *note;
  } cases[] = {{"UTF-8", "\xC3\x8Ele-de-France", "UTF-8"}, {"850", "\xD7le-de-France", ""}, {"1252", "\xCEle", ""}};
  for (const auto& c : cases) {
    WriteDataFile(name, *KwicListRows(found, data), c.encoding, progress);
    EXPECT_NE(ReadFile(name).find(c.stored), std::string::npos) << c.encoding;
    EXPECT_EQ(FileExists(folder.InFolder("out.cpg")) ? ReadFile(folder.InFolder("out.cpg")) : "", c.note);
    EXPECT_EQ(read(name), std::string(c.encoding) + ": " + region);
  }
  found[0].Keyword = "\x93quoted\x94";  // which 850 lacks
  WriteDataFile(name, *KwicListRows(found, data), "850", progress);
  EXPECT_EQ(read(name), "UTF-8: " + found[0].Keyword);
}
