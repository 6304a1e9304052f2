#include "platform/data/engine/text/common_runs.h"

#include <algorithm>

namespace quillbox {

namespace {

constexpr int kMostEdits = 4000;  // the search needs memory for the square of this

// The search of Myers. Row d says for each diagonal (place before minus place after, from
// -d to d in steps of two) how far d edits reach in the old text.
class EditSearch {
 public:
  EditSearch(std::string_view before, std::string_view after) : before_(before), after_(after) {}

  bool Run() {
    for (int edits = 0; edits <= kMostEdits; ++edits) {
      reach_.emplace_back();
      for (int diagonal = -edits; diagonal <= edits; diagonal += 2) {
        int x = Start(edits, diagonal);
        while (x < Size(before_) && x - diagonal < Size(after_) && before_[x] == after_[x - diagonal]) ++x;
        reach_.back().push_back(x);
        if (x >= Size(before_) && x - diagonal >= Size(after_)) return true;
      }
    }
    return false;
  }

  // `offset`: where both texts begin in the whole ones.
  void AppendRuns(std::size_t offset, std::vector<CommonRun>& runs) const {
    const auto first = static_cast<std::ptrdiff_t>(runs.size());
    int edits = static_cast<int>(reach_.size()) - 1;
    for (int diagonal = 2 * (static_cast<int>(reach_.back().size()) - 1) - edits; edits >= 0; --edits) {
      const int start = Start(edits, diagonal), length = Reach(edits, diagonal) - start;
      if (length > 0)
        runs.push_back({offset + start, offset + (start - diagonal), static_cast<std::size_t>(length)});
      if (edits > 0) diagonal += Inserts(edits, diagonal) ? 1 : -1;
    }
    std::reverse(runs.begin() + first, runs.end());
  }

 private:
  static int Size(std::string_view text) { return static_cast<int>(text.size()); }
  int Reach(int edits, int diagonal) const { return reach_[edits][(diagonal + edits) / 2]; }
  bool Inserts(int edits, int diagonal) const {
    return diagonal == -edits ||
           (diagonal != edits && Reach(edits - 1, diagonal - 1) < Reach(edits - 1, diagonal + 1));
  }
  int Start(int edits, int diagonal) const {
    if (edits == 0) return 0;
    return Inserts(edits, diagonal) ? Reach(edits - 1, diagonal + 1) : Reach(edits - 1, diagonal - 1) + 1;
  }

  std::string_view before_, after_;
  std::vector<std::vector<int>> reach_;
};

}  // namespace

std::optional<std::vector<CommonRun>> FindCommonRuns(std::string_view before, std::string_view after) {
  const std::size_t shorter = std::min(before.size(), after.size());
  std::size_t head = 0, tail = 0;
  while (head < shorter && before[head] == after[head]) ++head;
  while (head + tail < shorter && before[before.size() - 1 - tail] == after[after.size() - 1 - tail]) ++tail;

  std::vector<CommonRun> runs;
  if (head > 0) runs.push_back({0, 0, head});
  if (head + tail < shorter) {
    EditSearch search(before.substr(head, before.size() - head - tail),
                      after.substr(head, after.size() - head - tail));
    if (!search.Run()) return std::nullopt;
    search.AppendRuns(head, runs);
  }
  if (tail > 0) runs.push_back({before.size() - tail, after.size() - tail, tail});
  return runs;
}

}  // namespace quillbox
