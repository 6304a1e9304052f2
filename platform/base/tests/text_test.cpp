#include <gtest/gtest.h>

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/ansi_losses.h"
#include "platform/base/collation.h"
#include "platform/base/errors.h"
#include "platform/base/text_tools.h"

namespace quillbox {
namespace {

constexpr CodePage kPages[] = {CodePage::Windows1250, CodePage::Windows1251, CodePage::Windows1252,
                               CodePage::Windows1253, CodePage::Windows1254, CodePage::Windows1257,
                               CodePage::Oem437,      CodePage::Oem850,      CodePage::Oem852,
                               CodePage::Oem866};

struct WithPage {
  explicit WithPage(CodePage page) { SetProcessCodePage(page); }
  ~WithPage() { SetProcessCodePage(CodePage::Windows1252); }
};

std::string AllBytes() {
  std::string all;
  for (int i = 0; i < 256; ++i) all += static_cast<char>(i);
  return all;
}

TEST(Ansi, LettersAndCaseOfEachPage) {
  struct Case {
    CodePage page;
    const char* upper;
    const char* lower;
  };
  const Case cases[] = {
      {CodePage::Windows1252, "ABC \xC9T\xC9 \x8A\x9F 12", "abc \xE9t\xE9 \x9A\xFF 12"},
      {CodePage::Windows1250, "\xC8\xD8\xA3", "\xE8\xF8\xB3"},
      {CodePage::Windows1251, "\xCF\xD0\xA8", "\xEF\xF0\xB8"},
      {CodePage::Windows1253, "\xC1\xDF\xD9", "\xE1\xDF\xF9"},  // a letter without its capital stays
      {CodePage::Oem850, "\x90\x80", "\x82\x87"},
  };
  for (const Case& c : cases) {
    const WithPage page(c.page);
    EXPECT_EQ(AnsiLowerCase(c.upper), c.lower);
    if (c.page != CodePage::Windows1253) {
      EXPECT_EQ(AnsiUpperCase(c.lower), c.upper);
    }
  }
  EXPECT_TRUE(IsCharAlpha('\xDF') && IsCharAlpha('\xAA') && !IsCharAlpha('\xD7') && !IsCharAlpha('_') &&
              !IsCharAlpha('5'));
  EXPECT_EQ(UpperCase("\xE9"
                      "a"),
            "\xE9"
            "A");
}

TEST(Ansi, LettersAreTheSameAsTheirCapitals) {
  for (const CodePage number : kPages) {  // also a Turkish i without a dot, and a Greek s at the end
    const WithPage page(number);
    EXPECT_TRUE(SameLetters(AllBytes(), AnsiUpperCase(AllBytes()))) << static_cast<int>(number);
    EXPECT_TRUE(SameLetters(AllBytes(), AnsiLowerCase(AllBytes()))) << static_cast<int>(number);
  }
}

TEST(Ansi, EveryByteSurvivesUnicodeAndBack) {
  for (const CodePage number : kPages) {
    const WithPage page(number);
    const std::string all = AllBytes();
    EXPECT_EQ(Utf16ToAnsi(AnsiToUtf16(all)), all) << static_cast<int>(number);
    EXPECT_EQ(Utf8ToAnsi(AnsiToUtf8(all)), all) << static_cast<int>(number);
    EXPECT_TRUE(IsValidUtf8(AnsiToUtf8(all)));
  }
}

TEST(Ansi, WhatThePageLacksBecomesItsClosestForm) {
  struct Case {
    const char* utf8;
    const char* ansi;
  };
  const Case cases[] = {
      {"caf\xC3\xA9", "caf\xE9"},
      {"\xE2\x80\x9Cx\xE2\x80\x9D \xE2\x80\x94 \xE2\x82\xAC", "\x93x\x94 \x97 \x80"},
      {"\xC4\x8D\xC5\x98", "cR"},  // c with caron, R with caron
      {"\xE2\x88\x92"
       "1",
       "-1"},                                                        // minus sign
      {"\xD0\x96 \xF0\x9F\x98\x80.", "? ?."},                        // Cyrillic, and a character beyond 16 bits
      {"Mu\u0308nchen e\u0323\u0302 n\u0301", "M\xFCnchen \xEA n"},  // accents by themselves
      {"w\u0175 \u1EA1\u1EBF \u0219i \u0127", "ww ae si h"},
      {"o\uFB00er, e\uFB03cient, wa\uFB04e, don\u02BCt, GRO\u1E9E", "offer, efficient, waffle, don't, GROSS"},
      {"neigh\u200Bbour\u200Dhood\uFEFF \u2764\uFE0F \U0001F44D\U0001F3FD", "neighbourhood ? ?"},
      {"a\xC3(\xFF", "a?(?"},             // damaged
      {"\xC0\xAF\xED\xA0\x80", "?????"},  // overlong, surrogate
  };
  for (const Case& c : cases) EXPECT_EQ(Utf8ToAnsi(c.utf8), c.ansi);
  for (const std::u16string_view kept : {u"caf\u00E9 \u2014", u"\u2212\u202F1", u"u\u0308\u200B"})
    EXPECT_TRUE(KeepsInAnsi(kept));
  for (const std::u16string_view lost : {u"Dvo\u0159\u00E1k", u"\u0416", u"\U0001F600", u"r\u030C"})
    EXPECT_FALSE(KeepsInAnsi(lost));
  RefuseLossOfPasted(u"caf\u00E9");
  try {
    RefuseLossOfPasted(u"P\u00E1l\r\nErd\u0151s");
    ADD_FAILURE();
  } catch (const Exception& error) {
    EXPECT_NE(error.Message().find("the one behind \"P\xE1l  Erd\""), std::string::npos) << error.Message();
  }
  EXPECT_EQ(Utf8ToAnsi("\u65E5 \xFF", kStandInOfTexts), "\x95 \x95");
  {
    const WithPage page(CodePage::Windows1250);
    EXPECT_TRUE(KeepsInAnsi(u"\u0219i \u021Bar\u0103"));  // Romanian keyboards type the comma
  }
  {
    const WithPage page(CodePage::Windows1251);  // a decomposed letter, and one with the stress of dictionaries
    EXPECT_EQ(Utf8ToAnsi("\u0438\u0306 \u0430\u0301"), "\xE9 \xE0");
  }
  EXPECT_EQ(OemToAnsi("\x82t\x82"), "\xE9t\xE9");
  EXPECT_EQ(AnsiToOem("\xE9t\xE9"), "\x82t\x82");
  EXPECT_EQ(FromCodePage("\x91", CodePage::Oem437), "\xE6");
  EXPECT_EQ(ToCodePage("\x93x", CodePage::Oem850), "\"x");
}

TEST(Collation, OrdersSignsDigitsLettersAccentsCase) {
  std::vector<std::string> sorted = {"cote",  "c\xF4te",   "cot\xE9", "Cote", "cotes", "coud", "!!!!!!", "!z", " z",
                                     "zebra", "\xE9t\xE9", "ete",     "et",   "9x",    "10x",  "#",      "x!"};
  std::sort(sorted.begin(), sorted.end(), [](auto& a, auto& b) { return AnsiCompareStr(a, b) < 0; });
  EXPECT_EQ(sorted,
            (std::vector<std::string>{"!!!!!!", "!z", " z", "#", "10x", "9x", "cote", "Cote", "cot\xE9", "c\xF4te",
                                      "cotes", "coud", "et", "ete", "\xE9t\xE9", "x!", "zebra"}));
  EXPECT_TRUE(AnsiSameText("\xC9T\xC9", "\xE9t\xE9"));
  EXPECT_FALSE(AnsiSameText("ete", "\xE9t\xE9"));
  EXPECT_LT(AnsiCompareText("B", "c"), 0);
  EXPECT_LT(CompareText("_", "A"), 0);
  EXPECT_EQ(CompareText("AbC", "aBc"), 0);
}

// On random texts: the order is total, and a key's bytes sort as the comparison does.
TEST(Collation, KeysSortLikeTheComparison) {
  const auto sign = [](int x) { return (x > 0) - (x < 0); };
  for (const CodePage number : kPages) {
    const WithPage page(number);
    unsigned seed = 7;
    const auto random_text = [&] {
      std::string text;
      const std::string few = "aAbB\xE9\xC9\xE8!1 z\xDF";
      for (int n = (seed = seed * 1103515245 + 12345) >> 16 & 3; n >= 0; --n) {
        seed = seed * 1103515245 + 12345;
        const unsigned r = seed >> 16;
        text += r & 1 ? few[r / 2 % few.size()] : static_cast<char>(r >> 3);
      }
      return text;
    };
    for (int i = 0; i < 20000; ++i) {
      const std::string a = random_text(), b = random_text();
      ASSERT_EQ(sign(AnsiCompareStr(a, b)), sign(CollationKey(a).compare(CollationKey(b))));
      ASSERT_EQ(sign(AnsiCompareText(a, b)), sign(CollationKey(a, false).compare(CollationKey(b, false))));
      ASSERT_EQ(AnsiCompareStr(a, b) == 0, a == b);
      ASSERT_EQ(sign(AnsiCompareStr(a, b)), -sign(AnsiCompareStr(b, a)));
    }
  }
}

}  // namespace
}  // namespace quillbox
