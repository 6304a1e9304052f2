#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdlib>
#include <vector>

namespace quillbox {

// Asks the system for large pages: the small ones of a block of 50 MB cost more to get
// than the arithmetic on it, and walking down a column would touch a new one at every step.
void* AllocateLargePages(std::size_t bytes);  // for std::free

template <class T>
struct LargePageAllocator {
  using value_type = T;
  LargePageAllocator() = default;
  template <class Other>
  explicit LargePageAllocator(const LargePageAllocator<Other>&) {}
  T* allocate(std::size_t count) { return static_cast<T*>(AllocateLargePages(count * sizeof(T))); }
  void deallocate(T* block, std::size_t) { std::free(block); }
  friend bool operator==(LargePageAllocator, LargePageAllocator) { return true; }
};

// A value for every pair of items, kept once: 50 MB for 5,000 items. Zero at first;
// items are numbered from 0.
class SymmetricMatrix {
 public:
  SymmetricMatrix() = default;
  explicit SymmetricMatrix(int size) : size_(size), values_(static_cast<std::size_t>(size) * (size + 1) / 2) {}

  int Size() const { return size_; }
  float Get(int i, int j) const { return Row(std::min(i, j))[std::max(i, j)]; }
  void Put(int i, int j, float value) { Row(std::min(i, j))[std::max(i, j)] = value; }
  // For inner loops: Row(i)[j] is the value of the pair for j = i .. Size() - 1.
  float* Row(int i) { return values_.data() + Start(i); }
  const float* Row(int i) const { return values_.data() + Start(i); }

 private:
  std::size_t Start(std::size_t i) const { return i * size_ - i * (i + 1) / 2; }

  int size_ = 0;
  std::vector<float, LargePageAllocator<float>> values_;
};

}  // namespace quillbox
