#include "charting/engine/series/bar_series.h"

#include <set>

#include "charting/engine/panel/axis_panel.h"

namespace quillbox::chart {

CHART_TABLE(TCustomBarSeries, TChartSeries,
            PUBLISH_ENUM(BarStyle, "bsRectangle", "bsPyramid", "bsInvPyramid", "bsCylinder", "bsEllipse", "bsArrow",
                         "bsRectGradient", "bsCone"),
            PUBLISH(BarWidthPercent), PUBLISH(OffsetPercent), PUBLISH_PART(Gradient), PUBLISH(Dark3D),
            PUBLISH(SideMargins), PUBLISH(AutoMarkPosition), PUBLISH(StackGroup), PUBLISH(UseYOrigin),
            PUBLISH(YOrigin), PUBLISH_ENUM(MultiBar, "mbNone", "mbSide", "mbStacked", "mbStacked100", "mbSideAll"))
CHART_TABLE(TBarSeries, TCustomBarSeries)
CHART_TABLE(THorizBarSeries, TCustomBarSeries)

void TCustomBarSeries::SetMultiBar(TMultiBar multi) {
  const bool alone = !GetParentChart() || GetParentChart()->IsLoading();
  for (TChartSeries* series : alone ? std::vector<TChartSeries*>{this} : GetParentChart()->SeriesList())
    if (&series->Class() == &Class() &&
        std::exchange(static_cast<TCustomBarSeries*>(series)->multi_bar_, multi) != multi)
      Changed();
}

bool TCustomBarSeries::SharesLayerWith(const TChartSeries& other) const {
  return multi_bar_ != TMultiBar::None && &other.Class() == &Class() &&
         static_cast<const TCustomBarSeries&>(other).multi_bar_ == multi_bar_;
}

std::vector<TCustomBarSeries*> TCustomBarSeries::Row() const {
  std::vector<TCustomBarSeries*> row;
  for (TChartSeries* peer : ActivePeers())
    if (peer == this || SharesLayerWith(*peer)) row.push_back(static_cast<TCustomBarSeries*>(peer));
  return row;
}

double TCustomBarSeries::SlotWidth() const {
  if (GetCount() > 1) return SmallestGap(SecondaryValueList());
  for (const TCustomBarSeries* peer : Row())
    if (peer->GetCount() > 1) return SmallestGap(peer->SecondaryValueList());
  return 1;
}

double TCustomBarSeries::SecondaryShift() const {
  double shift = 0;
  for (const TCustomBarSeries* peer : multi_bar_ == TMultiBar::SideAll ? Row() : std::vector<TCustomBarSeries*>()) {
    if (peer == this) break;
    const TChartValueList& places = peer->SecondaryValueList();
    if (peer->GetCount() > 0) shift += places.MaxValue() - places.MinValue() + peer->SlotWidth();
  }
  return shift;
}

Stack TCustomBarSeries::MakeStack() const {
  if (!IsStacked()) return Stack(*this);
  std::vector<TChartSeries*> group;
  for (TCustomBarSeries* peer : Row())
    if (peer->GetStackGroup() == GetStackGroup()) group.push_back(peer);
  return {*this, group, multi_bar_ == TMultiBar::Stacked100, Stack::Signs::Apart};
}

Extent TCustomBarSeries::ExtentOn(Direction direction) const {
  Extent extent =
      direction == MainDirection() && IsStacked() ? MakeStack().Range() : TChartSeries::ExtentOn(direction);
  if (extent.Empty()) return extent;
  if (direction == MainDirection()) {
    const double origin = IsStacked() ? 0 : GetYOrigin();
    if (GetUseYOrigin() && (origin > 0 || !AxisFor(direction).GetLogarithmic())) extent.Include(origin, true);
    return extent;
  }
  const double shift = SecondaryShift();
  // They share the axis: margins that one does without would stay for the others' sake.
  const std::vector<TChartSeries*> peers = ActivePeers();
  const bool margins = std::all_of(peers.begin(), peers.end(), [](const TChartSeries* peer) {
    return static_cast<const TCustomBarSeries*>(peer)->GetSideMargins();
  });
  const double half = SlotWidth() * (margins ? 0.55 : GetBarWidthPercent() / 200.0);
  return Extent{extent.min + shift, extent.max + shift}.Widened(half, true);
}

Insets TCustomBarSeries::Room() const {
  const Insets marks = TChartSeries::Room();
  const bool negative = MainValueList().MinValue() < GetYOrigin();
  if (IsHorizontal()) return {negative ? marks.right : 0, 0, marks.right, 0};
  return {0, marks.top, 0, negative ? marks.top : 0};
}

void TCustomBarSeries::Prepare(const Projection& view) {
  stack_ = MakeStack();
  shift_ = SecondaryShift();
  // Bars beside each other, or stacks beside each other, share the width of one.
  std::set<int> groups;
  int places = 1, place = 0;
  const std::vector<TCustomBarSeries*> row = Row();
  for (const TCustomBarSeries* peer : row) groups.insert(peer->GetStackGroup());
  if (multi_bar_ == TMultiBar::Side) {
    places = static_cast<int>(row.size());
    place = static_cast<int>(std::find(row.begin(), row.end(), this) - row.begin());
  } else if (IsStacked()) {
    places = static_cast<int>(groups.size());
    place = static_cast<int>(std::distance(groups.begin(), groups.find(GetStackGroup())));
  }
  const double first = SecondaryValueList().MinValue();
  const double slot = Pixel(SecondaryDirection(), first + SlotWidth()) - Pixel(SecondaryDirection(), first);
  width_ = slot * GetBarWidthPercent() / 100 / places;
  offset_ = width_ * (place - (places - 1) / 2.0 + GetOffsetPercent() / 100.0);
}

double TCustomBarSeries::FootValue(int index) const {
  if (stack_.Stacked()) return stack_.Base(index);
  return GetUseYOrigin() ? GetYOrigin() : AxisFor(MainDirection()).CurrentScale().Low();
}

// A bar is cut off at the ends of its axis, so that it stays a solid within the box.
TCustomBarSeries::Bar TCustomBarSeries::BarOf(int index) const {
  const double middle = Pixel(SecondaryDirection(), SecondaryValueList()[index] + shift_) + offset_;
  const AxisScale& scale = AxisFor(MainDirection()).CurrentScale();
  const double low = std::min(scale.LowPixel(), scale.HighPixel()),
               high = std::max(scale.LowPixel(), scale.HighPixel());
  const auto pixel = [&](double value) {
    return GetParentChart()->GetClipPoints() ? std::clamp(scale.ToPixel(value), low, high) : scale.ToPixel(value);
  };
  return {middle - width_ / 2, middle + width_ / 2, pixel(FootValue(index)), pixel(stack_.Top(index))};
}

Point3 TCustomBarSeries::PlaceOf(int index) const {
  const Bar bar = BarOf(index);
  return AtDepth(Oriented(bar.Middle(), bar.end), Layer().Middle());
}

std::optional<TChartSeries::MarkAnchor> TCustomBarSeries::AnchorOf(int index, const Projection& view) const {
  std::optional<MarkAnchor> anchor = TChartSeries::AnchorOf(index, view);
  if (!anchor) return anchor;
  const Bar bar = BarOf(index);
  if (bar.end != bar.foot) anchor->outward = Oriented(0, bar.end > bar.foot ? 1 : -1);
  anchor->freedom = GetAutoMarkPosition() ? MarkAnchor::Freedom::Outward : MarkAnchor::Freedom::None;
  if (IsStacked())
    anchor = {view.Project(AtDepth(RectOf(bar).Centre(), FaceZ(view))), {}, 0, MarkAnchor::Freedom::None};
  return anchor;
}

std::vector<Point> TCustomBarSeries::OutlineOf(const Bar& bar) const {
  const Rect rect = RectOf(bar);
  const Point foot = Oriented(bar.Middle(), bar.foot), end = Oriented(bar.Middle(), bar.end);
  const double width = std::abs(bar.far - bar.near);
  switch (GetBarStyle()) {
    case TBarStyle::Pyramid:
    case TBarStyle::Cone: return {Oriented(bar.near, bar.foot), end, Oriented(bar.far, bar.foot)};
    case TBarStyle::InvPyramid: return {Oriented(bar.near, bar.end), foot, Oriented(bar.far, bar.end)};
    case TBarStyle::Ellipse: return ArcPoints(rect.Centre(), {rect.Width() / 2, rect.Height() / 2}, 0, 360);
    case TBarStyle::Arrow: return ArrowOutline(foot, end, width, width * 0.6, width / 2);
    default: return rect.Corners();
  }
}

// Pyramids, cylinders and cones: a ring at the foot and one at the end.
void TCustomBarSeries::DrawRound(Stage& stage, const Bar& bar, const Material& material) const {
  const TBarStyle style = GetBarStyle();
  const bool smooth = style == TBarStyle::Cylinder || style == TBarStyle::Cone;
  const int corners = smooth ? 28 : 4;
  const double reach = smooth ? 1 : std::numbers::sqrt2;
  const auto ring = [&](double level, double share) {
    const Size radii((bar.far - bar.near) / 2 * share * reach, Layer().Thickness() / 2 * share * reach);
    std::vector<Point3> points;
    for (int i = 0; i < corners; ++i) {
      const Point p = OnEllipse({bar.Middle(), Layer().Middle()}, radii, 45 + 360.0 * i / corners);
      points.push_back(AtDepth(Oriented(p.x, level), p.y));
    }
    return points;
  };
  const bool pointed = style == TBarStyle::Pyramid || style == TBarStyle::Cone;
  stage.Frustum(ring(bar.foot, style == TBarStyle::InvPyramid ? 0 : 1), ring(bar.end, pointed ? 0 : 1), material,
                smooth);
}

void TCustomBarSeries::DrawBar(Stage& stage, int index, const Bar& bar) const {
  constexpr double kNarrowestOutlined = 3;
  Material material = MaterialOf(index, GetDark3D());
  const TBarStyle style = GetBarStyle();
  const TColor color = material.fill.color;
  if (std::abs(bar.far - bar.near) < kNarrowestOutlined && Pen().GetColor() == clDefault)
    material.edge.color = color;
  if (style == TBarStyle::RectGradient)
    material.fill.gradient = {Gradient().GetDirection(), Gradient().GetStartColor(), Gradient().GetMidColor(),
                              color};
  if (style == TBarStyle::Cylinder || style == TBarStyle::Cone) {
    if (stage.Is3D()) return DrawRound(stage, bar, material);
    if (material.fill.Plain())
      material.fill.gradient = {IsHorizontal() ? gdTopBottom : gdLeftRight, Darker(color, 0.1), Lighter(color, 0.4),
                                Darker(color, 0.25)};
  }
  if (stage.Is3D() && (style == TBarStyle::Pyramid || style == TBarStyle::InvPyramid))
    return DrawRound(stage, bar, material);
  if (style == TBarStyle::Rectangle || style == TBarStyle::RectGradient || style == TBarStyle::Cylinder)
    stage.Box(RectOf(bar), Layer(), material);
  else
    stage.Prism(OutlineOf(bar), Layer(), material);
}

void TCustomBarSeries::Draw(Stage& stage) const {
  for (int i = FirstOnPage(), end = EndOnPage(); i < end; ++i) {
    if (!IsDrawn(i)) continue;
    const Bar bar = BarOf(i);
    const Rect rect = RectOf(bar);
    const Point3 centre = AtDepth(rect.Centre(), Layer().Middle());
    if (stage.Is3D() ? !InsideBox(centre, stage.view)
                     : GetParentChart()->GetClipPoints() && !rect.Grown(1).Overlaps(stage.view.Plot()))
      continue;
    // Level bars lie in rows above each other, so their height decides before their length does.
    const Point3 order =
        IsHorizontal() ? Point3{stage.view.Plot().Centre().x,
                                centre.y - centre.x * 1e-6 * (stage.view.SeesLeftFromOutside() ? -1 : 1), centre.z}
                       : centre;
    stage.Place(order, i, [this, &stage, i, bar] { DrawBar(stage, i, bar); });
  }
}

}  // namespace quillbox::chart
