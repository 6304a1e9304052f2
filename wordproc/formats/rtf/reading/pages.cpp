#include "wordproc/formats/rtf/reading/pages.h"

namespace quillbox::wp::rtf {

void Pages::Apply(const Command& command) {
  PageBlock& page = reading_.page;
  const int twips = std::abs(ClampTwips(command.value));  // a negative margin is one that headers may not move
  // There is one page format for all: a wide table at the end does not turn the text before it round.
  if (has_sections_ && command.word >= Word::PaperWidth && command.word <= Word::Landscape) return;
  switch (command.word) {
    case Word::PaperWidth: page.Width = twips > 0 ? twips : page.Width; break;
    case Word::PaperHeight: page.Height = twips > 0 ? twips : page.Height; break;
    case Word::MarginLeft: page.LeftMargin = twips; break;
    case Word::MarginRight: page.RightMargin = twips; break;
    case Word::MarginTop: page.TopMargin = twips; break;
    case Word::MarginBottom: page.BottomMargin = twips; break;
    case Word::MarginHeader: page.MarginHeader = twips; break;
    case Word::MarginFooter: page.MarginFooter = twips; break;
    case Word::Landscape: page.Landscape = true; break;
    case Word::FacingPages: page.FacingPages = true; break;
    case Word::TitlePage: page.TitlePage = true; break;
    case Word::SectionStartsPage: SetSectionStartsPage(command.value != 0); break;
    case Word::MirroredMargins: page.MarginMirror = true; break;
    case Word::SpecialRanges: special_ranges_ = true; break;
    case Word::DefaultTab:
      if (twips > 0 && !reading_.Loads(loIgnoreDefaultTabstop)) page.DefaultTabstop = twips;
      break;
    case Word::PrintHeaderFooter:
      if (reading_.Loads(loPrintHeaderFooterParameter) && twips <= wprOnlyOnFirstPage)
        reading_.text.PrintHeaderFooter = static_cast<TWPPrintHeaderFooter>(twips);
      break;
    default: break;
  }
}

void Pages::StorePage() {
  if (!reading_.reader.Inserting && !reading_.Loads(loIgnorePageSize)) reading_.text.Header.Page = reading_.page;
}

void Pages::BeginPage() {
  tables_.RowStart().ParFlags.Add(parNewPage);
  section_start_ = 0;
}

void Pages::BeginSection() {
  const TWPParRecord& first = tables_.RowStart();
  has_sections_ |= first.Prev() != nullptr;
  section_start_ = first.Has(parNewPage) ? 0 : first.Id();
  SetSectionStartsPage(section_starts_page_);
}

// A section says how it begins only after the break that begins it.
void Pages::SetSectionStartsPage(bool on) {
  if (!reading_.InDocument()) return;
  section_starts_page_ = on;
  if (TWPParRecord& first = tables_.RowStart(); first.Id() == section_start_) first.ParFlags.Set(parNewPage, on);
}

TWPPagePropertyRange Pages::RangeOf(int pages) const {
  if (pages == 'f') return reading_.page.TitlePage ? wpraOnFirstPage : wpraOnAllPages;
  if (pages != 0 && special_ranges_) return pages == 'l' ? wpraNotOnFirstAndLastPages : wpraOnLastPage;
  if (pages != 0 && reading_.page.FacingPages) return pages == 'l' ? wpraOnEvenPages : wpraOnOddPages;
  return wpraOnAllPages;
}

void Pages::BeginHeaderFooter(TWPPagePropertyKind kind, int pages) {
  const bool several = reading_.page.TitlePage || reading_.page.FacingPages || special_ranges_;
  if (chain_ || !reading_.InDocument() || reading_.reader.Inserting || reading_.Loads(loIgnoreHeaderFooter) ||
      (has_text_[kind] && !several))
    return reading_.scanner.SkipGroup();
  tables_.CloseOpenRow();
  body_paragraph_ = &reading_.Paragraph();
  reading_.reader.ContinueIn(*chain_.emplace().First());
  reading_.group.in_row = false;
  reading_.Enter(Destination::Document,
                 [this, kind, range = RangeOf(pages)](std::u16string_view) { EndHeaderFooter(kind, range); });
}

void Pages::EndHeaderFooter(TWPPagePropertyKind kind, TWPPagePropertyRange range) {
  paragraphs_.Close();
  tables_.CloseOpenRow();
  reading_.reader.ContinueIn(*body_paragraph_);
  if (chain_->Count() > 1 && chain_->Last()->Empty()) chain_->DeleteParagraph(*chain_->Last());
  has_text_[kind] |= !chain_->IsEmpty();
  // An empty one keeps that of all pages off its own; it takes no text from an earlier section.
  TWPHeaderFooterCollection& items = reading_.text.HeaderFooters;
  const bool silences = range != wpraOnAllPages && !items.FindHeaderFooter(range, kind);
  if (!chain_->IsEmpty() || silences) items.GetHeaderFooter(range, kind).SetParagraphs(*chain_);
  chain_.reset();
}

}  // namespace quillbox::wp::rtf
