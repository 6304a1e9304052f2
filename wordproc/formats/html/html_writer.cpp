#include "wordproc/formats/html/html_writer.h"

#include "wordproc/document/objects/fields.h"
#include "wordproc/formats/css/css_parser.h"
#include "wordproc/formats/html/escaping.h"
#include "wordproc/formats/html/font_sizes.h"
#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/colors.h"
#include "wordproc/formats/text/default_font.h"

namespace quillbox::wp {

using html::Escaped;
using html::HexColor;

IoResult TWPHTMLWriter::SetStream(TStream& stream) {
  Stream = &stream;
  EnsureDefaultFont(Text->Header);
  blocks_.emplace(*Text, out_);
  if (Wants(soOnlyHTMLBody) || Wants(soOnlyFieldTags)) return Error;
  out_ += "<HTML><HEAD>\r\n";
  if (const std::u16string title = Text->RTFVariables.ReadText("title"); !title.empty()) {
    out_ += "<title>";
    html::AppendEscaped(title, {}, out_);
    out_ += "</title>\r\n";
  }
  if (!Wants(soNoBasefontTag)) {
    out_ += "<BASEFONT FACE=\"" + Escaped(Text->Header.Fonts[0].Name) + "\" SIZE=\"" +
            std::to_string(html::SizeOfPoints(WPDefaultFontSize)) + "\" COLOR=\"" +
            HexColor(Text->Header.ColorOfIndex(0)) + "\">\r\n";
  }
  out_ += "</HEAD>\r\n" + BodyTag() + "\r\n";
  return Flush();
}

std::string TWPHTMLWriter::BodyTag() const {
  const PageBackground& background = Text->Background;
  if (!background.SaveToFile) return "<BODY>";
  if (!background.FileName.empty()) return "<BODY background=\"" + Escaped(background.FileName) + "\">";
  if (background.Color == clNone || background.Color == clWindow) return "<BODY>";
  const std::string name = ColorToString(background.Color);
  const bool has_web_name = name.starts_with("cl") && NamedWebColor(name.substr(2)) != clNone;
  return "<BODY BGCOLOR=\"" + (has_web_name ? name.substr(2) : HexColor(background.Color)) + "\">";
}

IoResult TWPHTMLWriter::WriteEnd(TStream&) {
  if (blocks_) blocks_->CloseAll();
  if (!Wants(soOnlyHTMLBody) && !Wants(soOnlyFieldTags)) out_ += "</BODY></HTML>";
  return Flush();
}

void TWPHTMLWriter::WriteParagraphStart() {
  if (Wants(soOnlyFieldTags)) return;
  if (InTable())
    blocks_->BeginCell(*paragraph_);
  else
    blocks_->BeginParagraph(*paragraph_);
}

void TWPHTMLWriter::WriteParagraphEnd() {
  CloseInlines();
  WriteAnchor(false);
  if (Wants(soOnlyFieldTags))
    out_ += "\r\n";
  else
    blocks_->End(InTable() && !RowGoesOn(*paragraph_));
}

void TWPHTMLWriter::WriteLineEnd(const LineSpan& line) {
  const bool has_own_break = paragraph_->CharAt(line.end - 1) == kLineBreak;
  if (!Wants(soOnlyFieldTags) && !has_own_break) out_ += "<br>\r\n";
}

void TWPHTMLWriter::WriteCharAttr() {
  CloseInlines();
  if (Wants(soOnlyFieldTags) || paragraph_->Empty() || AtRangeMark()) return;
  WriteAnchor(attr_.Style.Has(afsHyperLink) && !attr_.Style.Has(afsHidden));
  if (attr_.Style.HasAny({afsHidden, afsIsRTFCode}) || blocks_->InHeading()) return;
  OpenStyles();
  if (!NoFontTags) OpenFont();
}

void TWPHTMLWriter::WriteAnchor(bool is_link) {
  if (std::exchange(link_open_, is_link) == is_link) return;
  out_ += is_link ? "<A HREF=\"" + html::EscapedLink(GetHyperlinkTarget()) + "\">" : "</A>";
}

void TWPHTMLWriter::OpenInline(const std::string& start_tag, std::string_view end_tag) {
  out_ += start_tag;
  inline_ends_.insert(0, end_tag);
}

void TWPHTMLWriter::CloseInlines() {
  out_ += inline_ends_;
  inline_ends_.clear();
}

void TWPHTMLWriter::OpenStyles() {
  const WrtStyle style = attr_.Style;
  if (style.Has(afsBold)) OpenInline("<b>", "</b>");
  if (style.Has(afsStrikeOut)) OpenInline("<s>", "</s>");
  if (style.Has(afsUnderline)) OpenInline("<u>", "</u>");
  if (style.Has(afsItalic)) OpenInline("<i>", "</i>");
  if (style.Has(afsSuper))
    OpenInline("<sup>", "</sup>");
  else if (style.Has(afsSub))
    OpenInline("<sub>", "</sub>");
}

void TWPHTMLWriter::OpenFont() {
  const TTextHeader& header = Text->Header;
  const ColorMode colors(*Text);
  const int color = colors.TextColor(attr_), background = colors.Background(attr_);
  const bool names_font = Wants(soNoBasefontTag) || Wants(soAllFontInformation) || attr_.Font != 0;
  std::string attributes;
  if (names_font) attributes += " FACE=\"" + Escaped(header.Fonts[attr_.Font].Name) + "\"";
  if (attr_.Size != 0 && (names_font || attr_.Size != WPDefaultFontSize))
    attributes += " SIZE=" + std::to_string(html::SizeOfPoints(attr_.Size));
  if (color != 0) attributes += " COLOR=\"" + HexColor(header.ColorOfIndex(color)) + "\"";
  if (background != 0) attributes += " BGCOLOR=\"" + HexColor(header.ColorOfIndex(background)) + "\"";
  if (!attributes.empty()) OpenInline("<FONT" + attributes + ">", "</FONT>");
  if (background == 0 || Wants(soNoSPANBackgroundColor)) return;
  OpenInline("<span style=\"background-color:" + HexColor(header.ColorOfIndex(background)) +
                 "; color:" + HexColor(header.ColorOfIndex(color)) + "\">",
             "</SPAN>");
}

void TWPHTMLWriter::WriteChars(std::u16string_view chars) {
  if (attr_.Style.Has(afsHidden)) return;
  // Raw RTF code is text here: as markup, a document from elsewhere could put scripts into the page.
  if (!Wants(soOnlyFieldTags)) {
    const std::u16string number = blocks_->TakeHeadingNumber();
    if (!number.empty()) html::AppendEscaped(number + u" ", Text->Header.HTMLStoreOptions, out_);
    return html::AppendEscaped(chars, Text->Header.HTMLStoreOptions, out_);
  }
  for (const char c : Utf16ToAnsi(chars))
    if (static_cast<unsigned char>(c) >= kTab) out_ += c;
}

void TWPHTMLWriter::WriteObject(TTextObj& entry) {
  TWPObject& object = *entry.Object;
  if (auto* field = dynamic_cast<TWPObjectField*>(&object)) return WriteField(*field);
  const ScopedValue writer(object.Writer, this);
  const ScopedValue reference(object.Reference, &entry);
  const bool is_link = !object.URL.empty();
  if (is_link) out_ += "<a href=\"" + html::EscapedLink(AnsiToUtf16(object.URL)) + "\">";
  if (Flush() == IoResult::Ok) object.WriteHTML(*this);
  if (is_link) out_ += "</a>";
}

void TWPHTMLWriter::WriteField(TWPObjectField& field) {
  const auto* tag = dynamic_cast<const TWPTagField*>(&field);
  const std::string text(ascii::Trim(tag ? tag->Code : DisplayText(field)));
  if (text.empty()) return;
  if (Wants(soOnlyFieldTags))
    out_ += (text.starts_with('<') ? "" : "<") + text + (text.ends_with('>') ? "" : ">");
  else
    out_ += tag && tag->IsMarkup ? text : Escaped(text);
}

void TWPHTMLWriter::WriteFieldMark(char16_t mark, TTextObj& entry) {
  if (entry.Kind == kBookmarkKind && mark != kRangeEnd) out_ += "<a name=\"" + Escaped(entry.FieldName) + "\"></a>";
}

// An unnumbered note holds markup that the HTML reader stored.
void TWPHTMLWriter::WriteFootnote(const Footnote& note) {
  if (!note.Unnumbered) {
    out_ += " [";
    html::AppendEscaped(note.Text, Text->Header.HTMLStoreOptions, out_);
    out_ += "]";
  } else {
    out_ += Utf16ToAnsi(note.Text);
  }
}

}  // namespace quillbox::wp
