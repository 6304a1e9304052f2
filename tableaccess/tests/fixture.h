#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "platform/base/dates.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "tableaccess/table.h"

namespace quillbox {

// A folder of its own for each test, with a table that is not there yet.
class TableTest : public ::testing::Test {
 protected:
  TableTest() {
    Formats() = FormatSettings();
    folder_ = JoinPath(TempFolder(), ::testing::UnitTest::GetInstance()->current_test_info()->name());
    ForceDirectories(folder_);
    Prepare(table_, "PEOPLE.DBF");
  }

  void Prepare(TAdsTable& table, const std::string& name) const {
    table.SetDatabaseName(folder_);
    table.SetTableName(name);
    table.SetTableType(ttAdsCDX);
    table.SetExclusive(true);
    table.AdsTableOptions().SetAdsOptimizedFilters(false);
  }

  std::string Path(const std::string& name) const { return JoinPath(folder_, name); }

  void Create(const std::string& fields) {
    table_.CreateTable(Path("PEOPLE.DBF"), ttAdsCDX, false, 64, fields);
    table_.Open();
  }

  // NAME and AGE of a few people, two of them with the same name.
  void CreatePeople() {
    Create("NAME,C,10,0;AGE,N,4,0;NOTE,M,10,0;");
    Add("Eve", 31);
    Add("Adam", 40);
    Add("Bob", 25);
    Add("Adam", 12);
    Add("Cleo", 55);
  }
  void Add(const std::string& name, int age) {
    table_.Append();
    table_.FieldByName("NAME").SetAsString(name);
    table_.FieldByName("AGE").SetAsInteger(age);
    table_.Post();
  }

  // "Eve31 Adam40 ..." from the first record to the last.
  std::string List(TAdsTable& table) {
    std::string list;
    for (table.First(); !table.Eof(); table.Next()) {
      list += (list.empty() ? "" : " ") + table.FieldByName("NAME").GetAsString() +
              table.FieldByName("AGE").GetAsString();
    }
    return list;
  }
  std::string List() { return List(table_); }

  std::string folder_;
  TAdsTable table_;
};

// The message of what `action` raises; empty when nothing was.
inline std::string MessageOf(const std::function<void()>& action) {
  try {
    action();
  } catch (const std::exception& error) {
    return error.what();
  }
  return {};
}

}  // namespace quillbox
