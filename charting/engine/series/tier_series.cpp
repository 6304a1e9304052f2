#include "charting/engine/series/tier_series.h"

#include "charting/engine/panel/axis_panel.h"

namespace quillbox::chart {

CHART_TABLE(TCustomTierSeries, TChartSeries)
CHART_TABLE(TPyramidSeries, TCustomTierSeries, PUBLISH(SizePercent))
CHART_TABLE(TFunnelSeries, TCustomTierSeries, PUBLISH_PART(OpportunityValues), PUBLISH_PART(LinesPen),
            PUBLISH(AboveColor), PUBLISH(WithinColor), PUBLISH(BelowColor), PUBLISH(DifferenceLimit))

TCustomTierSeries::TCustomTierSeries(TComponent* owner) : TChartSeries(owner) { Pen().SetColor(clWhite); }

void TCustomTierSeries::Prepare(const Projection& view) {
  const TCustomAxisPanel& chart = *GetParentChart();
  const TView3DOptions& options = chart.View3DOptions();
  const Rect share = OwnShareOf(view.Plot());
  Rect room = share.Without({0, 0, 0, CaptionHeight()});
  caption_ = {share.left, room.bottom, share.right, share.bottom};
  room = room.Without({0, 0, std::min(LargestMark().width, room.Width() / 4), 0});
  const double deepest = std::min(room.Width(), room.Height()) * 0.7;
  const double depth = GetDepth() < 0 ? deepest * std::sqrt(chart.GetChart3DPercent() / 100.0)
                                      : std::min<double>(GetDepth(), deepest);
  if (chart.GetView3D() && options.GetOrthogonal()) {
    const Point shift = Projection::OrthogonalShift(depth, options);
    room = room.Without({0, -shift.y, shift.x, 0});
  }
  own_view_ = chart.GetView3D() ? Projection(room, depth, options) : Projection(room);
  tiers_ = Tiers();
}

Point3 TCustomTierSeries::Edge(double height, double width, double side) const {
  const Rect& room = own_view_.Plot();
  return {room.Centre().x + side * width * room.Width() / 2, room.top + height * room.Height(),
          own_view_.Depth() / 2};
}

void TCustomTierSeries::DrawTier(Stage& stage, const Tier& tier) const {
  const Material material = MaterialOf(tier.index);
  if (!stage.Is3D()) {
    const Point corners[] = {Edge(tier.top, tier.top_width, -1).Flat(), Edge(tier.top, tier.top_width, 1).Flat(),
                             Edge(tier.bottom, tier.bottom_width, 1).Flat(),
                             Edge(tier.bottom, tier.bottom_width, -1).Flat()};
    return stage.painter.Polygon(corners, material.fill, material.edge);
  }
  const int corners = IsRound() ? 48 : 4;
  const auto ring = [&](double height, double width) {
    const Point3 centre = Edge(height, 0, 0);
    const double reach = width / 2 * (IsRound() ? 1 : std::numbers::sqrt2);
    std::vector<Point3> points;
    for (int i = 0; i < corners; ++i) {
      const Point p =
          OnEllipse({}, {own_view_.Plot().Width() * reach, own_view_.Depth() * reach}, 45 + 360.0 * i / corners);
      points.push_back(centre + Point3{p.x, 0, p.y});
    }
    return points;
  };
  stage.Frustum(ring(tier.bottom, tier.bottom_width), ring(tier.top, tier.top_width), material, IsRound());
}

void TCustomTierSeries::Draw(Stage& stage) const {
  DrawCaption(stage.painter, caption_);
  std::vector<Tier> order = tiers_;
  const auto from_eye = [this](const Tier& tier) {
    return Bounded(std::abs(Edge(tier.top, 0, 0).y - own_view_.Eye().y) - std::abs(own_view_.Eye().y));
  };
  std::stable_sort(order.begin(), order.end(),
                   [&](const Tier& a, const Tier& b) { return from_eye(a) > from_eye(b); });
  for (const Tier& tier : order)
    stage.Place({}, tier.index, [this, &stage, tier] {
      Stage own(stage.painter, own_view_);
      DrawTier(own, tier);
      DrawOverTier(own, tier);
    });
}

std::optional<TChartSeries::MarkAnchor> TCustomTierSeries::AnchorOf(int index, const Projection& view) const {
  const auto tier =
      std::lower_bound(tiers_.begin(), tiers_.end(), index, [](const Tier& t, int i) { return t.index < i; });
  if (tier == tiers_.end() || tier->index != index) return std::nullopt;
  const Point3 side = Edge((tier->top + tier->bottom) / 2, (tier->top_width + tier->bottom_width) / 2, 1);
  return MarkAnchor{own_view_.Project(side), {1, 0}, 0, MarkAnchor::Freedom::Outward};
}

TPyramidSeries::TPyramidSeries(TComponent* owner) : TCustomTierSeries(owner) { SetColorEachPoint(true); }

std::vector<TCustomTierSeries::Tier> TPyramidSeries::Tiers() const {
  double total = 0;
  for (int i = 0; i < GetCount(); ++i)
    if (IsDrawn(i)) total += std::abs(YValues()[i]);
  std::vector<Tier> tiers;
  const double size = GetSizePercent() / 100.0;
  double bottom = 1;
  for (int i = 0; i < GetCount() && total > 0; ++i) {
    if (!IsDrawn(i)) continue;
    const double top = std::max(0.0, bottom - std::abs(YValues()[i]) / total);
    tiers.push_back({i, top, bottom, top * size, bottom * size});
    bottom = top;
  }
  return tiers;
}

TFunnelSeries::TFunnelSeries(TComponent* owner) : TCustomTierSeries(owner) { YValues().SetName("Quota"); }

int TFunnelSeries::AddSegment(double quota, double opportunity, const std::string& label, TColor color) {
  OpportunityValues().PendingValue = opportunity;
  return Add(quota, label, color);
}

TColor TFunnelSeries::GetValueColor(int index) const {
  if (StoredColor(index) != clDefault || GetColorEachPoint()) return TCustomTierSeries::GetValueColor(index);
  const double quota = YValues().GetValue(index), reached = OpportunityValues()[index];
  if (reached >= quota) return GetAboveColor();
  return reached >= quota * (1 - GetDifferenceLimit() / 100) ? GetWithinColor() : GetBelowColor();
}

std::vector<TCustomTierSeries::Tier> TFunnelSeries::Tiers() const {
  constexpr double kSpout = 0.6;  // of the last tier's width
  std::vector<Tier> tiers;
  const double widest = YValues().MaxValue();
  for (int i = 0; i < GetCount() && widest > 0; ++i) {
    if (!IsDrawn(i)) continue;
    const double width = std::max(0.0, YValues()[i]) / widest;
    if (!tiers.empty()) tiers.back().bottom_width = width;
    tiers.push_back({i, 1.0 * i / GetCount(), (i + 1.0) / GetCount(), width, width * kSpout});
  }
  return tiers;
}

void TFunnelSeries::DrawOverTier(Stage& stage, const Tier& tier) const {
  const double reached = OpportunityValues()[tier.index] / YValues()[tier.index];
  const double width = (tier.top_width + tier.bottom_width) / 2, height = (tier.top + tier.bottom) / 2;
  const double share = reached > 0 ? std::min(reached, 1.0) * 0.9 : 0;
  const Rect& room = stage.view.Plot();
  const double narrowing = (tier.top_width - tier.bottom_width) / ((tier.bottom - tier.top) * room.Height());
  std::vector<Point> line;
  for (const Point p : ArcPoints({}, {1, 1}, std::acos(share) * 180 / kPi, 180 - std::acos(share) * 180 / kPi)) {
    const double towards_viewer = stage.view.NearZ() > 0 ? -p.y : p.y;
    const Point3 place = Edge(height, width, p.x) + Point3{0, 0, towards_viewer * width * stage.view.Depth() / 2};
    const Point3 outward{2 * p.x / room.Width(), narrowing, 2 * towards_viewer / std::max(1.0, stage.view.Depth())};
    if (!stage.Is3D() || stage.view.Faces(place, outward)) line.push_back(stage.Project(place));
  }
  stage.painter.Polyline(line, LinesPen().ToStroke());
}

void TFunnelSeries::AddSampleValues(int count, RandomGenerator& random) {
  static constexpr const char* kStages[] = {"Invited", "Opened", "Started", "Finished", "Coded"};
  static constexpr double kReached[] = {1.05, 0.85, 0.5};
  for (int i = 0; i < count; ++i) {
    const double quota = std::round(400 * std::pow(0.68, 5.0 * i / count)) + random.Next(10);
    AddSegment(quota, std::round(quota * kReached[i % std::size(kReached)]), kStages[i % std::size(kStages)]);
  }
}

}  // namespace quillbox::chart
