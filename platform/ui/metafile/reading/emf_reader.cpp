#include "platform/base/ansi.h"
#include "platform/ui/charsets.h"
#include "platform/ui/metafile/bytes.h"
#include "platform/ui/metafile/files.h"
#include "platform/ui/metafile/reading/player.h"

namespace quillbox::metafile {
namespace {

constexpr size_t kEmfRecordHead = 8, kRectSize = 16, kMatrixSize = 24, kSignatureAt = 40, kDeviceAt = 72;

// One record, on its way to the player. Each Play... answers whether it knew the record.
class EmfRecord {
 public:
  EmfRecord(std::string_view bytes, Player& player) : in_(bytes), player_(player), now_(player.now) {
    type_ = static_cast<Emf>(in_.U32());
    in_.Skip(4);
  }
  bool Play() {
    return PlayLines() || PlayShape() || PlayObject() || PlaySetting() || PlayMapping() || PlayPath() ||
           PlayPicture();
  }

 private:
  TPointF Point() { return {1.0 * in_.I32(), 1.0 * in_.I32()}; }
  TRectF Rect() { return {1.0 * in_.I32(), 1.0 * in_.I32(), 1.0 * in_.I32(), 1.0 * in_.I32()}; }
  Matrix Transform() { return {in_.Float(), in_.Float(), in_.Float(), in_.Float(), in_.Float(), in_.Float()}; }
  TRectF SizedRect() {
    const TRectF r = Rect();
    return {r.left, r.top, r.left + r.right, r.top + r.bottom};
  }
  TPointF Scaled(TPointF extent) {
    const TPointF x = Point(), y = Point();  // each a fraction
    return x.y == 0 || y.y == 0 ? extent : TPointF{extent.x * x.x / x.y, extent.y * y.x / y.y};
  }
  std::string_view Pointed() {  // by its place in the record and its length
    const size_t start = in_.U32();
    return in_.Slice(start, in_.U32());
  }
  StoredBitmap Bitmap() { return {Pointed(), Pointed()}; }

  std::vector<TPointF> Points(size_t count) {
    const bool small = type_ >= Emf::PolyBezier16;
    std::vector<TPointF> points;
    for (size_t i = 0; i < count; ++i)
      points.push_back(small ? TPointF{1.0 * in_.I16(), 1.0 * in_.I16()} : Point());
    return points;
  }
  std::vector<TPointF> CountedPoints() {
    in_.Skip(kRectSize);
    return Points(in_.U32());
  }
  TPath Figures(bool closed) {
    in_.Skip(kRectSize);
    const size_t figures = in_.U32();
    in_.Skip(4);
    ByteReader counts(in_.Bytes(4 * figures));
    TPath path;
    while (counts.Left() > 0)
      closed ? path.AddPolygon(Points(counts.U32())) : path.AddPolyline(Points(counts.U32()));
    return path;
  }
  TPath Curves() {
    const std::vector<TPointF> points = CountedPoints();
    TPath path;
    if (!points.empty()) path.MoveTo(points[0]);
    for (size_t i = 3; i < points.size(); i += 3) path.CurveTo(points[i - 2], points[i - 1], points[i]);
    return path;
  }
  TPath Region() {
    in_.Skip(8);
    const size_t count = in_.U32();
    in_.Skip(4 + kRectSize);
    TPath path;
    for (size_t i = 0; i < count; ++i) path.AddRect(Rect());
    return path;
  }

  bool PlayLines();
  bool PlayShape();
  bool PlayObject();
  bool PlaySetting();
  bool PlayMapping();
  bool PlayPath();
  bool PlayPicture();
  void PlayArc(ArcKind kind);
  void ModifyTransform();
  void ClipToRegion();
  void FillRegion();
  Object ReadObject();
  FontObject ReadFont();
  void PlayText();
  void PlayCopy();
  void PlayBitmap();

  ByteReader in_;
  Player& player_;
  Settings& now_;
  Emf type_;
};

bool EmfRecord::PlayLines() {
  switch (type_) {
    case Emf::MoveTo: player_.MoveTo(Point()); break;
    case Emf::LineTo: player_.LinesTo(Points(1)); break;
    case Emf::Polyline:
    case Emf::Polyline16: player_.Stroke(TPath().AddPolyline(CountedPoints())); break;
    case Emf::Polygon:
    case Emf::Polygon16: player_.Paint(TPath().AddPolygon(CountedPoints())); break;
    case Emf::PolyBezier:
    case Emf::PolyBezier16: player_.Stroke(Curves()); break;
    case Emf::PolylineTo:
    case Emf::PolylineTo16: player_.LinesTo(CountedPoints()); break;
    case Emf::PolyBezierTo:
    case Emf::PolyBezierTo16: player_.CurvesTo(CountedPoints()); break;
    case Emf::PolyPolyline:
    case Emf::PolyPolyline16: player_.Stroke(Figures(false)); break;
    case Emf::PolyPolygon:
    case Emf::PolyPolygon16: player_.Paint(Figures(true)); break;
    default: return false;
  }
  return true;
}

void EmfRecord::PlayArc(ArcKind kind) {
  const TRectF bounds = Rect();
  const TPointF from = Point();
  player_.Arc(bounds, from, Point(), kind);
}

void EmfRecord::FillRegion() {
  in_.Skip(kRectSize + 4);
  const Filling* brush = type_ == Emf::FillRegion ? std::get_if<Filling>(player_.Find(in_.U32())) : &now_.brush;
  if (brush) player_.Fill(Region(), *brush);
}

bool EmfRecord::PlayShape() {
  switch (type_) {
    case Emf::Rectangle: player_.Paint(TPath().AddRect(Rect())); break;
    case Emf::Ellipse: player_.Paint(TPath().AddEllipse(Rect())); break;
    case Emf::RoundRect: {
      const TRectF rect = Rect();
      const TPointF corner = Point();
      player_.Paint(TPath().AddRoundRect(rect, corner.x / 2, corner.y / 2));
      break;
    }
    case Emf::Arc: PlayArc(ArcKind::Open); break;
    case Emf::ArcTo: PlayArc(ArcKind::FromPosition); break;
    case Emf::Chord: PlayArc(ArcKind::Chord); break;
    case Emf::Pie: PlayArc(ArcKind::Pie); break;
    case Emf::Pixel: {
      const TPointF at = Point();
      player_.Pixel(at, ColorFrom(in_.U32()));
      break;
    }
    case Emf::FillRegion:
    case Emf::PaintRegion: FillRegion(); break;
    default: return false;
  }
  return true;
}

FontObject EmfRecord::ReadFont() {
  FontObject font;
  font.height = in_.I32();
  font.width = in_.I32();
  font.degrees = in_.I32() / 10.0;
  in_.Skip(4);
  ReadFontStyle(in_.I32(), in_, font);
  std::u16string name;
  while (name.size() < kFaceNameLength) name += static_cast<char16_t>(in_.U16());
  font.name = Utf16ToAnsi(name.substr(0, name.find(u'\0')));
  return font;
}

Object EmfRecord::ReadObject() {
  if (type_ == Emf::CreateFont) return ReadFont();
  // Its two colours are not in the record, and writers disagree on which is which.
  if (type_ == Emf::CreateMonoBrush) return OtherObject();
  if (type_ == Emf::CreateWidePen) in_.Skip(16);
  const unsigned style = in_.U32();
  if (type_ == Emf::CreatePen) {
    const double width = Point().x;
    return PenFrom(style, width, in_.U32());
  }
  if (type_ == Emf::CreateWidePen) {
    const double width = in_.U32();
    const bool unseen = in_.U32() == kBrushNone;
    return PenFrom(unseen ? unsigned{psClear} : style, style & kPenGeometric ? width : 0, in_.U32());
  }
  if (type_ != Emf::CreateBrush) return player_.PatternBrush(Bitmap());
  const std::uint32_t color = in_.U32();
  return BrushFrom(style, color, in_.U32());
}

bool EmfRecord::PlayObject() {
  switch (type_) {
    case Emf::Select: player_.Select(in_.U32()); break;
    case Emf::Delete: player_.Delete(in_.U32()); break;
    case Emf::CreatePen:
    case Emf::CreateWidePen:
    case Emf::CreateBrush:
    case Emf::CreateMonoBrush:
    case Emf::CreatePatternBrush:
    case Emf::CreateFont: {
      const std::uint32_t number = in_.U32();
      player_.Define(number, ReadObject());
      break;
    }
    default: return false;
  }
  return true;
}

bool EmfRecord::PlaySetting() {
  constexpr int kClockwise = 2;
  switch (type_) {
    case Emf::Save: player_.Save(); break;
    case Emf::Restore: player_.Restore(in_.I32()); break;
    case Emf::GroundMode: now_.opaque_ground = in_.I32() == kGroundOpaque; break;
    case Emf::GroundColor: now_.ground_color = ColorFrom(in_.U32()); break;
    case Emf::TextColor: now_.text_color = ColorFrom(in_.U32()); break;
    case Emf::TextAlign: now_.text_align = in_.U32(); break;
    case Emf::FillMode: now_.winding = in_.I32() == kFillWinding; break;
    case Emf::MixMode: now_.mix_mode = in_.I32(); break;
    case Emf::ArcDirection: now_.clockwise = in_.I32() == kClockwise; break;
    default: return false;
  }
  return true;
}

void EmfRecord::ModifyTransform() {
  enum { kReset = 1, kBefore = 2, kAfter = 3 };
  const Matrix given = Transform();
  switch (in_.U32()) {
    case kReset: now_.world = {}; break;
    case kBefore: now_.world = given.Then(now_.world); break;
    case kAfter: now_.world = now_.world.Then(given); break;
    default: now_.world = given;
  }
}

bool EmfRecord::PlayMapping() {
  switch (type_) {
    case Emf::MapMode: now_.map_mode = in_.I32(); break;
    case Emf::WindowOrigin: now_.window_origin = Point(); break;
    case Emf::WindowExtent: now_.window_extent = Point(); break;
    case Emf::ViewportOrigin: now_.viewport_origin = Point(); break;
    case Emf::ViewportExtent: now_.viewport_extent = Point(); break;
    case Emf::ScaleWindow: now_.window_extent = Scaled(now_.window_extent); break;
    case Emf::ScaleViewport: now_.viewport_extent = Scaled(now_.viewport_extent); break;
    case Emf::SetTransform: now_.world = Transform(); break;
    case Emf::ModifyTransform: ModifyTransform(); break;
    default: return false;
  }
  return true;
}

void EmfRecord::ClipToRegion() {
  const bool none = in_.U32() == 0;
  const int mode = in_.I32();
  if (!none)
    player_.ClipToDevicePath(Region(), mode);
  else if (mode == kClipCopy)
    now_.clip.reset();
}

bool EmfRecord::PlayPath() {
  switch (type_) {
    case Emf::BeginPath: player_.BeginPath(); break;
    case Emf::EndPath:
    case Emf::AbortPath: player_.EndPath(); break;
    case Emf::CloseFigure: player_.CloseFigure(); break;
    case Emf::FillPath: player_.PaintGathered(false, true); break;
    case Emf::StrokePath: player_.PaintGathered(true, false); break;
    case Emf::StrokeAndFillPath: player_.PaintGathered(true, true); break;
    case Emf::ClipToPath: player_.ClipToGathered(in_.I32()); break;
    case Emf::ClipToRegion: ClipToRegion(); break;
    case Emf::IntersectClip: player_.ClipToRect(Rect(), kClipAnd); break;
    case Emf::ExcludeClip: player_.ClipToRect(Rect(), kClipWithout); break;
    default: return false;
  }
  return true;
}

void EmfRecord::PlayText() {
  in_.Skip(kRectSize + 12);
  TextCall call;
  call.at = Point();
  const size_t count = in_.U32(), text_at = in_.U32();
  call.options = in_.U32();
  call.box = Rect();
  const size_t advances_at = in_.U32();

  ByteReader text(in_.Slice(text_at, type_ == Emf::WideText ? 2 * count : count));
  if (type_ == Emf::NarrowText) call.characters = CharsetTextToUnicode(text.Rest(), now_.font.charset);
  // Numbers of glyphs mean something only in their own font; most begin with ASCII, blank third.
  constexpr int kGlyphToAscii = ' ' - 3;
  while (text.Left() > 0)
    call.characters += static_cast<char16_t>(text.U16() + (call.options & kTextGlyphs ? kGlyphToAscii : 0));

  const size_t step = call.options & kTextAdvancePairs ? 8 : 4;
  if (advances_at > 0 && advances_at + step * count <= in_.Size())
    for (size_t i = 0; i < count; ++i)
      call.advances.push_back(ByteReader(in_.Slice(advances_at + i * step, 4)).I32());
  player_.PutText(std::move(call));
}

// Four records with one layout; what stands in the place of the operation differs.
void EmfRecord::PlayCopy() {
  in_.Skip(kRectSize);
  BitmapCall call;
  call.target = SizedRect();
  const std::uint32_t how = in_.U32();
  const TPoint corner{in_.I32(), in_.I32()};
  in_.Skip(kMatrixSize + 8);
  const StoredBitmap stored = Bitmap();
  const TSize size = type_ == Emf::Copy
                         ? TSize{static_cast<int>(call.target.Width()), static_cast<int>(call.target.Height())}
                         : TSize{in_.I32(), in_.I32()};
  if (!stored.info.empty()) call.pixels = player_.Load(stored, type_ == Emf::Blend && how >> 24 != 0);
  if (type_ == Emf::Blend) {
    call.opacity = static_cast<int>(how >> 16 & 0xFF);
  } else if (type_ != Emf::KeyedCopy) {
    call.operation = how;
  } else if (call.pixels) {
    call.pixels->Transparent = true;
    call.pixels->SetTransparentColor(ColorFrom(how));
    *call.pixels = call.pixels->WithAlpha();
  }
  player_.PutBitmap(std::move(call), corner, size);
}

void EmfRecord::PlayBitmap() {
  in_.Skip(kRectSize);
  const TPointF at = Point();
  const TPoint corner{in_.I32(), in_.I32()};
  const TSize size{in_.I32(), in_.I32()};
  const StoredBitmap stored = Bitmap();
  in_.Skip(4);
  BitmapCall call;
  TPointF extent{1.0 * size.cx, 1.0 * size.cy};
  if (type_ == Emf::StretchBitmap) {
    call.operation = in_.U32();
    extent = Point();
  }
  call.target = {at.x, at.y, at.x + extent.x, at.y + extent.y};
  if (stored.info.empty()) return player_.PutBitmap(std::move(call), corner, size);
  call.pixels = player_.Load(stored);
  const TPoint from_top = CornerFromTop(stored, corner, size);
  player_.PutBitmap(std::move(call), from_top, size);
}

bool EmfRecord::PlayPicture() {
  switch (type_) {
    case Emf::NarrowText:
    case Emf::WideText: PlayText(); break;
    case Emf::Copy:
    case Emf::StretchCopy:
    case Emf::Blend:
    case Emf::KeyedCopy: PlayCopy(); break;
    case Emf::PlaceBitmap:
    case Emf::StretchBitmap: PlayBitmap(); break;
    default: return false;
  }
  return true;
}

void DefineStockObjects(Player& player) {
  const Object stock[] = {Filling{clWhite},         Filling{clSilver},   Filling{clGray},
                          Filling{RGB(64, 64, 64)}, Filling{clBlack},    Filling{clWhite, bsClear},
                          Outline{clWhite, 0},      Outline{clBlack, 0}, Outline{clBlack, 0, psClear}};
  constexpr std::uint32_t kLastStockFont = 17;
  for (std::uint32_t i = 0; i <= kLastStockFont; ++i)
    player.Define(kStockObject + i, i < std::size(stock) ? stock[i] : FontObject());
}

// The header says which part of which device the picture is.
Player PlayerFor(std::string_view file) {
  ByteReader in(file);
  in.Skip(kEmfRecordHead + kRectSize);
  const TRectF frame{1.0 * in.I32(), 1.0 * in.I32(), 1.0 * in.I32(), 1.0 * in.I32()};
  in.Skip(kDeviceAt - kSignatureAt);
  const TPointF pixels{1.0 * in.I32(), 1.0 * in.I32()}, millimetres{1.0 * in.I32(), 1.0 * in.I32()};
  if (std::min({frame.Width(), frame.Height(), pixels.x, pixels.y, millimetres.x, millimetres.y}) <= 0)
    throw EInvalidGraphic("The picture is damaged and cannot be shown.");
  const TPointF per_mm{pixels.x / millimetres.x, pixels.y / millimetres.y};
  const Matrix to_drawing{
      100 * kPixelsPerUnit / per_mm.x, 0, 0, 100 * kPixelsPerUnit / per_mm.y, -frame.left * kPixelsPerUnit,
      -frame.top * kPixelsPerUnit};
  return {TPointF{frame.Width(), frame.Height()} * kPixelsPerUnit, to_drawing, per_mm};
}

}  // namespace

bool IsEmf(std::string_view file) {
  return file.size() >= kSignatureAt + 4 && static_cast<Emf>(ByteReader(file).U32()) == Emf::Header &&
         ByteReader(file.substr(kSignatureAt)).U32() == kEmfSignature;
}

Drawing ReadEmf(std::string_view file) {
  Player player = PlayerFor(file);
  DefineStockObjects(player);
  for (ByteReader in(file);;) {
    ByteReader head = in;
    if (static_cast<Emf>(head.U32()) == Emf::End) return player.Finish();
    const size_t size = head.U32();
    if (size < kEmfRecordHead) throw EInvalidGraphic("The picture is damaged and cannot be shown.");
    EmfRecord record(in.Bytes(size), player);
    try {
      record.Play();
    } catch (const ETruncated&) {
      continue;  // one faulty record does not spoil the others
    }
  }
}

}  // namespace quillbox::metafile
