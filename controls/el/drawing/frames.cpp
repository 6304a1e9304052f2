#include "controls/el/drawing/frames.h"

#include "controls/el/drawing/fills.h"
#include "platform/base/numbers.h"
#include "platform/ui/forms.h"

namespace quillbox::el {
namespace {

// Draws one ring after the other, inwards, and mends single lines beside the chosen sides.
class Rings {
 public:
  Rings(TCanvas& canvas, const TRect& rect, unsigned sides) : in(rect), canvas_(canvas), sides_(sides) {}
  void Ring(TColor top_left, TColor bottom_right) {
    in = DrawBorderLines(canvas_, in, top_left, bottom_right, sides_);
  }
  void Ring(TColor color) { Ring(color, color); }
  void Edge(TEdgeStyle inner, TEdgeStyle outer) { canvas_.DrawEdge(in, inner, outer, sides_, true); }
  void Column(unsigned side, int x, int from, int to, TColor color) {
    if (sides_ & side) FillSolidRect(canvas_, {x, from, x + 1, to + 1}, color);
  }
  void Row(unsigned side, int y, int from, int to, TColor color) {
    if (sides_ & side) FillSolidRect(canvas_, {from, y, to + 1, y + 1}, color);
  }
  void Lining() { DrawBorderLines(canvas_, in, clBtnFace, clBtnFace, sides_); }
  void Behind(TColor color) {
    Column(ebRight, in.right, in.top - 1, in.bottom, color);
    Row(ebBottom, in.bottom, in.left - 1, in.right, color);
  }
  void FarBehind(TColor color) {
    Column(ebRight, in.right + 1, in.top - 2, in.bottom + 1, color);
    Row(ebBottom, in.bottom + 1, in.left - 2, in.right + 1, color);
  }

  TRect in;

 private:
  TCanvas& canvas_;
  unsigned sides_;
};

void DrawThinEdge(Rings& rings, TElFlatBorderType type) {
  const TEdgeStyle style = type == fbtSunkenInner || type == fbtSunkenOuter ? esLowered : esRaised;
  const bool inner = type == fbtSunkenInner || type == fbtRaisedInner;
  rings.Edge(inner ? style : esNone, inner ? esNone : style);
  rings.Lining();
  if (type == fbtSunkenInner) rings.Behind(clBtnFace);
  if (type == fbtSunkenOuter) rings.Behind(clWindow);
  if (type == fbtRaisedOuter) rings.Behind(clBtnShadow);
}

void DrawBump(Rings& rings, TElFlatBorderType type) {
  rings.Edge(esLowered, esRaised);
  const TRect in = rings.in;
  if (type == fbtFramed) {
    rings.Column(ebLeft, in.left - 1, in.top, in.bottom - 1, clBtnFace);
    rings.Row(ebTop, in.top - 1, in.left - 2, in.right, clBtnFace);
  } else {
    rings.Column(ebLeft, in.left - 1, in.top - 1, in.bottom - 1, clBtnShadow);
    rings.Row(ebTop, in.top - 1, in.left, in.right - 1, clBtnShadow);
  }
  rings.FarBehind(clBtnShadow);
  if (type != fbtBigBump) return;
  rings.Column(ebLeft, in.left - 2, in.top - 2, in.bottom, clWindow);
  rings.Row(ebTop, in.top - 2, in.left - 2, in.right, clWindow);
  rings.Column(ebRight, in.right, in.top - 2, in.bottom, clWindow);
  rings.Row(ebBottom, in.bottom, in.left - 2, in.right, clWindow);
}

}  // namespace

TRect DrawBorderLines(TCanvas& canvas, const TRect& rect, TColor top_left, TColor bottom_right, unsigned sides) {
  TRect in = rect;
  if (sides & ebLeft) FillSolidRect(canvas, {rect.left, rect.top, ++in.left, rect.bottom}, top_left);
  if (sides & ebTop) FillSolidRect(canvas, {rect.left, rect.top, rect.right, ++in.top}, top_left);
  if (sides & ebRight) FillSolidRect(canvas, {--in.right, rect.top, rect.right, rect.bottom}, bottom_right);
  if (sides & ebBottom) FillSolidRect(canvas, {rect.left, --in.bottom, rect.right, rect.bottom}, bottom_right);
  return in;
}

void Draw3DRect(TCanvas& canvas, const TRect& rect, TColor top_left, TColor bottom_right) {
  DrawBorderLines(canvas, rect, top_left, bottom_right, ebRect);
}

void DrawButtonFrame(TCanvas& canvas, const TRect& rect, TColor outer_top_left, TColor outer_bottom_right,
                     TColor inner_top_left, TColor inner_bottom_right) {
  Draw3DRect(canvas, rect, outer_top_left, outer_bottom_right);
  Draw3DRect(canvas, rect.Inflated(-1, -1), inner_top_left, inner_bottom_right);
}

void DrawScrollButtonFrame(TCanvas& canvas, const TRect& rect, bool raised) {
  if (raised)
    DrawButtonFrame(canvas, rect, clBtnFace, cl3DDkShadow, clBtnHighlight, clBtnShadow);
  else
    DrawButtonFrame(canvas, rect, clBtnHighlight, clBtnShadow, clBtnFace, clBtnFace);
}

void DrawFrameColors(TCanvas& canvas, const TRect& rect, const FrameColors& colors, FrameShape shape) {
  const auto ring = [&](const TRect& where, TColor lit, TColor unlit) {
    Draw3DRect(canvas, where, shape.pushed ? unlit : lit, shape.pushed ? lit : unlit);
  };
  ring(rect, colors.highlight, shape.deep ? colors.dark : colors.shadow);
  if (!shape.single) ring(rect.Inflated(-1, -1), colors.face, shape.deep ? colors.shadow : colors.face);
}

void DrawColorButtonFrame(TCanvas& canvas, const TRect& rect, TColor color, FrameShape shape) {
  DrawFrameColors(canvas, rect, ShadesOf(color), shape);
}

void DrawFlatFrame(TCanvas& canvas, const TRect& rect, TColor line, TElFlatBorderType type, unsigned sides,
                   TColor ground) {
  Rings rings(canvas, rect, sides);
  switch (type) {
    case fbtSunken: return rings.Edge(esLowered, esLowered);
    case fbtSunkenInner:
    case fbtSunkenOuter:
    case fbtRaisedInner:
    case fbtRaisedOuter: return DrawThinEdge(rings, type);
    case fbtBump:
    case fbtBigBump:
    case fbtFramed: return DrawBump(rings, type);
    case fbtEtched:
      rings.Edge(esRaised, esLowered);
      return rings.Row(ebTop, rings.in.top - 1, rings.in.left - (sides & ebLeft ? 1 : 0), rings.in.right - 1,
                       clBtnFace);
    case fbtRaised: rings.Edge(esRaised, esRaised); [[fallthrough]];
    case fbtFlat: rings.Ring(clBtnShadow, clBtnHighlight); break;
    case fbtLineBorder: rings.Ring(clWindowFrame); break;
    case fbtColorLineBorder: rings.Ring(line); break;
    case fbtLine:
    case fbtNone: rings.Ring(ground); break;
  }
  rings.Ring(ground);
  if (type == fbtLine) DrawBorderLines(canvas, rect, clWindowFrame, clWindowFrame, ebBottom);
}

void DrawFlatScrollBar(TCanvas& canvas, const TRect& rect, const FlatScrollBar& bar) {
  constexpr int kShortestThumb = 8;
  const auto frame = [&](int from, int size) {
    DrawScrollButtonFrame(canvas,
                          bar.vertical ? TRect::Sized(rect.left, rect.top + from, rect.Width(), size)
                                       : TRect::Sized(rect.left + from, rect.top, size, rect.Height()),
                          bar.raised);
  };
  const int length = bar.vertical ? rect.Height() : rect.Width();
  const int button = std::min(SystemMetrics::scroll_bar_width, length / 2);
  if (!bar.thumb_only) {
    frame(0, button);
    frame(length - button, button);
  }
  const int track = length - 2 * button, range = bar.info.max - bar.info.min, page = bar.info.page;
  if (!bar.enabled || page <= 0 || range <= page) return;
  const int thumb = std::max(kShortestThumb, MulDiv(page, track, range));
  if (thumb <= track) frame(button + MulDiv(bar.info.position - bar.info.min, track - thumb, range - page), thumb);
}

void DrawFlatScrollBars(TCanvas& canvas, const TCustomControl& control, bool raised_across, bool raised_down) {
  const int border = control.GetBorderStyle() == bsSingle ? SystemMetrics::border : 0;
  const TRect client = control.ClientRect().Offset(border, border);
  const int right = control.GetWidth() - border, bottom = control.GetHeight() - border;
  const bool enabled = control.IsEnabledWithParents();
  FillSolidRect(canvas, {client.right, client.bottom, right, bottom}, clBtnFace);
  if (bottom > client.bottom)
    DrawFlatScrollBar(canvas, {client.left, client.bottom, client.right, bottom},
                      {control.GetScrollBar(false), false, raised_across, false, enabled});
  if (right > client.right)
    DrawFlatScrollBar(canvas, {client.right, client.top, right, client.bottom},
                      {control.GetScrollBar(true), true, raised_down, false, enabled});
}

unsigned SizingHitTest(const TRect& rect, TPoint point, int border_width, int corner_size) {
  if (!rect.Contains(point)) return 0;
  const auto corner = [corner_size](int at, int from, int to, unsigned first, unsigned last) {
    return at <= from + corner_size ? first : at >= to - corner_size - 1 ? last : 0;
  };
  const unsigned up_or_down = corner(point.y, rect.top, rect.bottom, ebTop, ebBottom);
  const unsigned left_or_right = corner(point.x, rect.left, rect.right, ebLeft, ebRight);
  if (point.x < rect.left + border_width) return ebLeft | up_or_down;
  if (point.y < rect.top + border_width) return ebTop | left_or_right;
  if (point.y >= rect.bottom - border_width - 1) return ebBottom | left_or_right;
  if (point.x >= rect.right - border_width - 1) return ebRight | up_or_down;
  return 0;
}

}  // namespace quillbox::el
