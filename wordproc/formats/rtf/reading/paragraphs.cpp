#include "wordproc/formats/rtf/reading/paragraphs.h"

namespace quillbox::wp::rtf {
namespace {

constexpr int kAutomaticLineSpacing = 1000;

// Which of the attributes that its style defines a paragraph sets otherwise.
ParAttrs OwnAttributes(const ParProperties& par, const TWPRTFTextStyle& style) {
  ParAttrs own;
  for (size_t i = 0; i < kParAttrNames.size(); ++i) {
    const auto attribute = static_cast<ParAttr>(i);
    if (!style.ParMask.Has(attribute)) continue;
    ParProperties styled = par;
    CopyParAttrsByMask(styled, {}, style.Par, false, {attribute});
    own.Set(attribute, styled != par);
  }
  return own;
}

}  // namespace

Paragraphs::Paragraphs(Reading& reading) : reading_(reading) {
  if (!reading.reader.Inserting) reading.text.UseStoredLineHeights = false;
}

void Paragraphs::Apply(const Command& command) {
  ParProperties& par = reading_.group.par;
  const int twips = ClampTwips(command.value);
  switch (command.word) {
    case Word::ResetParagraph: Reset(); break;
    case Word::IndentLeft: par.IndentLeft = std::max(twips, 0); break;
    case Word::IndentRight: par.IndentRight = std::max(twips, 0); break;
    case Word::IndentFirst: par.IndentFirst = twips; break;
    case Word::SpaceBefore: par.SpaceBefore = twips; break;
    case Word::SpaceAfter: par.SpaceAfter = twips; break;
    case Word::LineSpacing:
      par.SpaceBetween = twips == kAutomaticLineSpacing ? 0 : twips;
      par.ParFlags.Remove(parMultSpacing);
      break;
    case Word::MultipleSpacing: par.ParFlags.Set(parMultSpacing, twips != 0 && par.SpaceBetween != 0); break;
    case Word::AlignLeft: par.Align = paralLeft; break;
    case Word::AlignRight: par.Align = paralRight; break;
    case Word::AlignCenter: par.Align = paralCenter; break;
    case Word::AlignBlock: par.Align = paralBlock; break;
    case Word::TabKind: tab_kind_ = static_cast<TabKind>(command.value); break;
    case Word::TabStop: AddTabStop(twips); break;
    case Word::PageBreakBefore: par.ParFlags.Set(parNewPage, command.value != 0); break;
    case Word::KeepGroupWithNext: reading_.group.keep_with_next = reading_.Loads(loLoadKEEPNProperty); break;
    case Word::ParagraphId: par.ParId = command.value; break;
    case Word::OutlineLevel: par.OutlineLevel = twips; break;
    case Word::NumberStyle: par.Number = std::max(twips, 0); break;
    case Word::NumberText: reading_.skipping_number_text = true; break;
    case Word::Preformatted:
      reading_.text.UseStoredLineHeights =
          twips != 0 && !reading_.Loads(soIgnoreWordwrapInformation) && !reading_.text.Io.IgnoreStoredLines;
      break;
    default:
      if (reading_.InDocument()) ApplyToCurrent(command);
  }
}

void Paragraphs::ApplyToCurrent(const Command& command) {
  TWPParRecord& par = reading_.Paragraph();
  const bool in_row = reading_.group.in_row;
  switch (command.word) {
    case Word::KeepTogether: return par.ParFlags.Set(parKeepTogether, !in_row);
    case Word::KeepWithNext: return par.ParFlags.Set(parKeepWithNext, reading_.Loads(loLoadKEEPNProperty));
    case Word::OutlineBreak: return par.ParFlags.Set(parOutlineBreak, !in_row);
    case Word::HiddenParagraph: return par.ParFlags.Add(parHidden);
    case Word::NoWordWrap: return par.ParFlags.Add(parNoWrap);
    case Word::NoParagraphLines: return par.ParFlags.Add(parNoParLines);
    case Word::ProtectedParagraph: return par.ParFlags.Add(parProtected);
    case Word::MergeStart: return par.ParFlags.Add(parMergeStart);
    case Word::MergeEnd: return par.ParFlags.Add(parMergeEnd);
    case Word::Contents: return par.ParFlags.Add(parTableOfContents);
    case Word::BorderGroupEnd: return par.BrdLines.Add(Border::EndOfGroup);
    case Word::StoredLineEnd: return StoreLineEnd(std::abs(ClampTwips(command.value)));
    case Word::SelectionMarker: return MarkSelection(command.value);
    default: return;
  }
}

void Paragraphs::Reset() {
  Group& group = reading_.group;
  ParProperties plain;
  plain.ParId = group.par.ParId;
  plain.OutlineLevel = group.par.OutlineLevel;
  if (reading_.reader.IgnoreBorders) plain.Borders() = group.par.Borders();
  group.par = plain;
  group.style = nullptr;
  group.in_row = group.keep_with_next = false;
  group.list_group = group.list_level = 0;
}

void Paragraphs::AddTabStop(int position) {
  constexpr int kNearTheEdge = 57, kGapAtTheEdge = 24;
  TabSet& tabs = reading_.group.par.Tabs;
  if (!std::exchange(tabs_received_, true)) tabs.reset();
  const TabKind kind = std::exchange(tab_kind_, TabKind::Left);
  const int edge = reading_.page.TextWidth();
  if (kind == TabKind::Right && std::abs(position - edge) <= kNearTheEdge) position = edge - kGapAtTheEdge;
  // The paragraphs being read are not yet known to the document, which would take their stops for unused.
  const ScopedValue no_purge(reading_.text.Header.OnTabTableFull, nullptr);
  const int slot = reading_.text.Header.ClearTabsAndAdd(position, kind);
  if (slot >= 0) tabs.set(slot);
}

void Paragraphs::StoreLineEnd(int height) {
  if (reading_.text.UseStoredLineHeights) stored_lines_.push_back({reading_.Paragraph().Length(), height});
}

void Paragraphs::MarkSelection(int offset) {
  TWPParRecord& par = reading_.Paragraph();
  if (!reading_.Loads(loSelectionMarker) || &par.Chain() != &reading_.text.Edited()) return;
  if (reading_.group.in_row && !par.Has(parCellSelected)) {
    par.ParFlags.Add(parCellSelected);
    ++selected_cells_;
  }
  (selection_start_ ? selection_end_ : selection_start_) = {&par, offset};
}

void Paragraphs::ApplySelectionMarker() {
  if (!selection_start_) return;
  reading_.text.CellSelCount = selected_cells_;
  reading_.text.SelStart = Clamped(selection_start_);
  reading_.text.SelEnd = Clamped(selection_end_ ? selection_end_ : selection_start_);
}

void Paragraphs::TakeFormat() {
  TWPParRecord& par = reading_.Paragraph();
  const Group& group = reading_.group;
  ParProperties format = group.par;
  format.ParFlags |= par.ParFlags - ParFlagSet{parMultSpacing};
  format.NumberStart = par.NumberStart;
  format.BrdLines.Take({Border::EndOfGroup}, par.BrdLines);
  if (group.keep_with_next) format.ParFlags.Add(parKeepWithNext);
  if (format.Color != 0 && format.Shading == 0) format.Shading = 100;
  par.Properties() = format;
  par.Attr = WithoutReference(reading_.TextAttr());
  style_ = group.style;
  reading_.format_touched = false;
}

void Paragraphs::BeforeGroupEnd() {
  if (reading_.format_touched && reading_.InDocument() && !reading_.group.in_text_box) TakeFormat();
}

void Paragraphs::HoldFormat() {
  Group& group = reading_.group;
  group.par = reading_.Paragraph().Properties();
  group.par.ParFlags &= {parMultSpacing};
  group.style = style_;
}

void Paragraphs::Close() {
  BeforeGroupEnd();
  TWPParRecord& par = reading_.Paragraph();
  if (style_ && !reading_.Loads(loDontLockAttrDifferentToStyle)) {
    MarkStyleOverrides(style_->Attr, style_->CharMask, par);
    par.AttrMask = OwnAttributes(par, *style_);
  }
  par.StoredLines = std::exchange(stored_lines_, {});
  par.ShrinkToFit();
}

void Paragraphs::End() {
  TakeFormat();
  Close();
  TWPParRecord& ended = reading_.Paragraph();
  TWPParRecord& next = ended.Chain().InsertBlank(&ended);
  reading_.reader.ContinueIn(next);
  reading_.reader.ReportPosition(reading_.scanner.Position());
  // Should nothing follow, it is no further item of a list and has no frame.
  TakeFormat();
  next.Number = next.NumLevel = next.Color = next.Shading = 0;
  next.Borders() = {};
  next.ParFlags &= {parMultSpacing};
  tabs_received_ = false;
  reading_.gap_pending = {};
}

}  // namespace quillbox::wp::rtf
