#include "analysis/scaling/scaling.h"

#include <numeric>

#include "analysis/scaling/lanes.h"
#include "analysis/scaling/power_eigenvectors.h"

namespace quillbox::scaling {

namespace {

constexpr double kSideOfRandomBox = 10;

void Centre(std::span<double> x) {
  const double mean = std::accumulate(x.begin(), x.end(), 0.0) / static_cast<double>(x.size());
  for (double& component : x) component -= mean;
}

// The doubly centred matrix of -dissimilarity^2 / 2, times a vector.
void MultiplyCentredSquares(const SymmetricMatrix& similarities, std::span<const double> vector,
                            std::span<double> product, TProgress& progress) {
  std::vector<double> centred(vector.begin(), vector.end());
  Centre(centred);
  std::fill(product.begin(), product.end(), 0);
  const double* const x = centred.data();
  double* const y = product.data();
  for (int i = 0; i < similarities.Size(); ++i) {
    progress.Stopped();  // lets the windows live; the caller ends between two products
    InLanes(i + 1, similarities.Size(), [x, y, i, row = similarities.Row(i)](auto sum, int begin, int end) {
      decltype(sum) target, other_x, other_y;
      const double own_x = x[i];
      for (int j = begin; j < end; j += sizeof sum / sizeof(double)) {
        LoadDissimilarity(target, row + j);
        Load(other_x, x + j);
        Load(other_y, y + j);
        sum += target * target * other_x;
        Store(y + j, other_y + target * target * own_x);
      }
      y[i] += Total(sum);
    });
  }
  Centre(product);
  for (double& component : product) component *= -0.5;
}

}  // namespace

double ScalingOptions::Tolerance() const {
  double tolerance = 1;
  for (int digit = 0; digit < tolerance_digits; ++digit) tolerance *= 0.1;
  return tolerance;
}

void RandomStart(T2dMatrix& configuration, RandomGenerator& random) {
  for (int i = 1; i <= configuration.RowCount(); ++i)
    for (int t = 1; t <= configuration.ColCount(); ++t)
      configuration.Put(i, t, random.Next() * kSideOfRandomBox - kSideOfRandomBox / 2);
}

void ClassicalStart(const SymmetricMatrix& similarities, T2dMatrix& configuration, RandomGenerator& random,
                    TProgress& progress) {
  constexpr double kTolerance = 1e-8;
  constexpr int kMostIterationsInPlane = 1000, kMostIterationsInSpace = 500;
  const int dimensions = configuration.ColCount();
  const SymmetricOperator matrix{similarities.Size(), [&](std::span<const double> x, std::span<double> product) {
                                   MultiplyCentredSquares(similarities, x, product, progress);
                                 }};
  THugeDoubleArray eigenvalues(dimensions);
  PowerEigenvectors(matrix, configuration, eigenvalues, kTolerance,
                    dimensions == 2 ? kMostIterationsInPlane : kMostIterationsInSpace, dimensions, progress);
  for (int t = 1; t <= dimensions; ++t) {
    if (eigenvalues.Get(t) != 0) continue;
    for (int i = 1; i <= configuration.RowCount(); ++i) configuration.Put(i, t, random.Next() * kSideOfRandomBox);
  }
}

double ComputeMDS(const SymmetricMatrix& similarities, const ScalingOptions& options, T2dMatrix& configuration,
                  TProgress& progress, const ShowMap& show) {
  RandomGenerator random(options.seed);
  configuration.AllocateRows(similarities.Size(), options.dimensions);
  RandomStart(configuration, random);
  if (show) show();
  if (options.classical) {
    ClassicalStart(similarities, configuration, random, progress);
    if (show) show();
  }
  return MinimiseStress(similarities, options, configuration, progress, show);
}

}  // namespace quillbox::scaling
