#include "app/data_export.h"

#include <gtest/gtest.h>

#include <set>

#include "app/tests/study.h"
#include "platform/base/files.h"
#include "tableaccess/table.h"

using namespace quillbox;

namespace {

class Rows : public ExportRows {
 public:
  explicit Rows(std::vector<ExportColumn> columns, int count = 2) : count_(count) { columns_ = std::move(columns); }
  int Count() const override { return count_; }
  void Get(int row, std::vector<std::string>& texts) const override {
    texts.assign(columns_.size(), std::to_string(row + 1));
  }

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
  WriteDataFile(name, Rows({{"RECNO", 'N', 9, 0}, {"CARS AND ROADS", 'N', 12, 2}, {"BEFORE", 'M', 10, 0}}),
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
  EXPECT_THROW(WriteDataFile(name, Rows(std::vector<ExportColumn>(256, {"A", 'N', 5, 0})), progress), Exception);
  progress.Stop();
  WriteDataFile(name, Rows({{"OTHER", 'N', 9, 0}}), progress);
  EXPECT_EQ(ReadFile(name), before);
}

TEST(DataExport, SparesWhatTheUserDidNotName) {
  const Study study({{"F", 30, "19991231", "Busy bees"}});
  TProgress progress;
  const Rows rows({{"CARS AND ROADS", 'N', 12, 2}, {"BEFORE", 'M', 10, 0}});

  // The table that is being analysed, and its memos.
  const std::string table = ReadFile(study.DataFileName()), memos = ReadFile(study.InFolder("Study.FPT"));
  {
    const DataFile data(study.Line());
    EXPECT_THROW(WriteDataFile(study.DataFileName(), rows, progress), Exception);
  }
  EXPECT_EQ(ReadFile(study.DataFileName()), table);
  EXPECT_EQ(ReadFile(study.InFolder("Study.FPT")), memos);
  EXPECT_TRUE(FindFiles(study.folder, "*.new").empty());

  // A text that has the name of the new table.
  SaveFile(study.InFolder("notes.txt"), "My notes");
  for (int i = 0; i < 2; ++i) WriteDataFile(study.InFolder("notes.dbf"), rows, progress);
  EXPECT_EQ(ReadFile(study.InFolder("notes.txt")), "My notes");
  EXPECT_EQ(FindFiles(study.folder, "notes*").size(), 4u);
}

TEST(DataExport, LongValuesOfFurtherVariablesStayWhole) {
  const Study study({{"F", 30, "19991231", "Busy bees"}});
  const DataFile data(study.Line());
  const std::string label(150, 'x');
  const std::vector<KwicRow> found = {{1, 0, 5, 4, "Busy ", "bees", "", {label, "30"}}};
  TProgress progress;
  WriteDataFile(study.InFolder("kwic.dbf"), *KwicListRows(found, data), progress);
  TAdsTable table;
  table.SetDatabaseName(study.folder);
  table.SetTableName("kwic.dbf");
  table.SetTableType(ttAdsCDX);
  table.Open();
  EXPECT_EQ(table.FieldByName("SEX").GetAsString(), label);
  EXPECT_EQ(table.FieldByName("KEYWORD").GetAsString(), "bees");
}
