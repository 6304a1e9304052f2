#pragma once

#include <optional>
#include <string>
#include <vector>

#include "analysis/scaling/scaling.h"

// How well a map fits: the correlation between dissimilarities and distances over all pairs
// and half as many pairs (0, 0) as there are points. There is none when either does not vary.
namespace quillbox::scaling {

using Correlation = std::optional<double>;
Correlation MapCorrelation(const SymmetricMatrix& similarities, const T2dMatrix& configuration);

// "R^2 = 0.8123", with the superscript where the code page has one; no number without a correlation.
std::string RSquaredText(Correlation correlation);

// Raises the correlation by moving one point at a time. A try changes only the pairs of
// that point, and only their share of the sums is computed again.
class PointMoveSearch {
 public:
  // `move_count` counts the visits of points on from one search to the next.
  PointMoveSearch(const SymmetricMatrix& similarities, T2dMatrix& configuration, int& move_count);

  // Passes with shrinking steps. In three dimensions their length follows the map's extent
  // as it is seen, turned by so many degrees.
  void Run(int degrees, TProgress& progress, const ShowMap& show = {});
  // Tries a step either way along each axis for every point, and keeps those that help.
  void Round(double step, TProgress& progress, const ShowMap& show = {});
  Correlation BestCorrelation() const { return best_; }

  struct DistanceSums {
    double plain = 0, squares = 0, products = 0;  // products with the dissimilarities
  };
  struct TargetSums {
    double count = 0, plain = 0, squares = 0;
  };

 private:
  void Pass(double step, double least_gain, TProgress& progress, const ShowMap& show);
  bool Visit(int point, double step);
  DistanceSums SumsOfPoint(int point) const;
  void Report(int decimals, TProgress& progress) const;

  const SymmetricMatrix& similarities_;
  T2dMatrix& configuration_;
  int& move_count_;
  TargetSums targets_;
  DistanceSums distances_;
  Correlation best_;
  std::vector<double> row_;  // the dissimilarities of the point that is visited
};

}  // namespace quillbox::scaling
