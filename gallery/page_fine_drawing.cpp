// What charts and documents ask of the canvas: soft edges, translucence, scales, clips,
// foreign characters, and the recorded picture.
#include <cmath>

#include "gallery/pages.h"
#include "platform/ui/metafile/metafile.h"

namespace quillbox {
namespace {

constexpr TSize kTile{250, 120};
constexpr TColor kBlue = RGB(46, 108, 190), kOrange = RGB(232, 128, 36), kGreen = RGB(58, 156, 92);

void AddTile(TWinControl* row, const std::string& heading, std::function<void(TCanvas&)> draw) {
  auto* box = Make<TPaintBox>(AddSection(row, heading));
  box->SetMinSize(kTile.cx, kTile.cy);
  box->OnPaint = [box, draw = std::move(draw)](TObject*) {
    box->Canvas().Brush().SetColor(clWindow);
    box->Canvas().FillRect(box->ClientRect());
    draw(box->Canvas());
  };
}

void DrawSmoothing(TCanvas& c) {
  for (const bool smooth : {false, true}) {
    const int x = smooth ? 90 : 8;
    c.SetSmoothing(smooth);
    c.Brush().SetColor(clSkyBlue);
    c.Ellipse({x, 8, x + 70, 56});
    const TPoint line[] = {{x, 104}, {x + 22, 70}, {x + 44, 96}, {x + 70, 84}};
    c.Polyline(line);
  }
  c.Pen().SetWidth(12);
  c.Pen().SetColor(kBlue);
  int y = 24;
  for (const TPenEndStyle end : {esRound, esSquare, esFlat}) {
    c.Pen().SetEndStyle(end);
    c.MoveTo(185, y);
    c.LineTo(232, y);
    y += 34;
  }
}

void DrawTranslucent(TCanvas& c) {
  c.SetSmoothing(true);
  c.Pen().SetStyle(psClear);
  c.Brush().SetOpacity(130);
  double x = 10;
  for (const TColor color : {kBlue, kOrange, kGreen}) {
    c.Brush().SetColor(color);
    c.EllipseF({x, color == kOrange ? 44.0 : 8.0, x + 68, color == kOrange ? 112.0 : 76.0});
    x += 22.5;
  }
  const TBitmap icon = ProgramIcon(48);
  for (int i = 0; i < 3; ++i)
    c.BlendRect(TRect::Sized(136 + 28 * i, 10 + 26 * i, 48, 48), icon, {0, 0, 48, 48}, 255 - 85 * i);
}

void DrawGradients(TCanvas& c) {
  c.SetSmoothing(true);
  c.FillGradient(TPath().AddPie({8, 10, 108, 110}, 30, 300),
                 {TGradient::Kind::Radial, {58, 60}, {108, 60}, {clWhite, kOrange}});
  c.IntersectClipPath(TPath().AddRoundRect({122, 10, 242, 110}, 30, 30));
  c.FillGradient(TPath().AddRect({122, 10, 242, 110}),
                 {TGradient::Kind::Linear, {122, 10}, {242, 110}, {kBlue, clWhite, kGreen}});
  c.ResetClip();
  c.InvertRect({90, 50, 160, 70});
}

void DrawScales(TCanvas& c) {
  int y = 4;
  for (const double scale : {0.75, 1.0, 1.5, 2.0}) {
    c.SetScale(scale, scale);
    const TPoint at = c.FromDevice(c.GetOrigin() + TPoint{8, y});
    c.Rectangle(TRect::Sized(at.x, at.y, 114, 18));
    c.TextOut(at.x + 4, at.y + 2, "The same units");
    y += static_cast<int>(20 * scale) + 2;
  }
}

void DrawCharacters(TCanvas& c) {
  c.Font().SetSize(11);
  c.WideTextOut(8, 6, u"16 bits: \u0141\u00F3d\u017A \u03C7\u00B2 \u2264 \u0416\u0443\u043A");
  c.Font().SetCharset(204);
  c.TextOut(8, 34, "Cyrillic: \xD1\xEB\xEE\xE2\xE0\xF0\xFC");
  c.Font().SetCharset(161);
  c.TextOut(8, 62, "Greek: \xCB\xE5\xEE\xE9\xEA\xFC");
  c.Font().SetName("Some absent font");
  c.Font().SetPitch(fpFixed);
  c.TextOut(8, 90, "Fixed pitch: iiii mmmm");
}

void DrawSampleChart(TCanvas& c) {
  c.Pen().SetColor(clGray);
  c.Pen().SetStyle(psDot);
  for (int y = 30; y < 100; y += 24) c.LineF({30, 1.0 * y}, {240, 1.0 * y});
  c.Pen().SetStyle(psSolid);
  c.Brush().SetColor(kBlue);
  for (int i = 0; i < 4; ++i) c.Rectangle({40 + 30 * i, 88 - 16 * i, 60 + 30 * i, 103});
  c.SetSmoothing(true);
  c.Brush().SetColor(kGreen);
  c.Brush().SetOpacity(140);
  c.DrawPath(TPath().AddPie({140, 24, 214, 98}, 40, 280));
  std::vector<TPointF> wave;
  for (int x = 30; x <= 240; x += 3) wave.push_back({1.0 * x, 60 + 24 * std::sin(x / 24.0)});
  c.Pen().SetColor(kOrange);
  c.Pen().SetWidth(2);
  c.PolylineF(wave);
  c.Draw(222, 4, ProgramIcon(20));
  c.Brush().SetStyle(bsClear);
  c.TextOut(30, 4, "Words in each group");
  c.Font().SetOrientation(900);
  c.TextOut(6, 96, "Frequency");
}

TMetafile ThroughFile(TMetafile picture, bool enhanced) {
  TMemoryStream file;
  picture.SetEnhanced(enhanced);
  picture.SaveToStream(file);
  file.SetPosition(0);
  picture.LoadFromStream(file);
  return picture;
}

}  // namespace

void AddFineDrawingPage(Gallery& gallery) {
  TColumn* page = gallery.AddPage("Fine drawing");
  const auto add_row = [page] {
    auto* row = Make<TRow>(page);
    row->Spacing = 10;
    return row;
  };
  TRow* row = add_row();
  AddTile(row, "Smoothing off and on; ends", DrawSmoothing);
  AddTile(row, "Translucent fills, blended pictures", DrawTranslucent);
  AddTile(row, "Gradients, a clip, inverting", DrawGradients);
  row = add_row();
  AddTile(row, "Scaled mapping", DrawScales);
  AddTile(row, "Character sets and pitch", DrawCharacters);
  AddTile(row, "A chart, drawn at once", DrawSampleChart);
  row = add_row();
  const TMetafile recorded = TMetafile::Record(kTile.cx, kTile.cy, DrawSampleChart);
  AddTile(row, "Recorded, and enlarged", [recorded](TCanvas& c) {
    c.StretchDraw({-kTile.cx, -kTile.cy / 2, kTile.cx, kTile.cy * 3 / 2}, recorded);
  });
  AddTile(row, "Through an EMF file",
          [picture = ThroughFile(recorded, true)](TCanvas& c) { c.Draw(0, 0, picture); });
  AddTile(row, "Through a WMF file",
          [picture = ThroughFile(recorded, false)](TCanvas& c) { c.Draw(0, 0, picture); });
}

}  // namespace quillbox
