#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace quillbox::clustering {

// Where the items stand, kept so that one row of the table "who meets whom" costs as
// many steps as its item has meetings. For keywords a stretch is a text or a case and a
// place is a paragraph, a sentence or a word's position; for cases a stretch is a keyword.
class Occurrences {
 public:
  struct Occurrence {
    std::uint32_t place;
    int item;
    double weight;
  };

  // Two occurrences meet when their places in one stretch are at most `window` apart.
  Occurrences(int item_count, int window, std::size_t most_occurrences);

  // In any order; those of one item at one place become one. Leaves `stretch` sorted.
  void AddStretch(std::vector<Occurrence>& stretch);

  // Both add to row[other] for every other >= item, the item with itself included, and
  // may spoil what lies before.
  void CountMeetings(int item, std::span<std::uint32_t> row) const;  // 1 for each meeting
  void SumProducts(int item, std::span<double> row) const;           // the product of the weights
  double SumOfSquares(int item) const;                               // of its weights

 private:
  // An occurrence and the run of those that it meets, as places in items_.
  struct Reach {
    std::uint32_t own, begin, end;
  };

  std::uint32_t window_;
  std::vector<int> items_;  // stretch by stretch, ordered by place, then item
  std::vector<double> weights_;
  std::vector<std::vector<Reach>> reaches_;  // of each item
};

}  // namespace quillbox::clustering
