#include "analysis/numeric/large_arrays.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

namespace quillbox {
namespace {

TEST(LargeArrays, SortTellsWhereEachElementWas) {
  THugeDoubleArray values(4);
  THugeLongIntArray places(4);
  std::copy_n(std::array<double, 4>{3, std::nan(""), 1, 2}.begin(), 4, values.Address(0));
  values.SortIndexed(places);
  EXPECT_THAT(std::vector(places.Address(0), places.Address(4)), ::testing::ElementsAre(2, 3, 0, 1));
  EXPECT_EQ(values.Get(3), 3);
  THugeDoubleArray(0).SortIndexed(places);
}

TEST(LargeArrays, AssignCopiesWhatFitsFromTheSameClassOnly) {
  THugeDoubleArray longer(5), shorter(3);
  longer.Put(3, 7);
  shorter.Assign(longer);
  EXPECT_EQ(shorter.Get(3), 7);
  const auto refusal = [](TPersistent&& target, const TPersistent& source) -> std::string {
    try {
      target.Assign(source);
    } catch (const Exception& error) {
      return error.Message();
    }
    return {};
  };
  EXPECT_EQ(refusal(THugeDoubleArray(3), THugeIntArray(3)), "Cannot assign a THugeIntArray to a THugeDoubleArray");
  EXPECT_EQ(refusal(THugeLongIntArray(3), THugePointerArray(3)),
            "Cannot assign a THugePointerArray to a THugeLongIntArray");
  EXPECT_EQ(refusal(T2dMatrix(1, 1), THugeIntArray(3)), "Cannot assign a THugeIntArray to a T2dMatrix");

  T2dMatrix small(2, 2), large(3, 4);
  small.Put(2, 1, 5);
  large.Assign(small);
  EXPECT_EQ(large.Get(2, 1), 5);
}

TEST(LargeArrays, RefuseSizesBeyondTwoGigabytes) {
  EXPECT_THROW(THugeDoubleArray(300'000'000), EHugeMemo);
  EXPECT_THROW(T2dMatrix(100'000, 100'000), EHugeMemo);
  EXPECT_THROW(T2dMatrix(-2, -2), EHugeMemo);
}

}  // namespace
}  // namespace quillbox
