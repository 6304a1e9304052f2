#include "tableaccess/tests/fixture.h"

namespace quillbox {
namespace {

// Tables as other programs write them.
class ForeignTables : public TableTest {
 protected:
  struct Column {
    std::string name;
    char letter;
    int length, decimals, flags;
  };
  void OpenWith(int version, const std::vector<Column>& columns, const std::string& record) {
    std::string bytes(32, '\0');
    for (const Column& column : columns) {
      std::string description = column.name;
      description.resize(32);
      description[11] = column.letter;
      description[16] = static_cast<char>(column.length);
      description[17] = static_cast<char>(column.decimals);
      description[18] = static_cast<char>(column.flags);
      bytes += description;
    }
    bytes += '\r';
    bytes[0] = static_cast<char>(version);
    bytes[4] = 1;
    bytes[8] = static_cast<char>(bytes.size());
    bytes[10] = static_cast<char>(record.size() + 1);
    SaveFile(Path("PEOPLE.DBF"), bytes + " " + record);
    table_.Open();
  }
  std::string Values() {
    std::string values;
    for (int i = 0; i < table_.FieldCount(); ++i) values += table_.Fields(i).GetAsString() + "|";
    return values;
  }
};

TEST_F(ForeignTables, NullIsNoValue) {
  constexpr int kMayBeNull = 2;
  OpenWith(0x30,
           {{"I", 'I', 4, 0, kMayBeNull},
            {"B", 'B', 8, 0, kMayBeNull},
            {"Y", 'Y', 8, 0, kMayBeNull},
            {"ZERO", 'I', 4, 0, kMayBeNull},
            {"_NullFlags", '0', 1, 0, 5}},
           std::string(24, '\0') + "\x07");
  EXPECT_EQ(Values(), "|||0|");
  table_.Edit();
  table_.FieldByName("I").SetAsInteger(0);
  table_.FieldByName("ZERO").Clear();
  table_.Post();
  EXPECT_EQ(Values(), "0||||");
}

TEST_F(ForeignTables, EveryFieldHasItsOwnValue) {
  OpenWith(0x03, {{"A", 'N', 4, 0, 0}, {"A", 'N', 8, 2, 0}, {"Y", 'Y', 8, 0, 0}},
           "12.0    1,50" + std::string("\xA8\x61\0\0\0\0\0\0", 8));
  EXPECT_EQ(table_.FieldByName("A").GetAsString(), "12");
  EXPECT_EQ(table_.FieldByName("A_2").GetAsFloat(), 1.5);
  EXPECT_EQ(table_.FieldByName("Y").GetAsFloat(), 2.5);
  EXPECT_TRUE(table_.EvalLogicalExpr("A_2 = 1.5"));
}

}  // namespace
}  // namespace quillbox
