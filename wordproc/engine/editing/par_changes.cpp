#include "wordproc/engine/editing/par_changes.h"

#include <set>

#include "wordproc/document/document.h"

namespace quillbox::wp {
namespace {

constexpr int kIndentGrid = 15;  // twips: one pixel of the screen
constexpr int kFullShading = 100;

int OnGrid(int indent) { return (indent + kIndentGrid - 1) / kIndentGrid * kIndentGrid; }

struct Measure {
  ParChange change;
  int ParProperties::*field;
  ParAttr attr;
};
constexpr Measure kMeasures[] = {
    {ParChange::IndentLeft, &ParProperties::IndentLeft, ParAttr::IndentLeft},
    {ParChange::IndentRight, &ParProperties::IndentRight, ParAttr::IndentRight},
    {ParChange::IndentFirst, &ParProperties::IndentFirst, ParAttr::IndentFirst},
    {ParChange::SpaceBefore, &ParProperties::SpaceBefore, ParAttr::SpaceBefore},
    {ParChange::SpaceBetween, &ParProperties::SpaceBetween, ParAttr::SpaceBetween},
    {ParChange::SpaceAfter, &ParProperties::SpaceAfter, ParAttr::SpaceAfter},
};

struct Switch {
  ParChange change;
  ParFlagSet flags;
  ParAttrs attrs;
};
constexpr Switch kSwitches[] = {
    {ParChange::MultSpacing, {parMultSpacing}, {ParAttr::MultSpaceBetween}},
    {ParChange::VertAlign, {parCellVertCenter, parCellVertBottom}, {}},
    {ParChange::NoWrap, {parNoWrap}, {}},
    {ParChange::KeepTogether, {parKeepTogether}, {ParAttr::KeepTogether}},
    {ParChange::KeepWithNext, {parKeepWithNext}, {ParAttr::KeepWithNext}},
    {ParChange::Protected, {parProtected}, {}},
    {ParChange::OutlineBreak, {parOutlineBreak}, {}},
};

void MakeConsistent(ParProperties& par) {
  par.IndentLeft = ClampTwips(std::max(par.IndentLeft, 0));
  par.IndentFirst = std::max(par.IndentFirst, -par.IndentLeft);
  const bool has_sides = par.BrdLines.HasAny(kBorderSides | BorderSet{Border::Box, Border::Bar});
  par.BrdLines.Set(Border::On, has_sides);
  if (!has_sides) par.BrdLines.Remove(Border::Shadow);
}

}  // namespace

void ResolveHangingIndent(ParProperties& par) {
  if (par.IndentFirst < 0) par.IndentLeft = std::max(par.IndentLeft + std::exchange(par.IndentFirst, 0), 0);
}

ParChanger::ParChanger(TWPRTFText& text, const ParProperties& record, ParChanges mask)
    : text_(text), record_(record), mask_(mask) {
  if (mask.HasAny({ParChange::IncIndent, ParChange::DecIndent})) CollectIndentStops();
}

// The indents of the outline's levels count once the text has an outline.
void ParChanger::CollectIndentStops() {
  std::set<int> stops;
  bool has_outline = false;
  for (const TWPParRecord& par : text_.Edited()) {
    stops.insert(OnGrid(par.IndentLeft));
    const TWPRTFNumberingStyle* style = par.Number != 0 ? text_.NumberStyles.StyleOfParagraph(par) : nullptr;
    has_outline |= style && style->Group == kOutlineGroup;
  }
  TWPRTFNumberingStyleCollection::Levels levels{};
  if (has_outline) text_.NumberStyles.LoadGroupLevels(kOutlineGroup, levels);
  for (const TWPRTFNumberingStyle* level : levels)
    if (level) stops.insert(OnGrid(level->Indent));
  stops_.assign(stops.begin(), stops.end());
}

void ParChanger::Apply(TWPParRecord& par) const {
  // A style changes the characters too.
  text_.History.SaveUndo(&par, mask_.Has(ParChange::Style) ? SnapshotKind::Paragraph : SnapshotKind::Properties);
  if (mask_.Has(ParChange::Style)) ChangeStyle(par);
  ChangeCell(par);
  ChangeValues(par);
  if (mask_.Has(ParChange::NumLevel) && par.NumLevel != record_.NumLevel)
    SetLevel(par, record_.Number != 0 ? record_.Number : par.Number, record_.NumLevel);
  if (mask_.Has(ParChange::Number)) ChangeNumber(par);
  if (mask_.HasAny({ParChange::IncIndent, ParChange::DecIndent})) StepIndent(par, mask_.Has(ParChange::IncIndent));
  ChangeBorders(par);
  MakeConsistent(par);
  par.MarkChanged();
}

void ParChanger::ChangeStyle(TWPParRecord& par) const {
  if (par.StyleNo == record_.StyleNo) return;
  if (par.StyleNo == 0) par.AttrMask = {};
  if (par.Number != 0) {
    par.Number = par.NumLevel = 0;
    par.AttrMask -= {ParAttr::Number, ParAttr::NumLevel};
  }
  par.StyleNo = record_.StyleNo;
  if (const TWPRTFTextStyle* style = text_.Styles.GetStyle(par.StyleNo))
    ApplyStyleToParagraph(*style, par, false, false);
}

void ParChanger::ChangeCell(TWPParRecord& par) const {
  if (mask_.Has(ParChange::MakeCell)) {
    if (par.IsCell()) return;
    const TWPCell* above = par.Prev() && par.Prev()->IsCell() ? par.Prev()->Cell() : nullptr;
    par.ParFlags.Add(parIsCell);
    TWPCell& cell = par.GetParExtraData() = {};
    cell.Width = kRowWidth;
    cell.TableNo = above ? above->TableNo : text_.Tables.AddTable();
    return;
  }
  if (!mask_.Has(ParChange::MakePlain) || !par.IsCell()) return;
  const auto part_from = [this](TWPParRecord& neighbour, ParFlag link) {
    text_.History.SaveUndo(&neighbour, SnapshotKind::Properties);
    neighbour.ParFlags.Remove(link);
    neighbour.MarkChanged();
  };
  if (par.Has(parCellHasPrev)) part_from(*par.Prev(), parCellHasNext);
  if (par.Has(parCellHasNext)) part_from(*par.Next(), parCellHasPrev);
  if (par.Has(parCellSelected)) --text_.CellSelCount;
  par.ParFlags -= kCellFlags | ParFlagSet{parCellSelected};
  par.SetCell(nullptr);
}

void ParChanger::ChangeValues(TWPParRecord& par) const {
  for (const Measure& measure : kMeasures) {
    if (!mask_.Has(measure.change)) continue;
    par.*measure.field = ClampTwips(record_.*measure.field);
    par.AttrMask.Add(measure.attr);
  }
  for (const Switch& one : kSwitches) {
    if (!mask_.Has(one.change)) continue;
    par.ParFlags.Take(one.flags, record_.ParFlags);
    par.AttrMask |= one.attrs;
  }
  if (mask_.Has(ParChange::ParId)) par.ParId = record_.ParId;
  if (mask_.Has(ParChange::Align)) {
    par.Align = record_.Align;
    par.AttrMask.Add(ParAttr::Align);
  }
  if (mask_.Has(ParChange::Color)) {
    par.Color = record_.Color;
    par.AttrMask.Add(ParAttr::Color);
  }
  if (mask_.Has(ParChange::Shading) || (mask_.Has(ParChange::Color) && par.Shading == 0)) {
    par.Shading =
        mask_.Has(ParChange::Shading) ? std::min<std::uint8_t>(record_.Shading, kFullShading) : kFullShading;
    par.AttrMask.Add(ParAttr::Shading);
  }
  if (mask_.HasAny({ParChange::OutlineOn, ParChange::OutlineOff})) {
    par.ParFlags.Set(parIsOutline, !mask_.Has(ParChange::OutlineOff));
    par.AttrMask.Add(ParAttr::IsOutline);
  }
}

void ParChanger::ChangeBorders(TWPParRecord& par) const {
  if (mask_.Has(ParChange::BorderLines)) {
    par.BrdLines = record_.BrdLines;
    if (par.IsCell()) par.BrdLines.Add(Border::EndOfGroup);
    par.AttrMask.Add(ParAttr::BrdLines);
  }
  if (mask_.Has(ParChange::BorderWidth)) {
    par.BrdWidth = record_.BrdWidth;
    par.AttrMask.Add(ParAttr::BrdWidth);
  }
  if (mask_.Has(ParChange::BorderSpace)) {
    par.BrdSpace = record_.BrdSpace;
    par.AttrMask.Add(ParAttr::BrdSpace);
  }
  if (mask_.Has(ParChange::BorderColors)) {
    par.BrdColor = record_.BrdColor;
    par.AttrMask.Add(ParAttr::BrdColor);
  }
}

// ---- Lists and indents ----

void ParChanger::ChangeNumber(TWPParRecord& par) const {
  const bool stays_plain = par.Number == 0 && record_.Number == 0;
  par.Number = record_.Number;
  par.AttrMask.Add(ParAttr::Number);
  if (par.Number == 0) par.NumberValue = 0;
  const TWPRTFNumberingStyle* style = text_.NumberStyles.StyleOfParagraph(par);
  if (!style || style->Group == 0) par.NumLevel = 0;  // files keep levels only within a group
  if (stays_plain || text_.EditOptions.Has(wpNoAutomaticHangingBulletsAndNumbers)) return;
  par.IndentLeft = std::max(par.IndentLeft + std::exchange(par.IndentFirst, 0), 0);
  SetNumberingIndents(par, par.IndentLeft);
}

void ParChanger::SetLevel(TWPParRecord& par, int number, int level) const {
  par.NumLevel = static_cast<std::uint8_t>(std::clamp(level, 0, kNumberingLevels));
  const TWPRTFNumberingStyle* style = text_.NumberStyles.FindStyle(number, par.NumLevel);
  par.Number = style ? style->Number : number;
  par.AttrMask |= {ParAttr::Number, ParAttr::NumLevel};
  SetNumberingIndents(par, 0);
}

// The number hangs out from `base`, unless its style has indents of its own.
void ParChanger::SetNumberingIndents(TWPParRecord& par, int base) const {
  const TWPRTFNumberingStyle* style = par.Number != 0 ? text_.NumberStyles.StyleOfParagraph(par) : nullptr;
  if (!style || text_.EditOptions.Has(wpNoAutomaticHangingBulletsAndNumbers)) return;
  const bool has_own = style->IndentFirst != 0 || style->IndentLeft != 0;
  par.IndentFirst = has_own ? style->IndentFirst : -style->Indent;
  par.IndentLeft = has_own ? style->IndentLeft : base + style->Indent;
  par.AttrMask |= {ParAttr::IndentFirst, ParAttr::IndentLeft};
}

void ParChanger::StepIndent(TWPParRecord& par, bool increase) const {
  const TWPRTFNumberingStyle* style = par.Number != 0 ? text_.NumberStyles.StyleOfParagraph(par) : nullptr;
  if (style && style->Group > 0) {
    const int level = par.NumLevel != 0 ? par.NumLevel : style->LevelInGroup;
    return SetLevel(par, par.Number, level + (increase ? 1 : -1));
  }
  const int tab = text_.Header.Page.DefaultTabstop;
  if (increase) {
    const auto above = std::upper_bound(stops_.begin(), stops_.end(), OnGrid(par.IndentLeft));
    par.IndentLeft = above != stops_.end() ? *above : par.IndentLeft + tab;
  } else {
    const auto own = std::lower_bound(stops_.begin(), stops_.end(), par.IndentLeft);
    const bool is_near = own != stops_.begin() && par.IndentLeft - *std::prev(own) < 2 * tab;
    par.IndentLeft = is_near ? *std::prev(own) : par.IndentLeft - tab;
  }
  par.AttrMask.Add(ParAttr::IndentLeft);
}

}  // namespace quillbox::wp
