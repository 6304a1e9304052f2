#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>

namespace quillbox {

// A value for every pair of items, kept once: 50 MB for 5,000 items. Zero at first;
// items are numbered from 0.
class SymmetricMatrix {
 public:
  SymmetricMatrix() = default;
  explicit SymmetricMatrix(int size);
  SymmetricMatrix(const SymmetricMatrix& other);
  SymmetricMatrix(SymmetricMatrix&& other) noexcept = default;
  SymmetricMatrix& operator=(const SymmetricMatrix& other) { return *this = SymmetricMatrix(other); }
  SymmetricMatrix& operator=(SymmetricMatrix&& other) noexcept = default;

  int Size() const { return values_ ? size_ : 0; }
  float Get(int i, int j) const { return Row(std::min(i, j))[std::max(i, j)]; }
  void Put(int i, int j, float value) { Row(std::min(i, j))[std::max(i, j)] = value; }
  // For inner loops: Row(i)[j] is the value of the pair for j = i .. Size() - 1.
  float* Row(int i) { return values_.get() + Start(i); }
  const float* Row(int i) const { return values_.get() + Start(i); }

 private:
  struct Free {
    void operator()(float* block) const;
  };
  std::size_t Start(std::size_t i) const { return i * size_ - i * (i + 1) / 2; }

  int size_ = 0;
  std::unique_ptr<float[], Free> values_;
};

}  // namespace quillbox
