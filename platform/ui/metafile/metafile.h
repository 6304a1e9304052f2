#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/ui/pictures.h"

namespace quillbox {

// A recorded picture: lines, shapes, texts and bitmaps that stay sharp at any size.
// Its file is an EMF or a placeable WMF. Copies share what was recorded.
//   TMetafile picture = TMetafile::Record(400, 300, [&](TCanvas& canvas) { chart.Draw(canvas); });
//   printer.Canvas().StretchDraw(place, picture);
class TMetafile : public TGraphic {
 public:
  TMetafile() = default;
  TMetafile(const TMetafile& other);
  TMetafile& operator=(const TMetafile& other);
  ~TMetafile() override = default;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;  // a metafile, or a picture that holds one

  // What `draw` does on a canvas of this size with the screen's resolution. The ground
  // is clear; pens that invert draw in their colour, and pixels cannot be read back.
  static TMetafile Record(int width, int height, const std::function<void(TCanvas&)>& draw);

  void Draw(TCanvas& canvas, const TRect& rect) const override;
  TBitmap ToBitmap(int width, int height, TColor ground = clWhite) const;  // clNone: see-through
  bool Empty() const override { return !drawing_; }
  void Clear();

  // The size at which it wants to be shown, in pixels of the screen and in hundredths
  // of a millimetre. Another size stretches it.
  int GetWidth() const override;
  int GetHeight() const override;
  void SetSize(int width, int height);
  void SetMMSize(int width, int height);

  // Which file is written: EMF, or WMF. Loading sets it.
  bool GetEnhanced() const { return enhanced_; }
  void SetEnhanced(bool on) { enhanced_ = on; }

  static bool Recognises(std::string_view file);  // by its first bytes
  // Either format. Records that are unknown are skipped; a damaged file raises
  // EInvalidGraphic and leaves the old picture.
  void LoadFromStream(TStream& stream) override;
  // A loaded picture that is saved in its own format gives the very bytes it came from.
  void SaveToStream(TStream& stream) const override;
  std::unique_ptr<TGraphic> Clone() const override;

 private:
  std::shared_ptr<const metafile::Drawing> drawing_;
  std::shared_ptr<const std::string> original_;  // null when it was recorded here
  TSize size_;
  bool enhanced_ = true;
};

}  // namespace quillbox
