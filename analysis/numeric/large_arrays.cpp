#include "analysis/numeric/large_arrays.h"

#include <cmath>
#include <limits>
#include <numeric>

#include "platform/base/numbers.h"
#include "platform/base/properties.h"

namespace quillbox {

// They publish nothing; a refused assignment names them.
template <>
const ClassInfo& THugeArray<double>::Class() const {
  static const ClassInfo info("THugeDoubleArray", &TPersistent::Info());
  return info;
}

template <>
const ClassInfo& THugeIntArray::Class() const {
  static const ClassInfo info("THugeIntArray", &TPersistent::Info());
  return info;
}

template <>
const ClassInfo& THugeLongIntArray::Class() const {
  static const ClassInfo info("THugeLongIntArray", &TPersistent::Info());
  return info;
}

template <>
const ClassInfo& THugePointerArray::Class() const {
  static const ClassInfo info("THugePointerArray", &TPersistent::Info());
  return info;
}

const ClassInfo& T2dMatrix::Class() const {
  static const ClassInfo info("T2dMatrix", &TPersistent::Info());
  return info;
}

std::size_t CheckedArraySize(std::int64_t count, std::size_t element_size) {
  const auto maximum = static_cast<std::int64_t>(std::numeric_limits<std::int32_t>::max() / element_size);
  if (count < 0 || count > maximum)
    throw EHugeMemo(Format("Error creating array, maximum size is %d, requested size is %d.", {maximum, count}));
  return static_cast<std::size_t>(count);
}

void THugeDoubleArray::SortIndexed(THugeLongIntArray& permutation) {
  const std::vector<double> before(Address(0), Address(Count()));
  std::int32_t* const places = permutation.Address(0);
  std::iota(places, places + Count(), 0);
  std::stable_sort(places, places + Count(), [&](int a, int b) {
    return before[a] < before[b] || (std::isnan(before[b]) && !std::isnan(before[a]));
  });
  for (int i = 0; i < Count(); ++i) *Address(i) = before[places[i]];
}

T2dMatrix& T2dMatrix::operator=(const T2dMatrix& other) {
  data_ = other.data_;
  rows_ = other.rows_;
  cols_ = other.cols_;
  return *this;
}

void T2dMatrix::AllocateRows(int rows, int cols) {
  FreeRows();
  data_.resize(CheckedArraySize(rows < 0 || cols < 0 ? -1 : std::int64_t{rows} * cols, sizeof(double)));
  rows_ = rows;
  cols_ = cols;
}

void T2dMatrix::FreeRows() {
  rows_ = cols_ = 0;
  std::vector<double>().swap(data_);
}

void T2dMatrix::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const T2dMatrix*>(&source);
  if (!other) return TPersistent::Assign(source);
  if (other == this) return;
  for (int row = 1; row <= std::min(rows_, other->rows_); ++row)
    std::copy_n(other->Row(row), std::min(cols_, other->cols_), Row(row));
}

}  // namespace quillbox
