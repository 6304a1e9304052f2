#include "tableaccess/tests/fixture.h"

namespace quillbox {
namespace {

TEST_F(TableTest, ReadsBackWhatWasWritten) {
  struct Case {
    const char* field;
    const char* definition;
    std::string written, read;
  };
  const std::string long_text(70000, 'x');
  const Case cases[] = {
      {"NAME", "C,10,0", "Ann", "Ann"},
      {"LONG", "C,5,0", "abcdefgh", "abcde"},
      {"BLANKS", "C,5,0", "  a  ", "  a"},
      {"NOTHING", "C,5,0", "   ", ""},
      {"SMALL", "N,4,0", "-12", "-12"},
      {"WHOLE", "N,6,0", "123456", "123456"},
      {"MONEY", "N,8,2", "1234.5", "1234.5"},
      {"ROUNDED", "N,8,2", "0.129", "0.13"},
      {"NONUMBER", "N,8,2", "", ""},
      {"REAL", "DOUBLE,8,0", "0.1", "0.1"},
      {"BORN", "D,10,0", "12/31/1999", "12/31/1999"},
      {"NODATE", "D,8,0", "", ""},
      {"YES", "L,1,0", "True", "True"},
      {"UNKNOWN", "L,1,0", "", ""},
      {"MEMO", "M,10,0", "two\r\nlines", "two\r\nlines"},
      {"BIGMEMO", "M,10,0", long_text, long_text},
      {"NOMEMO", "M,10,0", "", ""},
  };
  std::string definitions;
  for (const Case& c : cases) definitions += std::string(c.field) + "," + c.definition + ";";
  Create(definitions);
  table_.Append();
  for (const Case& c : cases) table_.FieldByName(c.field).SetAsString(c.written);
  table_.Post();
  for (const bool reopened : {false, true}) {
    if (reopened) table_.Close(), table_.Open();
    for (const Case& c : cases) {
      const TField& field = table_.FieldByName(c.field);
      EXPECT_EQ(field.GetAsString(), c.read) << c.field;
      EXPECT_EQ(field.IsNull(), c.read.empty()) << c.field;
    }
  }
}

TEST_F(TableTest, MovesLikeAReader) {
  CreatePeople();
  EXPECT_EQ(List(), "Eve31 Adam40 Bob25 Adam12 Cleo55");
  EXPECT_TRUE(table_.Eof());
  EXPECT_EQ(table_.FieldByName("NAME").GetAsString(), "Cleo");  // stays on the last record
  table_.Prior();
  EXPECT_FALSE(table_.Eof());
  EXPECT_EQ(table_.GetRecordNum(), 4);
  EXPECT_EQ(table_.MoveBy(-10), -3);
  EXPECT_TRUE(table_.Bof());
  EXPECT_EQ(table_.GetRecordNum(), 1);

  const TBookmark bookmark = table_.GetBookmark();
  table_.SkipRecords(2);
  EXPECT_EQ(table_.GetRecordNum(), 3);
  table_.SkipRecords(10);
  EXPECT_TRUE(table_.Eof());
  EXPECT_EQ(table_.GetRecordNum(), 5);
  table_.GotoRecord(2);
  EXPECT_EQ(table_.FieldByName("AGE").GetAsInteger(), 40);
  table_.GotoBookmark(bookmark);
  EXPECT_EQ(table_.GetRecordNum(), 1);
  EXPECT_THROW(table_.GotoRecord(6), EADSDatabaseError);
  EXPECT_EQ(table_.CompareBookmarks({}, {}), 0);
  EXPECT_EQ(table_.CompareBookmarks(bookmark, {}), -1);
  EXPECT_EQ(table_.CompareBookmarks({}, bookmark), 1);
}

TEST_F(TableTest, TellsOfAnEmptyTable) {
  Create("NAME,C,10,0;");
  EXPECT_TRUE(table_.Bof() && table_.Eof() && table_.IsEmpty());
  EXPECT_EQ(table_.FieldByName("NAME").GetAsString(), "");
  table_.Next();
  table_.First();
  EXPECT_TRUE(table_.Eof());
  EXPECT_EQ(table_.GetAdsRecordCount(), 0);
  EXPECT_THROW(table_.Delete(), EDatabaseError);
  table_.Insert();
  table_.Cancel();
  EXPECT_TRUE(table_.IsEmpty());
}

// The way in which the program reads a data file.
TEST_F(TableTest, WalksTheMainIndexWithoutDeletedRecords) {
  CreatePeople();
  table_.GotoRecord(2);
  table_.Delete();
  EXPECT_EQ(table_.FieldByName("NAME").GetAsString(), "Bob");
  table_.CloseAllIndexes();
  table_.CreateIndex(Path("HOST.IDX"), "MAIN", "RECNO()", "!DELETED()", "", 0);
  table_.SetIndexByOrder(1);
  EXPECT_EQ(table_.GetIndexName(), "MAIN");
  EXPECT_EQ(table_.GetIndexCondition(), "!DELETED()");
  EXPECT_EQ(table_.GetAdsRecordCount(), 4);
  std::string positions;
  for (table_.First(); !table_.Eof(); table_.Next()) {
    positions += IntToStr(table_.GetKeyNum()) + ":" + IntToStr(table_.GetRecordNum()) + " ";
  }
  EXPECT_EQ(positions, "1:1 2:3 3:4 4:5 ");
  table_.SetIndexByOrder(0);
  EXPECT_EQ(table_.GetIndexName(), "");
  EXPECT_EQ(List(), "Eve31 Bob25 Adam12 Cleo55");
}

TEST_F(TableTest, ShowsOnlyTheRecordsOfACustomIndex) {
  CreatePeople();
  table_.CreateIndex(Path("HOST.IDX"), "PEOPLE", "RECNO()", "", "", optCustom);
  for (table_.First(); !table_.Eof(); table_.Next()) {
    if (table_.EvalLogicalExpr("(AGE>30) AND !DELETED()")) table_.AddCustomKey("PEOPLE");
  }
  EXPECT_EQ(List(), "Eve31 Adam40 Bob25 Adam12 Cleo55");  // not chosen yet
  table_.SetIndexByOrder(1);
  EXPECT_EQ(List(), "Eve31 Adam40 Cleo55");
  EXPECT_EQ(table_.GetKeyCount(), 3);
}

TEST_F(TableTest, AClosedTableKnowsTheIndexesOfItsFiles) {
  CreatePeople();
  table_.CreateIndex(Path("HOST.IDX"), "MAIN", "AGE", "", "", 0);
  table_.Close();
  EXPECT_EQ(table_.IndexDefs().Count(), 0);
  table_.IndexFiles().Add("HOST.IDX");
  EXPECT_EQ(table_.IndexDefs().Count(), 1);
  table_.IndexFiles().Delete(0);
  EXPECT_EQ(table_.IndexDefs().Count(), 0);
}

TEST_F(TableTest, OrdersByWordThenByRecord) {
  CreatePeople();
  table_.CreateIndex("", "ONNAME", "NAME", "", "", optCompound);
  table_.SetIndexByOrder(1);
  EXPECT_EQ(List(), "Adam40 Adam12 Bob25 Cleo55 Eve31");
  Add("Aaron", 1);
  EXPECT_EQ(table_.FieldByName("NAME").GetAsString(), "Aaron");
  EXPECT_EQ(table_.GetKeyNum(), 1);
  table_.Close();
  table_.SetIndexName("");
  table_.Open();
  table_.SetIndexFieldNames("  name ");
  EXPECT_EQ(table_.GetIndexFieldNames(), "name");
  EXPECT_EQ(List(), "Aaron1 Adam40 Adam12 Bob25 Cleo55 Eve31");
  EXPECT_EQ(MessageOf([&] { table_.SetIndexFieldNames("AGE"); }), "Not a valid index field name:AGE");
  EXPECT_EQ(table_.GetIndexFieldNames(), "name");
}

TEST_F(TableTest, TellsKindsOfExpressionsAndFields) {
  Create("NAME,C,10,0;AGE,N,4,0;BORN,D,8,0;REAL,DOUBLE,8,0;NOTE,M,10,0;YES,L,1,0;");
  EXPECT_EQ(table_.EvalTestExpr("AGE > 30 AND NAME = 'x'"), TAdsExprKind::Logical);
  EXPECT_EQ(table_.EvalTestExpr("AGE * 2"), TAdsExprKind::Numeric);
  EXPECT_EQ(table_.EvalTestExpr("NAME"), TAdsExprKind::String);
  EXPECT_EQ(table_.EvalTestExpr("BORN"), TAdsExprKind::Date);
  EXPECT_THROW(table_.EvalTestExpr("AGE > "), EADSDatabaseError);
  EXPECT_EQ(table_.GetFieldType("REAL"), TAdsFieldKind::Double);
  EXPECT_EQ(table_.GetFieldType("NOTE"), TAdsFieldKind::Memo);
  EXPECT_EQ(table_.GetFieldNum("born"), 3);
  EXPECT_EQ(table_.GetFieldName(3), "BORN");
  EXPECT_EQ(table_.GetFieldLength("NAME"), 10);
  EXPECT_EQ(table_.FieldByName("AGE").DataType(), ftSmallint);
}

TEST_F(TableTest, SaysWhichTableWasRefusedAndWhy) {
  const std::string plain = MessageOf([&] { table_.Open(); });
  EXPECT_NE(plain.find("PEOPLE.DBF"), std::string::npos) << plain;
  table_.SetName("Table1");
  EXPECT_EQ(MessageOf([&] { table_.Open(); }), "Table1: " + plain);
  EXPECT_FALSE(table_.GetActive());
  try {
    table_.Open();
    FAIL();
  } catch (const EADSDatabaseError& error) {
    EXPECT_EQ(error.ErrorCode, kAdsFileNotFound);
    EXPECT_EQ(error.DataSetName, "Table1");
    EXPECT_EQ(error.TableName, "PEOPLE.DBF");
    EXPECT_EQ(error.DatabasePath, folder_);
  }
  Create("NAME,C,10,0;");
  EXPECT_EQ(MessageOf([&] { table_.SetTableName("OTHER"); }),
            "Table1: Cannot perform this operation on an open dataset");
  table_.Close();
  table_.SetTableName("");
  EXPECT_EQ(MessageOf([&] { table_.Open(); }), "Table1: Missing TableName property");
}

}  // namespace
}  // namespace quillbox
