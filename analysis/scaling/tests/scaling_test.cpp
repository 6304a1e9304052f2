#include "analysis/scaling/scaling.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "analysis/clustering/tests/sample_similarities.h"
#include "analysis/scaling/correlation.h"

namespace quillbox::scaling {
namespace {

double Distance(const T2dMatrix& x, int i, int j) {
  double square = 0;
  for (int t = 1; t <= x.ColCount(); ++t) square += std::pow(x.Get(i, t) - x.Get(j, t), 2);
  return std::sqrt(square);
}

T2dMatrix RandomPlaces(int count, int dimensions) {
  T2dMatrix places(count, dimensions);
  RandomGenerator random(4711);
  RandomStart(places, random);
  return places;
}

void ExpectNear(const T2dMatrix& a, const T2dMatrix& b, double tolerance) {
  for (int i = 1; i <= a.RowCount(); ++i)
    for (int t = 1; t <= a.ColCount(); ++t) EXPECT_NEAR(a.Get(i, t), b.Get(i, t), tolerance) << i << " " << t;
}

class Scaling : public ::testing::Test {
 protected:
  TProgress progress_;
  T2dMatrix map_;
};

TEST_F(Scaling, ClassicalStartAgreesWithR) {
  const double expected[7][3] = {{-0.707787, -0.446823, 1},        {-0.566159, -0.921952, 0.177743},
                                 {0.661878, -0.696425, -0.832445}, {1, -0.138295, -0.120060},
                                 {-0.474673, 1, -0.222551},        {0.770332, 0.727952, 0.943640},
                                 {-0.683590, 0.475543, -0.946328}};
  ComputeMDS(SevenItems(), {.dimensions = 3, .max_iterations = 0}, map_, progress_);
  for (int i = 0; i < 7; ++i)
    for (int t = 0; t < 3; ++t) EXPECT_NEAR(map_.Get(i + 1, t + 1), expected[i][t], 1e-5);
}

TEST_F(Scaling, StressAndFitAgreeWithRsGeneralMinimiser) {
  const double expected[][3] = {{2, 0.10512400, 0.97853858}, {3, 0.049044561, 0.994052338}};
  for (const auto& [dimensions, stress, correlation] : expected) {
    const ScalingOptions options{.dimensions = static_cast<int>(dimensions), .tolerance_digits = 9};
    EXPECT_NEAR(ComputeMDS(SevenItems(), options, map_, progress_), stress, 1e-6);
    EXPECT_NEAR(MapCorrelation(SevenItems(), map_).value(), correlation, 1e-5);
  }
}

// Sixty points of a ring: the two leading eigenvalues are equal, and the map must not fall flat.
TEST_F(Scaling, ClassicalStartSeparatesEqualEigenvalues) {
  constexpr int kCount = 60;
  SymmetricMatrix ring(kCount);
  for (int i = 0; i < kCount; ++i) ring.Put(i, (i + 1) % kCount, 0.5f);
  ComputeMDS(ring, {.max_iterations = 0}, map_, progress_);
  for (int i = 1; i <= kCount; ++i) EXPECT_NEAR(std::hypot(map_.Get(i, 1), map_.Get(i, 2)), 1, 0.01);
}

TEST_F(Scaling, FewOrEqualItemsGetAMap) {
  for (const int dimensions : {2, 3}) {
    EXPECT_NEAR(ComputeMDS(SimilarityMatrix(2, {0.25}), {.dimensions = dimensions}, map_, progress_), 0, 1e-9);
    EXPECT_NEAR(Distance(map_, 1, 2), 0.75, 1e-9);
    EXPECT_NEAR(ComputeMDS(SimilarityMatrix(3, {0, 0, 0}), {.dimensions = dimensions}, map_, progress_), 0, 1e-3);
    const SymmetricMatrix same = SimilarityMatrix(3, {1, 1, 1});
    EXPECT_EQ(ComputeMDS(same, {.dimensions = dimensions}, map_, progress_), 0);
    EXPECT_EQ(RSquaredText(MapCorrelation(same, map_)), "R\xB2 = ");
  }
}

TEST_F(Scaling, IterationsAreGuttmanTransformsFromTheSeed) {
  const SymmetricMatrix similarities = SevenItems();
  T2dMatrix plain = RandomPlaces(7, 3);
  for (int iteration = 0; iteration < 4; ++iteration) {
    T2dMatrix next(7, 3);
    for (int i = 1; i <= 7; ++i)
      for (int j = 1; j <= 7; ++j) {
        const double b = i == j ? 0 : Dissimilarity(similarities.Get(i - 1, j - 1)) / Distance(plain, i, j);
        for (int t = 1; t <= 3; ++t) next.Put(i, t, next.Get(i, t) + b * (plain.Get(i, t) - plain.Get(j, t)) / 7);
      }
    plain = next;
  }
  int shown = 0;
  const ScalingOptions options{
      .dimensions = 3, .classical = false, .seed = 4711, .max_iterations = 4, .animation = true};
  ComputeMDS(similarities, options, map_, progress_, [&] { ++shown; });
  ExpectNear(map_, plain, 1e-12);
  EXPECT_EQ(shown, 5);
}

TEST_F(Scaling, ARoundOfTheSearchEqualsTryingWithTheWholeCorrelation) {
  const SymmetricMatrix similarities = SevenItems();
  constexpr double kStep = 0.7;
  for (const int dimensions : {2, 3}) {
    T2dMatrix plain = map_ = RandomPlaces(7, dimensions);
    for (int i = 1; i <= 7; ++i)
      for (int t = 1; t <= dimensions; ++t) {
        const Correlation best = MapCorrelation(similarities, plain);
        const double start = plain.Get(i, t);
        for (const double place : {start + kStep, start - kStep, start}) {
          plain.Put(i, t, place);
          if (MapCorrelation(similarities, plain) > best) break;
        }
      }
    int moves = 0;
    PointMoveSearch search(similarities, map_, moves);
    search.Round(kStep, progress_);
    ExpectNear(map_, plain, 0);
    EXPECT_EQ(moves, 7);

    search.Run(180, progress_);
    EXPECT_NEAR(*search.BestCorrelation(), *MapCorrelation(similarities, map_), 1e-12);
    EXPECT_GT(*search.BestCorrelation(), 0.9);
  }
}

TEST(Configuration, TurnsAndFlips) {
  T2dMatrix point(1, 3);
  for (int t = 1; t <= 3; ++t) point.Put(1, t, t);
  EXPECT_NEAR(TurnedPoint(point, 1, 90).x, 2, 1e-12);
  EXPECT_NEAR(TurnedPoint(point, 1, 90).y, -1, 1e-12);
  FlipAxes(point, 0);
  EXPECT_THAT(TurnedPoint(point, 1, 0), ::testing::FieldsAre(2, 3, 1));
}

}  // namespace
}  // namespace quillbox::scaling
