#pragma once

#include <unordered_set>
#include <vector>

#include "wordproc/engine/layout/lines.h"

namespace quillbox::wp {

// The state of pagination before a paragraph or row. It can go on from there.
struct Checkpoint {
  TWPParRecord* par = nullptr;
  int page = 0;
  int y = 0;
  int lines = 0;
  bool keeping_given_up = false;  // for this page: a chain of kept paragraphs is taller than any page
  bool table_may_break = false;   // likewise for this table
};

// What the layout keeps with the body, a header or a footer.
class ChainLayout : public LayoutData {
 public:
  static constexpr int kPaginated = INT32_MAX;

  std::vector<PageRecord> pages;
  std::vector<Checkpoint> checkpoints;  // the first that each page has
  int line_count = 0;
  // What begins before this page is as it was. Records from here on may point at freed paragraphs.
  int stale_page = 0;
  bool numbering_due = true;
  std::unordered_set<TWPParRecord*> with_objects;
  std::unordered_set<TWPParRecord*> with_page_fields;

  // The paragraph's heights or flags have changed, or it came or goes.
  void PagesChangeAt(const TWPParRecord& par) {
    const TWPParRecord* before = par.Prev();
    if (!before)
      stale_page = 0;
    else if (before->Layout && LayoutOf(*before).placed)  // else that one speaks for both
      stale_page = std::min(stale_page, LayoutOf(*before).lines.front().page);
  }
};

inline ChainLayout* LayoutOf(const ParChain& chain) { return static_cast<ChainLayout*>(chain.Layout.get()); }

}  // namespace quillbox::wp
