#include "platform/data/tests/engine_fixture.h"

namespace quillbox {
namespace {

class EngineExpressions : public EngineTest {
 protected:
  TAdsHandle table = 0;
  void SetUp() override {
    EngineTest::SetUp();
    table = Create("E.DBF", "NAME,C,10,0;AGE,N,3,0;BORN,D,8,0;OK,L,1,0;NOTE,M,10,0;SEEN,TIMESTAMP,8,0;NONE,N,3,0");
    Append(table, {"Andr\xE9", "42", "19800229", "T", "He likes apples, not pears.", "03/01/20 14:05:00", ""});
    ASSERT_ADS(AdsGotoRecord(table, 1));
  }
};

TEST_F(EngineExpressions, HoldForTheRecord) {
  for (const char* text : {
           "AGE = 42",
           "age >= 42 .and. AGE<43",
           "AGE # 41 AND AGE <> 41 AND !AGE = 41 AND NOT (AGE != 42)",
           "AGE/2*3-1 = 62",
           "-AGE + 50 = 8",
           "2 + 3 * 4 = 14",
           "1/0 = 0",
           "AGE = 42.AND.OK .OR. .F.",
           ".5 + .5 = 1",
           "'a' + [b] = \"ab\"",
           "NAME = 'And'",
           "NAME == 'Andr\xE9'",
           "!(NAME == 'And')",
           "UPPER(NAME) = 'ANDR\xC9'",
           "'ndr' $ NAME",
           "LOWER('ABC') == 'abc'",
           "TRIM(NAME) - 'x' == 'Andr\xE9x'",
           "NAME - 'x' == 'Andr\xE9x     '",
           "NAME < 'B'",
           "EMPTY(NONE) AND !EMPTY(AGE) AND EMPTY('  ')",
           "ISBLANK(NONE) AND !ISBLANK(AGE) AND !ISBLANK(0)",
           "ISNUMBER(' -1.5 ') AND !ISNUMBER('99 days') AND !ISNUMBER('')",
           "RECNO() = 1 AND !DELETED()",
           "CHR(65) = 'A'",
           "BORN = CTOD('02/29/80')",
           "BORN > CTOD('  /  /  ') AND BORN > CTOD(TRIM(' '))",
           "DTOS(BORN) = '19800229'",
           "DTOC(BORN) = '02/29/80'",
           "BORN + 1 = CTOD('03/01/80')",
           "BORN - CTOD('02/28/80') = 1",
           "YEAR(BORN) = 1980 AND MONTH(BORN) = 2 AND DAY(BORN) = 29",
           "DATE() > BORN",
           "SEEN = CTOTS('03/01/20 14:05')",
           "SEEN > CTOD('03/01/20')",
           "CTOT('2:05:00 PM') = CTOT('14:05')",
           "CONTAINS(NOTE, 'APPLES')",
           "CONTAINS(NOTE, 'pear* likes')",
           "!CONTAINS(NOTE, 'pear')",
           "'pears' $ NOTE",
           "LEFT(NAME,2)+RIGHT('xyz',1)+SUBSTR(NAME,2,2)+SUBSTR('abc',3) == 'Anzndc'",
           "LEN(NAME) = 10",
           "AT('r',NAME) = 4",
           "STR(AGE) == '        42'",
           "STR(AGE/4,6,2) == ' 10.50'",
           "STR(1234,3) == '***'",
           "VAL('12.5x') = 12.5",
           "ALLTRIM('  a ') == 'a' AND LTRIM(' a') = 'a' AND RTRIM('a ') == 'a'",
           "IIF(OK, 1, 2) = 1",
           "INT(-1.7) = -1",
           "ROUND(2.345, 2) = 2.35 AND ABS(-1) = 1",
           "MIN(3,1,2) = 1 AND MAX('a','c','b') = 'c'",
           "BETWEEN(AGE, 40, 42)",
           "INLIST(AGE, 1, 42) AND !INLIST(NAME, 'x')",
           "OK",
           "OK = .TRUE. AND !.FALSE.",
           "OK = True AND NOT false",
           "SUBSTR('a', 0) == ''",
       }) {
    bool holds = false;
    EXPECT_ADS(AdsEvalLogicalExpr(table, text, holds)) << text;
    EXPECT_TRUE(holds) << text;
  }
  // Exact: "=" wants the whole text, blanks at the end aside.
  ASSERT_ADS(AdsSetExact22(table, true));
  bool part = true, whole = false;
  ASSERT_ADS(AdsEvalLogicalExpr(table, "NAME = 'And'", part));
  ASSERT_ADS(AdsEvalLogicalExpr(table, "NAME = 'Andr\xE9'", whole));
  EXPECT_TRUE(whole && !part);
}

TEST_F(EngineExpressions, AskTheTablesOwnerWhichValuesStandForNone) {
  std::string asked;
  ASSERT_ADS(AdsSetMissingTest(table, [&](const std::string& value, const std::string& field) {
    asked += field + "=" + value + "\n";
    return value == "42";
  }));
  bool holds = false;
  ASSERT_ADS(
      AdsEvalLogicalExpr(table,
                         "MISSING(NONE) AND MISSING(AGE) AND !(MISSING(NAME) OR MISSING(BORN) OR MISSING(OK) "
                         "OR MISSING(SEEN) OR MISSING(7))",
                         holds));
  EXPECT_TRUE(holds);
  EXPECT_EQ(asked, "AGE=42\nNAME=Andr\xE9\nBORN=02/29/1980\nOK=True\nSEEN=03/01/2020 14:05:00\n");
}

TEST_F(EngineExpressions, KnowHowOtherProgramsFillFieldsUp) {
  ASSERT_ADS(AdsCloseTable(table));
  std::string file = ReadFile(At("E.DBF"));
  const std::size_t name = file.find("Andr\xE9");
  ASSERT_NE(name, std::string::npos);
  file.replace(name, 13, std::string("Andr\xE9\0\0\0\0\0***", 13));
  SaveFile(At("E.DBF"), file);
  table = Open("E.DBF");
  ASSERT_ADS(AdsGotoRecord(table, 1));
  for (const char* text : {"NAME == 'Andr\xE9'", "!(NAME == 'Andr')", "NAME < 'Andr\xE9s'", "ISBLANK(AGE)"}) {
    bool holds = false;
    EXPECT_ADS(AdsEvalLogicalExpr(table, text, holds)) << text;
    EXPECT_TRUE(holds) << text;
  }
}

TEST_F(EngineExpressions, ReadFieldsNamedLikeHeadings) {
  table = Create("H.DBF", "AGE,N,3,0;F1,N,3,0;F2,N,3,0;F3,N,3,0;F4,L,1,0;F5,C,5,0;F6,C,1,0");
  Append(table, {"42", "4", "7", "2", "F", "x", "M"});
  ASSERT_ADS(AdsCloseTable(table));
  std::string file = ReadFile(At("H.DBF"));
  std::size_t place = 32;
  for (const std::string name : {"AGE", "AGE GRP", "AGE GRP-2", "2ND", "NOT SURE", "Q(A)", "SEX?"}) {
    file.replace(place, name.size(), name);
    place += 32;
  }
  SaveFile(At("H.DBF"), file);
  table = Open("H.DBF");
  ASSERT_ADS(AdsGotoRecord(table, 1));
  for (const char* text :
       {"Age Grp=4 AND AGE=42", "AGE GRP-2=7 AND AGE GRP - 2 = 2", "2nd=2 AND !ISBLANK(2ND) AND 2+AGE=44",
        "!NOT SURE AND NOT NOT SURE", "Q(A)==\"x\" AND SEX?=\"M\""}) {
    bool holds = false;
    EXPECT_ADS(AdsEvalLogicalExpr(table, text, holds)) << text;
    EXPECT_TRUE(holds) << text;
  }
}

TEST_F(EngineExpressions, TellTheirKindOrWhatIsWrong) {
  const std::vector<std::pair<std::string, int>> kinds = {
      {"NAME", kAdsString}, {"AGE*2", kAdsNumeric}, {"BORN+1", kAdsDate},    {"BORN-BORN", kAdsNumeric},
      {"OK", kAdsLogical},  {"NOTE", kAdsString},   {"SEEN", kAdsTimeStamp}, {"IIF(OK,BORN,DATE())", kAdsDate}};
  for (const auto& [text, expected] : kinds) {
    int kind = 0;
    EXPECT_ADS(AdsEvalTestExpr(table, text, kind));
    EXPECT_EQ(kind, expected) << text;
  }
  // The wrong place stands in the message.
  const std::vector<std::pair<std::string, std::string>> errors = {
      {"", "The end"},
      {"AGE >", "The end"},
      {"(AGE = 1", "\")\" is missing"},
      {"AGE = 1)", "\")\""},
      {"AGES = 1", "\"AGES"},
      {"FOO(1)", "\"FOO"},
      {"NAME = 1", "differ in kind"},
      {"AGE AND OK", "true or false"},
      {"'abc", "without an end"},
      {"LEFT(NAME)", "LEFT()"},
      {"LEFT(1,1)", "LEFT()"},
      {"RECNO(1)", "RECNO()"},
      {"NAME * 2", "a number"},
      {"BORN >= CTOD('15/03/2020')", "Write it as MM/DD/YY"},
      {"BORN >= CTOD('2020-03-15')", "Write it as MM/DD/YY"},
      {"A) OR (B", "\"A"},
      {std::string(10000, '(') + "1" + std::string(10000, ')'), "too deeply"},
      {std::string(10000, '('), "too deeply"}};
  for (const auto& [text, part] : errors) {
    int kind = 0;
    EXPECT_EQ(AdsEvalTestExpr(table, text, kind), kAdsBadExpression) << text.substr(0, 50);
    EXPECT_NE(LastErrorText().find(part), std::string::npos) << LastErrorText();
  }
  // Long is not deep.
  std::string many = "AGE = 0", sum = "0";
  for (int i = 1; i < 20000; ++i) {
    many += " OR AGE = " + std::to_string(i);
    sum += "+1-1";
  }
  bool holds = false;
  EXPECT_ADS(AdsEvalLogicalExpr(table, many, holds));
  EXPECT_TRUE(holds);
  EXPECT_ADS(AdsEvalLogicalExpr(table, std::string(20001, '!') + "(" + sum + " = 1)", holds));
  EXPECT_TRUE(holds);
}

}  // namespace
}  // namespace quillbox
