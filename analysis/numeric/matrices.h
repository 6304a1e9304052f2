#pragma once

#include <string>
#include <vector>

namespace quillbox {

// Rows that grow, are exchanged and dropped without moving their elements. Rows and
// columns are numbered from 1; nothing checks them.
template <class T>
class TMatrix {
 public:
  TMatrix() = default;
  TMatrix(int rows, int cols, T value = 0)
      : rows_(static_cast<size_t>(rows), std::vector<T>(static_cast<size_t>(cols), value)), cols_(cols) {}

  int RowCount() const { return static_cast<int>(rows_.size()); }
  int ColCount() const { return cols_; }
  T Get(int row, int col) const { return Row(row)[col - 1]; }
  void Put(int row, int col, T value) { Row(row)[col - 1] = value; }
  void Add(int row, int col, T value) { Row(row)[col - 1] += value; }
  void Increment(int row, int col) { Row(row)[col - 1] += 1; }
  T* Row(int row) { return rows_[static_cast<size_t>(row) - 1].data(); }  // its elements, from 0
  const T* Row(int row) const { return rows_[static_cast<size_t>(row) - 1].data(); }
  void FreeStorage() { std::vector<std::vector<T>>().swap(rows_); }

 protected:
  std::vector<std::vector<T>> rows_;
  int cols_ = 0;
};

class TDoubleMatrix : public TMatrix<double> {
 public:
  using TMatrix::TMatrix;
  TDoubleMatrix() = default;
  TDoubleMatrix(TDoubleMatrix&&) = default;
  TDoubleMatrix& operator=(TDoubleMatrix&&) = default;
  TDoubleMatrix(const TDoubleMatrix& other) : TMatrix(other) {}  // a copy counts as unsorted
  TDoubleMatrix& operator=(const TDoubleMatrix& other) { return *this = TDoubleMatrix(other); }

  void GetPair(int row, double& first, double& second) const {
    first = Row(row)[0];
    second = Row(row)[1];
  }
  void Fill(double value);
  void AppendRows(int count, double value);
  // Sorts the rows from..to by a column; what is not a number comes last. The same
  // call again returns at once: a caller that has changed values since then sets
  // SortColumn to 0 first.
  void Sort(int from, int to, int column, bool ascending);
  // One line for each row, a TAB before each value.
  void SaveAsText(const std::string& name, int decimals) const;

  int SortColumn = 0;

 private:
  int sort_from_ = 0;
  int sort_to_ = 0;
  bool sort_ascending_ = false;
};

// Serves as the triangle of similarities from which merged rows are taken out. The
// shifts keep the size; the caller tracks how much of it still counts.
class TSingleMatrix : public TMatrix<float> {
 public:
  using TMatrix::TMatrix;

  void CopyCell(int to_row, int to_col, int from_row, int from_col) {
    Put(to_row, to_col, Get(from_row, from_col));
  }
  // Element c becomes element c+1 for c = first..last, in the rows 1..row_count.
  void ShiftColumnsLeft(int first, int row_count, int last);
  // The elements 1..col_count of row r become those of row r+1 for r = first..last.
  void ShiftRowsUp(int first, int col_count, int last);
};

}  // namespace quillbox
