#pragma once

#include <vector>

#include "wordproc/engine/layout/text_layout.h"

namespace quillbox::wp {

struct LineHit {
  TextLine line;       // the nearest one, never none
  bool inside = true;  // false below the text
};

struct PositionInfo {
  int absolute = 0;      // a paragraph end counts 1
  int lines_before = 0;  // in the whole text
  int par_index = 0;
  int in_par = 0;
};

// Places of the edited text as lines, points and pages. Points are in layout units (the view
// converts); offsets count from the start of the paragraph, never of the line.
class TextPositions {
 public:
  explicit TextPositions(TextLayout& layout) : layout_(layout) {}

  // ---- Lines ----
  TextLine LineOf(TextPos place) const;  // the end of a wrapped line is the start of the next
  TextLine FirstLine(TWPParRecord& par) const { return LineOf({&par, 0}); }
  TextLine LastLine(TWPParRecord& par) const { return LineOf(EndOf(par)); }
  TextLine CursorLine() const { return LineOf(layout_.Text.Cursor); }
  int LastOffsetIn(TextLine line) const;  // the last at which the cursor stands in this line, not in the next
  int LastOffsetOf(TextLine line) const;  // where End takes the cursor: the same, but behind a hyphenated part

  // ---- Points ----
  int GetCharX(TextLine line, int offset) const;
  int GetCharX(TextPos place) const { return GetCharX(LineOf(place), place.offset); }
  int GetCharAtX(TextLine line, int x) const;  // the nearest offset
  int GetCharWidth(TextPos place) const;       // 0 at the end
  // Whether the character takes no room: by its style, or as a mark of a range that is not shown.
  bool IsInvisible(TextPos place) const;
  LineHit FindLineAtPoint(TPoint point) const;
  TextPos PosAtPoint(TPoint point) const;
  TextPos CharAtPoint(TPoint point) const;      // the character under it; none beside the text
  TTextObj* ObjectAtPoint(TPoint point) const;  // floating ones first; their `Rect` is kept up to date
  TRect CaretRect(TextPos place) const;         // as wide as the character while typing overwrites
  TRect ParRect(TWPParRecord& par) const;       // of a cell: up to its borders
  int GetLineFreeSpace(TextLine line) const;

  // ---- Counting ----
  PositionInfo GetPositionInfo(TextPos place) const;
  // By the first of these that is above 0: absolute, lines_before; else by par_index and in_par.
  TextPos FindPosition(const PositionInfo& wanted) const;
  int LineCount() const;

  // ---- Pages, from 0 ----
  int PageOf(TextPos place) const { return LineOf(place)->page; }
  int GetCursorPage() const { return CursorLine()->page; }
  TextLine FindPageStart(int page) const;                     // none when there is no such page
  TextLine GetNextLineOnPage(TextLine line, int page) const;  // the first for none; none after the last
  int GetPageHeightAbove(TextLine line, bool with_top_area) const;

 private:
  TextLayout& layout_;
};

}  // namespace quillbox::wp
