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
    bool deleted = false;
  };
  std::vector<Row> rows;
  std::mt19937 random(7);
  const auto word = [&] {
    static const char* const kParts[] = {"", "a", "b", "ab", "\xE9", "z", "the", "A"};
    return std::string(kParts[random() % 8]) + kParts[random() % 8] + (random() % 3 ? "" : std::to_string(random() % 500));
  };

  TAdsHandle table = Create("MODEL.DBF", "WORD,C,30,0;NUMBER,N,6,0");
  for (int i = 0; i < 300; ++i) {
    rows.push_back({word(), static_cast<int>(random() % 100) - 50});
    Append(table, {rows.back().word, std::to_string(rows.back().number)});
  }
  CreateOrder(table, "", "WORDS", "WORD", "", kAdsCompound);
  CreateOrder(table, "", "NUMBERS", "NUMBER", "!DELETED()", kAdsCompound);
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
        case 0: case 1: case 2:
          rows.push_back({word(), static_cast<int>(random() % 100) - 50});
          Append(table, {rows.back().word, std::to_string(rows.back().number)});
          break;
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

}  // namespace
}  // namespace quillbox
