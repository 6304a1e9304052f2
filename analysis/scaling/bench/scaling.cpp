// A thousand keywords of which most never meet: the work of placing them, beside
// summing all distances of the points once.
#include "analysis/scaling/scaling.h"

#include "analysis/scaling/correlation.h"
#include "benchmark/bench.h"

namespace quillbox::scaling {
namespace {

constexpr int kPoints = 1000;
constexpr int kRepeats = 20;  // one iteration is too short for the clock

SymmetricMatrix WordLikeSimilarities(RandomGenerator& random) {
  SymmetricMatrix matrix(kPoints);
  for (int i = 0; i < kPoints; ++i)
    for (int j = i + 1; j < kPoints; ++j)
      if (random.Next(10) == 0) matrix.Put(i, j, static_cast<float>(0.3 * std::pow(random.Next(), 3)));
  return matrix;
}

template <int kDimensions>
void SumDistances(const T2dMatrix& points) {
  double sum = 0;
  for (int i = 1; i <= kPoints; ++i)
    for (int j = i + 1; j <= kPoints; ++j) {
      double square = 0;
#pragma GCC unroll 3
      for (int t = 1; t <= kDimensions; ++t) {
        const double apart = points.Get(i, t) - points.Get(j, t);
        square += apart * apart;
      }
      sum += std::sqrt(square);
    }
  bench::Keep(sum);
}

template <int kDimensions>
void Measure(bench::Group& group) {
  RandomGenerator random(1);
  const SymmetricMatrix similarities = WordLikeSimilarities(random);
  T2dMatrix start(kPoints, kDimensions);
  RandomStart(start, random);
  TProgress progress;
  const std::string name = IntToStr(kDimensions) + "-D, 1,000 points: ";

  const auto repeated_sums = [&] {
    for (int i = 0; i < kRepeats; ++i) SumDistances<kDimensions>(start);
  };
  group.Ratio(name + "one iteration / all distances", 2.5, repeated_sums, [&] {
    T2dMatrix points = start;
    MinimiseStress(similarities, {.tolerance_digits = 9, .max_iterations = kRepeats}, points, progress);
  });
  group.Ratio(
      name + "a round of RSQ / all distances", 30, [&] { SumDistances<kDimensions>(start); },
      [&] {
        T2dMatrix points = start;
        int moves = 0;
        PointMoveSearch(similarities, points, moves).Round(0.5, progress);
      },
      11);
}

}  // namespace
}  // namespace quillbox::scaling

int main() {
  quillbox::bench::Group group("scaling");
  quillbox::scaling::Measure<2>(group);
  quillbox::scaling::Measure<3>(group);
  return group.Finish();
}
