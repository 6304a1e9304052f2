#include "wordproc/engine/paint/selection.h"

#include "wordproc/document/objects/fields.h"
#include "wordproc/engine/layout/table_cells.h"
#include "wordproc/engine/paint/text_paint.h"

namespace quillbox::wp {
namespace {

void MarkCell(TWPRTFText& text, TWPParRecord& cell) {
  cell.ParFlags.Add(parCellSelected);
  ++text.CellSelCount;
}

// The cell of the same column in the next row up or down, if it is as wide and starts alike.
TWPParRecord* LikeCellBeyond(TWPParRecord& cell, bool up) {
  TWPParRecord* row = up ? FirstCellOfPriorRow(cell) : FirstCellOfNextRow(cell);
  TWPParRecord* other = row ? GetCellInRow(*row, GetCellIndex(cell)) : nullptr;
  const bool is_alike = other && other->Cell() && cell.Cell() && other->Cell()->Left == cell.Cell()->Left &&
                        other->Cell()->Width == cell.Cell()->Width;
  return is_alike ? other : nullptr;
}

}  // namespace

// ---- By offsets ----

bool TextSelection::HasSelection() const { return engine_.Text.HasTextSelection() || engine_.Text.SelectedObject; }

std::optional<SelRange> TextSelection::GetSelRange() const {
  if (!engine_.Text.HasTextSelection()) return std::nullopt;
  const TextRange range = engine_.Text.Selection();
  return SelRange{range.start.Absolute(), range.end.Absolute() - range.start.Absolute()};
}

void TextSelection::SetSelection(int start, int length) {
  TWPRTFText& text = engine_.Text;
  text.ClearSelection();
  if (length > 0) {
    start = std::max(start, 0);
    text.SelStart = text.Edited().PosAt(start);
    text.Cursor = text.SelEnd = text.Edited().PosAt(start + std::min(length, INT32_MAX - start));
  }
  SelectionChanged();
}

void TextSelection::SetSelStart(int start) {
  given_start_ = start;
  if (given_length_) SetSelection(start, *given_length_);
  TWPRTFText& text = engine_.Text;
  if (text.HasTextSelection()) text.CurrentAttr = WithoutReference(text.SelStart.par->AttrAt(text.SelStart.offset));
}

void TextSelection::SetSelLength(int length) {
  given_length_ = length;
  if (given_start_) SetSelection(*given_start_, length);
}

void TextSelection::StartSelectionAtCursor() {
  engine_.Text.ClearSelection();
  engine_.Text.SelStart = engine_.Text.Cursor;
  InvalidateChanges();
}

void TextSelection::ExtendSelectionToCursor() {
  if (!engine_.Text.SelStart) return;
  engine_.Text.SelEnd = engine_.Text.Cursor;
  SelectionChanged();
}

TextSelection::ShownEnd TextSelection::ShownEndAt(TextPos place) const {
  const TextLine line = engine_.Positions.LineOf(place);
  const ParLayout& layout = LayoutOf(*place.par);
  if (place.par->IsCell()) return {place.Absolute(), layout.Top(), layout.Bottom()};
  return {place.Absolute(), line->top, line->Bottom()};
}

void TextSelection::InvalidateChanges() {
  const TWPRTFText& text = engine_.Text;
  TextView& view = engine_.View;
  if (!view.IsLive()) return;
  if (std::exchange(cells_shown_, text.CellSelCount > 0) || cells_shown_) view.InvalidateAll();
  const bool shows_number = text.Cursor.par->Number != 0 && text.Cursor.par->Empty();
  const std::optional<ShownEnd> number = shows_number ? std::optional(ShownEndAt(text.Cursor)) : std::nullopt;
  for (const std::optional<ShownEnd>& line : {std::exchange(number_shown_, number), number})
    if (line) view.InvalidateBand(line->top, line->bottom);

  std::optional<Shown> now;
  if (const TextRange range = text.Selection(); range.start != range.end)
    now = Shown{ShownEndAt(range.start), ShownEndAt(range.end)};
  const std::optional<Shown> before = std::exchange(shown_, now);
  const auto mark_between = [&view](const ShownEnd& a, const ShownEnd& b) {
    if (a.absolute != b.absolute) view.InvalidateBand(std::min(a.top, b.top), std::max(a.bottom, b.bottom));
  };
  if (before && now) {
    mark_between(before->start, now->start);
    mark_between(before->end, now->end);
  } else if (const std::optional<Shown>& only = before ? before : now) {
    mark_between(only->start, only->end);
  }
}

void TextSelection::SelectionChanged() {
  InvalidateChanges();
  engine_.Text.CheckSelectionChanged();
  engine_.View.MakeCursorVisible();
  engine_.View.RequestRepaint({UpdateFlag::Selection});
}

std::u16string TextSelection::CopySelection(std::vector<TWPCharAttrRecord>* attrs, int max) const {
  std::u16string chars;
  const TextRange range = engine_.Text.Selection();
  for (TextPos place = range.start; place != range.end && std::ssize(chars) < max;) {
    const bool at_end = place.offset >= place.par->Length();
    const char16_t c = at_end ? kParagraphEnd : place.par->CharAt(place.offset);
    if (c != 0) chars += c;
    if (c != 0 && attrs) attrs->push_back(place.par->AttrAt(place.offset));
    place = at_end ? TextPos{place.par->Next(), 0} : TextPos{place.par, place.offset + 1};
  }
  return chars;
}

// ---- Attributes ----

void TextSelection::ChangeCharacters(const TWPCharAttrRecord& source, AttrChanges mask) {
  TWPRTFText& text = engine_.Text;
  const auto apply = [&](TWPCharAttrRecord& attr) { ApplyAttrByMask(attr, mask, source, text.FullColorMode); };
  const auto change = [&](TWPParRecord& par, int from, int to, bool with_its_end) {
    if (par.Has(parUniformAttr) || (from >= to && !with_its_end)) return;
    text.History.SaveUndo(&par, SnapshotKind::Text);
    par.ChangeAttrs(from, to, apply);
    if (!with_its_end) return;
    apply(par.Attr);
    par.MarkChanged();
  };
  if (text.CellSelCount > 0) {
    for (TWPParRecord& par : text.Edited())
      if (par.Has(parCellSelected)) change(par, 0, par.Length(), par.Empty());
    return;
  }
  const TextRange range = text.Selection();
  for (TextPos from = range.start; from; from = {from.par->Next(), 0}) {
    const bool is_last = from.par == range.end.par;
    change(*from.par, from.offset, is_last ? range.end.offset : from.par->Length(), !is_last);
    if (is_last) break;
  }
}

void TextSelection::SetCurrentAttr(const TWPCharAttrRecord& source, AttrChanges mask) {
  TWPRTFText& text = engine_.Text;
  const TWPCharAttrRecord wanted = source;  // it may be the writing attribute itself
  const bool has_selection = text.HasTextSelection() || text.CellSelCount > 0;
  {
    const UndoGroup group(text, UndoAction::ChangeAttributes);
    if (text.Header.KeepAttributes) ChangeCharacters(wanted, mask);
    ApplyAttrByMask(text.CurrentAttr, mask, wanted, text.FullColorMode);
    TWPParRecord& par = *text.Cursor.par;
    if (!text.Header.KeepAttributes) {
      text.MakeUniform(text.Edited());
    } else if (par.Empty() && par.Attr != WithoutReference(text.CurrentAttr)) {
      text.History.SaveUndo(&par, SnapshotKind::Text);
      par.Attr = WithoutReference(text.CurrentAttr);
      par.MarkChanged();
    }
  }
  engine_.FormatAndShow();
  if (!has_selection && engine_.View.IsLive()) engine_.SkipHiddenAtCursor();
  if (has_selection) engine_.View.KeepCursorVisible();
}

void TextSelection::ChangeSelectionStyle(WrtStyle bits, bool on) {
  if (engine_.ReadOnly) return;
  TWPRTFText& text = engine_.Text;
  if (std::exchange(last_styled_par_, text.Cursor.par->Id()) != text.Cursor.par->Id() && text.Events.SaveForUNDO)
    text.Events.SaveForUNDO(text.Sender());
  const AttrChange change = bits.Empty() ? AttrChange::SetStyle
                            : on         ? AttrChange::AddStyle
                                         : AttrChange::RemoveStyle;
  SetCurrentAttr({.Style = bits}, {change});
  engine_.View.KeepCursorVisible();
}

// ---- Objects and cells ----

void TextSelection::SelectObject(TTextObj* entry) {
  TWPRTFText& text = engine_.Text;
  const TWPTextObjectSelectEvent& tell = engine_.Events.OnTextObjectSelect;
  if (entry) text.ClearSelection();
  if (TTextObj* before = std::exchange(text.SelectedObject, nullptr)) {
    engine_.View.InvalidateRect(before->Rect);
    if (tell) tell(text.Sender(), *before, false);
  }
  engine_.ShowObjectFrame(nullptr);
  if (entry && entry->Type == RefType::InLine && dynamic_cast<TWPObjectField*>(entry->Object.get())) {
    SelectCharacterOf(*entry);
  } else if (entry) {
    engine_.Layout.Update();
    text.SelectedObject = entry;
    if (entry->Object) entry->Object->Reference = entry;
    engine_.View.InvalidateRect(entry->Rect);
    engine_.ShowObjectFrame(entry);
    if (tell) tell(text.Sender(), *entry, true);
  }
  engine_.Painter.PositionEmbeddedControls();
  SelectionChanged();
}

void TextSelection::SelectCharacterOf(TTextObj& entry) {
  for (TWPParRecord& par : engine_.Text.Edited()) {
    for (const AttrRun& run : par.Runs()) {
      if (!run.attr.Style.Has(afsIsObject) || run.attr.Obj != entry.Number) continue;
      engine_.Text.SelStart = {&par, run.end - 1};
      engine_.Text.SelEnd = {&par, run.end};
      return;
    }
  }
}

void TextSelection::SelectColumn(TWPParRecord& cell) {
  TWPRTFText& text = engine_.Text;
  if (text.CellSelCount > 0) text.ClearSelection();
  if (cell.IsCell()) {
    TWPParRecord* first = &cell;
    while (TWPParRecord* above = LikeCellBeyond(*first, true)) first = above;
    text.SelStart = {first, 0};
    for (TWPParRecord* next = first; next; next = LikeCellBeyond(*next, false)) {
      MarkCell(text, *next);
      text.SelEnd = {next, 0};
    }
  }
  SelectionChanged();
}

void TextSelection::SelectRows(TWPParRecord& cell, int count) {
  TWPRTFText& text = engine_.Text;
  if (text.CellSelCount > 0) text.ClearSelection();
  for (TWPParRecord* par = &FirstCellOfRow(cell); par && par->IsCell() && count > 0; par = par->Next()) {
    if (text.CellSelCount == 0) text.SelStart = {par, 0};
    MarkCell(text, *par);
    text.SelEnd = EndOf(*par);
    if (!par->Has(parCellHasNext)) --count;
  }
  SelectionChanged();
}

}  // namespace quillbox::wp
