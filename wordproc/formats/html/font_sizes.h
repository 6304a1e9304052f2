#pragma once

#include <algorithm>
#include <iterator>

// HTML knows the font sizes 1 to 7.
namespace quillbox::wp::html {

constexpr int PointsOfSize(int size) {
  constexpr int kPoints[] = {8, 10, 12, 14, 18, 24, 36};
  return kPoints[std::clamp(size, 1, 7) - 1];
}

constexpr int SizeOfPoints(int points) {
  constexpr int kLargest[] = {8, 10, 12, 16, 22, 28};
  return 1 + static_cast<int>(std::lower_bound(std::begin(kLargest), std::end(kLargest), points) - kLargest);
}

}  // namespace quillbox::wp::html
