#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace quillbox::wp {

enum TWPPageRange : std::uint8_t { wprAllPages, wprPageList };
enum TWPPageSides : std::uint8_t { wpsAll, wpsEven, wpsOdd };

// Pages count from 1. Without `last` it is the one page `first`; without `first`, none.
struct PageRangePair {
  int first = 0;
  int last = 0;
  friend bool operator==(const PageRangePair&, const PageRangePair&) = default;
};
inline constexpr int kPageRangeSlots = 20;

// "1-3,5". A single page that is no number is passed over; half a range that is none is 0.
std::vector<PageRangePair> ParsePageRanges(std::string_view text, int limit = kPageRangeSlots);

// What is left of the ranges between two pages, each with both ends and in rising order.
std::vector<PageRangePair> LimitPageRanges(const std::vector<PageRangePair>& ranges, int first, int last);

}  // namespace quillbox::wp
