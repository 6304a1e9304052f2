#include "analysis/discriminant/moments.h"

#include <algorithm>

namespace quillbox {
namespace {

// A share of a sum of squares below which the rest is rounding.
constexpr double kNoVariance = 1e-11;
// A predictor of whose variance the others explain all but this share would make the inverse meaningless.
constexpr double kNoVarianceOfItsOwn = 1e-8;

struct Sums {
  TFixedMatrix of_groups;  // group x chosen keyword
  TFixedMatrix products;   // the lower half
};

std::vector<int> PlacesAmong(const std::vector<int>& chosen, size_t keyword_count) {
  std::vector<int> places(keyword_count, -1);
  for (int i = 0; i < std::ssize(chosen); ++i) places[chosen[i]] = i;
  return places;
}

Sums SumCases(const DiscriminantCases& data, const std::vector<int>& chosen, TProgress& progress) {
  const int p = static_cast<int>(chosen.size());
  const std::vector<int> places = PlacesAmong(chosen, data.keywords.size());
  Sums sums{TFixedMatrix(static_cast<int>(data.groups.size()), p), TFixedMatrix(p, p)};
  std::vector<DiscriminantCases::Share> before;
  for (size_t c = 0; c < data.cases.size(); ++c) {
    ReportCase(progress, c, data.cases.size(), 0, 30);
    const int group = data.cases[c].group;
    before.clear();
    for (const DiscriminantCases::Share& share : data.SharesOf(data.cases[c])) {
      const int i = places[share.keyword];
      if (i < 0) continue;
      before.push_back({i, share.value});
      sums.of_groups(group, i) += share.value;
      for (const DiscriminantCases::Share& other : before)
        sums.products(i, other.keyword) += share.value * other.value;
    }
  }
  return sums;
}

// The lower half of the sums of squares and cross-products within the groups.
TFixedMatrix WithinGroups(const Sums& sums, const std::vector<int>& group_sizes) {
  TFixedMatrix within = sums.products;
  for (int g = 0; g < std::ssize(group_sizes); ++g)
    for (int i = 0; i < within.RowCount(); ++i)
      AddMultiple(within.Row(i).first(i + 1), -sums.of_groups(g, i) / group_sizes[g], sums.of_groups.Row(g));
  return within;
}

// Takes the chosen keywords one by one into a Cholesky factor of `within`, which tells how much of
// each one's variance is its own. Returns the places of those that are kept.
std::vector<int> ScreenPredictors(const TFixedMatrix& within, const TFixedMatrix& products,
                                  const std::vector<std::string>& names, GroupMoments& moments) {
  const int degrees_of_freedom = moments.case_count - moments.GroupCount();
  std::vector<int> kept;
  std::vector<TFixedVector> factor;
  for (int i = 0; i < within.RowCount(); ++i) {
    if (within(i, i) <= kNoVariance * products(i, i)) {
      moments.constant.push_back(names[i]);
      continue;
    }
    TFixedVector row;
    for (size_t k = 0; k < kept.size(); ++k)
      row.push_back((within(i, kept[k]) - DotProduct(row, factor[k])) / factor[k][k]);
    const double own = within(i, i) - DotProduct(row, row);
    if (own <= kNoVarianceOfItsOwn * within(i, i) || std::ssize(kept) == degrees_of_freedom) {
      moments.redundant.push_back(names[i]);
      continue;
    }
    row.push_back(std::sqrt(own));
    factor.push_back(std::move(row));
    kept.push_back(i);
  }
  const int count = static_cast<int>(kept.size());
  moments.within_factor = TFixedMatrix(count, count);
  for (int i = 0; i < count; ++i)
    std::copy(factor[i].begin(), factor[i].end(), moments.within_factor.Row(i).begin());
  return kept;
}

void FillMatrices(const Sums& sums, const TFixedMatrix& within, const std::vector<int>& kept,
                  GroupMoments& moments) {
  const int p = moments.PredictorCount();
  moments.means = TFixedMatrix(moments.GroupCount(), p);
  moments.grand_means.assign(p, 0);
  for (int g = 0; g < moments.GroupCount(); ++g) {
    for (int i = 0; i < p; ++i) {
      moments.means(g, i) = sums.of_groups(g, kept[i]) / moments.group_sizes[g];
      moments.grand_means[i] += sums.of_groups(g, kept[i]) / moments.case_count;
    }
  }
  moments.within = moments.total = TFixedMatrix(p, p);
  for (int i = 0; i < p; ++i) {
    for (int j = 0; j <= i; ++j) {
      moments.within(i, j) = moments.within(j, i) = within(kept[i], kept[j]);
      moments.total(i, j) = moments.total(j, i) =
          sums.products(kept[i], kept[j]) - moments.case_count * moments.grand_means[i] * moments.grand_means[j];
    }
  }
}

}  // namespace

void ReportCase(TProgress& progress, size_t done, size_t count, double from, double to) {
  constexpr size_t kCasesBetweenReports = 100;
  if (progress.Stopped()) throw EAbort();
  if (done % kCasesBetweenReports == 0)
    progress.Percent(from + (to - from) * static_cast<double>(done + 1) / static_cast<double>(count));
}

GroupMoments ComputeMoments(const DiscriminantCases& data, const std::vector<int>& chosen, TProgress& progress) {
  if (chosen.empty())
    throw ECannotClassify("No predictor is chosen. Tick at least one keyword under \"Predictors\".");
  GroupMoments moments;
  moments.group_sizes = GroupSizes(data);
  moments.case_count = static_cast<int>(data.cases.size());

  const Sums sums = SumCases(data, chosen, progress);
  const TFixedMatrix within = WithinGroups(sums, moments.group_sizes);
  std::vector<std::string> names;
  for (const int keyword : chosen) names.push_back(data.keywords[keyword]);
  const std::vector<int> kept = ScreenPredictors(within, sums.products, names, moments);
  if (kept.empty())
    throw ECannotClassify(
        "None of the predictors varies within the groups. Tick other keywords under \"Predictors\".");

  std::vector<int> kept_keywords;
  for (const int place : kept) {
    moments.predictors.push_back(names[place]);
    kept_keywords.push_back(chosen[place]);
  }
  moments.predictor_of_keyword = PlacesAmong(kept_keywords, data.keywords.size());
  FillMatrices(sums, within, kept, moments);
  return moments;
}

}  // namespace quillbox
