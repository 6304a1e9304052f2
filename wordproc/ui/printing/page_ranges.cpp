#include "wordproc/ui/printing/page_ranges.h"

#include <algorithm>
#include <climits>
#include <optional>

#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"

namespace quillbox::wp {
namespace {

constexpr size_t kLongestNumber = 20;

std::optional<int> PageNumber(std::string_view text) {
  std::int64_t value = 0;
  if (!TryStrToInt(TrimmedRight(text), value) || value < 0 || value > INT_MAX) return std::nullopt;
  return static_cast<int>(value);
}

}  // namespace

std::vector<PageRangePair> ParsePageRanges(std::string_view text, int limit) {
  std::vector<PageRangePair> ranges;
  for (size_t start = 0; start <= text.size() && static_cast<int>(ranges.size()) < limit;) {
    const size_t comma = std::min(text.find(',', start), text.size());
    const std::string_view piece = text.substr(start, comma - start);
    start = comma + 1;
    if (const size_t dash = piece.find('-'); dash != std::string_view::npos) {
      ranges.push_back({PageNumber(piece.substr(0, dash)).value_or(0),
                        PageNumber(piece.substr(dash + 1, kLongestNumber)).value_or(0)});
    } else if (const auto page = PageNumber(piece)) {
      ranges.push_back({*page, 0});
    }
  }
  return ranges;
}

std::vector<PageRangePair> LimitPageRanges(const std::vector<PageRangePair>& ranges, int first, int last) {
  std::vector<PageRangePair> limited;
  for (const PageRangePair& range : ranges) {
    if (range.first == 0) continue;
    const int other_end = range.last == 0 ? range.first : range.last;
    const int from = std::max(std::min(range.first, other_end), first);
    const int to = std::min(std::max(range.first, other_end), last);
    if (from <= to) limited.push_back({from, to});
  }
  return limited;
}

}  // namespace quillbox::wp
