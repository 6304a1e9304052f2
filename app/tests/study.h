#pragma once

#include <string>
#include <vector>

#include "app/command_line.h"
#include "app/data_file.h"
#include "platform/base/files.h"

namespace quillbox {

// A small study in a folder of its own. The program's folders lie in it too, so that no
// test reads or writes what belongs to the user.
class Study {
 public:
  struct Case {
    std::string sex;
    int age;
    std::string born;  // as in the file: 19991231
    std::string text;
  };

  explicit Study(const std::vector<Case>& cases) : folder(TempFileName("study", "")) {
    ForceDirectories(folder);
    SetFolders({JoinPath(folder, "program"), JoinPath(folder, "installed"), JoinPath(folder, "settings")});
    SaveFile(InFolder("Study.VLB"), "[Quillbox labels 1]\r\n[SEX]\r\nF 'Female'\r\nM 'Male'\r\n");
    TAdsTable table;
    table.SetDatabaseName(folder);
    table.SetTableName("Study.DBF");
    table.SetTableType(ttAdsCDX);
    table.CreateTable(DataFileName(), ttAdsCDX, false, 64, "SEX,C,1,0;AGE,N,3,0;BORN,D,8,0;TEXT,M,10,0;");
    table.Open();
    for (const Case& c : cases) {
      table.Append();
      table.FieldByName("SEX").SetAsString(c.sex);
      table.FieldByName("AGE").SetAsInteger(c.age);
      const int day = std::stoi(c.born);
      table.FieldByName("BORN").SetAsDateTime(EncodeDate(day / 10000, day / 100 % 100, day % 100));
      table.FieldByName("TEXT").SetAsString(c.text);
      table.Post();
    }
  }
  ~Study() { SetFolders({}); }

  std::string InFolder(const std::string& name) const { return JoinPath(folder, name); }
  std::string DataFileName() const { return InFolder("Study.DBF"); }
  CommandLine Line() const { return {DataFileName(), {"TEXT"}, {"SEX", "AGE"}}; }

  const std::string folder;
};

}  // namespace quillbox
