#include <algorithm>
#include <map>
#include <random>

#include "platform/data/tests/engine_fixture.h"

namespace quillbox {
namespace {

using Records = std::vector<std::uint32_t>;

class EngineOrders : public EngineTest {};

// Thousands of changes in every manner, against plain sorted lists.
TEST_F(EngineOrders, FollowEveryChange) {
  struct Row {
    std::string word;
    int number;
    std::string text;  // hardly two keys of it fit into one page
    bool deleted = false;
  };
  std::vector<Row> rows;
  std::mt19937 random(7);
  const auto word = [&] {
    static const char* const kParts[] = {"", "a", "b", "ab", "\xE9", "z", "the", "A"};
    return std::string(kParts[random() % 8]) + kParts[random() % 8] +
           (random() % 3 ? "" : std::to_string(random() % 500));
  };

  const auto text = [&] {
    std::string letters(235, ' ');
    for (char& c : letters) c = static_cast<char>('a' + random() % 3);
    return letters;
  };

  TAdsHandle table = Create("MODEL.DBF", "WORD,C,30,0;NUMBER,N,6,0;TEXT,C,240,0");
  const auto append = [&] {
    rows.push_back({word(), static_cast<int>(random() % 100) - 50, text()});
    Append(table, {rows.back().word, std::to_string(rows.back().number), rows.back().text});
  };
  for (int i = 0; i < 300; ++i) append();
  CreateOrder(table, "", "WORDS", "WORD", "", kAdsCompound);
  CreateOrder(table, "", "NUMBERS", "NUMBER", "!DELETED()", kAdsCompound);
  CreateOrder(table, "", "TEXTS", "TEXT", "", kAdsCompound);
  CreateOrder(table, "", "DOWN", "NUMBER", "", kAdsCompound | kAdsDescending);
  CreateOrder(table, "SINGLE.IDX", "SINGLE", "RECNO()", "NUMBER > 0");
  AdsShowDeleted(true);

  const auto expected = [&](auto less, auto filter) {
    Records records;
    for (std::uint32_t i = 1; i <= rows.size(); ++i)
      if (filter(rows[i - 1])) records.push_back(i);
    std::stable_sort(records.begin(), records.end(),
                     [&](std::uint32_t a, std::uint32_t b) { return less(rows[a - 1], rows[b - 1]); });
    return records;
  };
  const auto check = [&] {
    const auto all = [](const Row&) { return true; };
    const auto order = [&](const char* tag) {
      TAdsHandle handle = 0;
      EXPECT_ADS(AdsGetIndexHandle(table, tag, handle));
      return Sequence(handle);
    };
    const auto padded = [](const Row& row) { return row.word + std::string(30 - row.word.size(), ' '); };
    ASSERT_EQ(order("WORDS"), expected([&](const Row& a, const Row& b) { return padded(a) < padded(b); }, all));
    ASSERT_EQ(order("TEXTS"), expected([](const Row& a, const Row& b) { return a.text < b.text; }, all));
    ASSERT_EQ(order("NUMBERS"), expected([](const Row& a, const Row& b) { return a.number < b.number; },
                                         [](const Row& row) { return !row.deleted; }));
    Records down = expected([](const Row& a, const Row& b) { return a.number < b.number; }, all);
    std::reverse(down.begin(), down.end());
    ASSERT_EQ(order("DOWN"), down);
    ASSERT_EQ(order("SINGLE"), expected([](const Row&, const Row&) { return false; },
                                        [](const Row& row) { return row.number > 0; }));
  };

  for (int round = 0; round < 12; ++round) {
    for (int i = 0; i < 400; ++i) {
      const std::uint32_t record = static_cast<std::uint32_t>(random() % rows.size()) + 1;
      switch (random() % 8) {
        case 0:
        case 1:
        case 2: append(); break;
        case 3:
          ASSERT_ADS(AdsGotoRecord(table, record));
          ASSERT_ADS(AdsDeleteRecord(table));
          rows[record - 1].deleted = true;
          break;
        case 4:
          ASSERT_ADS(AdsGotoRecord(table, record));
          ASSERT_ADS(AdsSetField(table, "WORD", "never written"));
          ASSERT_ADS(AdsCancelUpdate(table));
          break;
        default:
          ASSERT_ADS(AdsGotoRecord(table, record));
          rows[record - 1].word = word();
          ASSERT_ADS(AdsSetField(table, "WORD", rows[record - 1].word));
          rows[record - 1].number = static_cast<int>(random() % 100) - 50;
          ASSERT_ADS(AdsSetField(table, "NUMBER", std::to_string(rows[record - 1].number)));
          rows[record - 1].text = text();
          ASSERT_ADS(AdsSetField(table, "TEXT", rows[record - 1].text));
          ASSERT_ADS(AdsWriteRecord(table));
      }
    }
    if (round % 3 == 2) {  // what lies on disk says the same
      ASSERT_ADS(AdsCloseTable(table));
      table = Open("MODEL.DBF");
      std::vector<TAdsHandle> orders;
      ASSERT_ADS(AdsOpenIndex(table, "SINGLE.IDX", orders));
    }
    ASSERT_NO_FATAL_FAILURE(check()) << "round " << round;
  }
}

TEST_F(EngineOrders, KeepWhatOthersPutIntoTheFile) {
  TAdsHandle table = Create("CASES.DBF", "WORD,C,6,0;AGE,N,3,0");
  for (const auto& row :
       std::vector<std::vector<std::string>>{{"pear", "30"}, {"apple", "20"}, {"fig", "40"}, {"apple", "10"}})
    Append(table, row);
  for (int i = 0; i < 40; ++i)  // more than one page of names
    CreateOrder(table, "", "OTHER" + std::to_string(i), i % 2 ? "AGE" : "WORD+STR(AGE,3)", "", kAdsCompound);
  const std::string condition = "(age > 15) .AND. !deleted()";
  CreateOrder(table, "", "cases of interviews", "RECNO()", condition, kAdsCompound);
  CreateOrder(table, "", "cases of interviews", "RECNO()", condition + " ", kAdsCompound);  // in its place
  ASSERT_ADS(AdsCloseTable(table));

  table = Open("CASES.DBF");
  int count = 0;
  ASSERT_ADS(AdsGetNumIndexes(table, count));
  EXPECT_EQ(count, 41);
  TAdsHandle order = 0;
  std::string text;
  ASSERT_ADS(AdsGetIndexHandle(table, "Cases of Interviews", order));
  EXPECT_EQ(Sequence(order), (Records{1, 2, 3}));
  ASSERT_ADS(AdsGetIndexCondition(order, text));
  EXPECT_EQ(text, condition + " ");
  ASSERT_ADS(AdsGetIndexHandle(table, "OTHER38", order));
  EXPECT_EQ(Sequence(order), (Records{4, 2, 3, 1}));
  ASSERT_ADS(AdsGetIndexHandle(table, "OTHER39", order));
  EXPECT_EQ(Sequence(order), (Records{4, 2, 1, 3}));

  const TAdsHandle single = CreateOrder(table, "ONE.IDX", "ONE", "AGE");
  EXPECT_EQ(CreateOrder(table, "ONE.IDX", "TWO", "WORD", "AGE > 10"), single);  // only one has room there
  EXPECT_EQ(Sequence(single), (Records{2, 3, 1}));
  ASSERT_ADS(AdsCloseIndex(single));
  EXPECT_EQ(AdsCreateIndex61(table, "", "LONG", "AGE", "AGE = 1" + std::string(510, ' '), "", kAdsCompound, 512),
            kAdsBadArgument);
  EXPECT_EQ(AdsCreateIndex61(table, "", "BAD", "AGE", "AGE = ", "", kAdsCompound, 512), kAdsBadExpression);
  ASSERT_ADS(AdsGetNumIndexes(table, count));
  EXPECT_EQ(count, 41);
}

// A condition may use a function that only the other program has.
TEST_F(EngineOrders, OfUnknownRulesLeadThroughTheTable) {
  TAdsHandle table = Create("CASES.DBF", "AGE,N,3,0");
  for (const char* age : {"10", "40", "30"}) Append(table, {age});
  CreateOrder(table, "CASES.IDX", "CASES", "AGE", "ABS(AGE) > 20");
  ASSERT_ADS(AdsCloseTable(table));
  std::string index = ReadFile(At("CASES.IDX"));
  index.replace(index.find("ABS"), 3, "XYZ");
  SaveFile(At("CASES.IDX"), index);

  table = Open("CASES.DBF");
  std::vector<TAdsHandle> orders;
  ASSERT_ADS(AdsOpenIndex(table, "CASES.IDX", orders));
  EXPECT_EQ(Sequence(orders.at(0)), (Records{3, 2}));
  ASSERT_ADS(AdsGotoRecord(table, 1));
  ASSERT_ADS(AdsSkip(orders.at(0), 1));
  EXPECT_EQ(Record(table), 3u);
  ASSERT_ADS(AdsSetField(table, "AGE", "50"));
  EXPECT_EQ(AdsWriteRecord(table), kAdsUnsupported);  // nobody could keep the index true
  EXPECT_EQ(ReadFile(At("CASES.IDX")), index);
}

// The program closes all indexes, creates one and takes number 1.
TEST_F(EngineOrders, AreNumberedAsTheyWereAskedFor) {
  const TAdsHandle table = Create("N.DBF", "A,N,3,0");
  Append(table, {"1"});
  CreateOrder(table, "", "FIRST", "A", "", kAdsCompound);
  CreateOrder(table, "", "SECOND", "-A", "", kAdsCompound);
  for (const auto& [file, tag] : std::vector<std::pair<std::string, std::string>>{
           {"N.CDX", "MAIN"}, {"HOST.IDX", "MAIN"}, {"HOST.CDX", "N"}, {"N.CDX", "MAIN"}}) {
    ASSERT_ADS(AdsCloseAllIndexes(table));
    CreateOrder(table, At(file), tag, "RECNO()", "!DELETED()");
    TAdsHandle order = 0;
    std::string name;
    ASSERT_ADS(AdsGetIndexHandleByOrder(table, 1, order));
    ASSERT_ADS(AdsGetIndexName(order, name));
    EXPECT_EQ(name, tag);
    ASSERT_ADS(AdsGetIndexFilename(order, 2, name));
    EXPECT_EQ(name, file);
    ASSERT_ADS(AdsGetIndexHandle(table, "SECOND", order));  // the table's own stay and follow it
  }
}

TEST_F(EngineOrders, HoldOnlyTheKeysThatAProgramAdds) {
  for (const char* fields : {"A,N,3,0", "A,N,3,0;D,DOUBLE,8,0"}) {
    TAdsHandle table = Create("CUSTOM.DBF", fields);
    for (int i = 1; i <= 200; ++i) Append(table, {std::to_string(i)});
    TAdsHandle order = CreateOrder(table, "FILTER.IDX", "MAIN", "RECNO()", "", kAdsCustom);
    EXPECT_TRUE(Sequence(order).empty());
    Records expected;
    for (std::uint32_t i = 200; i > 0; i -= 4) {
      ASSERT_ADS(AdsGotoRecord(table, i));
      ASSERT_ADS(AdsGetIndexHandle(table, "MAIN", order));
      ASSERT_ADS(AdsAddCustomKey(order));
      expected.insert(expected.begin(), i);
    }
    Append(table, {"7"});
    ASSERT_ADS(AdsCloseTable(table));
    table = Open("CUSTOM.DBF");
    std::vector<TAdsHandle> orders;
    ASSERT_ADS(AdsOpenIndex(table, "FILTER.IDX", orders));
    ASSERT_EQ(orders.size(), 1u);
    bool custom = false;
    ASSERT_ADS(AdsIsIndexCustom(orders[0], custom));
    EXPECT_TRUE(custom);
    EXPECT_EQ(Sequence(orders[0]), expected);
    ASSERT_ADS(AdsCloseTable(table));
  }
}

TEST_F(EngineOrders, FindKeysAndRanges) {
  const TAdsHandle table = Create("KEYS.DBF", "TOWN,C,5,0;AGE,N,3,0;DAY,D,8,0");
  const std::vector<std::vector<std::string>> rows = {{"Rome", "-5", "20200101"},  {"Bonn", "7", ""},
                                                      {"Ro", "0", "19991231"},     {"Bonn", "-7", "20200102"},
                                                      {"Oslo", "100", "20191231"}, {"Rom", "7", "20200101"}};
  for (const auto& row : rows) Append(table, row);
  const std::map<std::string, TAdsHandle> orders = {
      {"TOWN", CreateOrder(table, "", "TOWN", "TOWN", "", kAdsCompound)},
      {"AGE", CreateOrder(table, "", "AGE", "AGE", "", kAdsCompound)},
      {"DOWN", CreateOrder(table, "", "DOWN", "AGE", "", kAdsCompound | kAdsDescending)},
      {"DAY", CreateOrder(table, "", "DAY", "DAY", "", kAdsCompound)},
      {"BOTH", CreateOrder(table, "", "BOTH", "TOWN + STR(AGE,3)", "", kAdsCompound)}};

  struct Range {
    std::string order;
    const char *top, *bottom;  // null: open
    Records records;
  };
  for (const Range& c : {Range{"TOWN", "Ro", "Ro", {3, 6, 1}},
                         {"TOWN", "C", nullptr, {5, 3, 6, 1}},
                         {"TOWN", nullptr, "Oslo", {2, 4, 5}},
                         {"AGE", "-5", "7", {1, 3, 2, 6}},
                         {"AGE", "101", nullptr, {}},
                         {"DOWN", "7", "-5", {6, 2, 3, 1}},
                         {"DAY", "01/01/20", "01/01/20", {1, 6}},
                         {"DAY", nullptr, "12/31/99", {2, 3}},
                         {"BOTH", "Bonn ", "Bonn ", {2, 4}}}) {
    const TAdsHandle order = orders.at(c.order);
    if (c.top) {
      ASSERT_ADS(AdsSetScope(order, kAdsTop, c.top, kAdsStringKey));
    }
    if (c.bottom) {
      ASSERT_ADS(AdsSetScope(order, kAdsBottom, c.bottom, kAdsStringKey));
    }
    EXPECT_EQ(Sequence(order), c.records) << c.order;
    std::uint32_t count = 0;
    ASSERT_ADS(AdsGetKeyCount(order, kAdsRespectScopes, count));
    EXPECT_EQ(count, c.records.size());
    ASSERT_ADS(AdsClearAllScopes(table));
  }
  std::string key;
  EXPECT_EQ(AdsGetScope(orders.at("AGE"), kAdsTop, key), kAdsNoScope);

  // A key built from fields, whole or as a beginning.
  const auto seek = [&](const char* name, auto fill, bool soft) {
    const TAdsHandle order = orders.at(name);
    EXPECT_ADS(AdsInitRawKey(order));
    fill(order);
    EXPECT_ADS(AdsBuildRawKey(order, key));
    bool found = false;
    EXPECT_ADS(AdsSeek(order, key, kAdsRawKey, soft, found));
    return std::pair(found, Record(table));
  };
  EXPECT_EQ(seek(
                "TOWN", [](TAdsHandle o) { AdsSetField(o, "TOWN", "Rom"); }, true),
            std::pair(true, 6u));
  EXPECT_EQ(seek(
                "TOWN", [](TAdsHandle o) { AdsSetField(o, "TOWN", "Ro   "); }, true),
            std::pair(true, 3u));
  EXPECT_EQ(seek(
                "TOWN", [](TAdsHandle o) { AdsSetField(o, "TOWN", "Rz"); }, true),
            std::pair(false, 0u));
  EXPECT_EQ(seek(
                "TOWN", [](TAdsHandle o) { AdsSetField(o, "TOWN", "C"); }, true),
            std::pair(false, 5u));
  EXPECT_EQ(seek(
                "TOWN", [](TAdsHandle o) { AdsSetField(o, "TOWN", "C"); }, false),
            std::pair(false, 0u));
  EXPECT_EQ(seek(
                "AGE", [](TAdsHandle o) { AdsSetFieldRaw(o, "AGE", " -7"); }, true),
            std::pair(true, 4u));
  EXPECT_EQ(seek(
                "DAY", [](TAdsHandle o) { AdsSetEmpty(o, "DAY"); }, true),
            std::pair(true, 2u));
  ASSERT_ADS(AdsSetFilter(table, "AGE <> 7"));
  EXPECT_EQ(seek(
                "TOWN", [](TAdsHandle o) { AdsSetField(o, "TOWN", "Rom"); }, true),
            std::pair(true, 1u));
}

// Somebody changed the table while its index was closed.
TEST_F(EngineOrders, AreMadeAnewWhenTheyNoLongerFit) {
  TAdsHandle table = Create("STALE.DBF", "A,C,3,0;AGE,N,3,0");
  for (const char* word : {"b", "c", "d"}) Append(table, {word, "20"});
  CreateOrder(table, "WORDS.IDX", "WORDS", "A");
  CreateOrder(table, "CASES.IDX", "CASES", "RECNO()", "AGE > 18 AND !DELETED()");
  ASSERT_ADS(AdsCloseTable(table));
  const auto open_and_check = [&](const Records& words, const Records& cases) {
    table = Open("STALE.DBF");
    std::vector<TAdsHandle> orders;
    ASSERT_ADS(AdsOpenIndex(table, "WORDS.IDX", orders));
    EXPECT_EQ(Sequence(orders.at(0)), words);
    ASSERT_ADS(AdsOpenIndex(table, "CASES.IDX", orders));
    EXPECT_EQ(Sequence(orders.at(0)), cases);
    ASSERT_ADS(AdsCloseTable(table));
  };
  table = Open("STALE.DBF");
  Append(table, {"a", "30"});
  ASSERT_ADS(AdsCloseTable(table));
  open_and_check({4, 1, 2, 3}, {1, 2, 3, 4});
  table = Open("STALE.DBF");  // as many records as before
  ASSERT_ADS(AdsGotoRecord(table, 1));
  ASSERT_ADS(AdsSetField(table, "A", "z"));
  ASSERT_ADS(AdsSetField(table, "AGE", "10"));
  ASSERT_ADS(AdsWriteRecord(table));
  ASSERT_ADS(AdsGotoRecord(table, 2));
  ASSERT_ADS(AdsDeleteRecord(table));
  ASSERT_ADS(AdsCloseTable(table));
  AdsShowDeleted(true);
  open_and_check({4, 2, 3, 1}, {3, 4});

  // The index of another table leads through this one, but is not taken from that one.
  const std::string words = ReadFile(At("WORDS.IDX"));
  table = Create("OTHER.DBF", "A,C,3,0");
  for (const char* word : {"y", "x"}) Append(table, {word});
  std::vector<TAdsHandle> orders;
  ASSERT_ADS(AdsOpenIndex(table, "WORDS.IDX", orders));
  EXPECT_EQ(Sequence(orders.at(0)), (Records{2, 1}));
  EXPECT_EQ(ReadFile(At("WORDS.IDX")), words);
  ASSERT_ADS(AdsCloseTable(table));

  // Nor is the index of the same name written over.
  table = Open("STALE.DBF");
  CreateOrder(table, "STALE.IDX", "STALE", "A");
  ASSERT_ADS(AdsCloseTable(table));
  SaveFile(At("STALE.IDX"), words);
  table = Open("STALE.DBF");
  ASSERT_ADS(AdsOpenIndex(table, "STALE.IDX", orders));
  EXPECT_EQ(Sequence(orders.at(0)), (Records{4, 2, 3, 1}));
  EXPECT_EQ(ReadFile(At("STALE.IDX")), words);
}

TEST_F(EngineOrders, ACustomOneOfAnotherProgramHoldsInTablesWithMemos) {
  TAdsHandle table = Create("T.DBF", "A,N,3,0;NOTE,M,10,0");
  for (int i = 1; i <= 6; ++i) Append(table, {std::to_string(i)});
  const TAdsHandle custom = CreateOrder(table, "T.IDX", "T", "RECNO()", "", kAdsCustom);
  for (const std::uint32_t record : {2, 5}) {
    ASSERT_ADS(AdsGotoRecord(table, record));
    ASSERT_ADS(AdsAddCustomKey(custom));
  }
  ASSERT_ADS(AdsCloseTable(table));
  std::string index = ReadFile(At("T.IDX"));
  index.replace(index.find("CUSTOM"), 6, 6, '\0');
  SaveFile(At("T.IDX"), index);

  std::vector<TAdsHandle> orders;
  ASSERT_ADS(AdsOpenIndex(Open("T.DBF"), "T.IDX", orders));
  EXPECT_EQ(Sequence(orders.at(0)), (Records{2, 5}));
  EXPECT_EQ(ReadFile(At("T.IDX")), index);
}

TEST_F(EngineOrders, AnUnpackedFileGivesItsKeyAndCondition) {
  const TAdsHandle table = Create("T.DBF", "AGE,N,3,0");
  for (const char* age : {"40", "10", "30"}) Append(table, {age});
  for (const std::string key : {"AGE", "XYZ(AGE)"}) {
    std::string index(1024, '\0');
    index[12] = 8;  // the length of a key
    index[14] = 8;  // it has a condition
    index.replace(16, key.size(), key).replace(236, 6, "AGE>20");
    SaveFile(At("T.IDX"), index);
    std::vector<TAdsHandle> orders;
    ASSERT_ADS(AdsOpenIndex(table, "T.IDX", orders));
    EXPECT_EQ(Sequence(orders.at(0)), key == "AGE" ? (Records{3, 1}) : (Records{1, 3}));
    EXPECT_EQ(ReadFile(At("T.IDX")), index);
    ASSERT_ADS(AdsCloseAllIndexes(table));
  }
}

TEST_F(EngineOrders, ThatCannotFollowAllowOnlyChangesOfMemos) {
  const auto patch = [&](const std::string& name, const std::string& from, const std::string& to) {
    std::string bytes = ReadFile(At(name));
    SaveFile(At(name), bytes.replace(bytes.find(from), from.size(), to));
  };
  const std::function<void()> hindrances[] = {
      [&] { patch("T.CDX", "UPPER", "OTHER"); },  // an unknown function
      [&] { patch("T.DBF", "Eve", "Ada"); },      // stale, so only a copy is in use
      [&] { RenameFile(At("T.CDX"), At("T.MDX")); }};
  for (const auto& hinder : hindrances) {
    TAdsHandle table = Create("T.DBF", "NAME,C,5,0;NOTE,M,10,0");
    Append(table, {"Eve", "old"});
    CreateOrder(table, "", "NAMES", "UPPER(NAME)", "", kAdsCompound);
    ASSERT_ADS(AdsCloseTable(table));
    hinder();
    table = Open("T.DBF");
    ASSERT_ADS(AdsSetField(table, "NOTE", "new"));
    EXPECT_ADS(AdsWriteRecord(table));
    const std::string memos = ReadFile(At("T.FPT"));
    ASSERT_ADS(AdsSetField(table, "NAME", "Bob"));
    ASSERT_ADS(AdsSetField(table, "NOTE", "never"));
    EXPECT_NE(AdsWriteRecord(table), kAdsOk);
    ASSERT_ADS(AdsCancelUpdate(table));
    EXPECT_EQ(Field(table, "NOTE"), "new");
    EXPECT_EQ(ReadFile(At("T.FPT")), memos);
    ASSERT_ADS(AdsCloseTable(table));
  }
}

}  // namespace
}  // namespace quillbox
