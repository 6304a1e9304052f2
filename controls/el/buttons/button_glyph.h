#pragma once

#include <array>

#include "controls/el/buttons/glyph_cache.h"

namespace quillbox::el {

// In the order of the pictures of a strip.
enum class ButtonState { Up, Disabled, Down, Exclusive, ArrowPressed };

// The picture of a button: one of an image list, an icon, or a strip with a picture for each state.
class TElButtonGlyph : public TObject {
 public:
  TElButtonGlyph();
  ~TElButtonGlyph() override { InvalidateGlyphs(); }

  TBitmap& SourceBitmap() { return source_; }
  void SetGlyph(const TBitmap& strip) { source_ = strip; }
  int GetNumGlyphs() const { return num_glyphs_; }  // follows the strip's shape until it is set
  void SetNumGlyphs(int count);
  TIcon& Icon() { return icon_; }
  bool GetUseIcon() const { return use_icon_; }
  void SetUseIcon(bool on);
  int GetImageIndex() const { return image_index_; }
  void SetImageIndex(int index);
  TRef<TImageList> Images;
  bool UseImageList = false;
  TNotifyEvent OnChange;

  bool FromImageList() const { return UseImageList && Images; }
  TSize Size() const;
  // Without `alpha_blended` a listed picture loses its transparent colour; with it, only its own alpha counts.
  void DrawButtonGlyph(TCanvas& canvas, const TRect& rect, ButtonState state, bool alpha_blended);
  int CreateButtonGlyph(ButtonState state);  // its place in the shared list; -1 without a strip
  void InvalidateGlyphs();

 private:
  void GlyphChanged();
  void IconChanged();
  void Changed();
  TBitmap StripImage(int number) const;
  TBitmap DisabledStripImage() const;

  std::shared_ptr<TElGlyphCache> cache_ = GlyphCache();
  TElGlyphList* list_ = nullptr;
  std::array<int, 5> indexes_{-1, -1, -1, -1, -1};  // by state
  TBitmap source_;
  TIcon icon_;
  int num_glyphs_ = 1, image_index_ = -1;
  bool use_icon_ = false;
};

}  // namespace quillbox::el
