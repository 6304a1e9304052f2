#include "platform/ui/graphics.h"

#include "platform/base/numbers.h"
#include "platform/base/properties.h"

namespace quillbox {

// ---- TFont ----
TFont::TFont(const std::string& name, int size, TFontStyles style) : name_(name), style_(style) {
  height_ = -MulDiv(size, pixels_per_inch_, 72);
}

const ClassInfo& TFont::Info() {
  static const ClassInfo info =
      ClassTable<TFont>("TFont", TPersistent::Info())
          .Property("Charset", &TFont::GetCharset, &TFont::SetCharset)
          .Property("Color", &TFont::GetColor, &TFont::SetColor)
          .Property("Height", &TFont::GetHeight, &TFont::SetHeight)
          .Property("Name", &TFont::GetName, &TFont::SetName, false)  // no text equals that: stored when empty, too
          .Property("Orientation", &TFont::GetOrientation, &TFont::SetOrientation, std::int64_t{0})
          .Enumeration("Pitch", {"fpDefault", "fpVariable", "fpFixed"}, &TFont::GetPitch, &TFont::SetPitch,
                       fpDefault)
          .Set("Style", {"fsBold", "fsItalic", "fsUnderline", "fsStrikeOut"}, &TFont::GetStyle, &TFont::SetStyle);
  return info;
}
const ClassInfo& TFont::Class() const { return Info(); }

// Between devices of different resolution the size in points is kept, not the pixels.
void TFont::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TFont*>(&source);
  if (!other) return TPersistent::Assign(source);
  if (other == this) return;
  name_ = other->name_;
  height_ = other->pixels_per_inch_ == pixels_per_inch_
                ? other->height_
                : MulDiv(other->height_, pixels_per_inch_, other->pixels_per_inch_);
  style_ = other->style_;
  color_ = other->color_;
  charset_ = other->charset_;
  pitch_ = other->pitch_;
  orientation_ = other->orientation_;
  Changed();
}

int TFont::GetSize() const { return -MulDiv(height_, 72, pixels_per_inch_); }
void TFont::SetSize(int size) { SetHeight(-MulDiv(size, pixels_per_inch_, 72)); }

namespace {

template <class T>
bool Update(T& field, const T& value) {
  if (field == value) return false;
  field = value;
  return true;
}

}  // namespace

void TFont::SetName(const std::string& name) {
  if (Update(name_, name)) Changed();
}
void TFont::SetHeight(int height) {
  if (Update(height_, height)) Changed();
}
void TFont::SetStyle(TFontStyles style) {
  if (Update(style_, style)) Changed();
}
void TFont::SetColor(TColor color) {
  if (Update(color_, color)) Changed();
}
void TFont::SetCharset(int charset) {
  if (Update(charset_, charset)) Changed();
}
void TFont::SetPitch(TFontPitch pitch) {
  if (Update(pitch_, pitch)) Changed();
}
void TFont::SetOrientation(int tenths) {
  if (Update(orientation_, tenths)) Changed();
}
void TFont::SetPixelsPerInch(int ppi) {
  if (ppi > 0) pixels_per_inch_ = ppi;
}

FontSpec TFont::Spec() const {
  return {name_,
          height_ ? height_ : -11,
          (style_ & fsBold) != 0,
          (style_ & fsItalic) != 0,
          pitch_ == fpFixed,
          std::max(charset_, 1)};
}

int TFont::WideWidth(std::u16string_view text) const {
  const FontSpec spec = Spec();
  int width = 0;
  for (const char16_t character : text) width += Measurer().WideWidth(spec, character);
  return width;
}

// ---- TPen ----
const ClassInfo& TPen::Info() {
  static const ClassInfo info =
      ClassTable<TPen>("TPen", TPersistent::Info())
          .Property("Color", &TPen::GetColor, &TPen::SetColor)
          .Enumeration("EndStyle", {"esRound", "esSquare", "esFlat"}, &TPen::GetEndStyle, &TPen::SetEndStyle,
                       esRound)
          .Enumeration("Mode", {"pmCopy", "pmXor", "pmNotXor", "pmNot"}, &TPen::GetMode, &TPen::SetMode, pmCopy)
          .Enumeration("Style",
                       {"psSolid", "psDash", "psDot", "psDashDot", "psDashDotDot", "psClear", "psInsideFrame",
                        "psSmallDots"},
                       &TPen::GetStyle, &TPen::SetStyle)
          .Property("Width", &TPen::GetWidth, &TPen::SetWidth, std::int64_t{1});
  return info;
}
const ClassInfo& TPen::Class() const { return Info(); }

void TPen::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TPen*>(&source);
  if (!other) return TPersistent::Assign(source);
  color_ = other->color_;
  width_ = other->width_;
  style_ = other->style_;
  mode_ = other->mode_;
  end_style_ = other->end_style_;
  opacity_ = other->opacity_;
  Changed();
}

void TPen::SetColor(TColor color) {
  if (Update(color_, color)) Changed();
}
void TPen::SetWidth(int width) {
  if (Update(width_, width)) Changed();
}
void TPen::SetStyle(TPenStyle style) {
  if (Update(style_, style)) Changed();
}
void TPen::SetMode(TPenMode mode) {
  if (Update(mode_, mode)) Changed();
}
void TPen::SetEndStyle(TPenEndStyle style) {
  if (Update(end_style_, style)) Changed();
}
void TPen::SetOpacity(int opacity) {
  if (Update(opacity_, std::clamp(opacity, 0, kOpaque))) Changed();
}

// ---- TBrush ----
const ClassInfo& TBrush::Info() {
  static const ClassInfo info = ClassTable<TBrush>("TBrush", TPersistent::Info())
                                    .Property("Color", &TBrush::GetColor, &TBrush::SetColor, std::int64_t{clWhite})
                                    .Enumeration("Style",
                                                 {"bsSolid", "bsClear", "bsHorizontal", "bsVertical", "bsFDiagonal",
                                                  "bsBDiagonal", "bsCross", "bsDiagCross"},
                                                 &TBrush::GetStyle, &TBrush::SetStyle, bsSolid);
  return info;
}
const ClassInfo& TBrush::Class() const { return Info(); }

void TBrush::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TBrush*>(&source);
  if (!other) return TPersistent::Assign(source);
  color_ = other->color_;
  style_ = other->style_;
  opacity_ = other->opacity_;
  Changed();
}

void TBrush::SetColor(TColor color) {
  if (color_ == color && style_ != bsClear) return;
  color_ = color;
  if (style_ == bsClear) style_ = bsSolid;
  Changed();
}
void TBrush::SetStyle(TBrushStyle style) {
  if (Update(style_, style)) Changed();
}
void TBrush::SetOpacity(int opacity) {
  if (Update(opacity_, std::clamp(opacity, 0, kOpaque))) Changed();
}

}  // namespace quillbox
