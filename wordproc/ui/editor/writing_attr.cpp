#include "wordproc/ui/editor/writing_attr.h"

#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/editing/steps.h"

namespace quillbox::wp {
namespace {

constexpr WrtStyle kOfOneCharacter{afsHyphen, afsWasChecked, afsMisSpelled, afsHotStyle, afsDelete};
constexpr WrtStyle kMarks{afsIsInsertpoint, afsIsObject, afsIsFootnote};

bool IsBlankOrTab(char16_t c) { return c == kTab || c == u' ' || c == kHardBlank; }

TWPCharAttrRecord AttrOfEmptyParagraph(const TWPRTFText& text, const TWPParRecord& par) {
  if (par.Attr.Size != 0) return par.Attr;
  const TWPParRecord* before = par.Prev();
  while (before && before->Empty()) before = before->Prev();
  return before ? before->AttrAt(before->Length()) : text.CurrentAttr;
}

TWPCharAttrRecord AttrOfNeighbour(const TWPRTFTextInput& engine, TextPos place) {
  const TWPParRecord& par = *place.par;
  const int offset = place.offset;
  const bool word_follows =
      IsBlankOrTab(par.CharAt(offset - 1)) && offset < par.Length() - 1 && !engine.Typing.InputInProgress();
  if (offset == 0 || word_follows) return par.AttrAt(offset);
  TWPCharAttrRecord attr = par.AttrAt(offset - 1);
  const WrtStyle next = IsParEnd(place) ? WrtStyle{} : par.AttrAt(offset).Style;
  if (!next.Has(afsAutomatic) || next.Has(afsIsInsertpoint)) attr.Style.Remove(afsAutomatic);
  return attr;
}

WrtStyle ProtectingStyles(TProtectProp protection) {
  WrtStyle styles;
  styles.Set(afsProtected, protection.Has(ppProtected));
  styles.Set(afsIsInsertpoint, protection.Has(ppIsInsertpoint));
  styles.Set(afsAutomatic, protection.Has(ppAutomatic));
  styles.Set(afsHidden, protection.Has(ppHidden));
  return styles;
}

void MakeOrdinary(const TWPRTFText& text, TextPos place, TWPCharAttrRecord& attr) {
  if (attr.Style.Has(afsIsInsertpoint) && place.par->CharAt(place.offset - 1) == WPFieldStartChar)
    attr.Style.Add(afsAutomatic);  // the text of that field
  else if (attr.Style.HasAny(kMarks))
    attr.Obj = 0;
  attr.Style -= kMarks;
  if (text.Highlights.HiddenTextAttr.Hidden) attr.Style.Remove(afsHidden);
  if (text.ProtectedProp.Has(ppProtected)) attr.Style.Remove(afsProtected);
  if (IsParEnd(place)) attr.Style.Remove(afsBookmark);
}

}  // namespace

TWPCharAttrRecord WritingAttrAtCursor(const TWPRTFTextInput& engine) {
  const TWPRTFText& text = engine.Text;
  TWPCharAttrRecord attr = text.CurrentAttr;
  if (text.Header.KeepAttributes) {
    const TextRange range = text.Selection();
    const bool selected = range.start != range.end && !IsParEnd(range.start);
    const TextPos place = selected ? range.start : text.Cursor;
    attr = place.par->Empty() ? AttrOfEmptyParagraph(text, *place.par)
           : selected         ? place.par->AttrAt(place.offset)
                              : AttrOfNeighbour(engine, place);
    if (text.ProtectedProp.Has(ppDontUseAttrOfProtected)) attr.Style -= ProtectingStyles(text.ProtectedProp);
    if (!engine.Typing.SpecialInsertion()) MakeOrdinary(text, place, attr);
  }
  attr.Style -= kOfOneCharacter;
  return attr;
}

}  // namespace quillbox::wp
