#pragma once

#include <array>

#include "platform/ui/metafile/bytes.h"
#include "platform/ui/metafile/drawing.h"
#include "platform/ui/metafile/records.h"

// What the writers of both kinds of file have in common: curves become lines between whole
// units, and a pen, brush, font or clip is written only when it changes.
namespace quillbox::metafile {

struct Figure {
  std::vector<TPoint> points;
  bool closed = false;
};
using Figures = std::vector<Figure>;

class Writer {
 public:
  virtual ~Writer() = default;

 protected:
  // The picture is `extent` units large, and no coordinate is further out than `farthest`.
  Writer(TSize extent, double units_per_pixel, int farthest)
      : extent_(extent), units_per_pixel_(units_per_pixel), farthest_(farthest) {}
  void WriteItems(const Drawing& drawing);
  int Whole(double value) const;
  TPoint Whole(TPointF p) const { return {Whole(p.x), Whole(p.y)}; }
  std::vector<int> WholeAdvances(const Text& text) const;

  enum Tool { kPen, kBrush, kFont, kToolCount };
  static constexpr int kMostObjects = kToolCount + 1;  // a new one is made before the old one goes

  // Objects are numbered from 0; each new one has the lowest number that is free.
  virtual void CreatePen(int number, const Outline& pen) = 0;
  virtual void CreateBrush(int number, const Filling& brush) = 0;
  virtual void CreateFont(int number, const Typeface& face) = 0;
  virtual void Select(int number) = 0;
  virtual void Delete(int number) = 0;
  virtual void Save() = 0;
  virtual void Restore() = 0;
  virtual void SetFillMode(FillMode mode) = 0;
  virtual void SetTextColor(TColor color) = 0;
  virtual void ClipToRect(const TRect& rect) = 0;
  virtual void ClipToFigures(const Figures& figures) {}
  virtual void PutPolygons(const Figures& figures) = 0;
  virtual void PutPolyline(std::span<const TPoint> points) = 0;
  virtual void PutText(const Text& text) = 0;
  virtual void PutBitmap(const TRect& place, const TBitmap& pixels, RasterOperation operation) = 0;
  virtual void PutBlended(const TRect& place, const TBitmap& pixels, int opacity) = 0;
  virtual bool IsRich() const = 0;  // it has broken pens, clips to any shape and lets things shine through

  const TSize extent_;

 private:
  Figures Flatten(const TPath& path) const;
  TRect WholeBounds(const TPath& path) const;
  void Take(Tool tool, const std::function<void(int)>& create);
  void UsePen(Outline pen);
  void UseBrush(Filling brush);
  void UseFillMode(const TPath& path);
  void Begin(const ClipPaths& clip);
  void End();
  void Put(const Shape& shape);
  void Put(const Text& text);
  void Put(const Image& image);
  void PutAsSeen(const Image& image);
  void PutTranslucent(const Shape& shape);
  void PutDashes(std::span<const TPoint> line, const Outline& pen);

  const double units_per_pixel_;
  const int farthest_;
  ClipPaths clip_;
  size_t dashes_ = 0;
  struct InUse {  // since the last Begin
    std::array<int, kToolCount> numbers{-1, -1, -1};
    std::optional<Outline> pen;
    std::optional<Filling> brush;
    std::optional<Typeface> face;
    std::optional<TColor> text_color;
    bool winding = false;
  };
  InUse in_use_;
};

// The parts of records that both kinds have alike.
unsigned PenStyleOf(const Outline& pen);
unsigned BrushKindOf(const Filling& brush);
unsigned HatchOf(const Filling& brush);
std::string FontStyleBytes(const Typeface& face, int charset);  // from "italic" to "pitch"
int WeightOf(const Typeface& face);
int TenthsOf(const Typeface& face);
double AverageWidthOf(const Typeface& face);  // 0 unless it is stretched
// Header and rows, from the bottom: 32 bits for each pixel with alpha, else 24.
std::string BitmapBytes(const TBitmap& bitmap, bool with_alpha);

}  // namespace quillbox::metafile
