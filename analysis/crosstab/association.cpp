#include "analysis/crosstab/association.h"

#include <algorithm>
#include <cmath>

#include "analysis/numeric/probability.h"

namespace quillbox {
namespace {

template <class Term>
Association OverGroups(std::span<const double> observed, std::span<const GroupValue> groups, double case_count,
                       double total, const Term& term) {
  double sum = 0;
  for (size_t i = 0; i < groups.size(); ++i) sum += term(observed[i], groups[i].cases / case_count * total);
  if (groups.size() < 2) return {sum, MissingValue};
  return {sum, ChiSquareProbability(static_cast<double>(groups.size() - 1), sum)};
}

// How many cases stand in the groups before each group. Blocks keep an addition cheap
// however many groups there are.
class CasesBefore {
 public:
  explicit CasesBefore(size_t groups)
      : in_block_((groups / kBlock + 1) * kBlock, 0), blocks_(groups / kBlock + 1, 0) {}

  std::int64_t operator[](size_t group) const { return blocks_[group / kBlock] + in_block_[group]; }
  void Add(size_t group) {
    const size_t block = group / kBlock;
    const int place = static_cast<int>(group % kBlock);
    int* const counts = in_block_.data() + block * kBlock;
    for (int i = 0; i < kBlock; ++i) counts[i] += i > place;
    for (size_t b = block + 1; b < blocks_.size(); ++b) ++blocks_[b];
  }
  void Add(const std::int64_t* counts, size_t groups) {
    std::int64_t before = 0;
    int running = 0;
    for (size_t g = 0; g < in_block_.size(); ++g) {
      if (g % kBlock == 0) {
        before += running;
        running = 0;
        blocks_[g / kBlock] += before;
      }
      in_block_[g] += running;
      if (g < groups) running += static_cast<int>(counts[g]);
    }
  }

 private:
  static constexpr int kBlock = 16;
  std::vector<int> in_block_;
  std::vector<std::int64_t> blocks_;
};

class PairCounter {
 public:
  explicit PairCounter(size_t groups) : groups_(groups), before_(groups) {}

  void Counts(const std::int64_t* counts, std::int64_t n) {
    for (size_t g = 0; seen_ > 0 && g < groups_; ++g) {
      concordant += counts[g] * before_[g];
      discordant += counts[g] * (seen_ - before_[g + 1]);
    }
    before_.Add(counts, groups_);
    Level(n);
  }
  void Cases(std::span<const Levels::Item> items) {
    for (const Levels::Item& item : items) {
      concordant += before_[static_cast<size_t>(item.group)];
      discordant += seen_ - before_[static_cast<size_t>(item.group) + 1];
    }
    for (const Levels::Item& item : items) before_.Add(static_cast<size_t>(item.group));
    Level(static_cast<std::int64_t>(items.size()));
  }

  std::int64_t concordant = 0, discordant = 0, ties = 0, levels = 0;
  double sum_t = 0;

 private:
  void Level(std::int64_t n) {
    seen_ += n;
    ++levels;
    if (n == 1) return;
    ties += n * (n - 1) / 2;
    sum_t += static_cast<double>(n) * static_cast<double>(n - 1) * static_cast<double>(n - 2) / 3;
  }
  const size_t groups_;
  CasesBefore before_;
  std::int64_t seen_ = 0;
};

}  // namespace

Association ChiSquare(std::span<const double> observed, std::span<const GroupValue> groups, double case_count,
                      double total) {
  return OverGroups(observed, groups, case_count, total, [](double o, double e) { return (o - e) * (o - e) / e; });
}

Association LikelihoodRatio(std::span<const double> observed, std::span<const GroupValue> groups, double case_count,
                            double total) {
  return OverGroups(observed, groups, case_count, total,
                    [](double o, double e) { return o > 0 ? 2 * o * std::log(o / e) : 0; });
}

CaseAssociation::CaseAssociation(Statistic statistic, const CaseGroups& groups)
    : statistic_(statistic),
      groups_(groups),
      n_(static_cast<std::int64_t>(groups.of_case.size())),
      levels_(groups.sizes),
      sums_(groups.sizes.size()) {
  std::int64_t before = 0;
  double mean = 0;
  for (size_t g = 0; g < groups.sizes.size(); ++g) {
    const std::int64_t size = groups.sizes[g];
    ties_x_ += size * (size - 1) / 2;
    sum_tx_ += static_cast<double>(size) * static_cast<double>(size - 1) * static_cast<double>(size - 2) / 3;
    if (statistic == Statistic::PearsonsR)
      x_.push_back(groups.numbers[g]);
    else
      x_.push_back(static_cast<double>(before) + static_cast<double>(size + 1) / 2);
    mean += x_.back() * static_cast<double>(size) / static_cast<double>(n_);
    before += size;
  }
  for (size_t g = 0; g < x_.size(); ++g) {
    x_[g] -= mean;
    sxx_ += x_[g] * x_[g] * static_cast<double>(groups.sizes[g]);
  }
  if (groups.sizes.size() < 2) sxx_ = 0;
}

Association CaseAssociation::Compute(std::span<const CaseValue> values) {
  switch (statistic_) {
    case Statistic::StudentsF: return OneWayF(values);
    case Statistic::PearsonsR: return PearsonR(values);
    case Statistic::SpearmansRho: return SpearmansRho(values);
    default: return PairStatistic(values);
  }
}

Association CaseAssociation::OneWayF(std::span<const CaseValue> values) {
  constexpr size_t kMostGroups = 256;
  const size_t groups = groups_.sizes.size();
  if (groups < 2 || groups > kMostGroups) return {};
  std::fill(sums_.begin(), sums_.end(), 0);
  double squares = 0, sum = 0;
  for (const CaseValue& value : values) {
    sums_[static_cast<size_t>(value.group)] += value.y;
    squares += value.y * value.y;
  }
  double between = 0;
  for (size_t g = 0; g < groups; ++g) {
    between += sums_[g] * sums_[g] / static_cast<double>(groups_.sizes[g]);
    sum += sums_[g];
  }
  const double df1 = static_cast<double>(groups) - 1, df2 = static_cast<double>(n_) - static_cast<double>(groups);
  const double ssb = between - sum * sum / static_cast<double>(n_), ssw = squares - between;
  // Sums of fractions that should be equal differ in their last digits.
  const double nothing = 1e-12 * squares;
  if (df2 <= 0 || ssb <= nothing || ssw <= nothing) return {};
  const double f = (ssb / df1) / (ssw / df2);
  return {f, FProbability(f, df1, df2)};
}

Association CaseAssociation::PearsonR(std::span<const CaseValue> values) const {
  double sxy = 0, sum = 0, squares = 0;
  for (const CaseValue& value : values) {
    sxy += value.y * x_[static_cast<size_t>(value.group)];
    sum += value.y;
    squares += value.y * value.y;
  }
  const double syy = squares - sum * sum / static_cast<double>(n_);
  if (sxx_ <= 0 || syy <= 1e-12 * squares) return {};
  const double r = sxy / std::sqrt(sxx_ * syy);
  return {r, RProbability(static_cast<int>(n_), r)};
}

Association CaseAssociation::SpearmansRho(std::span<const CaseValue> values) {
  struct {
    const std::vector<double>& x;
    double mean;
    double seen = 0, sxy = 0, syy = 0;

    void Level(double sum_x, double n) {
      const double rank = seen + (n + 1) / 2 - mean;
      sxy += rank * sum_x;
      syy += rank * rank * n;
      seen += n;
    }
    void Counts(const std::int64_t* counts, std::int64_t n) {
      double sum_x = 0;
      for (size_t g = 0; g < x.size(); ++g) sum_x += x[g] * static_cast<double>(counts[g]);
      Level(sum_x, static_cast<double>(n));
    }
    void Cases(std::span<const Levels::Item> items) {
      double sum_x = 0;
      for (const Levels::Item& item : items) sum_x += x[static_cast<size_t>(item.group)];
      Level(sum_x, static_cast<double>(items.size()));
    }
  } ranks{x_, static_cast<double>(n_ + 1) / 2};
  levels_.Visit(values, ranks);
  if (sxx_ <= 0 || ranks.syy <= 0) return {};
  const double rho = ranks.sxy / std::sqrt(sxx_ * ranks.syy);
  return {rho, RProbability(static_cast<int>(n_), rho)};
}

Association CaseAssociation::PairStatistic(std::span<const CaseValue> values) {
  PairCounter pairs(groups_.sizes.size());
  levels_.Visit(values, pairs);
  const double c = static_cast<double>(pairs.concordant), d = static_cast<double>(pairs.discordant);
  if (c + d == 0) return {};
  const double n = static_cast<double>(n_), s = c - d;
  const double ties_x = static_cast<double>(ties_x_), ties_y = static_cast<double>(pairs.ties);
  const double p = n * (n - 1) - 2 * ties_x, q = n * (n - 1) - 2 * ties_y;
  const double m =
      static_cast<double>(std::min<std::int64_t>(static_cast<std::int64_t>(groups_.sizes.size()), pairs.levels));

  Association result;
  switch (statistic_) {
    case Statistic::TauA: result.statistic = 2 * s / (n * (n - 1)); break;
    case Statistic::TauB: result.statistic = 2 * s / (std::sqrt(p) * std::sqrt(q)); break;
    case Statistic::TauC: result.statistic = 2 * m * s / (n * n * (m - 1)); break;
    case Statistic::SomersD: result.statistic = s / ((p + q) / 4); break;
    case Statistic::SomersDxy: result.statistic = s / (q / 2); break;
    case Statistic::SomersDyx: result.statistic = s / (p / 2); break;
    default: result.statistic = s / (c + d); break;
  }
  const double g = n * (n - 1) * (n - 2), h = g / 3, l = n * (n - 1) / 2;
  const double v = (h - sum_tx_) * (h - pairs.sum_t) / g + (l - ties_x) * (l - ties_y) / l;
  if (g > 0 && v != 0) result.probability = NormalTailProbability(std::fabs(s) / std::sqrt(std::fabs(v)));
  return result;
}

}  // namespace quillbox
