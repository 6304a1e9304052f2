#include "tableaccess/field_values.h"

#include <cstring>

#include "tableaccess/tests/fixture.h"

namespace quillbox {
namespace {

TACEFieldDef Def(int type, int length, int decimals = 0) {
  TACEFieldDef def;
  def.name = "F";
  def.type = type;
  def.length = length;
  def.decimals = decimals;
  return def;
}

std::string Encoded(const TACEFieldDef& def, const FieldData* data, int table_type = kAdsCdx) {
  std::string image(def.length, '#');
  EncodeFieldValue(def, data, table_type, image.data(), nullptr);
  return image;
}

TEST(FieldValues, NumbersAreTextOnTheRight) {
  struct Case {
    int length, decimals;
    double value;
    std::string image;  // empty: out of range
  };
  const Case cases[] = {
      {4, 0, 12, "  12"},         {4, 0, 9999, "9999"},        {4, 0, 10000, ""},
      {8, 2, 1234.5, " 1234.50"}, {8, 2, -1234.5, "-1234.50"}, {8, 2, 123456.7, ""},
      {10, 0, 1e9, "1000000000"}, {10, 0, 1e20, ""},           {8, 3, 0.0005, "   0.001"},
  };
  for (const char separator : {'.', ','}) {
    Formats().decimal_separator = separator;
    for (const Case& c : cases) {
      const TACEFieldDef def = Def(kAdsNumeric, c.length, c.decimals);
      FieldData data;
      data.real = c.value;
      if (DeclaredType(def) == ftSmallint) data.integer = static_cast<std::int64_t>(c.value);
      std::string image(c.length, '#');
      if (c.image.empty()) {
        EXPECT_EQ(MessageOf([&] { EncodeFieldValue(def, &data, kAdsCdx, image.data(), nullptr); }),
                  "Numeric out of range.");
        EXPECT_EQ(image, std::string(c.length, '#'));
        continue;
      }
      EXPECT_EQ(Encoded(def, &data), c.image);
    }
  }
  Formats() = FormatSettings();
}

// What other programs left in a file must not become a number of its own.
TEST(FieldValues, WhatIsNoValueReadsAsNone) {
  struct Case {
    TACEFieldDef def;
    std::string image;
    bool present;
  };
  const Case cases[] = {
      {Def(kAdsNumeric, 4), " 7  ", true},      {Def(kAdsNumeric, 4), "****", false},
      {Def(kAdsNumeric, 4), "1 2 ", false},     {Def(kAdsNumeric, 4), "    ", false},
      {Def(kAdsNumeric, 6, 2), " 1.5e1", true}, {Def(kAdsNumeric, 6, 2), "   nan", false},
      {Def(kAdsNumeric, 6, 2), "    .5", true}, {Def(kAdsNumeric, 6, 2), "  +1.5", true},
      {Def(kAdsDate, 8), "20200229", true},     {Def(kAdsDate, 8), "20210229", false},
      {Def(kAdsDate, 8), "00000000", false},    {Def(kAdsDate, 8), "2020022 ", false},
      {Def(kAdsString, 3), "a  ", true},        {Def(kAdsString, 3), std::string("\0\0\0", 3), false},
      {Def(kAdsLogical, 1), "?", false},        {Def(kAdsLogical, 1), "N", true},
      {Def(kAdsLogical, 1), " ", false},        {Def(kAdsTimeStamp, 8), std::string(8, '\0'), false},
  };
  for (const Case& c : cases) {
    FieldData data;
    EXPECT_EQ(DecodeFieldValue(c.def, c.image.data(), kAdsCdx, &data), c.present) << "'" << c.image << "'";
  }
  FieldData data;
  ASSERT_TRUE(DecodeFieldValue(Def(kAdsString, 6), "ab\0c  ", kAdsCdx, &data));
  EXPECT_EQ(data.text, "ab");
  ASSERT_TRUE(DecodeFieldValue(Def(kAdsTimeStamp, 8), std::string("\0\0\0\x80\1\0\0\0", 8).data(), kAdsCdx, &data));
  EXPECT_EQ(data.real, 0) << "a damaged day is none";
}

TEST(FieldValues, EveryKindComesBack) {
  struct Case {
    int type, length;
    FieldData data;
  };
  const std::int64_t day = 737790;  // 31 December 2020
  const Case cases[] = {
      {kAdsLogical, 1, {1, 0, {}}},         {kAdsDate, 8, {day, 0, {}}},
      {kAdsDate, 4, {day, 0, {}}},          {kAdsCompactDate, 3, {day, 0, {}}},
      {kAdsString, 5, {0, 0, "abc"}},       {kAdsDouble, 8, {0, -0.1, {}}},
      {kAdsCurrency, 8, {0, 12.34, {}}},    {kAdsInteger, 4, {-70000, 0, {}}},
      {kAdsShortInt, 2, {-700, 0, {}}},     {kAdsTime, 4, {86399999, 0, {}}},
      {kAdsAutoInc, 4, {7, 0, {}}},         {kAdsTimeStamp, 8, {0, day * kMillisecondsPerDay + 12345, {}}},
      {kAdsRaw, 3, {0, 0, "\x01\x02\x03"}},
  };
  for (const int table_type : {kAdsCdx, kAdsAdt}) {
    for (const Case& c : cases) {
      const TACEFieldDef def = Def(c.type, c.length);
      const std::string image = Encoded(def, &c.data, table_type);
      FieldData read;
      ASSERT_TRUE(DecodeFieldValue(def, image.data(), table_type, &read)) << c.type;
      EXPECT_EQ(read.integer, c.data.integer) << c.type;
      EXPECT_EQ(read.real, c.data.real) << c.type;
      EXPECT_EQ(read.text, c.data.text) << c.type;
      // Only short and counted numbers have no mark for "nothing", and read it as 0.
      const bool has_nothing = table_type == kAdsAdt || (c.type != kAdsShortInt && c.type != kAdsAutoInc);
      const std::string nothing = Encoded(def, nullptr, table_type);
      EXPECT_EQ(DecodeFieldValue(def, nothing.data(), table_type, &read), !has_nothing) << c.type;
    }
  }
  EXPECT_EQ(Encoded(Def(kAdsCompactDate, 3), &cases[1].data), "\x0F\xC9\x9F");
}

}  // namespace
}  // namespace quillbox
