#include "tableaccess/query.h"
#include "tableaccess/tests/fixture.h"
namespace quillbox {
namespace {
class ZzQuery : public TableTest {
 protected:
  ZzQuery() {
    Create("NAME,C,10,0;AGE,N,4,0;X,N,10,3;D,D,8,0;L,L,1,0;NOTE,M,10,0;");
    int i = 0;
    for (auto [n, a, x, d, l] : {std::tuple{"Eve", 31, 1.5, "2020-01-02", true},
                                 {"Adam", 40, 2.25, "2021-05-06", false},
                                 {"Bob", 25, 10.0, "1999-12-31", true},
                                 {"Cleo", 9, 0.1, "2020-01-03", false}}) {
      table_.Append();
      table_.FieldByName("NAME").SetAsString(n);
      table_.FieldByName("AGE").SetAsInteger(a);
      table_.FieldByName("X").SetAsFloat(x);
      int y, m, dd;
      sscanf(d, "%d-%d-%d", &y, &m, &dd);
      table_.FieldByName("D").SetAsDateTime(EncodeDate(y, m, dd));
      table_.FieldByName("L").SetAsBoolean(l);
      table_.FieldByName("NOTE").SetAsString("note " + std::to_string(++i));
      table_.Post();
    }
    table_.Close();
    q.SetDatabaseName(folder_);
    q.SetSourceTableType(ttAdsCDX);
  }
  std::string Run(const std::string& sql, const std::function<void()>& params = {}) {
    try {
      q.Close();
      TStringList lines;
      lines.SetTextStr(sql);
      q.SetSQL(lines);
      if (params) params();
      q.Open();
      std::string rows;
      for (q.First(); !q.Eof(); q.Next()) {
        for (int i = 0; i < q.FieldCount(); ++i) rows += q.Fields(i).GetAsString() + ",";
        rows += " ";
      }
      return rows;
    } catch (const std::exception& e) {
      return std::string("! ") + e.what();
    }
  }
  std::string Exec(const std::string& sql) {
    try {
      q.Close();
      TStringList lines;
      lines.SetTextStr(sql);
      q.SetSQL(lines);
      q.ExecSQL();
      return std::to_string(q.RowsAffected());
    } catch (const std::exception& e) {
      return std::string("! ") + e.what();
    }
  }
  TAdsQuery q;
};
TEST_F(ZzQuery, All) {
  auto p = [&](const char* n) -> TParam& { return q.ParamByName(n); };
  auto show = [](const char* t, const std::string& s) { printf("%s => %s\n", t, s.c_str()); };
  show("float x>2", Run("SELECT NAME FROM PEOPLE WHERE X > :x", [&] { p("x").SetValue(2.0); }));
  show("float x*2>=4.5 (Adam Bob)", Run("SELECT NAME FROM PEOPLE WHERE X*2 >= :x", [&] { p("x").SetValue(4.5); }));
  show("currency x*2>=4.5", Run("SELECT NAME FROM PEOPLE WHERE X*2 >= :x", [&] {
         p("x").SetDataType(ftCurrency);
         p("x").SetValue(4.5);
       }));
  show("bcd 4.5", Run("SELECT NAME FROM PEOPLE WHERE X*2 >= :x", [&] {
         p("x").SetDataType(ftBCD);
         p("x").SetValue(4.5);
       }));
  show("date > 2020-01-02 (Adam Cleo)", Run("SELECT NAME FROM PEOPLE WHERE D > :d", [&] {
         p("d").SetDataType(ftDate);
         p("d").SetValue(double(EncodeDate(2020, 1, 2)));
       }));
  show("date = (Eve)", Run("SELECT NAME FROM PEOPLE WHERE D = :d", [&] {
         p("d").SetDataType(ftDate);
         p("d").SetValue(double(EncodeDate(2020, 1, 2)));
       }));
  show("datetime = (Eve)", Run("SELECT NAME FROM PEOPLE WHERE D = :d", [&] {
         p("d").SetDataType(ftDateTime);
         p("d").SetValue(double(EncodeDate(2020, 1, 2)));
       }));
  show("bool true", Run("SELECT NAME FROM PEOPLE WHERE L = :b", [&] {
         p("b").SetDataType(ftBoolean);
         p("b").SetValue(true);
       }));
  show("bool false", Run("SELECT NAME FROM PEOPLE WHERE L = :b", [&] {
         p("b").SetDataType(ftBoolean);
         p("b").SetValue(false);
       }));
  show(
      "all kinds (Eve)",
      Run("SELECT NAME FROM PEOPLE WHERE AGE+0 > :a AND X < :x AND D >= :d AND L = :b AND NAME <> :n AND AGE <> :a",
          [&] {
            p("a").SetDataType(ftInteger);
            p("a").SetValue(std::int64_t{9});
            p("x").SetValue(2.0);
            p("d").SetDataType(ftDate);
            p("d").SetValue(double(EncodeDate(2000, 1, 2)));
            p("b").SetDataType(ftBoolean);
            p("b").SetValue(true);
            p("n").SetAsString("Bob");
          }));
  show("string compared with number AGE > '9' ",
       Run("SELECT NAME FROM PEOPLE WHERE AGE > :a", [&] { p("a").SetAsString("9"); }));
  show("string AGE+1 > '10' ", Run("SELECT NAME FROM PEOPLE WHERE AGE+1 > :a", [&] { p("a").SetAsString("10"); }));
  show("int for NAME", Run("SELECT NAME FROM PEOPLE WHERE NAME = :a", [&] {
         p("a").SetDataType(ftInteger);
         p("a").SetValue(std::int64_t{9});
       }));
  show("note", Run("SELECT NAME, NOTE FROM PEOPLE WHERE NOTE LIKE :a", [&] { p("a").SetAsString("%3"); }));
  show("expr types",
       Run("SELECT AGE/2, AGE*X, X, D, L, max(AGE, 10) AS a_very_long_name, a_very_long_name FROM PEOPLE"));
  show("avg", Run("SELECT avg(AGE) AS average_of_age, avg(AGE) AS average_of_age2, sum(X) FROM PEOPLE"));
  show("samenames", Run("SELECT a.NAME, b.NAME FROM PEOPLE a, PEOPLE b WHERE a.AGE < b.AGE"));
  show("null", Run("SELECT NAME FROM PEOPLE WHERE AGE > :a"));
  show("two selects", Run("SELECT NAME FROM PEOPLE; SELECT AGE FROM PEOPLE"));
  show("trailing ; comment", Run("SELECT NAME FROM PEOPLE; -- that's all\n /* x; */ ;"));
  show("leading ;", Run("; SELECT NAME FROM PEOPLE"));
  show("in literal", Run("SELECT NAME FROM PEOPLE WHERE NAME <> 'a;b' AND NAME <> ':x'"));
  show("exec two", Exec("UPDATE PEOPLE SET AGE = 1 WHERE NAME='Eve'; DELETE FROM PEOPLE"));
  show("left", Run("SELECT NAME, AGE FROM PEOPLE"));
  show("create long", Exec("CREATE TABLE OTHER (a_very_long_name CHAR(10), B INTEGER)"));
  show("create", Exec("CREATE TABLE OTHER (A CHAR(10), B INTEGER, C DOUBLE, D DATE)"));
  show("insert", Exec("INSERT INTO OTHER VALUES ('x', 3, 2.5, '2020-01-02')"));
  show("ctas", Exec("CREATE TABLE T3 AS SELECT AGE AS a_very_long_name FROM PEOPLE"));
  show("select other", Run("SELECT * FROM OTHER"));
  show("alter", Exec("ALTER TABLE OTHER ADD COLUMN a_very_long_name CHAR(3)"));
  show("insert select", Exec("INSERT INTO OTHER (A, B) SELECT NAME, AGE FROM PEOPLE WHERE AGE > 20"));
  show("select other", Run("SELECT * FROM OTHER"));
  show("BETWEEN", Run("SELECT NAME FROM PEOPLE WHERE AGE BETWEEN :a AND :b", [&] {
         p("a").SetDataType(ftInteger);
         p("a").SetValue(std::int64_t{9});
         p("b").SetDataType(ftSmallint);
         p("b").SetValue(std::int64_t{30});
       }));
  show("IN", Run("SELECT NAME FROM PEOPLE WHERE AGE IN (:a, :b)", [&] {
         p("a").SetDataType(ftInteger);
         p("a").SetValue(std::int64_t{9});
         p("b").SetDataType(ftWord);
         p("b").SetValue(std::int64_t{40});
       }));
  show("LIMIT", Run("SELECT NAME FROM PEOPLE LIMIT :a", [&] {
         p("a").SetDataType(ftInteger);
         p("a").SetValue(std::int64_t{2});
       }));
}
}  // namespace
}  // namespace quillbox
