#include "gallery/pages.h"
#include "platform/ui/pictures.h"

namespace quillbox {
namespace {

TRow* AddRow(TWinControl* page) {
  auto* row = Make<TRow>(page);
  row->Spacing = 20;
  row->CrossAlign = TCrossAlign::Start;
  return row;
}

void DrawLines(TCanvas& c) {
  int y = 12;
  for (const TPenStyle style : {psSolid, psDash, psDot, psDashDot, psDashDotDot, psSmallDots}) {
    c.Pen().SetStyle(style);
    c.MoveTo(10, y);
    c.LineTo(120, y);
    c.MoveTo(130, y);
    c.LineTo(220, y + 12);
    y += 14;
  }
  c.Pen().SetStyle(psSolid);
  for (int width = 1; width <= 5; ++width) {
    c.Pen().SetWidth(width);
    c.MoveTo(225 + 10 * width, 12);
    c.LineTo(225 + 10 * width, 92);
  }
}

void DrawShapes(TCanvas& c) {
  c.Pen().SetColor(clNavy);
  c.Brush().SetColor(clSkyBlue);
  c.Rectangle({10, 10, 60, 50});
  c.RoundRect({70, 10, 120, 50}, 12, 12);
  c.Ellipse({130, 10, 180, 50});
  const TPoint star[] = {{215, 10}, {228, 50}, {192, 25}, {238, 25}, {202, 50}};
  c.Polygon(star);
  c.Pie({10, 60, 60, 100}, {60, 80}, {35, 60});
  c.Arc({70, 60, 120, 100}, {120, 80}, {70, 80});
  c.Brush().SetStyle(bsClear);
  c.Pen().SetStyle(psDash);
  c.Rectangle({130, 60, 180, 100});
  c.Pen().SetStyle(psSolid);
  const TPoint wave[] = {{190, 80}, {200, 62}, {212, 98}, {224, 62}, {236, 90}};
  c.Polyline(wave);
}

void DrawFills(TCanvas& c) {
  int x = 10;
  for (const TBrushStyle style : {bsHorizontal, bsVertical, bsFDiagonal, bsBDiagonal, bsCross, bsDiagCross}) {
    c.Brush().SetColor(clTeal);
    c.Brush().SetStyle(style);
    c.Rectangle({x, 10, x + 32, 42});
    x += 38;
  }
  c.GradientFill({10, 52, 120, 92}, clWhite, clNavy, false);
  c.GradientFill({130, 52, 232, 92}, clCream, clOlive, true);
}

void DrawEdges(TCanvas& c) {
  struct Look {
    TEdgeStyle inner, outer;
  };
  int x = 10;
  for (const Look look :
       {Look{esRaised, esRaised}, {esLowered, esLowered}, {esRaised, esLowered}, {esNone, esLowered}}) {
    c.Brush().SetColor(clBtnFace);
    TRect rect{x, 10, x + 50, 42};
    c.FillRect(rect);
    c.DrawEdge(rect, look.inner, look.outer);
    x += 60;
  }
  c.DrawFocusRect({10, 52, 60, 84});
  c.Brush().SetColor(clHighlight);
  c.FillRect({70, 52, 120, 84});
  c.DrawFocusRect({72, 54, 118, 82});
  c.Brush().SetColor(clRed);
  c.FrameRect({130, 52, 180, 84});
}

void DrawControls(TCanvas& c) {
  int y = 10;
  for (const unsigned state : {0u, unsigned{fcPushed}, unsigned{fcHot}, unsigned{fcInactive}}) {
    int x = 10;
    for (const unsigned tick : {0u, unsigned{fcChecked}, unsigned{fcMixed}}) {
      c.DrawFrameControl(TRect::Sized(x, y + 2, 14, 14), TFrameControl::CheckBox, state | tick);
      x += 22;
    }
    for (const unsigned tick : {0u, unsigned{fcChecked}}) {
      c.DrawFrameControl(TRect::Sized(x, y + 2, 14, 14), TFrameControl::RadioButton, state | tick);
      x += 22;
    }
    for (const TFrameControl control :
         {TFrameControl::PushButton, TFrameControl::ScrollUp, TFrameControl::ScrollDown, TFrameControl::ScrollLeft,
          TFrameControl::ScrollRight, TFrameControl::ComboArrow}) {
      c.DrawFrameControl(TRect::Sized(x, y, 18, 18), control, state);
      x += 22;
    }
    y += 24;
  }
}

void DrawPictures(TCanvas& c) {
  TBitmap bitmap(24, 24);
  bitmap.Canvas().GradientFill({0, 0, 24, 24}, clYellow, clRed, true);
  bitmap.Canvas().Brush().SetColor(clFuchsia);
  bitmap.Canvas().Rectangle({6, 6, 18, 18});
  c.Draw(10, 10, bitmap);
  c.StretchDraw({44, 10, 92, 58}, bitmap);
  c.CopyRect({102, 10, 150, 58}, bitmap, {0, 24, 24, 0});
  c.BrushCopy({160, 10, 208, 58}, bitmap, {0, 0, 24, 24}, clFuchsia);
  c.Draw(218, 10, bitmap.Greyed());
}

}  // namespace

void AddDrawingPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Drawing");
  auto* first = AddRow(page);
  AddDrawing(first, "Lines", 290, 110, DrawLines);
  AddDrawing(first, "Shapes", 250, 110, DrawShapes);
  auto* second = AddRow(page);
  AddDrawing(second, "Fills", 290, 102, DrawFills);
  AddDrawing(second, "Borders", 250, 102, DrawEdges);
  auto* third = AddRow(page);
  AddDrawing(third, "Parts of controls", 290, 110, DrawControls);
  AddDrawing(third, "Pictures", 250, 110, DrawPictures);
}

}  // namespace quillbox
