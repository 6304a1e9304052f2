#include "charting/editors/preview/preview_panel.h"

#include "charting/engine/core/formats.h"
#include "platform/base/reference_property.h"
#include "platform/ui/forms.h"
#include "platform/ui/printers.h"

namespace quillbox::chart {

CHART_TABLE(TPreviewChartPen, TChartPen)
CHART_TABLE(TPlotPreviewPanel, TCustomPlotPanelExtended, PUBLISH(AllowResize), PUBLISH(AllowMove),
            PUBLISH(AsBitmap), PUBLISH(DragImage), PUBLISH_PART(Margins),
            PUBLISH_ENUM(Orientation, "ppoDefault", "ppoPortrait", "ppoLandscape"), PUBLISH(PaperColor),
            PUBLISH(ShadowColor), PUBLISH(ShadowSize), PUBLISH(ShowImage), PUBLISH(Title),
            Reference<Self, TCustomPlotPanel>("Panel", &Self::GetPanel, &Self::SetPanel))

TPreviewChartPen::TPreviewChartPen(ChangeSink* owner) : TChartPen(owner, clBlack) {
  SetStyle(psDot);
  SetSmallDots(true);
}

TPlotPreviewPanel::TPlotPreviewPanel(TComponent* owner) : TCustomPlotPanelExtended(owner) {
  SetColor(clBtnFace);
  SetBounds(0, 0, 432, 312);
}

void TPlotPreviewPanel::SetPanel(TCustomPlotPanel* panel) {
  if (panel == GetPanel() || panel == this) return;
  if (!panel) {
    panels_.erase(panels_.begin());
  } else if (std::find(panels_.begin(), panels_.end(), panel) == panels_.end()) {
    panels_.push_back(panel);
    FreeNotification(panel);
  }
  Invalidate();
}

void TPlotPreviewPanel::Notification(TComponent* component, TOperation operation) {
  const auto is_it = [component](const TComponent* panel) { return panel == component; };
  if (operation == TOperation::Removed && std::erase_if(panels_, is_it) > 0) Invalidate();
  TCustomPlotPanelExtended::Notification(component, operation);
}

void TPlotPreviewPanel::ApplyOrientation() const {
  if (GetOrientation() != ppoDefault)
    Printer().SetOrientation(GetOrientation() == ppoPortrait ? poPortrait : poLandscape);
}

TRect TPlotPreviewPanel::AreaOf(TCustomPlotPanel* panel) const {
  if (!panel) return AreaWithin(paper_, {15, 15, 15, 15});
  if (panel->PrintProportional) panel->PrintMargins = panel->CalcProportionalMargins();
  return AreaWithin(paper_, panel->PrintMargins);
}

void TPlotPreviewPanel::DrawImage(TCustomPlotPanel& panel, TCanvas& canvas, const TRect& rect) const {
  if (rect.Empty()) return;
  const ScopedValue printing(panel.Printing, true);
  const TSize size = panel.PrintLayoutSize(rect);
  if (GetAsBitmap())
    canvas.StretchDraw(rect, *panel.CreateBitmapImage({0, 0, size.cx, size.cy}, GetPaperColor()));
  else
    canvas.StretchDraw(rect, *panel.CreateMetafileImage(true, {0, 0, size.cx, size.cy}));
}

void TPlotPreviewPanel::DrawContents(Painter& painter, const Rect& whole) {
  ApplyOrientation();
  const TRect client = ToPixels(whole);
  paper_ = PaperRectIn({client.Width(), client.Height()}, {Printer().PageWidth(), Printer().PageHeight()})
               .Offset(client.left, client.top);
  const Rect paper = Rect::Of(paper_);
  painter.Rectangle(paper.Moved({GetShadowSize(), GetShadowSize()}), GetShadowColor(), {});
  painter.Rectangle(paper.Without({0, 0, 1, 1}), GetPaperColor(), {clBlack});
  if (dragged_ == TPreviewPart::None) area_ = AreaOf(GetPanel());
  for (TCustomPlotPanel* panel : panels_) {
    const TRect area = AreaOf(panel);
    const Painter::Clip clip(painter, panel->CanClipDrawing() ? Rect::Of(area) : paper);
    if (GetShowImage()) painter.Lend([&] { DrawImage(*panel, Canvas(), area); });
  }
}

// The lines lie over the picture, so that dragging them does not draw the charts again.
void TPlotPreviewPanel::PaintOverlay(TCanvas& canvas) {
  const Stroke stroke = Margins().ToStroke();
  Painter painter(canvas);
  for (const int x : {area_.left - 1, area_.right})
    painter.Line({x, paper_.top + 1}, {x, paper_.bottom - 1}, stroke);
  for (const int y : {area_.top - 1, area_.bottom})
    painter.Line({paper_.left + 1, y}, {paper_.right - 1, y}, stroke);
}

TPreviewPart TPlotPreviewPanel::PartAt(TPoint p) const {
  const TPreviewPart part = PreviewPartAt(area_, p);
  return (part == TPreviewPart::Inside ? GetAllowMove() : GetAllowResize()) ? part : TPreviewPart::None;
}

TCursor TPlotPreviewPanel::CursorAt(TPoint p) {
  static constexpr TCursor kCursors[] = {crDefault,  crHSplit,   crVSplit,   crHSplit,   crVSplit,
                                         crPlotHand, crSizeNWSE, crSizeNESW, crSizeNESW, crSizeNWSE};
  if (dragged_ != TPreviewPart::None) return kCursors[static_cast<int>(dragged_)];
  return paper_.Contains(p) ? kCursors[static_cast<int>(PartAt(p))] : GetCursor();
}

void TPlotPreviewPanel::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  TCustomPlotPanelExtended::MouseDown(button, shift, x, y);
  dragged_ = PartAt({x, y});
  pressed_at_ = {x, y};
  area_at_press_ = area_;
}

void TPlotPreviewPanel::MouseMove(TShiftState shift, int x, int y) {
  TCustomPlotPanelExtended::MouseMove(shift, x, y);
  if (dragged_ == TPreviewPart::None || !paper_.Contains({x, y})) return;
  area_ = dragged_ == TPreviewPart::Inside
              ? WithAreaMoved(paper_, area_, area_at_press_, TPoint{x, y} - pressed_at_)
              : WithEdgeDragged(paper_, area_, dragged_, {x, y});
  if (TCustomPlotPanel* panel = GetPanel()) {
    panel->PrintProportional = false;
    panel->PrintMargins = MarginsOf(paper_, area_);
    if (OnChangeMargins) OnChangeMargins(this, true, TRect(panel->PrintMargins));
  }
  if (GetDragImage())
    Invalidate();
  else
    InvalidateOverlay();
}

void TPlotPreviewPanel::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  dragged_ = TPreviewPart::None;
  Invalidate();
  TCustomPlotPanelExtended::MouseUp(button, shift, x, y);
}

void TPlotPreviewPanel::Print() {
  if (panels_.empty()) return;
  const WaitCursor wait;
  ApplyOrientation();
  PrintJob job(Printer(), GetTitle().empty() ? GetPanel()->GetName() : GetTitle());
  for (TCustomPlotPanel* panel : panels_) {
    const TRect rect = panel->CalcPrinterRect();
    if (GetAsBitmap())
      DrawImage(*panel, Printer().Canvas(), rect);
    else
      panel->PrintPartialRect(rect);
  }
  job.Finish();
}

}  // namespace quillbox::chart
