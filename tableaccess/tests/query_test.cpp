#include "tableaccess/query.h"

#include "tableaccess/tests/fixture.h"

namespace quillbox {
namespace {

class QueryTest : public TableTest {
 protected:
  QueryTest() {
    CreatePeople();
    table_.Close();
    query_.SetDatabaseName(folder_);
    query_.SetSourceTableType(ttAdsCDX);
  }
  void SetText(const std::string& sql) {
    TStringList lines;
    lines.SetTextStr(sql);
    query_.SetSQL(lines);
  }
  std::string Rows() {
    std::string rows;
    for (query_.First(); !query_.Eof(); query_.Next()) {
      for (int i = 0; i < query_.FieldCount(); ++i) rows += query_.Fields(i).GetAsString() + ",";
      rows += " ";
    }
    return rows;
  }
  TAdsQuery query_;
};

TEST_F(QueryTest, GivesTheRowsThatItsParametersAskFor) {
  SetText("SELECT NAME, AGE FROM PEOPLE\nWHERE AGE > :low AND NAME <> :other\nORDER BY AGE");
  ASSERT_EQ(query_.Params().Count(), 2);
  query_.ParamByName("low").SetValue(std::int64_t{3});
  query_.ParamByName("OTHER").SetAsString("x' OR 'a'='a");
  query_.Open();
  EXPECT_EQ(Rows(), "Adam,12, Bob,25, Eve,31, Adam,40, Cleo,55, ");
  query_.Close();
  query_.ParamByName("low").SetValue(std::int64_t{40});
  query_.Open();
  EXPECT_EQ(Rows(), "Cleo,55, ");
  SetText(query_.SQL().GetTextStr());  // the same text
  EXPECT_TRUE(query_.GetActive());
}

TEST_F(QueryTest, ComparesNumbersWithWhatIsComputed) {
  SetText(
      "SELECT NAME, count(*) AS number_of_rows FROM PEOPLE WHERE AGE + 1 > :low GROUP BY NAME "
      "HAVING count(*) >= :least");
  for (const TFieldType type : {ftInteger, ftSmallint, ftBCD}) {
    query_.Close();
    for (const auto& [name, value] : {std::pair{"low", 12}, {"least", 2}}) {
      query_.ParamByName(name).SetDataType(type);
      query_.ParamByName(name).SetValue(std::int64_t{value});
    }
    query_.Open();
    EXPECT_EQ(Rows(), "Adam,2, ") << type;
    EXPECT_EQ(query_.FieldByName("number_of_rows").GetAsString(), "2");
  }
}

TEST_F(QueryTest, ANameThatStandsTwiceHasOneValue) {
  SetText("SELECT NAME FROM PEOPLE WHERE AGE > :age OR AGE + 1 > :age");
  query_.ParamByName("age").SetValue(std::int64_t{40});
  query_.Open();
  EXPECT_EQ(Rows(), "Adam, Cleo, ");
  SetText("SELECT NAME FROM PEOPLE WHERE AGE < :age AND AGE + 16 > :age");  // the value stays
  query_.Open();
  EXPECT_EQ(Rows(), "Eve, Bob, ");
}

TEST_F(QueryTest, ComparesDaysWithMoments) {
  SetText("CREATE TABLE VISITS (DAY DATE)");
  query_.ExecSQL();
  SetText("INSERT INTO VISITS VALUES ('2020-01-01'), ('2020-01-02'), ('2020-01-03')");
  query_.ExecSQL();
  for (const auto& [comparison, count] : {std::pair{"=", "1, "}, {">=", "2, "}, {"<", "1, "}}) {
    SetText(std::string("SELECT count(*) FROM VISITS WHERE DAY ") + comparison + " :day");
    query_.ParamByName("day").SetDataType(ftDateTime);
    query_.ParamByName("day").SetValue(EncodeDate(2020, 1, 2));
    query_.Open();
    EXPECT_EQ(Rows(), count) << comparison;
  }
}

TEST_F(QueryTest, ChangesTables) {
  SetText("UPDATE PEOPLE SET AGE = AGE + 1 WHERE NAME = 'Adam'");
  EXPECT_EQ(
      MessageOf([&] { query_.Open(); }),
      "The SQL statement did not generate a cursor handle.  Use TAdsQuery.ExecSQL to execute SQL statements that "
      "are not SELECT statements");
  query_.ExecSQL();
  EXPECT_EQ(query_.RowsAffected(), 2);
  table_.Open();
  EXPECT_EQ(List(), "Eve31 Adam42 Bob25 Adam14 Cleo55");
}

TEST_F(QueryTest, FollowsAMaster) {
  table_.SetExclusive(false);
  SetText("SELECT AGE FROM PEOPLE WHERE NAME = :NAME ORDER BY AGE");
  TDataSource source;
  table_.Open();
  source.SetDataSet(&table_);
  query_.SetDataSource(&source);
  query_.Open();
  EXPECT_EQ(Rows(), "31, ");
  table_.Next();
  EXPECT_EQ(Rows(), "12, 40, ");
}

TEST_F(QueryTest, RefusesWhatIsNoStatement) {
  EXPECT_THROW(
      {
        SetText("SELEKT 'open");
        query_.Open();
      },
      EADSDatabaseError);
  try {
    SetText("SELECT NOTHING FROM PEOPLE");
    query_.Open();
    FAIL();
  } catch (const EADSDatabaseError& error) {
    EXPECT_NE(error.SQLErrorCode, 0) << error.Message();
  }
  EXPECT_FALSE(query_.GetActive());
}

TEST_F(QueryTest, IsWrittenLineByLineAndCreatesTables) {
  for (const char* line : {"SELECT NAME", "FROM", "PEOPLE WHERE AGE >", "50"}) query_.SQL().Add(line);
  query_.Open();
  EXPECT_EQ(Rows(), "Cleo, ");

  SetText("CREATE TABLE PETS (NAME char(8), WEIGHT NUMERIC(5,1), NOTE MEMO)");
  query_.ExecSQL();
  EXPECT_TRUE(FileExists(Path("PETS.DBF")));
  EXPECT_NE(MessageOf([&] { query_.ExecSQL(); }), "");  // it is there now
  SetText("INSERT INTO PETS VALUES ('Rex', 12.5, 'barks')");
  query_.ExecSQL();
  SetText("DROP TABLE PETS");
  EXPECT_NE(MessageOf([&] { query_.ExecSQL(); }), "");
  SetText("SELECT * FROM PETS");
  query_.Open();
  EXPECT_EQ(Rows(), "Rex,12.5,barks, ");
}

}  // namespace
}  // namespace quillbox
