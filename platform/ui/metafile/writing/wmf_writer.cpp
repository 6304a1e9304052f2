// The older format knows 16 bits for a number and 8 for a character, clips only to
// rectangles, and lets nothing shine through.
#include "platform/base/ansi.h"
#include "platform/ui/metafile/files.h"
#include "platform/ui/metafile/writing/writer.h"

namespace quillbox::metafile {
namespace {

constexpr size_t kMostPoints = 16'000;  // in one record

int CharsetOfProcess() {
  switch (ProcessCodePage()) {
    case CodePage::Windows1250: return 238;
    case CodePage::Windows1251: return 204;
    case CodePage::Windows1253: return 161;
    case CodePage::Windows1254: return 162;
    case CodePage::Windows1257: return 186;
    default: return 0;
  }
}

// As fine as the numbers allow.
int UnitsPerInch(TSize size) {
  constexpr double kLongestSide = 30'000, kFinest = 1440;
  return static_cast<int>(std::clamp(kLongestSide * kUnitsPerInch / std::max({size.cx, size.cy, 1}), 1.0, kFinest));
}

TSize ExtentOf(TSize size) {
  const auto side = [&](int length) {
    return std::max(1, static_cast<int>(std::lround(length / kUnitsPerInch * UnitsPerInch(size))));
  };
  return {side(size.cx), side(size.cy)};
}

class WmfWriter : public Writer {
 public:
  explicit WmfWriter(TSize size)
      : Writer(ExtentOf(size), UnitsPerInch(size) / kPixelsPerInch, INT16_MAX),
        units_per_inch_(UnitsPerInch(size)) {}

  std::string Write(const Drawing& drawing) {
    Add(Wmf::MapMode, {kMapAnisotropic});
    Add(Wmf::WindowOrigin, {0, 0});
    Add(Wmf::WindowExtent, {extent_.cy, extent_.cx});
    Add(Wmf::GroundMode, {kGroundClear});
    Add(Wmf::TextAlign, {kAlignBaseLine});
    Add(Wmf::StretchMode, {kStretchByAveraging});
    WriteItems(drawing);
    Add(Wmf::End);
    constexpr int kInMemory = 1, kVersion = 0x300;
    ByteWriter file;
    file.Bytes(PlaceableHeader({0, 0, extent_.cx, extent_.cy}, units_per_inch_));
    file.U16(kInMemory).U16(kWmfHeaderWords).U16(kVersion).U32(kWmfHeaderWords + records_.Size() / 2);
    return file.U16(kMostObjects).U32(longest_).U16(0).Bytes(records_.Data()).Take();
  }

 private:
  void Add(Wmf type, ByteWriter& body) {
    const size_t words = 3 + body.PadTo(2).Size() / 2;
    records_.U32(words).U16(static_cast<std::uint16_t>(type)).Bytes(body.Data());
    longest_ = std::max(longest_, words);
  }
  void Add(Wmf type, std::initializer_list<int> numbers = {}) {
    ByteWriter body;
    for (const int number : numbers) body.U16(number);
    Add(type, body);
  }

  void Select(int number) override { Add(Wmf::Select, {number}); }
  void Delete(int number) override { Add(Wmf::Delete, {number}); }
  void CreatePen(int, const Outline& pen) override {
    Add(Wmf::CreatePen, ByteWriter().U16(PenStyleOf(pen)).U16(Whole(pen.width)).U16(0).U32(pen.color));
  }
  void CreateBrush(int, const Filling& brush) override {
    Add(Wmf::CreateBrush, ByteWriter().U16(BrushKindOf(brush)).U32(brush.color).U16(HatchOf(brush)));
  }

  void CreateFont(int, const Typeface& face) override {
    std::string name = face.name.substr(0, kFaceNameLength - 1);
    name.resize(kFaceNameLength);
    ByteWriter body;
    body.U16(-std::max(1, Whole(face.height)))
        .U16(Whole(AverageWidthOf(face)))
        .U16(TenthsOf(face))
        .U16(TenthsOf(face));
    Add(Wmf::CreateFont, body.U16(WeightOf(face)).Bytes(FontStyleBytes(face, CharsetOfProcess())).Bytes(name));
  }

  void Save() override { Add(Wmf::Save); }
  void Restore() override { Add(Wmf::Restore, {-1}); }
  void SetFillMode(FillMode mode) override { Add(Wmf::FillMode, {mode}); }
  void SetTextColor(TColor color) override { Add(Wmf::TextColor, ByteWriter().U32(color)); }
  bool IsRich() const override { return false; }
  void ClipToRect(const TRect& r) override { Add(Wmf::IntersectClip, {r.bottom, r.right, r.top, r.left}); }

  void PutPolyline(std::span<const TPoint> points) override {
    for (size_t start = 0; start + 1 < points.size(); start += kMostPoints - 1) {
      const std::span<const TPoint> part = points.subspan(start, std::min(kMostPoints, points.size() - start));
      ByteWriter body;
      body.U16(part.size());
      for (const TPoint p : part) body.U16(p.x).U16(p.y);
      Add(Wmf::Polyline, body);
    }
  }

  // A figure with more corners than fit is thinned out.
  void PutPolygons(const Figures& figures) override {
    for (size_t start = 0; start < figures.size(); start += kMostPoints) {
      const auto part = std::span(figures).subspan(start, std::min(kMostPoints, figures.size() - start));
      ByteWriter body, points;
      if (part.size() > 1) body.U16(part.size());
      for (const Figure& figure : part) {
        const size_t step = figure.points.size() / kMostPoints + 1;
        body.U16((figure.points.size() + step - 1) / step);
        for (size_t i = 0; i < figure.points.size(); i += step)
          points.U16(figure.points[i].x).U16(figure.points[i].y);
      }
      Add(part.size() > 1 ? Wmf::PolyPolygon : Wmf::Polygon, body.Bytes(points.Data()));
    }
  }

  void PutText(const Text& text) override {
    const size_t count = std::min(text.characters.size(), kMostPoints);
    ByteWriter body;
    body.U16(Whole(text.start.y)).U16(Whole(text.start.x)).U16(count).U16(0);
    for (size_t i = 0; i < count; ++i) body.U8((Utf16ToAnsi({&text.characters[i], 1}) + '?').front());
    body.PadTo(2);
    const std::vector<int> advances = WholeAdvances(text);
    for (size_t i = 0; i < count; ++i) body.U16(advances[i]);
    Add(Wmf::SpacedText, body);
  }

  void PutBitmap(const TRect& place, const TBitmap& pixels, RasterOperation operation) override {
    TBitmap shrunk;
    if (std::max(pixels.GetWidth(), pixels.GetHeight()) > INT16_MAX) {
      shrunk.SetSize(std::min(pixels.GetWidth(), INT16_MAX), std::min(pixels.GetHeight(), INT16_MAX));
      shrunk.Canvas().StretchDraw({0, 0, shrunk.GetWidth(), shrunk.GetHeight()}, pixels);
    }
    const TBitmap& fitting = shrunk.Empty() ? pixels : shrunk;
    ByteWriter body;
    body.U32(operation).U16(0).U16(fitting.GetHeight()).U16(fitting.GetWidth()).U32(0);
    body.U16(Whole(place.Height())).U16(Whole(place.Width())).U16(place.top).U16(place.left);
    Add(Wmf::StretchBitmap, body.Bytes(BitmapBytes(fitting, false)));
  }

  // A mask cuts the hole for those pixels that are seen at all; they come as they look on white.
  void PutBlended(const TRect& place, const TBitmap& pixels, int opacity) override {
    constexpr std::uint32_t kBlack = 0xFF000000, kFaintest = 32;
    const TRect whole{0, 0, pixels.GetWidth(), pixels.GetHeight()};
    TBitmap mask(whole.right, whole.bottom), colors(whole.right, whole.bottom);
    colors.Canvas().BlendRect(whole, pixels, whole, opacity);
    for (int y = 0; y < whole.bottom; ++y) {
      const std::uint32_t* source = pixels.ScanLine(y);
      std::uint32_t *mask_row = mask.ScanLine(y), *color_row = colors.ScanLine(y);
      for (int x = 0; x < whole.right; ++x) (source[x] >> 24 < kFaintest ? color_row : mask_row)[x] = kBlack;
    }
    PutBitmap(place, mask, kRasterAnd);
    PutBitmap(place, colors, kRasterOr);
  }

  int units_per_inch_;
  ByteWriter records_;
  size_t longest_ = 0;
};

}  // namespace

std::string PlaceableHeader(const TRect& bounds, int units_per_inch) {
  ByteWriter out;
  out.U32(kPlaceableKey)
      .U16(0)
      .U16(bounds.left)
      .U16(bounds.top)
      .U16(bounds.right)
      .U16(bounds.bottom)
      .U16(units_per_inch)
      .U32(0);
  unsigned check = 0;
  for (ByteReader in(out.Data()); in.Left() > 0;) check ^= in.U16();
  return out.U16(check).Take();
}

std::string WriteWmf(const Drawing& drawing, TSize size) { return WmfWriter(size).Write(drawing); }

}  // namespace quillbox::metafile
