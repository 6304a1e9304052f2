#include "analysis/discriminant/functions.h"

#include <algorithm>

#include "analysis/numeric/eigenpairs.h"
#include "analysis/numeric/probability.h"

namespace quillbox {
namespace {

constexpr double kNoDifference = 1e-12;  // a sum of roots that is only rounding

double BartlettsFactor(const GroupMoments& moments) {
  return moments.case_count - 1 - (moments.PredictorCount() + moments.GroupCount()) / 2.0;
}

double SumOfLogarithms(std::span<const double> roots) {
  double sum = 0;
  for (const double root : roots) sum += std::log1p(root);
  return sum;
}

struct Roots {
  double trace = 0;
  TFixedVector values;   // descending
  TFixedMatrix vectors;  // a column for each, not normalised
};

// The roots of the inverse of the sums within the groups x those between them, from the symmetric
// matrix that has the same ones.
Roots ExactRoots(const TFixedMatrix& between, const TFixedMatrix& whitening, int wanted) {
  const TFixedMatrix symmetric = MatMultiply(MatTranspose(whitening), MatMultiply(between, whitening));
  const std::vector<Eigenpair> ascending = Tqli(HouseholderReduce(symmetric));
  Roots found;
  for (const Eigenpair& pair : ascending) found.trace += pair.value;
  const auto largest = ascending.rbegin();
  int count = 0;
  while (count < wanted && largest[count].value > kNoDifference) ++count;

  TFixedMatrix vectors(symmetric.RowCount(), count);
  for (int k = 0; k < count; ++k) {
    found.values.push_back(largest[k].value);
    for (int i = 0; i < vectors.RowCount(); ++i) vectors(i, k) = largest[k].vector[i];
  }
  found.vectors = MatMultiply(whitening, vectors);
  return found;
}

std::vector<DiscriminantFunction> TestRoots(const Roots& found, const GroupMoments& moments) {
  std::vector<DiscriminantFunction> functions;
  for (int i = 0; i < std::ssize(found.values); ++i) {
    const double root = found.values[i];
    const double chi_squared = BartlettsFactor(moments) * SumOfLogarithms(std::span(found.values).subspan(i));
    const int df = (moments.PredictorCount() - i) * (moments.GroupCount() - 1 - i);
    functions.push_back({root, 100 * root / found.trace, std::sqrt(root / (1 + root)), chi_squared, df,
                         ChiSquareProbability(df, chi_squared)});
  }
  return functions;
}

WilksTest TestAllRoots(const TFixedVector& roots, const GroupMoments& moments) {
  const double logarithm = SumOfLogarithms(roots);
  const double p = moments.PredictorCount(), between = moments.GroupCount() - 1;
  const double divisor = p * p + between * between - 5;
  const double s = divisor > 0 ? std::sqrt((p * p * between * between - 4) / divisor) : 1;
  const double df1 = p * between;
  const double df2 = BartlettsFactor(moments) * s - (df1 - 2) / 2;
  const double raos_f = std::expm1(logarithm / s) * df2 / df1;
  return {std::exp(-logarithm), BartlettsFactor(moments) * logarithm, static_cast<int>(df1),
          FProbability(raos_f, df1, df2)};
}

std::vector<UnivariateTest> TestPredictors(const GroupMoments& moments) {
  const int df1 = moments.GroupCount() - 1, df2 = moments.case_count - moments.GroupCount();
  std::vector<UnivariateTest> tests;
  for (int i = 0; i < moments.PredictorCount(); ++i) {
    const double within = moments.within(i, i), total = moments.total(i, i);
    const double f = std::max(total - within, 0.0) / df1 / (within / df2);
    tests.push_back({within / total, f, FProbability(f, df1, df2)});
  }
  return tests;
}

// The vectors, each scaled so that its scores have the variance 1 under `covariance`.
TFixedMatrix WithUnitVariance(TFixedMatrix vectors, const TFixedMatrix& covariance) {
  const TFixedMatrix products = MatMultiply(covariance, vectors);
  for (int k = 0; k < vectors.ColCount(); ++k) {
    double variance = 0;
    for (int i = 0; i < vectors.RowCount(); ++i) variance += vectors(i, k) * products(i, k);
    for (int i = 0; i < vectors.RowCount(); ++i) vectors(i, k) /= std::sqrt(variance);
  }
  return vectors;
}

void AddCoefficients(const TFixedMatrix& vectors, const GroupMoments& moments, DiscriminantFunctions& result) {
  result.raw = result.standardized = WithUnitVariance(vectors, result.within_covariance);
  result.correlations = MatMultiply(result.total_covariance, WithUnitVariance(vectors, result.total_covariance));
  result.constants.assign(vectors.ColCount(), 0);
  for (int i = 0; i < vectors.RowCount(); ++i) {
    for (double& coefficient : result.standardized.Row(i)) coefficient *= std::sqrt(result.within_covariance(i, i));
    for (double& covariance : result.correlations.Row(i)) covariance /= std::sqrt(result.total_covariance(i, i));
    AddMultiple(result.constants, -moments.grand_means[i], result.raw.Row(i));
  }
}

}  // namespace

DiscriminantFunctions ComputeFunctions(const GroupMoments& moments) {
  DiscriminantFunctions result;
  TFixedMatrix inverse = moments.within;
  result.inverse_converged = MatInverseSVD(inverse);
  const TFixedMatrix between = MatSubtract(moments.total, moments.within);
  const int wanted = std::min(moments.PredictorCount(), moments.GroupCount() - 1);
  const Roots found = ExactRoots(between, MatMultiply(inverse, moments.within_factor), wanted);
  if (found.values.empty() || found.trace < kNoDifference)
    throw ECannotClassify(
        "The groups do not differ in these predictors. Tick other keywords under \"Predictors\".");

  const int degrees_of_freedom = moments.case_count - moments.GroupCount();
  result.within_covariance = moments.within.Scaled(1.0 / degrees_of_freedom);
  result.total_covariance = moments.total.Scaled(1.0 / (moments.case_count - 1));
  result.inverse_covariance = inverse.Scaled(degrees_of_freedom);
  result.functions = TestRoots(found, moments);
  result.wilks = TestAllRoots(found.values, moments);
  result.univariate = TestPredictors(moments);
  AddCoefficients(found.vectors, moments, result);
  return result;
}

}  // namespace quillbox
