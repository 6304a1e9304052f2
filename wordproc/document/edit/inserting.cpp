#include "platform/base/unicode.h"
#include "wordproc/document/document.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/links.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/document/edit/removal.h"
#include "wordproc/document/edit/tables.h"

// The operations of characters.h that bring text in.
namespace quillbox::wp {
namespace {

TWPCharAttrRecord AttrToStore(const TWPRTFText& text, const TWPCharAttrRecord& attr) {
  return text.Header.KeepAttributes ? attr : WithoutReference(text.CurrentAttr);
}

// How much of the text `c` takes the place of. A character beyond the basic plane comes, and goes, as two.
int OverwrittenLength(const TWPParRecord& par, int offset, char16_t c) {
  const bool completes_pair = IsLowSurrogate(c) && IsHighSurrogate(par.CharAt(offset - 1));
  if (completes_pair && !IsLowSurrogate(par.CharAt(offset))) return 0;
  return IsHighSurrogate(par.CharAt(offset)) && IsLowSurrogate(par.CharAt(offset + 1)) ? 2 : 1;
}

void ForgetSpelling(TWPParRecord& par, int from, int to) {
  par.ChangeAttrsUnmarked(from, to, [](TWPCharAttrRecord& attr) { attr.Style.Remove(afsWasChecked); });
}

void Reformat(TWPRTFText& text) {
  if (!text.LayoutIsOff()) text.Host().FormatAndShow(true);
}

}  // namespace

int ReplaceChars(TWPRTFText& text, TextPos place, int old_count, std::u16string_view chars,
                 const TWPCharAttrRecord* attr) {
  if (!place) return 0;
  place = Clamped(place);
  TWPParRecord& par = *place.par;
  old_count = std::clamp(old_count, 0, par.Length() - place.offset);
  if (old_count == 0 && chars.empty()) return 0;
  const int end = place.offset + old_count;
  const bool cuts_the_end = chars.empty() && end == par.Length();
  TWPCharAttrRecord look = attr ? *attr : WithoutReference(par.AttrAt(place.offset));
  look.Style.Remove(afsDelete);

  const UndoGroup group(text, chars.empty() ? UndoAction::DeleteText : UndoAction::Input);
  text.History.SaveUndo(&par, SnapshotKind::Text);
  LoneMarks marks;
  marks.Scan(par, place.offset, end);
  marks.MarkMates(text, place, {&par, end},
                  marks.SawText() ? LoneMarks::Bookmarks::KeepTheirText : LoneMarks::Bookmarks::Go);
  const int count = static_cast<int>(chars.size());
  par.Insert(place.offset, StyledText(chars, AttrToStore(text, look)));
  EraseChars(text, par, place.offset + count, end + count);
  PurgeKeeping(text, marks.PutBack(text, place, {&par, place.offset + count}));
  return cuts_the_end ? 0 : count - old_count;
}

bool InsertChar(TWPRTFText& text, TextPos place, char16_t c, const TWPCharAttrRecord& attr) {
  if (!place || IsProtectedPos(text, place)) return false;
  if (place.par->IsCell() && place.par->Cell() && place.par->Cell()->IsLocked()) {
    text.Host().Beep();
    return false;
  }
  ReplaceChars(text, place, text.Inserting ? 0 : OverwrittenLength(*place.par, place.offset, c), {&c, 1}, &attr);
  return true;
}

void InsertTextInPar(TWPRTFText& text, TextPos place, std::u16string_view chars, const TWPCharAttrRecord& attr) {
  ReplaceChars(text, place, 0, chars, &attr);
}

void InsertTextAtCursor(TWPRTFText& text, std::u16string_view chars, const TWPCharAttrRecord& attr) {
  text.Cursor = Clamped(text.Cursor);
  text.Cursor.offset += ReplaceChars(text, text.Cursor, 0, chars, &attr);
}

TWPParRecord* SplitParagraph(TWPRTFText& text, TextPos place) {
  if (!place || place.par->Has(parCellHasNext) || IsProtectedPos(text, place)) return nullptr;
  place = Clamped(place);
  place.offset = BehindLinkTarget(place);
  TWPParRecord& par = *place.par;
  const TWPParRecord* following = par.Next();
  const bool at_end = place.offset == par.Length();
  const bool leaves_the_frame = at_end && !(following && following->BrdLines.Has(Border::On));

  const UndoGroup group(text, UndoAction::Input);
  place = PurgeKeeping(text, place);
  text.History.SaveUndo(&par, SnapshotKind::Paragraph);
  ForgetSpelling(par, place.offset - 1, place.offset + 1);
  TWPParRecord& second = par.Chain().InsertParagraphAfter(par, !leaves_the_frame && !par.IsCell());
  second.ParFlags.Remove(parNewPage);
  second.AttrMask = par.AttrMask;
  if (at_end && following && following->ParObjects) second.ParFlags.Remove(parProtected);
  if (place.offset == 0 && !at_end) par.Attr = WithoutReference(par.AttrAt(0));
  second.SetContent(par.Content().Slice(place.offset, par.Length()));
  for (TextPos* moved : {&text.Cursor, &text.SelStart, &text.SelEnd})
    if (moved->par == &par && moved->offset > place.offset) *moved = {&second, moved->offset - place.offset};
  const StyledText target = TargetOfCutLink(place);
  par.Erase(place.offset, par.Length());
  par.Insert(place.offset, target);
  text.History.SaveUndo(&second, SnapshotKind::ParInserted);
  return &second;
}

TWPParRecord& InsertParagraphAfter(TWPRTFText& text, TWPParRecord* after) {
  const UndoGroup group(text, UndoAction::Input);
  TWPParRecord* par = nullptr;
  if (after) {
    after = &LastCellOfRow(*after);
    if (after->BrdLines.Has(Border::EndOfGroup)) text.History.SaveUndo(after, SnapshotKind::Borders);
    par = &after->Chain().InsertParagraphAfter(*after, !after->IsCell());
    par->ParFlags.Remove(parNewPage);
  } else {
    par = &text.Edited().InsertBlank(nullptr);
    par->Attr = WithoutReference(text.CurrentAttr);
  }
  text.History.SaveUndo(par, SnapshotKind::ParInserted);
  return *par;
}

void SetParagraphText(TWPRTFText& text, int index, std::u16string_view chars, const TWPCharAttrRecord* attr) {
  const ParChain& chain = text.Edited();
  TWPParRecord* par = index >= chain.Count() - 1 ? chain.Last() : chain.At(std::max(index, 0));
  const TWPCharAttrRecord look = attr ? *attr : WithoutReference(text.CurrentAttr);
  {
    const ProgramChange change(text);
    ReplaceChars(text, {par, 0}, par->Length(), chars, &look);
  }
  Reformat(text);
}

void InsertParagraphText(TWPRTFText& text, int index, std::u16string_view chars, const TWPCharAttrRecord* attr) {
  const ParChain& chain = text.Edited();
  const ProgramChange change(text);
  const UndoGroup group(text, UndoAction::Input);
  TWPParRecord* par = chain.First();
  if (!chain.IsEmpty()) par = &InsertParagraphAfter(text, chain.At(std::min(index, chain.Count()) - 1));
  SetParagraphText(text, par->Index(), chars, attr);
}

void DeleteParagraphAt(TWPRTFText& text, int index) {
  TWPParRecord* par = text.Edited().At(index);
  if (!par) return;
  const ProgramChange change(text);
  DeleteParagraph(text, *par);
  Reformat(text);
}

}  // namespace quillbox::wp
