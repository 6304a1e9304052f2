#include "analysis/numeric/fixed_matrix.h"

#include <algorithm>

#include "analysis/numeric/number_fields.h"
#include "platform/base/errors.h"

namespace quillbox {
namespace {

void NeedFittingSizes(bool fit) {
  if (!fit) throw EMathError("The sizes of two matrices do not go together");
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

void MatPrint(const TFixedMatrix& matrix, std::vector<std::string>& lines, std::span<const std::string> col_labels,
              std::span<const std::string> row_labels, const std::string& title, int decimals) {
  constexpr int kBlock = 6, kLabelWidth = 19, kFieldWidth = 12;
  lines.insert(lines.end(), {"", title});
  for (int first = 0; first < matrix.ColCount(); first += kBlock) {
    const int end = std::min(first + kBlock, matrix.ColCount());
    std::string header(kLabelWidth, ' ');
    for (int col = first; col < end; ++col) header += " " + RightJustifyName(col_labels[col], kFieldWidth - 1);
    lines.insert(lines.end(), {"", "          Variables", header});
    for (int row = 0; row < matrix.RowCount(); ++row) {
      std::string line = RightJustifyName(row_labels[row], kLabelWidth);
      for (int col = first; col < end; ++col)
        line += FormatNumberField(kFieldWidth, decimals, matrix(row, col), LeadingZero::Drop);
      lines.push_back(std::move(line));
    }
    lines.emplace_back();
  }
}

}  // namespace quillbox
