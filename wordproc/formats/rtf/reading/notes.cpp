#include "wordproc/formats/rtf/reading/notes.h"

#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::rtf {
namespace {

std::u16string FootnoteText(std::u16string_view collected, char16_t mark) {
  const auto skip_blanks = [&] {
    while (!collected.empty() && collected.front() <= u' ') collected.remove_prefix(1);
  };
  skip_blanks();
  if (collected.starts_with(mark)) collected.remove_prefix(1);
  skip_blanks();
  return std::u16string(collected);
}

}  // namespace

void Notes::BeginBookmark(char16_t mark) {
  reading_.bookmark_seen = true;
  reading_.group.code_page = 0;  // whatever font the text around it has
  reading_.Enter(Destination::Collected, [this, mark](std::u16string_view collected) {
    const std::string name = NameOf(collected);
    if (name.empty() || !reading_.InDocument()) return;
    reading_.reader.CurrentAttr = reading_.TextAttr();
    reading_.reader.InsertReferenceMark(name, mark);
    reading_.format_touched = true;
  });
}

void Notes::WriteAutomaticMark() {
  if (reading_.InDocument()) reading_.Write(u'*');
}

// A character that is a part of the text, or stands for something else already, cannot be a footnote's mark.
bool Notes::EndsWithMark() const {
  const TWPParRecord& par = reading_.Paragraph();
  const char16_t c = par.CharAt(par.Length() - 1);
  const WrtStyle style = par.AttrAt(par.Length()).Style;
  if (c <= u' ' || style.HasAny(kReferringStyles)) return false;
  constexpr std::u16string_view kUsualMarks = u"*#?!\u00A7\u2020\u2021";
  const bool ends_number = par.Length() > 1 && ascii::IsDigit(par.CharAt(par.Length() - 2));
  return style.Has(afsSuper) || (ascii::IsDigit(c) && !ends_number) || kUsualMarks.find(c) != kUsualMarks.npos;
}

void Notes::BeginFootnote() {
  if (!reading_.InDocument() || reading_.group.deleted) return reading_.scanner.SkipGroup();
  TWPParRecord& par = reading_.Paragraph();
  if (!EndsWithMark()) reading_.WriteWith(u"?", WithoutReference(reading_.TextAttr()));
  const int number = reading_.text.Footnotes.AddEntry({}, par.Text().back(), 1);
  par.ChangeAttrs(par.Length() - 1, par.Length(), [number](TWPCharAttrRecord& attr) {
    attr.Style.Take({afsIsFootnote, afsSuper}, {afsIsFootnote});
    attr.Obj = number;
  });
  Footnote* const note = footnote_ = reading_.text.Footnotes.ItemByNumber(number);
  reading_.Enter(Destination::Collected, [this, note](std::u16string_view collected) {
    const Group& group = reading_.ClosedGroup();
    note->Font = reading_.text.Header.Fonts[group.attr.Font].Name;
    note->Size = group.attr.Size;
    note->Hanging = std::clamp(-group.par.IndentFirst, 0, group.par.IndentLeft);
    note->Text = FootnoteText(collected, note->Kind);
    footnote_ = nullptr;
  });
}

void Notes::SetFootnoteNumber(int number) {
  if (footnote_) footnote_->Value = number;
}

}  // namespace quillbox::wp::rtf
