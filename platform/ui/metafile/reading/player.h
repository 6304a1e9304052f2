#pragma once

#include <map>
#include <set>

#include "platform/ui/metafile/bytes.h"
#include "platform/ui/metafile/drawing.h"
#include "platform/ui/metafile/reading/bitmaps.h"
#include "platform/ui/metafile/records.h"

// The records of both kinds of file are calls to an imagined device that has a pen, a brush,
// a font, a mapping and a clip. The player is that device; what it is told becomes a drawing.
namespace quillbox::metafile {

struct Matrix {
  double xx = 1, xy = 0, yx = 0, yy = 1, dx = 0, dy = 0;  // xy: what x adds to y
  TPointF operator()(TPointF p) const { return {p.x * xx + p.y * yx + dx, p.x * xy + p.y * yy + dy}; }
  Matrix Then(const Matrix& next) const;
};

// A font as the file describes it.
struct FontObject {
  std::string name = "Arial";
  double height = -12;  // above 0: of the whole cell
  double width = 0;     // of an average character; 0: as it comes
  double degrees = 0;
  TFontStyles style = 0;
  int charset = 0;
};
struct OtherObject {};  // takes a number, but has no effect here
using Object = std::variant<OtherObject, Outline, Filling, FontObject>;

// The parts of records that both kinds have alike.
void ReadFontStyle(int weight, ByteReader& in, FontObject& font);  // from "italic" to "pitch"
TColor ColorFrom(std::uint32_t stored);
Outline PenFrom(unsigned style, double width, std::uint32_t color);
Filling BrushFrom(unsigned kind, std::uint32_t color, unsigned hatch);

// All that is saved and restored.
struct Settings {
  Outline pen{clBlack, 0};
  Filling brush;
  FontObject font;
  TColor text_color = clBlack, ground_color = clWhite;
  bool opaque_ground = true, winding = false, clockwise = false;
  unsigned text_align = 0;
  int mix_mode = 0;
  TPointF position;
  int map_mode = kMapPixels;
  TPointF window_origin, window_extent{1, 1}, viewport_origin, viewport_extent{1, 1};
  Matrix world;
  std::shared_ptr<const ClipPaths> clip;
};

struct TextCall {
  TPointF at;
  std::u16string characters;
  std::vector<double> advances;  // none: those of the font
  unsigned options = 0;          // TextBits
  TRectF box;
};

struct BitmapCall {
  TRectF target;
  std::uint32_t operation = kRasterCopy;
  std::shared_ptr<TBitmap> pixels;  // null: the operation needs none
  int opacity = kOpaque;
};

enum class ArcKind { Open, Chord, Pie, FromPosition };

// Raises EInvalidGraphic when a file asks for more memory or work than any real picture.
class Player {
 public:
  // `to_drawing` takes the pixels of the device there.
  Player(TPointF size, const Matrix& to_drawing, TPointF pixels_per_mm);
  Drawing Finish() { return std::move(drawing_); }
  Settings now;

  void Save();
  void Restore(int which);  // below 0: so many steps back
  void Define(std::uint32_t number, Object object);
  void DefineNext(Object object);  // with the lowest number that is free
  void Select(std::uint32_t number);
  void Delete(std::uint32_t number);
  const Object* Find(std::uint32_t number) const;

  void MoveTo(TPointF to);
  void LinesTo(std::span<const TPointF> points);
  void CurvesTo(std::span<const TPointF> points);
  void Stroke(const TPath& path);
  void Paint(const TPath& path);  // pen and brush
  void Arc(const TRectF& bounds, TPointF from, TPointF to, ArcKind kind);
  void Fill(const TPath& path, const Filling& filling);
  void Pixel(TPointF at, TColor color);

  // Between these two, shapes are gathered in place of being drawn.
  void BeginPath();
  void EndPath() { gathering_ = false; }
  void CloseFigure() { gathered_.Close(); }
  void PaintGathered(bool stroked, bool filled);
  void ClipToGathered(int mode);

  void ClipToRect(const TRectF& rect, int mode);
  void ClipToDevicePath(const TPath& path, int mode);

  void PutText(TextCall call);                                                         // player_text.cpp
  std::shared_ptr<TBitmap> Load(const StoredBitmap& stored, bool with_alpha = false);  // player_bitmaps.cpp
  // A source of negative size mirrors.
  void PutBitmap(BitmapCall call, TPoint source_corner, TSize source_size);
  Filling PatternBrush(const StoredBitmap& stored);

 private:
  TPointF PageScale() const;
  Matrix ToDrawing() const;
  void Add(std::variant<Shape, Text, Image> what);
  void AddShape(TPath placed, bool stroked, bool filled);
  void AddFigures(const TPath& path, bool filled);
  void Continue(const TPath& from_position);
  void Clip(TPath placed, int mode);
  void Spend(std::int64_t work);
  FontSpec MeasuredFont();
  bool JoinWithMask(const Image& image);

  Drawing drawing_;
  Matrix device_to_drawing_;
  TPointF pixels_per_mm_;
  std::vector<Settings> saved_;
  std::map<std::uint32_t, Object> objects_;
  std::set<std::uint32_t> freed_;  // below `next_number_`
  std::uint32_t next_number_ = 0;
  TPath gathered_;  // in the places of the drawing
  bool gathering_ = false;
  std::set<std::string> font_names_;
  std::int64_t spent_ = 0;
};

}  // namespace quillbox::metafile
