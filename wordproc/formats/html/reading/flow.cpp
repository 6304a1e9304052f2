#include "wordproc/formats/html/reading/flow.h"

#include "wordproc/document/objects/object.h"
#include "wordproc/formats/css/css_parser.h"
#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/default_font.h"

namespace quillbox::wp::html {
namespace {

constexpr int kSpaceAfter = 50;

bool IsWhiteSpace(char16_t c) { return c == u' ' || (c >= u'\b' && c <= u'\r'); }

}  // namespace

Flow::Flow(TWPHTMLReader& owner) : reader(owner), text(*owner.Text), attr(owner.CurrentAttr) {
  attr = WithoutReference(attr);
  EnsureDefaultFont(text.Header);
  ResetFormat();
}

void Flow::TakeText(std::u16string_view chars) {
  for (const char16_t c : chars) {
    if (c > u' ')
      Put(c);
    else if (!IsWhiteSpace(c))
      continue;
    else if (capturing && reader.KeepWhiteSpace)
      Write(c);
    else if (preformatted)
      TakePreformatted(c);
    else
      PartWords();
    previous_ = c;
  }
}

void Flow::TakePreformatted(char16_t c) {
  if (c == u' ' || c == kTab) return Put(c);
  const bool ends_line = c == u'\r' || (c == u'\n' && previous_ != u'\r');
  if (!ends_line) return;
  if (in_cell) return BreakLine();
  Paragraph().SpaceAfter = 0;
  ForceParagraph();
  Paragraph().SpaceBefore = Paragraph().SpaceAfter = 0;
}

void Flow::Put(char16_t c) {
  PutPendingBlank();
  Write(c);
  at_line_start_ = in_head && !in_title;
}

void Flow::PutPendingBlank() {
  if (std::exchange(break_pending_, false)) BreakLine();
  if (!std::exchange(blank_pending_, false)) return;
  Write(u' ');
  at_line_start_ = true;  // so that no second blank follows
}

void Flow::Write(char16_t c) {
  if (in_title) {
    if (!has_title_) title_ += c;
  } else if (capturing) {
    capturing->ReadHTMLChar(c);
  } else if (!in_head) {
    reader.PutChar(c);
  }
}

void Flow::PutHidden(std::u16string_view chars) {
  const ScopedValue hidden(attr.Style, attr.Style | WrtStyle{afsHidden});
  for (const char16_t c : chars) Write(c);
}

void Flow::PutEntry(const TTextObj& entry) {
  PutPendingBlank();
  reader.InsertEntryChar(entry);
  at_line_start_ = false;
}

void Flow::BreakLine() {
  if (!in_head) reader.PutCharRaw(kLineBreak);
  blank_pending_ = break_pending_ = false;
  at_line_start_ = true;
}

void Flow::StartParagraph() {
  if (in_head) return;
  if (in_cell) {
    break_pending_ = !Paragraph().Empty() && Paragraph().Text().back() != kLineBreak;
    blank_pending_ = false;
    at_line_start_ = true;
  } else if (Paragraph().Empty() && !Paragraph().IsCell()) {
    ResetFormat();
  } else {
    ForceParagraph();
  }
}

void Flow::ForceParagraph() {
  if (in_head) return;
  reader.NewParagraph();
  ResetFormat();
}

// A picture inside the page may have a title of its own; the first one is the document's.
void Flow::StartTitle() {
  in_title = true;
  has_title_ = !title_.empty();
  if (!has_title_) text.RTFVariables.WriteText("title", {});
}

void Flow::EndTitle() {
  in_title = blank_pending_ = false;
  at_line_start_ = Paragraph().Empty();
  text.RTFVariables.WriteText("title", title_);
}

void Flow::ResetFormat() {
  ParProperties format;
  format.IndentLeft = indent;
  format.SpaceAfter = kSpaceAfter;
  Paragraph().Properties() = format;
  Paragraph().Attr = WithoutReference(attr);
  blank_pending_ = break_pending_ = false;
  at_line_start_ = true;
}

std::optional<TColor> ColorOf(const Token& tag, std::string_view attribute) {
  constexpr TColor kPaperWhite = RGB(254, 254, 254);
  const std::string value(ascii::Trim(tag.Value(attribute)));
  if (value.starts_with('#')) return RGB(WPCSSHexByte(value, 1), WPCSSHexByte(value, 3), WPCSSHexByte(value, 5));
  const TColor named = NamedWebColor(value);
  if (named == clNone) return std::nullopt;
  return named == clWhite ? kPaperWhite : named;
}

std::optional<TParAlign> AlignmentOf(const Token& tag) {
  const std::string value = LowerCase(tag.Value("align"));
  if (value == "left") return paralLeft;
  if (value == "center") return paralCenter;
  if (value == "right") return paralRight;
  if (value == "justify" || value == "justified") return paralBlock;
  return std::nullopt;
}

int NumberOf(const Token& tag, std::string_view attribute, int otherwise) {
  const std::string value = tag.Value(attribute);
  std::string_view rest = value;
  return ascii::ReadNumber(rest, otherwise);
}

}  // namespace quillbox::wp::html
