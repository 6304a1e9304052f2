#pragma once

#include <cmath>
#include <span>
#include <string>
#include <vector>

namespace quillbox {

using TFixedVector = std::vector<double>;

// A dense matrix in one block, row by row, whose size is fixed when it is made. It
// starts as zeros. Rows and columns are numbered from 0.
class TFixedMatrix {
 public:
  TFixedMatrix() = default;
  TFixedMatrix(int rows, int cols) : rows_(rows), cols_(cols), cells_(static_cast<size_t>(rows) * cols) {}
  static TFixedMatrix Identity(int order);

  int RowCount() const { return rows_; }
  int ColCount() const { return cols_; }
  double& operator()(int row, int col) { return cells_[Place(row) + col]; }
  double operator()(int row, int col) const { return cells_[Place(row) + col]; }
  std::span<double> Row(int row) { return {cells_.data() + Place(row), static_cast<size_t>(cols_)}; }
  std::span<const double> Row(int row) const { return {cells_.data() + Place(row), static_cast<size_t>(cols_)}; }
  TFixedMatrix Scaled(double factor) const;

 private:
  size_t Place(int row) const { return static_cast<size_t>(row) * cols_; }
  int rows_ = 0, cols_ = 0;
  std::vector<double> cells_;
};

inline double SignTransfer(double a, double b) { return b >= 0 ? std::fabs(a) : -std::fabs(a); }
inline double LargerOf(double a, double b) { return a > b ? a : b; }

// Of vectors of one length.
double DotProduct(std::span<const double> a, std::span<const double> b);
void AddMultiple(std::span<double> sum, double factor, std::span<const double> term);

// Sizes that do not go together raise EMathError.
TFixedMatrix MatSubtract(const TFixedMatrix& a, const TFixedMatrix& b);
TFixedMatrix MatMultiply(const TFixedMatrix& a, const TFixedMatrix& b);
TFixedMatrix MatTranspose(const TFixedMatrix& source);

// Replaces a square matrix by its inverse, through its singular values; only those that are
// exactly 0 are dropped. False when one of them did not converge: the values reached are used.
[[nodiscard]] bool MatInverseSVD(TFixedMatrix& matrix);
inline constexpr char kNoConvergenceOfSvd[] = "no convergence in 30 SVDCMP iterations";

// Appends a listing of the matrix in blocks of six columns.
void MatPrint(const TFixedMatrix& matrix, std::vector<std::string>& lines, std::span<const std::string> col_labels,
              std::span<const std::string> row_labels, const std::string& title, int decimals = 3);

}  // namespace quillbox
