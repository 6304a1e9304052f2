#include "controls/grid/rich/rich_text.h"

#include <algorithm>
#include <cmath>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/base/streams.h"
#include "wordproc/document/edit/queries.h"
#include "wordproc/engine/paint/print_layout.h"
#include "wordproc/formats/formats.h"

namespace quillbox {
namespace {
constexpr int kTwipsPerPixel = wp::kTwipsPerInch / wp::kScreenPixelsPerInch;
constexpr int kEndlessWidth = 40 * wp::kTwipsPerInch, kEndlessHeight = 200 * wp::kTwipsPerInch;
}  // namespace

// The cell is a page without margins.
struct RichCellText::Engine {
  void SetWidth(int twips) {
    wp::PageBlock& page = paint.Text.Header.Page;
    const wp::PageBlock wanted{
        .Width = std::max(twips, kTwipsPerPixel), .Height = kEndlessHeight, .DefaultTabstop = page.DefaultTabstop};
    if (page == wanted) return;
    page = wanted;
    paint.Text.Header.SignalChange();
  }

  wp::TWPRTFTextPaint paint;
  wp::PrintLayout on_paper{paint};
  std::string rtf;
};

RichCellText::RichCellText() = default;
RichCellText::~RichCellText() = default;

RichCellText::Engine& RichCellText::Loaded(const std::string& rtf) {
  if (!engine_) {
    wp::RegisterFormats();
    engine_ = std::make_unique<Engine>();
  }
  if (engine_->rtf == rtf) return *engine_;
  wp::TWPRTFText& text = engine_->paint.Text;
  text.Clear();
  text.Io.TextLoadFormat = "RTF";
  TMemoryStream stream(rtf);
  text.Io.LoadFromStream(stream);
  text.PrintHeaderFooter = wp::wprNever;
  engine_->rtf = rtf;
  return *engine_;
}

std::string RichCellText::Plain(const std::string& rtf) {
  std::string text = Utf16ToAnsi(wp::GetTextBuffer(Loaded(rtf).paint.Text));
  text.erase(text.find_last_not_of("\r\n") + 1);
  return text;
}

TSize RichCellText::Measure(const std::string& rtf, int width) {
  Engine& engine = Loaded(rtf);
  engine.SetWidth(width > 0 ? width * kTwipsPerPixel : kEndlessWidth);
  wp::TextLayout& layout = engine.paint.Layout;
  if (layout.PageCount() == 0) return {};
  const wp::PageRecord page = layout.Pages().front();
  const int far = layout.ToUnits(kEndlessWidth) / 4;  // a line that begins there is centred or flush right
  int widest = 0;
  for (wp::TextLine line = page.first; line; line = line.Next())
    widest = std::max(widest, line->width + (line->left < far ? line->left : 0));
  const double scale = 1.0 * wp::kScreenPixelsPerInch / layout.Settings.Resolution;
  const auto pixels = [scale](int units) { return static_cast<int>(std::ceil(units * scale)); };
  return {pixels(widest), pixels(page.text_bottom - page.text_top)};
}

void RichCellText::Draw(TCanvas& canvas, const std::string& rtf, const TRect& rect, double pixels_per_inch,
                        TColor ink) {
  if (rect.Empty()) return;
  Engine& engine = Loaded(rtf);
  engine.SetWidth(static_cast<int>(Round(rect.Width() * wp::kTwipsPerInch / pixels_per_inch)));
  wp::TWPRTFTextPaint& paint = engine.paint;
  const ScopedValue own_colors(paint.Text.Header.Colors, paint.Text.Header.Colors);
  wp::PaintModes mode{wp::PaintMode::Printing};
  if (ink != clNone) {
    paint.Text.Header.Colors.fill({ColorToRGB(ink), true});
    mode = {wp::PaintMode::Printing, wp::PaintMode::NoShading};
  }
  if (mode != paint.View.GetPaintMode()) paint.View.SetPaintMode(mode);

  TFont font;
  TBrush brush;
  font.Assign(canvas.Font());
  brush.Assign(canvas.Brush());
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect(rect);
  paint.Painter.PaintPage(
      canvas, 0,
      {.corner = rect.TopLeft(), .pixels_per_inch_x = pixels_per_inch, .pixels_per_inch_y = pixels_per_inch});
  canvas.Font().Assign(font);
  canvas.Brush().Assign(brush);
}

}  // namespace quillbox
