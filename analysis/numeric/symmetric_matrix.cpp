#include "analysis/numeric/symmetric_matrix.h"

#include <sys/mman.h>

#include <new>

namespace quillbox {

void* AllocateLargePages(std::size_t bytes) {
  constexpr std::size_t kLargePage = std::size_t{2} << 20;
  const bool large = bytes >= kLargePage;
  void* block = nullptr;
  if (posix_memalign(&block, large ? kLargePage : alignof(std::max_align_t), bytes) != 0) throw std::bad_alloc();
  if (large) madvise(block, bytes, MADV_HUGEPAGE);  // a wish; the block serves without it
  return block;
}

}  // namespace quillbox
