// The El panel, combo boxes, link label, frames and HTML captions.
#include "controls/el/boxes/color_combo.h"
#include "controls/el/boxes/panel.h"
#include "controls/el/boxes/url_label.h"
#include "controls/el/html/html_render.h"
#include "gallery/pages.h"

namespace quillbox {
namespace {

using namespace el;

TElPanel* AddPanel(TWinControl* parent, const std::string& caption) {
  auto* panel = Make<TElPanel>(parent, caption);
  panel->SetUseXPThemes(false);
  panel->SetMinSize(84, 50);
  return panel;
}

void AddBackgrounds(TWinControl* row) {
  TBitmap tile(24, 24);
  tile.Canvas().GradientFill({0, 0, 24, 24}, clSkyBlue, clWhite, true);
  const char* names[] = {"Tiled", "Stretched", "Colour", "Centred", "Across", "Down", "Top left"};
  for (int type = bgtTileBitmap; type <= bgtTopLeftBitmap; ++type) {
    TElPanel* panel = AddPanel(row, names[type]);
    panel->SetBackground(tile);
    panel->SetGradientStartColor(clMoneyGreen);
    panel->SetGradientEndColor(clWhite);
    panel->SetBackgroundType(static_cast<TElBkGndType>(type));
  }
}

void AddDesk(TWinControl* section) {
  auto* desk = Make<TPanel>(section);
  desk->SetMinSize(0, 90);
  auto* ground = new TElImageForm(desk);
  ground->SetGradientStartColor(clSkyBlue);
  ground->SetGradientEndColor(clCream);
  ground->SetBackgroundType(bgtHorzGradient);
  const auto place = [&](int left, const std::string& caption) {
    TElPanel* panel = AddPanel(desk, caption);
    panel->SetBounds(left, 12, 130, 64);
    return panel;
  };
  place(12, "Move my top")->SetTopGrabHandle({true, true, 8, ghkMove, bvRaised});
  TElPanel* sized = place(160, "Size me");
  sized->SetResizable(true);
  sized->SetSizeGrip(true);
  TElPanel* tinted = place(308, "Tinted, movable");
  tinted->SetImageForm(ground);
  tinted->SetColor(clYellow);
  tinted->SetAlphaLevel(60);
  tinted->SetMovable(true);
}

void AddCombos(TWinControl* row) {
  Make<TElColorCombo>(row);
  auto* classic = Make<TElColorCombo>(row);
  classic->SetUseXPThemes(false);
  classic->SetOptions(cco4BitColors);
  auto* flat = Make<TElAdvancedComboBox>(row);
  flat->SetUseXPThemes(false);
  flat->SetFlat(true);
  flat->AutoCompletion = flat->HorizontalScroll = true;
  flat->Items().SetTextStr("completes\nwhat is typed\nand scrolls sideways where an item is too long for it");
  flat->SetItemIndex(0);
  Make<TElURLLabel>(row, "A link")->URL = "www.example.org";
}

void AddDrawings(TWinControl* section) {
  auto* box = Make<TPaintBox>(section);
  box->SetMinSize(600, 170);
  box->OnPaint = [box](TObject*) {
    TCanvas& canvas = box->Canvas();
    for (int type = fbtFlat; type <= fbtColorLineBorder; ++type)
      DrawFlatFrame(canvas, TRect::Sized(type * 40, 0, 34, 24), clHighlight, static_cast<TElFlatBorderType>(type),
                    ebRect, clWindow);
    TElHTMLRender render;
    render.OwnCaption.SetBaseFont(box->Font());
    render.ParseCaption(
        "<p align=center><font size=+3 color=navy><b>A caption</b></font><p>It has <i>styles</i>, x<sup>2</sup>, "
        "<font bgcolor=yellow>colours</font> and <a href=x>links</a>, and it wraps where its room ends.<hr>"
        "<ul><li>one<li>two &amp; three</ul>",
        300, true);
    render.PaintCaption(canvas, {}, TRect::Sized(0, 34, 300, 136));
  };
}

}  // namespace

void AddElBoxesPage(Gallery& gallery) {
  TColumn* page = gallery.AddPage("El boxes");
  TColumn* panels = AddSection(page, "Panels");
  AddBackgrounds(Make<TRow>(panels));
  AddDesk(panels);
  AddCombos(Make<TRow>(AddSection(page, "Combo boxes and a link")));
  AddDrawings(AddSection(page, "Frames and HTML"));
}

}  // namespace quillbox
