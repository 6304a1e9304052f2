#include "wordproc/engine/layout/word_check.h"

namespace quillbox::wp {
namespace {

constexpr int kLongestWord = 254;

bool IsMark(const TWPParRecord& par, int offset) {
  return par.AttrAt(offset).Style.HasAny({afsIsObject, afsIsInsertpoint});
}

// Moves `end` behind the word that starts there; whether that is a web or mail address.
bool ScanWord(const TWPParRecord& par, int& end) {
  const int start = end;
  bool is_web = false, is_mail = false;
  for (; end < par.Length() && !IsMark(par, end); ++end) {
    const char16_t c = par.Text()[end];
    if (!WPIsDelimiter(c)) continue;
    const std::u16string_view word = par.Text().substr(start, end - start);
    is_web |= (c == u'.' && word == u"www") ||
              (c == u':' && (word == u"http" || word == u"https" || word == u"ftp" || word == u"mailto"));
    is_mail |= c == u'@';
    const bool belongs = c == u'@' || (c == u'.' && is_mail) || (is_web && (c == u'.' || c == u'/' || c == u':'));
    if (!belongs) break;
  }
  return is_web || is_mail;
}

bool AnyHas(const TWPParRecord& par, int start, int end, TOneWrtStyle bit, bool wanted) {
  bool found = false;
  par.Content().ForEachRun(
      start, end, [&](int, int, const TWPCharAttrRecord& attr) { found |= attr.Style.Has(bit) == wanted; });
  return found;
}

}  // namespace

bool WordCheck::CheckParagraphWords(TWPParRecord& par, bool at_cursor) {
  const LayoutEvents& events = context_.Events;
  if (SpellMarkingOff || !context_.Text.Header.KeepAttributes) return false;
  if (events.OnCheckParagraph) {
    events.OnCheckParagraph(context_.Text.Sender(), par);
    return false;
  }
  if (!events.OnSpellCheckWord) return false;
  const TextPos cursor = context_.Text.Cursor;
  bool changed = false;
  for (int end = 0; end < par.Length();) {
    if (WPIsDelimiter(par.Text()[end]) || IsMark(par, end)) {
      ++end;
      continue;
    }
    const int start = end;
    const bool is_address = ScanWord(par, end);
    const bool holds_cursor = cursor.par == &par && cursor.offset >= start && cursor.offset <= end;
    const bool is_due = (at_cursor && holds_cursor) || AnyHas(par, start, end, afsWasChecked, false);
    if (is_due && end - start <= kLongestWord) changed |= Process(par, start, end, is_address);
  }
  return changed;
}

bool WordCheck::Process(TWPParRecord& par, int start, int end, bool is_address) {
  const TextPos cursor = context_.Text.Cursor;
  const bool is_being_typed =
      SkipCursorWord && cursor.par == &par && cursor.offset >= start && cursor.offset <= end;
  while (end > start && par.AttrAt(end - 1).Style.Has(afsHidden)) --end;
  if (end == start) return false;

  SpellResults result;
  HyphenPoints points{};
  const bool is_link = par.AttrAt(start).Style.Has(afsHyperLink) && !CheckHyperlinks;
  if (is_being_typed) {
    PendingPar = &par;
  } else if (!is_address && !is_link) {
    const ScopedValue position(WordPosition, {&par, start});
    result = {SpellResult::Ignore};
    context_.Events.OnSpellCheckWord(context_.Text.Sender(), std::u16string(par.Text().substr(start, end - start)),
                                     points, result);
    if (result.Has(SpellResult::Ignore)) return false;
  }
  const bool misspelled = result.Has(SpellResult::Misspelled);
  const bool changed = AnyHas(par, start, end, afsMisSpelled, !misspelled);
  par.ChangeAttrsUnmarked(start, end, [&](TWPCharAttrRecord& attr) {
    attr.Style.Set(afsWasChecked, !is_being_typed);
    attr.Style.Set(afsMisSpelled, misspelled);
    attr.Style.Remove(afsHyphen);
  });
  for (const int point : points)
    if (result.Has(SpellResult::HyphenPointsGiven) && point > 0 && start + point < end)
      par.ChangeAttrsUnmarked(start + point, start + point + 1,
                              [](TWPCharAttrRecord& attr) { attr.Style.Add(afsHyphen); });
  return changed;
}

void WordCheck::UncheckAtCursor() {
  const TextPos cursor = context_.Text.Cursor;
  cursor.par->ChangeAttrsUnmarked(cursor.offset - 1, cursor.offset + 1,
                                  [](TWPCharAttrRecord& attr) { attr.Style.Remove(afsWasChecked); });
  PendingPar = cursor.par;
}

void WordCheck::Forget(const TWPParRecord& par) {
  if (PendingPar == &par) PendingPar = nullptr;
}

}  // namespace quillbox::wp
