#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "platform/base/errors.h"
#include "platform/base/object.h"

namespace quillbox {

QUILLBOX_ERROR(EHugeMemo, Exception);

// `count` when so many elements fit into the 2 GB that one array may take; else raises EHugeMemo.
std::size_t CheckedArraySize(std::int64_t count, std::size_t element_size);

// A fixed number of elements, zero at first. They are numbered from 1; nothing checks the numbers.
template <class T, class Kind = T>
class THugeArray : public TPersistent {
 public:
  explicit THugeArray(std::int64_t count) : data_(CheckedArraySize(count, sizeof(T))) {}
  const ClassInfo& Class() const override;

  int Count() const { return static_cast<int>(data_.size()); }
  T Get(int index) const { return data_[index - 1]; }
  void Put(int index, T value) { data_[index - 1] = value; }
  T* Address(int index) { return data_.data() + index; }  // from 0

  // From an array of the same class: as many elements as both have.
  void Assign(const TPersistent& source) override {
    const auto* other = dynamic_cast<const THugeArray*>(&source);
    if (!other) return TPersistent::Assign(source);
    if (other != this) std::copy_n(other->data_.begin(), std::min(Count(), other->Count()), data_.begin());
  }

 private:
  std::vector<T> data_;
};

using THugeIntArray = THugeArray<std::int32_t>;
using THugeLongIntArray = THugeArray<std::int32_t, struct LongIntKind>;
using THugePointerArray = THugeArray<void*>;  // owns nothing that they point to

template <>
const ClassInfo& THugeArray<double>::Class() const;
template <>
const ClassInfo& THugeIntArray::Class() const;
template <>
const ClassInfo& THugeLongIntArray::Class() const;
template <>
const ClassInfo& THugePointerArray::Class() const;

class THugeDoubleArray : public THugeArray<double> {
 public:
  using THugeArray::THugeArray;
  // Sorts ascending, with what is not a number last. `permutation`, at least as long,
  // gets the place (from 0) that each element had before.
  void SortIndexed(THugeLongIntArray& permutation);
};

// A table of numbers, zero at first. Rows and columns are numbered from 1; nothing checks them.
class T2dMatrix : public TPersistent {
 public:
  T2dMatrix() = default;
  T2dMatrix(int rows, int cols) { AllocateRows(rows, cols); }
  T2dMatrix(const T2dMatrix& other) : TPersistent() { *this = other; }
  T2dMatrix& operator=(const T2dMatrix& other);
  const ClassInfo& Class() const override;

  int RowCount() const { return rows_; }
  int ColCount() const { return cols_; }
  int ElementCount() const { return rows_ * cols_; }
  double Get(int row, int col) const { return Row(row)[col - 1]; }
  void Put(int row, int col, double value) { Row(row)[col - 1] = value; }
  // Its elements, from 0. The rows lie one after the other.
  double* Row(int row) { return data_.data() + static_cast<std::size_t>(row - 1) * cols_; }
  const double* Row(int row) const { return data_.data() + static_cast<std::size_t>(row - 1) * cols_; }

  void AllocateRows(int rows, int cols);  // a new size, all zero; empty when that fails
  void FreeRows();
  // From another matrix into the top left corner of this one, which keeps its size.
  void Assign(const TPersistent& source) override;

 private:
  int rows_ = 0;
  int cols_ = 0;
  std::vector<double> data_;
};

}  // namespace quillbox
