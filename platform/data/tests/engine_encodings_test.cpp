#include <random>

#include "platform/data/engine/text/common_runs.h"
#include "platform/data/tests/engine_fixture.h"

namespace quillbox {
namespace {

class EngineEncodings : public EngineTest {
 protected:
  void TearDown() override {
    EngineTest::TearDown();
    SetProcessCodePage(CodePage::Windows1252);
  }
  // A table of another program with `stored` in both fields, opened in its best page.
  TAdsHandle Foreign(int language, const std::string& stored, const std::string& cpg = "", int type = kAdsCdx) {
    for (const TAdsHandle old : open_) AdsCloseTable(old);
    TAdsHandle table = Create("T.DBF", "NAME,C,40,0;NOTE,M,10,0", type);
    Append(table, {stored, stored});
    AdsCloseTable(table);
    std::string bytes = ReadFile(At("T.DBF"));
    bytes[29] = static_cast<char>(language);
    SaveFile(At("T.DBF"), bytes);
    if (!cpg.empty()) SaveFile(At("T.cpg"), cpg);
    return OpenInBestPage();
  }
  TAdsHandle OpenInBestPage() {
    const TAdsHandle table = Open("T.DBF");
    CodePage page{};
    bool named = false;
    EXPECT_ADS(AdsGetTableCodePage(table, page, named));
    SetProcessCodePage(named ? page : CodePage::Windows1252);
    return table;
  }
  static std::string Notice(TAdsHandle table) {
    std::string notice;
    EXPECT_ADS(AdsGetEncodingNotice(table, notice));
    return notice;
  }
  bool FileHolds(const std::string& name, const std::string& bytes) const {
    return ReadFile(At(name)).find(bytes) != std::string::npos;
  }
};

TEST_F(EngineEncodings, TextsAreReadAsTheyWereMeant) {
  const struct {
    int language;
    std::string stored, cpg, meant;
  } cases[] = {
      {0, "Très élégant café", "", "Très élégant café"},
      {0, "Привет, мир", "", "Привет, мир"},
      {0, "Très élégant café", "850", "Très élégant café"},  // the note is older
      {0x57, "Łódź", "UTF-8\r\n", "Łódź"},
      {0, "\xA3\xF3\x64\xBC", "ISO 8859-2", "Łódź"},
      {0x08, "\x9B", "", "ø"},
      {0x24, "\x84", "", "ã"},
      {0x1C, "\x84", "", "Â"},
      {0x67, "\x8C", "", "ð"},
      {0x6B, "\xA7", "", "ğ"},
      {0x6A, "\x98", "", "α"},
      {0x04, "\x8E", "", "é"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.meant);
    const TAdsHandle table = Foreign(c.language, c.stored, c.cpg);
    EXPECT_EQ(AnsiToUtf8(Field(table, "NAME")), c.meant);
    EXPECT_EQ(AnsiToUtf8(Field(table, "NOTE")), c.meant);
    EXPECT_EQ(Notice(table), "");
    ASSERT_ADS(AdsSetFilter(table, "NAME = '" + Utf8ToAnsi(c.meant) + "'"));
    EXPECT_EQ(Sequence(table).size(), 1u);
  }
}

TEST_F(EngineEncodings, AVariableIsCalledAsItsHeadingWas) {
  const struct {
    int language;
    std::string stored, text, meant;
  } cases[] = {
      {0, "Gefällt", "schön", "Gefällt"},
      {0, "Gefällt", "plain", "Gefällt"},       // the heading alone tells the encoding
      {0, "Zufriedenä", "schön", "Zufrieden"},  // there is room for half of its last letter
      {0, "Wie sehr ä", "schön", "Wie sehr"},
      {0, "Wie\u00A0oft", "schön", "Wie oft"},
      {0, "Пол", "Привет, мир", "Пол"},
      {0, "Пол", "plain", "Пол"},
      {0x02, "Caf\x82", "plain", "Café"},
      {0x03, "Caf\xE9", "plain", "Café"},
      {0, "Caf\xE9", "plain", "Café"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.meant);
    TAdsHandle table = Foreign(c.language, c.text);
    AdsCloseTable(table);
    std::string bytes = ReadFile(At("T.DBF"));
    SaveFile(At("T.DBF"), bytes.replace(32, 10, (c.stored + std::string(10, '\0')).substr(0, 10)));
    AdsCloseTable(OpenInBestPage());
    table = Open("T.DBF");
    const std::string name = Utf8ToAnsi(c.meant);
    EXPECT_EQ(AnsiToUtf8(Field(table, name)), c.text);
    EXPECT_EQ(AnsiToUtf8(Field(table, AnsiUpperCase(name))), c.text);
    ASSERT_ADS(AdsSetFilter(table, AnsiUpperCase(name) + " <> 'x'"));
  }
}

// As spreadsheets save it: other programs take the first accent for UTF-8 as well.
TEST_F(EngineEncodings, TheFirstAccentInAPlainTableIsUtf8) {
  for (const int language : {0, 0x03}) {
    const TAdsHandle table = Foreign(language, "plain");
    CodePage page{};
    bool named = false;
    ASSERT_ADS(AdsGetTableCodePage(table, page, named));
    EXPECT_EQ(named, language != 0) << "the user's page may hold what she is going to type";
    ASSERT_ADS(AdsSetField(table, "NOTE", "caf\xE9 \x93\x80\x94"));
    ASSERT_ADS(AdsWriteRecord(table));
    EXPECT_EQ(Field(table, "NOTE"), "caf\xE9 \x93\x80\x94");
    EXPECT_EQ(FileHolds("T.FPT", "café “€”"), language == 0);
  }
}

TEST_F(EngineEncodings, WhatCannotBeShownIsTold) {
  EXPECT_NE(Notice(Foreign(0, "élève 日本")).find("lacks 4 of"), std::string::npos);
  const TAdsHandle unmarked = Foreign(0, "Tr\xE8s, CAF\xC9");
  EXPECT_EQ(Field(unmarked, "NOTE"), "Tr\xE8s, CAF\xC9");
  EXPECT_NE(Notice(unmarked).find("are read in code page 1252"), std::string::npos);
  EXPECT_EQ(Notice(Foreign(0, "Plain")), "");
  EXPECT_NE(Notice(Foreign(0x7B, "\x93\xFA")).find("932, which is not supported"), std::string::npos);
}

TEST_F(EngineEncodings, TextsInAnotherCharacterSetThanTheOthersAreTold) {
  const struct {
    std::string stored;
    bool told;
  } cases[] = {
      {"sch\x94ne", true},     {"sch”ne", true},          {"h“tel", true},         {"S├╝d", true},
      {"SÃ¼d", true},          {"the “best”ever", false}, {"├── Süd", false},      {"„Spaß“", false},
      {"MENÜ”, IRMÃ»", false}, {"Łódź, 日本", false},     {"”Kalle”s bil", false},
  };
  for (const auto& [stored, told] : cases) {
    for (const TAdsHandle old : open_) AdsCloseTable(old);
    const TAdsHandle made = Create("T.DBF", "NAME,C,40,0");
    for (const std::string& text : {std::string("Süd"), std::string("schöne"), stored}) Append(made, {text});
    AdsCloseTable(made);
    std::string bytes = ReadFile(At("T.DBF"));
    bytes[29] = 0;
    SaveFile(At("T.DBF"), bytes);
    const std::string notice = Notice(OpenInBestPage());
    EXPECT_EQ(notice.find("The first one is in case 3.") != notice.npos, told) << stored << notice;
  }
}

TEST_F(EngineEncodings, AnEditChangesOnlyWhatWasEdited) {
  const struct {
    int language;
    std::string stored, shown, edited, stored_then;
  } cases[] = {
      {0x01, "a \xB0 b \xE0\xE2 c", "a \x95 b \x95\x95 c", "x \x95 b? \x95\x95 \xE9", "x \xB0 b? \xE0\xE2 \x82"},
      {0, "éèà 日本 Łuk", "\xE9\xE8\xE0 \x95\x95 Luk", "\xFC \x95\x95 Luk!", "ü 日本 Łuk!"},
      {0, "Mu\u0308nchen, su\u200Bre \u2764\uFE0F", "M\xFCnchen, sure \x95", "Oh, M\xFCnchen, sure \x95",
       "Oh, Mu\u0308nchen, su\u200Bre \u2764\uFE0F"},
      {0, "éèà Łuk", "\xE9\xE8\xE0 Luk", "Lazy one", "Lazy one"},
  };
  for (const auto& c : cases) {
    const TAdsHandle table = Foreign(c.language, c.stored);
    for (const char* field : {"NAME", "NOTE"}) {
      EXPECT_EQ(Field(table, field), c.shown);
      ASSERT_ADS(AdsSetField(table, field, c.edited));
    }
    ASSERT_ADS(AdsWriteRecord(table));
    EXPECT_TRUE(FileHolds("T.DBF", c.stored_then) && FileHolds("T.FPT", c.stored_then)) << c.stored_then;
  }
}

// A comparison could not tell the two names, nor find a piece that was moved or doubled.
TEST_F(EngineEncodings, AnEditorSaysWhereTheCharactersWent) {
  const std::string stored = "éèà 王小明 ok, 李大华 Łuk", then = "李大华 Łuk王小明Łuk";
  const TAdsHandle table = Foreign(0, stored);
  for (const char* field : {"NAME", "NOTE"}) {
    std::string bytes;
    ASSERT_ADS(AdsGetStoredText(table, field, bytes));
    EXPECT_EQ(bytes, stored);
    ASSERT_EQ(Field(table, field), "\xE9\xE8\xE0 \x95\x95\x95 ok, \x95\x95\x95 Luk");
    ASSERT_ADS(AdsSetTextOrigins(table, {{bytes, {{12, 0, 7}, {16, 10, 3}}}, {"王小明", {{0, 7, 3}}}}));
    ASSERT_ADS(AdsSetField(table, field, "\x95\x95\x95 Luk\x95\x95\x95Luk"));
  }
  ASSERT_ADS(AdsWriteRecord(table));
  EXPECT_TRUE(FileHolds("T.DBF", then) && FileHolds("T.FPT", then));
}

TEST_F(EngineEncodings, WhatTheFileCannotHoldIsRefused) {
  TAdsHandle table = Foreign(0x01, "old");
  EXPECT_EQ(AdsSetField(table, "NAME", "5 \x80"), kAdsValueRefused);
  ASSERT_ADS(AdsSetField(table, "NOTE", "5 \x80"));
  EXPECT_EQ(AdsWriteRecord(table), kAdsValueRefused);
  table = Foreign(0, "café crème");
  EXPECT_EQ(AdsSetField(table, "NAME", std::string(21, '\xE9')), kAdsValueRefused);  // two bytes each
}

TEST_F(EngineEncodings, AFormattedTextNamesItsOwnCharacterSet) {
  const std::string start = "\r\n{\\rtf1\\ansi se\xF1or \xF1\xFB", stored = start + "}", edited = start + "!}";
  const TAdsHandle table = Foreign(0x03, stored);
  SetProcessCodePage(CodePage::Windows1250);
  EXPECT_EQ(Field(table, "NOTE"), stored);
  ASSERT_ADS(AdsSetField(table, "NOTE", edited));
  ASSERT_ADS(AdsWriteRecord(table));
  EXPECT_TRUE(FileHolds("T.FPT", edited));
}

TEST_F(EngineEncodings, ASoftLineBreakIsABlank) {
  const TAdsHandle table = Foreign(0x01, "one \x8D\ntwo\x8D\ncos\x8D", "", kAdsNtx);
  EXPECT_EQ(Field(table, "NOTE"), "one two cos\xEC");
}

TEST(CommonRuns, AreEqualPiecesInOrderAndMissNoneOfAnEdit) {
  std::mt19937 random(1);
  for (int round = 0; round < 500; ++round) {
    std::string before(random() % 30, ' '), after;
    for (char& c : before) c = static_cast<char>('a' + random() % 3);
    std::size_t kept = 0;
    for (const char c : before) {
      if (random() % 5 == 0) after += 'b';
      if (random() % 5 == 0) continue;
      after += c;
      ++kept;
    }
    const auto runs = FindCommonRuns(before, after);
    CommonRun reached{};
    for (const CommonRun& run : runs.value()) {
      ASSERT_TRUE(run.before >= reached.before && run.after >= reached.after);
      ASSERT_EQ(before.substr(run.before, run.length), after.substr(run.after, run.length));
      reached = {run.before + run.length, run.after + run.length, reached.length + run.length};
    }
    EXPECT_GE(reached.length, kept);
  }
}

}  // namespace
}  // namespace quillbox
