#include <algorithm>
#include <vector>

#include "engine/text_functions.h"
#include "platform/base/numbers.h"
#include "platform/ui/forms.h"
#include "platform/ui/printers.h"
#include "workbench/picture_files.h"

namespace quillbox::workbench {

namespace {

// Scales are told against the size on the screen.
constexpr double kLeastLegibleScale = 0.6;  // makes 5.4 points of 9
constexpr double kScaleOfSeveralSheets = 0.8;
constexpr int kMargin = 32;  // in pixels of the screen; the sheet's number stands in it

// Where the stretch up to `length` is cut into pieces of at most `room`, its two ends included.
std::vector<int> Cuts(int from, int length, int room, int first_cut, int step) {
  std::vector<int> cuts{from};
  while (cuts.back() + room < length) {
    const int farthest = cuts.back() + room;
    const int between_rows = farthest - (farthest - first_cut) % std::max(step, 1);
    cuts.push_back(farthest > first_cut && between_rows > cuts.back() ? between_rows : farthest);
  }
  cuts.push_back(length);
  return cuts;
}

// A picture spread over the sheets of the printer as it is set now.
class Sheets {
 public:
  Sheets(const DrawnPicture& picture, const TPrinter& printer)
      : picture_(picture), dots_(static_cast<double>(printer.PixelsPerInchX()) / TScreen::PixelsPerInch()) {
    room_ = {static_cast<int>(printer.PageWidth() / dots_) - 2 * kMargin,
             static_cast<int>(printer.PageHeight() / dots_) - 2 * kMargin};
    if (room_.cx < kMargin || room_.cy < kMargin) throw EPrinter("This paper is too small. Choose a larger one.");
    scale_ = std::min(WidthScale(), static_cast<double>(room_.cy) / picture_.size.cy);
    if (scale_ >= kLeastLegibleScale) {
      parts_.push_back(TRect::Sized(0, 0, picture_.size.cx, picture_.size.cy));
      return;
    }
    if (picture_.in_width) picture_ = picture.in_width(static_cast<int>(room_.cx / kScaleOfSeveralSheets));
    scale_ = std::clamp(WidthScale(), kLeastLegibleScale, kScaleOfSeveralSheets);
    Spread();
  }

  int Count() const { return static_cast<int>(parts_.size()); }

  void Draw(TCanvas& canvas, int sheet, const std::string& cases) const {  // from 1; `cases`: in the margin
    canvas.Font().SetPixelsPerInch(TScreen::PixelsPerInch());  // sizes in points are scaled with all the rest
    const TRect& part = parts_[sheet - 1];
    const double left = kMargin + (Count() == 1 ? (room_.cx - part.Width() * scale_) / 2 : 0);
    const double body_left = left + headings_.x * scale_, body_top = kMargin + headings_.y * scale_;
    DrawPart(canvas, {part.left, 0, part.right, headings_.y}, body_left, kMargin);
    DrawPart(canvas, {0, part.top, headings_.x, part.bottom}, left, body_top);
    DrawPart(canvas, part, body_left, body_top);
    DrawBelow(canvas, (Count() > 1 ? Format("%s  %d/%d    ", {picture_.title, sheet, Count()}) : "") + cases);
  }

 private:
  double WidthScale() const { return static_cast<double>(room_.cx) / picture_.size.cx; }
  int Dots(double pixels) const { return static_cast<int>(Round(pixels * dots_)); }

  void Spread() {
    const auto room = [&](int pixels) { return static_cast<int>(Round(pixels / scale_)); };
    const TSize sheet{room(room_.cx), room(room_.cy)};
    const TPoint first = picture_.first_cut;
    // Headings that would take most of each sheet stand on the first ones only.
    if (picture_.repeat_headings)
      headings_ = {first.x < sheet.cx / 2 ? first.x : 0, first.y < sheet.cy / 2 ? first.y : 0};
    const std::vector<int> xs =
        Cuts(headings_.x, picture_.size.cx, sheet.cx - headings_.x, first.x, picture_.cut_step.cx);
    const std::vector<int> ys =
        Cuts(headings_.y, picture_.size.cy, sheet.cy - headings_.y, first.y, picture_.cut_step.cy);
    for (std::size_t y = 1; y < ys.size(); ++y)
      for (std::size_t x = 1; x < xs.size(); ++x) parts_.push_back({xs[x - 1], ys[y - 1], xs[x], ys[y]});
  }

  void DrawPart(TCanvas& canvas, const TRect& part, double left, double top) const {
    if (part.Empty()) return;
    const SavedCanvas saved(canvas);
    canvas.SetOrigin(Dots(left - part.left * scale_), Dots(top - part.top * scale_));
    canvas.SetScale(dots_ * scale_, dots_ * scale_);
    canvas.IntersectClipRect(part);
    picture_.draw(canvas, part);
  }

  void DrawBelow(TCanvas& canvas, const std::string& text) const {
    const SavedCanvas saved(canvas);
    canvas.Font().Assign(TFont("Arial", 8));
    canvas.Font().SetColor(clBlack);
    canvas.Brush().SetStyle(bsClear);
    const double width = canvas.TextWidth(text), scale = std::min(1.0, room_.cx / std::max(width, 1.0));
    canvas.SetOrigin(Dots(kMargin + (room_.cx - width * scale) / 2),
                     Dots(kMargin + room_.cy + canvas.TextHeight() / 2));
    canvas.SetScale(dots_ * scale, dots_ * scale);
    canvas.TextOut(0, 0, text);
  }

  DrawnPicture picture_;
  const double dots_;  // of the printer, for one pixel of the screen
  TSize room_;         // on a sheet, in pixels of the screen
  double scale_ = 1;
  TPoint headings_;  // their width and height on each sheet
  std::vector<TRect> parts_;
};

bool PrintSheets(const DrawnPicture& picture, const std::string& cases, const PrintRange& range,
                 TProgress& progress) {
  const Sheets sheets(picture, Printer());
  const int first = range.from, last = range.LastOf(sheets.Count());
  PrintJob job(Printer(), picture.title);
  for (int sheet = first; sheet <= last; ++sheet) {
    progress.Percent(100.0 * sheet / last);
    if (progress.Stopped()) return false;
    if (sheet > first) Printer().NewPage();
    sheets.Draw(Printer().Canvas(), sheet, cases);
  }
  job.Finish();
  return true;
}

}  // namespace

// The sheets are counted again after the dialog, where the user may have chosen other paper.
bool PrintGraphic(Workbench& workbench, const DrawnPicture& picture, const study::Origin& origin,
                  PassDisplay* display) {
  if (workbench.PassRuns() || picture.size.cx <= 0 || picture.size.cy <= 0) return false;
  const std::string cases = ReplaceText(origin.For(study::Reader::Picture), "\r\n", "; ");
  Printer().SetOrientation(picture.size.cx > picture.size.cy ? poLandscape : poPortrait);
  PrintRange range{.to = Sheets(picture, Printer()).Count()};
  if (!ChoosePrinter(picture.title, range)) return false;
  return workbench.RunTask(
      {"Printed: " + picture.title, "Nothing was printed"},
      [&](TProgress& progress) {
        progress.Status("Printing");
        return PrintSheets(picture, cases, range, progress);
      },
      display);
}

}  // namespace quillbox::workbench
