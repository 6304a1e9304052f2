#include "wordproc/document/edit/removal.h"

#include "wordproc/document/document.h"
#include "wordproc/document/edit/marks.h"
#include "wordproc/document/objects/entries.h"

namespace quillbox::wp {

void EraseChars(TWPRTFText& text, TWPParRecord& par, int from, int to) {
  if (from >= to) return;
  text.History.SaveUndo(&par, SnapshotKind::Text);
  if (to - from == par.Length()) {  // typing goes on in this look
    par.Attr = WithoutReference(par.AttrAt(0));
    par.Attr.Style -= {afsDelete, afsHidden, afsProtected, afsHyperLink};
  }
  ReleaseLineRefs(text, par.Content().Slice(from, to));
  par.Erase(from, to - from);
}

TWPParRecord* EraseParagraph(TWPRTFText& text, TWPParRecord& par) {
  const bool is_only = par.Chain().Count() == 1;
  text.History.SaveUndo(&par, is_only ? SnapshotKind::Paragraph : SnapshotKind::ParRemoved);
  ReleaseLineRefs(text, par.Content());
  if (is_only && par.IsCell()) {
    if (par.Has(parCellSelected)) text.ClearSelection();
    par.Properties() = {};
    par.SetCell(nullptr);
  }
  return par.Chain().DeleteParagraph(par);
}

void CloseGapInPositions(TWPRTFText& text, const TWPParRecord& par, int from, int to) {
  for (TextPos* place : {&text.Cursor, &text.SelStart, &text.SelEnd})
    if (place->par == &par && place->offset > from) place->offset = std::max(place->offset - (to - from), from);
}

TextPos PurgeKeeping(TWPRTFText& text, TextPos place) {
  if (text.DeletedMarksPending.empty()) return place;
  if (place.par->Has(parHasDeleted)) {
    int going = 0;
    place.par->Content().ForEachRun(0, place.offset, [&](int start, int end, const TWPCharAttrRecord& attr) {
      if (attr.Style.Has(afsDelete)) going += end - start;
    });
    place.offset -= going;
  }
  PurgeDeletedChars(text);
  return place;
}

}  // namespace quillbox::wp
