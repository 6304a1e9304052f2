#include "platform/base/ansi.h"
#include "platform/ui/charsets.h"
#include "platform/ui/metafile/files.h"
#include "platform/ui/metafile/writing/writer.h"

namespace quillbox::metafile {
namespace {

constexpr int kUnitsPerPixel = 16;
constexpr int kFarthest = 1 << 26;
constexpr size_t kWrittenRecordHead = 8, kHeaderSize = 108;
// The screen that the picture was made for, at 96 pixels an inch.
constexpr TSize kDevicePixels{1920, 1440}, kDeviceMillimetres{508, 381};

TSize InPixels(TSize size) {
  const auto pixels = [](int units) { return std::max(1, static_cast<int>(std::lround(units * kPixelsPerUnit))); };
  return {pixels(size.cx), pixels(size.cy)};
}

std::string RectBytes(const TRect& r) {
  return ByteWriter().U32(r.left).U32(r.top).U32(r.right).U32(r.bottom).Take();
}

class EmfWriter : public Writer {
 public:
  explicit EmfWriter(TSize size)
      : Writer({InPixels(size).cx * kUnitsPerPixel, InPixels(size).cy * kUnitsPerPixel}, kUnitsPerPixel, kFarthest),
        size_(size),
        bounds_(RectBytes({0, 0, InPixels(size).cx - 1, InPixels(size).cy - 1})) {}

  std::string Write(const Drawing& drawing) {
    Add(Emf::MapMode, {kMapAnisotropic});
    Add(Emf::WindowExtent, {extent_.cx, extent_.cy});
    Add(Emf::ViewportExtent, {InPixels(size_).cx, InPixels(size_).cy});
    Add(Emf::GroundMode, {kGroundClear});
    Add(Emf::TextAlign, {kAlignBaseLine});
    Add(Emf::StretchMode, {kStretchByAveraging});
    WriteItems(drawing);
    Add(Emf::End, {0, 16, 20});  // no palette, its place, the size of this record
    return Header() + records_.Data();
  }

 private:
  std::string Header() const {
    constexpr std::uint32_t kVersion = 0x10000;
    ByteWriter out;
    out.U32(static_cast<std::uint32_t>(Emf::Header))
        .U32(kHeaderSize)
        .Bytes(bounds_)
        .Bytes(RectBytes({0, 0, size_.cx, size_.cy}));
    out.U32(kEmfSignature).U32(kVersion).U32(kHeaderSize + records_.Size()).U32(count_ + 1).U32(kMostObjects + 1);
    out.U32(0).U32(0).U32(0);  // no description, no palette
    out.U32(kDevicePixels.cx).U32(kDevicePixels.cy).U32(kDeviceMillimetres.cx).U32(kDeviceMillimetres.cy);
    out.U32(0).U32(0).U32(0);  // no format of pixels
    return out.U32(kDeviceMillimetres.cx * std::int64_t{1000})
        .U32(kDeviceMillimetres.cy * std::int64_t{1000})
        .Take();
  }

  void Add(Emf type, ByteWriter& body) {
    body.PadTo(4);
    records_.U32(static_cast<std::uint32_t>(type)).U32(kWrittenRecordHead + body.Size()).Bytes(body.Data());
    ++count_;
  }
  void Add(Emf type, std::initializer_list<std::int64_t> numbers = {}) {
    ByteWriter body;
    for (const std::int64_t number : numbers) body.U32(number);
    Add(type, body);
  }

  // Number 0 is the file itself.
  void Select(int number) override { Add(Emf::Select, {number + 1}); }
  void Delete(int number) override { Add(Emf::Delete, {number + 1}); }
  void CreateBrush(int number, const Filling& brush) override {
    Add(Emf::CreateBrush, {number + 1, BrushKindOf(brush), brush.color, HatchOf(brush)});
  }

  void CreatePen(int number, const Outline& pen) override {
    const int width = Whole(pen.width);
    if (width == 0 || pen.style == psClear)
      return Add(Emf::CreatePen, {number + 1, PenStyleOf(pen) & kPenDashes, 0, 0, pen.color});
    Add(Emf::CreateWidePen,
        {number + 1, 0, 0, 0, 0, PenStyleOf(pen) | kPenGeometric, width, kBrushSolid, pen.color, 0, 0, 0});
  }

  void CreateFont(int number, const Typeface& face) override {
    constexpr size_t kLongFontSize = 324;  // with the further names, which stay empty
    ByteWriter body;
    body.U32(number + 1).U32(-std::max(1, Whole(face.height))).U32(Whole(AverageWidthOf(face)));
    body.U32(TenthsOf(face)).U32(TenthsOf(face)).U32(WeightOf(face)).Bytes(FontStyleBytes(face, kDefaultCharset));
    for (const char16_t character : AnsiToUtf16(face.name).substr(0, kFaceNameLength - 1)) body.U16(character);
    Add(Emf::CreateFont, body.PadTo(kLongFontSize));
  }

  void Save() override { Add(Emf::Save); }
  void Restore() override { Add(Emf::Restore, {-1}); }
  void SetFillMode(FillMode mode) override { Add(Emf::FillMode, {mode}); }
  void SetTextColor(TColor color) override { Add(Emf::TextColor, {color}); }
  bool IsRich() const override { return true; }
  void ClipToRect(const TRect& r) override { Add(Emf::IntersectClip, {r.left, r.top, r.right, r.bottom}); }

  void ClipToFigures(const Figures& figures) override {
    Add(Emf::BeginPath);
    PutPolygons(figures);
    Add(Emf::EndPath);
    Add(Emf::ClipToPath, {kClipAnd});
  }

  void PutPoints(Emf type, std::span<const TPoint> points) {
    ByteWriter body;
    body.Bytes(bounds_).U32(points.size());
    for (const TPoint p : points) body.U32(p.x).U32(p.y);
    Add(type, body);
  }
  void PutPolyline(std::span<const TPoint> points) override { PutPoints(Emf::Polyline, points); }

  void PutPolygons(const Figures& figures) override {
    if (figures.size() == 1) return PutPoints(Emf::Polygon, figures[0].points);
    ByteWriter counts, points;
    for (const Figure& figure : figures) {
      counts.U32(figure.points.size());
      for (const TPoint p : figure.points) points.U32(p.x).U32(p.y);
    }
    Add(Emf::PolyPolygon, ByteWriter()
                              .Bytes(bounds_)
                              .U32(figures.size())
                              .U32(points.Size() / 8)
                              .Bytes(counts.Data())
                              .Bytes(points.Data()));
  }

  void PutText(const Text& text) override {
    constexpr size_t kTextAt = 76;
    constexpr int kUnmirrored = 1;
    constexpr double kScale = 1 / kPixelsPerUnit / kUnitsPerPixel;
    ByteWriter characters;
    for (const char16_t character : text.characters) characters.U16(character);
    characters.PadTo(4);
    ByteWriter body;
    body.Bytes(bounds_)
        .U32(kUnmirrored)
        .Float(kScale)
        .Float(kScale)
        .U32(Whole(text.start.x))
        .U32(Whole(text.start.y));
    body.U32(text.characters.size())
        .U32(kTextAt)
        .U32(0)
        .Bytes(RectBytes({0, 0, -1, -1}))
        .U32(kTextAt + characters.Size());
    body.Bytes(characters.Data());
    for (const int advance : WholeAdvances(text)) body.U32(advance);
    Add(Emf::WideText, body);
  }

  static ByteWriter& BitmapPlaces(ByteWriter& body, size_t at, const std::string& bitmap) {
    return body.U32(at).U32(kBitmapHeaderSize).U32(at + kBitmapHeaderSize).U32(bitmap.size() - kBitmapHeaderSize);
  }

  void PutBitmap(const TRect& place, const TBitmap& pixels, RasterOperation operation) override {
    constexpr size_t kBitmapAt = 80;
    const std::string bitmap = BitmapBytes(pixels, false);
    ByteWriter body;
    body.Bytes(bounds_)
        .U32(place.left)
        .U32(place.top)
        .Bytes(RectBytes({0, 0, pixels.GetWidth(), pixels.GetHeight()}));
    BitmapPlaces(body, kBitmapAt, bitmap).U32(0).U32(operation).U32(place.Width()).U32(place.Height());
    Add(Emf::StretchBitmap, body.Bytes(bitmap));
  }

  // Some programs heed either the record's opacity or that of the pixels, never both.
  void PutBlended(const TRect& place, const TBitmap& pixels, int opacity) override {
    constexpr size_t kBitmapAt = 108;
    constexpr std::uint32_t kByPixels = 0x01FF0000;
    const std::uint32_t how = pixels.HasAlpha() ? kByPixels : static_cast<std::uint32_t>(opacity) << 16;
    std::string bitmap = BitmapBytes(pixels, pixels.HasAlpha());
    if (pixels.HasAlpha())
      for (char& level : std::span(bitmap).subspan(kBitmapHeaderSize))
        level = static_cast<char>(static_cast<unsigned char>(level) * opacity / kOpaque);
    ByteWriter body;
    body.Bytes(bounds_)
        .U32(place.left)
        .U32(place.top)
        .U32(place.Width())
        .U32(place.Height())
        .U32(how)
        .U32(0)
        .U32(0);
    body.Float(1).Float(0).Float(0).Float(1).Float(0).Float(0).U32(clWhite).U32(0);
    BitmapPlaces(body, kBitmapAt, bitmap).U32(pixels.GetWidth()).U32(pixels.GetHeight());
    Add(Emf::Blend, body.Bytes(bitmap));
  }

  TSize size_;
  std::string bounds_;  // of the whole picture; good enough for each record
  ByteWriter records_;
  size_t count_ = 0;
};

}  // namespace

std::string WriteEmf(const Drawing& drawing, TSize size) {
  return EmfWriter({std::max(1, size.cx), std::max(1, size.cy)}).Write(drawing);
}

}  // namespace quillbox::metafile
