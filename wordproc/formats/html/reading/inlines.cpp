#include "wordproc/formats/html/reading/inlines.h"

#include "wordproc/document/defs/names.h"
#include "wordproc/formats/html/font_sizes.h"
#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/colors.h"

namespace quillbox::wp::html {
namespace {

constexpr std::string_view kFixedFont = "Courier New";
constexpr size_t kLongestStyle = 2000;  // an open span's is applied again to each paragraph

std::string BookmarkNameOf(const Token& anchor) {
  const Attribute* name = anchor.Find("name");
  return name ? std::string(ascii::Trim(EncodeName(WithoutEntities(name->value)))) : "";
}

}  // namespace

void RestoreLook(TWPCharAttrRecord& attr, const TWPCharAttrRecord& saved) {
  const WrtStyle present = attr.Style;
  attr = saved;
  attr.Style.Take({afsHyperLink, afsBookmark}, present);
}

Inlines::Inlines(Flow& flow)
    : flow_(flow), base_size_(SizeOfPoints(flow.attr.Size != 0 ? flow.attr.Size : WPDefaultFontSize)) {
  AssignClamped(flow.attr.Size, PointsOfSize(base_size_));
  span_style_.BackgroundToCharacters = true;
}

void Inlines::PopAttr() {
  if (saved_.empty()) return;
  RestoreLook(flow_.attr, saved_.back());
  saved_.pop_back();
}

void Inlines::Switch(TOneWrtStyle style, bool on) {
  flow_.PutPendingBlank();
  flow_.attr.Style.Set(style, on);
}

void Inlines::Small(bool on) {
  flow_.PutPendingBlank();
  AssignClamped(flow_.attr.Size, PointsOfSize(base_size_ - on));
}

void Inlines::Font(const Token& tag) {
  flow_.PutPendingBlank();
  if (tag.kind == Token::Kind::EndTag) return PopAttr();
  PushAttr();
  ApplyFontRules(tag);
}

void Inlines::BaseFont(const Token& tag) { ApplyFontRules(tag); }

void Inlines::ApplyFontRules(const Token& tag) {
  TWPCharAttrRecord& attr = flow_.attr;
  const std::string faces = tag.Value("face");
  if (const std::string_view face = ascii::Trim(std::string_view(faces).substr(0, faces.find(','))); !face.empty())
    AssignClamped(attr.Font, flow_.text.Header.AddFont(ascii::Same(face, "courier") ? kFixedFont : face));
  const ColorMode colors(flow_.text);
  if (const auto color = ColorOf(tag, "color")) colors.SetTextColor(attr, EnterColor(flow_.text, *color));
  if (const auto color = ColorOf(tag, "bgcolor")) colors.SetBackground(attr, EnterColor(flow_.text, *color));
  if (!tag.Find("size")) return;
  const std::string value = tag.Value("size");
  std::string_view rest = ascii::Trim(value);
  const int sign = rest.starts_with('+') - rest.starts_with('-');
  rest.remove_prefix(sign != 0);
  const int number = ascii::ReadNumber(rest, 1);
  AssignClamped(attr.Size, PointsOfSize(sign != 0 ? base_size_ + sign * number : number));
}

void Inlines::Span(const Token& tag) {
  flow_.PutPendingBlank();
  span_style_.Parse(tag.Value("style").substr(0, kLongestStyle));
  if (tag.kind == Token::Kind::EndTag) return PopAttr();
  PushAttr();
  ApplyStyle(span_style_);
}

void Inlines::Preformatted(bool on) {
  flow_.StartParagraph();
  flow_.preformatted = on;
  if (!on) return PopAttr();
  PushAttr();
  flow_.attr.Style &= {afsHyperLink, afsBookmark};
  AssignClamped(flow_.attr.Font, flow_.text.Header.AddFont(kFixedFont));
  flow_.attr.Size = WPDefaultFontSize;
}

void Inlines::ApplyStyles(const Token& tag) {
  ApplyStyle(span_style_);
  TWPCSSParserStyleWP own;
  own.Parse(tag.Value("style"));
  ApplyStyle(own);
}

void Inlines::ApplyStyle(const TWPCSSParserStyleWP& style) {
  style.ApplyToParagraph(flow_.text, flow_.Paragraph());
  style.ApplyToAttribute(flow_.text, flow_.attr);
}

void Inlines::Anchor(const Token& tag) {
  if (flow_.in_head) return;
  flow_.PutPendingBlank();
  const Attribute* target = tag.Find("href");
  if (target) EndAnchor();  // links do not nest
  if (const std::string name = BookmarkNameOf(tag); !name.empty()) {
    EndBookmark();
    flow_.reader.InsertReferenceMark(bookmark_ = name, kRangeStart);
    flow_.attr.Style.Add(afsBookmark);
  }
  inner_bookmark_ = !target && flow_.attr.Style.Has(afsHyperLink);
  if (!target) return;
  link_target_ = WithoutEntities(target->value);
  link_target_.erase(0, link_target_.find_first_not_of(u" \t\r\n"));
  flow_.attr.Style.Add(afsHyperLink);
}

void Inlines::EndAnchor() {
  if (!std::exchange(inner_bookmark_, false) && flow_.attr.Style.Has(afsHyperLink)) {
    flow_.attr.Style.Remove(afsHyperLink);
    flow_.PutHidden(link_target_);
  }
  EndBookmark();
}

void Inlines::EndBookmark() {
  if (bookmark_.empty()) return;
  flow_.attr.Style.Remove(afsBookmark);
  flow_.reader.InsertReferenceMark(std::exchange(bookmark_, {}), kRangeEnd);
}

}  // namespace quillbox::wp::html
