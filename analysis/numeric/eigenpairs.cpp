#include "analysis/numeric/eigenpairs.h"

#include <algorithm>

#include "analysis/numeric/orthogonal.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

constexpr int kMostSteps = 60;  // for one eigenvalue; two or three are usual
constexpr int kLanczosSteps = 40, kMostLanczosRounds = 200;
constexpr double kSettled = 1e-12;  // length of (matrix - value) x vector

[[noreturn]] void GiveUp() { throw EMathError("pause in routine TQLI\r\ntoo many iterations"); }

// The end of the block that begins at `first`: nothing worth counting joins it to what follows.
int EndOfBlock(const Tridiagonal& matrix, int first, double norm) {
  int last = first;
  while (last + 1 < std::ssize(matrix.diagonal) && std::fabs(matrix.beside[last]) + norm != norm) ++last;
  return last;
}

// One QL step: a rotation that depends on the shift, then those that chase its bulge upwards.
void Step(Tridiagonal& matrix, int first, int last) {
  TFixedVector &d = matrix.diagonal, &e = matrix.beside;
  const double half = (d[first + 1] - d[first]) / 2;
  const double shift = d[first] - e[first] * e[first] / (half + SignTransfer(std::hypot(half, e[first]), half));
  double kept = d[last] - shift, bulge = e[last - 1];
  for (int i = last - 1; i >= first; --i) {
    const PlaneRotation rotation(kept, bulge);
    if (i + 1 < last) e[i + 1] = rotation.length;
    double mirrored = e[i];
    rotation.Apply(d[i + 1], e[i]);
    rotation.Apply(mirrored, d[i]);
    rotation.Apply(d[i + 1], mirrored);
    rotation.Apply(e[i], d[i]);
    rotation.ApplyToRows(matrix.basis, i + 1, i);
    kept = e[i];
    bulge = 0;
    if (i > first) rotation.Apply(bulge, e[i - 1]);
  }
}

// Returns the length that it had.
double Normalise(TFixedVector& vector) {
  const double length = std::sqrt(DotProduct(vector, vector));
  if (length > 0)
    for (double& element : vector) element /= length;
  return length;
}

// Twice, since once leaves what rounding has added.
void MakeOrthogonal(TFixedVector& vector, const std::vector<TFixedVector>& basis) {
  for (int pass = 0; pass < 2; ++pass)
    for (const TFixedVector& other : basis) AddMultiple(vector, -DotProduct(vector, other), other);
}

// Some Lanczos steps from the vector of `pair`, at right angles to those of `basis`. Leaves the
// best pair among their combinations, and returns how far it is from a true one.
double Improve(Eigenpair& pair, const MatrixProduct& product, std::vector<TFixedVector> basis,
               TProgress& progress) {
  const size_t known = basis.size();
  Tridiagonal small;
  TFixedVector next = pair.vector;
  MakeOrthogonal(next, basis);
  double rest = Normalise(next);
  while (std::ssize(small.diagonal) < kLanczosSteps && rest > kSettled) {
    if (progress.Stopped()) throw EAbort();
    basis.push_back(next);
    next = product(basis.back());
    small.diagonal.push_back(DotProduct(next, basis.back()));
    MakeOrthogonal(next, basis);
    rest = Normalise(next);
    small.beside.push_back(rest);
  }
  small.beside.back() = 0;
  small.basis = TFixedMatrix::Identity(static_cast<int>(small.diagonal.size()));
  const Eigenpair best = Tqli(std::move(small)).back();
  pair = {best.value, TFixedVector(next.size())};
  for (size_t i = 0; i < best.vector.size(); ++i) AddMultiple(pair.vector, best.vector[i], basis[known + i]);
  return rest * std::fabs(best.vector.back());
}

}  // namespace

Tridiagonal HouseholderReduce(TFixedMatrix symmetric) {
  const int n = symmetric.RowCount();
  Tridiagonal reduced{TFixedVector(n), TFixedVector(n), {}};
  std::vector<Reflection> reflections;
  for (int i = 0; i < n; ++i) {
    reduced.diagonal[i] = symmetric(i, i);
    if (i + 1 == n) break;
    const Reflection& reflection = reflections.emplace_back(symmetric.Row(i), i + 1);
    reflection.ApplyToRows(symmetric, i + 1);
    reflection.ApplyToColumns(symmetric, i + 1);
    reduced.beside[i] = reflection.Remainder();
  }
  reduced.basis = Reflection::Product(reflections, n);
  return reduced;
}

std::vector<Eigenpair> Tqli(Tridiagonal matrix) {
  const int n = static_cast<int>(matrix.diagonal.size());
  double norm = 0;
  for (int i = 0; i < n; ++i) norm = LargerOf(norm, std::fabs(matrix.diagonal[i]) + std::fabs(matrix.beside[i]));
  std::vector<Eigenpair> pairs;
  for (int first = 0; first < n; ++first) {
    for (int steps = 0, last; (last = EndOfBlock(matrix, first, norm)) != first; ++steps) {
      if (steps == kMostSteps) GiveUp();
      Step(matrix, first, last);
    }
    const std::span<const double> vector = matrix.basis.Row(first);
    pairs.push_back({matrix.diagonal[first], {vector.begin(), vector.end()}});
  }
  std::stable_sort(pairs.begin(), pairs.end(),
                   [](const Eigenpair& a, const Eigenpair& b) { return a.value < b.value; });
  return pairs;
}

// One pair after the other, so that an eigenvalue that occurs twice is found twice.
std::vector<Eigenpair> LargestEigenpairs(const MatrixProduct& product, int order, int count, TProgress& progress) {
  RandomGenerator random(1);
  std::vector<Eigenpair> pairs;
  std::vector<TFixedVector> known;
  while (std::ssize(pairs) < count) {
    Eigenpair pair{0, TFixedVector(order)};
    for (double& element : pair.vector) element = random.Next() - 0.5;
    for (int round = 0; Improve(pair, product, known, progress) > kSettled; ++round)
      if (round == kMostLanczosRounds) GiveUp();
    known.push_back(pair.vector);
    pairs.push_back(std::move(pair));
    progress.Percent(100.0 * static_cast<double>(pairs.size()) / count);
  }
  return pairs;
}

}  // namespace quillbox
