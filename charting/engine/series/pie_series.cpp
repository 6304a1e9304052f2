#include "charting/engine/series/pie_series.h"

#include "charting/engine/panel/axis_panel.h"

namespace quillbox::chart {

CHART_TABLE(TCircledSeries, TChartSeries, PUBLISH(Circled), PUBLISH(RotationAngle), PUBLISH(CustomXRadius),
            PUBLISH(CustomYRadius), PUBLISH(CircleBackColor))
CHART_TABLE(TPieOtherSlice, TPersistent, PUBLISH_ENUM(Style, "poNone", "poBelowPercent", "poBelowValue"),
            PUBLISH(Value), PUBLISH(Text))
CHART_TABLE(TPieSeries, TCircledSeries, PUBLISH(Dark3D), PUBLISH(ExplodeBiggest), PUBLISH(AngleSize),
            PUBLISH(UsePatterns), PUBLISH_PART(OtherSlice), PUBLISH_PART(Shadow))
CHART_TABLE(TDonutSeries, TPieSeries, PUBLISH(DonutPercent))

namespace {
constexpr TColor kOtherColor = RGB(0xB4, 0xB9, 0xBF);
constexpr double kFullExplosion = 0.6;  // of the radius
}  // namespace

// `spread`: how much farther than its radius its parts may reach.
void TCircledSeries::FitDisc(const Rect& room, double thickness_share, double spread) {
  const TCustomAxisPanel& chart = *GetParentChart();
  const TView3DOptions& view = chart.View3DOptions();
  const bool solid = chart.GetView3D();
  const double tilt = !solid                 ? 1
                      : view.GetOrthogonal() ? 0.15 + view.GetOrthoAngle() / 110.0
                                             : 0.4 + 0.6 * std::abs(std::sin(Radians(view.GetElevation() % 360)));
  // Its thickness is given in pixels, or else is a share of its radius.
  const double given = solid ? std::clamp<double>(GetDepth(), 0, std::max(0.0, room.Height() / 2)) : 0;
  const double lift = solid && GetDepth() < 0 ? thickness_share * std::sqrt(chart.GetChart3DPercent() / 15.0) : 0;
  Size radii(std::max(0.0, room.Width() / 2 / spread),
             std::max(0.0, (room.Height() - given) / (2 * spread + lift / tilt)));
  if (GetCircled()) radii.width = std::min(radii.width, radii.height / tilt);
  if (GetCircled()) radii.height = radii.width * tilt;
  if (GetCustomXRadius() > 0) radii.width = GetCustomXRadius();
  if (GetCustomYRadius() > 0) radii.height = GetCustomYRadius();
  const double zoom = solid ? view.GetZoom() / 100.0 : 1;
  disc_.radii = {radii.width * zoom, radii.height * zoom};
  disc_.thickness = std::round(disc_.radii.height / tilt * lift + given * zoom);
  const Point centre =
      room.Centre() + (solid ? Point(view.GetHorizOffset(), view.GetVertOffset() - disc_.thickness / 2) : Point());
  disc_.centre = {std::round(centre.x), std::round(centre.y)};
}

bool TCircledSeries::HasRoomForLabels() const {
  constexpr double kLeastSide = 120;
  const Rect& plot = GetParentChart()->View().Plot();
  return std::min(plot.Width(), plot.Height()) >= kLeastSide;
}

void TCircledSeries::DrawPlate(Painter& painter, std::span<const Point> outline, const Stroke& rim) const {
  const TColor ground = ColorOr(GetCircleBackColor(), clWhite);
  std::vector<Point> solid(outline.begin(), outline.end());
  for (const Point p : outline) solid.push_back(p + Point(0, disc_.thickness));
  if (disc_.thickness > 0) painter.Polygon(ConvexHull(solid), Darker(ground, 0.14), rim);
  painter.Polygon(outline, ground, rim);
}

// A disc is no box, so a solid pointer gets a small view of its own.
void TCircledSeries::DrawPointerAt(Painter& painter, const TSeriesPointer& pointer, Point centre,
                                   TColor color) const {
  const Rect around = Rect::Around(centre, {1, 1});
  const Projection view =
      GetParentChart()->GetView3D() ? Projection(around, 0, TView3DOptions()) : Projection(around);
  Stage stage(painter, view);
  pointer.Draw(stage, AtDepth(centre, 0), color, pointer.HalfSize());
}

TPieSeries::TPieSeries(TComponent* owner) : TCircledSeries(owner) {
  SetColorEachPoint(true);
  Pen().SetColor(clWhite);
  Marks().SetVisible(true);
  Marks().SetTransparent(true);
  Marks().SetArrowLength(8);
}

bool TPieSeries::IsGrouped(int index) const {
  const double value = std::abs(YValues()[index]), limit = OtherSlice().GetValue();
  if (OtherSlice().GetStyle() == TPieOtherStyle::BelowValue) return value < limit;
  return OtherSlice().GetStyle() == TPieOtherStyle::BelowPercent && value * 100 < limit * YValues().TotalAbs();
}

std::vector<TPieSeries::Slice> TPieSeries::Slices() const {
  std::vector<Slice> slices;
  std::optional<Slice> other;
  for (int i = 0; i < GetCount(); ++i) {
    if (!IsDrawn(i)) continue;
    if (!IsGrouped(i)) {
      slices.push_back({i, std::abs(YValues()[i]), false, 0, 0, {}});
      continue;
    }
    if (!other) other = Slice{i, 0, true, 0, 0, {}};
    other->value += std::abs(YValues()[i]);
  }
  if (other) slices.push_back(*other);
  return slices;
}

void TPieSeries::Prepare(const Projection& view) {
  constexpr double kThickness = 0.17, kMostMarkShare = 0.25;
  const Size mark = LargestMark();
  const double arrow = mark.height > 0 ? std::max(0, Marks().GetArrowLength()) + 2 : 2;
  const double caption = CaptionHeight();
  const Rect room = OwnShareOf(view.Plot()).Without({0, 0, 0, caption});
  const double explosion = GetExplodeBiggest() / 100.0 * kFullExplosion;
  FitDisc(room.Grown(-std::min(mark.width + arrow, room.Width() * kMostMarkShare),
                     -std::min(mark.height + arrow, room.Height() * kMostMarkShare)),
          kThickness, 1 + explosion);
  const double foot = disc_.Bounds(1 + explosion).bottom + disc_.thickness + mark.height + arrow;
  caption_ = Rect::At({room.left, std::min(foot, room.bottom)}, {room.Width(), caption});
  slices_ = Slices();
  double total = 0, angle = 90.0 + GetRotationAngle();
  for (const Slice& slice : slices_) total += slice.value;
  if (!(total > 0) || !std::isfinite(total)) return slices_.clear();
  for (Slice& slice : slices_) {
    slice.to = angle;
    slice.from = angle -= slice.value / total * GetAngleSize();
  }
  Slice& biggest = *std::max_element(slices_.begin(), slices_.end(),
                                     [](const Slice& a, const Slice& b) { return a.value < b.value; });
  biggest.shift = disc_.At((biggest.from + biggest.to) / 2, explosion) - disc_.centre;
}

const TPieSeries::Slice* TPieSeries::SliceOf(int index) const {
  if (slices_.empty()) return nullptr;
  if (slices_.back().index == index) return &slices_.back();
  const auto found = std::lower_bound(slices_.begin(), slices_.end() - 1, index,
                                      [](const Slice& slice, int i) { return slice.index < i; });
  return found->index == index ? &*found : nullptr;
}

double TPieSeries::MarkValue(int index) const {
  const Slice* slice = SliceOf(index);
  return slice && slice->grouped ? slice->value : TCircledSeries::MarkValue(index);
}

std::string TPieSeries::MarkLabel(int index) const {
  return index < GetCount() && IsGrouped(index) ? OtherSlice().GetText() : GetPointLabel(index);
}

TColor TPieSeries::ColorOf(const Slice& slice) const {
  return slice.grouped ? kOtherColor : GetValueColor(slice.index);
}

Fill TPieSeries::FillOf(int index, TColor color) const {
  constexpr int kHatches = bsDiagCross - bsHorizontal + 1;
  if (!GetUsePatterns()) return Brush().ToFill(color);
  Fill fill(Lighter(color, 0.75));
  fill.hatch = static_cast<TBrushStyle>(bsHorizontal + std::max(index, 0) % kHatches);
  fill.hatch_color = Darker(color, 0.2);
  return fill;
}

std::vector<Point> TPieSeries::TopOf(const Slice& slice, Point shift) const {
  const Point centre = disc_.centre + slice.shift + shift;
  std::vector<Point> top = ArcPoints(centre, disc_.radii, slice.from, slice.to);
  if (HoleShare() > 0) {
    const std::vector<Point> inner = ArcPoints(centre, disc_.Scaled(HoleShare()), slice.to, slice.from);
    top.insert(top.end(), inner.begin(), inner.end());
  } else if (slice.to - slice.from < 360) {
    top.push_back(centre);
  }
  return top;
}

// Every edge of a top that faces the viewer has a wall below it; the farther walls come first.
void TPieSeries::DrawSides(Stage& stage) const {
  struct Wall {
    Point from, to;
    const Slice* slice;
  };
  std::vector<Wall> walls;
  for (const Slice& slice : slices_) {
    const std::vector<Point> top = TopOf(slice, {});
    for (size_t i = 0; i < top.size(); ++i)
      if (const Point next = top[(i + 1) % top.size()]; next.x > top[i].x) walls.push_back({top[i], next, &slice});
  }
  std::stable_sort(walls.begin(), walls.end(),
                   [](const Wall& a, const Wall& b) { return a.from.y + a.to.y < b.from.y + b.to.y; });
  const Point down(0, disc_.thickness);
  for (const Wall& wall : walls) {
    const double darkness = GetDark3D() ? 0.22 - 0.12 * (wall.to - wall.from).Unit().y : 0;
    const Fill fill = Fill(FillOf(wall.slice->index, ColorOf(*wall.slice)).color).Shaded(darkness);
    stage.Place({}, wall.slice->index, [&stage, wall, down, fill] {
      stage.painter.Polygon(std::array{wall.from, wall.to, wall.to + down, wall.from + down}, fill, {fill.color});
    });
  }
}

void TPieSeries::Draw(Stage& stage) const {
  constexpr double kBackMargin = 1.06;
  const Point fall(Shadow().GetHorizSize(), Shadow().GetVertSize() + disc_.thickness);
  stage.Place({}, -1, [this, &stage, fall] {
    if (stage.painter.Probing()) return;
    stage.painter.Ellipse(disc_.Bounds(kBackMargin).Moved({0, disc_.thickness}),
                          ColorOr(GetCircleBackColor(), clNone), {});
    if (!Shadow().IsVisible()) return;
    for (const Slice& slice : slices_)
      stage.painter.Polygon(TopOf(slice, fall), Shadow().GetColor(), {Shadow().GetColor()});
  });
  DrawCaption(stage.painter, caption_);
  if (disc_.thickness > 0) DrawSides(stage);
  for (const Slice& slice : slices_)
    stage.Place({}, slice.index, [this, &stage, &slice] {
      const TColor color = ColorOf(slice);
      Stroke border = Pen().Around(color);
      if (GetUsePatterns() && border.color == clWhite) border.color = color;  // white would not part pale slices
      stage.painter.Polygon(TopOf(slice, {}), FillOf(slice.index, color), border);
    });
}

std::optional<TChartSeries::MarkAnchor> TPieSeries::AnchorOf(int index, const Projection& view) const {
  const Slice* slice = SliceOf(index);
  if (!slice) return std::nullopt;
  const double middle = (slice->from + slice->to) / 2;
  const Point outward = OnEllipse({}, {1, 1}, middle);
  return MarkAnchor{disc_.At(middle) + slice->shift + Point(0, outward.y > 0 ? disc_.thickness : 0), outward, 0,
                    MarkAnchor::Freedom::Outward};
}

std::vector<TChartSeries::LegendEntry> TPieSeries::LegendEntries(int first, int end) const {
  std::vector<LegendEntry> entries;
  for (const Slice& slice : Slices())
    entries.push_back({slice.index, slice.grouped ? OtherSlice().GetText() : "", ColorOf(slice)});
  return entries;
}

void TPieSeries::DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const {
  painter.Rectangle(rect, FillOf(index, color), {Darker(color, 0.25)});
}

void TPieSeries::AddSampleValues(int count, RandomGenerator& random) {
  static constexpr const char* kTopics[] = {"Family",  "Work",    "Health", "Money",
                                            "Friends", "Leisure", "School", "Travel"};
  for (int i = 0; i < count; ++i) Add(10 + random.Next(40), kTopics[i % std::size(kTopics)]);
}

}  // namespace quillbox::chart
