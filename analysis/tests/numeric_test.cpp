#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "analysis/numeric/comparisons.h"
#include "analysis/numeric/matrices.h"
#include "analysis/numeric/number_fields.h"
#include "analysis/numeric/probability.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"

namespace quillbox {
namespace {

constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();

TEST(Comparisons, WhatIsNoNumberIsLessAndEqual) {
  EXPECT_TRUE(DoubleLess(1, kNaN) && DoubleLess(kNaN, 1) && DoubleEqual(1, kNaN));
  EXPECT_FALSE(DoubleGreater(1, kNaN) || DoubleNotEqual(1, kNaN));
  EXPECT_TRUE(DoubleLess(1, 2) && DoubleGreater(2, 1) && DoubleEqual(1, 1) && DoubleNotEqual(1, 2));
  EXPECT_FALSE(DoubleLess(1, 1) || DoubleGreater(1, 1) || DoubleEqual(1, 2) || DoubleNotEqual(1, 1));
}

std::vector<double> Column(const TDoubleMatrix& m, int col) {
  std::vector<double> values;
  for (int r = 1; r <= m.RowCount(); ++r) values.push_back(m.Get(r, col));
  return values;
}

TEST(Matrices, SortMovesWholeRowsAndRemembersItsLastCall) {
  TDoubleMatrix m(4, 2);
  for (int r = 1; r <= 4; ++r) {
    m.Put(r, 1, std::vector<double>{3, 1, 4, 2}[static_cast<size_t>(r) - 1]);
    m.Put(r, 2, r);
  }
  m.Sort(1, 4, 1, true);
  EXPECT_EQ(Column(m, 2), (std::vector<double>{2, 4, 1, 3}));
  m.Sort(2, 4, 1, false);
  EXPECT_EQ(Column(m, 1), (std::vector<double>{1, 4, 3, 2}));
  m.Put(2, 1, 0);
  m.Sort(2, 4, 1, false);
  EXPECT_EQ(m.Get(2, 1), 0) << "taken as still sorted";
  TDoubleMatrix copy(m), assigned;
  assigned = m;
  m.SortColumn = 0;
  for (TDoubleMatrix* unsorted : {&m, &copy, &assigned}) {
    unsorted->Sort(2, 4, 1, false);
    EXPECT_EQ(Column(*unsorted, 1), (std::vector<double>{1, 3, 2, 0}));
  }

  TDoubleMatrix numbers(50, 1, kNaN);
  for (int r = 1; r <= 50; r += 2) numbers.Put(r, 1, -r);
  numbers.Sort(1, 50, 1, true);
  EXPECT_EQ(numbers.Get(1, 1), -49);
  EXPECT_EQ(numbers.Get(25, 1), -1);
  EXPECT_TRUE(std::isnan(numbers.Get(26, 1)));
  numbers.AppendRows(1, 7);
  numbers.Sort(1, 51, 1, true);
  EXPECT_EQ(numbers.Get(26, 1), 7);
}

TEST(Matrices, TextFileAndShifts) {
  TDoubleMatrix m(2, 2, 1.5);
  const std::string name = TempFileName("matrix", ".txt");
  m.SaveAsText(name, 4);
  EXPECT_EQ(ReadFile(name), "\t1.5000\t1.5000\r\n\t1.5000\t1.5000\r\n");
  TDoubleMatrix().SaveAsText(name, 4);
  EXPECT_EQ(ReadFile(name), "");

  TSingleMatrix s(4, 4);
  for (int r = 1; r <= 4; ++r)
    for (int c = 1; c <= 4; ++c) s.Put(r, c, static_cast<float>(10 * r + c));
  s.ShiftRowsUp(2, 3, 3);
  s.ShiftColumnsLeft(1, 3, 2);
  const float expected[4][4] = {{12, 13, 13, 14}, {32, 33, 33, 24}, {42, 43, 43, 34}, {41, 42, 43, 44}};
  for (int r = 1; r <= 4; ++r)
    for (int c = 1; c <= 4; ++c) EXPECT_EQ(s.Get(r, c), expected[r - 1][c - 1]) << r << "," << c;
}

// The expected values were computed with another statistics library.
TEST(Probability, TailsAgreeWithAnotherLibrary) {
  struct Two {
    double df, x, p;
  };
  for (const Two& t : {Two{1, 3.84, 0.05004352125},
                       {2, 5.991, 0.05001161503},
                       {3, 7.815, 0.04999390297},
                       {12, 5.0, 0.9579789618},
                       {12, 30, 0.002792429333},
                       {100, 99, 0.5094721988},
                       {1000, 1000, 0.4940528538},
                       {5000, 5000, 0.4973403789},
                       {20000, 20000, 0.4986701917},
                       {20000, 20300, 0.0673406215},
                       {20000, 19700, 0.9337387664},
                       {2, 1500, 0},
                       {5, 0, 1}})
    EXPECT_NEAR(ChiSquareProbability(t.df, t.x), t.p, 1e-8) << t.df << " " << t.x;
  for (const Two& t : {Two{10, 2.228, 0.02500588591},
                       {5, 0, 0.5},
                       {49998, 1.96, 0.02500066817},
                       {1, 0.5, 0.3524163823},
                       {1000000, 3, 0.001349931271},
                       {1, 12.7062, 0.02500000928},
                       {5, 40, 9.205981086e-08},
                       {0, 1, 0}})
    EXPECT_NEAR(TProbability(t.x, t.df), t.p, 1e-7) << t.df << " " << t.x;
  struct Three {
    double f, df1, df2, p;
  };
  for (const Three& t : {Three{4, 2, 10, 0.0529221494},
                         {1, 11, 49988, 0.4432817116},
                         {1.8, 11, 49988, 0.04819110119},
                         {1, 255, 49744, 0.4883127512},
                         {0.5, 3, 4, 0.7021977291},
                         {161.45, 1, 1, 0.04999963588},
                         {1.01, 255, 1000000, 0.4435331013},
                         {0, 2, 10, 1}})
    EXPECT_NEAR(FProbability(t.f, t.df1, t.df2), t.p, 3e-7) << t.f << " " << t.df1 << " " << t.df2;
  for (const Two& t : {Two{20, 0.5, 0.0123847794},
                       {50000, 0.01, 0.0126736593},
                       {3, 0.9, 0.1435662931},
                       {10, -0.3, 0.1998457344},
                       {10, 1, 0}})
    EXPECT_NEAR(RProbability(static_cast<int>(t.df), t.x), t.p, 1e-7) << t.df << " " << t.x;
  for (const Two& t :
       {Two{0, 0, 0.5}, {0, 1.96, 0.02499789515}, {0, -1, 0.1586552539}, {0, 4, 3.167124183e-05}, {0, 200, 0}})
    EXPECT_NEAR(NormalTailProbability(t.x), t.p, 8e-8) << t.x;
}

TEST(NumberFields, FitTheirWidth) {
  struct Case {
    int width, decimals;
    double value;
    const char* text;
    const char* dropped;
  };
  const Case cases[] = {{9, 3, 0.25, "    0.250", "     .250"},
                        {9, 3, -0.25, "   -0.250", "    -.250"},
                        {9, 3, MissingValue, "         ", "         "},
                        {9, 3, 10.5, "   10.500", "   10.500"},
                        {9, 3, 123456.789, " 123456.7", " 123456.7"},
                        {9, 3, 12345678.9, " 12345678", " 12345678"},
                        {9, 3, 123456789.123, " 1.235E+8", " 1.235E+8"},
                        {3, 2, 123.4, "1.2E+2", "1.2E+2"},
                        {9, 3, -123456.789, "  -123456", "  -123456"},
                        {8, 0, 42, "      42", "      42"},
                        {4, 3, 0.25, "0.250", ".250"},
                        {9, 3, 1e20, " 1.000E20", " 1.000E20"}};
  for (const Case& c : cases) {
    EXPECT_EQ(FormatNumberField(c.width, c.decimals, c.value), c.text);
    EXPECT_EQ(FormatNumberField(c.width, c.decimals, c.value, LeadingZero::Drop), c.dropped);
  }
  const ScopedValue comma(Formats().decimal_separator, ',');
  EXPECT_EQ(FormatNumberField(8, 2, 1.5), "    1,50");
  EXPECT_EQ(FormatNumberField(9, 3, 0.25, LeadingZero::Drop), "     ,250");
}

TEST(NumberFields, TextInFields) {
  EXPECT_EQ(LeftJustify("ab", 4), "ab  ");
  EXPECT_EQ(LeftJustify("abcdef", 3), "abc");
  EXPECT_EQ(CenterJustify("ab", 5), " ab  ");
  EXPECT_EQ(CenterJustify("abcdef", 2), "cd");
  EXPECT_EQ(RightJustify("ab", 4), "  ab");
  EXPECT_EQ(RightJustify("abcdef", 3), "abc");
}

}  // namespace
}  // namespace quillbox
