#include "analysis/correspondence/correspondence.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <numeric>

#include "analysis/numeric/eigenpairs.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

using Rows = std::vector<std::vector<double>>;

Correspondence Analyse(const Rows& rows) {
  CrosstabMatrix table(static_cast<int>(rows.size()), static_cast<int>(rows[0].size()));
  for (int r = 0; r < table.RowCount(); ++r) {
    std::vector<CrosstabMatrix::Cell> cells;
    for (std::uint32_t c = 0; c < rows[r].size(); ++c)
      if (rows[r][c] != 0) cells.push_back({c, rows[r][c]});
    table.PutRow(r, cells);
  }
  TProgress progress;
  return CorrespondenceRun(table, progress);
}

Rows Transposed(const Rows& rows) {
  Rows columns(rows[0].size());
  for (const std::vector<double>& row : rows)
    for (size_t c = 0; c < row.size(); ++c) columns[c].push_back(row[c]);
  return columns;
}

const Rows kTable{{12, 3, 0, 7, 1}, {2, 15, 4, 0, 6}, {0, 1, 9, 3, 3},
                  {8, 8, 2, 11, 0}, {1, 0, 5, 2, 14}, {6, 2, 7, 1, 4}};

// The figures are those of R's package ca; its second axis points the other way.
TEST(Correspondence, AgreesWithRWhicheverSideIsLonger) {
  const double inertias[] = {0.4199472022, 0.2135905006, 0.1183952596};
  const double first_row[] = {-1.28697341, -0.767606365, -0.695900779};
  const double last_column[] = {1.380089709, -0.213668227, -1.3707923640};
  const Correspondence tall = Analyse(kTable), wide = Analyse(Transposed(kTable));
  ASSERT_EQ(tall.AxisCount(), 3);
  EXPECT_NEAR(tall.total_inertia, 0.805852406, 1e-8);
  for (int axis = 0; axis < 3; ++axis) {
    EXPECT_NEAR(tall.eigenvalues[axis], inertias[axis], 1e-9);
    EXPECT_NEAR(tall.keywords[0][axis], first_row[axis], 1e-8);
    EXPECT_NEAR(tall.groups[4][axis], last_column[axis], 1e-8);
    EXPECT_NEAR(wide.groups[0][axis] * wide.keywords[4][axis], first_row[axis] * last_column[axis], 1e-8);
  }
}

TEST(Correspondence, EmptyItemsStandAtTheOriginAndChangeNothing) {
  const Correspondence found = Analyse({{10, 0, 5}, {3, 0, 12}, {0, 0, 0}, {7, 0, 7}});
  EXPECT_TRUE(found.has_empty_items);
  EXPECT_EQ(KeywordsByContribution(found), (std::vector{1, 0, 3, 2}));
  const std::vector<std::string> lines = CorrespondenceReport(found, {"A", "B", "C", "D"}, {"one", "two", "three"});
  EXPECT_EQ(lines[5], "       0.154         100.000          100.000");
  EXPECT_THAT(lines, testing::IsSupersetOf({"   one                  1.095", "   two                  0.000",
                                            "   three               -0.913", "   A                    1.087",
                                            "   B                   -1.304", "   C                    0.000"}));
}

TEST(Correspondence, TheReportHasWholeNames) {
  const std::string name = "Neighbourhood safety: ";
  const std::vector<std::string> lines =
      CorrespondenceReport(Analyse({{10, 5}, {3, 12}}), {name + "day", name + "at night"}, {"one", "two"});
  const std::string first = lines[lines.size() - 2], second = lines.back(), rule = lines[lines.size() - 3];
  EXPECT_THAT(first, testing::StartsWith("   " + name + "day       "));
  EXPECT_THAT(second, testing::StartsWith("   " + name + "at night "));
  EXPECT_EQ(rule.substr(0, 35), "   " + std::string(30, '-') + "  ");
  EXPECT_EQ(first.size(), second.size());
}

TEST(Correspondence, UnconnectedPartsAreSeparatedByTheFirstAxis) {
  const Correspondence found = Analyse({{4, 2, 0}, {2, 1, 0}, {0, 0, 3}});
  ASSERT_EQ(found.AxisCount(), 2);
  EXPECT_NEAR(found.eigenvalues[0], 1, 1e-12);
  EXPECT_NEAR(found.groups[2][0], std::sqrt(3), 1e-9);
  EXPECT_EQ(found.eigenvalues[1], 0);
  EXPECT_EQ(found.keywords[0][1], 0);
}

TEST(Correspondence, RefusesATableWithoutAnAxis) {
  for (const Rows& rows : {Rows{{1, 2}}, Rows{{1, 0}, {2, 0}}, Rows{{1, 2}, {3, 6}}, Rows{{1, -2}, {3, 6}}})
    EXPECT_THROW(Analyse(rows), ENoCorrespondence);
}

// Three parts that never meet, so that the largest inertia occurs twice.
TEST(Correspondence, AWideTableGetsTheAxesOfTheWholeDecomposition) {
  constexpr int kRows = 210, kCols = 150;
  RandomGenerator random(3);
  Rows rows(kRows, std::vector<double>(kCols));
  TFixedVector row_totals(kRows), col_totals(kCols);
  for (int r = 0; r < kRows; ++r) {
    for (int c = r % 3; c < kCols; c += 3) {
      rows[r][c] = random.Next(4);
      row_totals[r] += rows[r][c];
      col_totals[c] += rows[r][c];
    }
  }
  TFixedMatrix scaled(kRows, kCols);
  for (int r = 0; r < kRows; ++r)
    for (int c = 0; c < kCols; ++c) scaled(r, c) = rows[r][c] / std::sqrt(row_totals[r] * col_totals[c]);
  const std::vector<Eigenpair> all = Tqli(HouseholderReduce(MatMultiply(MatTranspose(scaled), scaled)));

  const Correspondence found = Analyse(rows);
  for (int axis = 0; axis < 3; ++axis) EXPECT_NEAR(found.eigenvalues[axis], all[kCols - 2 - axis].value, 1e-11);
  const double total = std::accumulate(col_totals.begin(), col_totals.end(), 0.0);
  for (int c = 0; c < kCols; ++c)
    EXPECT_NEAR(std::fabs(found.groups[c][2]),
                std::fabs(all[kCols - 4].vector[c]) / std::sqrt(col_totals[c] / total), 1e-7);
}

}  // namespace
}  // namespace quillbox
