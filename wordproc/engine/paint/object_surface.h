#pragma once

#include <list>
#include <memory>

#include "platform/ui/pictures.h"
#include "wordproc/document/objects/object.h"

namespace quillbox::wp {

class TWPRTFTextPaint;

// Pictures as they were decoded; those not drawn for longest go when there are too many pixels.
class PictureCache {
 public:
  const TGraphic* Decoded(const Picture& picture);  // null for a damaged one
  void Clear() { entries_.clear(); }

 private:
  struct Entry {
    std::shared_ptr<const std::string> bytes;
    std::unique_ptr<TPicture> picture;
  };
  std::list<Entry> entries_;
};

// The ObjectCanvas that objects get from this layer; all in pixels of the real canvas. An object
// that needs more than the five operations asks `CanvasOf(*Canvas)`.
class ObjectSurface : public ObjectCanvas {
 public:
  ObjectSurface(TWPRTFTextPaint& engine, TCanvas& canvas, int pixels_per_inch)
      : engine_(engine), canvas_(canvas), pixels_per_inch_(pixels_per_inch) {}

  TCanvas& Canvas() const { return canvas_; }
  int PixelsPerInch() const { return pixels_per_inch_; }         // with the zoom
  TColor SeeThroughColor() const { return see_through_color_; }  // of the last transparent picture; else clNone

  void FillRect(const TRect& rect, TColor color) override;
  void DrawPicture(const Picture& picture, const TRect& rect, const TRect& shown, bool transparent) override;
  void FillBackground(const TWPObjectBase& object, const TRect& rect) override;
  void SelectFont(const TWPObject& object) override;
  void DrawControl(TWPObject& object, const TRect& rect) override;

 private:
  TWPRTFTextPaint& engine_;
  TCanvas& canvas_;
  int pixels_per_inch_;
  TColor see_through_color_ = clNone;
};

inline TCanvas* CanvasOf(ObjectCanvas& canvas) {
  auto* surface = dynamic_cast<ObjectSurface*>(&canvas);
  return surface ? &surface->Canvas() : nullptr;
}

}  // namespace quillbox::wp
