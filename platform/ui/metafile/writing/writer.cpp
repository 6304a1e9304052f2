#include "platform/ui/metafile/writing/writer.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace quillbox::metafile {
namespace {

TColor OverWhite(TColor color, int opacity) { return BlendColors(color, clWhite, opacity * 256 / kOpaque); }

double Distance(TPointF a, TPointF b) { return std::hypot(a.x - b.x, a.y - b.y); }

TPointF OnCurve(std::span<const TPath::Step, 4> c, double t) {
  const double s = 1 - t;
  return c[0].to * (s * s * s) + c[1].to * (3 * s * s * t) + c[2].to * (3 * s * t * t) + c[3].to * (t * t * t);
}

TPath OutlineOf(const Image& image) {
  const TPointF corners[] = {image.top_left, image.top_right, image.top_right + image.bottom_left - image.top_left,
                             image.bottom_left};
  return TPath().AddPolygon(corners);
}

// Whether any of the triangles that fan out from a figure's first point is more than a line.
bool HasArea(const Figures& figures) {
  return std::any_of(figures.begin(), figures.end(), [](const Figure& figure) {
    const std::vector<TPoint>& p = figure.points;
    for (size_t i = 2; i < p.size(); ++i)
      if (1.0 * (p[i - 1].x - p[0].x) * (p[i].y - p[0].y) != 1.0 * (p[i].x - p[0].x) * (p[i - 1].y - p[0].y))
        return true;
    return false;
  });
}

}  // namespace

int Writer::Whole(double value) const {
  return std::isnan(value) ? 0 : static_cast<int>(std::lround(std::clamp<double>(value, -farthest_, farthest_)));
}

// Rounded so that the faults do not add up along the line.
std::vector<int> Writer::WholeAdvances(const Text& text) const {
  std::vector<int> advances;
  double reached = 0;
  for (const double advance : text.advances) {
    advances.push_back(Whole(reached + advance) - Whole(reached));
    reached += advance;
  }
  return advances;
}

TRect Writer::WholeBounds(const TPath& path) const {
  const TRectF r = path.Bounds();
  return {Whole(r.left), Whole(r.top), Whole(r.right), Whole(r.bottom)};
}

Figures Writer::Flatten(const TPath& path) const {
  Figures figures;
  const std::span<const TPath::Step> steps = path.Steps();
  for (size_t i = 0; i < steps.size(); ++i) {
    switch (steps[i].kind) {
      case TPath::Kind::Move: figures.push_back({{Whole(steps[i].to)}}); break;
      case TPath::Kind::Line: figures.back().points.push_back(Whole(steps[i].to)); break;
      case TPath::Kind::Close: figures.back().closed = true; break;
      case TPath::Kind::Control: break;
      case TPath::Kind::Curve: {
        // So many pieces stay within a twentieth of a pixel of an arc.
        const auto curve = steps.subspan(i - 3).first<4>();
        const double length = Distance(curve[0].to, curve[1].to) + Distance(curve[1].to, curve[2].to) +
                              Distance(curve[2].to, curve[3].to);
        const int pieces = std::clamp(Whole(2 * std::sqrt(length / units_per_pixel_)), 3, 64);
        for (int piece = 1; piece <= pieces; ++piece)
          figures.back().points.push_back(Whole(OnCurve(curve, 1.0 * piece / pieces)));
      }
    }
  }
  std::erase_if(figures, [](const Figure& figure) { return figure.points.size() < 2; });
  return figures;
}

// ---- Tools ----

void Writer::Take(Tool tool, const std::function<void(int)>& create) {
  int number = 0;
  while (std::find(in_use_.numbers.begin(), in_use_.numbers.end(), number) != in_use_.numbers.end()) ++number;
  create(number);
  Select(number);
  if (const int old = std::exchange(in_use_.numbers[tool], number); old >= 0) Delete(old);
}

void Writer::UsePen(Outline pen) {
  pen.color = OverWhite(pen.color, pen.opacity);
  if (std::exchange(in_use_.pen, pen) != pen) Take(kPen, [&](int number) { CreatePen(number, pen); });
}

void Writer::UseBrush(Filling brush) {
  brush.color = OverWhite(brush.color, brush.opacity);
  if (std::exchange(in_use_.brush, brush) != brush) Take(kBrush, [&](int number) { CreateBrush(number, brush); });
}

void Writer::UseFillMode(const TPath& path) {
  if (std::exchange(in_use_.winding, path.Winding) != path.Winding)
    SetFillMode(path.Winding ? kFillWinding : kFillAlternate);
}

// ---- A clip lasts from Begin to End, since only restoring lifts it everywhere ----

void Writer::Begin(const ClipPaths& clip) {
  Save();
  // One rectangle for all that are, or must pass for, rectangles.
  std::optional<TRect> box;
  for (const auto& path : clip) {
    if (path->IsRect() || !IsRich() || Flatten(*path).empty())
      box = WholeBounds(*path).Intersected(box.value_or(WholeBounds(*path)));
  }
  if (box) ClipToRect(*box);
  for (const auto& path : clip) {
    const Figures figures = path->IsRect() || !IsRich() ? Figures() : Flatten(*path);
    if (figures.empty()) continue;
    UseFillMode(*path);
    ClipToFigures(figures);
  }
}

void Writer::End() {
  Restore();
  for (const int number : std::exchange(in_use_, {}).numbers)
    if (number >= 0) Delete(number);
}

void Writer::WriteItems(const Drawing& drawing) {
  const Placement placement{{}, extent_.cx / drawing.width, extent_.cy / drawing.height};
  const ClipPaths* clipped_to = nullptr;
  Begin(clip_);
  for (const Item& item : drawing.items) {
    if (std::exchange(clipped_to, item.clip.get()) != item.clip.get()) {
      clip_ = item.clip ? *item.clip : ClipPaths();
      for (auto& path : clip_) path = std::make_shared<TPath>(path->Mapped(placement));
      End();
      Begin(clip_);
    }
    std::visit([&](const auto& what) { this->Put(placement(what)); }, item.what);
  }
  End();
}

// ---- Items ----

void Writer::Put(const Shape& shape) {
  const Figures figures = Flatten(shape.path);
  if (figures.empty()) return;
  const Outline no_pen{clBlack, 0, psClear};
  const Filling no_brush{clWhite, bsClear};
  Filling brush = shape.filling.value_or(no_brush);
  if (brush.style == bsSolid && brush.opacity < kOpaque && IsRich()) {
    PutTranslucent(shape);
    brush = no_brush;
  }
  const bool dash_by_dash = !IsRich() && shape.outline && !DashPattern(shape.outline->style).empty();
  const bool closed = !dash_by_dash && std::all_of(figures.begin(), figures.end(),
                                                   [](const Figure& figure) { return figure.closed; });
  if (brush.style != bsClear || (closed && shape.outline)) {
    UsePen(closed ? shape.outline.value_or(no_pen) : no_pen);
    UseBrush(brush);
    UseFillMode(shape.path);
    PutPolygons(figures);
  }
  if (closed || !shape.outline) return;
  Outline pen = *shape.outline;
  if (dash_by_dash) {
    pen.style = psSolid;
    pen.end = esFlat;
  }
  UsePen(pen);
  for (Figure figure : figures) {
    if (figure.closed) figure.points.push_back(figure.points.front());
    dash_by_dash ? PutDashes(figure.points, *shape.outline) : PutPolyline(figure.points);
  }
}

void Writer::PutDashes(std::span<const TPoint> line, const Outline& pen) {
  constexpr size_t kMostDashes = 200'000;  // in one file; further lines are unbroken
  const std::span<const int> pattern = DashPattern(pen.style);
  const double unit = std::max({pen.width, units_per_pixel_, 1.0});
  size_t part = 0;
  double left = pattern[0] * unit;
  for (size_t i = 1; i < line.size(); ++i) {
    if (dashes_ > kMostDashes) return PutPolyline(line.subspan(i - 1));
    const TPointF from = TPointF::Of(line[i - 1]), way = TPointF::Of(line[i]) - from;
    const double length = std::hypot(way.x, way.y);
    for (double done = 0; done < length; ++dashes_) {
      const bool part_ends = left <= length - done;
      const double next = part_ends ? done + left : length;
      const TPoint dash[] = {Whole(from + way * (done / length)), Whole(from + way * (next / length))};
      if (part % 2 == 0) PutPolyline(dash);
      left = part_ends ? pattern[++part % pattern.size()] * unit : left - (next - done);
      done = next;
    }
  }
}

// Only bitmaps can let things shine through: one of a single colour, cut to the shape.
void Writer::PutTranslucent(const Shape& shape) {
  TBitmap tint(2, 2);
  tint.Fill(shape.filling->color);
  if (shape.path.IsRect()) return PutBlended(WholeBounds(shape.path), tint, shape.filling->opacity);
  const Figures figures = Flatten(shape.path);
  if (!HasArea(figures)) return;  // some programs take an empty clip for none
  const bool winding = in_use_.winding;
  Save();
  UseFillMode(shape.path);
  ClipToFigures(figures);
  PutBlended(WholeBounds(shape.path), tint, shape.filling->opacity);
  Restore();
  in_use_.winding = winding;
}

void Writer::Put(const Text& text) {
  if (std::exchange(in_use_.face, text.face) != text.face)
    Take(kFont, [&](int number) { CreateFont(number, text.face); });
  if (std::exchange(in_use_.text_color, text.color) != text.color) SetTextColor(text.color);
  PutText(text);
}

void Writer::Put(const Image& image) {
  const bool upright = image.top_left.y == image.top_right.y && image.top_left.x == image.bottom_left.x &&
                       image.top_left.x < image.top_right.x && image.top_left.y < image.bottom_left.y;
  // Some readers of rich files too forget a clip to any other shape when they draw a bitmap.
  const bool clip_works = std::all_of(clip_.begin(), clip_.end(), [](const auto& path) { return path->IsRect(); });
  if (!upright || !clip_works) return PutAsSeen(image);
  const TRect place = WholeBounds(OutlineOf(image));
  if (image.mode == cmSrcCopy && (image.opacity < kOpaque || image.pixels->HasAlpha()))
    PutBlended(place, *image.pixels, image.opacity);
  else
    PutBitmap(place, *image.pixels, kRasterOfCopyMode[image.mode]);
}

// What the file cannot say of a bitmap is done to its pixels.
void Writer::PutAsSeen(const Image& image) {
  const TRect place = WholeBounds(OutlineOf(image)).Intersected({0, 0, extent_.cx, extent_.cy});
  if (place.Empty()) return;
  constexpr double kLongestSide = 1024;
  const double own = image.pixels->GetWidth() / Distance(image.top_left, image.top_right);
  const double scale =
      std::min(std::max(1 / units_per_pixel_, own), kLongestSide / std::max(place.Width(), place.Height()));
  TBitmap seen(std::max(1, Whole(place.Width() * scale)), std::max(1, Whole(place.Height() * scale)));
  seen.Fill(clNone);
  const Placement to_corner{TPointF() - TPointF::Of(place.TopLeft())};
  auto clip = std::make_shared<ClipPaths>(clip_);
  for (auto& path : *clip) path = std::make_shared<TPath>(path->Mapped(to_corner));
  Image plain = to_corner(image);
  plain.mode = cmSrcCopy;
  seen.Canvas().Replay({1.0 * place.Width(), 1.0 * place.Height(), {{plain, clip}}},
                       {0, 0, seen.GetWidth(), seen.GetHeight()});
  const auto pixels = std::span(std::as_const(seen).ScanLine(0), size_t{1} * seen.GetWidth() * seen.GetHeight());
  if (std::any_of(pixels.begin(), pixels.end(), [](std::uint32_t pixel) { return pixel != 0; }))
    PutBlended(place, seen, kOpaque);
}

// ---- Parts of records ----

unsigned PenStyleOf(const Outline& pen) {
  const unsigned dashes = pen.style == psSmallDots ? psDot : pen.style == psInsideFrame ? psSolid : pen.style;
  return dashes | unsigned{pen.end} << kPenEndShift | (pen.round_corners ? 0U : kPenMitred);
}

unsigned BrushKindOf(const Filling& brush) {
  return brush.style == bsSolid ? kBrushSolid : brush.style == bsClear ? kBrushNone : kBrushHatched;
}
unsigned HatchOf(const Filling& brush) { return brush.style < bsHorizontal ? 0 : brush.style - bsHorizontal; }

std::string FontStyleBytes(const Typeface& face, int charset) {
  ByteWriter out;
  for (const TFontStyle style : {fsItalic, fsUnderline, fsStrikeOut}) out.U8((face.style & style) != 0);
  return out.U8(charset).U32(0).Take();
}

int WeightOf(const Typeface& face) { return face.style & fsBold ? kBoldWeight : kNormalWeight; }
int TenthsOf(const Typeface& face) {
  return static_cast<int>((std::lround(face.degrees * 10) % 3600 + 3600) % 3600);
}

double AverageWidthOf(const Typeface& face) {
  constexpr double kUsualWidth = 0.47;  // of the height
  return std::abs(face.stretch - 1) < 0.05 ? 0 : face.height * kUsualWidth * face.stretch;
}

std::string BitmapBytes(const TBitmap& bitmap, bool with_alpha) {
  ByteWriter out;
  out.U32(kBitmapHeaderSize).U32(bitmap.GetWidth()).U32(bitmap.GetHeight()).U16(1).U16(with_alpha ? 32 : 24);
  while (out.Size() < kBitmapHeaderSize) out.U32(0);
  for (int y = bitmap.GetHeight() - 1; y >= 0; --y) {
    for (const std::uint32_t pixel : std::span(bitmap.ScanLine(y), bitmap.GetWidth()))
      with_alpha ? out.U32(pixel) : out.U16(pixel).U8(pixel >> 16);
    out.PadTo(4);
  }
  return out.Take();
}

}  // namespace quillbox::metafile
