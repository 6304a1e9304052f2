#include "charting/engine/panel/plot_panel.h"

#include "charting/engine/core/formats.h"
#include "platform/base/filer.h"

namespace quillbox::chart {
namespace {

constexpr std::int64_t kLargestPanel = 10'000;  // pixels

// A stored size counts only for a panel that no parent has placed.
PropertyInfo SizeProperty(const char* name, int (TControl::*get)() const, void (TControl::*set)(int)) {
  PropertyInfo property = detail::Value<TControl>(name, get, set);
  property.set = [set](TPersistent& object, const PropertyValue& value) {
    auto& control = static_cast<TControl&>(object);
    if (control.GetParent()) return;
    (control.*set)(static_cast<int>(std::clamp<std::int64_t>(detail::AsInteger(value), 0, kLargestPanel)));
  };
  return property;
}

// Where it stands on a form, and how.
void WritePlace(const TControl& panel, TWriter& writer) {
  const TRect& place = panel.BoundsRect();
  writer.WriteListBegin();
  for (const int number : {place.left, place.top, place.Width(), place.Height(), int{panel.GetAlign()}})
    writer.WriteInteger(number);
  writer.WriteBoolean(panel.GetVisible());
  writer.WriteBoolean(panel.GetEnabled());
  writer.WriteString(panel.GetHint());
  writer.WriteListEnd();
}

void ReadPlace(TControl& panel, TReader& reader) {
  const auto number = [&reader](std::int64_t least, std::int64_t most) {
    return static_cast<int>(std::clamp(reader.ReadInteger(), least, most));
  };
  reader.ReadListBegin();
  const int left = number(-kLargestPanel, kLargestPanel), top = number(-kLargestPanel, kLargestPanel);
  const int width = number(0, kLargestPanel), height = number(0, kLargestPanel);
  panel.SetBounds(left, top, width, height);
  panel.SetAlign(static_cast<TAlign>(number(alNone, alClient)));
  panel.SetVisible(reader.ReadBoolean());
  panel.SetEnabled(reader.ReadBoolean());
  panel.SetHint(reader.ReadString());
  reader.ReadListEnd();
}

}  // namespace

// Its place in a window is no part of a chart, so the table of controls is passed over.
CHART_TABLE(TCustomPlotPanel, TComponent, SizeProperty("Width", &Self::GetWidth, &Self::SetWidth),
            SizeProperty("Height", &Self::GetHeight, &Self::SetHeight), PUBLISH(Color),
            PUBLISH_ENUM(BorderStyle, "bsNone", "bsSingle"),
            PUBLISH_ENUM(BevelInner, "bvNone", "bvLowered", "bvRaised"),
            PUBLISH_ENUM(BevelOuter, "bvNone", "bvLowered", "bvRaised"), PUBLISH(BevelWidth), PUBLISH(BorderWidth))
CHART_TABLE(TPlotZoom, TPersistent, PUBLISH(Allow), PUBLISH(Animated), PUBLISH(AnimatedSteps),
            PUBLISH(MinimumPixels), PUBLISH_ENUM(Direction, "tzdHorizontal", "tzdVertical", "tzdBoth"),
            PUBLISH_ENUM(MouseButton, "mbLeft", "mbRight", "mbMiddle"), PUBLISH_PART(Pen), PUBLISH_PART(Brush))
CHART_TABLE(TCustomPlotPanelExtended, TCustomPlotPanel, PUBLISH_PART(Gradient), PUBLISH_PART(BackImage),
            PUBLISH_ENUM(BackImageMode, "pbmStretch", "pbmTile", "pbmCenter"), PUBLISH(BackImageInside),
            PUBLISH(BackImageTransp), PUBLISH_PART(Zoom))

TCustomPlotPanel::TCustomPlotPanel(TComponent* owner) : TCustomControl(owner) {
  DefineCursor(crPlotHand, crHandPoint);
  SetColor(clWhite);
  SetBounds(0, 0, 400, 250);
}

void TCustomPlotPanel::DefineProperties(TFiler& filer) {
  const auto number = [&filer](const char* name, int& field, int least, int most) {
    filer.DefineProperty(
        name,
        [&](TReader& reader) {
          field = static_cast<int>(std::clamp<std::int64_t>(reader.ReadInteger(), least, most));
        },
        [&](TWriter& writer) { writer.WriteInteger(field); }, true);
  };
  number("PrintMarginLeft", PrintMargins.left, 0, 100);
  number("PrintMarginTop", PrintMargins.top, 0, 100);
  number("PrintMarginRight", PrintMargins.right, 0, 100);
  number("PrintMarginBottom", PrintMargins.bottom, 0, 100);
  number("PrintResolution", PrintResolution, -100, 0);
  filer.DefineProperty(
      "PrintProportional", [this](TReader& reader) { PrintProportional = reader.ReadBoolean(); },
      [this](TWriter& writer) { writer.WriteBoolean(PrintProportional); }, true);
  const auto* writer = dynamic_cast<const TWriter*>(&filer);
  const bool is_chart_file = writer && writer->ForAnyCodePage;
  filer.DefineProperty(
      "Place", [this](TReader& reader) { ReadPlace(*this, reader); },
      [this](TWriter& writer) { WritePlace(*this, writer); }, GetParent() && !is_chart_file);
}

// A million added points ask the window for one repaint.
void TCustomPlotPanel::Changed() {
  if (repaint_asked_ || !AutoRepaint || BeingDestroyed()) return;
  Invalidate();
  repaint_asked_ = true;
}

void TCustomPlotPanel::Invalidate() {
  if (AutoRepaint) TCustomControl::Invalidate();
}

void TCustomPlotPanel::Paint() {
  repaint_asked_ = false;
  const ScopedValue painting(painting_screen_, true);
  Draw(TCustomControl::Canvas(), ClientRect());
}

void TCustomPlotPanel::AddListener(IPlotEventListener* listener) {
  if (std::find(listeners_.begin(), listeners_.end(), listener) == listeners_.end()) listeners_.push_back(listener);
}

void TCustomPlotPanel::RemoveListener(IPlotEventListener* listener) { std::erase(listeners_, listener); }

void TCustomPlotPanel::Broadcast(const TPlotEvent& event) {
  for (IPlotEventListener* listener : std::vector(listeners_))
    if (std::find(listeners_.begin(), listeners_.end(), listener) != listeners_.end()) listener->PlotEvent(event);
}

void TCustomPlotPanel::Draw(TCanvas& canvas, const TRect& rect) {
  if (rect.Empty() || IsDrawing()) return;
  const ScopedValue target(target_, &canvas);
  const Rect whole = Rect::Of(rect);
  Painter painter(canvas);
  const Painter::Clip clip(painter, whole);
  DrawBackground(painter, whole);
  DrawContents(painter, whole);
  if (Printing) return;
  const Rect inside = DrawBevel(painter, whole, GetBevelOuter(), GetBevelWidth());
  const double border = GetBorderWidth();
  DrawBevel(painter, inside.Without({border, border, border, border}), GetBevelInner(), GetBevelWidth());
}

void TCustomPlotPanel::DrawBackground(Painter& painter, const Rect& rect) {
  painter.Rectangle(rect, GroundShown(GetColor()), {});
}

Rect TCustomPlotPanel::InsideBevels(const Rect& rect) const {
  const double edge =
      GetBorderWidth() + GetBevelWidth() * ((GetBevelInner() != bvNone) + (GetBevelOuter() != bvNone));
  return rect.Without({edge, edge, edge, edge});
}

void TCustomPlotPanelExtended::DrawBackground(Painter& painter, const Rect& rect) {
  TCustomPlotPanel::DrawBackground(painter, rect);
  if (Gradient().GetVisible()) painter.Rectangle(rect, Gradient().ToFill(), {});
  if (!GetBackImageInside()) DrawBackImage(painter, rect);
}

void TCustomPlotPanelExtended::DrawBackImage(Painter& painter, const Rect& rect) {
  if (BackImage().Empty()) return;
  TGraphic& image = *BackImage().GetGraphic();
  if (auto* bitmap = dynamic_cast<TBitmap*>(&image)) bitmap->Transparent = GetBackImageTransp();
  const Painter::Clip clip(painter, rect);
  switch (GetBackImageMode()) {
    case TBackImageMode::Stretch: return painter.Picture(rect, image);
    case TBackImageMode::Tile: return painter.TilePicture(rect, image);
    case TBackImageMode::Center:
      return painter.Picture(Rect::Around(rect.Centre(), {image.GetWidth(), image.GetHeight()}), image);
  }
}

}  // namespace quillbox::chart
