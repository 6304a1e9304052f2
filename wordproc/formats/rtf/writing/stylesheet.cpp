#include "platform/base/collation.h"
#include "wordproc/formats/rtf/writing/format_words.h"
#include "wordproc/formats/rtf/writing/prologue.h"

namespace quillbox::wp::rtf {
namespace {

void WriteParagraphWords(Output& out, const ParProperties& par, ParAttrs defined) {
  if (defined.Has(ParAttr::IndentLeft)) out.Put("\\li", par.IndentLeft);
  if (defined.Has(ParAttr::IndentRight)) out.Put("\\ri", par.IndentRight);
  if (defined.Has(ParAttr::IndentFirst)) out.Put("\\fi", par.IndentFirst);
  if (defined.Has(ParAttr::SpaceBefore)) out.Put("\\sb", par.SpaceBefore);
  if (defined.Has(ParAttr::SpaceBetween)) WriteLineSpacing(out, par);
  if (defined.Has(ParAttr::SpaceAfter)) out.Put("\\sa", par.SpaceAfter);
  out.PutIf(defined.Has(ParAttr::KeepTogether) && par.Has(parKeepTogether), "\\keep");
  out.PutIf(defined.Has(ParAttr::KeepWithNext) && par.Has(parKeepWithNext), "\\keepn");
  if (defined.Has(ParAttr::BrdLines)) WriteBorders(out, par, Framed::Paragraph);
  if (defined.Has(ParAttr::Align)) WriteAlignment(out, par.Align);
  if (defined.HasAny({ParAttr::Color, ParAttr::Shading})) WriteShading(out, par, Framed::Paragraph);
  if (defined.HasAny({ParAttr::Number, ParAttr::NumLevel}) && (par.Number != 0 || par.NumLevel != 0)) {
    const int number = par.Number != 0 ? par.Number : -1;
    if (const auto* numbering = out.text.NumberStyles.FindStyle(number, par.NumLevel))
      WriteNumbering(out, par, *numbering);
  }
  out.PutIf(par.Has(parTableOfContents), "\\toc1");
}

void WriteCharacterWords(Output& out, const TWPCharAttrRecord& attr, CharAttrs defined) {
  if (defined.Has(CharAttr::Bold)) out.Put("\\b", attr.Style.Has(afsBold));
  if (defined.Has(CharAttr::Italic)) out.Put("\\i", attr.Style.Has(afsItalic));
  if (defined.Has(CharAttr::Underline)) out.Put("\\ul", attr.Style.Has(afsUnderline));
  if (defined.Has(CharAttr::Font)) out.Put("\\f", out.font_map[attr.Font]);
  if (defined.Has(CharAttr::Size)) out.Put("\\fs", 2 * attr.Size);
  if (defined.Has(CharAttr::FontColor)) out.Put("\\cf", out.color_map[out.colors.TextColor(attr)]);
  if (defined.Has(CharAttr::FontBGColor)) out.Put("\\cb", out.color_map[out.colors.Background(attr)]);
}

// Other word processors make their navigation and tables of contents from this level. 0: not a heading.
int HeadingLevel(std::string_view style) {
  constexpr std::string_view kHeading = "heading ";
  const bool fits = style.size() == kHeading.size() + 1 && AnsiSameText(style.substr(0, kHeading.size()), kHeading);
  return fits && style.back() >= '1' && style.back() <= '9' ? style.back() - '0' : 0;
}

// Other programs take the look of a footnote's number from its style.
const Footnote* FirstFootnote(const Output& out) {
  if (out.Stores(soNoStyleTable)) return nullptr;
  for (const auto& note : out.text.Footnotes)
    if (!note.Unnumbered) return &note;
  return nullptr;
}

// From 1; 0 for an unknown one. Behind the styles in use stand others of the application.
int NumberOf(const Output& out, const std::vector<NamedStyle>& styles, std::string_view name) {
  if (const int number = out.text.Styles.FindStyle(name)) return number;
  for (int index = out.text.Styles.Count(); index < std::ssize(styles); ++index)
    if (AnsiSameText(styles[index].name, name)) return index + 1;
  return 0;
}

void WriteStyle(Output& out, const std::vector<NamedStyle>& styles, const NamedStyle& named, int number) {
  constexpr size_t kLongestName = 61;
  const TWPRTFTextStyle& style = named.style;
  out.Put("{\\s", number);
  WriteParagraphWords(out, style.Par, style.ParMask);
  WriteCharacterWords(out, style.Attr, style.CharMask);
  if (const int level = HeadingLevel(named.name)) out.Put("\\outlinelevel", level - 1);
  if (!style.BasedOn.empty()) out.Put("\\sbasedon", NumberOf(out, styles, style.BasedOn));
  if (!style.Next.empty()) out.Put("\\snext", NumberOf(out, styles, style.Next));
  out.Put(" ");
  out.PutName(DecodeName(style.Name.empty() ? named.name : style.Name).substr(0, kLongestName));
  out.Put(";}");
}

}  // namespace

std::vector<NamedStyle> StylesToWrite(const Output& out) {
  std::vector<NamedStyle> styles;
  if (out.Stores(soNoStyleTable)) return styles;
  const ParagraphStyles& used = out.text.Styles;
  for (int number = 1; number <= used.Count(); ++number)
    styles.push_back({used.GetStyleName(number), *used.GetStyle(number)});
  const TWPCustomStyleCollection* collection = out.text.Host().StyleCollection();
  if (!collection) return styles;
  if (out.Stores(soAllStylesInCollection)) {
    for (const std::string& name : collection->StyleNames())
      if (used.FindStyle(name) == 0) styles.push_back({name, {}});
  }
  for (size_t i = 0; i < styles.size(); ++i) {
    TWPRTFTextStyle style;
    collection->FillStyle(styles[i].name, out.text, style);
    for (const std::string& other : {style.BasedOn, style.Next})  // they are written, too
      if (!other.empty() && NumberOf(out, styles, other) == 0) styles.push_back({other, {}});
    styles[i].style = std::move(style);
  }
  return styles;
}

void WriteStyleSheet(Output& out, const std::vector<NamedStyle>& styles) {
  const Footnote* note = FirstFootnote(out);
  if (styles.empty() && !note) return;
  out.Put("{\\stylesheet");
  const TWPRTFTextStyle& normal = out.text.Styles.Normal;
  if (!normal.Name.empty()) WriteStyle(out, styles, {normal.Name, normal}, 0);
  // Some programs know the next style only when it stands before.
  for (const bool leads_on : {false, true}) {
    for (int number = 1; number <= std::ssize(styles); ++number) {
      const NamedStyle& named = styles[number - 1];
      const int next = NumberOf(out, styles, named.style.Next);
      if ((next != 0 && next != number) == leads_on) WriteStyle(out, styles, named, number);
    }
  }
  if (note) {
    out.Put("{\\s", out.footnote_style = static_cast<int>(styles.size()) + 1);
    WriteFootnoteLook(out, *note);
    out.Put(" footnote text;}");
  }
  out.Put("}");
  out.has_stylesheet = true;
}

}  // namespace quillbox::wp::rtf
