#include "analysis/numeric/fixed_matrix.h"

#include <algorithm>

#include "analysis/numeric/number_fields.h"
#include "platform/base/errors.h"

namespace quillbox {
namespace {

constexpr int kPowerSteps = 25;

void NeedFittingSizes(bool fit) {
  if (!fit) throw EMathError("The sizes of two matrices do not go together");
}

// An eigenvalue with its right and left vector, as far as the steps have come.
struct Root {
  double value = 1;
  double square = 0;  // with its sign
  TFixedVector right, left;
};

Root IterateRoot(const TFixedMatrix& matrix) {
  const int n = matrix.RowCount();
  Root root{1, 0, TFixedVector(n), TFixedVector(n)};
  TFixedVector y(n, 1), z(n, 1);
  double left_scale = 1;
  for (int step = 0; step < kPowerSteps; ++step) {
    for (int j = 0; j < n; ++j) {
      root.right[j] = y[j] / root.value;
      root.left[j] = z[j] / left_scale;
      z[j] = 0;
    }
    for (int j = 0; j < n; ++j) {
      y[j] = DotProduct(matrix.Row(j), root.right);
      AddMultiple(z, root.left[j], matrix.Row(j));
    }
    root.square = DotProduct(y, root.right);
    root.value = std::sqrt(std::fabs(root.square));
    left_scale = std::sqrt(std::fabs(DotProduct(z, root.left)));
  }
  return root;
}

}  // namespace

TFixedMatrix TFixedMatrix::Identity(int order) {
  TFixedMatrix identity(order, order);
  for (int i = 0; i < order; ++i) identity(i, i) = 1;
  return identity;
}

TFixedMatrix TFixedMatrix::Scaled(double factor) const {
  TFixedMatrix scaled = *this;
  for (double& cell : scaled.cells_) cell *= factor;
  return scaled;
}

// Four sums side by side, so that no addition waits for the one before it.
double DotProduct(std::span<const double> a, std::span<const double> b) {
  double sums[4] = {};
  size_t i = 0;
  for (; i + 4 <= a.size(); i += 4)
    for (size_t k = 0; k < 4; ++k) sums[k] += a[i + k] * b[i + k];
  for (; i < a.size(); ++i) sums[0] += a[i] * b[i];
  return (sums[0] + sums[1]) + (sums[2] + sums[3]);
}

// In pairs that are read before they are written: the compiler makes one instruction of each.
void AddMultiple(std::span<double> sum, double factor, std::span<const double> term) {
  size_t i = 0;
  for (; i + 2 <= sum.size(); i += 2) {
    const double first = sum[i] + factor * term[i], second = sum[i + 1] + factor * term[i + 1];
    sum[i] = first;
    sum[i + 1] = second;
  }
  if (i < sum.size()) sum[i] += factor * term[i];
}

TFixedMatrix MatSubtract(const TFixedMatrix& a, const TFixedMatrix& b) {
  NeedFittingSizes(a.RowCount() == b.RowCount() && a.ColCount() == b.ColCount());
  TFixedMatrix difference = a;
  for (int i = 0; i < a.RowCount(); ++i) AddMultiple(difference.Row(i), -1, b.Row(i));
  return difference;
}

TFixedMatrix MatMultiply(const TFixedMatrix& a, const TFixedMatrix& b) {
  NeedFittingSizes(a.ColCount() == b.RowCount());
  TFixedMatrix product(a.RowCount(), b.ColCount());
  for (int i = 0; i < a.RowCount(); ++i)
    for (int k = 0; k < a.ColCount(); ++k) AddMultiple(product.Row(i), a(i, k), b.Row(k));
  return product;
}

TFixedMatrix MatTranspose(const TFixedMatrix& source) {
  TFixedMatrix transposed(source.ColCount(), source.RowCount());
  for (int i = 0; i < source.RowCount(); ++i)
    for (int j = 0; j < source.ColCount(); ++j) transposed(j, i) = source(i, j);
  return transposed;
}

MatrixRoots NonSymmetricRoots(TFixedMatrix matrix, int wanted, double tolerance) {
  const int n = matrix.RowCount();
  MatrixRoots found;
  for (int i = 0; i < n; ++i) found.trace += matrix(i, i);

  std::vector<TFixedVector> vectors;
  while (static_cast<int>(vectors.size()) < wanted) {
    Root root = IterateRoot(matrix);
    const double overlap = DotProduct(root.right, root.left);
    // Written so that it also ends at what is no number, which a matrix of zeros leads to.
    if (!(root.square > tolerance * tolerance) || !(std::fabs(overlap) > 0)) break;
    for (int k = 0; k < n; ++k) AddMultiple(matrix.Row(k), -root.right[k] * root.value / overlap, root.left);
    found.roots.push_back(root.value);
    found.percentages.push_back(root.value / found.trace * 100);
    found.cumulative += found.percentages.back();
    vectors.push_back(std::move(root.right));
  }
  found.vectors = TFixedMatrix(n, static_cast<int>(vectors.size()));
  for (int k = 0; k < found.vectors.ColCount(); ++k)
    for (int i = 0; i < n; ++i) found.vectors(i, k) = vectors[k][i];
  return found;
}

void MatPrint(const TFixedMatrix& matrix, std::vector<std::string>& lines, std::span<const std::string> col_labels,
              std::span<const std::string> row_labels, const std::string& title) {
  constexpr int kBlock = 6, kLabelWidth = 19, kFieldWidth = 12;
  lines.insert(lines.end(), {"", title});
  for (int first = 0; first < matrix.ColCount(); first += kBlock) {
    const int end = std::min(first + kBlock, matrix.ColCount());
    std::string header(kLabelWidth, ' ');
    for (int col = first; col < end; ++col) header += " " + RightJustify(col_labels[col], kFieldWidth - 1);
    lines.insert(lines.end(), {"", "          Variables", header});
    for (int row = 0; row < matrix.RowCount(); ++row) {
      std::string line = RightJustify(row_labels[row], kLabelWidth);
      for (int col = first; col < end; ++col) line += FormatNumberField(kFieldWidth, 3, matrix(row, col));
      lines.push_back(std::move(line));
    }
    lines.emplace_back();
  }
}

}  // namespace quillbox
