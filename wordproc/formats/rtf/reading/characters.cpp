#include "wordproc/formats/rtf/reading/characters.h"

#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/colors.h"

namespace quillbox::wp::rtf {
namespace {

constexpr int kBookmarkTextReference = 32000;

void ResetAttr(Reading& reading, FontTable& fonts) {
  TWPCharAttrRecord& attr = reading.group.attr;
  attr = {};
  attr.Size = WPDefaultFontSize;
  fonts.SelectDefault();
  if (reading.bookmark_seen) {
    attr.Style.Add(afsBookmark);
    attr.Obj = kBookmarkTextReference;
  }
  reading.skipping_number_text = false;
}

// Writers that shift text also make it smaller; the layout does that by itself.
void Shift(Reading& reading, TOneWrtStyle style, bool on) {
  const TWPParRecord& par = reading.Paragraph();
  reading.group.attr.Style.Set(style, on);
  if (on && !par.Empty()) reading.group.attr.Size = par.AttrAt(par.Length()).Size;
}

void SetAutomatic(Reading& reading, bool on) {
  reading.group.attr.Style.Set(afsAutomatic, on);
  reading.group.attr.Obj = on ? reading.text.Insertpoints.CurrentNumber() : 0;
  reading.drop_next_char = false;
}

void ReadRawCode(Reading& reading) {
  std::u16string code = AnsiToUtf16(reading.scanner.TakeUntil("\\wprtf0"));
  std::erase_if(code, [](char16_t c) { return c < u' ' && c != kTab; });
  reading.group.attr.Style.Add(afsIsRTFCode);
  reading.Write(code);
  reading.group.attr.Style.Remove(afsIsRTFCode);
}

}  // namespace

void ApplyCharacterWord(const Command& command, Reading& reading, FontTable& fonts, const ColorTable& colors) {
  TWPCharAttrRecord& attr = reading.group.attr;
  const int value = command.value;
  const bool on = value != 0;
  switch (command.word) {
    case Word::Plain: return ResetAttr(reading, fonts);
    case Word::Font: return fonts.Select(value);
    case Word::FontSize: return AssignClamped(attr.Size, value / 2 > 0 ? value / 2 : WPDefaultFontSize);
    case Word::Bold: return attr.Style.Set(afsBold, on);
    case Word::Italic: return attr.Style.Set(afsItalic, on);
    case Word::Underline: return attr.Style.Set(afsUnderline, on);
    case Word::LinkStyle: return attr.Style.Set(reading.from_elsewhere ? afsUnderline : afsHyperLink, on);
    case Word::StrikeOut: return attr.Style.Set(afsStrikeOut, on);
    case Word::Hidden: return attr.Style.Set(afsHidden, on);
    case Word::Deleted: reading.group.deleted = on; return;
    case Word::Capitals: return attr.Style.Set(afsUppercaseStyle, on);
    case Word::Protected: return attr.Style.Set(afsProtected, on);
    case Word::Super: return attr.Style.Set(afsSuper, on);
    case Word::Sub: return attr.Style.Set(afsSub, on);
    case Word::NoSuperSub: return attr.Style.Take({afsSuper, afsSub}, {});
    case Word::Raised: return Shift(reading, afsSuper, on);
    case Word::Lowered: return Shift(reading, afsSub, on);
    case Word::TextColor: return ColorMode(reading.text).SetTextColor(attr, colors.IndexOf(value));
    case Word::BackgroundColor: return ColorMode(reading.text).SetBackground(attr, colors.IndexOf(value));
    case Word::Automatic: return SetAutomatic(reading, on);
    case Word::RawCode:
      if (on) ReadRawCode(reading);
      return;
    default: return;
  }
}

}  // namespace quillbox::wp::rtf
