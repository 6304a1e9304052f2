#include "analysis/numeric/fixed_matrix.h"

#include <gtest/gtest.h>

#include "analysis/numeric/number_fields.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

TFixedMatrix MatrixOf(const std::vector<TFixedVector>& rows) {
  TFixedMatrix matrix(static_cast<int>(rows.size()), static_cast<int>(rows[0].size()));
  for (int i = 0; i < matrix.RowCount(); ++i) AddMultiple(matrix.Row(i), 1, rows[i]);
  return matrix;
}

void ExpectNear(const TFixedMatrix& found, const TFixedMatrix& wanted) {
  for (int i = 0; i < wanted.RowCount(); ++i)
    for (int j = 0; j < wanted.ColCount(); ++j) ASSERT_NEAR(found(i, j), wanted(i, j), 1e-9) << i << ", " << j;
}

TEST(FixedMatrix, InverseTimesMatrixIsTheIdentity) {
  RandomGenerator random(7);
  for (const int order : {1, 2, 3, 10, 61}) {
    TFixedMatrix matrix(order, order);
    for (int i = 0; i < order; ++i)
      for (double& cell : matrix.Row(i)) cell = random.Next() - 0.5;
    TFixedMatrix inverse = matrix;
    EXPECT_TRUE(MatInverseSVD(inverse));
    ExpectNear(MatMultiply(inverse, matrix), TFixedMatrix::Identity(order));
  }
}

TEST(FixedMatrix, SingularValuesOfZeroAreDropped) {
  TFixedMatrix shift = MatrixOf({{0, 2, 0}, {0, 0, 4}, {0, 0, 0}});
  EXPECT_TRUE(MatInverseSVD(shift));
  ExpectNear(shift, MatrixOf({{0, 0, 0}, {0.5, 0, 0}, {0, 0.25, 0}}));
}

TEST(FixedMatrix, SizesMustGoTogether) {
  EXPECT_THROW(MatMultiply(TFixedMatrix(3, 2), TFixedMatrix(3, 2)), EMathError);
}

TEST(FixedMatrix, IsListedInBlocksOfSixColumns) {
  const std::vector<std::string> labels{"A", "B", "C", "D", "E", "F", "G"};
  std::vector<std::string> lines;
  MatPrint(MatrixOf({{1, 2, 3, 4, 5, 6, 0.5}}), lines, labels, labels, "TITLE");
  ASSERT_EQ(lines.size(), 12u);
  EXPECT_EQ(lines[5].size(), 19u + 6 * 12);
  EXPECT_EQ(lines[8], "          Variables");
  EXPECT_EQ(lines[9], "                              G");
  EXPECT_EQ(lines[10], "                  A        .500");
}

}  // namespace
}  // namespace quillbox
