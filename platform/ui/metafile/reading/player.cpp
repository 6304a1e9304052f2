#include "platform/ui/metafile/reading/player.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace quillbox::metafile {
namespace {

// Work is counted in about the bytes that it takes to keep its result.
constexpr std::int64_t kMostWork = 400'000'000;
constexpr std::int64_t kItemWork = 300, kStepWork = sizeof(TPath::Step);
constexpr size_t kMostClipPaths = 32;
enum MixMode { kMixBlack = 1, kMixNothing = 11, kMixWhite = 16 };

std::int64_t WorkOf(const TPath& path) { return kStepWork * std::ssize(path.Steps()); }

TRectF Overlap(const TRectF& a, const TRectF& b) {
  const double left = std::max(a.left, b.left), top = std::max(a.top, b.top);
  return {left, top, std::max(left, std::min(a.right, b.right)), std::max(top, std::min(a.bottom, b.bottom))};
}

}  // namespace

Matrix Matrix::Then(const Matrix& next) const {
  const TPointF moved = next({dx, dy});
  return {xx * next.xx + xy * next.yx,
          xx * next.xy + xy * next.yy,
          yx * next.xx + yy * next.yx,
          yx * next.xy + yy * next.yy,
          moved.x,
          moved.y};
}

void ReadFontStyle(int weight, ByteReader& in, FontObject& font) {
  if (weight > (kNormalWeight + kBoldWeight) / 2) font.style |= fsBold;
  for (const TFontStyle style : {fsItalic, fsUnderline, fsStrikeOut})
    if (in.U8()) font.style |= style;
  font.charset = in.U8();
  in.Skip(4);
}

TColor ColorFrom(std::uint32_t stored) { return stored & 0xFFFFFF; }

Outline PenFrom(unsigned style, double width, std::uint32_t color) {
  const unsigned dashes = style & kPenDashes, end = (style & kPenEnds) >> kPenEndShift;
  return {ColorFrom(color), std::abs(width), dashes <= psInsideFrame ? static_cast<TPenStyle>(dashes) : psDot,
          end <= esFlat ? static_cast<TPenEndStyle>(end) : esRound, (style & kPenCorners) == 0};
}

Filling BrushFrom(unsigned kind, std::uint32_t color, unsigned hatch) {
  const bool hatched = kind == kBrushHatched && hatch <= bsDiagCross - bsHorizontal;
  return {ColorFrom(color), hatched              ? static_cast<TBrushStyle>(bsHorizontal + hatch)
                            : kind == kBrushNone ? bsClear
                                                 : bsSolid};
}

Player::Player(TPointF size, const Matrix& to_drawing, TPointF pixels_per_mm)
    : drawing_{size.x, size.y, {}}, device_to_drawing_(to_drawing), pixels_per_mm_(pixels_per_mm) {}

void Player::Spend(std::int64_t work) {
  if (work > kMostWork - spent_) throw EInvalidGraphic("The picture is too large to be opened.");
  spent_ += work;
}

// ---- Settings and objects ----

void Player::Save() {
  Spend(sizeof(Settings));
  saved_.push_back(now);
}

void Player::Restore(int which) {
  const std::int64_t index = which < 0 ? std::ssize(saved_) + which : std::int64_t{which} - 1;
  if (index < 0 || index >= std::ssize(saved_)) return;
  now = saved_[index];
  saved_.resize(index);
}

void Player::Define(std::uint32_t number, Object object) {
  if (objects_.insert_or_assign(number, std::move(object)).second && objects_.size() > UINT16_MAX) Spend(kMostWork);
}

void Player::DefineNext(Object object) {
  Define(freed_.empty() ? next_number_++ : freed_.extract(freed_.begin()).value(), std::move(object));
}

const Object* Player::Find(std::uint32_t number) const {
  const auto found = objects_.find(number);
  return found == objects_.end() ? nullptr : &found->second;
}

void Player::Select(std::uint32_t number) {
  const Object* object = Find(number);
  if (const auto* pen = std::get_if<Outline>(object)) now.pen = *pen;
  if (const auto* brush = std::get_if<Filling>(object)) now.brush = *brush;
  if (const auto* font = std::get_if<FontObject>(object)) now.font = *font;
}

void Player::Delete(std::uint32_t number) {
  if (number < kStockObject && objects_.erase(number) > 0 && number < next_number_) freed_.insert(number);
}

// ---- Mapping ----

TPointF Player::PageScale() const {
  constexpr int kFirstMetric = 2;
  constexpr double kMillimetres[] = {0.1, 0.01, 0.254, 0.0254, 25.4 / 1440};
  if (now.map_mode >= kFirstMetric && now.map_mode < kMapIsotropic)
    return TPointF{pixels_per_mm_.x, -pixels_per_mm_.y} * kMillimetres[now.map_mode - kFirstMetric];
  const bool free = now.map_mode == kMapIsotropic || now.map_mode == kMapAnisotropic;
  if (!free || now.window_extent.x == 0 || now.window_extent.y == 0) return {1, 1};
  const TPointF scale{now.viewport_extent.x / now.window_extent.x, now.viewport_extent.y / now.window_extent.y};
  if (now.map_mode == kMapAnisotropic) return scale;
  const double least = std::min(std::abs(scale.x), std::abs(scale.y));
  return {std::copysign(least, scale.x), std::copysign(least, scale.y)};
}

Matrix Player::ToDrawing() const {
  const TPointF scale = PageScale();
  const Matrix page{scale.x,
                    0,
                    0,
                    scale.y,
                    now.viewport_origin.x - now.window_origin.x * scale.x,
                    now.viewport_origin.y - now.window_origin.y * scale.y};
  const Matrix all = now.world.Then(page).Then(device_to_drawing_);
  // A mapping beyond all reason makes everything vanish in one point.
  constexpr double kLargest = 1e12;
  for (const double part : {all.xx, all.xy, all.yx, all.yy, all.dx, all.dy})
    if (!(std::abs(part) < kLargest)) return {0, 0, 0, 0, 0, 0};
  return all;
}

// ---- Shapes ----

void Player::Add(std::variant<Shape, Text, Image> what) {
  Spend(kItemWork);
  // A clip is worked out again each time that it comes back.
  if (now.clip && (drawing_.items.empty() || drawing_.items.back().clip != now.clip))
    for (const auto& path : *now.clip) Spend(WorkOf(*path));
  drawing_.items.push_back({std::move(what), now.clip});
}

void Player::AddShape(TPath placed, bool stroked, bool filled) {
  if (now.mix_mode == kMixNothing || placed.Empty()) return;
  const auto mixed = [&](auto tool) {
    if (now.mix_mode == kMixBlack) tool.color = clBlack;
    if (now.mix_mode == kMixWhite) tool.color = clWhite;
    return tool;
  };
  Spend(WorkOf(placed));
  Shape shape{std::move(placed), {}, {}};
  shape.path.Winding = now.winding;
  if (filled && now.brush.style != bsClear) shape.filling = mixed(now.brush);
  if (shape.filling && now.brush.style != bsSolid && now.opaque_ground)
    Add(Shape{shape.path, {}, Filling{now.ground_color}});
  if (stroked && now.pen.style != psClear) {
    const Matrix m = ToDrawing();
    shape.outline = mixed(now.pen);
    shape.outline->width *= std::hypot(m.xx, m.xy);
  }
  if (shape.filling || shape.outline) Add(std::move(shape));
}

void Player::AddFigures(const TPath& path, bool filled) {
  TPath placed = path.Mapped(ToDrawing());
  if (!gathering_) return AddShape(std::move(placed), true, filled);
  Spend(WorkOf(placed));
  gathered_.Add(placed);
}

void Player::Stroke(const TPath& path) { AddFigures(path, false); }
void Player::Paint(const TPath& path) { AddFigures(path, true); }

void Player::Fill(const TPath& path, const Filling& filling) {
  Spend(WorkOf(path));
  if (filling.style != bsClear) Add(Shape{path.Mapped(ToDrawing()), {}, filling});
}

void Player::Pixel(TPointF at, TColor color) {
  const TPointF corner = ToDrawing()(at);
  Add(Shape{TPath().AddRect({corner.x, corner.y, corner.x + 1, corner.y + 1}), {}, Filling{color}});
}

void Player::MoveTo(TPointF to) {
  now.position = to;
  if (gathering_) gathered_.MoveTo(ToDrawing()(to));
}

// While shapes are gathered, the figure that is open goes on.
void Player::Continue(const TPath& from_position) {
  const TPath placed = from_position.Mapped(ToDrawing());
  now.position = from_position.Steps().back().to;
  if (!gathering_) return AddShape(placed, true, false);
  Spend(WorkOf(placed));
  const std::span<const TPath::Step> steps = placed.Steps();
  if (gathered_.Empty() || gathered_.Steps().back().kind == TPath::Kind::Close) gathered_.MoveTo(steps[0].to);
  for (size_t i = 1; i < steps.size(); ++i) {
    if (steps[i].kind == TPath::Kind::Line) gathered_.LineTo(steps[i].to);
    if (steps[i].kind == TPath::Kind::Curve) gathered_.CurveTo(steps[i - 2].to, steps[i - 1].to, steps[i].to);
  }
}

void Player::LinesTo(std::span<const TPointF> points) {
  TPath path;
  path.MoveTo(now.position);
  for (const TPointF point : points) path.LineTo(point);
  Continue(path);
}

void Player::CurvesTo(std::span<const TPointF> points) {
  TPath path;
  path.MoveTo(now.position);
  for (size_t i = 2; i < points.size(); i += 3) path.CurveTo(points[i - 2], points[i - 1], points[i]);
  Continue(path);
}

void Player::Arc(const TRectF& bounds, TPointF from, TPointF to, ArcKind kind) {
  const auto degrees = [&](TPointF p) {
    const TPointF way = p - bounds.Center();
    return std::atan2(-way.y * std::abs(bounds.Width()), way.x * std::abs(bounds.Height())) * 180 /
           std::numbers::pi;
  };
  const double start = degrees(from);
  double sweep = degrees(to) - start;
  if (sweep <= 0) sweep += 360;
  // The direction is meant as it is seen, however the axes run.
  const TPointF scale = PageScale();
  if (now.clockwise != (scale.x * scale.y < 0) && sweep < 360) sweep -= 360;
  switch (kind) {
    case ArcKind::Open: return Stroke(TPath().ArcTo(bounds, start, sweep));
    case ArcKind::Chord: return Paint(TPath().ArcTo(bounds, start, sweep).Close());
    case ArcKind::Pie: return Paint(TPath().AddPie(bounds, start, sweep));
    case ArcKind::FromPosition: return Continue(TPath().MoveTo(now.position).ArcTo(bounds, start, sweep));
  }
}

void Player::BeginPath() {
  gathered_ = {};
  gathering_ = true;
}

void Player::PaintGathered(bool stroked, bool filled) {
  if (filled) gathered_.Close();
  AddShape(std::exchange(gathered_, {}), stroked, filled);
}

// ---- Clipping ----

void Player::ClipToGathered(int mode) {
  gathered_.Winding = now.winding;
  Clip(std::exchange(gathered_, {}), mode);
}

void Player::ClipToRect(const TRectF& rect, int mode) { Clip(TPath().AddRect(rect).Mapped(ToDrawing()), mode); }
void Player::ClipToDevicePath(const TPath& path, int mode) { Clip(path.Mapped(device_to_drawing_), mode); }

void Player::Clip(TPath placed, int mode) {
  // A union cannot be said in paths that narrow each other. Showing too much does least harm.
  if (mode == kClipOr || mode == kClipXor) return now.clip.reset();
  if (mode == kClipWithout) {
    placed.AddRect({-1, -1, drawing_.width + 1, drawing_.height + 1});
    placed.Winding = false;
  }
  ClipPaths paths = now.clip && mode != kClipCopy ? *now.clip : ClipPaths();
  if (!paths.empty() && paths.back()->IsRect() && placed.IsRect()) {
    placed = TPath().AddRect(Overlap(paths.back()->Bounds(), placed.Bounds()));
    paths.pop_back();
  }
  if (paths.size() == kMostClipPaths) return;
  Spend(kItemWork + WorkOf(placed));
  paths.push_back(std::make_shared<TPath>(std::move(placed)));
  now.clip = std::make_shared<ClipPaths>(std::move(paths));
}

}  // namespace quillbox::metafile
