#include "controls/el/buttons/button_glyph.h"

#include <utility>

#include "controls/el/drawing/fills.h"
#include "controls/el/tools/change.h"

namespace quillbox::el {
namespace {

constexpr int kMostGlyphs = 4;

// Soft line pictures fade as on all other controls; those with hard edges are embossed.
TBitmap Disabled(const TBitmap& image) { return image.HasAlpha() ? image.Greyed() : MakeDisabledImage(image); }

std::uint32_t PixelOf(TColor color) {
  const TColor rgb = ColorToRGB(color);
  return 0xFF000000 | RGB(BlueOf(rgb), GreenOf(rgb), RedOf(rgb));
}

}  // namespace

TElButtonGlyph::TElButtonGlyph() {
  source_.OnChange = [this](TObject*) { GlyphChanged(); };
  icon_.OnChange = [this](TObject*) { IconChanged(); };
}

void TElButtonGlyph::Changed() {
  InvalidateGlyphs();
  if (OnChange) OnChange(this);
}

void TElButtonGlyph::GlyphChanged() {
  const int width = source_.GetWidth(), height = source_.GetHeight();
  if (source_.Empty())
    num_glyphs_ = 1;
  else if (width % height == 0)
    num_glyphs_ = width / height <= kMostGlyphs ? width / height : 1;
  Changed();
}

void TElButtonGlyph::IconChanged() {
  if (icon_.Empty()) use_icon_ = false;
  Changed();
}

void TElButtonGlyph::SetNumGlyphs(int count) {
  if (count > 0 && Changes(num_glyphs_, std::min(count, kMostGlyphs))) Changed();
}

void TElButtonGlyph::SetUseIcon(bool on) {
  if (Changes(use_icon_, on)) Changed();
}

void TElButtonGlyph::SetImageIndex(int index) {
  if (Changes(image_index_, index)) Changed();
}

void TElButtonGlyph::InvalidateGlyphs() {
  if (!list_) return;
  for (int& index : indexes_) list_->FreeIndex(std::exchange(index, -1));
  cache_->ReturnList(std::exchange(list_, nullptr));
}

TSize TElButtonGlyph::Size() const {
  if (FromImageList()) return image_index_ < 0 ? TSize() : TSize{Images->GetWidth(), Images->GetHeight()};
  if (use_icon_) return {icon_.GetWidth(), icon_.GetHeight()};
  return {source_.GetWidth() / num_glyphs_, source_.GetHeight()};
}

TBitmap TElButtonGlyph::StripImage(int number) const {
  TBitmap image = source_;  // whole, it keeps its finer form for fine screens
  if (num_glyphs_ > 1) {
    const TRect first{0, 0, source_.GetWidth() / num_glyphs_, source_.GetHeight()};
    image.SetSize(first.right, first.bottom);
    image.Fill(source_.HasAlpha() ? clNone : clBtnFace);
    image.Canvas().CopyRect(first, source_, first.Offset(number * first.right, 0));
  }
  image.Transparent = !image.HasAlpha();
  return image;
}

// The strip's own picture for it is drawn in white and grey, which stand for the look's light and shadow.
TBitmap TElButtonGlyph::DisabledStripImage() const {
  if (num_glyphs_ < 2) return Disabled(StripImage(0));
  TBitmap image = StripImage(static_cast<int>(ButtonState::Disabled)).WithAlpha();
  for (int y = 0; y < image.GetHeight(); ++y) {
    for (std::uint32_t& pixel : std::span(image.ScanLine(y), image.GetWidth())) {
      if (pixel == PixelOf(clWhite))
        pixel = PixelOf(clBtnHighlight);
      else if (pixel == PixelOf(clGray))
        pixel = PixelOf(clBtnShadow);
    }
  }
  return image;
}

int TElButtonGlyph::CreateButtonGlyph(ButtonState state) {
  if (state != ButtonState::Disabled && static_cast<int>(state) >= num_glyphs_) state = ButtonState::Up;
  int& index = indexes_[static_cast<size_t>(state)];
  if (index >= 0 || source_.GetWidth() < num_glyphs_) return index;
  const TBitmap image = state == ButtonState::Disabled ? DisabledStripImage() : StripImage(static_cast<int>(state));
  if (!list_) list_ = &cache_->GetList(image.GetWidth(), image.GetHeight());
  index = list_->AddMasked(image, image.Transparent ? image.GetTransparentColor() : clNone);
  return index;
}

void TElButtonGlyph::DrawButtonGlyph(TCanvas& canvas, const TRect& rect, ButtonState state, bool alpha_blended) {
  if (rect.Empty()) return;
  const auto draw = [&](const TBitmap& image) {
    if (alpha_blended && image.HasAlpha() && image.Transparent)
      AlphaBlendRect(canvas, rect, image, {0, 0, image.GetWidth(), image.GetHeight()}, false, 0);
    else
      image.Draw(canvas, rect);
  };
  if (FromImageList()) {
    if (image_index_ < 0 || image_index_ >= Images->Count()) return;
    const TBitmap& image = Images->GetBitmap(image_index_);
    state == ButtonState::Disabled ? draw(Disabled(image)) : draw(image);
  } else if (use_icon_) {
    draw(icon_);
  } else if (const int index = CreateButtonGlyph(state); index >= 0) {
    draw(list_->Images().GetBitmap(index));
  }
}

}  // namespace quillbox::el
