#include "wordproc/engine/paint/backgrounds.h"

#include "platform/base/numbers.h"
#include "wordproc/engine/paint/paint_job.h"

namespace quillbox::wp {
namespace {

constexpr int kLargestPagePicture = 4096;  // pixels

int FloorTo(int value, int step) { return value - ((value % step) + step) % step; }
int ToPixels(int twips) { return MulDiv(twips, kScreenPixelsPerInch, kTwipsPerInch); }

}  // namespace

void Backgrounds::SetPicture(const TBitmap* picture) {
  picture_ = picture ? *picture : TBitmap();
  RemovePageBuffer(-1);
  engine_.Repaint();
}

bool Backgrounds::ShowsPagePictures() const {
  return engine_.Text.ViewOptions.Has(wpUseWatermark) &&
         engine_.Layout.Settings.PageView.Has(PageViewFlag::TopMargin);
}

bool Backgrounds::IsOff() const {
  return engine_.View.Has(PaintMode::Transparent) || engine_.View.Has(PaintMode::NoBackground);
}

void Backgrounds::PaintBackgroundRect(TCanvas& canvas, const TRect& rect) {
  if (IsOff()) return;
  const TextView& view = engine_.View;
  if (picture_.Empty() || view.Has(PaintMode::NoBackgroundPicture)) {
    canvas.Brush().SetColor(engine_.Painter.GetPaperColor());
    return canvas.FillRect(rect);
  }
  const TPoint scrolled{-view.DocToScreen(view.ScrollX()), -view.DocToScreen(view.ScrollY())};
  Tile(canvas, rect, BackgroundScrolling ? scrolled : TPoint{}, tiles_follow_zoom_ ? view.GetZooming() : 100);
}

void Backgrounds::Tile(TCanvas& canvas, const TRect& rect, TPoint corner, int zoom) const {
  const TSize tile{std::max(MulDiv(picture_.GetWidth(), zoom, 100), 1),
                   std::max(MulDiv(picture_.GetHeight(), zoom, 100), 1)};
  const TRect area = rect.Intersected(canvas.ClipRect());
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect(area);
  for (int y = corner.y + FloorTo(area.top - corner.y, tile.cy); y < area.bottom; y += tile.cy)
    for (int x = corner.x + FloorTo(area.left - corner.x, tile.cx); x < area.right; x += tile.cx)
      canvas.StretchDraw(TRect::Sized(x, y, tile.cx, tile.cy), picture_);
}

void Backgrounds::PaintPagePicture(TCanvas& canvas, const TRect& paper, int page) {
  UpdatePagePicture(false, page);
  canvas.StretchDraw(paper, GetPageBuffer(page).Bitmap);
}

void Backgrounds::UpdatePagePicture(bool force, int page) {
  if (!ShowsPagePictures()) return RemovePageBuffer(-1);
  if (!force && IsPageBufferValid(page)) return;
  TWPPageBackgroundBuffer& buffer = GetPageBuffer(page);
  buffer.Dirty = false;
  const PageBlock& paper = engine_.Text.Header.Page;
  const TRect rect{0, 0, std::clamp(ToPixels(paper.Width), 1, kLargestPagePicture),
                   std::clamp(ToPixels(paper.Height), 1, kLargestPagePicture)};
  buffer.Bitmap.SetSize(rect.right, rect.bottom);
  buffer.Bitmap.Fill(engine_.Painter.GetPaperColor());
  TCanvas& canvas = buffer.Bitmap.Canvas();
  if (!picture_.Empty()) Tile(canvas, rect, {}, 100);
  if (engine_.Events.OnPaintPage)
    engine_.Events.OnPaintPage(engine_.Editor(), canvas, rect, kScreenPixelsPerInch, kScreenPixelsPerInch, page,
                               engine_.Positions.FindPageStart(page), &buffer);
  const double scale = 1.0 * kScreenPixelsPerInch / engine_.Layout.Settings.Resolution;
  if (engine_.Layout.PageCount() > 0)
    PaintPageObjects({.engine = engine_, .surface = Surface(canvas, {}, scale, scale), .in_margin = true}, -1);
  tiles_follow_zoom_ = true;
}

TWPPageBackgroundBuffer& Backgrounds::GetPageBuffer(int page) {
  auto found =
      std::find_if(buffers_.begin(), buffers_.end(), [page](const auto& buffer) { return buffer->Page == page; });
  if (found == buffers_.end()) {
    if (std::ssize(buffers_) < kPageBuffers) buffers_.push_back(std::make_unique<TWPPageBackgroundBuffer>());
    found = std::min_element(buffers_.begin(), buffers_.end(),
                             [](const auto& a, const auto& b) { return a->LastUse < b->LastUse; });
    (*found)->Page = page;
    (*found)->Dirty = true;
  }
  (*found)->LastUse = ++uses_;
  return **found;
}

bool Backgrounds::IsPageBufferValid(int page) const {
  return std::any_of(buffers_.begin(), buffers_.end(),
                     [page](const auto& buffer) { return buffer->Page == page && !buffer->Dirty; });
}

void Backgrounds::RemovePageBuffer(int page) {
  std::erase_if(buffers_, [page](const auto& buffer) { return page < 0 || buffer->Page == page; });
}

}  // namespace quillbox::wp
