#include "platform/ui/charsets.h"
#include "platform/ui/metafile/bytes.h"
#include "platform/ui/metafile/files.h"
#include "platform/ui/metafile/reading/player.h"

namespace quillbox::metafile {
namespace {

constexpr size_t kWmfRecordHead = 6;

// One record, on its way to the player. Most hold their arguments last one first.
class WmfRecord {
 public:
  WmfRecord(Wmf type, std::string_view arguments, Player& player)
      : in_(arguments), player_(player), now_(player.now), type_(type) {}
  bool Play() { return PlayShape() || PlayObject() || PlaySetting() || PlayPicture(); }

 private:
  TPoint WholePoint() {
    const int y = in_.I16();
    return {in_.I16(), y};
  }
  TPointF Point() { return TPointF::Of(WholePoint()); }
  TRectF Rect() {
    const TPointF last = Point(), first = Point();
    return {first.x, first.y, last.x, last.y};
  }
  TRectF SizedRect() {
    const TRectF r = Rect();
    return {r.left, r.top, r.left + r.right, r.top + r.bottom};
  }
  std::vector<TPointF> Points(size_t count) {
    std::vector<TPointF> points;
    for (size_t i = 0; i < count; ++i) points.push_back({1.0 * in_.I16(), 1.0 * in_.I16()});
    return points;
  }
  TPath Polygons() {
    ByteReader counts(in_.Bytes(size_t{2} * in_.U16()));
    TPath path;
    while (counts.Left() > 0) path.AddPolygon(Points(counts.U16()));
    return path;
  }
  std::u16string Characters(size_t count) {
    const std::string_view bytes = in_.Bytes(count);
    in_.Skip(std::min(count % 2, in_.Left()));
    return FontTextToUnicode(bytes, now_.font.name, now_.font.charset);
  }

  bool PlayShape();
  bool PlayObject();
  bool PlaySetting();
  bool PlayPicture();
  void PlayArc(ArcKind kind);
  Object ReadObject();
  FontObject ReadFont();
  void PlayText();
  void PlayBitmap();

  ByteReader in_;
  Player& player_;
  Settings& now_;
  Wmf type_;
};

void WmfRecord::PlayArc(ArcKind kind) {
  const TPointF to = Point(), from = Point();
  player_.Arc(Rect(), from, to, kind);
}

bool WmfRecord::PlayShape() {
  switch (type_) {
    case Wmf::MoveTo: player_.MoveTo(Point()); break;
    case Wmf::LineTo: player_.LinesTo(std::vector{Point()}); break;
    case Wmf::Polyline: player_.Stroke(TPath().AddPolyline(Points(in_.U16()))); break;
    case Wmf::Polygon: player_.Paint(TPath().AddPolygon(Points(in_.U16()))); break;
    case Wmf::PolyPolygon: player_.Paint(Polygons()); break;
    case Wmf::Rectangle: player_.Paint(TPath().AddRect(Rect())); break;
    case Wmf::Ellipse: player_.Paint(TPath().AddEllipse(Rect())); break;
    case Wmf::RoundRect: {
      const TPointF corner = Point();
      player_.Paint(TPath().AddRoundRect(Rect(), corner.x / 2, corner.y / 2));
      break;
    }
    case Wmf::Arc: PlayArc(ArcKind::Open); break;
    case Wmf::Chord: PlayArc(ArcKind::Chord); break;
    case Wmf::Pie: PlayArc(ArcKind::Pie); break;
    case Wmf::Pixel: {
      const TColor color = ColorFrom(in_.U32());
      player_.Pixel(Point(), color);
      break;
    }
    case Wmf::IntersectClip: player_.ClipToRect(Rect(), kClipAnd); break;
    case Wmf::ExcludeClip: player_.ClipToRect(Rect(), kClipWithout); break;
    default: return false;
  }
  return true;
}

FontObject WmfRecord::ReadFont() {
  FontObject font;
  font.height = in_.I16();
  font.width = in_.I16();
  font.degrees = in_.I16() / 10.0;
  in_.Skip(2);
  ReadFontStyle(in_.I16(), in_, font);
  const std::string_view name = in_.Rest().substr(0, kFaceNameLength);
  font.name = name.substr(0, name.find('\0'));
  return font;
}

Object WmfRecord::ReadObject() {
  switch (type_) {
    case Wmf::CreateFont: return ReadFont();
    case Wmf::CreatePen: {
      const unsigned style = in_.U16();
      const double width = Points(1)[0].x;
      return PenFrom(style, width, in_.U32());
    }
    case Wmf::CreateBrush: {
      const unsigned kind = in_.U16();
      const std::uint32_t color = in_.U32();
      return BrushFrom(kind, color, in_.U16());
    }
    case Wmf::CreatePatternBrush: in_.Skip(4); return player_.PatternBrush(StoredBitmap::Packed(in_.Rest()));
    case Wmf::CreateOldPatternBrush: return Filling{clGray};
    default: return OtherObject();
  }
}

bool WmfRecord::PlayObject() {
  switch (type_) {
    case Wmf::Select: player_.Select(in_.U16()); break;
    case Wmf::Delete: player_.Delete(in_.U16()); break;
    case Wmf::CreatePen:
    case Wmf::CreateBrush:
    case Wmf::CreatePatternBrush:
    case Wmf::CreateOldPatternBrush:
    case Wmf::CreateFont:
    case Wmf::CreatePalette:
    case Wmf::CreateRegion: try { player_.DefineNext(ReadObject());
      } catch (const ETruncated&) {
        player_.DefineNext(OtherObject());  // the numbers of all later ones depend on it
      }
      break;
    default: return false;
  }
  return true;
}

// The window always fills the picture, so map mode and viewport have no say.
bool WmfRecord::PlaySetting() {
  switch (type_) {
    case Wmf::Save: player_.Save(); break;
    case Wmf::Restore: player_.Restore(in_.I16()); break;
    case Wmf::GroundMode: now_.opaque_ground = in_.U16() == kGroundOpaque; break;
    case Wmf::GroundColor: now_.ground_color = ColorFrom(in_.U32()); break;
    case Wmf::TextColor: now_.text_color = ColorFrom(in_.U32()); break;
    case Wmf::TextAlign: now_.text_align = in_.U16(); break;
    case Wmf::FillMode: now_.winding = in_.U16() == kFillWinding; break;
    case Wmf::MixMode: now_.mix_mode = in_.U16(); break;
    case Wmf::WindowOrigin: now_.window_origin = Point(); break;
    case Wmf::WindowExtent: now_.window_extent = Point(); break;
    case Wmf::OffsetWindow: now_.window_origin = now_.window_origin + Point(); break;
    case Wmf::ScaleWindow: {
      const TPointF y = Point(), x = Point();  // each a fraction
      if (x.y != 0 && y.y != 0)
        now_.window_extent = {now_.window_extent.x * x.x / x.y, now_.window_extent.y * y.x / y.y};
      break;
    }
    default: return false;
  }
  return true;
}

void WmfRecord::PlayText() {
  TextCall call;
  if (type_ == Wmf::Text) {
    call.characters = Characters(in_.U16());
    call.at = Point();
    return player_.PutText(std::move(call));
  }
  call.at = Point();
  const size_t count = in_.U16();
  call.options = in_.U16();
  if (call.options & (kTextOpaque | kTextClipped))
    call.box = {1.0 * in_.I16(), 1.0 * in_.I16(), 1.0 * in_.I16(), 1.0 * in_.I16()};
  call.characters = Characters(count);
  while (in_.Left() >= 2 && call.advances.size() < count) call.advances.push_back(in_.I16());
  player_.PutText(std::move(call));
}

void WmfRecord::PlayBitmap() {
  // The high byte of a type counts its arguments; a record that has no more holds no bitmap.
  const bool bare = type_ != Wmf::FillRect && in_.Size() / 2 == static_cast<size_t>(type_) >> 8;
  BitmapCall call;
  call.operation = in_.U32();
  if (type_ == Wmf::StretchBitmap) in_.Skip(2);
  const bool stretched = type_ == Wmf::StretchBitmap || type_ == Wmf::StretchCopy;
  const TPoint extent = stretched ? WholePoint() : TPoint();
  TPoint corner = type_ == Wmf::FillRect ? TPoint() : WholePoint();
  if (bare) in_.Skip(2);
  call.target = SizedRect();
  const TSize size = stretched
                         ? TSize{extent.x, extent.y}
                         : TSize{static_cast<int>(call.target.Width()), static_cast<int>(call.target.Height())};
  if (in_.Left() > 0) {
    const StoredBitmap stored = StoredBitmap::Packed(in_.Rest());
    call.pixels = player_.Load(stored);
    if (type_ == Wmf::StretchBitmap) corner = CornerFromTop(stored, corner, size);
  }
  player_.PutBitmap(std::move(call), corner, size);
}

bool WmfRecord::PlayPicture() {
  switch (type_) {
    case Wmf::Text:
    case Wmf::SpacedText: PlayText(); break;
    case Wmf::FillRect:
    case Wmf::Copy:
    case Wmf::StretchCopy:
    case Wmf::StretchBitmap: PlayBitmap(); break;
    default: return false;
  }
  return true;
}

template <class Visit>
void ForEachRecord(std::string_view bare_file, const Visit& visit) {
  ByteReader in(bare_file);
  in.Skip(size_t{2} * kWmfHeaderWords);
  for (;;) {
    const size_t size = size_t{2} * in.U32();
    const auto type = static_cast<Wmf>(in.U16());
    if (type == Wmf::End) return;
    if (size < kWmfRecordHead) throw EInvalidGraphic("The picture is damaged and cannot be shown.");
    visit(type, in.Bytes(size - kWmfRecordHead));
  }
}

bool IsPlaceable(std::string_view file) {
  return file.size() > kPlaceableHeaderSize && ByteReader(file).U32() == kPlaceableKey;
}

}  // namespace

bool IsWmf(std::string_view file) {
  if (IsPlaceable(file)) file.remove_prefix(kPlaceableHeaderSize);
  if (file.size() < size_t{2} * kWmfHeaderWords) return false;
  ByteReader in(file);
  const int kept_in = in.U16(), header_words = in.U16(), version = in.U16();
  return (kept_in == 1 || kept_in == 2) && header_words == kWmfHeaderWords &&
         (version == 0x100 || version == 0x300);
}

// Its first window is all that a bare file says of its size, and not in which units.
std::string MakePlaceable(std::string wmf) {
  if (IsPlaceable(wmf)) return wmf;
  constexpr int kLongestSide = 640;  // pixels
  std::optional<TSize> window;
  ForEachRecord(wmf, [&](Wmf type, std::string_view arguments) {
    if (type != Wmf::WindowExtent || window) return;
    ByteReader in(arguments);
    const auto side = [&] { return std::clamp(std::abs(in.I16()), 1, INT16_MAX); };
    const int height = side();
    window = {side(), height};
  });
  const TSize size = window.value_or(TSize{kLongestSide, kLongestSide});
  const double shrunk = std::max(1.0, 1.0 * std::max(size.cx, size.cy) / kLongestSide);
  return PlaceableHeader({0, 0, size.cx, size.cy}, static_cast<int>(kPixelsPerInch * shrunk)) + wmf;
}

Drawing ReadWmf(std::string_view placeable_file) {
  ByteReader in(placeable_file);
  in.Skip(6);
  const TRectF bounds{1.0 * in.I16(), 1.0 * in.I16(), 1.0 * in.I16(), 1.0 * in.I16()};
  const int units_per_inch = in.U16();
  in.Skip(6);
  const TPointF size = TPointF{std::abs(bounds.Width()), std::abs(bounds.Height())} *
                       (units_per_inch ? kPixelsPerInch / units_per_inch : 1);
  if (size.x == 0 || size.y == 0) throw EInvalidGraphic("The picture is damaged and cannot be shown.");

  Player player(size, {}, {1, 1});
  player.now.map_mode = kMapAnisotropic;
  player.now.window_origin = {bounds.left, bounds.top};
  player.now.window_extent = {bounds.Width(), bounds.Height()};
  player.now.viewport_extent = size;
  ForEachRecord(in.Rest(), [&](Wmf type, std::string_view arguments) {
    try {
      WmfRecord(type, arguments, player).Play();
    } catch (const ETruncated&) {
      return;  // one faulty record does not spoil the others
    }
  });
  return player.Finish();
}

}  // namespace quillbox::metafile
