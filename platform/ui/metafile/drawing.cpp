#include "platform/ui/metafile/drawing.h"

#include <cmath>
#include <numbers>

namespace quillbox::metafile {

std::span<const int> DashPattern(TPenStyle style) {
  static constexpr int dash[] = {6, 3}, dot[] = {2, 2}, dash_dot[] = {6, 3, 2, 3},
                       dash_dot_dot[] = {6, 3, 2, 3, 2, 3}, small_dots[] = {1, 1};
  switch (style) {
    case psDash: return dash;
    case psDot: return dot;
    case psDashDot: return dash_dot;
    case psDashDotDot: return dash_dot_dot;
    case psSmallDots: return small_dots;
    default: return {};
  }
}

Shape Placement::operator()(const Shape& shape) const {
  Shape result{shape.path.Mapped(*this), shape.outline, shape.filling, shape.smooth};
  if (result.outline) result.outline->width *= std::sqrt(scale_x * scale_y);
  return result;
}

// Characters are never slanted: they follow their base line and keep their area.
Text Placement::operator()(const Text& text) const {
  constexpr double kRadians = std::numbers::pi / 180;
  const double run = std::cos(text.face.degrees * kRadians) * scale_x;
  const double rise = std::sin(text.face.degrees * kRadians) * scale_y;
  const double along = std::hypot(run, rise);
  const double across = scale_x * scale_y / along;
  Text result = text;
  result.start = (*this)(text.start);
  result.face.degrees = std::atan2(rise, run) / kRadians;
  result.face.height *= across;
  result.face.stretch *= along / across;
  for (double& advance : result.advances) advance *= along;
  return result;
}

Image Placement::operator()(const Image& image) const {
  const Placement& place = *this;
  return {image.pixels, place(image.top_left), place(image.top_right), place(image.bottom_left),
          image.mode,   image.opacity};
}

}  // namespace quillbox::metafile
