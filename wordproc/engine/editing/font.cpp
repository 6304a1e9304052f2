#include "wordproc/engine/editing/font.h"

#include "wordproc/document/defs/published.h"
#include "wordproc/engine/paint/text_paint.h"

namespace quillbox::wp {
namespace {

constexpr int kHalfBits = 4;  // packed colours: the text's in the low half, the background's in the high one
constexpr int kLowHalf = 0x0F;

constexpr std::pair<TFontStyle, TOneWrtStyle> kFontStyles[] = {
    {fsBold, afsBold}, {fsItalic, afsItalic}, {fsUnderline, afsUnderline}, {fsStrikeOut, afsStrikeOut}};

int IndexOfColor(TWPRTFText& text, TColor color) {
  int index = 0;
  return color != clNone && text.Header.FindColor(color, text.FullColorMode, index) ? index : 0;
}

}  // namespace

const ClassInfo& TWPFont::Info() {
  static const ClassInfo info =
      ClassTable<TWPFont>("TWPFont", TPersistent::Info())
          .Field("UseBKColor", &TWPFont::UseBKColor)
          .Property("Color", &TWPFont::GetColor, &TWPFont::SetColor)
          .Property("BKColor", &TWPFont::GetBKColor, &TWPFont::SetBKColor)
          .Property("Name", &TWPFont::GetName, &TWPFont::SetName, false)  // always stored
          .Property("Size", &TWPFont::GetSize, &TWPFont::SetSize)
          .Set("Style", ValueNames<TOneWrtStyle>(), &TWPFont::GetStyle, &TWPFont::SetStyle);
  return info;
}
const ClassInfo& TWPFont::Class() const { return Info(); }

void TWPFont::Assign(const TPersistent& source) {
  const auto* font = dynamic_cast<const TFont*>(&source);
  if (!font) return TPersistent::Assign(source);
  SetBKColor(clNone);
  SetColor(font->GetColor());
  SetName(font->GetName());
  SetSize(font->GetSize());
  WrtStyle style;
  for (const auto& [theirs, ours] : kFontStyles) style.Set(ours, (font->GetStyle() & theirs) != 0);
  SetStyle(style);
}

void TWPFont::AssignTo(TPersistent& target) const {
  if (auto* other = dynamic_cast<TWPFont*>(&target)) {
    other->SetStyle(GetStyle());
    other->SetSize(GetSize());
    other->SetName(GetName());
    other->SetColor(GetColor());
    other->SetBKColor(GetBKColor());
    return;
  }
  auto* font = dynamic_cast<TFont*>(&target);
  if (!font) return TPersistent::AssignTo(target);
  font->SetName(GetName());
  font->SetColor(GetColor() == clNone ? clWindowText : GetColor());
  font->SetSize(GetSize());
  TFontStyles style = 0;
  for (const auto& [theirs, ours] : kFontStyles)
    if (GetStyle().Has(ours)) style |= theirs;
  font->SetStyle(style);
}

// ---- Reading ----

std::string TWPFont::GetName() const {
  return engine_ ? engine_->Text.Header.Fonts[engine_->Text.CurrentAttr.Font].Name : name_;
}
int TWPFont::GetSize() const { return engine_ ? engine_->Text.CurrentAttr.Size : size_; }
WrtStyle TWPFont::GetStyle() const { return engine_ ? engine_->Text.CurrentAttr.Style : style_; }

TColor TWPFont::GetColor() const {
  if (!engine_) return color_;
  const TWPRTFText& text = engine_->Text;
  return text.Header.ColorOfIndex(text.FullColorMode ? text.CurrentAttr.Color : text.CurrentAttr.Color & kLowHalf);
}

TColor TWPFont::GetBKColor() const {
  if (!engine_) return background_;
  const TWPRTFText& text = engine_->Text;
  const int index = text.FullColorMode ? text.CurrentAttr.BGColor : text.CurrentAttr.Color >> kHalfBits;
  return UseBKColor && index != 0 ? text.Header.ColorOfIndex(index) : clNone;
}

TWPCharAttrRecord TWPFont::ToAttr(TWPRTFText& text) const {
  TWPFont values;
  AssignTo(values);
  values.UseBKColor = UseBKColor;
  values.Charset = Charset;
  return values.StoredAttr(text);
}

TWPCharAttrRecord TWPFont::StoredAttr(TWPRTFText& text) const {
  const int color = IndexOfColor(text, color_);
  const int background = UseBKColor ? IndexOfColor(text, background_) : 0;
  TWPCharAttrRecord attr;
  attr.Font = static_cast<std::uint8_t>(text.Header.AddFontCharset(name_, Charset));
  attr.Size = static_cast<std::uint8_t>(std::min(size_, UINT8_MAX));
  attr.Style = style_;
  attr.Color = static_cast<std::uint8_t>(text.FullColorMode ? color : color | background << kHalfBits);
  attr.BGColor = static_cast<std::uint8_t>(text.FullColorMode ? background : 0);
  return attr;
}

// ---- Writing ----

void TWPFont::SetName(const std::string& name) {
  name_ = name;
  Apply(AttrChange::Font);
}

void TWPFont::SetSize(int size) {
  if (size <= 0) return;
  size_ = size;
  Apply(AttrChange::Size);
}

void TWPFont::SetStyle(WrtStyle style) {
  style_ = style;
  Apply(AttrChange::SetStyle);
}

void TWPFont::SetColor(TColor color) {
  color_ = color;
  Apply(AttrChange::Color);
}

void TWPFont::SetBKColor(TColor color) {
  background_ = color;
  Apply(AttrChange::BGColor);
}

void TWPFont::Apply(AttrChange change) {
  if (engine_ && !engine_->ReadOnly) engine_->Selection.SetCurrentAttr(StoredAttr(engine_->Text), {change});
}

}  // namespace quillbox::wp
