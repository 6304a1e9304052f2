#include "charting/engine/panel/wall.h"

#include "charting/engine/panel/chart.h"

namespace quillbox::chart {

CHART_TABLE(TChartWall, TPersistent, PUBLISH(Visible), PUBLISH(Color), PUBLISH(Size), PUBLISH(Transparent),
            PUBLISH(Dark3D), PUBLISH_PART(Pen), PUBLISH_PART(Brush), PUBLISH_PART(Gradient))

TChartWall::TChartWall(TCustomChart* chart, Side side) : TChartPart(chart), chart_(chart), side_(side) {
  SetVisible(side != Side::Right);
  if (side == Side::Back) SetColor(clWhite);
}

bool TChartWall::HidesPoints(const Projection& view) const {
  if (side_ == Side::Bottom) return view.Eye().y > view.Plot().bottom;
  return side_ == Side::Right && (view.Eye().x > view.Plot().right || view.SeesLeftFromOutside());
}

void TChartWall::Draw(Stage& stage) const {
  constexpr int kShiningThrough = 70;
  constexpr double kContrast = 0.3;  // labels must stay readable in front of it
  if (!GetVisible() || (!stage.Is3D() && side_ != Side::Back)) return;
  const Projection& view = stage.view;
  const Rect& plot = view.Plot();
  const double size = GetSize();
  const TColor color = side_ == Side::Back ? chart_->GroundShown(GetColor()) : GetColor();
  Material material{GetTransparent() ? Fill() : Gradient().Or(Brush().ToFill(color)), Pen().ToStroke(kFrameColor),
                    GetDark3D() && size > 0, kContrast};
  if (stage.Is3D() && HidesPoints(view)) material.fill.opacity = kShiningThrough;
  const Slab through{0, view.Depth()};
  if (side_ == Side::Back) {
    const Slab behind = view.FarZ() > 0 || !stage.Is3D() ? Slab{view.Depth(), view.Depth() + size} : Slab{-size, 0};
    return stage.Box(plot, behind, material);
  }
  const bool on_left = (side_ == Side::Left) != view.SeesLeftFromOutside();
  Rect front{plot.left, plot.bottom, plot.right, plot.bottom + size};
  if (side_ != Side::Bottom)
    front = on_left ? Rect{plot.left - size, plot.top, plot.left, plot.bottom}
                    : Rect{plot.right, plot.top, plot.right + size, plot.bottom};
  stage.Box(front, through, material);
}

}  // namespace quillbox::chart
