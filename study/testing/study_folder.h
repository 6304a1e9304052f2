#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "platform/base/dates.h"
#include "platform/base/files.h"
#include "study/data/command_line.h"
#include "tableaccess/table.h"

// Data files for tests, each in a folder of its own. The program's folders lie in it too,
// so that no test reads or writes what belongs to the user.
namespace quillbox::study {

class StudyFolder {
 public:
  StudyFolder(const StudyFolder&) = delete;
  StudyFolder& operator=(const StudyFolder&) = delete;
  ~StudyFolder() { SetFolders({}); }

  std::string InFolder(const std::string& name) const { return JoinPath(folder, name); }
  std::string DataFileName() const { return line_.data_file; }
  const CommandLine& Line() const { return line_; }

  const std::string folder = TempFileName("study", "");

 protected:
  StudyFolder() { ForceDirectories(folder); }
  void UseResources(const std::string& resources) {
    SetFolders({InFolder("program"), resources, InFolder("settings")});
  }
  CommandLine line_;
};

// Study.DBF with any fields. Its memo fields are the text variables, the others the further
// ones. Nothing is installed: there is no exclusion list and no stemming.
//   TableFolder folder("GROUP,N,2,0;TEXT,M,10,0;", {{"1", "Busy bees"}, {"2", "Lazy dogs"}});
class TableFolder : public StudyFolder {
 public:
  using Rows = std::vector<std::vector<std::string>>;  // dates as 19991231

  TableFolder(const std::string& fields, const Rows& rows) {
    UseResources(InFolder("installed"));
    line_.data_file = InFolder("Study.DBF");
    TAdsTable table;
    table.SetDatabaseName(folder);
    table.SetTableName("Study.DBF");
    table.SetTableType(ttAdsCDX);
    table.CreateTable(DataFileName(), ttAdsCDX, false, 64, fields);
    table.Open();
    for (int i = 0; i < table.FieldCount(); ++i)
      (table.Fields(i).IsBlob() ? line_.text_variables : line_.variables).push_back(table.Fields(i).GetFieldName());
    for (const std::vector<std::string>& row : rows) {
      table.Append();
      for (size_t i = 0; i < row.size(); ++i) Put(table, table.Fields(static_cast<int>(i)), row[i]);
      table.Post();
    }
  }

  // Before the study is opened: "Minimum frequency=1\r\n"
  void WriteOptions(const std::string& lines) const { SaveFile(InFolder("Study.OPT"), "[Quillbox]\r\n" + lines); }

 private:
  static void Put(TAdsTable& table, TField& field, const std::string& text) {
    if (text.empty()) return;
    if (table.GetFieldType(field.GetFieldName()) != TAdsFieldKind::Date) return field.SetAsString(text);
    const int day = std::stoi(text);
    field.SetAsDateTime(EncodeDate(day / 10000, day / 100 % 100, day % 100));
  }
};

// People with what they said: TEXT / SEX AGE. SEX has labels; BORN is not on the command line.
class PeopleFolder : public TableFolder {
 public:
  struct Case {
    std::string sex;
    int age;
    std::string born;  // 19991231
    std::string text;
  };

  explicit PeopleFolder(const std::vector<Case>& cases)
      : TableFolder("SEX,C,1,0;AGE,N,3,0;BORN,D,8,0;TEXT,M,10,0;", RowsOf(cases)) {
    line_.variables = {"SEX", "AGE"};
    SaveFile(InFolder("Study.VLB"), "[Quillbox labels 1]\r\n[SEX]\r\nF 'Female'\r\nM 'Male'\r\n");
  }

 private:
  static Rows RowsOf(const std::vector<Case>& cases) {
    Rows rows;
    for (const Case& c : cases) rows.push_back({c.sex, std::to_string(c.age), c.born, c.text});
    return rows;
  }
};

// A copy of the sample, with the program's own word lists: 200 cases, LIKES CHANGES /
// PLACE AGEGROUP SEX SATISF YEARS, and a dictionary.
class SampleFolder : public StudyFolder {
 public:
  SampleFolder() {
    namespace fs = std::filesystem;
    const fs::path build = fs::read_symlink("/proc/self/exe").parent_path();
    fs::copy(build / "sample", folder);  // not that of the resources, in which a user may have worked
    UseResources(build / "resources");
    line_ = {InFolder("Neighbourhood.DBF"), {"LIKES", "CHANGES"}, {"PLACE", "AGEGROUP", "SEX", "SATISF", "YEARS"}};
  }
};

}  // namespace quillbox::study
