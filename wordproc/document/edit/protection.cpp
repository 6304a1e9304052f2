#include "wordproc/document/edit/protection.h"

#include "wordproc/document/document.h"

namespace quillbox::wp {
namespace {

constexpr size_t kLongestReportedText = 254;
constexpr WrtStyle kMereLooks{afsBold, afsItalic, afsHyperLink, afsSuper, afsSub, afsUnderline, afsStrikeOut};

// The rule for the character at a place and for the one before it.
bool ResistsEditing(const TWPRTFText& text, WrtStyle style) {
  const TProtectProp rules = text.ProtectedProp;
  return (rules.Has(ppProtected) && style.Has(afsProtected)) ||
         (rules.Has(ppAutomatic) && style.Has(afsAutomatic)) || (rules.Has(ppHidden) && style.Has(afsHidden)) ||
         (rules.Has(ppIsInvisible) && style.HasAny(text.HiddenStyles())) ||
         (style.Has(afsIsObject) && !text.EditOptions.Has(wpObjectDeletion));
}

bool IsWhollyProtected(const TWPRTFText& text, const TWPParRecord& par) {
  return (par.Has(parProtected) && text.ProtectedProp.Has(ppParProtected) && !text.Switches.IgnoreProtection) ||
         (par.Has(parHidden) && !text.Switches.HiddenEditable) || par.Has(parCollapsed);
}

bool IsCharProtected(const TWPRTFText& text, const TWPParRecord& par, int offset) {
  if (par.Empty()) return false;
  const TProtectProp rules = text.ProtectedProp;
  const bool typing = text.Inserting && !text.Switches.CheckingRange;
  const WrtStyle here = par.AttrAt(offset).Style;
  const WrtStyle before = offset > 0 ? par.AttrAt(offset - 1).Style : WrtStyle{};
  const bool guarded_insertpoint =
      here.Has(afsIsInsertpoint) &&
      ((rules.Has(ppIsInsertpoint) && !typing) || (rules.Has(ppAutomatic) && before.Has(afsAutomatic)));
  if (!guarded_insertpoint && !ResistsEditing(text, here)) return false;
  // Typing in front of protected text is writing on at the end of the free text before it.
  return !typing || par.Has(parProtected) || ResistsEditing(text, before);
}

}  // namespace

bool IsProtectedPos(TWPRTFText& text, TextPos place) {
  if (text.Events.OnTestProtection) return text.Events.OnTestProtection(place);
  if (!place || text.Switches.ProtectionSuspended) return false;
  const TProtectProp rules = text.ProtectedProp;
  const bool guards_the_end = rules.Has(ppNoEditAfterProtection);
  for (;; place = {place.par->Next(), 0}) {
    place = Clamped(place);
    const TWPParRecord& par = *place.par;
    const bool at_end = place.offset == par.Length();
    if (at_end && !par.Next() && (!guards_the_end || rules.Has(ppAllowEditAtTextEnd))) return false;
    if (at_end && rules.Has(ppInsertBetweenProtectedPar)) return false;
    if (IsWhollyProtected(text, par)) {
      if (!text.Switches.QuietProtection) DoProtectedChange(text, place, true);
      return true;
    }
    if (text.Switches.IgnoreProtection || !IsCharProtected(text, par, place.offset)) return false;
    if (!at_end || guards_the_end) break;
    // The end of a paragraph is protected only between two protected texts.
  }
  if (!text.Switches.QuietProtection) DoProtectedChange(text, place, false);
  return true;
}

void DoProtectedChange(TWPRTFText& text, TextPos place, bool whole_paragraph) {
  if (!text.Events.OnProtectedChange || !place) return;
  const TWPParRecord& par = *place.par;
  if (whole_paragraph || par.Empty()) {
    const std::vector<LineSpan> lines = text.Host().LinesOf(par);
    const int end = lines.empty() ? par.Length() : lines.front().end;
    text.Events.OnProtectedChange(text.Sender(), std::u16string(par.Text().substr(0, end)), 0);
    return;
  }
  const std::vector<AttrRun>& runs = par.Runs();
  int first = par.Content().RunIndexAt(place.offset);
  int last = first;
  const WrtStyle key = runs[first].attr.Style - kMereLooks;
  const auto matches = [&](int index) {
    const WrtStyle style = runs[index].attr.Style;
    return key.Has(afsAutomatic) ? style.Has(afsAutomatic) : style - kMereLooks == key;
  };
  while (first > 0 && matches(first - 1)) --first;
  while (last + 1 < static_cast<int>(runs.size()) && matches(last + 1)) ++last;

  const int start = par.Content().RunStart(first);
  const std::u16string_view chars = par.Text().substr(start, runs[last].end - start);
  const TWPCharAttrRecord& attr = runs[first].attr;
  const int tag = attr.Style.HasAny({afsIsInsertpoint, afsAutomatic}) ? attr.Obj & 0xFFFF : 0;
  text.Events.OnProtectedChange(text.Sender(), std::u16string(chars.substr(0, kLongestReportedText)), tag);
}

}  // namespace quillbox::wp
