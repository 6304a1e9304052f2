#include "wordproc/ui/printing/range_renderer.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "wordproc/engine/paint/paint_job.h"

namespace quillbox::wp {

// The engine's view, lent to a rectangle of some canvas.
class RangeRenderer::Session {
 public:
  explicit Session(TWPRTFTextPaint& engine)
      : engine_(engine), view_(engine.View), quiet_(view_.NoScreenUpdate, true) {
    view_.SetLayoutMode(wplayNormal);
    view_.SetZooming(100);
    view_.SetXOffset(0);
    view_.SetWordWrap(true);
  }

  ~Session() {
    IgnoringErrors([this] {
      view_.SetWindowSize(window_);
      view_.SetWordWrap(word_wrap_);
      view_.SetXOffset(x_offset_);
      view_.SetZooming(zoom_);
      view_.SetLayoutMode(layout_mode_);
      view_.ScrollTo(scroll_.x, scroll_.y);
    });
  }

  TextLine LineAt(int number) const {
    TextLine line = engine_.Positions.FirstLine(*engine_.Text.FirstPar());
    for (; line && number > 0; --number) line = line.Next();
    return line;
  }

  // The band of the text from `top` to `bottom`, at the corner of `area`.
  void Draw(TCanvas& canvas, const TRect& area, int top, int bottom) const {
    const double scale_x = static_cast<double>(canvas.PixelsPerInchX()) / kScreenPixelsPerInch;
    const double scale_y = static_cast<double>(canvas.PixelsPerInchY()) / kScreenPixelsPerInch;
    const TPoint origin{area.left, area.top - static_cast<int>(Round(top * scale_y))};
    const PaintJob job{.engine = engine_, .surface = Surface(canvas, origin, scale_x, scale_y), .printing = true};
    const SavedCanvas saved(canvas);
    canvas.IntersectClipRect({area.left, area.top, area.right, job.surface.ToDevice(TPoint{0, bottom}).y});
    const int last_page = engine_.Layout.PageAt(bottom);
    for (int page = engine_.Layout.PageAt(top); page <= last_page; ++page)
      PaintTextOfPage(job, engine_.Text.Edited(), page, top, bottom);
  }

 private:
  TWPRTFTextPaint& engine_;
  TextView& view_;
  const TSize window_ = view_.WindowSize();
  const TPoint scroll_{view_.ScrollX(), view_.ScrollY()};
  const TWPLayoutMode layout_mode_ = view_.GetLayoutMode();
  const int zoom_ = view_.GetZooming();
  const int x_offset_ = view_.GetXOffset();
  const bool word_wrap_ = view_.GetWordWrap();
  const ScopedValue<bool> quiet_;
};

RangeRenderer::RangeRenderer(TWPRTFTextPaint& engine) : engine_(engine) {}
RangeRenderer::~RangeRenderer() = default;

int RangeRenderer::RenderRange(TCanvas* canvas, const TRect& area, int start_line, RenderMode mode) {
  if (engine_.View.GetScreenResMode() == rm1440) {
    const auto* editor = dynamic_cast<const TComponent*>(engine_.Editor());
    throw EWPEngineModeError("Wrong ScreenResMode in object " + (editor ? editor->GetName() : std::string()));
  }
  const bool stays_open = mode == RenderMode::Open || (session_ && mode != RenderMode::Close);
  const ScopeExit close([&] {
    if (stays_open) return;
    session_.reset();
    engine_.View.InvalidateAll();
  });
  if (mode == RenderMode::Close) return 0;
  if (!session_) session_ = std::make_unique<Session>(engine_);
  const int resolution_x = canvas ? canvas->PixelsPerInchX() : kScreenPixelsPerInch;
  const int resolution_y = canvas ? canvas->PixelsPerInchY() : kScreenPixelsPerInch;
  const int height = MulDiv(area.Height(), kScreenPixelsPerInch, resolution_y);
  engine_.View.SetWindowSize({MulDiv(area.Width(), kScreenPixelsPerInch, resolution_x), height});
  if (mode == RenderMode::Open) return 0;

  TextLine line = session_->LineAt(start_line);
  if (!line) return 0;
  const int top = line->top;
  int bottom = top;
  int next = std::max(0, start_line);
  do {
    bottom = std::max(bottom, line->Bottom());
    line = line.Next();
    ++next;
  } while (line && line->Bottom() - top <= height);
  const bool ended = !line;

  last_bottom_ = area.top + MulDiv(bottom - top, resolution_y, kScreenPixelsPerInch);
  if (mode == RenderMode::Draw && canvas) session_->Draw(*canvas, area, top, bottom);
  return ended ? 0 : next;
}

}  // namespace quillbox::wp
