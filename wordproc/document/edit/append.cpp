#include "wordproc/document/edit/append.h"

#include "wordproc/document/document.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/document/objects/object.h"

namespace quillbox::wp {
namespace {

// What a record gives when it has no mask.
constexpr EnumSet<ParProp> kCommonValues{
    ParProp::IndentFirst, ParProp::IndentLeft,   ParProp::IndentRight, ParProp::SpaceBefore, ParProp::Align,
    ParProp::Borders,     ParProp::SpaceBetween, ParProp::Color,       ParProp::Shading,     ParProp::ParId};

void SetTabPositions(TTextHeader& header, TWPParRecord& par, const TParProps& props) {
  par.Tabs.reset();
  for (size_t i = 0; i < props.TabPositions.size(); ++i)
    if (const int slot = header.ClearTabsAndAdd(props.TabPositions[i], props.TabKinds[i]); slot >= 0)
      par.Tabs.set(slot);
}

void TakeValues(TWPRTFText& text, TWPParRecord& par, const TParProps& props, EnumSet<ParProp> which) {
  if (which.Has(ParProp::IndentFirst)) par.IndentFirst = ClampTwips(props.IndentFirst);
  if (which.Has(ParProp::IndentLeft)) par.IndentLeft = ClampTwips(props.IndentLeft);
  if (which.Has(ParProp::IndentRight)) par.IndentRight = ClampTwips(props.IndentRight);
  if (which.Has(ParProp::SpaceBefore)) par.SpaceBefore = ClampTwips(props.SpaceBefore);
  if (which.Has(ParProp::SpaceAfter)) par.SpaceAfter = ClampTwips(props.SpaceAfter);
  if (which.Has(ParProp::SpaceBetween)) par.SpaceBetween = ClampTwips(props.SpaceBetween);
  if (which.Has(ParProp::Align)) par.Align = props.Align;
  if (which.Has(ParProp::Borders)) par.Borders() = props.Borders;
  if (which.Has(ParProp::TabSet)) par.Tabs = props.TabSet;
  if (which.Has(ParProp::Color)) par.Color = props.Color;
  if (which.Has(ParProp::Shading)) par.Shading = props.Shading;
  if (which.Has(ParProp::Protected)) par.ParFlags.Set(parProtected, props.Protected);
  if (which.Has(ParProp::TabPositions)) SetTabPositions(text.Header, par, props);
  if (which.Has(ParProp::ParId)) par.ParId = props.ParId;
  if (which.Has(ParProp::VertAlign)) {
    par.ParFlags.Set(parCellVertCenter, props.VertCenter);
    par.ParFlags.Set(parCellVertBottom, props.VertBottom && !props.VertCenter);
  }
  par.MarkChanged();
}

void EnterObject(TWPRTFText& text, TParProps& props) {
  if (!props.Obj) return;
  TWPObject& object = *props.Obj;
  props.ObjRef = &text.References.AddObject(props.Obj);
  if (!object.SizeSet) {
    object.SetWidthTW(object.GetNaturalWidth());
    object.SetHeightTW(object.GetNaturalHeight());
  }
  props.ObjRef->Width = object.GetWidthTW();
  props.ObjRef->Height = object.GetHeightTW();
}

void AppendChars(TWPParRecord& par, const TParProps& props) {
  const std::u16string_view chars = props.Text;
  const size_t single = std::min(chars.size(), props.AttrArray.size());
  for (size_t i = 0; i < single; ++i) par.Append(chars[i], props.AttrArray[i]);
  par.Append(chars.substr(single), props.Attr);
  if (single > 0) par.ShrinkToFit();
}

void Fill(TWPRTFText& text, TWPParRecord& par, TParProps& props) {
  EnterObject(text, props);
  par.Attr = WithoutReference(props.AttrArray.empty() ? props.Attr : props.AttrArray.front());
  const int reference = text.References.NumberOfEntry(props.ObjRef);
  if (reference == 0) return AppendChars(par, props);
  TWPCharAttrRecord attr = props.Attr;
  attr.Style.Add(afsIsObject);
  attr.Obj = reference;
  par.Append(kObjectChar, attr);
}

// The only paragraph of an empty text, or a new one behind the row of `par`.
TWPParRecord& NextParagraph(TWPRTFText& text, TWPParRecord& par) {
  par.ShrinkToFit();  // text that was appended in pieces has room to spare
  if (!par.Chain().IsEmpty()) return InsertParagraphAfter(text, &par);
  if (par.Has(parCellSelected)) text.ClearSelection();
  text.History.SaveUndo(&par, SnapshotKind::Paragraph);
  par.ParFlags -= kCellFlags;
  par.SetCell(nullptr);
  return par;
}

std::vector<int> CellWidths(std::span<const TParProps> cells, bool exact) {
  const int count = static_cast<int>(cells.size());
  std::vector<int> widths;
  int left = 0;
  for (int i = 0; i < count; ++i) {
    const int share = kRowWidth / count + (i < kRowWidth % count ? 1 : 0);
    const int wanted = cells.front().CellWidth == 0 ? share : cells[i].CellWidth;
    const bool takes_the_rest = i == count - 1 && !exact;
    widths.push_back(takes_the_rest ? kRowWidth - left : std::clamp(wanted, 0, kRowWidth - left));
    left += widths.back();
  }
  return widths;
}

void FormatCell(TWPRTFText& text, TWPParRecord& par, const TParProps& props) {
  par.Tabs.reset();
  TWPCell& cell = par.GetParExtraData();
  cell.CellName = props.CellName;
  cell.CellCommand = props.CellCommand;
  cell.CellFormat = props.CellFormat;
  if (props.Mask.Has(ParProp::ByMask)) return ApplyParProps(text, par, props);
  TakeValues(text, par, props, kCommonValues | EnumSet<ParProp>{ParProp::VertAlign});
  if (props.Borders.BrdLines.Has(Border::On))
    par.AttrMask |= {ParAttr::BrdLines, ParAttr::BrdWidth, ParAttr::BrdColor};
}

}  // namespace

void ApplyParProps(TWPRTFText& text, TWPParRecord& par, const TParProps& props) {
  TakeValues(text, par, props, props.Mask);
  par.ParFlags.Set(parMultSpacing, props.Mask.Has(ParProp::MultSpacing));
  par.ParFlags.Set(parNewPage, props.Mask.Has(ParProp::NewPage));
}

void AppendTextToPar(TWPRTFText& text, TWPParRecord& par, const TParProps& props) {
  const ProgramChange change(text);
  text.History.SaveUndo(&par, SnapshotKind::Paragraph);
  if (props.Mask.Has(ParProp::ByMask)) ApplyParProps(text, par, props);
  if (props.PageBreak) {
    par.ParFlags.Add(parNewPage);
    par.MarkChanged();
  }
  par.Append(props.Text, props.Attr);
}

TWPParRecord& AppendParagraph(TWPRTFText& text, TWPParRecord& par, TParProps& props) {
  const ProgramChange change(text);
  const UndoGroup group(text, UndoAction::Any);
  TWPParRecord& added = NextParagraph(text, par);
  if (props.Mask.Has(ParProp::ByMask)) {
    ApplyParProps(text, added, props);
  } else {
    TakeValues(text, added, props, kCommonValues | EnumSet<ParProp>{ParProp::SpaceAfter, ParProp::TabSet});
    added.ParFlags.Set(parNewPage, props.PageBreak && added.Prev());
  }
  Fill(text, added, props);
  return added;
}

TWPParRecord& AppendTableRow(TWPRTFText& text, TWPParRecord& par, std::span<TParProps> cells,
                             const RowOptions& options) {
  cells = cells.first(std::min<size_t>(cells.size(), kRowWidth));
  if (cells.empty()) return LastCellOfRow(par);
  const ProgramChange change(text, options.record_undo);
  const UndoGroup group(text, UndoAction::ChangeTable);
  const std::vector<int> widths = CellWidths(cells, options.exact_widths);
  const bool starts_the_text = par.Chain().IsEmpty();

  TWPParRecord* cell = &NextParagraph(text, par);
  int left = 0;
  for (size_t i = 0; i < cells.size(); ++i) {
    if (i > 0) {
      cell = &cell->Chain().InsertParagraphAfter(*cell);
      text.History.SaveUndo(cell, SnapshotKind::ParInserted);
    }
    cell->ParFlags = (i == 0 ? cell->ParFlags & ParFlagSet{parNewPage} : ParFlagSet{parCellHasPrev});
    cell->ParFlags.Add(parIsCell);
    cell->ParFlags.Set(parCellHasNext, i + 1 < cells.size());
    TWPCell& record = cell->GetParExtraData();
    record.Left = static_cast<std::uint8_t>(left);
    record.Width = static_cast<std::uint8_t>(widths[i]);
    record.TableNo = options.table != 0 ? options.table : text.Tables.CurrentNumber();
    left += widths[i];
    FormatCell(text, *cell, cells[i]);
    Fill(text, *cell, cells[i]);
    // Else a row of one cell would count as an empty text, and the next one take its place.
    if (i == 0 && starts_the_text && cell->Empty()) cell->Append(u' ', cell->Attr);
  }
  return *cell;
}

}  // namespace quillbox::wp
