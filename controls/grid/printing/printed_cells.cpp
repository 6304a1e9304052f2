#include "controls/grid/printing/printed_cells.h"

#include <cmath>
#include <numbers>

#include "controls/grid/adv_util.h"
#include "controls/grid/markup/html_renderer.h"
#include "controls/grid/painting/measure.h"
#include "controls/grid/parts.h"
#include "controls/grid/printing/print_plan.h"
#include "platform/base/numbers.h"
#include "platform/ui/printers.h"

namespace quillbox {
namespace {

constexpr int kIndent = 4;  // between the border and the text

int ToUnits(double pixels) { return static_cast<int>(Round(pixels * PrintedCells::kUnitsPerPixel)); }

// Draws in device pixels for as long as it lives.
class DevicePixels {
 public:
  explicit DevicePixels(TCanvas& canvas) : canvas_(canvas), mapping_(canvas.GetMapping()) {
    canvas_.SetMapping(TCanvas::Mapping::Pixels);
  }
  ~DevicePixels() { canvas_.SetMapping(mapping_); }

 private:
  TCanvas& canvas_;
  const TCanvas::Mapping mapping_;
};

TRect ToDevice(const TCanvas& canvas, const TRect& rect) {
  const TPoint a = canvas.ToDevice(rect.TopLeft()), b = canvas.ToDevice(rect.BottomRight());
  return {a.x, a.y, b.x, b.y};
}

// Whole letters only; "..." stands for what is left out.
std::string Shortened(std::string_view line, const FontMetrics& metrics, int width, bool keep_end) {
  const std::string dots = "...";
  for (int over = metrics.Width(line) + metrics.Width(dots) - width; over > 0 && !line.empty();) {
    over -= metrics.Width(keep_end ? line.substr(0, 1) : line.substr(line.size() - 1));
    line = line.substr(keep_end ? 1 : 0, line.size() - 1);
  }
  return keep_end ? dots + std::string(line) : std::string(line) + dots;
}

bool KeepsStateInText(TCellType type) {
  return type == ctDataCheckBox || type == ctDataImage || type == ctVirtCheckBox;
}

// The font of the page in pixels of the printer, for markup, which is drawn in these.
void SetMarkupFont(TFont& target, const TFont& font, double scale = 1) {
  target.Assign(font);
  target.SetPixelsPerInch(static_cast<int>(Round(Printer().PixelsPerInchY() * scale)));
  target.SetSize(font.GetSize());
}

// Heights count in units of the page, whatever the resolution of the canvas.
void SetPageFont(TFont& target, const TFont& font) {
  target.Assign(font);
  target.SetHeight(font.GetHeight());
}

void DrawRich(TAdvStringGrid& grid, TCanvas& canvas, const std::string& text, const TRect& area, double scale) {
  const TRect device = ToDevice(canvas, area);
  const DevicePixels pixels(canvas);
  PartsOf(grid).rich_text.Draw(canvas, text, device, canvas.PixelsPerInchX() * scale);
}

}  // namespace

void PrintedCells::SetPrintFont(TFont& target, const TFont& font, double scale) {
  const int points = font.GetSize();
  if (&target != &font) target.Assign(font);
  target.SetHeight(-static_cast<int>(points * 254 / 72.0 * scale));
}

int PrintedCells::LineHeight(const TFont& font) {
  TFont printed;
  SetPrintFont(printed, font);
  return printed.Metrics().height;
}

void PrintedCells::GetLook(int shown_col, int row, double scale, Look& look) {
  look.brush.SetColor(clWhite);
  look.font.Assign(settings_.Font);
  TGridDrawState state = 0;
  bool word_wrap = false;
  grid_.GetCellColors(shown_col, row, state, true, false, true, look.brush, look.font, look.halign, look.valign,
                      word_wrap);
  SetPrintFont(look.font, look.font, scale);
  // Cells on the right are read from their end; headings are told apart by how they begin.
  look.keeps_end = look.halign == taRightJustify && row >= grid_.GetFixedRows();
}

std::string PrintedCells::TextOf(int col, int row, TextKind& kind) {
  kind = TextKind::Plain;
  if (KeepsStateInText(grid_.GetCellType(col, row))) return {};
  std::string text = grid_.GetCellText(col, row);
  kind = CellTextKind(text, grid_.EnableHTML);
  if (kind == TextKind::Html || kind == TextKind::RichText) return text;
  text = grid_.ShownText(col, row);
  if (grid_.URLShow && !grid_.URLFull && IsURL(text)) StripURLPrefix(text);
  return text;
}

TPoint PrintedCells::GraphicSize(int col, int row, TSize cell) {
  if (!settings_.PrintGraphics) return {};
  const TPoint size = grid_.GetPrintGraphicSize(col, row, cell.cx, cell.cy, kUnitsPerPixel);
  return {ToUnits(size.x), ToUnits(size.y)};
}

// ---- Sizes ----

TSize PrintedCells::MeasureMarkup(const std::string& text) {
  HtmlRequest request = RequestWithPictures(grid_);
  request.measure_only = request.printing = true;
  request.print_scale = Printer().PixelsPerInchX() / 96.0;
  TCanvas& canvas = grid_.Canvas();
  const SavedCanvas saved(canvas);
  const int resolution = canvas.Font().GetPixelsPerInch();
  TFont old;
  old.SetPixelsPerInch(resolution);
  old.Assign(canvas.Font());
  SetMarkupFont(canvas.Font(), settings_.Font);
  const HtmlResult result = DrawHtml(canvas, text, {0, 0, 1'000'000, 1'000'000}, request);
  canvas.Font().SetPixelsPerInch(resolution);
  canvas.Font().Assign(old);
  return {MulDiv(result.width, 254, Printer().PixelsPerInchX()),
          MulDiv(result.height, 254, Printer().PixelsPerInchY())};
}

TSize PrintedCells::Measure(int shown_col, int row, int width) {
  const int col = grid_.RealColIndex(shown_col);
  TextKind kind;
  std::string text = TextOf(col, row, kind);
  TSize size;
  if (kind == TextKind::Html) {
    size = MeasureMarkup(text);
  } else if (kind == TextKind::RichText) {
    const int room = settings_.NoAutoSize ? static_cast<int>((width - 2 * kIndent) / kUnitsPerPixel) : 0;
    const TSize pixels = PartsOf(grid_).rich_text.Measure(text, std::max(0, room));
    size = {ToUnits(pixels.cx + 1) + 2 * kIndent, ToUnits(pixels.cy)};
  } else {
    Look look;
    GetLook(shown_col, row, 1, look);
    const FontMetrics& metrics = look.font.Metrics();
    const TPoint graphic = GraphicSize(col, row, {width, 0});
    int angle = 0;
    if (grid_.WordWrap && settings_.NoAutoSize && width > 0) {
      TCanvas& canvas = grid_.Canvas();
      TFont old;
      old.Assign(canvas.Font());
      SetPageFont(canvas.Font(), look.font);
      TRect box{0, 0, grid_.IsMergedAcross(col, row) ? 65535 : width, 0};
      canvas.DrawText(text.empty() ? "gh" : text, box, dtCalcRect | dtWordBreak | dtExpandTabs | dtNoPrefix);
      canvas.Font().Assign(old);
      size = {width, box.Height()};
    } else {
      const int lines = std::max(LineCount(text, grid_.Multilinecells), 1);
      if (text.empty()) text = "gh";
      for (int i = 0; i < lines; ++i)
        size.cx = std::max(size.cx, metrics.Width(TakeFirstLine(text, grid_.Multilinecells)) + graphic.x);
      size.cy = metrics.height * lines;
    }
    if (grid_.GetRotatedAngle(col, row, angle)) {
      const double a = angle * std::numbers::pi / 180;
      const auto part = [](double value) { return std::abs(static_cast<int>(Round(value))); };
      size = {part(std::cos(a) * size.cx) + part(std::sin(a) * size.cy),
              part(std::sin(a) * size.cx) + part(std::cos(a) * size.cy)};
    }
    size.cx = std::max(size.cx, graphic.x);
    size.cy = std::max(size.cy, graphic.y);
  }
  if (grid_.OnCustomCellSize) {
    TPoint wanted{size.cx, size.cy};
    grid_.OnCustomCellSize(&grid_, grid_.Canvas(), col, row, wanted, true);
    size = {wanted.x, wanted.y};
  }
  return size;
}

// ---- Drawing ----

void PrintedCells::Draw(TCanvas& canvas, const PrintPlan& plan, int shown_col, int row, TRect box, int row_height,
                        int right_end, int lowest) {
  const int col = grid_.RealColIndex(shown_col);
  Look look;
  GetLook(shown_col, row, plan.scale, look);
  if (box.right > plan.page.cx) box.right = right_end;
  canvas.Brush().Assign(look.brush);
  SetPageFont(canvas.Font(), look.font);
  if (look.brush.GetStyle() != bsClear && ColorToRGB(look.brush.GetColor()) != clWhite) canvas.FillRect(box);
  canvas.Brush().SetStyle(bsClear);

  TextKind kind;
  const std::string text = TextOf(col, row, kind);
  const TRect text_box = settings_.PrintGraphics ? DrawGraphic(canvas, col, row, box, !text.empty(), look) : box;
  int angle = 0;
  grid_.GetRotatedAngle(col, row, angle);
  if (kind == TextKind::Html)
    DrawMarkup(canvas, text, {text_box.left + kIndent, text_box.top - plan.eighth, text_box.right, text_box.bottom},
               plan.scale);
  else if (kind == TextKind::RichText)
    DrawRich(grid_, canvas, text,
             {text_box.left + kIndent, text_box.top - plan.eighth, text_box.right, text_box.bottom}, plan.scale);
  else if (!text.empty())
    DrawPlain(canvas, look, text, text_box, row_height, angle);

  if (grid_.OnCustomCellDraw) {
    const TRect device = ToDevice(canvas, box);
    const DevicePixels pixels(canvas);
    SetMarkupFont(canvas.Font(), settings_.Font, plan.scale);
    grid_.OnCustomCellDraw(&grid_, canvas, col, row, 0, device, true);
  }
  const bool cut_below = box.bottom < lowest;  // a merged range that goes on below the page
  if (cut_below) box.bottom = box.top - row_height;
  DrawLines(canvas, shown_col, row, box, cut_below);
}

void PrintedCells::DrawMarkup(TCanvas& canvas, const std::string& text, const TRect& area, double scale) {
  const TRect device = ToDevice(canvas, area);
  const DevicePixels pixels(canvas);
  SetMarkupFont(canvas.Font(), settings_.Font, scale);
  HtmlRequest request = RequestWithPictures(grid_);
  request.printing = true;
  request.print_scale = canvas.PixelsPerInchX() / 96.0 * scale;
  DrawHtml(canvas, text, device, request);
}

void PrintedCells::DrawPlain(TCanvas& canvas, const Look& look, std::string text, const TRect& box, int row_height,
                             int angle) {
  const FontMetrics& metrics = look.font.Metrics();
  const unsigned side = look.halign == taRightJustify ? dtRight : look.halign == taCenter ? dtCenter : dtLeft;
  if (grid_.WordWrap && settings_.NoAutoSize && angle == 0) {
    TRect area{box.left + ToUnits(2), box.top, box.right, box.bottom};
    canvas.DrawText(text, area, side | dtWordBreak | dtExpandTabs | dtNoPrefix | dtEditControl);
    return;
  }
  const int lines = std::max(LineCount(text, grid_.Multilinecells), 1);
  if (angle != 0) {
    // Placed as on the screen, where y grows downwards.
    const std::string line = TakeFirstLine(text, grid_.Multilinecells);
    const TRect down{box.left, -box.top, box.right, -box.bottom};
    const TPoint start =
        RotatedTextOrigin(down, angle, {metrics.Width(line), metrics.height}, look.halign, look.valign, {0, 0});
    canvas.Font().SetOrientation(-angle * 10);
    canvas.TextRect(box, start.x, -start.y, line);
    canvas.Font().SetOrientation(0);
    return;
  }
  if (lines == 1 && grid_.EnhTextSize && settings_.NoAutoSize) {
    TRect area{box.left + 2, box.top, box.right, box.bottom};
    canvas.DrawText(text, area, side | dtSingleLine | dtVCenter | dtNoPrefix | dtEndEllipsis);
    return;
  }
  // Texts keep the same air above and below, or stand as the cell says.
  const int height = box.top - box.bottom;
  const int room = height - metrics.height * lines;
  int y = box.top - std::min(room, row_height / 8);
  TRect clip = box;  // a text that is cut off does not touch its neighbour
  if (look.halign == taLeftJustify) clip.right -= 3 * kIndent;
  if (look.valign == vtaCenter) y = box.top - room / 2;
  if (look.valign == vtaBottom) y = box.top - room;
  for (int i = 0; i < lines; ++i, y -= metrics.height) {
    std::string line = TakeFirstLine(text, grid_.Multilinecells);
    if (metrics.Width(line) > box.right - box.left)
      line = Shortened(line, metrics, clip.right - clip.left - kIndent, look.keeps_end);
    const int width = metrics.Width(line);
    int x = box.left + kIndent;
    if (look.halign == taRightJustify) x = box.right - kIndent - width;
    if (look.halign == taCenter) x = box.left + (box.right - box.left - width) / 2;
    canvas.TextRect(clip, x, y, line);
  }
}

namespace {

// `text` comes as the whole cell and is left as the room beside the graphic.
TRect PlaceGraphic(TPoint size, TCellHAlign halign, TCellVAlign valign, TRect& text) {
  const TRect box = text;
  TRect place{box.left + ToUnits(1), box.top, 0, 0};
  switch (halign) {
    case haLeft:
    case haBeforeText: text.left = place.left + size.x; break;
    case haRight:
    case haAfterText: place.left = text.right = box.right - size.x; break;
    case haCenter: place.left = (box.left + box.right - size.x) / 2; break;
    case haFull: place.left = box.left; break;
  }
  place.right = halign == haFull ? box.right : place.left + size.x;
  switch (valign) {
    case vaTop: break;
    case vaAboveText: text.top = box.top - size.y; break;
    case vaBottom: place.top = box.bottom + size.y; break;
    case vaUnderText: place.top = text.bottom = box.bottom + size.y; break;
    case vaCenter: place.top = (box.top + box.bottom + size.y) / 2; break;
    case vaFull: break;
  }
  place.bottom = valign == vaFull ? box.bottom : place.top - size.y;
  return place;
}

void DrawImages(TCanvas& canvas, const TImageList& images, const std::vector<int>& shown, TPoint at, bool in_a_row,
                TColor ground) {
  const TPoint one{ToUnits(images.GetWidth()), ToUnits(images.GetHeight())};
  for (const int index : shown) {
    if (index >= 0 && index < images.Count()) {
      TBitmap picture(images.GetWidth(), images.GetHeight());
      picture.Canvas().Brush().SetColor(ground);
      picture.Canvas().FillRect({0, 0, images.GetWidth(), images.GetHeight()});
      images.Draw(picture.Canvas(), 0, 0, index);
      canvas.StretchDraw({at.x, at.y, at.x + one.x, at.y - one.y}, picture);
    }
    if (in_a_row)
      at.x += one.x;
    else
      at.y -= one.y;
  }
}

}  // namespace

// Returns the room that is left for the text.
TRect PrintedCells::DrawGraphic(TCanvas& canvas, int col, int row, const TRect& box, bool has_text,
                                const Look& look) {
  const TCellGraphic* graphic = grid_.GetCellGraphicObject(col, row);
  if (!graphic) return box;
  const TCellType type = graphic->CellType;
  const bool check = type == ctCheckBox || type == ctDataCheckBox || type == ctVirtCheckBox;
  const TPoint size = GraphicSize(col, row, {box.right - box.left, box.top - box.bottom});
  if (size.x <= 0 || size.y <= 0) return box;

  TCellHAlign halign = graphic->CellHAlign;
  if (check && !has_text && look.halign != taLeftJustify) halign = look.halign == taCenter ? haCenter : haRight;
  TRect text = box;
  const TRect place = PlaceGraphic(size, halign, graphic->CellVAlign, text);

  if (check) {
    bool checked = false;
    grid_.GetCheckBoxState(col, row, checked);
    const TRect device = ToDevice(canvas, place);
    const DevicePixels pixels(canvas);
    canvas.DrawFrameControl(device, TFrameControl::CheckBox, (checked ? unsigned{fcChecked} : 0u) | fcFlat);
  } else if (type == ctFilePicture) {
    if (const auto* picture = graphic->ObjectAs<TFilePicture>()) {
      const TRect device = ToDevice(canvas, place);
      const DevicePixels pixels(canvas);
      picture->Draw(canvas, device);
    }
  } else if (type == ctBitmap || type == ctIcon || type == ctPicture) {
    const auto* picture = graphic->ObjectAs<TGraphic>();
    if (const auto* holder = graphic->ObjectAs<TPicture>()) picture = holder->GetGraphic();
    if (picture) canvas.StretchDraw(place, *picture);
  } else if ((type == ctImageList || type == ctDataImage || type == ctImages) && grid_.GridImages) {
    std::vector<int> shown;
    if (const TIntList* list = type == ctImages ? grid_.GetImagesList(col, row) : nullptr) {
      shown = list->Items();
    } else {
      shown.push_back(type == ctImageList ? graphic->CellIndex
                                          : static_cast<int>(StrToIntDef(grid_.GetCellText(col, row), -1)));
    }
    DrawImages(canvas, *grid_.GridImages, shown, place.TopLeft(), graphic->CellBoolean, look.brush.GetColor());
  }
  return text;
}

void PrintedCells::DrawLines(TCanvas& canvas, int shown_col, int row, const TRect& box, bool cut_below) {
  TCellBorders borders = 0;
  const TPrintBorders style = settings_.Borders;
  if (style == pbSingle || style == pbDouble) borders = cbTop | cbLeft | cbRight | cbBottom;
  if (style == pbHorizontal || style == pbAroundHorizontal) borders = cbTop | cbBottom;
  if (style == pbVertical || style == pbAroundVertical) borders = cbLeft | cbRight;
  TPen old;
  old.Assign(canvas.Pen());
  grid_.DoGetCellPrintBorder(grid_.RealColIndex(shown_col), row, canvas.Pen(), borders);
  if (cut_below) borders &= ~static_cast<unsigned>(cbBottom);
  const int width = canvas.Pen().GetWidth();
  const auto line = [&](int x1, int y1, int x2, int y2) {
    canvas.MoveTo(x1, y1);
    canvas.LineTo(x2, y2);
  };
  if (borders & cbLeft) line(box.left, box.top, box.left, box.bottom);
  if (borders & cbRight) line(box.right - width, box.top, box.right - width, box.bottom);
  if (borders & cbTop) line(box.left, box.top, box.right, box.top);
  if (borders & cbBottom) line(box.left, box.bottom + width, box.right, box.bottom + width);
  canvas.Pen().Assign(old);
}

}  // namespace quillbox
