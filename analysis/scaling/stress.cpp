#include <array>
#include <vector>

#include "analysis/scaling/lanes.h"
#include "analysis/scaling/scaling.h"

namespace quillbox::scaling {

namespace {

// One walk over the pairs gives both the stress of the points and their Guttman transform.
// The transform's matrix is never stored: each pair pushes its two points apart.
template <int kDimensions>
class StressWalk {
 public:
  StressWalk(const SymmetricMatrix& similarities, TProgress& progress)
      : similarities_(similarities), progress_(progress) {}

  double Stress(const T2dMatrix& configuration) {
    const int count = similarities_.Size();
    for (int t = 0; t < kDimensions; ++t) {
      axes_[t].resize(count);
      for (int i = 0; i < count; ++i) axes_[t][i] = configuration.Row(i + 1)[t];
      pushes_[t].assign(count, 0);
    }
    misfit_ = extent_ = 0;
    for (int i = 0; i < count; ++i) {
      progress_.Stopped();  // lets the windows live; the caller ends between two walks
      InLanes(i + 1, count, [&](auto lanes, int begin, int end) { Pairs<decltype(lanes)>(i, begin, end); });
    }
    return extent_ > 0 ? std::sqrt(misfit_ / extent_) : 0;
  }

  // Of the configuration whose stress was asked for last.
  void Transform(T2dMatrix& configuration) const {
    const int count = similarities_.Size();
    for (int t = 0; t < kDimensions; ++t)
      for (int i = 0; i < count; ++i) configuration.Row(i + 1)[t] = pushes_[t][i] / count;
  }

 private:
  template <class Number>
  void Pairs(int i, int begin, int end) {
    // Changes no distance but 0, where it keeps the push at 0 without a decision.
    constexpr double kAlmostNothing = 1e-200;
    const float* const row = similarities_.Row(i);
    std::array<const double*, kDimensions> axes;
    std::array<double*, kDimensions> pushes;
    std::array<double, kDimensions> own;
    for (int t = 0; t < kDimensions; ++t) {
      axes[t] = axes_[t].data();
      pushes[t] = pushes_[t].data();
      own[t] = axes[t][i];
    }
    Number misfit{}, extent{}, own_push[kDimensions]{};
    for (int j = begin; j < end; j += sizeof(Number) / sizeof(double)) {
      Number apart[kDimensions], square{}, target, other;
#pragma GCC unroll 3
      for (int t = 0; t < kDimensions; ++t) {
        Load(other, axes[t] + j);
        apart[t] = own[t] - other;
        square += apart[t] * apart[t];
      }
      LoadDissimilarity(target, row + j);
      const Number distance = Root(square);
      misfit += (distance - target) * (distance - target);
      extent += square;
      const Number ratio = target / (distance + kAlmostNothing);
#pragma GCC unroll 3
      for (int t = 0; t < kDimensions; ++t) {
        Load(other, pushes[t] + j);
        Store(pushes[t] + j, other - ratio * apart[t]);
        own_push[t] += ratio * apart[t];
      }
    }
    for (int t = 0; t < kDimensions; ++t) pushes[t][i] += Total(own_push[t]);
    misfit_ += Total(misfit);
    extent_ += Total(extent);
  }

  const SymmetricMatrix& similarities_;
  TProgress& progress_;
  std::array<std::vector<double>, kDimensions> axes_, pushes_;
  double misfit_ = 0, extent_ = 0;
};

template <int kDimensions>
double Minimise(const SymmetricMatrix& similarities, const ScalingOptions& options, T2dMatrix& configuration,
                TProgress& progress, const ShowMap& show) {
  constexpr int kIterationsBetweenMaps = 25;
  StressWalk<kDimensions> walk(similarities, progress);
  double stress = walk.Stress(configuration);
  if (options.max_iterations <= 0) return stress;
  for (int iteration = 1; !progress.Stopped(); ++iteration) {
    const double before = stress;
    walk.Transform(configuration);
    stress = walk.Stress(configuration);
    progress.Status("Stress = " + FloatToStrF(stress, FloatFormat::Fixed, 10, options.tolerance_digits) +
                    "     Iteration = " + IntToStr(iteration));
    if (show && (options.animation || iteration % kIterationsBetweenMaps == 0)) show();
    if (iteration > 1 && (iteration >= options.max_iterations || std::abs(stress - before) < options.Tolerance()))
      break;
  }
  return stress;
}

}  // namespace

double MinimiseStress(const SymmetricMatrix& similarities, const ScalingOptions& options, T2dMatrix& configuration,
                      TProgress& progress, const ShowMap& show) {
  const auto minimise = configuration.ColCount() == 2 ? Minimise<2> : Minimise<3>;
  return minimise(similarities, options, configuration, progress, show);
}

}  // namespace quillbox::scaling
