#include <gtest/gtest.h>

#include "controls/grid/adv_util.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

TEST(Texts, TellsNumbersFromOtherTexts) {
  const std::pair<const char*, NumberType> cases[] = {
      {"-12", NumberType::Integer},     {"12-5", NumberType::Integer}, {"1,234.5", NumberType::Float},
      {"1,234,567", NumberType::Float}, {"1,2,3", NumberType::Other},  {",5", NumberType::Other},
      {"1.2.3", NumberType::Other},     {"--5", NumberType::Other},    {"", NumberType::Other},
      {"5 %", NumberType::Other},
  };
  for (const auto& [text, kind] : cases) EXPECT_EQ(NumberTypeOf(text), kind) << text;
}

TEST(Texts, FindsTheNumberInAFormattedText) {
  const std::pair<const char*, const char*> cases[] = {
      {"(1,234.50)", "-1234.50"},
      {"$ 12.5", "12.5"},
      {"12 m", "12"},
      {"USD -3", "-3"},
      {"abc", ""},
      {"", ""},
      {"-", "-"},
  };
  for (const auto& [text, number] : cases) EXPECT_EQ(ExtractNumberText(text), number) << text;
  const FormatSettings saved = Formats();
  Formats().decimal_separator = ',';
  Formats().thousand_separator = '.';
  EXPECT_EQ(ExtractNumberText("1.234,5 EUR"), "1234.5");
  Formats() = saved;
}

TEST(Texts, ReadsDatesInTheirOrder) {
  EXPECT_EQ(ParseDateDMY("3/4/05"), EncodeDate(2005, 4, 3));
  EXPECT_EQ(ParseDateMDY("3/4/05"), EncodeDate(2005, 3, 4));
  EXPECT_EQ(ParseDateDMY("3.4.98"), EncodeDate(1998, 4, 3));
  EXPECT_EQ(ParseDateDMY("3/4/1998"), EncodeDate(3898, 4, 3));  // years are always two digits
  EXPECT_EQ(ParseDateDMY("3/4"), 0);
  EXPECT_EQ(ParseDateDMY("a/4/05"), 0);
  EXPECT_THROW(ParseDateDMY("31/4/05"), EConvertError);

  const FormatSettings saved = Formats();
  TDateTime date = 0;
  Formats().short_date_format = "yyyy/mm/dd";
  EXPECT_TRUE(ParseLocaleDate("2005/4/3", date));
  EXPECT_EQ(date, EncodeDate(2005, 4, 3));
  EXPECT_FALSE(ParseLocaleDate("2005/13/3", date));
  EXPECT_FALSE(ParseLocaleDate("2005/4", date));
  Formats() = saved;

  const TDateTime end_of_january = EncodeDate(2005, 1, 31);
  EXPECT_EQ(NextDateInSeries(0, 1, 0, 31, end_of_january), EncodeDate(2005, 2, 28));
  EXPECT_EQ(NextDateInSeries(0, -1, 0, 31, end_of_january), EncodeDate(2004, 12, 31));
  EXPECT_EQ(NextDateInSeries(2, 0, 0, 730, end_of_january), EncodeDate(2007, 1, 31));
  EXPECT_EQ(NextDateInSeries(1, 1, 0, 7, end_of_january), end_of_january + 7);
}

TEST(Texts, FilterAcceptsWhatItsConditionSays) {
  struct Case {
    const char* condition;
    const char* value;
    bool accepted;
    bool case_sensitive = true;
  };
  const Case cases[] = {
      {">5 & <10", "7", true},
      {">5 & <10", "12", false},
      {">= 5", "5", true},
      {">5", "5", false},
      {"<10", "9", true},
      {">b", "c", true},
      {">b", "a", false},
      {"a*", "abc", true},
      {"!a*", "abc", false},
      {"!a*", "xbc", true},
      {"a?c", "abc", true},
      {"a?c", "ac", false},
      {"a*ab", "ab", false},
      {"a*ab", "aab", true},
      {"a*b*c", "a-b-b-cc", true},
      {"ABC", "abc", false},
      {"ABC", "abc", true, false},
      {"x | y & z", "x", false},
      {"x*| y*& *z", "xz", true},
      {"x ; y", "y", true},
      {"*x*\t& a b ^ c", "c", true},
      {">1/2/2003", "2/1/2003", true},
      {"", "", true},
      {"", "a", false},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(MatchFilter(c.condition, c.value, c.case_sensitive), c.accepted) << c.condition << " on " << c.value;
  }
  // Many "*" must not make a long text endless.
  EXPECT_FALSE(MatchFilter("*a*a*a*a*a*a*a*a*a*a*a*a*a*a*b", std::string(2000, 'a'), true));
}

TEST(Texts, KnowsMarkupAndLines) {
  const std::pair<const char*, TextKind> kinds[] = {
      {"a < b", TextKind::Plain}, {"<b>x", TextKind::Plain}, {"<B>x", TextKind::Html},
      {"x</p>", TextKind::Html},  {"=a", TextKind::Formula}, {"{\\rtf1", TextKind::RichText},
      {"", TextKind::Plain},      {"a <", TextKind::Plain},
  };
  for (const auto& [text, kind] : kinds) EXPECT_EQ(CellTextKind(text, true), kind) << text;
  EXPECT_EQ(CellTextKind("<B>x", false), TextKind::Plain);

  std::string rest = "a\r\nb\rc";
  EXPECT_EQ(TakeFirstLine(rest, true), "a");
  EXPECT_EQ(TakeFirstLine(rest, true), "b");
  EXPECT_EQ(rest, "c");
  rest = "a\r\nb";
  EXPECT_EQ(TakeFirstLine(rest, false), "a");
  EXPECT_EQ(rest, "");
  EXPECT_EQ(QuoteForCSV("a\r\nb"), "\"a\nb\"");

  TPoint cell;
  EXPECT_TRUE(ParseCellRef("r5c2", cell));
  EXPECT_EQ(cell, (TPoint{2, 5}));
  for (const char* wrong : {"X5C2", "R5", "R5CX", "RC1", "5C2R"}) EXPECT_FALSE(ParseCellRef(wrong, cell)) << wrong;
}

TEST(Texts, WritesNamesWithTheirCapitals) {
  const std::pair<const char*, const char*> cases[] = {
      {"mary mcdonald", "Mary McDonald"},
      {"henry iii", "Henry III"},
      {"o'neil", "O'Neil"},
      {"ANNE-MARIE", "Anne-Marie"},
  };
  for (const auto& [text, name] : cases) EXPECT_EQ(ProperCase(text), name);
}

}  // namespace
}  // namespace quillbox
