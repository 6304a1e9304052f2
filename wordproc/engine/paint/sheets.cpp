#include "platform/base/numbers.h"
#include "wordproc/engine/paint/paint_job.h"

namespace quillbox::wp {
namespace {

constexpr int kShadowPixels = 2;
constexpr int kTallestGapText = 20;  // pixels

TRect SheetOf(TWPRTFTextPaint& engine, const PageRecord& page) {
  const TextView& view = engine.View;
  const int gap = engine.Layout.ToUnits(engine.Text.Header.YOffsetX2);
  return {-view.ScreenToDoc(view.LeftOffset() - view.GetXOffset()), page.PaperTop(),
          engine.Layout.TextWidth() + view.ScreenToDoc(view.RightOffset() - view.GetXOffset()),
          page.bottom - gap / 2};
}

std::string GapTextOf(const PaintJob& job, int page) {
  const bool is_manual = job.engine.Layout.Settings.PageView.Has(PageViewFlag::OnlyForcedBreaks);
  std::string text = is_manual ? "" : " " + IntToStr(page + 1);
  if (job.engine.Events.OnGetPageGapText) job.engine.Events.OnGetPageGapText(job.Text().Sender(), page + 1, text);
  return text;
}

}  // namespace

void PaintSheet(const PaintJob& job, int page) {
  if (job.engine.Background.IsOff()) return;
  TCanvas& canvas = job.surface.Canvas();
  const TRect sheet = job.surface.ToDevice(SheetOf(job.engine, job.engine.Layout.Pages()[page]));
  canvas.Brush().SetColor(cl3DDkShadow);
  canvas.FillRect(sheet.Offset(kShadowPixels, kShadowPixels));
  canvas.FrameRect(sheet.Inflated(1, 1));
  if (job.engine.Background.ShowsPagePictures())
    job.engine.Background.PaintPagePicture(canvas, sheet, page);
  else
    job.engine.Background.PaintBackgroundRect(canvas, sheet);
}

void PaintPageSeparator(const PaintJob& job, int page) {
  TWPRTFTextPaint& engine = job.engine;
  const std::vector<PageRecord>& pages = engine.Layout.Pages();
  const int gap = pages[page].bottom - pages[page].text_bottom;
  const bool is_last = page + 1 == std::ssize(pages);
  if (gap <= 0 || (is_last && job.Text().ViewOptions.Has(wpNoEndOfDocumentLine))) return;
  const int y = pages[page].text_bottom + gap / 2;
  int right = engine.Layout.TextWidth();
  if (!is_last && job.Shows(wpShowPageNRinGap)) {
    TCanvas& canvas = job.surface.Canvas();
    const std::string text = GapTextOf(job, page);
    const int height = std::clamp(engine.View.DocToScreen(gap) * 2 / 3, 1, kTallestGapText);
    canvas.Font().Assign(TFont("Arial", WPDefaultFontSize));
    canvas.Font().SetHeight(height);
    canvas.Font().SetColor(WPAutoColor);
    canvas.Brush().SetStyle(bsClear);
    const TPoint end = job.surface.ToDevice(TPoint{right, y});
    canvas.TextOut(end.x - canvas.TextWidth(text), end.y - height / 2, text);
    right -= engine.View.ScreenToDoc(canvas.TextWidth(text));
  }
  job.surface.Rule({0, y, right, y + job.Pixels(1)}, WPAutoColor,
                   is_last                  ? psSolid
                   : pages[page + 1].forced ? psDash
                                            : psDot);
}

}  // namespace quillbox::wp
