#include "wordproc/engine/paint/painter.h"

#include <cmath>

#include "platform/ui/controls.h"
#include "wordproc/engine/layout/page_frames.h"
#include "wordproc/engine/paint/paint_job.h"

namespace quillbox::wp {
namespace {

constexpr int kDropMarkPixels = 2;

PaintJob Moved(const PaintJob& job, int dx, int dy) {
  return {job.engine, job.surface.Moved(dx, dy), job.printing, job.in_margin, job.selects};
}

// The job's y counts from the top of the paper.
void PaintHeaderFooter(const PaintJob& on_paper, int page, TWPPagePropertyKind kind) {
  TextLayout& layout = on_paper.engine.Layout;
  TWPSpecialTextProperty* item = layout.HeaderFooterOfPage(page, kind);
  if (!item) return;
  layout.UpdateFieldWidths(item->Chain());
  PaintJob job = Moved(on_paper, 0, HeaderFooterTop(layout, layout.Pages()[page].frame, kind, item->TextHeight));
  job.in_margin = true;
  job.selects = false;
  const TRect visible = job.surface.Visible();
  PaintTextOfPage(job, item->Chain(), 0, visible.top, visible.bottom);
  PaintFloatingObjects(job, item->Chain(), -1);
}

void PaintPageInWindow(const PaintJob& job, int page, PageViewFlags view) {
  TWPRTFTextPaint& engine = job.engine;
  const ScopedValue number(engine.Text.Page.Number, page + 1);
  if (view.Has(PageViewFlag::Gap)) PaintPageSeparator(job, page);
  if (view.Has(PageViewFlag::Frame) && !engine.View.GetWordWrap()) {
    const PaintJob on_paper = Moved(job, 0, engine.Layout.Pages()[page].PaperTop());
    if (!engine.Background.ShowsPagePictures())
      PaintPageObjects(Moved(on_paper, -engine.Layout.ToUnits(engine.Text.Header.Page.LeftMargin), 0), page);
    if (view.Has(PageViewFlag::Headers)) PaintHeaderFooter(on_paper, page, wpIsHeader);
    if (view.Has(PageViewFlag::Footers)) PaintHeaderFooter(on_paper, page, wpIsFooter);
  }
  const TRect visible = job.surface.Visible();
  PaintTextOfPage(job, engine.Text.Edited(), page, visible.top, visible.bottom);
}

}  // namespace

TColor TextPainter::GetPaperColor() const {
  const bool is_white = engine_.View.Has(PaintMode::Printing) || engine_.View.Has(PaintMode::WhitePaper);
  return is_white ? clWhite : PaperColor;
}

void TextPainter::PaintWindow(TCanvas& canvas) {
  TextView& view = engine_.View;
  TextLayout& layout = engine_.Layout;
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect({0, 0, view.WindowSize().cx, view.WindowSize().cy});
  const TRect area = canvas.ClipRect();
  const bool has_text = !view.Has(PaintMode::Printing) && !engine_.Text.Switches.Loading && !layout.IsUpdating() &&
                        !layout.EditedPages().empty();
  const PageViewFlags pages = engine_.Text.EditedItem() || !has_text ? PageViewFlags{} : layout.Settings.PageView;
  if (pages.Has(PageViewFlag::Frame) && !engine_.Background.IsOff()) {
    canvas.Brush().SetColor(ColorDesktop);
    canvas.FillRect(area);
  } else {
    engine_.Background.PaintBackgroundRect(canvas, area);
  }
  if (!has_text) return;

  const PaintJob job{
      .engine = engine_,
      .surface = Surface(canvas, view.ToWindow(TPoint{}), view.Scale(), view.Scale()),
      .selects = !view.Has(PaintMode::NoSelection) && !engine_.Text.ViewOptions.Has(wpHideSelection)};
  const TRect visible = job.surface.Visible();
  // Borders and characters reach a little into the neighbouring page.
  const int reach = pages.Has(PageViewFlag::Frame) ? 0 : layout.ToUnits(kTwipsPerInch / 2);
  const int first = layout.PageAt(visible.top - reach), last = layout.PageAt(visible.bottom + reach);
  for (int page = first; page <= last && pages.Has(PageViewFlag::Frame); ++page) PaintSheet(job, page);
  for (int page = first; page <= last; ++page) PaintPageInWindow(job, page, pages);
  PaintFloatingObjects(job, engine_.Text.Edited(), -1);
  job.surface.Fill(drop_mark_, drop_color_);
  if (guide_x_)
    Surface(canvas, {}, 1, 1).Rule({*guide_x_, 0, *guide_x_ + 1, view.WindowSize().cy}, WPAutoColor, psDot);
}

bool TextPainter::PaintPage(TCanvas& canvas, int page, const PagePlacement& placement) {
  TextLayout& layout = engine_.Layout;
  TWPRTFText& text = engine_.Text;
  if (layout.IsUpdating() || page < 0 || page >= layout.PageCount()) return false;
  const ScopedValue fields(text.Page,
                           {.Number = placement.page_number > 0 ? placement.page_number : page + 1,
                            .Count = placement.page_count > 0 ? placement.page_count : layout.PageCount(),
                            .Printing = true});
  const SavedCanvas saved(canvas);
  const PageRecord record = layout.Pages()[page];
  const int resolution = layout.Settings.Resolution;
  const PaintJob on_paper{.engine = engine_,
                          .surface = Surface(canvas, placement.corner, placement.pixels_per_inch_x / resolution,
                                             placement.pixels_per_inch_y / resolution),
                          .printing = true};
  if (placement.watermark && engine_.Events.OnPaintPage) {
    const SavedCanvas handlers_own(canvas);
    const TRect paper{0, 0, layout.ToUnits(text.Header.Page.Width), record.frame.height};
    engine_.Events.OnPaintPage(engine_.Editor(), canvas, on_paper.surface.ToDevice(paper),
                               static_cast<int>(std::lround(placement.pixels_per_inch_x)),
                               static_cast<int>(std::lround(placement.pixels_per_inch_y)), page, record.first,
                               nullptr);
  }
  PaintPageObjects(on_paper, text.ViewOptions.Has(wpUseWatermark) ? -1 : page);

  const bool mirrored = placement.mirror_margins && page % 2 == 1;
  const int left = layout.ToUnits(mirrored ? text.Header.Page.RightMargin : text.Header.Page.LeftMargin);
  if (placement.header) PaintHeaderFooter(Moved(on_paper, left, 0), page, wpIsHeader);
  const PaintJob body = Moved(on_paper, left, -record.PaperTop());
  PaintTextOfPage(body, text.Body(), page, record.top, record.bottom + 1);
  PaintFloatingObjects(body, text.Body(), page);
  if (placement.footer) PaintHeaderFooter(Moved(on_paper, left, 0), page, wpIsFooter);
  return true;
}

void TextPainter::SetDropMark(TextPos place, TColor color) {
  engine_.View.InvalidateRect(std::exchange(drop_mark_, {}));
  if (!place) return;
  const TextLine line = engine_.Positions.LineOf(place);
  const int x = engine_.Positions.GetCharX(place);
  drop_mark_ = {x, line->top, x + std::max(engine_.View.ScreenToDoc(kDropMarkPixels), 1), line->Bottom()};
  drop_color_ = color;
  engine_.View.InvalidateRect(drop_mark_);
}

void TextPainter::SetGuideLine(std::optional<int> window_x) {
  for (const std::optional<int> x : {std::exchange(guide_x_, window_x), window_x})
    if (x) engine_.Link().InvalidateArea({*x, 0, *x + 1, engine_.View.WindowSize().cy});
}

void TextPainter::SetHotParagraph(TWPParRecord* par) {
  hot_par_ = par ? par->Id() : 0;
  const TRect before = std::exchange(hot_rect_, par ? engine_.Positions.ParRect(*par) : TRect{});
  for (const TRect& rect : {before, hot_rect_})
    if (!rect.Empty()) engine_.View.InvalidateBand(rect.top, rect.bottom);
}

void TextPainter::PositionEmbeddedControls() {
  if (placing_controls_ || !engine_.View.IsLive()) return;
  const ScopedValue placing(placing_controls_, true);
  TWPRTFText& text = engine_.Text;
  engine_.Layout.Update();
  std::vector<int> numbers;  // a control's events may change the list
  for (const TTextObj& entry : text.References)
    if (entry.Object && dynamic_cast<TWinControl*>(entry.Object->GetControl())) numbers.push_back(entry.Number);
  for (const int number : numbers) {
    TTextObj* entry = text.References.FindReference(number);
    const ObjectPtr object = entry ? entry->Object : nullptr;
    if (!object) continue;
    const ScopedValue reference(object->Reference, entry);
    const bool is_shown = entry->Placed && (entry != text.SelectedObject || object->Editing) && object->Place();
    IgnoringErrors([&] { is_shown ? object->PaintObject() : object->HideObject(); });
  }
}

}  // namespace quillbox::wp
