#include "wordproc/engine/layout/paginator.h"

#include <span>

#include "wordproc/engine/layout/page_frames.h"

namespace quillbox::wp {
namespace {

constexpr int kEndlessPage = INT32_MAX / 2;
constexpr size_t kMostCells = 255;

bool StartsRow(const TWPParRecord& par) { return par.IsCell() && !par.Has(parCellHasPrev); }

std::vector<TWPParRecord*> CellsOfRow(TWPParRecord& first) {
  std::vector<TWPParRecord*> cells{&first};
  while (cells.size() < kMostCells && cells.back()->Has(parCellHasNext) && cells.back()->Next() &&
         cells.back()->Next()->IsCell())
    cells.push_back(cells.back()->Next());
  return cells;
}

int RowHeight(const std::vector<TWPParRecord*>& cells) {
  int height = 0;
  for (const TWPParRecord* cell : cells) height = std::max(height, LayoutOf(*cell).FullHeight());
  return height;
}

class Paginator {
 public:
  Paginator(const LayoutContext& context, ParChain& chain, int last_page)
      : context_(context),
        chain_(chain),
        state_(*LayoutOf(chain)),
        is_body_(&chain == &context.Text.Body()),
        view_(is_body_ ? context.Settings.PageView : PageViewFlags{}),
        options_(context.Text.FormatOptions),
        keep_breaks_(context.Settings.KeepPageBreaks),
        centres_(options_.Has(wpfCenterOnPageVert) && view_.Has(PageViewFlag::TopMargin)),
        gap_(context.ToUnits(context.Text.Header.YOffsetX2)),
        last_page_(last_page) {}

  int Run(const TWPParRecord* stop) {
    const int from = Resume();
    while (at_.par != stop) {
      if (state_.checkpoints.empty() || state_.checkpoints.back().page < at_.page)
        state_.checkpoints.push_back(at_);
      at_.par = StartsRow(*at_.par) ? PlaceRow(*at_.par) : PlaceParagraph(*at_.par);
    }
    ClosePage(false);
    if (centres_ || keep_breaks_) AdjustPages();
    state_.line_count = at_.lines;
    state_.stale_page = ChainLayout::kPaginated;
    return from;
  }

 private:
  PageRecord& Page() { return state_.pages.back(); }
  int Room() { return is_body_ ? Page().frame.Room() : kEndlessPage; }
  int Used() { return at_.y - Page().text_top; }
  bool Fits(int height) { return Used() + height <= Room(); }
  bool MayBreakByRule() { return !keep_breaks_ && Used() > 0; }
  bool IsForced(const TWPParRecord& par) const {
    return is_body_ && par.Has(parNewPage) && par.Prev() && par.IsDisplayable();
  }
  bool KeepsWithNext(const TWPParRecord& par) const {
    return par.Has(parKeepWithNext) && !options_.Has(wpfIgnoreKeepN);
  }
  bool KeepsTogether(const TWPParRecord& par) const {
    return par.Has(parKeepTogether) && !options_.Has(wpfIgnoreKeep);
  }

  // Whether what comes before `par` was placed with an eye on it.
  bool IsLookedAheadTo(const TWPParRecord& par) const {
    const TWPParRecord* before = par.Prev();
    return before && (KeepsWithNext(*before) || (before->IsCell() && options_.Has(wpfDontBreakTables)));
  }

  int Resume() {
    std::vector<Checkpoint>& points = state_.checkpoints;
    if (centres_ || keep_breaks_) points.clear();
    while (!points.empty() && (points.back().page >= state_.stale_page || IsLookedAheadTo(*points.back().par)))
      points.pop_back();
    if (points.empty() || points.back().page == 0) {
      points.clear();
      state_.pages.clear();
      at_ = {.par = chain_.First()};
      OpenPage({chain_.First(), 0}, false);
      return 0;
    }
    at_ = points.back();
    state_.pages.resize(at_.page + 1);
    return at_.y;
  }

  // ---- Pages ----

  void OpenPage(TextLine first, bool forced) {
    PageRecord page{.first = first, .frame = {}, .top = state_.pages.empty() ? 0 : Page().bottom, .forced = forced};
    at_.page = static_cast<int>(state_.pages.size());
    if (is_body_) page.frame = PageFrameOf(context_, first.Start(), at_.page, at_.page == last_page_);
    const int above = gap_ / 2 + page.frame.top_margin + page.frame.header_area;
    at_.y = page.text_top = AddHeights(page.top, view_.Has(PageViewFlag::TopMargin) ? above : 0);
    at_.keeping_given_up = false;
    state_.pages.push_back(page);
  }

  void ClosePage(bool next_is_forced) {
    PageRecord& page = Page();
    page.bottom = page.text_bottom = at_.y;
    if (view_.Has(PageViewFlag::BottomMargin))
      page.bottom = std::max(page.PaperTop() + page.frame.height, at_.y) + gap_ / 2;
    else if (view_.Has(PageViewFlag::Gap) && (next_is_forced || !view_.Has(PageViewFlag::OnlyForcedBreaks)))
      page.bottom += gap_;
  }

  void BreakBefore(TextLine first, bool forced) {
    ClosePage(forced);
    OpenPage(first, forced);
  }

  // Centres the text on each page, or draws together the lines of one that must hold too many.
  void AdjustPages() {
    std::vector<int> shifts, overflows, lines_seen(state_.pages.size());
    for (PageRecord& page : state_.pages) {
      const int free = is_body_ ? page.frame.Room() - (page.text_bottom - page.text_top) : 0;
      shifts.push_back(centres_ ? std::max(free / 2, 0) : 0);
      overflows.push_back(keep_breaks_ ? std::max(-free, 0) : 0);
      page.frame.header_area += shifts.back();
      page.text_top += shifts.back();
      page.text_bottom += shifts.back();
    }
    for (const TWPParRecord& par : chain_) {
      for (TWPLineRecord& line : LayoutOf(par).lines) {
        line.top += shifts[line.page] - std::min(lines_seen[line.page], overflows[line.page]);
        if (!par.IsCell()) ++lines_seen[line.page];
      }
      for (CellBox& box : LayoutOf(par).boxes) {
        const int shift = shifts[box.page] - std::min(lines_seen[box.page], overflows[box.page]);
        box = {box.page, box.top + shift, box.bottom + shift};
      }
    }
  }

  ParLayout& Begin(const TWPParRecord& par) {
    ParLayout& layout = LayoutOf(par);
    layout.boxes.clear();
    layout.placed = true;
    layout.lines_before = at_.lines;
    at_.lines += static_cast<int>(layout.lines.size());
    for (TWPLineRecord& line : layout.lines) {
      line.flags -= {LineFlag::SpaceBeforeTaken, LineFlag::SpaceAfterTaken};
      if (!keep_breaks_) line.flags.Remove(LineFlag::StartsPage);
    }
    return layout;
  }

  // ---- Paragraphs ----

  TWPParRecord* PlaceParagraph(TWPParRecord& par) {
    at_.table_may_break &= par.IsCell();
    std::vector<TWPLineRecord>& lines = Begin(par).lines;
    bool break_due = par.IsDisplayable() && MayBreakByRule() && MovesToNextPage(par);
    for (size_t i = 0; i < lines.size(); ++i) {
      TWPLineRecord& line = lines[i];
      const bool forced = i == 0 && IsForced(par);
      if (!forced && !break_due && line.space_after > 0 && !par.IsCell() && !Fits(line.Height()) &&
          Fits(line.Height() - line.space_after))
        line.flags.Add(LineFlag::SpaceAfterTaken);
      const bool is_full =
          keep_breaks_ ? line.flags.Has(LineFlag::StartsPage) : line.Height() > 0 && !Fits(line.Height());
      if (forced || ((break_due || is_full) && Used() > 0)) {
        BreakBefore({&par, static_cast<int>(i)}, forced);
        line.flags.Set(LineFlag::StartsPage, !forced);
        if (line.space_before > 0 && !par.IsCell() && std::min(line.Height(), line.Base()) > line.space_before)
          line.flags.Add(LineFlag::SpaceBeforeTaken);
      }
      line.top = at_.y;
      line.page = at_.page;
      at_.y = AddHeights(at_.y, line.Height());
      break_due = options_.Has(wpfAvoidOrphans) && i + 3 == lines.size() && MayBreakByRule() &&
                  !Fits(lines[i + 1].Height() + lines[i + 2].Height());
    }
    return par.Next();
  }

  bool MovesToNextPage(const TWPParRecord& par) {
    if ((KeepsWithNext(par) && !at_.keeping_given_up) || KeepsTogether(par)) {
      int height = LayoutOf(par).FullHeight();
      for (const TWPParRecord* kept = &par; KeepsWithNext(*kept) && kept->Next() && height <= Room();) {
        kept = kept->Next();
        height += LayoutOf(*kept).FullHeight();
        if (kept->Has(parCellHasNext)) break;
      }
      if (height > Room())
        at_.keeping_given_up = true;
      else if (!Fits(height))
        return true;
    }
    const std::vector<TWPLineRecord>& lines = LayoutOf(par).lines;
    return options_.Has(wpfAvoidWidows) && lines.size() >= 2 && !Fits(lines[0].Height() + lines[1].Height());
  }

  // ---- Rows ----

  TWPParRecord* PlaceRow(TWPParRecord& first) {
    const std::vector<TWPParRecord*> cells = CellsOfRow(first);
    for (const TWPParRecord* cell : cells) Begin(*cell);
    const bool forced = std::any_of(cells.begin(), cells.end(), [this](auto* cell) { return IsForced(*cell); });
    if (RowMovesToNextPage(cells) || forced) {
      BreakBefore({&first, 0}, forced);
      LayoutOf(first).lines.front().flags.Set(LineFlag::StartsPage, !forced);
    }
    std::vector<int> next_lines(cells.size());
    while (const TextLine rest = PlaceRowOnPage(cells, next_lines)) BreakBefore(rest, false);
    return cells.back()->Next();
  }

  bool RowMovesToNextPage(const std::vector<TWPParRecord*>& cells) {
    const auto first_line_moves = [this](const TWPParRecord* cell) {
      const TWPLineRecord& line = LayoutOf(*cell).lines.front();
      return keep_breaks_ ? line.flags.Has(LineFlag::StartsPage) : !Fits(line.Height());
    };
    bool moves = std::any_of(cells.begin(), cells.end(), first_line_moves);
    if (keep_breaks_) return moves && Used() > 0;
    if (options_.Has(wpfDontBreakTables) && !at_.table_may_break) {
      const int height = TableHeightFrom(*cells.front());
      at_.table_may_break = height > Room();
      moves |= at_.table_may_break ? Used() > std::int64_t{Room()} * 6 / 10 : !Fits(height);
    } else if (options_.Has(wpfDontBreakTableRows) || KeepsTogether(*cells.front())) {
      moves |= !Fits(RowHeight(cells));
    }
    return moves && Used() > 0;
  }

  // No farther than it takes to know that no page holds it.
  int TableHeightFrom(TWPParRecord& first) {
    int height = 0;
    for (TWPParRecord* row = &first; row && row->IsCell() && height <= Room();) {
      const std::vector<TWPParRecord*> cells = CellsOfRow(*row);
      height += RowHeight(cells);
      row = cells.back()->Next();
    }
    return height;
  }

  // Places side by side what fits, and returns the first line that does not.
  TextLine PlaceRowOnPage(const std::vector<TWPParRecord*>& cells, std::vector<int>& next_lines) {
    const std::vector<int> first_lines = next_lines;
    std::vector<int> heights;
    TextLine rest;
    for (size_t c = 0; c < cells.size(); ++c) {
      heights.push_back(PlaceCellLines(LayoutOf(*cells[c]).lines, next_lines[c]));
      if (!rest && next_lines[c] < std::ssize(LayoutOf(*cells[c]).lines)) rest = {cells[c], next_lines[c]};
    }
    const int height = *std::max_element(heights.begin(), heights.end());
    for (size_t c = 0; c < cells.size(); ++c) {
      ParLayout& layout = LayoutOf(*cells[c]);
      const int free = height - heights[c];
      const int above = cells[c]->Has(parCellVertBottom) ? free : cells[c]->Has(parCellVertCenter) ? free / 2 : 0;
      for (int i = first_lines[c]; i < next_lines[c]; ++i) layout.lines[i].top += above;
      layout.boxes.push_back({at_.page, at_.y, at_.y + height});
    }
    at_.y = AddHeights(at_.y, height);
    return rest;
  }

  // At least one line, so that the row comes to an end. Returns their height.
  int PlaceCellLines(std::span<TWPLineRecord> lines, int& next) {
    const int first = next;
    int height = 0;
    for (; next < std::ssize(lines); ++next) {
      TWPLineRecord& line = lines[next];
      const bool is_full = keep_breaks_ ? line.flags.Has(LineFlag::StartsPage) : !Fits(height + line.Height());
      if (is_full && next > first) {
        line.flags.Add(LineFlag::StartsPage);
        break;
      }
      line.top = at_.y + height;
      line.page = at_.page;
      height = AddHeights(height, line.Height());
    }
    return height;
  }

  const LayoutContext& context_;
  ParChain& chain_;
  ChainLayout& state_;
  const bool is_body_;
  const PageViewFlags view_;
  const TWPFormatOptions options_;
  const bool keep_breaks_;
  const bool centres_;
  const int gap_;
  const int last_page_;
  Checkpoint at_;
};

}  // namespace

int Paginate(const LayoutContext& context, ParChain& chain, int last_page, const TWPParRecord* stop) {
  return Paginator(context, chain, last_page).Run(stop);
}

}  // namespace quillbox::wp
