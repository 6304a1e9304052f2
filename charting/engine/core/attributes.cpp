#include "charting/engine/core/attributes.h"

namespace quillbox::chart {
namespace {

constexpr int kWidestPen = 100;

TNotifyEvent Telling(ChangeSink* owner) {
  if (!owner) return {};
  return [owner](TObject*) { owner->Changed(); };
}

// Runs `work` without notifications and gives one afterwards.
template <class Attribute, class Work>
void ChangeAtOnce(Attribute& attribute, const Work& work) {
  TNotifyEvent listener = std::exchange(attribute.OnChange, {});
  work();
  attribute.OnChange = std::move(listener);
  attribute.Changed();
}

}  // namespace

// Colour, width and style once more: the plain pen and brush leave their own defaults out of a file.
CHART_TABLE(TChartPen, TPen, PUBLISH(Color), PUBLISH(Width),
            PUBLISH_ENUM(Style, "psSolid", "psDash", "psDot", "psDashDot", "psDashDotDot", "psClear",
                         "psInsideFrame", "psSmallDots"),
            PUBLISH(Visible), PUBLISH_ENUM(EndStyle, "esRound", "esSquare", "esFlat"), PUBLISH(SmallDots))
CHART_TABLE(TChartBrush, TBrush, PUBLISH(Color),
            PUBLISH_ENUM(Style, "bsSolid", "bsClear", "bsHorizontal", "bsVertical", "bsFDiagonal", "bsBDiagonal",
                         "bsCross", "bsDiagCross"),
            PUBLISH_PART(Image))
CHART_TABLE(TCustomPlotGradient, TPersistent, PUBLISH(Visible),
            PUBLISH_ENUM(Direction, "gdTopBottom", "gdBottomTop", "gdLeftRight", "gdRightLeft", "gdFromCenter",
                         "gdFromTopLeft", "gdFromBottomLeft"),
            PUBLISH(StartColor), PUBLISH(MidColor), PUBLISH(EndColor))
CHART_TABLE(TChartGradient, TCustomPlotGradient)
CHART_TABLE(TPlotShadow, TPersistent, PUBLISH(HorizSize), PUBLISH(VertSize), PUBLISH(Color))

namespace {
PropertyInfo StoredFontStyle() {
  PropertyInfo style = *TFont::Info().Find("Style");
  style.default_value = {};
  return style;
}
}  // namespace
CHART_TABLE(TPlotFont, TFont, StoredFontStyle(), PUBLISH(InterCharSize), PUBLISH_PART(OutLine),
            PUBLISH_PART(Shadow))

TChartPen::TChartPen(ChangeSink* owner, TColor color, bool visible, int width) {
  SetColor(color);
  SetVisible(visible);
  SetWidth(width);
  OnChange = Telling(owner);
}

void TChartPen::Assign(const TPersistent& source) {
  ChangeAtOnce(*this, [&] { CopyProperties(source, *this); });
}

void TChartPen::Changed() {
  if (OnChange) OnChange(this);
}

Stroke TChartPen::ToStroke(TColor default_color) const {
  if (!GetVisible() || GetStyle() == psClear) return {};
  const TColor color = ColorOr(GetColor(), default_color);
  if (GetSmallDots()) return {color, 1, psSmallDots, esFlat};
  return {color, std::clamp(GetWidth(), 1, kWidestPen), GetStyle(), GetEndStyle()};
}

Stroke TChartPen::Around(TColor inside) const {
  return ToStroke(inside == clNone ? kAxisColor : Darker(inside, 0.25));
}

TChartPicture::TChartPicture(ChangeSink* owner) { OnChange = Telling(owner); }
TChartStrings::TChartStrings(ChangeSink* owner) { OnChange = Telling(owner); }

std::string TChartStrings::Joined() const {
  std::string text;
  for (int i = 0; i < GetCount(); ++i) text += (i > 0 ? "\r" : "") + Text(i);
  return text;
}

TChartBrush::TChartBrush(ChangeSink* owner, TBrushStyle style) {
  SetColor(clDefault);
  SetStyle(style);
  OnChange = Telling(owner);
}

void TChartBrush::Assign(const TPersistent& source) {
  ChangeAtOnce(*this, [&] { CopyProperties(source, *this); });
}

void TChartBrush::Changed() {
  if (OnChange) OnChange(this);
}

Fill TChartBrush::ToFill(TColor color, int transparency) const {
  Fill fill;
  fill.opacity = (100 - transparency) * kOpaque / 100;
  if (!Image().Empty()) {
    fill.color = ColorOr(GetColor(), color);
    fill.image = Image().GetGraphic();
  } else if (GetStyle() == bsSolid) {
    fill.color = ColorOr(GetColor(), color);
  } else if (GetStyle() != bsClear) {
    fill.color = color;
    fill.hatch = GetStyle();
    fill.hatch_color = ColorOr(GetColor(), IsDark(color) ? Lighter(color, 0.7) : Darker(color, 0.5));
  }
  return fill;
}

void TCustomPlotGradient::EnableMidColor() {
  if (GetMidColor() == clNone) SetMidColor(MixColors(GetStartColor(), GetEndColor(), 0.5));
}

Fill TCustomPlotGradient::ToFill() const {
  Fill fill(GetEndColor());
  fill.gradient = GradientPaint{GetDirection(), GetStartColor(), GetMidColor(), GetEndColor()};
  return fill;
}

TPlotFont::TPlotFont(ChangeSink* owner, int height, TFontStyles style) {
  SetHeight(height);
  SetStyle(style);
  SetColor(kTextColor);
  OnChange = Telling(owner);
}

void TPlotFont::Assign(const TPersistent& source) {
  ChangeAtOnce(*this, [&] {
    if (dynamic_cast<const TPlotFont*>(&source))
      CopyProperties(source, *this);
    else
      TFont::Assign(source);
  });
}

void TPlotFont::Changed() {
  if (OnChange) OnChange(this);
}

TextStyle TPlotFont::ToStyle(double scale) const {
  TextStyle style(*this, scale);
  style.spacing = GetInterCharSize();
  style.outline = OutLine().ToStroke();
  if (Shadow().IsVisible()) style.shadow_color = Shadow().GetColor();
  style.shadow_offset = {Shadow().GetHorizSize(), Shadow().GetVertSize()};
  return style;
}

}  // namespace quillbox::chart
