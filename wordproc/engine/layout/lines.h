#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "wordproc/document/text/chain.h"

// What the layout keeps with a paragraph. All measures are layout units: x counts from the
// left edge of the text area, y from the top of the whole text.
namespace quillbox::wp {

// Whatever a file asks for, heights add up to no more than this; what lies beyond piles up there.
inline constexpr int kTallestText = 1 << 29;
constexpr int AddHeights(int a, int b) { return std::min(a + b, kTallestText); }

struct Edges {
  int left = 0;
  int right = 0;
  int Width() const { return right - left; }
  friend bool operator==(const Edges&, const Edges&) = default;
};

enum class LineFlag : std::uint8_t {
  Hyphenated,
  BeyondMargin,      // a tab has switched the right margin off
  StartsPage,        // because the page before is full, not because the text asks for it
  SpaceBeforeTaken,  // the paragraph's spacing is left out at the top of a page,
  SpaceAfterTaken,   // and at its end
};

struct TWPLineRecord {
  int start = 0;  // offsets in the paragraph
  int end = 0;
  int left = 0;         // of the first character, behind indent, number and alignment
  int width = 0;        // without the blanks at its end
  int full_height = 0;  // with line spacing and the two spaces
  int full_base = 0;
  int space_before = 0;  // of the paragraph and its border, in its first line
  int space_after = 0;   // likewise in its last
  int top = 0;
  int page = 0;  // from 0
  EnumSet<LineFlag, std::uint8_t> flags;

  int Length() const { return end - start; }
  int SpaceBefore() const { return flags.Has(LineFlag::SpaceBeforeTaken) ? 0 : space_before; }
  int SpaceAfter() const { return flags.Has(LineFlag::SpaceAfterTaken) ? 0 : space_after; }
  int Height() const { return full_height - (space_before - SpaceBefore()) - (space_after - SpaceAfter()); }
  int Base() const { return full_base - (space_before - SpaceBefore()); }
  int Bottom() const { return top + Height(); }
  int Baseline() const { return top + Base(); }
  int TextTop() const { return top + SpaceBefore(); }
  int TextBottom() const { return Bottom() - SpaceAfter(); }

  friend bool operator==(const TWPLineRecord&, const TWPLineRecord&) = default;
};

// The room of a table cell on one page. All cells of a row have the same ones, also where
// they have no text of their own.
struct CellBox {
  int page = 0;
  int top = 0;
  int bottom = 0;
  friend bool operator==(const CellBox&, const CellBox&) = default;
};

// A floating object that text flows around; y counts from the top of a paragraph.
struct Obstacle {
  TRect rect;
  bool at_left = false;
  friend bool operator==(const Obstacle&, const Obstacle&) = default;
};

// What the paragraphs before hand on to one. When it changes, that one is laid out again.
struct Inheritance {
  int bookmark_depth = 0;
  int height_carry = 0;  // thousandths of a unit that stored line heights have left over
  int row_height = 0;    // of the cells before, while there are obstacles
  std::vector<Obstacle> obstacles;
  friend bool operator==(const Inheritance&, const Inheritance&) = default;
};

// What numbering depends on.
struct NumberingKey {
  int number = 0;
  int start = 0;
  int level = 0;
  bool empty = false;
  friend bool operator==(const NumberingKey&, const NumberingKey&) = default;
};

class ParLayout : public LayoutData {
 public:
  std::vector<TWPLineRecord> lines;     // never none; of no height in a hidden paragraph
  std::vector<std::uint16_t> advances;  // of each character, with tab stops and justification
  std::vector<CellBox> boxes;           // of a cell
  int number_width = 0;                 // the room of its number or bullet, left of the first line
  int lines_before = 0;                 // in the whole text

  int Top() const { return boxes.empty() ? lines.front().top : boxes.front().top; }
  int Bottom() const { return boxes.empty() ? lines.back().Bottom() : boxes.back().bottom; }
  int FullHeight() const;
  int LineIndexAt(int offset) const;  // the end of a wrapped line is the start of the next

  // ---- The layout's own ----
  Inheritance received;
  Inheritance passed;
  NumberingKey numbering;
  ParFlagSet flags;  // these two as they were when it was laid out
  Edges edges;
  bool shares_top = false;     // its border goes on from the paragraph before,
  bool shares_bottom = false;  // into the next
  bool placed = false;         // on a page
};

// Of a paragraph that is laid out. Whoever is not sure asks TextLayout::Of.
inline ParLayout& LayoutOf(const TWPParRecord& par) { return static_cast<ParLayout&>(*par.Layout); }

// One line of a paragraph. It holds until the text changes; keep a TextPos beyond that.
struct TextLine {
  TWPParRecord* par = nullptr;
  int index = 0;

  explicit operator bool() const { return par != nullptr; }
  const TWPLineRecord& operator*() const { return LayoutOf(*par).lines[index]; }
  const TWPLineRecord* operator->() const { return &**this; }
  bool IsFirst() const { return index == 0; }
  bool IsLast() const { return index + 1 == static_cast<int>(LayoutOf(*par).lines.size()); }
  TextPos Start() const { return {par, (*this)->start}; }
  TextPos End() const { return {par, (*this)->end}; }
  // In the order of the text, hidden paragraphs included; none at its ends.
  TextLine Next() const;
  TextLine Prev() const;
  friend bool operator==(const TextLine&, const TextLine&) = default;
};

// The measures of one page.
struct PageFrame {
  int height = 0;  // of the paper
  int top_margin = 0;
  int bottom_margin = 0;
  int header_area = 0;  // what header and footer take from the room between the margins
  int footer_area = 0;

  int Room() const { return height - top_margin - bottom_margin - header_area - footer_area; }
  friend bool operator==(const PageFrame&, const PageFrame&) = default;
};

// A page, and the band of the view that shows it. The bands follow each other without gaps.
struct PageRecord {
  TextLine first;  // for a row that goes on from the page before, in its first cell that has text here
  PageFrame frame;
  int top = 0;
  int text_top = 0;     // of its first line; the paper's margin lies `frame.header_area` above
  int text_bottom = 0;  // of its last
  int bottom = 0;
  bool forced = false;  // it begins because the text asks for it

  int PaperTop() const { return text_top - frame.header_area - frame.top_margin; }
  friend bool operator==(const PageRecord&, const PageRecord&) = default;
};

}  // namespace quillbox::wp
