#include "charting/engine/axes/axis_view.h"

namespace quillbox::chart {
namespace {

constexpr double kLabelGap = 3, kTitleGap = 6;

// In a turned box the upright axes stand on the side of the left wall, wherever that has gone.
bool OnRightSide(const TChartAxis& axis, const Projection& view) {
  return (axis.GetOtherSide() || axis.IsDepthAxis()) != (view.IsTurned() && view.SeesLeftFromOutside());
}

// At the end that is farther away. An axis that is seen from its end shows hardly more than one label.
double Foreshortening(const TChartAxis& axis, const Projection& view) {
  constexpr double kStretch = 0.1, kLeast = 0.02;
  const AxisScale& scale = axis.CurrentScale();
  const double low = scale.LowPixel(), high = scale.HighPixel(), stretch = (high - low) * kStretch;
  if (!view.Is3D() || stretch == 0) return 1;
  const auto seen = [&](double from, double to) {
    const Point a = view.Project(AxisView::OnLine(axis, view, from)),
                b = view.Project(AxisView::OnLine(axis, view, to));
    return (b - a).Length() / std::abs(stretch);
  };
  return std::max(kLeast, std::min(seen(low, low + stretch), seen(high - stretch, high)));
}

}  // namespace

AxisView::AxisView(const TChartAxis& axis, const Projection& view, double most_thickness, double wall)
    : axis_(&axis),
      plot_(view.Plot()),
      wall_(wall),
      style_(axis.LabelsFont().ToStyle(view.TextScale())),
      title_style_(axis.Title().Font().ToStyle(view.TextScale())),
      labels_(ChooseLabels(axis, style_, most_thickness, Foreshortening(axis, view))) {
  style_ = style_.Scaled(labels_.text_scale);
}

Size AxisView::MissingRoom() const {
  return Level() ? Size(labels_.missing_length, 0) : Size(0, axis_->IsDepthAxis() ? 0 : labels_.missing_length);
}

bool AxisView::HasTitle() const { return axis_->Title().GetVisible() && !axis_->Title().GetCaption().empty(); }

double AxisView::LabelsThickness(Point outward) const {
  const double needed = std::abs(outward.x) * labels_.largest.width + std::abs(outward.y) * labels_.largest.height;
  return axis_->GetTickLength() + (axis_->GetLabelsSize() > 0 ? axis_->GetLabelsSize()
                                   : needed > 0               ? kLabelGap + needed
                                                              : 0);
}

double AxisView::TitleThickness() const {
  if (!HasTitle()) return 0;
  const TChartAxisTitle& title = axis_->Title();
  return kTitleGap + axis_->GetTitleSize() +
         Across(title_style_.Measure(title.GetCaption()).Turned(title.GetAngle()));
}

Insets AxisView::Room() const {
  const double inward = axis_->GetPositionPercent() / 100 * (Level() ? plot_.Height() : plot_.Width());
  const Projection flat(plot_);
  const double thickness = std::max(0.0, wall_ + LabelsThickness(Outward(flat)) + TitleThickness() - inward);
  Insets room;
  if (axis_->IsDepthAxis()) return {0, 0, thickness, labels_.largest.height};
  if (Level())
    (axis_->GetOtherSide() ? room.top : room.bottom) = thickness;
  else
    (axis_->GetOtherSide() ? room.right : room.left) = thickness;
  // The first and the last label may reach beyond the ends.
  for (const AxisLabel& label : labels_.labels) {
    const Rect box = Rect::Around(LabelCentre(label, Anchor(flat, label.pixel), Outward(flat)),
                                  label.size.Turned(labels_.angle));
    room.Include(Level() ? Insets{plot_.left - box.left, 0, box.right - plot_.right, 0}
                         : Insets{0, plot_.top - box.top, 0, box.bottom - plot_.bottom});
  }
  return room;
}

Point3 AxisView::OnLine(const TChartAxis& axis, const Projection& view, double pixel) {
  const Rect& plot = view.Plot();
  const double inward = axis.GetPositionPercent() / 100;
  const double z = axis.GetOtherSide() ? view.FarZ() : view.NearZ();
  if (axis.IsDepthAxis()) return {OnRightSide(axis, view) ? plot.right : plot.left, plot.bottom, pixel};
  if (axis.GetHorizontal())
    return {pixel, axis.GetOtherSide() ? plot.top + inward * plot.Height() : plot.bottom - inward * plot.Height(),
            z};
  return {OnRightSide(axis, view) ? plot.right - inward * plot.Width() : plot.left + inward * plot.Width(), pixel,
          z};
}

// At right angles to an axis that runs across the picture at a slant, and away from the box.
std::optional<Point> AxisView::SlantedOutward(const Projection& view) const {
  const Point3 from = OnLine(*axis_, view, Level() ? plot_.left : 0);
  const Point3 to = OnLine(*axis_, view, Level() ? plot_.right : view.Depth());
  const Point along = view.Project(to) - view.Project(from);
  if (along.Length() < 1) return std::nullopt;
  const Point3 middle = (from + to) * 0.5;
  const double down = axis_->GetOtherSide() ? -1 : 1;
  const Point3 away =
      Level() ? Point3{0, down, middle.z > 0 ? 1.0 : -1.0} : Point3{OnRightSide(*axis_, view) ? 1.0 : -1.0, 1, 0};
  const Point seen = view.Project(middle + away) - view.Project(middle), across = along.Unit().Across();
  return across * (across.x * seen.x + across.y * seen.y >= 0 ? 1 : -1);
}

Point AxisView::Outward(const Projection& view) const {
  if (view.IsTurned() && axis_->GetDirection() != Direction::Y)
    if (const std::optional<Point> outward = SlantedOutward(view)) return *outward;
  if (Level()) return {0, axis_->GetOtherSide() ? -1 : 1};
  const double side = OnRightSide(*axis_, view) ? 1 : -1;
  const Point3 foot = OnLine(*axis_, view, axis_->IsDepthAxis() ? 0 : plot_.bottom);
  return {view.Project(foot + Point3{side, 0, 0}).x >= view.Project(foot).x ? 1 : -1, 0};
}

// On the outer edge of the wall.
Point AxisView::Anchor(const Projection& view, double pixel) const {
  Point3 p = OnLine(*axis_, view, pixel);
  if (Level() || axis_->IsDepthAxis())
    p.y += axis_->GetOtherSide() ? -wall_ : wall_;
  else
    p.x += OnRightSide(*axis_, view) ? wall_ : -wall_;
  return view.Project(p);
}

Point AxisView::LabelCentre(const AxisLabel& label, Point from, Point outward) const {
  const Size size = label.size.Turned(labels_.angle);
  double distance = axis_->GetTickLength() + kLabelGap;
  if (!Level() && axis_->GetLabelsAlign() == TAxisLabelAlign::Opposite)
    distance += labels_.largest.width - size.width;
  // The steeper the axis is seen, the more a label goes beside its tick rather than below it.
  const auto side = [](double way) { return std::clamp(2 * way, -1.0, 1.0); };
  Point centre =
      from + outward * distance + Point(side(outward.x) * size.width, side(outward.y) * size.height) * 0.5;
  // A slanted label points at its tick with one of its ends.
  if (const Point along = OnEllipse({}, {1, 1}, labels_.angle); Level() && std::abs(along.y) > 0.1)
    centre.x +=
        along.x * label.size.width / 2 * (along.y * outward.y > 0 ? 1 : -1) * (1 - std::abs(side(outward.x)));
  if (axis_->IsDepthAxis() && outward.y == 0) centre.y += size.height / 3;
  return centre;
}

void AxisView::DrawGridLine(Stage& stage, double pixel, const Stroke& stroke) const {
  const Projection& view = stage.view;
  const double wall_x = view.IsTurned() && view.SeesLeftFromOutside() ? plot_.right : plot_.left;
  const double near = view.NearZ(), far = view.FarZ();
  if (axis_->IsDepthAxis()) {
    stage.Line({plot_.left, plot_.bottom, pixel}, {plot_.right, plot_.bottom, pixel}, stroke);
    stage.Line({wall_x, plot_.bottom, pixel}, {wall_x, plot_.top, pixel}, stroke);
  } else if (Level()) {
    stage.Line({pixel, plot_.top, far}, {pixel, plot_.bottom, far}, stroke);
    if (stage.Is3D()) stage.Line({pixel, plot_.bottom, far}, {pixel, plot_.bottom, near}, stroke);
  } else {
    stage.Line({plot_.left, pixel, far}, {plot_.right, pixel, far}, stroke);
    if (stage.Is3D()) stage.Line({wall_x, pixel, far}, {wall_x, pixel, near}, stroke);
  }
}

void AxisView::DrawGrid(Stage& stage) const {
  if (const Stroke minor = axis_->MinorGrid().ToStroke(kGridColor); minor.Visible())
    for (const double pixel : labels_.minor_pixels) DrawGridLine(stage, pixel, minor);
  std::vector<double> pixels;
  for (const AxisLabel& label : labels_.labels) pixels.push_back(label.pixel);
  std::sort(pixels.begin(), pixels.end());
  const bool centred = axis_->GetGridCentered();
  for (size_t i = centred ? 1 : 0; i < pixels.size(); ++i)
    DrawGridLine(stage, centred ? (pixels[i - 1] + pixels[i]) / 2 : pixels[i], axis_->Grid().ToStroke(kGridColor));
}

void AxisView::DrawTicks(Stage& stage) const {
  const Point outward = Outward(stage.view);
  const auto tick = [&](double pixel, int length, const TChartPen& pen) {
    const Point from = Anchor(stage.view, pixel);
    if (length != 0) stage.painter.Line(from, from + outward * length, pen.ToStroke());
  };
  for (const double pixel : labels_.minor_pixels) tick(pixel, axis_->GetMinorTickLength(), axis_->MinorTicks());
  for (const AxisLabel& label : labels_.labels) {
    tick(label.pixel, axis_->GetTickLength(), axis_->Ticks());
    tick(label.pixel, -axis_->GetTickInnerLength(), axis_->TicksInner());
  }
}

void AxisView::DrawLabel(Painter& painter, const AxisLabel& label, Point centre) const {
  // The lines of a text end at the axis, or begin there.
  const bool centred = Level() && std::fmod(labels_.angle, 180) == 0, begins = Level() && labels_.angle > 180;
  const TAlignment alignment = centred                           ? taCenter
                               : begins != axis_->GetOtherSide() ? taLeftJustify
                                                                 : taRightJustify;
  if (label.exponent.empty()) return painter.Text(style_, label.text, centre, labels_.angle, alignment);
  const TextStyle small = style_.Scaled(kExponentScale);
  const Point along = OnEllipse({}, {1, 1}, labels_.angle);
  const double raised_width = small.LineWidth(label.exponent);
  painter.Text(style_, label.text, centre - along * (raised_width / 2), labels_.angle);
  painter.Text(
      small, label.exponent,
      centre + along * ((label.size.width - raised_width) / 2) - along.Across() * (style_.LineHeight() / 4),
      labels_.angle);
}

std::vector<AxisView::PlacedLabel> AxisView::PlacedLabels(const Projection& view) const {
  const Point outward = Outward(view);
  std::vector<PlacedLabel> placed;
  std::optional<Rect> last;
  for (const AxisLabel& label : labels_.labels) {
    if (label.text.empty()) continue;
    const Point anchor = Anchor(view, label.pixel);
    const Point centre = LabelCentre(label, anchor, outward);
    // Along an axis that runs at a slant, texts come closer to each other.
    const double letters = 0.8 * label.size.height;
    const Rect box = labels_.angle == 0 ? Rect::Around(centre, label.size).Grown(1, -1)
                                        : Rect::Around(anchor, {letters, letters});
    if (view.Is3D() && last && last->Overlaps(box)) continue;
    last = box;
    placed.push_back({&label, centre});
  }
  return placed;
}

std::vector<Rect> AxisView::LabelBoxes(const Projection& view) const {
  std::vector<Rect> boxes;
  for (const auto& [label, centre] : PlacedLabels(view))
    boxes.push_back(Rect::Around(centre, label->size.Turned(labels_.angle)));
  return boxes;
}

void AxisView::Draw(Stage& stage) const {
  const AxisScale& scale = axis_->CurrentScale();
  const Point from = Anchor(stage.view, scale.LowPixel()), to = Anchor(stage.view, scale.HighPixel());
  stage.painter.Line(from, to, axis_->Axis().ToStroke());
  DrawTicks(stage);
  for (const auto& [label, centre] : PlacedLabels(stage.view)) DrawLabel(stage.painter, *label, centre);
  if (!HasTitle()) return;
  const TChartAxisTitle& title = axis_->Title();
  const double own = Across(title_style_.Measure(title.GetCaption()).Turned(title.GetAngle()));
  const Point outward = Outward(stage.view);
  const Point centre = (from + to) * 0.5 + outward * (LabelsThickness(outward) + TitleThickness() - own / 2);
  stage.painter.Text(title_style_, title.GetCaption(), centre, title.GetAngle());
}

}  // namespace quillbox::chart
