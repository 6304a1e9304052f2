#include "analysis/numeric/symmetric_matrix.h"

#include <sys/mman.h>

#include <cstdlib>
#include <new>

namespace quillbox {

namespace {

// The small pages of a block of 50 MB cost more to get than the arithmetic on it, and
// walking down a column would touch a new one at every step.
void WishForLargePages(void* block, std::size_t bytes) {
  constexpr std::size_t kLargePage = std::size_t{2} << 20;
  if (std::align(kLargePage, kLargePage, block, bytes)) madvise(block, bytes - bytes % kLargePage, MADV_HUGEPAGE);
}

std::size_t PairCount(std::size_t size) { return size * (size + 1) / 2; }

}  // namespace

// Fresh pages are zero already, and calloc knows that.
SymmetricMatrix::SymmetricMatrix(int size) : size_(size) {
  if (size <= 0) return;
  values_.reset(static_cast<float*>(std::calloc(PairCount(size), sizeof(float))));
  if (!values_) throw std::bad_alloc();
  WishForLargePages(values_.get(), PairCount(size) * sizeof(float));
}

SymmetricMatrix::SymmetricMatrix(const SymmetricMatrix& other) : SymmetricMatrix(other.Size()) {
  std::copy_n(other.values_.get(), PairCount(Size()), values_.get());
}

void SymmetricMatrix::Free::operator()(float* block) const { std::free(block); }

}  // namespace quillbox
