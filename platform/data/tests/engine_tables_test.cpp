#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <numeric>
#include <random>

#include "platform/data/tests/engine_fixture.h"

namespace quillbox {
namespace {

using Records = std::vector<std::uint32_t>;

class EngineTables : public EngineTest {
 protected:
  void Patch(const std::string& name, std::size_t place, const std::string& bytes) {
    std::string contents = ReadFile(At(name));
    contents.replace(place, bytes.size(), bytes);
    SaveFile(At(name), contents);
  }
};

TEST_F(EngineTables, OfAnotherProgramReadAsTheyAre) {
  const char* const source = std::getenv("QUILLBOX_SOURCE");
  const std::string tables = JoinPath(source ? source : ".", "../shared/data/tables");
  if (!DirectoryExists(tables)) GTEST_SKIP() << tables << " is missing";

  struct Order {
    std::string tag;
    Records records;
  };
  struct Case {
    std::string file;
    std::vector<std::vector<std::string>> cells;  // record, field, text
    std::vector<Order> orders;
  };
  const std::vector<Case> cases = {
      {"employees.dbf",
       {{"1", "EMPLOYEEID", "1"},
        {"1", "LASTNAME", "Davolio"},
        {"2", "ADDRESS", "722 Moss Bay Blvd."},
        {"3", "ADDRESS", "4726 - 11th Ave. N.E."},
        {"3", "POSTALCODE", "98105"},
        {"3", "NOTES", ""}},
       {{"PRIMARYKEY", {1, 2, 3}},
        {"DEPARTMENT", {3, 2, 1}},
        {"LASTNAME", {3, 1, 2}},
        {"EMAILNAME", {2, 1, 3}},
        {"POSTALCODE", {2, 3, 1}}}},
      {"expense categories.dbf",
       {{"1", "EXPENSECA2", "Meals"}, {"3", "EXPENSECA3", "2000"}, {"5", "EXPENSECAT", "5"}},
       {{"PRIMARYKEY", {1, 2, 3, 4, 5}}}},
      {"TEST.DBF",
       {{"1", "PRICE", "12.3456"},
        {"1", "DOUBLE", "78.9"},
        {"1", "DATETIME", "04/10/22 00:00:00"},
        {"2", "DATETIME", "10/10/22 21:04:25"},
        {"1", "DESC", "PRODUCT DESCRIPTION"},
        {"2", "DESC", "PRODUCT_DESCRIPTION"},
        {"1", "VAR_NIL", "Test value with variable length"},
        {"2", "VARBIN_NIL", "\xAA\xBB\xCC"},
        {"3", "VAR_NIL", ""},
        {"3", "VAR", "Test"},
        {"3", "ACTIVE", "F"},
        {"2", "TAX", "      19"}},
       {}}};
  AdsShowDeleted(true);
  for (const Case& c : cases) {
    SCOPED_TRACE(c.file);
    TAdsHandle table = 0;
    ASSERT_ADS(AdsOpenTable(0, JoinPath(tables, c.file), "", kAdsCdx, kAdsAnsi, 0, 1, kAdsReadOnly, table));
    open_.push_back(table);
    for (const auto& cell : c.cells) {
      ASSERT_ADS(AdsGotoRecord(table, static_cast<std::uint32_t>(std::stoi(cell[0]))));
      EXPECT_EQ(Field(table, cell[1]), cell[2]) << cell[0] << " " << cell[1];
    }
    std::vector<TAdsHandle> orders;
    ASSERT_ADS(AdsGetAllIndexes(table, orders));
    ASSERT_EQ(orders.size(), c.orders.size());
    for (const Order& expected : c.orders) {
      TAdsHandle order = 0;
      ASSERT_ADS(AdsGetIndexHandle(table, expected.tag, order));
      EXPECT_EQ(Sequence(order), expected.records) << expected.tag;
    }
  }
}

TEST_F(EngineTables, KeepEveryKindOfValue) {
  struct Case {
    std::string field;  // as created
    TAdsFieldType type;
    std::string value, stored;  // stored: what comes back
  };
  const std::vector<Case> cases = {
      {"NAME,C,12,0", kAdsString, "M\xFCller", "M\xFCller"},
      {"LONGTEXT,C,600,0", kAdsString, std::string(600, 'x'), std::string(600, 'x')},
      {"AMOUNT,N,8,2", kAdsNumeric, "-12.5", "  -12.50"},
      {"ID,N,18,0", kAdsNumeric, "123456789012345678", "123456789012345678"},
      {"DAY,D,10,0", kAdsDate, "02/29/24", "20240229"},
      {"OK,L,1,0", kAdsLogical, "T", "T"},
      {"ANSWER,M,10,0", kAdsMemo, std::string(100000, 'a') + "\r\n\x1A end",
       std::string(100000, 'a') + "\r\n\x1A end"},
  };
  const std::vector<Case> extended = {
      {"WEIGHT,DOUBLE,8,0", kAdsDouble, "0.1", "0.1"},
      {"COUNTER,INTEGER,4,0", kAdsInteger, "-70000", "-70000"},
      {"MOMENT,TIMESTAMP,8,0", kAdsTimeStamp, "12/31/99 23:59:58", "12/31/99 23:59:58"},
      {"PRICE,MONEY,8,0", kAdsCurrency, "19.99", "19.99"},
  };
  for (const bool with_extended : {false, true}) {
    std::vector<Case> fields = cases;
    if (with_extended) fields.insert(fields.end(), extended.begin(), extended.end());
    std::string list;
    for (const Case& c : fields) list += c.field + ";";
    TAdsHandle table = Create("KINDS.DBF", list);
    std::vector<std::string> values;
    for (const Case& c : fields) values.push_back(c.value);
    Append(table, values);
    Append(table, std::vector<std::string>(fields.size(), ""));
    ASSERT_ADS(AdsCloseTable(table));

    table = Open("KINDS.DBF");
    for (std::size_t i = 0; i < fields.size(); ++i) {
      SCOPED_TRACE(fields[i].field);
      const int number = static_cast<int>(i) + 1;
      int type = 0;
      ASSERT_ADS(AdsGetFieldType(table, number, type));
      EXPECT_EQ(type, fields[i].type);
      bool empty = true;
      ASSERT_ADS(AdsGotoRecord(table, 1));
      EXPECT_EQ(Field(table, number), fields[i].stored);
      ASSERT_ADS(AdsIsEmpty(table, number, empty));
      EXPECT_FALSE(empty);
      ASSERT_ADS(AdsGotoRecord(table, 2));
      ASSERT_ADS(AdsIsEmpty(table, number, empty));
      EXPECT_EQ(empty, type != kAdsDouble && type != kAdsInteger && type != kAdsCurrency);
    }
    ASSERT_ADS(AdsCloseTable(table));
  }
}

// As R writes them: the header has two bytes for its own length, for that of a record and for that of a text.
TEST_F(EngineTables, HoldMoreTextInARecordThanTheHeaderCanSay) {
  const auto save = [this](const std::string& name, const std::vector<int>& lengths, const std::string& end) {
    const int record = 1 + std::accumulate(lengths.begin(), lengths.end(), 0);
    const auto low_bytes = [](int value) {
      return std::string{static_cast<char>(value), static_cast<char>(value >> 8)};
    };
    std::string bytes = "\x03\x5F\x07\x1A" + std::string("\x02\0\0\0", 4) +
                        low_bytes(33 + 32 * static_cast<int>(lengths.size())) + low_bytes(record) +
                        std::string(20, '\0');
    for (std::size_t i = 0; i < lengths.size(); ++i) {
      std::string field = "T" + std::to_string(i);
      field.resize(11);
      bytes += field + "C" + std::string(4, '\0') + low_bytes(lengths[i]) + std::string(14, '\0');
    }
    bytes += '\r';
    for (const char* number : {"one", "two"}) {
      bytes += ' ';
      for (const int length : lengths) bytes += std::string(length - 3, '.') + number;
    }
    SaveFile(At(name), bytes + end);
  };
  for (const std::string end : {"", "\x1A"}) {
    save("LONG.DBF", {40000, 50000}, end);
    TAdsHandle table = Open("LONG.DBF");
    ASSERT_ADS(AdsGotoRecord(table, 2));
    EXPECT_EQ(Field(table, "T0"), std::string(39997, '.') + "two");
    EXPECT_EQ(Field(table, "T1"), std::string(49997, '.') + "two");
    ASSERT_ADS(AdsSetField(table, "T0", "changed"));
    ASSERT_ADS(AdsWriteRecord(table));
    ASSERT_ADS(AdsCloseTable(table));
    table = Open("LONG.DBF");
    EXPECT_EQ(Field(table, "T1"), std::string(49997, '.') + "one");
    ASSERT_ADS(AdsGotoRecord(table, 2));
    EXPECT_EQ(Field(table, "T0"), "changed");
    EXPECT_EQ(Field(table, "T1"), std::string(49997, '.') + "two");
    ASSERT_ADS(AdsCloseTable(table));

    for (const auto& [columns, length] : {std::pair{260, 254}, {2047, 5}, {2048, 5}, {2500, 40}}) {
      save("WIDE.DBF", std::vector<int>(columns, length), end);
      table = Open("WIDE.DBF");
      ASSERT_ADS(AdsGotoRecord(table, 2));
      EXPECT_EQ(Field(table, "T" + std::to_string(columns - 1)), std::string(length - 3, '.') + "two");
      ASSERT_ADS(AdsCloseTable(table));
    }

    for (const std::vector<int>& lengths : {std::vector<int>{300, 70000}, {9, 65600}}) {
      save("LONGER.DBF", lengths, end);
      EXPECT_NE(AdsOpenTable(0, At("LONGER.DBF"), "", kAdsCdx, kAdsAnsi, 0, 1, kAdsExclusive, table), kAdsOk);
      EXPECT_NE(LastErrorText().find("more than 65535 bytes"), std::string::npos) << LastErrorText();
    }
  }
}

// The data sets take values straight out of the image and put them back as bytes.
TEST_F(EngineTables, ShowARecordAsAnImage) {
  const TAdsHandle table = Create("IMAGE.DBF", "N,N,6,1;D,D,8,0;PRICE,MONEY,8,0;C,C,4,0");
  Append(table, {"2.5", "20200131", "1.25", "ab"});
  ASSERT_ADS(AdsGotoRecord(table, 1));
  int length = 0, price = 0, text = 0;
  ASSERT_ADS(AdsGetRecordLength(table, length));
  ASSERT_ADS(AdsGetFieldOffset(table, "PRICE", price));
  ASSERT_ADS(AdsGetFieldOffset(table, "C", text));
  std::string image(static_cast<std::size_t>(length), '?');
  ASSERT_ADS(AdsGetRecord(table, image));
  EXPECT_EQ(image.substr(0, 15), "    2.520200131");
  double amount = 0;
  std::memcpy(&amount, image.data() + price, sizeof amount);
  EXPECT_EQ(amount, 1.25);
  EXPECT_EQ(image.substr(static_cast<std::size_t>(text)), "ab  ");

  amount = 7.5;
  ASSERT_ADS(AdsSetFieldRaw(table, "PRICE", {reinterpret_cast<const char*>(&amount), sizeof amount}));
  ASSERT_ADS(AdsSetFieldRaw(table, "N", "  -1.0"));
  ASSERT_ADS(AdsWriteRecord(table));
  EXPECT_EQ(Field(table, "PRICE"), "7.5");
  EXPECT_EQ(Field(table, "N"), "  -1.0");
}

TEST_F(EngineTables, ChangeARecordWhollyOrNotAtAll) {
  const TAdsHandle table = Create("EDIT.DBF", "NAME,C,10,0;AGE,N,3,0;NOTE,M,10,0");
  Append(table, {"Ann", "30", "first"});
  Append(table, {"Bob", "40", "second"});

  ASSERT_ADS(AdsGotoRecord(table, 1));
  ASSERT_ADS(AdsSetField(table, "NAME", "Eve"));
  EXPECT_EQ(AdsSetField(table, "AGE", "1000"), kAdsValueRefused);
  EXPECT_NE(LastErrorText().find("column \"AGE\""), std::string::npos);
  ASSERT_ADS(AdsGotoRecord(table, 2));  // leaves the change behind
  ASSERT_ADS(AdsGotoRecord(table, 1));
  EXPECT_EQ(Field(table, "NAME"), "Ann");
  EXPECT_EQ(AdsCancelUpdate(table), kAdsNothingToCancel);

  // A new record waits under its number until it is written or dropped.
  ASSERT_ADS(AdsAppendRecord(table));
  EXPECT_EQ(Record(table), 3u);
  ASSERT_ADS(AdsSetField(table, "NOTE", "third"));
  ASSERT_ADS(AdsGotoRecord(table, 1));
  ASSERT_ADS(AdsGotoRecord(table, 3));
  EXPECT_EQ(Field(table, "NOTE"), "third");
  ASSERT_ADS(AdsCancelUpdate(table));
  std::uint32_t count = 0;
  ASSERT_ADS(AdsGetRecordCount(table, kAdsIgnoreFilters, count));
  EXPECT_EQ(count, 2u);
  EXPECT_EQ(AdsGotoRecord(table, 3), kAdsRecordUnreachable);

  ASSERT_ADS(AdsGotoRecord(table, 1));
  ASSERT_ADS(AdsDeleteRecord(table));
  EXPECT_EQ(Sequence(table), Records{2});
  ASSERT_ADS(AdsGotoRecord(table, 1));
  bool visible = true;
  ASSERT_ADS(AdsIsRecordVisible(table, visible));
  EXPECT_FALSE(visible);
}

TEST_F(EngineTables, MoveAndCount) {
  const TAdsHandle table = Create("MOVE.DBF", "N,N,4,0");
  const auto ends = [&] {
    bool bof = false, eof = false;
    EXPECT_ADS(AdsAtBOF(table, bof));
    EXPECT_ADS(AdsAtEOF(table, eof));
    return std::string(bof ? "B" : "") + (eof ? "E" : "");
  };
  ASSERT_ADS(AdsGotoTop(table));
  EXPECT_EQ(ends(), "BE");
  for (int i = 1; i <= 9; ++i) Append(table, {std::to_string(i)});
  ASSERT_ADS(AdsGotoRecord(table, 5));
  ASSERT_ADS(AdsDeleteRecord(table));
  const TAdsHandle odd = CreateOrder(table, "ODD.IDX", "ODD", "-N", "N/2 <> INT(N/2)");  // 9 7 5 3 1

  struct Step {
    char move;  // to before the first, on, back, to the last
    std::uint32_t record;
    std::string ends;
  };
  for (const TAdsHandle order : {table, odd}) {
    const bool natural = order == table;
    const std::uint32_t first = natural ? 1 : 9, second = natural ? 2 : 7, last = natural ? 9 : 1;
    for (const Step& step : {Step{'0', 0, "B"},
                             {'+', first, ""},
                             {'-', 0, "B"},
                             {'+', first, ""},
                             {'+', second, ""},
                             {'$', last, ""}}) {
      ASSERT_ADS(step.move == '0'   ? AdsGotoBOF(order)
                 : step.move == '$' ? AdsGotoBottom(order)
                                    : AdsSkip(order, step.move == '+' ? 1 : -1));
      EXPECT_EQ(Record(table), step.record) << step.move;
      EXPECT_EQ(ends(), step.ends) << step.move;
    }
    ASSERT_ADS(AdsSkip(order, 3));
    EXPECT_EQ(ends(), "E");
    ASSERT_ADS(AdsSkip(order, -2));
    EXPECT_EQ(Record(table), natural ? 8u : 3u);
  }
  // From a record that the order hides, the next one is its neighbour.
  ASSERT_ADS(AdsGotoRecord(table, 4));
  ASSERT_ADS(AdsSkip(odd, 1));
  EXPECT_EQ(Record(table), 3u);

  ASSERT_ADS(AdsSetFilter(table, "N >= 3"));
  struct Count {
    TAdsHandle handle;
    int mode;
    std::uint32_t count;
  };
  for (const Count& c :
       {Count{table, 1, 6}, {table, 2, 9}, {table, 3, 9}, {odd, 1, 3}, {odd, 2, 5}, {odd, 2 + 4, 5}}) {
    std::uint32_t count = 0;
    ASSERT_ADS(AdsGetRecordCount(c.handle, c.mode, count));
    EXPECT_EQ(count, c.count) << c.mode;
  }
  std::uint32_t place = 0;
  ASSERT_ADS(AdsGotoRecord(table, 3));
  ASSERT_ADS(AdsGetKeyNum(odd, kAdsIgnoreFilters, place));
  EXPECT_EQ(place, 4u);
  ASSERT_ADS(AdsGetKeyNum(odd, kAdsRespectFilters, place));
  EXPECT_EQ(place, 3u);
  ASSERT_ADS(AdsSetFilter(table, "N > 100"));
  ASSERT_ADS(AdsGotoTop(odd));
  EXPECT_EQ(ends(), "BE");
}

TEST_F(EngineTables, FindAPlaceByItsShareOfTheWay) {
  const TAdsHandle table = Create("SHARE.DBF", "N,N,4,0");
  for (std::uint32_t count = 1; count <= 150; ++count) {
    Append(table, {"1"});
    for (std::uint32_t place = 1; place <= count; ++place) {
      ASSERT_ADS(AdsSetRelKeyPos(table, static_cast<double>(place) / count));
      ASSERT_EQ(Record(table), place) << count;
      double share = 0;
      ASSERT_ADS(AdsGetRelKeyPos(table, share));
      ASSERT_EQ(static_cast<std::uint32_t>(count * share), place) << count;
    }
  }
}

TEST_F(EngineTables, AreReadInTheirOwnCodePage) {
  TAdsHandle table = Create("PAGE.DBF", "NAME,C,8,0;NOTE,M,10,0");
  Append(table, {"zzz", "b"});
  Append(table, {"abc", "b"});
  ASSERT_ADS(AdsCloseTable(table));
  Patch("PAGE.DBF", 29, "\x02");  // page 850: 0x81 is a small u with two dots, 0x9A the capital
  std::string header = ReadFile(At("PAGE.DBF")).substr(8, 2);
  const std::size_t first = static_cast<unsigned char>(header[0]) + 256u * static_cast<unsigned char>(header[1]);
  Patch("PAGE.DBF", first + 1,
        "\x81"
        "ber");

  table = Open("PAGE.DBF");
  EXPECT_EQ(Field(table, "NAME"),
            "\xFC"
            "ber");
  bool holds = false;
  ASSERT_ADS(AdsEvalLogicalExpr(table,
                                "UPPER(NAME) = '\xDC"
                                "BER'",
                                holds));
  EXPECT_TRUE(holds);
  ASSERT_ADS(AdsGotoRecord(table, 2));
  ASSERT_ADS(AdsSetField(table, "NAME",
                         "\xDC"
                         "ber"));
  ASSERT_ADS(AdsSetField(table, "NOTE",
                         "gr\xFC\xDF"
                         "e"));
  ASSERT_ADS(AdsWriteRecord(table));
  EXPECT_EQ(Field(table, "NOTE"),
            "gr\xFC\xDF"
            "e");
  EXPECT_NE(ReadFile(At("PAGE.DBF"))
                .find("\x9A"
                      "ber"),
            std::string::npos);
  EXPECT_NE(ReadFile(At("PAGE.FPT"))
                .find("gr\x81\xE1"
                      "e"),
            std::string::npos);
  const TAdsHandle names = CreateOrder(table, "", "NAMES", "NAME", "", kAdsCompound);
  bool found = false;
  ASSERT_ADS(AdsSeek(names, "\xDC", kAdsStringKey, false, found));
  EXPECT_TRUE(found);
  EXPECT_EQ(Record(table), 2u);
  CodePage page{};
  bool named = false;
  ASSERT_ADS(AdsGetTableCodePage(table, page, named));
  EXPECT_TRUE(named && page == CodePage::Windows1252);
}

TEST_F(EngineTables, OldMemoFilesAreReadAndWritten) {
  const TAdsHandle table = Create("OLD.DBF", "NOTE,M,10,0", kAdsNtx);
  EXPECT_TRUE(FileExists(At("OLD.DBT")));
  const std::string text(1500, 'n');
  Append(table, {text});
  Append(table, {"short"});
  EXPECT_EQ(Field(table, "NOTE"), "short");
  ASSERT_ADS(AdsGotoRecord(table, 1));
  EXPECT_EQ(Field(table, "NOTE"), text);
  ASSERT_ADS(AdsSetField(table, "NOTE", "cut\x1Ahere"));
  EXPECT_EQ(AdsWriteRecord(table), kAdsValueRefused);
  ASSERT_ADS(AdsCancelUpdate(table));
  EXPECT_EQ(Field(table, "NOTE"), text);
}

// Names are taken out of answers before a study is passed on.
TEST_F(EngineTables, ATextThatWasReplacedIsGoneUnlessAnotherRecordNamesIt) {
  constexpr int kRecords = 12;
  constexpr char kOld = '\x83', kPlain = '\x8B';  // the two kinds of .DBT
  std::mt19937 random(11);
  for (const char version : {'\0', kOld, kPlain}) {
    const std::string name = "NAMES" + std::to_string(static_cast<unsigned char>(version)) + ".DBF";
    int texts_so_far = 0;
    const auto new_text = [&] {
      return random() % 8 == 0 ? ""
                               : "<" + std::to_string(++texts_so_far) + ">" + std::string(random() % 1500, '.');
    };
    TAdsHandle table = Create(name, "NOTE,M,10,0;MORE,M,10,0", version ? kAdsNtx : kAdsCdx);
    ASSERT_ADS(AdsCloseTable(table));
    if (version) Patch(name, 0, {version});
    std::vector<std::string> texts;
    table = Open(name);
    for (int i = 0; i < kRecords; ++i) {
      const bool is_copy = i == 3 || i == 5 || i == 6;
      texts.push_back(is_copy ? "" : "<" + std::to_string(++texts_so_far) + ">");
      Append(table, {texts.back(), "more"});
    }
    ASSERT_ADS(AdsCloseTable(table));
    // Some programs copy a record with the place of its text.
    const std::string bytes = ReadFile(At(name));
    const std::size_t records = static_cast<unsigned char>(bytes[8]) + 256u * static_cast<unsigned char>(bytes[9]);
    for (const int copy : {3, 5, 6}) {
      Patch(name, records + copy * 21 + 1, bytes.substr(records + 2 * 21 + 1, 10));
      texts[copy] = texts[2];
    }
    table = Open(name);
    for (int round = 0; round < 60; ++round) {
      const std::size_t record = random() % kRecords;
      ASSERT_ADS(AdsGotoRecord(table, static_cast<std::uint32_t>(record) + 1));
      ASSERT_ADS(AdsSetField(table, "NOTE", texts[record] = new_text()));
      ASSERT_ADS(AdsWriteRecord(table));
      bool alone = false;
      if (random() % 3 == 0) continue;
      ASSERT_ADS(AdsSettleChanges(table, alone));
      EXPECT_TRUE(alone);
      const std::string in_file = ReadFile(ChangeFileExt(At(name), version ? ".DBT" : ".FPT"));
      for (int i = 0; i < kRecords; ++i) {
        ASSERT_ADS(AdsGotoRecord(table, static_cast<std::uint32_t>(i) + 1));
        ASSERT_EQ(Field(table, "NOTE"), texts[i]) << round;
        ASSERT_EQ(Field(table, "MORE"), "more") << round;
      }
      for (int i = 1; i <= texts_so_far; ++i) {
        const std::string mark = "<" + std::to_string(i) + ">";
        const bool named = std::ranges::any_of(texts, [&](const std::string& t) { return t.starts_with(mark); });
        ASSERT_EQ(in_file.find(mark) != in_file.npos, named) << mark << " after round " << round;
      }
    }
    ASSERT_ADS(AdsCloseTable(table));
  }
}

// One of them comes from Windows, the other has been saved beside it.
TEST_F(EngineTables, WhoseEndingsDifferInLetterCaseHaveTheirOwnTexts) {
  for (const char* name : {"S.DBF", "new.dbf"}) {
    const TAdsHandle table = Create(name, "NOTE,M,10,0");
    Append(table, {name});
    ASSERT_ADS(AdsCloseTable(table));
  }
  for (const std::string ending : {".dbf", ".fpt"})
    std::filesystem::rename(NameToSystem(At("new" + ending)), At("S" + ending));
  const auto text_of = [this](const std::string& name) {
    const TAdsHandle table = Open(name);
    const std::string text = Field(table, "NOTE");
    EXPECT_ADS(AdsCloseTable(table));
    return text;
  };
  EXPECT_EQ(text_of("S.dbf"), "new.dbf");
  EXPECT_EQ(text_of("S.DBF"), "S.DBF");
}

TEST_F(EngineTables, TransactionsAreTakenBack) {
  TAdsHandle connection = 0, table = 0;
  ASSERT_ADS(AdsCloseTable(Create("BANK.DBF", "NAME,C,5,0;SUM,N,5,0")));
  ASSERT_ADS(AdsConnect(folder, connection));
  ASSERT_ADS(AdsOpenTable(connection, "BANK", "", kAdsCdx, kAdsAnsi, 0, 1, kAdsExclusive, table));
  const TAdsHandle sums = CreateOrder(table, "", "SUMS", "SUM", "", kAdsCompound);
  Append(table, {"a", "3"});
  Append(table, {"b", "2"});
  for (const bool keep : {false, true}) {
    ASSERT_ADS(AdsBeginTransaction(connection));
    Append(table, {"c", "1"});
    ASSERT_ADS(AdsGotoRecord(table, 1));
    ASSERT_ADS(AdsSetField(table, "SUM", "0"));
    ASSERT_ADS(AdsWriteRecord(table));
    ASSERT_ADS(keep ? AdsCommitTransaction(connection) : AdsRollbackTransaction(connection));
    EXPECT_EQ(Sequence(sums), keep ? (Records{1, 3, 2}) : (Records{2, 1}));
  }
  ASSERT_ADS(AdsDisconnect(connection));
  int count = -1;
  ASSERT_ADS(AdsGetNumOpenTables(count));
  EXPECT_EQ(count, 0);
}

}  // namespace
}  // namespace quillbox
