#include "gallery/pages.h"

namespace quillbox {
namespace {

constexpr const char* kLong =
    "People like the park and the quiet streets, but the traffic in the morning & the noise of the "
    "trains at night bother nearly everybody who was asked.";

void DrawFonts(TCanvas& c) {
  int y = 8;
  for (const char* name : {"Tahoma", "Arial", "Times New Roman", "Courier New", "Verdana", "Georgia"}) {
    c.Font().SetName(name);
    int x = 10;
    for (const int size : {8, 9, 10, 12, 16}) {
      c.Font().SetSize(size);
      const std::string text = name + std::string(" ") + std::to_string(size);
      c.TextOut(x, y, text);
      x += c.TextWidth(text) + 14;
    }
    y += c.TextHeight() + 2;
  }
  c.Font().SetName("Symbol");
  c.Font().SetSize(12);
  c.TextOut(10, y, "abgdep S \xA5 \xB3 \xD6");
  c.Font().SetName("Wingdings");
  c.TextOut(160, y, "l n p v \xA7 \xFC \xFB \xE0");
}

void DrawStyles(TCanvas& c) {
  int y = 8;
  for (const TFontStyles style : {0u, unsigned{fsBold}, unsigned{fsItalic}, unsigned{fsUnderline},
                                  unsigned{fsStrikeOut}, unsigned{fsBold} | fsItalic}) {
    c.Font().SetStyle(style);
    c.TextOut(10, y, "Caf\xE9 \x80 12.50 \x96 \x93quoted\x94");
    y += 18;
  }
  c.Font().SetStyle(0);
  for (int angle = 0; angle < 3600; angle += 300) {
    c.Font().SetOrientation(angle);
    c.TextOut(270, 66, "        turned");
  }
}

void DrawLayouts(TCanvas& c) {
  struct Sample {
    unsigned flags;
  };
  int x = 10;
  for (const unsigned flags :
       {unsigned{dtWordBreak}, dtWordBreak | dtCenter, dtWordBreak | dtRight, dtWordBreak | dtEndEllipsis}) {
    TRect rect{x, 8, x + 150, flags & dtEndEllipsis ? 56 : 100};
    c.Brush().SetColor(cl3DLight);
    c.FrameRect(rect.Inflated(4, 3));
    c.DrawText(kLong, rect, flags | dtNoPrefix);
    x += 172;
  }
  TRect line{10, 112, 330, 130};
  c.FrameRect(line.Inflated(4, 3));
  c.DrawText(kLong, line, dtSingleLine | dtVCenter | dtEndEllipsis | dtNoPrefix);
  TRect tabs{350, 112, 680, 130};
  c.FrameRect(tabs.Inflated(4, 3));
  c.DrawText("&Accelerator\tafter\ta tab", tabs, dtSingleLine | dtVCenter | dtExpandTabs);
}

void AddTexts(TWinControl* page, const std::string& heading, int height, void (*draw)(TCanvas&)) {
  AddDrawing(page, heading, 700, height, [draw](TCanvas& canvas) {
    canvas.Brush().SetStyle(bsClear);
    draw(canvas);
  });
}

}  // namespace

void AddTextPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Text");
  AddTexts(page, "Fonts", 210, DrawFonts);
  AddTexts(page, "Styles and angles", 130, DrawStyles);
  AddTexts(page, "Layout", 142, DrawLayouts);
}

}  // namespace quillbox
