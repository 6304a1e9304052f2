#include "charting/engine/drawing/hatching.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace quillbox::chart {
namespace {

constexpr double kSpacing = 8;  // along an axis of the canvas, as on the screen

using Corners = std::vector<TPointF>;

TPointF OnCurve(TPointF a, TPointF b, TPointF c, TPointF d, double t) {
  const double s = 1 - t;
  return a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t);
}

std::vector<Corners> FiguresOf(const TPath& shape) {
  constexpr int kPiecesOfCurve = 16;
  std::vector<Corners> figures;
  const std::span<const TPath::Step> steps = shape.Steps();
  for (size_t i = 0; i < steps.size(); ++i) {
    const TPointF to = steps[i].to;
    if (steps[i].kind == TPath::Kind::Move || figures.empty()) figures.emplace_back();
    if (steps[i].kind == TPath::Kind::Move || steps[i].kind == TPath::Kind::Line) figures.back().push_back(to);
    if (steps[i].kind != TPath::Kind::Curve) continue;
    const TPointF from = figures.back().back();
    for (int piece = 1; piece <= kPiecesOfCurve; ++piece)
      figures.back().push_back(OnCurve(from, steps[i - 2].to, steps[i - 1].to, to, 1.0 * piece / kPiecesOfCurve));
  }
  return figures;
}

// Parallel lines across * x + down * y = 0, kSpacing, 2 * kSpacing and so on.
struct Family {
  double across, down;

  double Level(TPointF p) const { return (across * p.x + down * p.y) / kSpacing; }

  // Each line enters the shape and leaves it in turn.
  void AddTo(TPath& lines, const std::vector<Corners>& figures, const TRectF& visible) const {
    double lowest = Level({visible.left, visible.top}), highest = lowest;
    for (const TPointF corner :
         {TPointF{visible.right, visible.top}, {visible.left, visible.bottom}, {visible.right, visible.bottom}}) {
      lowest = std::min(lowest, Level(corner));
      highest = std::max(highest, Level(corner));
    }
    std::map<double, Corners> crossings;
    for (const Corners& corners : figures) {
      for (size_t i = 0; i < corners.size(); ++i) {
        const TPointF a = corners[i], b = corners[(i + 1) % corners.size()];
        const double from = std::min(Level(a), Level(b)), to = std::max(Level(a), Level(b));
        for (double line = std::ceil(std::max(from, lowest)); line < to && line <= highest; ++line)
          crossings[line].push_back(a + (b - a) * ((line - Level(a)) / (Level(b) - Level(a))));
      }
    }
    for (auto& [line, points] : crossings) {
      std::sort(points.begin(), points.end(),
                [](TPointF a, TPointF b) { return std::pair(a.x, a.y) < std::pair(b.x, b.y); });
      for (size_t i = 1; i < points.size(); i += 2) lines.MoveTo(points[i - 1]).LineTo(points[i]);
    }
  }
};

}  // namespace

TPath HatchLines(const TPath& shape, TBrushStyle hatch, const TRectF& visible) {
  TPath lines;
  const std::vector<Corners> figures = FiguresOf(shape);
  const auto add = [&](std::initializer_list<TBrushStyle> hatches, const Family& family) {
    if (std::find(hatches.begin(), hatches.end(), hatch) != hatches.end()) family.AddTo(lines, figures, visible);
  };
  add({bsHorizontal, bsCross}, {0, 1});
  add({bsVertical, bsCross}, {1, 0});
  add({bsFDiagonal, bsDiagCross}, {1, -1});
  add({bsBDiagonal, bsDiagCross}, {1, 1});
  return lines;
}

}  // namespace quillbox::chart
