#include "analysis/clustering/proximity.h"

#include <algorithm>

#include "platform/base/numbers.h"

namespace quillbox::clustering {

std::vector<Neighbour> NeighboursOf(const Similarities& items, int chosen) {
  std::vector<Neighbour> neighbours;
  for (int other = 0; other < items.ItemCount(); ++other) {
    const double together = items.Count(chosen, other);
    if (other == chosen || together <= 0) continue;
    neighbours.push_back({other, together, items.Count(other, other) - together,
                          items.Count(chosen, chosen) - together, items.Exact(chosen, other)});
  }
  std::stable_sort(neighbours.begin(), neighbours.end(),
                   [](const Neighbour& a, const Neighbour& b) { return a.similarity > b.similarity; });
  return neighbours;
}

int ProximityIndent(int scale, double similarity) {
  constexpr int kLeastIndent = 2;
  return scale - static_cast<int>(Round(scale * similarity)) + kLeastIndent;
}

std::string CoefficientShortName(const CooccurrenceOptions& options) {
  const std::string name = options.CoefficientName();
  return name.substr(0, name.find_first_of(" '"));
}

}  // namespace quillbox::clustering
