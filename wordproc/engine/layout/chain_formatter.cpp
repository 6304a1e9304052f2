#include "wordproc/engine/layout/chain_formatter.h"

#include "wordproc/document/objects/fields.h"
#include "wordproc/engine/layout/line_breaker.h"
#include "wordproc/engine/layout/line_metrics.h"

namespace quillbox::wp {
namespace {

constexpr size_t kParagraphsWorthProgress = 100;
constexpr ParFlagSet kPagingFlags =
    kCellFlags | ParFlagSet{parNewPage,   parKeepTogether,   parKeepWithNext,  parHidden,
                            parCollapsed, parCellVertCenter, parCellVertBottom};

ChainLayout& StateOf(ParChain& chain) {
  if (!chain.Layout) {
    chain.Layout = std::make_unique<ChainLayout>();
    chain.MarkAllChanged();
  }
  return *LayoutOf(chain);
}

NumberingKey NumberingKeyOf(const TWPRTFText& text, const TWPParRecord& par) {
  return {par.Number, par.NumberStart, par.NumLevel, par.Number != 0 && par.Empty() && &par != text.LastTypedPar};
}

Inheritance InheritanceOf(const TWPParRecord& par) {
  if (!par.Prev() || !par.Prev()->Layout) return {};
  Inheritance received = LayoutOf(*par.Prev()).passed;
  if (par.Has(parNewPage)) received.obstacles.clear();
  return received;
}

LayoutChange Compare(const ParLayout& before, const ParLayout& now) {
  if (before.lines.size() != now.lines.size() || before.FullHeight() != now.FullHeight())
    return LayoutChange::LineCount;
  const auto as_high = [](const TWPLineRecord& a, const TWPLineRecord& b) {
    return a.full_height == b.full_height && a.full_base == b.full_base && a.space_before == b.space_before &&
           a.space_after == b.space_after;
  };
  const auto as_filled = [](const TWPLineRecord& a, const TWPLineRecord& b) {
    return a.end == b.end && a.left == b.left;
  };
  if (!std::equal(now.lines.begin(), now.lines.end(), before.lines.begin(), as_high))
    return LayoutChange::LineHeights;
  const bool same = before.advances == now.advances &&
                    std::equal(now.lines.begin(), now.lines.end(), before.lines.begin(), as_filled);
  return same ? LayoutChange::None : LayoutChange::Characters;
}

void UpdateParRect(const LayoutContext& context, TWPParRecord& par) {
  for (TParObject* object = par.ParObjects.get(); object; object = object->Next.get()) {
    auto* frame = dynamic_cast<TParRectObject*>(object);
    if (!frame) continue;
    frame->Rect.left = context.DrawingEdges(&par).left;
    frame->Rect.right = context.DrawingEdges(&par).right;
  }
}

void CopyPlaces(const ParLayout& from, ParLayout& to) {
  for (size_t i = 0; i < std::min(from.lines.size(), to.lines.size()); ++i) {
    to.lines[i].top = from.lines[i].top;
    to.lines[i].page = from.lines[i].page;
    to.lines[i].flags.Take({LineFlag::StartsPage, LineFlag::SpaceBeforeTaken, LineFlag::SpaceAfterTaken},
                           from.lines[i].flags);
  }
  to.boxes = from.boxes;
  to.lines_before = from.lines_before;
  to.placed = from.placed;
}

}  // namespace

bool TouchesNumbering(const TWPParRecord& par) {
  const auto is_numbered = [](const TWPParRecord* one) {
    return one && (one->Number != 0 || (one->Layout && LayoutOf(*one).numbering.number != 0));
  };
  return is_numbered(&par) || is_numbered(par.Prev()) || is_numbered(par.Next());
}

ChainFormatter::ChainFormatter(TextLayout& layout, ParChain& chain)
    : layout_(layout), chain_(chain), state_(StateOf(chain)) {}

void ChainFormatter::WrapChanged() {
  Renumber();
  const std::vector<TWPParRecord*>& changed = chain_.ChangedParagraphs();
  // In the order of the text, so that each inherits what is final.
  if (changed.size() > kParagraphsWorthProgress) {
    const ProgressScope progress(layout_.Text.Progress, chain_.Count());
    int index = 0;
    for (TWPParRecord& par : chain_) {
      if (par.Changed()) Wrap(par, false);
      progress.Step(++index);
    }
  }
  while (!changed.empty()) {
    TWPParRecord* par = changed.back();
    while (par->Prev() && par->Prev()->Changed()) par = par->Prev();
    for (; par && par->Changed(); par = par->Next()) Wrap(*par, false);
  }
}

const TWPParRecord* ChainFormatter::WrapDownTo(int height) {
  Renumber();
  for (TWPParRecord& par : chain_) {
    if (par.Changed()) Wrap(par, false);
    if (!par.Has(parCellHasPrev)) height -= LayoutOf(par).FullHeight();
    // Rows and kept paragraphs are placed with an eye on what follows.
    if (height <= 0 && !par.IsCell() && !par.Has(parKeepWithNext)) return par.Next();
  }
  return nullptr;
}

void ChainFormatter::WrapRun(TWPParRecord* first, int count) {
  for (TWPParRecord* par = first; par && count-- > 0; par = par->Next())
    if (par->Changed()) Wrap(*par, false);
}

void ChainFormatter::Renumber() {
  TWPRTFText& text = layout_.Text;
  for (const TWPParRecord* par : chain_.ChangedParagraphs())
    if (!par->Layout || LayoutOf(*par).numbering != NumberingKeyOf(text, *par))
      state_.numbering_due |= TouchesNumbering(*par);
  if (!std::exchange(state_.numbering_due, false)) return;
  if (&chain_ == &text.Edited())
    UpdateNumbering(text);
  else
    UpdateNumbering(text, chain_);
}

void ChainFormatter::RewrapPageFields(bool exact) {
  const std::vector<TWPParRecord*> holders(state_.with_page_fields.begin(), state_.with_page_fields.end());
  for (TWPParRecord* par : holders) Wrap(*par, exact);
  if (!exact) WrapChanged();
}

void ChainFormatter::Wrap(TWPParRecord& par, bool exact_fields) {
  std::unique_ptr<ParLayout> fresh = NewLayout(par, exact_fields);
  TakeOver(par, *fresh, exact_fields);
  par.Layout = std::move(fresh);
  par.ClearChanged();
  UpdateParRect(layout_, par);
  if (state_.with_objects.erase(&par) > 0) AddDamage(0, INT32_MAX);  // one may have floated anywhere
  state_.with_page_fields.erase(&par);
  if (measured_.has_page_fields) state_.with_page_fields.insert(&par);
  if (measured_.has_objects) {
    state_.with_objects.insert(&par);
    rewrapped_with_objects_.push_back(&par);
    AddDamage(0, INT32_MAX);
  }
  for (TWPParRecord* neighbour : {par.Prev(), par.Next()})
    if (!exact_fields && neighbour && !neighbour->Changed() && IsStale(*neighbour)) neighbour->MarkChanged();
}

std::unique_ptr<ParLayout> ChainFormatter::NewLayout(TWPParRecord& par, bool exact_fields) {
  if (par.Has(parMultSpacing) && par.SpaceBetween != 0)
    par.SpaceBetween = std::max(par.SpaceBetween, kSingleSpacing);
  auto fresh = std::make_unique<ParLayout>();
  fresh->received = InheritanceOf(par);
  fresh->passed.height_carry = fresh->received.height_carry;
  fresh->passed.bookmark_depth = MarkBookmarkSpans(layout_.Text, par, fresh->received.bookmark_depth);
  fresh->numbering = NumberingKeyOf(layout_.Text, par);
  fresh->flags = par.ParFlags & kPagingFlags;
  fresh->edges = layout_.TextEdges(par);
  fresh->shares_top = SharesBorder(par.Prev(), &par);
  fresh->shares_bottom = SharesBorder(&par, par.Next());
  if (!par.IsDisplayable()) {
    measured_.has_objects = measured_.has_page_fields = false;
    for (const AttrRun& run : par.Runs())
      if (TTextObj* entry = EntryOf(layout_.Text, run.attr)) entry->Placed = false;
    fresh->lines.emplace_back().end = par.Length();
    fresh->advances.assign(par.Length(), 0);
    fresh->passed.obstacles = fresh->received.obstacles;
    return fresh;
  }
  if (!layout_.Settings.ForPaper) layout_.Words.CheckParagraphWords(par, &par == layout_.Text.Cursor.par);
  MeasurePar(layout_, par, exact_fields, measured_);
  WrapParagraph(layout_, par, measured_, KeptEnds(par, exact_fields), *fresh);
  par.ParFlags.Remove(parWrapOnce);
  return fresh;
}

std::vector<StoredLine> ChainFormatter::KeptEnds(const TWPParRecord& par, bool keep_anyway) const {
  if (layout_.Text.UseStoredLineHeights && !par.StoredLines.empty() && !par.Has(parWrapOnce))
    return par.StoredLines;
  std::vector<StoredLine> ends;
  if (!par.Layout || !(keep_anyway || layout_.Settings.KeepLineBreaks || par.Has(parKeepLineLengths))) return ends;
  for (const TWPLineRecord& line : LayoutOf(par).lines) ends.push_back({.end = line.end});
  ends.back().end = par.Length();
  return ends;
}

// The new lines stand where the old ones did, unless pages must be made anew.
void ChainFormatter::TakeOver(TWPParRecord& par, ParLayout& fresh, bool keep_places) {
  const ParLayout* before = par.Layout ? &LayoutOf(par) : nullptr;
  const LayoutChange change = before && before->placed ? Compare(*before, fresh) : LayoutChange::LineCount;
  change_ = std::max(change_, change);
  if (before) CopyPlaces(*before, fresh);
  const bool stays = before && change <= LayoutChange::Characters && before->flags == fresh.flags;
  if (stays)
    AddDamage(fresh.Top(), fresh.Bottom());
  else if (!keep_places)
    state_.PagesChangeAt(par);
}

bool ChainFormatter::IsStale(const TWPParRecord& par) const {
  const ParLayout& layout = LayoutOf(par);
  return layout.shares_top != SharesBorder(par.Prev(), &par) ||
         layout.shares_bottom != SharesBorder(&par, par.Next()) || layout.received != InheritanceOf(par) ||
         layout.edges != layout_.TextEdges(par);
}

void ChainFormatter::AddDamage(int top, int bottom, bool paginated) {
  const Damage before = damage_.value_or(Damage{top, bottom});
  damage_ = {std::min(before.top, top), std::max(before.bottom, bottom), before.paginated || paginated};
}

void ChainFormatter::PlaceObjects() {
  if (damage_ && damage_->paginated)
    rewrapped_with_objects_.assign(state_.with_objects.begin(), state_.with_objects.end());
  for (TWPParRecord* par : rewrapped_with_objects_) PlaceObjectsOf(*par);
}

void ChainFormatter::PlaceObjectsOf(TWPParRecord& par) {
  const ParLayout& layout = LayoutOf(par);
  const WrtStyle hidden = layout_.Text.HiddenStyles();
  for (const TWPLineRecord& line : layout.lines) {
    for (int i = line.start, x = line.left; i < line.end; x += layout.advances[i++]) {
      TTextObj* entry = par.Text()[i] <= kRangeEnd ? EntryOf(layout_.Text, par.AttrAt(i)) : nullptr;
      if (!entry || entry->Type == RefType::Code) continue;
      entry->Par = &par;
      entry->Placed = &chain_ == &layout_.Text.Edited() && !par.AttrAt(i).Style.HasAny(hidden);
      const TSize size = ObjectSize(layout_, *entry);
      const TPoint shift{layout_.ToUnits(entry->RelX), layout_.ToUnits(entry->RelY)};
      if (entry->Type == RefType::InLine) {
        const bool is_text = entry->Object && dynamic_cast<TWPObjectField*>(entry->Object.get());
        entry->Rect = {x, is_text ? line.TextTop() : line.Baseline() - size.cy, x + layout.advances[i],
                       is_text ? line.TextBottom() : line.Baseline()};
      } else if (entry->Type == RefType::ParRelative) {
        entry->Rect = TRect::Sized(shift.x, layout.Top() + shift.y, size.cx, size.cy);
      } else {
        const int paper_left = -layout_.ToUnits(layout_.Text.Header.Page.LeftMargin);
        entry->Rect =
            TRect::Sized(paper_left + shift.x, state_.pages[line.page].PaperTop() + shift.y, size.cx, size.cy);
        entry->Placed = false;  // it belongs to the picture of the page, not to the text
      }
    }
  }
}

}  // namespace quillbox::wp
