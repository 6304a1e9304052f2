#pragma once

#include <memory>
#include <vector>

#include "platform/ui/pictures.h"

namespace quillbox::wp {

class TWPRTFTextPaint;

// The picture of one page without its text: background, watermark, objects that belong to the page.
struct TWPPageBackgroundBuffer {
  TBitmap Bitmap;
  int LastUse = 0;
  int Page = -1;
  bool Dirty = true;
};

// What lies behind the text in the window.
class Backgrounds {
 public:
  explicit Backgrounds(TWPRTFTextPaint& engine) : engine_(engine) {}

  void SetPicture(const TBitmap* picture);  // copied, and tiled; null removes it
  bool BackgroundScrolling = false;
  bool HasBackgroundPicture() const { return !picture_.Empty() || ShowsPagePictures(); }
  bool ShowsPagePictures() const;  // wpUseWatermark in a view of whole pages
  bool MovesWithText() const { return picture_.Empty() || BackgroundScrolling || ShowsPagePictures(); }

  bool IsOff() const;  // what lies behind the editor is seen
  // Pixels of the window. With the picture if there is one, else with the paper's colour.
  void PaintBackgroundRect(TCanvas& canvas, const TRect& rect);
  void PaintPagePicture(TCanvas& canvas, const TRect& paper, int page);

  static constexpr int kPageBuffers = 3;
  void UpdatePagePicture(bool force, int page);
  TWPPageBackgroundBuffer& GetPageBuffer(int page);  // takes over the one not used for longest
  bool IsPageBufferValid(int page) const;
  void RemovePageBuffer(int page);  // -1: all

 private:
  void Tile(TCanvas& canvas, const TRect& rect, TPoint corner, int zoom) const;

  TWPRTFTextPaint& engine_;
  TBitmap picture_;
  std::vector<std::unique_ptr<TWPPageBackgroundBuffer>> buffers_;
  int uses_ = 0;
  bool tiles_follow_zoom_ = false;
};

}  // namespace quillbox::wp
