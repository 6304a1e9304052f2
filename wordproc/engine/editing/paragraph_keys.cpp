#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/editing/input_run.h"
#include "wordproc/engine/editing/steps.h"

// Enter and the page break.
namespace quillbox::wp {
namespace {

bool IsMerged(const TWPParRecord* par) { return par && par->ParFlags.HasAny({parMergeStart, parMergeEnd}); }

}  // namespace

void InputRun::NewParagraph(bool on_new_page) {
  Fire(text_.Events.SaveForUNDO);
  if (!MakeRoom(false)) return;
  const TextPos cursor = text_.Cursor;
  const bool starts_row = cursor.offset == 0 && !cursor.par->Has(parCellHasPrev);
  if (IsTextStart(cursor)) {
    InsertFirstParagraph();
  } else if (!cursor.par->IsCell()) {
    Split(on_new_page);
  } else if (starts_row && IsMerged(cursor.par->Prev())) {
    InsertBetweenMergedCells();
  } else {
    TakeCharacters({&kLineBreak, 1});
    Reach(RepaintLevel::Window);
  }
  if (text_.Cursor.par->Empty()) text_.LastTypedPar = text_.Cursor.par;
  CheckEditBox();
}

void InputRun::PageBreak() {
  page_break_ = true;
  if (!MakeRoom(false)) return;
  // Else there would be nothing on the page before.
  if (text_.Cursor.offset == 0 && (text_.Cursor.par->Has(parNewPage) || !text_.Cursor.par->Prev())) {
    const TWPCharAttrRecord plain{.Style = {}, .Font = text_.CurrentAttr.Font, .Size = text_.CurrentAttr.Size};
    const ScopedValue unadorned(text_.CurrentAttr, plain);
    const ScopedValue inserting(text_.Inserting, true);
    TakeCharacters(u" ");
  }
  if (!text_.Cursor.par->IsCell()) return NewParagraph(true);
  if (IsProtectedPos(text_, text_.Cursor)) return;
  TWPParRecord& first = FirstCellOfRow(*text_.Cursor.par);
  text_.History.SaveUndo(&first, SnapshotKind::Properties);
  first.ParFlags.Set(parNewPage, !first.Has(parNewPage));
  first.MarkChanged();
  Reach(RepaintLevel::Window);
}

void InputRun::InsertBetweenMergedCells() {
  TWPParRecord& par = text_.Edited().InsertBlank(text_.Cursor.par->Prev());
  par.Attr = WithoutReference(text_.CurrentAttr);
  text_.History.SaveUndo(&par, SnapshotKind::ParInserted);
  text_.Cursor = {&par, 0};
  ParagraphCreated(par);
}

// Also the only way to get in front of a table with which the text begins.
void InputRun::InsertFirstParagraph() {
  if (!text_.ProtectedProp.Has(ppInsertBetweenProtectedPar) && IsProtectedPos(text_, text_.Cursor)) return;
  TWPParRecord& old = *text_.Cursor.par;
  TWPParRecord& par = InsertParagraphAfter(text_, nullptr);
  GiveStyleForNewParagraph(par);
  par.IndentFirst = old.IndentFirst;
  par.IndentLeft = old.IndentLeft;
  par.IndentRight = old.IndentRight;
  par.SpaceBefore = old.SpaceBefore;
  par.SpaceAfter = old.IsCell() ? 0 : old.SpaceAfter;
  par.SpaceBetween = old.SpaceBetween;
  par.ParFlags.Take({parMultSpacing}, old.ParFlags);
  par.Tabs = old.Tabs;
  if (!IsMerged(&old)) {
    par.Align = old.Align;
    par.ParId = old.ParId;
  }
  TakeWritingAttr(old);
  ParagraphCreated(par);
}

void InputRun::Split(bool on_new_page) {
  const bool merged = IsMerged(text_.Cursor.par);
  const ScopedValue unprotected(text_.Switches.IgnoreProtection, text_.Switches.IgnoreProtection || merged);
  if (TWPParRecord* before = text_.Cursor.par->Prev(); merged && before && before->IsCell())
    text_.Cursor = EndOf(*before);

  TWPParRecord& first = *text_.Cursor.par;
  const bool at_start = text_.Cursor.offset == 0;
  TWPParRecord* second = SplitParagraph(text_, text_.Cursor);
  if (!second) return;
  if (at_start) {
    first.Attr = WithoutReference(text_.CurrentAttr);
    second->ParFlags.Take({parIsOutline}, first.ParFlags);
    first.ParFlags.Remove(parIsOutline);
  }
  text_.Cursor = {second, 0};
  second->ParFlags.Set(parNewPage, on_new_page);
  // What is written above or below a heading is not kept with the next paragraph as that is.
  (second->Empty() ? *second : first).ParFlags.Remove(parKeepWithNext);
  if (second->Empty()) {
    second->Attr = WithoutReference(text_.CurrentAttr);
    GiveStyleForNewParagraph(*second);
  }
  if (merged) {
    second->ParFlags.Remove(parProtected);
    second->Align = paralLeft;
    second->Shading = second->Color = 0;
    second->ParId = 0;
    second->BrdLines = {};
  }
  ParagraphCreated(*second);
}

void InputRun::GiveStyleForNewParagraph(TWPParRecord& par) {
  TWPCustomStyleCollection* styles = engine_.StyleCollection();
  if (!styles) return GiveNextStyle(par);
  styles->ApplyStyleForNewParagraph(text_, par);
  if (par.StyleNo != 0) text_.CurrentAttr = par.Attr;
}

// As the file's own word processor does it: ordinary text follows a heading.
void InputRun::GiveNextStyle(TWPParRecord& par) {
  const ParagraphStyles& styles = text_.Styles;
  const TWPRTFTextStyle* style = styles.GetStyle(par.StyleNo);
  if (!style || style->Next.empty()) return;
  const int next = styles.FindStyle(style->Next);
  const TWPRTFTextStyle& look = next != 0 ? *styles.GetStyle(next) : styles.Normal;
  if (next == par.StyleNo || look.Name.empty()) return;
  ParProperties format;
  CopyParAttrsByMask(format, {}, look.Par, false, look.ParMask);
  format.StyleNo = next;
  format.ParFlags.Take({parNewPage}, par.ParFlags);
  par.Properties() = format;
  par.Attr = text_.CurrentAttr = look.Attr;
}

void InputRun::TakeWritingAttr(TWPParRecord& par) {
  const TWPCharAttrRecord attr = WithoutReference(text_.CurrentAttr);
  if (par.Attr == attr) return;
  text_.History.SaveUndo(&par, SnapshotKind::Text);
  par.Attr = attr;
  par.MarkChanged();
}

void InputRun::ParagraphCreated(TWPParRecord& par) {
  Reach(RepaintLevel::Window);
  Fire(engine_.Editing.OnNewParCreatedEvent, par);
}

}  // namespace quillbox::wp
