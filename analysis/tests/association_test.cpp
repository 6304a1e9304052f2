#include "analysis/crosstab/association.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "analysis/crosstab/agreement.h"
#include "analysis/numeric/probability.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

// The definitions, pair by pair.
struct Plain {
  std::vector<double> x, y;
  double c = 0, d = 0, ties_x = 0, ties_y = 0, sum_tx = 0, sum_ty = 0;

  void CountPairs() {
    for (size_t i = 0; i < x.size(); ++i) {
      double tx = 0, ty = 0;
      for (size_t j = i + 1; j < x.size(); ++j) {
        const double s = (x[i] - x[j]) * (y[i] - y[j]);
        c += s > 0;
        d += s < 0;
        tx += x[i] == x[j];
        ty += y[i] == y[j];
      }
      ties_x += tx;
      ties_y += ty;
      sum_tx += tx * (tx - 1);
      sum_ty += ty * (ty - 1);
    }
  }
  static double Distinct(std::vector<double> v) {
    std::sort(v.begin(), v.end());
    return static_cast<double>(std::unique(v.begin(), v.end()) - v.begin());
  }
  static std::vector<double> Ranks(const std::vector<double>& v) {
    std::vector<double> ranks;
    for (const double a : v) {
      double less = 0, same = 0;
      for (const double b : v) less += b < a, same += b == a;
      ranks.push_back(less + (same + 1) / 2);
    }
    return ranks;
  }
  static double Correlation(const std::vector<double>& a, const std::vector<double>& b) {
    const double n = static_cast<double>(a.size());
    double ma = 0, mb = 0, ab = 0, aa = 0, bb = 0;
    for (size_t i = 0; i < a.size(); ++i) ma += a[i] / n, mb += b[i] / n;
    for (size_t i = 0; i < a.size(); ++i)
      ab += (a[i] - ma) * (b[i] - mb), aa += (a[i] - ma) * (a[i] - ma), bb += (b[i] - mb) * (b[i] - mb);
    return ab / std::sqrt(aa * bb);
  }
  double Value(Statistic statistic) const {
    const double n = static_cast<double>(x.size()), s = c - d;
    const double p = n * (n - 1) - 2 * ties_x, q = n * (n - 1) - 2 * ties_y, m = std::min(Distinct(x), Distinct(y));
    switch (statistic) {
      case Statistic::TauA: return 2 * s / (n * (n - 1));
      case Statistic::TauB: return 2 * s / std::sqrt(p * q);
      case Statistic::TauC: return 2 * m * s / (n * n * (m - 1));
      case Statistic::SomersD: return 4 * s / (p + q);
      case Statistic::SomersDxy: return 2 * s / q;
      case Statistic::SomersDyx: return 2 * s / p;
      case Statistic::Gamma: return s / (c + d);
      case Statistic::SpearmansRho: return Correlation(Ranks(x), Ranks(y));
      default: return Correlation(x, y);
    }
  }
  double Probability() const {
    const double n = static_cast<double>(x.size()), g = n * (n - 1) * (n - 2), h = g / 3, l = n * (n - 1) / 2;
    const double v = (h - sum_tx) * (h - sum_ty) / g + (l - ties_x) * (l - ties_y) / l;
    return NormalTailProbability(std::fabs(c - d) / std::sqrt(std::fabs(v)));
  }
};

// Few and many groups, whole and broken values, many and hardly any ties.
TEST(Association, SameAsThePairByPairDefinitions) {
  RandomGenerator random(5);
  for (int round = 0; round < 60; ++round) {
    const int cases = 30 + random.Next(400), group_count = round % 3 == 0 ? 200 : 2 + random.Next(20);
    const int values = round % 4 == 0 ? 1000 : 4;
    const double divisor = round % 5 == 0 ? 7 : 1;
    Plain plain;
    for (int i = 0; i < cases; ++i) {
      plain.x.push_back(random.Next(group_count) * 1.5 - 20);
      plain.y.push_back(random.Next(3) == 0 ? 0 : random.Next(values) / divisor);
    }
    plain.CountPairs();
    CaseGroups groups;
    groups.numbers = plain.x;
    std::sort(groups.numbers.begin(), groups.numbers.end());
    groups.numbers.erase(std::unique(groups.numbers.begin(), groups.numbers.end()), groups.numbers.end());
    groups.sizes.assign(groups.numbers.size(), 0);
    std::vector<CaseValue> listed;
    for (int i = 0; i < cases; ++i) {
      const auto at =
          std::lower_bound(groups.numbers.begin(), groups.numbers.end(), plain.x[static_cast<size_t>(i)]);
      groups.of_case.push_back(static_cast<int>(at - groups.numbers.begin()));
      ++groups.sizes[static_cast<size_t>(groups.of_case.back())];
      if (plain.y[static_cast<size_t>(i)] != 0)
        listed.push_back({groups.of_case.back(), plain.y[static_cast<size_t>(i)]});
    }
    for (int s = static_cast<int>(Statistic::TauA); s <= static_cast<int>(Statistic::PearsonsR); ++s) {
      const auto statistic = static_cast<Statistic>(s);
      const Association found = CaseAssociation(statistic, groups).Compute(listed);
      ASSERT_NEAR(found.statistic, plain.Value(statistic), 1e-9) << "round " << round << ", statistic " << s;
      if (statistic <= Statistic::Gamma) {
        ASSERT_NEAR(found.probability, plain.Probability(), 1e-9) << "round " << round;
      }
    }
  }
}

TEST(Association, MissingWhereNothingCanBeSaid) {
  const CaseGroups one = {{0, 0, 0}, {3}, {1}}, two = {{0, 0, 1, 1}, {2, 2}, {1, 2}};
  const std::vector<CaseValue> constant = {{0, 1}, {0, 1}, {1, 1}, {1, 1}}, by_group = {{1, 2}, {1, 2}};
  for (int s = static_cast<int>(Statistic::StudentsF); s <= static_cast<int>(Statistic::PearsonsR); ++s) {
    const auto statistic = static_cast<Statistic>(s);
    EXPECT_EQ(CaseAssociation(statistic, two).Compute(constant).statistic, MissingValue) << s;
    EXPECT_EQ(CaseAssociation(statistic, two).Compute({}).statistic, MissingValue) << s;
    EXPECT_EQ(CaseAssociation(statistic, one).Compute(std::vector<CaseValue>{{0, 2}, {0, 1}}).statistic,
              MissingValue)
        << s;
  }
  EXPECT_EQ(CaseAssociation(Statistic::StudentsF, two).Compute(by_group).statistic, MissingValue)
      << "no variance within";
  CaseGroups many;
  for (int i = 0; i < 600; ++i) many.of_case.push_back(i / 2);
  many.sizes.assign(300, 2);
  EXPECT_EQ(CaseAssociation(Statistic::StudentsF, many).Compute(by_group).statistic, MissingValue)
      << "too many groups";
}

// Codes of each case, one for each coder.
double Agree(Agreement kind, const std::vector<std::vector<double>>& given) {
  std::vector<Code> codes;
  for (size_t c = 0; c < given.size(); ++c)
    for (size_t coder = 0; coder < given[c].size(); ++coder)
      if (given[c][coder] != 0) codes.push_back({static_cast<int>(c), static_cast<int>(coder), given[c][coder]});
  const int cases = static_cast<int>(given.size()), coders = static_cast<int>(given[0].size());
  return kind == Agreement::IntraclassR ? IntraclassR(codes, cases, coders)
                                        : AgreementCoefficient(kind, codes, cases, coders);
}

TEST(Agreement, Coefficients) {
  constexpr double kBlank = MissingValue;
  struct Sample {
    std::vector<std::vector<double>> given;
    double expected[8];  // in the order of the list
  };
  const Sample samples[] = {
      {{{1, 1}, {0, 0}, {1, 0}, {1, 1}}, {75, 0.5, 0.4667, 0.5, 0.4667, 0.5, 0.5, 0.5714}},
      {{{0, 0}, {1, 2}, {2, 1}, {2, 2}, {0, 1}, {2, 2}}, {50, 0.2174, 0.2, 0.25, 0.6364, 0.64, 0.625, 0.6531}},
      {{{1, 1}, {1, 1}}, {100, kBlank, kBlank, kBlank, kBlank, kBlank, kBlank, kBlank}},
      {{{0, 1}, {1, 0}}, {0, -1, -1, -1, -1, -1, -1, -1}},
      {{{1, 1}, {0, 0}, {3, 3}}, {100, 1, 1, 1, 1, 1, 1, 1}},
      // Codes 0 and 5 stand side by side: a disagreement weighs 1.
      {{{0, 5}, {5, 0}, {5, 5}, {0, 5}, {0, 0}}, {40, -0.1538, -0.2, -0.2, -0.2, -0.1538, -0.2, -0.1667}},
      {{{0, 1, 1}, {1, 0, 2}, {2, 2, 2}, {0, 0, 0}, {3, 2, 1}},
       {46.6667, 0.2593, 0.2405, 0.2889, 0.4903, 0.4903, 0.6267, 0.5}},
  };
  for (const Sample& sample : samples)
    for (int kind = 1; kind <= 8; ++kind)
      EXPECT_NEAR(Agree(static_cast<Agreement>(kind), sample.given), sample.expected[kind - 1], 5e-4)
          << "sample " << &sample - samples << ", kind " << kind;
  EXPECT_NEAR(Agree(Agreement::PctAgreement, {{1, 1, 0}, {0, 0, 0}}), 100 * 4 / 6.0, 1e-9) << "all pairs of coders";
}

}  // namespace
}  // namespace quillbox
