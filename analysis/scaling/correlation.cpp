#include "analysis/scaling/correlation.h"

#include "analysis/numeric/number_fields.h"
#include "platform/base/ansi.h"

namespace quillbox::scaling {

namespace {

using DistanceSums = PointMoveSearch::DistanceSums;
using TargetSums = PointMoveSearch::TargetSums;

DistanceSums operator+(const DistanceSums& a, const DistanceSums& b) {
  return {a.plain + b.plain, a.squares + b.squares, a.products + b.products};
}
DistanceSums operator-(const DistanceSums& a, const DistanceSums& b) {
  return {a.plain - b.plain, a.squares - b.squares, a.products - b.products};
}

// Over the pairs of a point with those from `first` on; target(j) is their dissimilarity.
template <class Target>
DistanceSums SumPairs(const T2dMatrix& configuration, int point, int first, Target target) {
  const bool in_space = configuration.ColCount() > 2;
  const double* const own = configuration.Row(point + 1);
  DistanceSums sums;
  for (int j = first; j < configuration.RowCount(); ++j) {
    const double* const other = configuration.Row(j + 1);
    const double x = own[0] - other[0], y = own[1] - other[1], z = in_space ? own[2] - other[2] : 0;
    const double square = x * x + y * y + z * z;
    const double distance = std::sqrt(square);
    sums = sums + DistanceSums{distance, square, distance * target(j)};
  }
  return sums;
}

DistanceSums SumDistances(const SymmetricMatrix& similarities, const T2dMatrix& configuration) {
  DistanceSums sums;
  for (int i = 0; i < similarities.Size(); ++i)
    sums = sums +
           SumPairs(configuration, i, i + 1, [row = similarities.Row(i)](int j) { return Dissimilarity(row[j]); });
  return sums;
}

TargetSums SumTargets(const SymmetricMatrix& similarities) {
  const int count = similarities.Size();
  const int extra_zero_pairs = count / 2;
  TargetSums sums{count * (count - 1.0) / 2 + extra_zero_pairs, 0, 0};
  for (int i = 0; i < count; ++i) {
    double plain = 0, squares = 0;  // row by row, which loses fewer digits
    for (int j = i + 1; j < count; ++j) {
      const double target = Dissimilarity(similarities.Row(i)[j]);
      plain += target;
      squares += target * target;
    }
    sums.plain += plain;
    sums.squares += squares;
  }
  return sums;
}

Correlation Correlate(const TargetSums& targets, const DistanceSums& distances) {
  const double target_spread = targets.squares - targets.plain * targets.plain / targets.count;
  const double distance_spread = distances.squares - distances.plain * distances.plain / targets.count;
  if (!(target_spread > 0 && distance_spread > 0)) return std::nullopt;
  return (distances.products - targets.plain * distances.plain / targets.count) /
         std::sqrt(target_spread * distance_spread);
}

std::string RSquaredLabel() {
  const std::string superscript = Utf8ToAnsi("\xC2\xB2");
  return "R" + (superscript == "?" ? "2" : superscript) + " = ";
}

}  // namespace

Correlation MapCorrelation(const SymmetricMatrix& similarities, const T2dMatrix& configuration) {
  return Correlate(SumTargets(similarities), SumDistances(similarities, configuration));
}

std::string RSquaredText(Correlation r) {
  return RSquaredLabel() + (r ? FloatToStrF(*r * *r, FloatFormat::Fixed, 6, 4) : "");
}

PointMoveSearch::PointMoveSearch(const SymmetricMatrix& similarities, T2dMatrix& configuration, int& move_count)
    : similarities_(similarities),
      configuration_(configuration),
      move_count_(move_count),
      targets_(SumTargets(similarities)),
      distances_(SumDistances(similarities, configuration)),
      best_(Correlate(targets_, distances_)),
      row_(similarities.Size()) {}

void PointMoveSearch::Run(int degrees, TProgress& progress, const ShowMap& show) {
  struct Stage {
    double share;  // of the map's size
    double least_gain;
  };
  constexpr double kGain = 1e-4;
  constexpr int kMostPointsForFineGain = 30;
  const double last_gain = similarities_.Size() > kMostPointsForFineGain ? kGain : kGain / 10;
  const bool in_plane = configuration_.ColCount() == 2;
  const std::vector<Stage> stages =
      in_plane ? std::vector<Stage>{{1.0 / 3, kGain},
                                    {1.0 / 6, kGain},
                                    {0.1, kGain},
                                    {0.05, last_gain},
                                    {0.02, last_gain}}
               : std::vector<Stage>{{0.2, kGain}, {0.1, kGain}, {0.05, last_gain}, {0.02, last_gain}};
  for (const Stage& stage : stages) {
    const double size = in_plane ? MaxRadius(configuration_) : LargestRange(configuration_, degrees) / 2;
    Pass(size * stage.share, stage.least_gain, progress, show);
    if (progress.Stopped()) return;
  }
}

void PointMoveSearch::Pass(double step, double least_gain, TProgress& progress, const ShowMap& show) {
  for (bool gaining = true; gaining && !progress.Stopped();) {
    const Correlation before = best_;
    Round(step, progress, show);
    gaining = best_ && (!before || *best_ - *before >= least_gain);
  }
  CentreOnMidrange(configuration_);
  if (show) show();
  Report(3, progress);
}

void PointMoveSearch::Round(double step, TProgress& progress, const ShowMap& show) {
  for (int point = 0; point < similarities_.Size() && !progress.Stopped(); ++point) {
    ++move_count_;
    if (!Visit(point, step)) continue;
    if (show) show();
    Report(configuration_.ColCount() == 2 ? 4 : 3, progress);
  }
}

bool PointMoveSearch::Visit(int point, double step) {
  for (int j = 0; j < similarities_.Size(); ++j) row_[j] = Dissimilarity(similarities_.Get(point, j));
  const DistanceSums others = distances_ - SumsOfPoint(point);
  const auto helps = [&] {
    const DistanceSums sums = others + SumsOfPoint(point);
    const Correlation reached = Correlate(targets_, sums);
    if (!(reached > best_)) return false;
    best_ = reached;
    distances_ = sums;
    return true;
  };
  const Correlation before = best_;
  for (int t = 0; t < configuration_.ColCount(); ++t) {
    double& coordinate = configuration_.Row(point + 1)[t];
    const double start = coordinate;
    coordinate = start + step;
    if (helps()) continue;
    coordinate = start - step;
    if (!helps()) coordinate = start;
  }
  return best_ != before;
}

DistanceSums PointMoveSearch::SumsOfPoint(int point) const {
  return SumPairs(configuration_, point, 0, [row = row_.data()](int j) { return row[j]; });
}

void PointMoveSearch::Report(int decimals, TProgress& progress) const {
  progress.Status("Move: " + IntToStr(move_count_) + "    " + RSquaredLabel() +
                  FormatNumberField(5, decimals, best_ ? *best_ * *best_ : MissingValue));
}

}  // namespace quillbox::scaling
