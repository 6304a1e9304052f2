#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <string>
#include <vector>

#include "platform/base/files.h"
#include "platform/data/engine/engine_api.h"

namespace quillbox {

// Says the engine's own words when a call fails.
inline testing::AssertionResult Succeeds(std::uint32_t code) {
  if (code == kAdsOk) return testing::AssertionSuccess();
  std::string text;
  AdsGetLastError(code, text);
  return testing::AssertionFailure() << code << ": " << text;
}
#define ASSERT_ADS(call) ASSERT_TRUE(Succeeds(call))
#define EXPECT_ADS(call) EXPECT_TRUE(Succeeds(call))

inline std::string LastErrorText() {
  std::uint32_t code = 0;
  std::string text;
  AdsGetLastError(code, text);
  return text;
}

class EngineTest : public testing::Test {
 protected:
  std::string folder = TempFileName("engine", "");
  std::string At(const std::string& name) const { return JoinPath(folder, name); }

  void SetUp() override { ASSERT_TRUE(ForceDirectories(folder)); }
  void TearDown() override {
    for (const TAdsHandle table : open_) AdsCloseTable(table);
    AdsShowDeleted(false);
    AdsSetDateFormat("MM/DD/YY");
    std::filesystem::remove_all(folder);
  }

  TAdsHandle Create(const std::string& name, const std::string& fields, int type = kAdsCdx) {
    TAdsHandle table = 0;
    EXPECT_ADS(AdsCreateTable(0, At(name), "", type, kAdsAnsi, 1, 1, 0, fields, table));
    open_.push_back(table);
    return table;
  }
  TAdsHandle Open(const std::string& name, std::uint32_t options = kAdsExclusive, int type = kAdsCdx) {
    TAdsHandle table = 0;
    EXPECT_ADS(AdsOpenTable(0, At(name), "", type, kAdsAnsi, 0, 1, options, table));
    open_.push_back(table);
    return table;
  }
  void Append(TAdsHandle table, const std::vector<std::string>& values) {
    ASSERT_ADS(AdsAppendRecord(table));
    for (std::size_t i = 0; i < values.size(); ++i)
      ASSERT_ADS(AdsSetField(table, static_cast<int>(i) + 1, values[i]));
    ASSERT_ADS(AdsWriteRecord(table));
  }
  TAdsHandle CreateOrder(TAdsHandle table, const std::string& file, const std::string& tag, const std::string& key,
                         const std::string& condition = "", std::uint32_t options = 0) {
    TAdsHandle order = 0;
    EXPECT_ADS(AdsCreateIndex61(table, file, tag, key, condition, "", options, 512, &order));
    return order;
  }

  static std::string Field(TAdsHandle table, TAdsField field) {
    std::string value;
    EXPECT_ADS(AdsGetField(table, field, value));
    return value.substr(0, value.find_last_not_of(' ') + 1);
  }
  static std::uint32_t Record(TAdsHandle table) {
    std::uint32_t record = 0;
    return AdsGetRecordNum(table, kAdsIgnoreFilters, record) == kAdsOk ? record : 0;
  }
  static bool AtEof(TAdsHandle table) {
    bool eof = true;
    EXPECT_ADS(AdsAtEOF(table, eof));
    return eof;
  }
  // The record numbers from the first to the last, as an order shows them.
  static std::vector<std::uint32_t> Sequence(TAdsHandle order) {
    std::vector<std::uint32_t> records;
    EXPECT_ADS(AdsGotoTop(order));
    for (; !AtEof(order) && records.size() < 100000; AdsSkip(order, 1)) records.push_back(Record(order));
    return records;
  }

  std::vector<TAdsHandle> open_;
};

}  // namespace quillbox
