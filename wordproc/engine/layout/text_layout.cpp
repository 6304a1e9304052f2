#include "wordproc/engine/layout/text_layout.h"

#include "wordproc/engine/layout/chain_formatter.h"
#include "wordproc/engine/layout/page_frames.h"
#include "wordproc/engine/layout/paginator.h"

namespace quillbox::wp {
namespace {

constexpr TWPViewOptions kMeasuredViewOptions{
    wpShowObjectAnchors,     wpShowBookmarkCodes,     wpShowEmbeddedCodes,           wpShowReferenceObjects,
    wpCenterLinesVertically, wpUseAbsoluteFontHeight, wpDontIgnoreTabsInRightMargin, wpAutoWriteRightToLeft};

bool IsLaidOut(const ParChain& chain) {
  return chain.Layout && chain.ChangedParagraphs().empty() &&
         LayoutOf(chain)->stale_page == ChainLayout::kPaginated;
}

bool PagesAreStale(const ChainFormatter& formatter) {
  return formatter.State().stale_page != ChainLayout::kPaginated;
}

}  // namespace

TextLayout::LineInputs TextLayout::PresentLineInputs() const {
  LineInputs inputs{.settings = Settings,
                    .hidden = Text.HiddenStyles(),
                    .view_options = Text.ViewOptions & kMeasuredViewOptions,
                    .text_width = Text.Header.Page.TextWidth(),
                    .default_tab = Text.Header.Page.DefaultTabstop,
                    .decimal_tab = Text.Header.DecimalTabChar,
                    .hyphenation = Text.EditOptions.Has(wpUseHyphenation),
                    .ignore_margin = Text.FormatOptions.Has(wpfIgnoreRightMarginAfterTabstop),
                    .stored_lines = Text.UseStoredLineHeights};
  inputs.settings.PageView = {};
  return inputs;
}

TextLayout::PageInputs TextLayout::PresentPageInputs() const {
  constexpr std::uint64_t kPrime = 1'000'003;
  std::uint64_t digest = 0;
  for (const auto& item : Text.HeaderFooters)
    for (const int value : {item->Id(), int{item->Kind}, int{item->Range}, item->TextHeight})
      digest = digest * kPrime + static_cast<unsigned>(value);
  return {Settings.PageView,
          Text.Header.Page,
          Text.FormatOptions,
          Text.PrintHeaderFooter,
          Text.Header.PrintHeaderFooterInPageMargins,
          Text.Header.YOffsetX2,
          Text.EditedId(),
          digest};
}

bool TextLayout::IsUpToDate() const {
  const auto is_laid_out = [](const auto& item) { return IsLaidOut(item->Chain()); };
  return IsLaidOut(Text.Body()) && std::all_of(Text.HeaderFooters.begin(), Text.HeaderFooters.end(), is_laid_out) &&
         line_inputs_ == PresentLineInputs() && page_inputs_ == PresentPageInputs();
}

void TextLayout::Invalidate() {
  line_inputs_.reset();
  page_inputs_.reset();
  Fonts.Clear();
}

void TextLayout::InvalidatePages() { page_inputs_.reset(); }

void TextLayout::NoticeLineInputs() {
  Text.Header.ResX = Text.Header.ResY = Settings.Resolution;
  const LineInputs inputs = PresentLineInputs();
  if (line_inputs_ == inputs) return;
  Text.Header.UpdateDeviceValues();
  Text.Header.UpdateTabDeviceValues();
  const bool only_the_width = line_inputs_ && line_inputs_->settings.WrapWidth != Settings.WrapWidth &&
                              line_inputs_->settings.Resolution == Settings.Resolution &&
                              line_inputs_->settings.Resizing == Settings.Resizing &&
                              line_inputs_->settings.WYSIWYG == Settings.WYSIWYG &&
                              line_inputs_->view_options == inputs.view_options;
  if (!only_the_width) Fonts.Clear();
  line_inputs_ = inputs;
  page_inputs_.reset();
  const auto lay_out_anew = [](ParChain& chain) {
    chain.MarkAllChanged();
    if (chain.Layout) LayoutOf(chain)->numbering_due = true;
  };
  lay_out_anew(Text.Body());
  for (const auto& item : Text.HeaderFooters) lay_out_anew(item->Chain());
}

LayoutChange TextLayout::Update() {
  if (updating_ || HeadServes() || IsUpToDate()) return LayoutChange::None;
  LayoutChange change = LayoutChange::None;
  std::optional<Damage> damage;
  bool body_paginated = false;
  {
    const ScopedValue updating(updating_, true);
    NoticeLineInputs();
    const bool other_text_edited = !page_inputs_ || page_inputs_->edited_id != Text.EditedId();
    bool header_changed = false;
    for (const auto& item : Text.HeaderFooters) {
      ChainFormatter formatter(*this, item->Chain());
      formatter.WrapChanged();
      if (other_text_edited || PagesAreStale(formatter)) {
        formatter.State().stale_page = 0;
        formatter.AddDamage(Paginate(*this, item->Chain(), 0), INT32_MAX, true);
      }
      formatter.PlaceObjects();
      item->TextHeight = item->IsEmpty() ? 0 : formatter.State().pages.back().bottom;
      header_changed |= formatter.Damaged().has_value();
      change = std::max(change, formatter.Change());
    }
    ChainFormatter body(*this, Text.Body());
    if (page_inputs_ != PresentPageInputs()) body.State().stale_page = 0;
    page_inputs_ = PresentPageInputs();
    if (!LayOutHead(body)) body.WrapChanged();
    body_paginated = !head_ && PagesAreStale(body);
    if (body_paginated) PaginateBody(body);
    body.PlaceObjects();
    if (header_changed || (Text.EditedItem() && body.Damaged())) body.AddDamage(0, INT32_MAX, true);
    change = std::max(change, body.Change());
    damage = body.Damaged();
  }
  if (damage && OnDamage) OnDamage(*damage);
  if (body_paginated && Events.OnChangedPageBreak) Events.OnChangedPageBreak(Text.Sender());
  return change;
}

// Headers and fields may depend on the pages that they help to make, so this can take some rounds.
void TextLayout::PaginateBody(ChainFormatter& formatter) {
  ChainLayout& state = formatter.State();
  const auto paginate = [&](int last_page) {
    formatter.AddDamage(Paginate(*this, Text.Body(), last_page), INT32_MAX, true);
    const int count = static_cast<int>(state.pages.size());
    if (std::exchange(page_count_, count) != count) formatter.AddDamage(0, INT32_MAX);  // headers may show it
    Text.CountPages();
  };
  const auto paginate_fully = [&] {
    if (!LastPageMatters(Text)) return paginate(kNoLastPage);
    state.stale_page = 0;
    page_count_ = INT32_MAX;
    Text.CountPages();
    paginate(kNoLastPage);
    state.stale_page = 0;
    paginate(page_count_ - 1);
  };
  paginate_fully();
  formatter.RewrapPageFields(false);
  if (PagesAreStale(formatter)) paginate_fully();
}

const ParLayout& TextLayout::Of(const TWPParRecord& par) {
  Update();
  if (head_ && !updating_ && par.Index() >= head_->paragraphs) {
    const ScopedValue everything(EnoughHeight, 0);
    Update();
  }
  if (par.Layout && std::ssize(LayoutOf(par).advances) == par.Length()) return LayoutOf(par);
  // An event has asked in the middle of a pass that has not come here yet.
  auto unmeasured = std::make_unique<ParLayout>();
  unmeasured->lines.emplace_back().end = par.Length();
  unmeasured->advances.assign(par.Length(), 0);
  const_cast<TWPParRecord&>(par).Layout = std::move(unmeasured);
  return LayoutOf(par);
}

int TextLayout::GetTextHeight() {
  const std::vector<PageRecord>& pages = EditedPages();
  return pages.empty() ? 0 : pages.back().bottom;
}

int TextLayout::FormatParChain(ParChain& chain) {
  Update();
  if (!IsLaidOut(chain) && !updating_) {  // it is none of the document's
    const ScopedValue updating(updating_, true);
    ChainFormatter(*this, chain).WrapChanged();
    Paginate(*this, chain, 0);
  }
  return IsLaidOut(chain) ? LayoutOf(chain)->pages.back().bottom : 0;
}

const std::vector<PageRecord>& TextLayout::PagesOf(const ParChain& chain) {
  static const std::vector<PageRecord> not_yet;
  Update();
  return IsLaidOut(chain) || (&chain == &Text.Body() && !updating_ && HeadServes()) ? LayoutOf(chain)->pages
                                                                                    : not_yet;
}

int TextLayout::PageAt(int y) {
  const std::vector<PageRecord>& pages = EditedPages();
  if (pages.empty()) return 0;
  const auto ends_above = [y](const PageRecord& page) { return page.bottom <= y; };
  return static_cast<int>(std::partition_point(pages.begin(), pages.end() - 1, ends_above) - pages.begin());
}

TWPSpecialTextProperty* TextLayout::HeaderFooterOfPage(int page, TWPPagePropertyKind kind) {
  if (page < 0 || page >= PageCount()) return nullptr;
  return HeaderFooterOf(Text, {Pages()[page].first.Start(), page, kind, page + 1 == PageCount()});
}

void TextLayout::UpdateFieldWidths(ParChain& chain) {
  Update();
  if (updating_ || !IsLaidOut(chain)) return;
  const ScopedValue updating(updating_, true);
  ChainFormatter formatter(*this, chain);
  formatter.RewrapPageFields(true);
  formatter.PlaceObjects();
}

void TextLayout::ParagraphLeaving(TWPParRecord& par) {
  Words.Forget(par);
  ChainLayout* state = LayoutOf(par.Chain());
  if (!state) return;
  state->PagesChangeAt(par);
  // Behind a new paragraph nobody else would tell that this one is gone.
  if (par.Layout && LayoutOf(par).placed)
    state->stale_page = std::min(state->stale_page, std::max(LayoutOf(par).lines.front().page - 1, 0));
  state->numbering_due |= TouchesNumbering(par);
  state->with_objects.erase(&par);
  state->with_page_fields.erase(&par);
}

}  // namespace quillbox::wp
