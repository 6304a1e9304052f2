#pragma once

#include <string>
#include <vector>

#include "analysis/clustering/similarities.h"

namespace quillbox::clustering {

// An item that occurs together with the chosen one.
struct Neighbour {
  int item = 0;
  double together = 0;
  double without_chosen = 0;  // occurrences of this item less those together
  double chosen_without = 0;  // the same for the chosen item
  double similarity = 0;
};

// The most similar first, equal ones in the order of the items.
std::vector<Neighbour> NeighboursOf(const Similarities& items, int chosen);

// How many blanks stand before an item in the proximity plot: `scale` + 2 for similarity 0, 2 for 1.
int ProximityIndent(int scale, double similarity);
std::string CoefficientShortName(const CooccurrenceOptions& options);  // "Jaccard"

}  // namespace quillbox::clustering
