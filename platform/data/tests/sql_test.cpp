#include "platform/data/sql/sql_text.h"
#include "platform/data/tests/engine_fixture.h"

namespace quillbox {
namespace {

TEST(SqlText, ParametersAreNumbered) {
  const std::vector<std::pair<std::string, std::string>> cases = {
      {"SELECT * FROM t WHERE a=:x AND b='::y :z'", "SELECT * FROM t WHERE a=? AND b='::y :z'"},
      {"f(:a,:b);", "f(?,?);"},
      {":\"long name\" :'c d'x", "? ?x"},
      {"a::b", "a:b"},
      {"'open :x", "'open :x"},
      {":", "?"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(NumberParameters(text), expected);
}

class Sql : public EngineTest {
 protected:
  TAdsHandle connection = 0, statement = 0;
  void SetUp() override {
    EngineTest::SetUp();
    const TAdsHandle table =
        Create("PEOPLE.DBF", "NAME,C,10,0;AGE,N,5,1;BORN,D,8,0;OK,L,1,0;NOTE,M,10,0;SEEN,TIMESTAMP,8,0");
    Append(table, {"Z\xFC"
                   "rich",
                   "30", "19900101", "T", "first", "12/31/99 23:59:58"});
    Append(table, {"Anna", "41.5", "19781231", "F", "", ""});
    Append(table, {"Bob", "", "", "", "third", ""});
    ASSERT_ADS(AdsCloseTable(table));
    ASSERT_ADS(AdsConnect(folder, connection));
    ASSERT_ADS(AdsCreateSQLStatement(connection, statement));
  }
  void TearDown() override {
    EXPECT_ADS(AdsCloseSQLStatement(statement));
    EXPECT_ADS(AdsDisconnect(connection));
    EngineTest::TearDown();
  }
  TAdsHandle Run() {
    TAdsHandle rows = 0;
    EXPECT_ADS(AdsExecuteSQL(statement, rows));
    if (rows) open_.push_back(rows);
    return rows;
  }
  std::string Column(TAdsHandle rows, TAdsField field) {
    std::string all;
    EXPECT_ADS(AdsGotoTop(rows));
    for (; !AtEof(rows); AdsSkip(rows, 1)) all += Field(rows, field) + "|";
    return all;
  }
};

TEST_F(Sql, SelectsIntoATable) {
  ASSERT_ADS(AdsPrepareSQL(statement,
                           "SELECT name, age, born, ok, note, seen, age*2 AS doubled FROM people "
                           "WHERE name <> :who AND (born IS NULL OR born < :day) ORDER BY name DESC"));
  ASSERT_ADS(AdsSetString(statement, 1, "Anna"));
  ASSERT_ADS(AdsSetJulian(statement, 2, 2447894));  // 1990-01-02
  const TAdsHandle rows = Run();
  EXPECT_EQ(Column(rows, "NAME"),
            "Z\xFC"
            "rich|Bob|");
  EXPECT_EQ(Column(rows, "AGE"), " 30.0||");
  EXPECT_EQ(Column(rows, "BORN"), "19900101||");
  EXPECT_EQ(Column(rows, "OK"), "T||");
  EXPECT_EQ(Column(rows, "NOTE"), "first|third|");
  EXPECT_EQ(Column(rows, "SEEN"), "12/31/99 23:59:58||");
  int type = 0;
  ASSERT_ADS(AdsGetFieldType(rows, "DOUBLED", type));
  EXPECT_EQ(type, kAdsDouble);
  std::uint32_t count = 0;
  EXPECT_EQ(AdsGetRecordCount(statement, kAdsIgnoreFilters, count), kAdsNoRowCount);
}

TEST_F(Sql, ChangesTablesWhollyOrNotAtAll) {
  const auto change = [&](const char* sql) {
    TAdsHandle rows = 0;
    std::uint32_t count = 0;
    std::uint32_t code = AdsPrepareSQL(statement, sql);
    if (code == kAdsOk) code = AdsExecuteSQL(statement, rows);
    if (code == kAdsOk) {
      EXPECT_ADS(AdsGetRecordCount(statement, kAdsIgnoreFilters, count));
    }
    return code == kAdsOk ? std::to_string(count) : LastErrorText();
  };
  EXPECT_EQ(change("UPDATE people SET age = age + 1, ok = 1 WHERE age IS NOT NULL"), "2");
  EXPECT_EQ(change("INSERT INTO people (name, born, note) VALUES ('Cid', '2001-02-03', 'new')"), "1");
  EXPECT_EQ(change("DELETE FROM people WHERE name = 'Bob'"), "1");
  // The second record is too old for the column: the first one keeps its age as well.
  EXPECT_NE(change("UPDATE people SET age = age * 24").find("column \"AGE\""), std::string::npos);
  EXPECT_NE(change("SELEC 1").find("ERROR 7200:"), std::string::npos);
  EXPECT_NE(change("SELECT * FROM nobody").find("NativeError = 1;"), std::string::npos);

  const TAdsHandle table = Open("PEOPLE.DBF");
  EXPECT_EQ(Column(table, "NAME"),
            "Z\xFC"
            "rich|Anna|Cid|");
  EXPECT_EQ(Column(table, "AGE"), " 31.0| 42.5||");
  EXPECT_EQ(Column(table, "OK"), "T|T||");
  EXPECT_EQ(Column(table, "BORN"), "19900101|19781231|20010203|");
  EXPECT_EQ(Column(table, "NOTE"), "first||new|");
  EXPECT_EQ(Column(table, "SEEN"), "12/31/99 23:59:58|||");
}

TEST_F(Sql, ColumnsKeepTheirNames) {
  ASSERT_ADS(AdsPrepareSQL(statement,
                           "SELECT count(*) AS number_of_rows, max(age) AS number_of_years, 1 AS x, 2 AS X "
                           "FROM people; -- all\n;"));
  const TAdsHandle rows = Run();
  EXPECT_EQ(Column(rows, "number_of_rows"), "3|");
  EXPECT_EQ(Column(rows, "number_of_years"), "41.5|");
  std::string names, name;
  for (int i = 1; i <= 4; ++i) {
    ASSERT_ADS(AdsGetFieldName(rows, i, name));
    names += name + " ";
  }
  EXPECT_EQ(names, "NUMBER_OF_ROWS NUMBER_OF_YEARS X X2 ");

  TAdsHandle none = 0;
  ASSERT_ADS(AdsPrepareSQL(statement, "CREATE TABLE years (number_of_years INTEGER)"));
  EXPECT_EQ(AdsExecuteSQL(statement, none), kAdsSqlError);
  EXPECT_NE(LastErrorText().find("NUMBER_OF_YEARS"), std::string::npos);
  EXPECT_FALSE(FileExists(JoinPath(folder, "years.DBF")));
}

TEST_F(Sql, SecondStatementsAreRefused) {
  for (const char* more : {"; DELETE FROM people", "; DELETE FROM nobody", "; nonsense", ";; /* and */ SELECT 1"}) {
    EXPECT_EQ(AdsPrepareSQL(statement, std::string("UPDATE people SET age = 1") + more), kAdsSqlError) << more;
    TAdsHandle rows = 0;
    EXPECT_NE(AdsExecuteSQL(statement, rows), kAdsOk);
  }
}

TEST_F(Sql, ChecksTheTextWithoutTables) {
  EXPECT_ADS(AdsGetSQLStmtParams(""));
  EXPECT_ADS(AdsGetSQLStmtParams("SELECT * FROM unknown WHERE a = :b"));
  EXPECT_EQ(AdsGetSQLStmtParams("SELECT * FROM FROM"), kAdsSqlError);
  EXPECT_EQ(AdsCloseSQLStatement(12345), kAdsBadStatement);
}

}  // namespace
}  // namespace quillbox
