#include "wordproc/engine/editing/formats.h"

#include <set>

#include "wordproc/engine/editing/input.h"

namespace quillbox::wp {
namespace {

constexpr int kBeyondAnyIndent = 65000;
constexpr ParChanges kNumberingChanges{ParChange::Number,    ParChange::NumLevel, ParChange::IncIndent,
                                       ParChange::DecIndent, ParChange::Style,    ParChange::OutlineBreak};

// Whether it was given and differs.
bool TakeIndent(ParProperties& par, int ParProperties::*field, ParAttr attr, int value) {
  if (value == kUnchanged || value >= kBeyondAnyIndent) return false;
  par.AttrMask.Add(attr);
  return std::exchange(par.*field, ClampTwips(value)) != ClampTwips(value);
}

}  // namespace

void SelectionFormats::Show(bool scroll) {
  engine_.FormatAndShow();
  scroll ? engine_.View.KeepCursorVisible() : engine_.View.MakeCursorVisible();
  engine_.View.RequestRepaint({UpdateFlag::ParAttributes});
}

bool SelectionFormats::ApplyCharAttrs(const TWPCharAttrRecord& attr, AttrChanges mask) {
  if (engine_.ReadOnly) return false;
  engine_.Selection.SetCurrentAttr(attr, mask);
  return true;
}

bool SelectionFormats::ApplyParAttrs(const ParProperties& record, ParChanges mask) {
  if (engine_.ReadOnly) return false;
  {
    const SeparateStep step(text_, UndoAction::ChangeAttributes);
    const ParChanger changer(text_, record, mask);
    for (TWPParRecord* par : engine_.Marking.TargetParagraphs()) {
      changer.Apply(*par);
      Fire(engine_.Editing.OnUpdateParAttr, *par);
    }
  }
  if (mask.HasAny(kNumberingChanges)) UpdateNumbering(text_);
  Show(false);
  return true;
}

void SelectionFormats::SetSelectionIndents(bool visible_only, int first, int left, int right) {
  if (engine_.ReadOnly) return;
  std::vector<TWPParRecord*> targets = engine_.Marking.TargetParagraphs();
  if (visible_only) {
    std::erase_if(targets, [this](TWPParRecord* par) {
      const int top = engine_.Positions.FirstLine(*par)->top - engine_.View.ScrollY();
      return top < 0 || top >= engine_.View.WindowHeight();
    });
  }
  {
    const UndoGroup group(text_, UndoAction::ChangeIndent);
    for (TWPParRecord* par : targets) {
      ParProperties changed = par->Properties();
      bool differs = TakeIndent(changed, &ParProperties::IndentFirst, ParAttr::IndentFirst, first);
      differs |= TakeIndent(changed, &ParProperties::IndentLeft, ParAttr::IndentLeft, left);
      differs |= TakeIndent(changed, &ParProperties::IndentRight, ParAttr::IndentRight, right);
      if (!differs) continue;
      text_.History.SaveUndo(par, SnapshotKind::Indents);
      par->Properties() = changed;
      par->MarkChanged();
    }
  }
  Show(text_.CellSelCount > 0);
}

void SelectionFormats::SetSelectionTabs(const TabSet& slots, bool clear) {
  if (engine_.ReadOnly) return;
  {
    const UndoGroup group(text_, UndoAction::ChangeTabs);
    for (TWPParRecord* par : engine_.Marking.TargetParagraphs()) {
      text_.History.SaveUndo(par, SnapshotKind::Tabs);
      par->Tabs = clear ? par->Tabs & ~slots : par->Tabs | slots;
      par->AttrMask.Add(ParAttr::Tabs);
      par->MarkChanged();
    }
  }
  Show(true);
}

void SelectionFormats::SetSelectedTableBounds(bool no_reformat, int left, int right) {
  if (engine_.ReadOnly) return;
  std::set<int> changed;
  {
    const UndoGroup group(text_, UndoAction::ChangeTable);
    for (TWPParRecord* par : engine_.Marking.TargetParagraphs()) {
      TWPTable* table = par->IsCell() && par->Cell() ? text_.Tables.TableOf(par->Cell()->TableNo) : nullptr;
      if (!table || !changed.insert(table->Number).second) continue;
      text_.History.SaveUndo(par, SnapshotKind::Table);
      if (left != kUnchanged) table->Left = ClampTwips(left);
      if (right != kUnchanged) table->Right = ClampTwips(right);
    }
  }
  for (TWPParRecord& par : text_.Edited())
    if (par.Cell() && changed.contains(par.Cell()->TableNo)) par.MarkChanged();
  if (!no_reformat) engine_.FormatAndShow();
  Fire(engine_.Editing.OnCursorMoved);
  engine_.View.RequestRepaint({UpdateFlag::ParAttributes, UpdateFlag::Ruler});
}

void SelectionFormats::SetCellProps(const std::string& name, const std::string& command, CellProps mask,
                                    int value) {
  if (engine_.ReadOnly) return;
  const UndoGroup group(text_, UndoAction::ChangeTable);
  for (TWPParRecord* par : engine_.Marking.TargetParagraphs()) {
    if (!par->IsCell()) continue;
    text_.History.SaveUndo(par, SnapshotKind::Cell);
    TWPCell& cell = par->GetParExtraData();
    if (mask.Has(CellProp::Name)) cell.CellName = name;
    if (mask.Has(CellProp::Command)) cell.CellCommand = command;
    if (mask.Has(CellProp::Value)) cell.CellFormat = value;
  }
}

void SelectionFormats::SetPageLayout(int left, int right, int top, int bottom, int width, int height) {
  if (engine_.ReadOnly) return;
  const std::pair<int, void (TTextHeader::*)(int)> values[] = {
      {width, &TTextHeader::SetPageWidth}, {height, &TTextHeader::SetPageHeight},
      {left, &TTextHeader::SetLeftMargin}, {right, &TTextHeader::SetRightMargin},
      {top, &TTextHeader::SetTopMargin},   {bottom, &TTextHeader::SetBottomMargin},
  };
  const UndoGroup group(text_, UndoAction::ChangePage);
  text_.Header.BeginUpdate();
  for (const auto& [value, set] : values) {
    if (value == kUnchanged) continue;
    text_.History.SaveUndo(text_.Cursor.par, SnapshotKind::PageLayout);  // the later ones fold into the first
    (text_.Header.*set)(value);
  }
  text_.Header.EndUpdate();
}

}  // namespace quillbox::wp
