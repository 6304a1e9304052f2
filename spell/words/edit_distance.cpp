#include "spell/words/edit_distance.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <utility>

namespace quillbox::spelling {

int EditDistance(std::string_view a, std::string_view b) {
  constexpr size_t kTooLong = 255;
  if (a.size() >= kTooLong || b.size() >= kTooLong) return static_cast<int>(std::max(a.size(), b.size()));

  std::array<int, kTooLong> row;
  std::iota(row.begin(), row.begin() + b.size() + 1, 0);
  for (const char from : a) {
    int diagonal = row[0]++;
    for (size_t j = 1; j <= b.size(); ++j) {
      const int best = std::min({row[j] + 1, row[j - 1] + 1, diagonal + (from == b[j - 1] ? 0 : 1)});
      diagonal = std::exchange(row[j], best);
    }
  }

  int distance = row[b.size()];
  for (size_t i = 1; i < std::min(a.size(), b.size()) && distance > 1; ++i) {
    if (a[i] != b[i - 1] || a[i - 1] != b[i] || a[i] == a[i - 1]) continue;
    --distance;
    ++i;
  }
  return distance;
}

}  // namespace quillbox::spelling
