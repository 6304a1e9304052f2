#include "analysis/numeric/orthogonal.h"

namespace quillbox {

Reflection::Reflection(std::span<const double> vector, int first)
    : first_(first), normal_(vector.begin() + first, vector.end()) {
  double scale = 0;  // keeps the squares from underflowing
  for (const double element : normal_) scale += std::fabs(element);
  if (scale == 0) return;
  for (double& element : normal_) element /= scale;
  const double length = SignTransfer(std::sqrt(DotProduct(normal_, normal_)), normal_[0]);
  normal_[0] += length;
  factor_ = 1 / (length * normal_[0]);
  remainder_ = -length * scale;
}

void Reflection::ApplyToRows(TFixedMatrix& matrix, int first_row) const {
  for (int i = first_row; i < matrix.RowCount(); ++i) {
    const std::span<double> row = matrix.Row(i).subspan(first_);
    AddMultiple(row, -factor_ * DotProduct(row, normal_), normal_);
  }
}

void Reflection::ApplyToColumns(TFixedMatrix& matrix, int first_col) const {
  TFixedVector shares(matrix.ColCount() - first_col);
  for (int i = first_; i < matrix.RowCount(); ++i)
    AddMultiple(shares, normal_[i - first_], matrix.Row(i).subspan(first_col));
  for (int i = first_; i < matrix.RowCount(); ++i)
    AddMultiple(matrix.Row(i).subspan(first_col), -factor_ * normal_[i - first_], shares);
}

TFixedMatrix Reflection::Product(const std::vector<Reflection>& reflections, int order) {
  TFixedMatrix product = TFixedMatrix::Identity(order);
  for (auto at = reflections.rbegin(); at != reflections.rend(); ++at) at->ApplyToRows(product, at->first_);
  return product;
}

PlaneRotation::PlaneRotation(double x, double y) : length(std::sqrt(x * x + y * y)) {
  if (length == 0) return;
  cos = x / length;
  sin = y / length;
}

void PlaneRotation::ApplyToRows(TFixedMatrix& matrix, int a, int b) const {
  const PlaneRotation rotation = *this;  // a copy cannot be among what is written
  const std::span<double> first = matrix.Row(a), second = matrix.Row(b);
  for (size_t i = 0; i < first.size(); ++i) rotation.Apply(first[i], second[i]);
}

}  // namespace quillbox
