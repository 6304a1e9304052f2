#include "analysis/scaling/power_eigenvectors.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <vector>

#include "platform/base/numbers.h"

namespace quillbox::scaling {

namespace {

using Vector = std::vector<double>;
constexpr double kNearlyZero = 1e-15;
constexpr double kNoiseOfFirstValue = 1e-12;  // what deflation leaves of a matrix that is used up

double Dot(const Vector& a, const Vector& b) { return std::inner_product(a.begin(), a.end(), b.begin(), 0.0); }

// With its sign; the last of equal ones.
double GreatestComponent(const Vector& x) {
  return *std::max_element(x.rbegin(), x.rend(), [](double a, double b) { return std::abs(a) < std::abs(b); });
}

void Divide(Vector& x, double divisor) {
  for (double& component : x) component /= divisor;
}

Vector AitkenLimit(const std::array<Vector, 3>& history) {
  Vector limit = history[0];
  for (std::size_t i = 0; i < limit.size(); ++i) {
    const double step = history[1][i] - history[0][i];
    const double bend = history[2][i] - 2 * history[1][i] + history[0][i];
    if (std::abs(bend) > kNearlyZero) limit[i] -= step * step / bend;
  }
  return limit;
}

// Finds one eigenpair after the other. The matrix is deflated by keeping every vector at
// right angles to those found, which also holds where eigenvalues repeat.
class PowerMethod {
 public:
  PowerMethod(const SymmetricOperator& matrix, double tolerance, int max_iterations, TProgress& progress)
      : matrix_(matrix), tolerance_(tolerance), max_iterations_(max_iterations), progress_(progress) {}

  EigenError FindNext(Vector& x, double& value) {
    x = StartVector();
    const EigenError error = Iterate(x, value);
    if (found_.empty()) least_value_ = std::max(kNearlyZero, std::abs(value) * kNoiseOfFirstValue);
    found_.push_back(x);
    return error;
  }

 private:
  // The same every time, and not all ones: a centred matrix turns those into nothing.
  Vector StartVector() {
    Vector x(matrix_.size);
    for (double& component : x) component = random_.Next() - 0.5;
    Deflate(x);
    Divide(x, GreatestComponent(x));
    return x;
  }

  void Deflate(Vector& x) const {
    for (const Vector& earlier : found_) {
      const double share = Dot(x, earlier) / Dot(earlier, earlier);
      for (std::size_t i = 0; i < x.size(); ++i) x[i] -= share * earlier[i];
    }
  }

  Vector Times(const Vector& x) const {
    Vector product(x.size());
    matrix_.multiply(x, product);
    Deflate(product);
    return product;
  }

  // Aitken's guess is taken only when it is nearer to the dominant pair. Where eigenvalues
  // lie close together, as they do for words, it leads astray otherwise.
  void Accelerate(const std::array<Vector, 3>& history, Vector& x, Vector& product) const {
    Vector guess = AitkenLimit(history);
    Deflate(guess);
    Vector guess_product = Times(guess);
    const auto quotient = [](const Vector& v, const Vector& times) { return std::abs(Dot(v, times)) / Dot(v, v); };
    if (!(quotient(guess, guess_product) > quotient(x, product))) return;
    const double scale = GreatestComponent(guess);
    x = std::move(guess);
    product = std::move(guess_product);
    Divide(x, scale);
    Divide(product, scale);
  }

  // Two components of equal size and opposite sign may take turns at being the greatest.
  bool Converged(const Vector& before, const Vector& after) const {
    const double sign = Dot(before, after) < 0 ? -1 : 1;
    for (std::size_t i = 0; i < before.size(); ++i)
      if (std::abs(before[i] - sign * after[i]) > tolerance_) return false;
    return true;
  }

  EigenError Iterate(Vector& x, double& value) const {
    constexpr int kIterationsBetweenReports = 5;
    std::array<Vector, 3> history{x};
    for (int iteration = 1; iteration <= max_iterations_; ++iteration) {
      if (progress_.Stopped()) return EigenError::Stopped;
      if (iteration % kIterationsBetweenReports == 0)
        progress_.Status(Format("Dimension: %d     Iteration: %d", {found_.size() + 1, iteration}));
      const std::size_t slot = iteration % history.size();
      Vector next = Times(x);
      if (slot == 0) Accelerate(history, x, next);

      const double greatest = GreatestComponent(next);
      if (std::abs(greatest) < least_value_) {
        value = 0;
        return EigenError::None;
      }
      value = Dot(x, next) / Dot(x, x);
      Divide(next, greatest);
      const bool converged = Converged(x, next);
      history[slot] = x = std::move(next);
      if (converged) return EigenError::None;
    }
    return EigenError::IterationLimit;
  }

  const SymmetricOperator& matrix_;
  const double tolerance_;
  const int max_iterations_;
  TProgress& progress_;
  RandomGenerator random_{1};
  std::vector<Vector> found_;
  double least_value_ = kNearlyZero;
};

}  // namespace

EigenError PowerEigenvectors(const SymmetricOperator& matrix, T2dMatrix& vectors, THugeDoubleArray& values,
                             double tolerance, int max_iterations, int count, TProgress& progress) {
  if (matrix.size <= 0) return EigenError::NoMatrix;
  if (tolerance <= 0) return EigenError::BadTolerance;
  if (max_iterations <= 0) return EigenError::BadIterationLimit;
  if (count <= 0 || count > matrix.size) return EigenError::BadCount;

  PowerMethod method(matrix, tolerance, max_iterations, progress);
  EigenError worst = EigenError::None;
  for (int pair = 1; pair <= count && worst != EigenError::Stopped; ++pair) {
    Vector x;
    double value = 0;
    const EigenError error = method.FindNext(x, value);
    if (error != EigenError::None) worst = error;
    values.Put(pair, value);
    for (int i = 0; i < matrix.size; ++i) vectors.Put(i + 1, pair, x[i]);
  }
  return worst;
}

}  // namespace quillbox::scaling
