// The inverse of a matrix through its singular value decomposition, after Golub and Reinsch.
#include "analysis/numeric/fixed_matrix.h"
#include "analysis/numeric/orthogonal.h"

namespace quillbox {
namespace {

constexpr int kMostSweeps = 30;

// matrix = transposed `left_` x diagonal x `right_`: the singular vectors are rows.
class Decomposition {
 public:
  explicit Decomposition(TFixedMatrix matrix) : n_(matrix.RowCount()), diagonal_(n_), above_(n_) {
    ReduceToBidiagonal(matrix);
    for (int i = 0; i < n_; ++i) norm_ = LargerOf(norm_, std::fabs(diagonal_[i]) + std::fabs(above_[i]));
    for (int last = n_ - 1; last >= 0; --last) converged_ &= Isolate(last);
  }

  bool Converged() const { return converged_; }

  // A singular value that has ended negative brings its sign along.
  TFixedMatrix Inverse() const {
    TFixedMatrix scaled = MatTranspose(right_);
    for (int i = 0; i < n_; ++i)
      for (int k = 0; k < n_; ++k) scaled(i, k) = diagonal_[k] != 0 ? scaled(i, k) / diagonal_[k] : 0;
    return MatMultiply(scaled, left_);
  }

 private:
  void ReduceToBidiagonal(TFixedMatrix& matrix) {
    std::vector<Reflection> from_left, from_right;
    TFixedVector column(n_);
    for (int i = 0; i < n_; ++i) {
      for (int row = i; row < n_; ++row) column[row] = matrix(row, i);
      from_left.emplace_back(column, i).ApplyToColumns(matrix, i + 1);
      diagonal_[i] = from_left.back().Remainder();
      if (i + 1 == n_) break;
      from_right.emplace_back(matrix.Row(i), i + 1).ApplyToRows(matrix, i + 1);
      above_[i + 1] = from_right.back().Remainder();
    }
    left_ = Reflection::Product(from_left, n_);
    right_ = Reflection::Product(from_right, n_);
  }

  bool Negligible(double value) const { return std::fabs(value) + norm_ == norm_; }

  // Sweeps until nothing stands above the diagonal element `last`.
  bool Isolate(int last) {
    for (int sweep = 0; sweep < kMostSweeps; ++sweep) {
      const int first = StartOfBlock(last);
      if (first == last) return true;
      Sweep(first, last);
    }
    return StartOfBlock(last) == last;
  }

  int StartOfBlock(int last) {
    int first = last;
    for (; first > 0 && !Negligible(above_[first]); --first) {
      if (!Negligible(diagonal_[first - 1])) continue;
      ClearRow(first - 1, last);
      break;
    }
    return first;
  }

  // Chases the one element of a row with an empty diagonal out to the right.
  void ClearRow(int row, int last) {
    double bulge = 0;
    std::swap(bulge, above_[row + 1]);
    for (int i = row + 1; i <= last && !Negligible(bulge); ++i) {
      const PlaneRotation rotation(diagonal_[i], bulge);
      diagonal_[i] = rotation.length;
      rotation.ApplyToRows(left_, i, row);
      bulge = 0;
      if (i < last) rotation.Apply(above_[i + 1], bulge);
    }
  }

  // The eigenvalue of the block's last corner, squared, that is nearer to its last element.
  double Shift(int first, int last) const {
    const double before = last - 1 > first ? above_[last - 1] : 0;
    const double upper = diagonal_[last - 1] * diagonal_[last - 1] + before * before;
    const double lower = diagonal_[last] * diagonal_[last] + above_[last] * above_[last];
    const double beside = diagonal_[last - 1] * above_[last];
    const double half = (upper - lower) / 2;
    return lower - beside * beside / (half + SignTransfer(std::sqrt(half * half + beside * beside), half));
  }

  // One QR step with an implicit shift.
  void Sweep(int first, int last) {
    double kept = diagonal_[first] * diagonal_[first] - Shift(first, last);
    double bulge = diagonal_[first] * above_[first + 1];
    for (int i = first; i < last; ++i) {
      const PlaneRotation of_columns(kept, bulge);
      if (i > first) above_[i] = of_columns.length;
      bulge = 0;
      of_columns.Apply(diagonal_[i], above_[i + 1]);
      of_columns.Apply(bulge, diagonal_[i + 1]);
      of_columns.ApplyToRows(right_, i, i + 1);

      const PlaneRotation of_rows(diagonal_[i], bulge);
      diagonal_[i] = of_rows.length;
      bulge = 0;
      of_rows.Apply(above_[i + 1], diagonal_[i + 1]);
      if (i + 1 < last) of_rows.Apply(bulge, above_[i + 2]);
      of_rows.ApplyToRows(left_, i, i + 1);
      kept = above_[i + 1];
    }
  }

  const int n_;
  TFixedVector diagonal_, above_;  // above_[i] stands above diagonal_[i]
  TFixedMatrix left_, right_;
  double norm_ = 0;
  bool converged_ = true;
};

}  // namespace

bool MatInverseSVD(TFixedMatrix& matrix) {
  const Decomposition decomposition(matrix);
  matrix = decomposition.Inverse();
  return decomposition.Converged();
}

}  // namespace quillbox
