#include "controls/el/html/html_render.h"

#include <algorithm>

#include "controls/el/drawing/fills.h"
#include "controls/el/tools/colors.h"

namespace quillbox::el {
namespace {

int LineLeft(const TElHTMLItem& start, int area_width) {
  const int free_room = std::max(area_width - start.width, 0);
  switch (start.line.alignment) {
    case LineAlignment::Centre: return free_room / 2;
    case LineAlignment::Right: return free_room;
    default: return start.format.indent;
  }
}

class Painter {
 public:
  Painter(TElHTMLRender& render, TCanvas& canvas, const std::optional<CaptionColors>& colors, TColor adjust_from)
      : render_(render), caption_(*render.ActiveCaption), canvas_(canvas), colors_(colors), against_(adjust_from) {}

  void Paint(TPoint origin, const TRect& area) {
    at_ = area.TopLeft() - origin;
    for (const TElHTMLItem& run : caption_.Runs) {
      if (run.StartsLine()) {
        if (line_) at_.y += line_->height;
        if (at_.y > area.bottom) return;
        line_ = &run;
        at_.x = area.left - origin.x + LineLeft(run, area.Width());
        if (run.Kind == rkBullet) DrawBullet(run);
      } else if (run.Kind == rkRule) {
        DrawRule(run.width > 0 ? at_.x + run.width : area.left - origin.x + std::max(line_->width, area.Width()));
      } else {
        run.Kind == rkImage ? DrawImage(run) : DrawRun(run);
        at_.x = std::min(at_.x + run.width, area.right);
      }
    }
  }

 private:
  bool TakesCallerColors(const TElHTMLItem& run) const { return colors_ && run.format.ColorDepth == 0; }

  TColor TextColor(const TElHTMLItem& run) const {
    if (&run == caption_.HoverRun) return colors_ ? colors_->hover_text : caption_.HoverTextColor;
    if (run.format.link && run.Kind == rkText) return caption_.LinkTextColor;
    return TakesCallerColors(run) ? colors_->text : run.format.font.text_color;
  }

  TColor BackColor(const TElHTMLItem& run) const {
    if (&run == caption_.HoverRun) return colors_ ? colors_->hover_back : caption_.HoverBackColor;
    return TakesCallerColors(run) ? colors_->back : run.format.font.back_color;
  }

  void DrawRun(const TElHTMLItem& run) {
    caption_.DressFont(canvas_.Font(), run.format);
    canvas_.Font().SetColor(AdjustTextColor(TextColor(run), against_));
    if (const TColor back = BackColor(run); back == clNone)
      canvas_.Brush().SetStyle(bsClear);
    else
      canvas_.Brush().SetColor(back);
    const FontMetrics& metrics = canvas_.Font().Metrics();
    int baseline = at_.y + line_->height - line_->line.LineDescent;
    if (run.format.superscript) baseline -= metrics.height / 2;
    if (run.format.subscript) baseline += metrics.height / 4;
    canvas_.TextOut(at_.x, baseline - metrics.ascent, run.text);
  }

  void DrawBullet(const TElHTMLItem& start) {
    const int size = caption_.MetricsOf(start.format).average_width, descent = start.line.LineDescent;
    canvas_.Brush().SetColor(TextColor(start));
    canvas_.Pen().SetColor(TextColor(start));
    canvas_.Ellipse(
        TRect::Sized(at_.x - size - 1, at_.y + descent + (start.height - descent - size) / 2, size, size));
  }

  void DrawRule(int right) {
    const int top = at_.y + line_->height / 2;
    FillSolidRect(canvas_, {at_.x, top, right, top + 1}, clBtnShadow);
    FillSolidRect(canvas_, {at_.x, top + 1, right, top + 2}, clBtnFace);
  }

  void DrawImage(const TElHTMLItem& run) {
    const TBitmap* image = nullptr;
    render_.RequestImage(run.text, image);
    if (!image || image->Empty()) return;
    const TRect part{0, 0, std::min(run.width, image->GetWidth()), std::min(run.height, image->GetHeight())};
    if (image->HasAlpha())
      canvas_.BlendRect(part.Offset(at_.x, at_.y), *image, part, kOpaque);
    else
      DrawTransparentBitmap(canvas_, *image, at_, part, image->GetTransparentColor());
  }

  TElHTMLRender& render_;
  const TElHTMLData& caption_;
  TCanvas& canvas_;
  const std::optional<CaptionColors>& colors_;
  const TColor against_;
  const TElHTMLItem* line_ = nullptr;
  TPoint at_;  // the pen, at the top of the line
};

}  // namespace

TColor AdjustTextColor(TColor color, TColor against) {
  constexpr int kMiddle = 128;
  if (against == clNone) return color;
  return RGBToHLS(against).lightness > kMiddle ? ScaleByPercent(color, 50) : LightenByPercent(color, 50);
}

void TElHTMLRender::RequestImage(const std::string& source, const TBitmap*& image) {
  image = nullptr;
  if (OnImageNeeded) OnImageNeeded(this, source, image);
}

// Straight onto the canvas: windows are buffered anyway, and text stays sharp on a fine screen.
void TElHTMLRender::PaintCaptionColored(TCanvas& canvas, TPoint origin, const TRect& area,
                                        const std::optional<CaptionColors>& colors, TColor adjust_from) {
  if (!ActiveCaption) return;
  ActiveCaption->PaintArea = area;
  TFont font;
  TBrush brush;
  TPen pen;
  font.Assign(canvas.Font());
  brush.Assign(canvas.Brush());
  pen.Assign(canvas.Pen());
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect({area.left, area.top, area.right + 1, area.bottom + 1});
  Painter(*this, canvas, colors, adjust_from).Paint(origin, area);
  canvas.Font().Assign(font);
  canvas.Brush().Assign(brush);
  canvas.Pen().Assign(pen);
}

const TElHTMLItem* TElHTMLRender::RunAt(TPoint point, TPoint origin, const TRect& area) const {
  if (!ActiveCaption) return nullptr;
  const TPoint p = point + origin;
  int bottom = 0, x = 0;
  for (const TElHTMLItem& run : ActiveCaption->Runs) {
    if (run.StartsLine()) {
      if (bottom > p.y) break;
      bottom += run.height;
      x = LineLeft(run, area.Width());
      continue;
    }
    if (bottom <= p.y || x > p.x) continue;
    const bool shifted = run.Kind == rkText && (run.format.subscript || run.format.superscript);
    const int height = shifted ? ActiveCaption->MetricsOf(run.format).height : run.height;
    const int foot = bottom - (run.format.superscript ? height / 2 : 0);
    if (p.x <= x + run.width && p.y >= foot - height && p.y <= foot) return &run;
    x += run.width;
  }
  return nullptr;
}

bool TElHTMLRender::LinkAt(TPoint point, TPoint origin, const TRect& area, std::string& reference) const {
  const TElHTMLItem* run = RunAt(point, origin, area);
  const bool link = run && run->format.link;
  reference = link ? run->format.reference : std::string();
  return link;
}

}  // namespace quillbox::el
