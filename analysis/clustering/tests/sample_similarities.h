#pragma once

#include <vector>

#include "analysis/numeric/symmetric_matrix.h"

namespace quillbox {

// `pairs` row by row, without the diagonal.
inline SymmetricMatrix SimilarityMatrix(int size, const std::vector<double>& pairs) {
  SymmetricMatrix matrix(size);
  auto next = pairs.begin();
  for (int i = 0; i < size; ++i)
    for (int j = i; j < size; ++j) matrix.Put(i, j, i == j ? 1 : static_cast<float>(*next++));
  return matrix;
}

// Without ties; the tests hold what R and scipy make of it.
inline SymmetricMatrix SevenItems() {
  return SimilarityMatrix(
      7, {.62, .18, .05, .33, .09, .41, .27, .12, .21, .02, .36, .55, .07, .3, .15, .11, .47, .04, .24, .58, .14});
}

}  // namespace quillbox
