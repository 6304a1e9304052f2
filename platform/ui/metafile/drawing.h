#pragma once

#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "platform/ui/pictures.h"

// What a recorded picture consists of. Recorder and readers make it; canvas and writers
// take it. All places are in one system, with y downwards and (0, 0) the top left corner.
namespace quillbox::metafile {

struct Outline {
  TColor color = clBlack;
  double width = 1;  // 0: as thin as the device can
  TPenStyle style = psSolid;
  TPenEndStyle end = esRound;
  bool round_corners = true;
  int opacity = 255;
  friend bool operator==(const Outline&, const Outline&) = default;
};

// Lengths on and off, in turn, in widths of the pen; empty when it is unbroken.
std::span<const int> DashPattern(TPenStyle style);

struct Filling {
  TColor color = clWhite;
  TBrushStyle style = bsSolid;
  int opacity = 255;
  friend bool operator==(const Filling&, const Filling&) = default;
};

struct Shape {
  TPath path;
  std::optional<Outline> outline;
  std::optional<Filling> filling;
  bool smooth = true;
};

struct Typeface {
  std::string name;
  double height = 12;  // of the characters, without the room above them
  double degrees = 0;  // anticlockwise
  double stretch = 1;  // of the characters' width
  TFontStyles style = 0;
  friend bool operator==(const Typeface&, const Typeface&) = default;
};

struct Text {
  TPointF start;  // of the base line
  std::u16string characters;
  std::vector<double> advances;  // one for each character
  Typeface face;
  TColor color = clBlack;
};

struct Image {
  std::shared_ptr<const TBitmap> pixels;
  TPointF top_left, top_right, bottom_left;  // where these corners of the bitmap fall
  TCopyMode mode = cmSrcCopy;
  int opacity = 255;
};

// Only what lies inside all of these is seen.
using ClipPaths = std::vector<std::shared_ptr<const TPath>>;

struct Item {
  std::variant<Shape, Text, Image> what;
  std::shared_ptr<const ClipPaths> clip;  // null: none; shared by neighbours with the same
};

struct Drawing {
  double width = 0;
  double height = 0;
  std::vector<Item> items;  // back to front
};

// Moves and stretches; both factors are positive.
struct Placement {
  TPointF offset;
  double scale_x = 1;
  double scale_y = 1;
  TPointF operator()(TPointF p) const { return {offset.x + p.x * scale_x, offset.y + p.y * scale_y}; }
  Shape operator()(const Shape& shape) const;
  Text operator()(const Text& text) const;
  Image operator()(const Image& image) const;
};

}  // namespace quillbox::metafile
