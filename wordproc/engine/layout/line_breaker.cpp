#include "wordproc/engine/layout/line_breaker.h"

#include "platform/base/unicode.h"
#include "wordproc/engine/layout/line_metrics.h"
#include "wordproc/engine/layout/tab_stops.h"

namespace quillbox::wp {
namespace {

constexpr int kObjectDistance = 50;       // twips between a floating object and the text
constexpr int kLeastRoomBeside = 720;     // twips; with less the text goes on below the object
constexpr int kRightAlignedCellGap = 72;  // twips
constexpr int kLeastLineWidth = 16;       // pixels
constexpr int kLongestLine = 1 << 29;

bool IsWhite(char16_t c) { return c == u' ' || c == kTab || c == kLineBreak || c == kUnseen; }

class LineBreaker {
 public:
  LineBreaker(LayoutContext& context, const TWPParRecord& par, MeasuredPar& measured,
              const std::vector<StoredLine>& kept_ends, ParLayout& layout)
      : context_(context),
        par_(par),
        measured_(measured),
        seen_(measured.seen),
        advances_(measured.advances),
        kept_ends_(kept_ends),
        layout_(layout),
        length_(static_cast<int>(seen_.size())),
        flush_left_(par.Align == paralLeft || par.Align == paralBlock),
        obstacles_(layout.received.obstacles) {
    obstacles_.insert(obstacles_.end(), measured.obstacles.begin(), measured.obstacles.end());
  }

  void Run() {
    layout_.number_width = NumberLabelOf(context_, par_).room;
    int start = 0;
    do {
      layout_.lines.push_back(MakeLine(start));
      y_ = AddHeights(y_, layout_.lines.back().full_height);
      start = layout_.lines.back().end;
    } while (!EndsParagraph(layout_.lines.back()));
    layout_.lines.shrink_to_fit();
    layout_.advances = std::move(advances_);
    HandOnObstacles();
  }

 private:
  // The stretch that a line may fill, and how far it must move down to find it.
  struct Room {
    Edges edges;
    int drop = 0;
  };

  bool IsFirstLine() const { return layout_.lines.empty(); }
  bool EndsInLineBreak(const TWPLineRecord& line) const {
    return line.Length() > 0 && seen_[line.end - 1] == kLineBreak;
  }
  bool EndsParagraph(const TWPLineRecord& line) const { return line.end == length_ && !EndsInLineBreak(line); }

  TWPLineRecord MakeLine(int start) {
    Room room = RoomFor(0, 1);
    TWPLineRecord line = FilledLine(start, room);
    const int above = std::clamp(line.space_before, 0, std::max(line.full_height - 1, 0));
    if (const Room at_full_height = obstacles_.empty() ? room : RoomFor(above, line.full_height - above);
        at_full_height.edges != room.edges || at_full_height.drop != room.drop) {
      room = at_full_height;
      line = FilledLine(start, room);
    }
    Align(line, room.edges);
    line.space_before += room.drop;
    line.full_base += room.drop;
    line.full_height += room.drop;
    const size_t index = layout_.lines.size();
    if (index < kept_ends_.size() && kept_ends_[index].height > 0)
      line.full_height = StoredLineHeight(context_, kept_ends_[index].height, layout_.passed.height_carry);
    return line;
  }

  // For something of this height below the space above the line.
  Room RoomFor(int above, int height) const {
    const int number = IsFirstLine() && flush_left_ ? layout_.number_width : 0;
    const int indent = context_.GetLineIndent(par_, IsFirstLine()) + number;
    const Edges free{layout_.edges.left + indent, layout_.edges.right - context_.GetRightIndent(par_)};
    Room room{free};
    while (!par_.IsCell() && !obstacles_.empty()) {
      const int next_bottom =
          Narrow(room, y_ + above + room.drop, height, indent - context_.GetLineIndent(par_, false));
      if (next_bottom == INT32_MAX || room.edges.Width() >= context_.ToUnits(kLeastRoomBeside)) break;
      room = {free, next_bottom - y_ - above};
    }
    if (room.edges.Width() < 1) room.edges.right = room.edges.left + context_.Pixels(kLeastLineWidth);
    return room;
  }

  // Returns the bottom of the obstacle beside the line that ends first.
  int Narrow(Room& room, int top, int height, int first_indent) const {
    const int distance = context_.ToUnits(kObjectDistance);
    int next_bottom = INT32_MAX;
    for (const Obstacle& obstacle : obstacles_) {
      if (obstacle.rect.bottom <= top || obstacle.rect.top >= top + height) continue;
      next_bottom = std::min(next_bottom, obstacle.rect.bottom);
      if (obstacle.at_left)
        room.edges.left = std::max(room.edges.left, obstacle.rect.right + distance + std::max(first_indent, 0));
      else
        room.edges.right = std::min(room.edges.right, obstacle.rect.left - distance);
    }
    return next_bottom;
  }

  TWPLineRecord FilledLine(int start, const Room& room) {
    TWPLineRecord line;
    line.start = start;
    line.end = FindEnd(line, room.edges);
    LineMetrics(context_, par_, measured_, IsFirstLine(), EndsParagraph(line), line);
    return line;
  }

  // Also gives the line's tabs their widths.
  int FindEnd(TWPLineRecord& line, Edges room) {
    const bool is_kept = layout_.lines.size() < kept_ends_.size();
    const int stop =
        is_kept ? std::clamp(kept_ends_[layout_.lines.size()].end, std::min(line.start + 1, length_), length_)
                : length_;
    const bool breaks_anywhere = context_.Settings.DBCSMode.Has(wpdb_NoWordWrapAtSpace);
    const int most_chars = is_kept ? 0 : context_.Settings.MaxLineChars;
    int limit = is_kept || par_.Has(parNoWrap) ? kLongestLine : room.Width();
    int x = 0, word_start = line.start;
    bool had_tab = false;
    for (int i = line.start; i < stop; ++i) {
      const char16_t c = seen_[i];
      if (c == kLineBreak) {
        advances_[i] = 0;
        return i + 1;
      }
      if (c == kTab && flush_left_) x += SetTabWidth(line, i, room, x, !std::exchange(had_tab, true));
      if (line.flags.Has(LineFlag::BeyondMargin)) limit = kLongestLine;
      const bool is_gap = (c == u' ' || c == kTab) && !breaks_anywhere;
      const int count = i - line.start;
      const bool too_wide = !is_gap && advances_[i] > 0 && x + advances_[i] >= limit;
      const bool too_many = most_chars > 0 && (count > most_chars || (count == most_chars && c > u' '));
      if ((too_wide && x > 0) || (too_many && !IsLowSurrogate(c)) || x >= kLongestLine)
        return BreakBefore(line, i, word_start);
      x += advances_[i];
      if (is_gap) word_start = i + 1;
    }
    return stop;
  }

  // Returns what an edit field's end mark before the tab has gained.
  int SetTabWidth(TWPLineRecord& line, int offset, Edges room, int x, bool first_tab) {
    if (context_.Text.FormatOptions.Has(wpfIgnoreRightMarginAfterTabstop)) line.flags.Add(LineFlag::BeyondMargin);
    const TabQuery tab{.offset = offset,
                       .position = room.left - layout_.edges.left + x,
                       .limit = room.right - layout_.edges.left,
                       .may_hang = IsFirstLine() && first_tab,
                       .beyond_margin = line.flags.Has(LineFlag::BeyondMargin)};
    const int width = std::min(NextTabStop(context_, par_, measured_, tab) - tab.position, kWidestAdvance);
    const bool ends_field = offset > line.start && seen_[offset - 1] == WPFieldEndChar &&
                            par_.AttrAt(offset - 1).Style.Has(afsUserdefined) && width > 1;
    const int gain = ends_field ? std::min(width - 1, kWidestAdvance - advances_[offset - 1]) : 0;
    if (ends_field) advances_[offset - 1] = static_cast<std::uint16_t>(advances_[offset - 1] + gain);
    advances_[offset] = static_cast<std::uint16_t>(width - gain);
    return gain;
  }

  // The character at `overflow` does not fit; its word begins at `word_start`.
  int BreakBefore(TWPLineRecord& line, int overflow, int word_start) const {
    if (const int point = HyphenPoint(word_start, overflow); point > line.start) {
      line.flags.Add(LineFlag::Hyphenated);
      return point;
    }
    // A line of one or two characters helps nothing, unless they make room for an object.
    const int gap_index = word_start - 1 - line.start;
    if (gap_index >= 2 || (gap_index >= 0 && word_start == overflow)) return word_start;
    if (gap_index == 1 && seen_[word_start - 1] == kTab && !IsLowSurrogate(seen_[word_start + 1]))
      return word_start + 1;
    return overflow;
  }

  // The offset of the last one before `overflow`, or 0.
  int HyphenPoint(int word_start, int overflow) const {
    if (!context_.Text.EditOptions.Has(wpUseHyphenation)) return 0;
    while (word_start < overflow && WPIsDelimiter(seen_[word_start])) ++word_start;
    int marked = overflow - 1;
    while (marked > word_start && !par_.AttrAt(marked).Style.Has(afsHyphen)) --marked;
    const bool has_mark = marked > word_start;
    if (!context_.Events.OnHyphenate) return has_mark ? marked : 0;

    int word_end = overflow;
    while (word_end < length_ && !WPIsDelimiter(seen_[word_end])) ++word_end;
    HyphenPoints points{};
    int count = has_mark && marked - word_start <= UINT8_MAX ? 1 : 0;
    if (count > 0) points[0] = static_cast<std::uint8_t>(marked - word_start);
    context_.Events.OnHyphenate(context_.Text.Sender(), seen_.substr(word_start, word_end - word_start), count,
                                points);
    for (int i = std::clamp(count, 0, static_cast<int>(points.size())); i-- > 0;)
      if (points[i] > 0 && word_start + points[i] < overflow) return word_start + points[i];
    return 0;
  }

  void Align(TWPLineRecord& line, Edges room) {
    if (par_.Has(parNoWrap)) CutOff(line, room.Width());
    int ink_end = line.end;
    while (ink_end > line.start && IsWhite(seen_[ink_end - 1])) --ink_end;
    if (ink_end == line.start) ink_end = line.end;
    for (int i = line.start; i < ink_end; ++i) line.width += advances_[i];

    int free = std::max(room.Width() - line.width, 0);
    const bool touches_border =
        par_.IsCell() && layout_.edges.left - context_.DrawingEdges(&par_).left <= context_.Pixels(2);
    if (par_.Align == paralRight && touches_border)
      free = std::max(free - context_.ToUnits(kRightAlignedCellGap), 0);
    line.left = room.left + (par_.Align == paralCenter ? free / 2 : par_.Align == paralRight ? free : 0);
    const bool is_full = !EndsInLineBreak(line) && (line.end < length_ || par_.Has(parJustifyLastLine));
    if (par_.Align == paralBlock && is_full && !context_.Settings.NoMargins) Justify(line, ink_end, free);
  }

  void CutOff(const TWPLineRecord& line, int width) {
    for (int i = line.start, x = 0; i < line.end; x += advances_[i++])
      if (x > width) advances_[i] = 0;
  }

  // The blanks behind the last tab share the free space; the first ones get what does not divide.
  void Justify(TWPLineRecord& line, int ink_end, int free) {
    int from = ink_end, blanks = 0, total = free;
    for (; from > line.start && seen_[from - 1] != kTab; --from) {
      if (seen_[from - 1] != u' ') continue;
      ++blanks;
      total += advances_[from - 1];
    }
    if (blanks == 0 || total / blanks >= kWidestAdvance) return;
    for (int i = from, rest = total % blanks; i < ink_end; ++i)
      if (seen_[i] == u' ') advances_[i] = static_cast<std::uint16_t>(total / blanks + (rest-- > 0 ? 1 : 0));
    line.width += free;
  }

  void HandOnObstacles() {
    if (obstacles_.empty()) return;
    const int height = std::max(y_, layout_.received.row_height);
    if (par_.Has(parCellHasNext)) {
      layout_.passed.row_height = height;
      layout_.passed.obstacles = obstacles_;
      return;
    }
    for (const Obstacle& obstacle : obstacles_)
      if (obstacle.rect.bottom > height)
        layout_.passed.obstacles.push_back({obstacle.rect.Offset(0, -height), obstacle.at_left});
  }

  LayoutContext& context_;
  const TWPParRecord& par_;
  MeasuredPar& measured_;
  const std::u16string& seen_;
  std::vector<std::uint16_t>& advances_;
  const std::vector<StoredLine>& kept_ends_;
  ParLayout& layout_;
  const int length_;
  const bool flush_left_;
  std::vector<Obstacle> obstacles_;
  int y_ = 0;  // of the line in the paragraph
};

}  // namespace

void WrapParagraph(LayoutContext& context, const TWPParRecord& par, MeasuredPar& measured,
                   const std::vector<StoredLine>& kept_ends, ParLayout& layout) {
  LineBreaker(context, par, measured, kept_ends, layout).Run();
}

}  // namespace quillbox::wp
