// The pages for what lies around and behind the plot: legend, titles, panel and walls.
#include "charting/editors/common/tab_control.h"
#include "charting/editors/pages/chart_pages.h"

namespace quillbox::chart {
namespace {

using namespace fields;

template <class Items, class Item>
int PlaceOf(const Items& items, const Item* item) {
  return static_cast<int>(std::find(items.begin(), items.end(), item) - items.begin());
}

Field CustomPlace(int least, const Condition& custom) {
  return Column({Check("CBCustPos", "&Custom:", "CustomPosition"),
                 Spin("ECustLeft", "L&eft:", "Left", least, 1000).Step(5).EnabledIf(custom),
                 Spin("ECustTop", "T&op:", "Top", least, 1000).Step(5).EnabledIf(custom)});
}

}  // namespace

TFormPlotLegend::TFormPlotLegend(TComponent* owner) : TEditorForm(owner) {
  const Condition automatic = Off("CustomPosition");
  Build({Pages(
      "PageControl1",
      {
          Page(
              "TabStyle", "Style",
              {Beside({Column({Check("CBShow", "&Visible", "Visible"), Check("CBInverted", "&Inverted", "Inverted"),
                               Check("CBBoxes", "C&heck boxes", "CheckBoxes"),
                               Check("CBFontColor", "&Font Series Color", "FontSeriesColor")}),
                       Column({Choice("CBLegendStyle", "Legend &Style:", "LegendStyle",
                                      {"Automatic", "Series Names", "Series Values", "Last Values"}),
                               Choice("CBLegStyle", "Text St&yle:", "TextStyle",
                                      {"Plain", "Left Value", "Right Value", "Left Percent", "Right Percent",
                                       "X Value", "Value", "Percent", "X and Value", "X and Percent"}),
                               Spin("EVertSpacing", "V&ert. Spacing:", "VertSpacing", -10, 100),
                               Row({PenButton("BDivLines", "&Dividing Lines...", "DividingLines")})})})}),
          Page("TabPosition", "Position",
               {Beside({Radios("RGPosition", "Position", "Alignment", {"&Left", "&Right", "&Top", "&Bottom"}),
                        Column({Check("CBResizeChart", "Resi&ze Chart", "ResizeChart").EnabledIf(automatic),
                                Spin("SEMargin", "&Margin:", "", -1000, 1000)
                                    .Reads([this] { return Number(MarginInUse()); })
                                    .Writes([this](int margin) { SetNumber(MarginInUse(), margin); })
                                    .EnabledIf(automatic),
                                Spin("SETopPos", "&Position Offset %:", "TopPos", -100, 100).EnabledIf(automatic)}),
                        CustomPlace(-100, On("CustomPosition"))})}),
          Page("TabSymbols", "Symbols",
               {Spin("SEColWi", "&Width:", "Symbol.Width", 0, 100).Step(5),
                Choice("CBColWUnits", "Width &Units:", "Symbol.WidthUnits", {"Percent", "Pixels"}),
                Choice("CBSymbolPos", "&Position:", "Symbol.Position", {"Left", "Right"}),
                Check("CBContinuous", "&Continuous", "Symbol.Continuous")}),
          ShapePages(""),
      })});
}

const char* TFormPlotLegend::MarginInUse() const {
  return Subject<TChartLegend>().IsVerticalLayout() ? "HorizMargin" : "VertMargin";
}

TFormPlotTitle::TFormPlotTitle(TComponent* owner, TCustomChart& chart) : TEditorForm(owner) {
  const std::array titles{&chart.Title(), &chart.SubTitle(), &chart.SubFoot(), &chart.Foot()};
  Build({
      Row({Choice("CBTitles", "", "", {"Title", "SubTitle", "SubFoot", "Foot"})
               .Reads([this, titles] { return PlaceOf(titles, GetSubject()); })
               .Writes([this, titles](int item) { Edit(titles.at(item)); })}),
      Pages("PageControl1",
            {
                Page("TabStyle", "Style",
                     {Beside({Column({Check("CBVisible", "&Visible", "Visible"),
                                      Check("CBAdjust", "&Adjust Frame", "AdjustFrame")}),
                              Radios("RGAlign", "Alignment:", "Alignment", {"&Left", "&Center", "&Right"})
                                  .Columns(3)
                                  .Values({taLeftJustify, taCenter, taRightJustify})}),
                      Memo("MText", "&Text:", "Text")}),
                Page("TabPosition", "Position", {CustomPlace(-1000, On("CustomPosition"))}),
                ShapePages(""),
            }),
  });
}

TFormPlotPanel::TFormPlotPanel(TComponent* owner) : TEditorForm(owner) {
  SetCaption("Panel Editor");
  const Condition has_image = HasPicture("BackImage");
  Build({Pages(
      "PageControl1",
      {
          Page("TabBackground", "Background",
               {Row({ColorButton("BPanelColor", "&Color...", "Color").Then([this] {
                  Subject<TCustomChart>().Changed();
                })}),
                Group("Back Image:",
                      {Beside({Column({PictureButton("BBrowseImage", "BackImage"),
                                       Check("CBImageInside", "I&nside", "BackImageInside").EnabledIf(has_image),
                                       Check("CBTransp", "&Transparent", "BackImageTransp")
                                           .Reads(Both(has_image, On("BackImageTransp")))
                                           .EnabledIf(has_image)}),
                               Radios("RGBitmap", "St&yle", "BackImageMode", {"Stretch", "Tile", "Center"})
                                   .EnabledIf(has_image)})})}),
          Page("TabBorders", "Borders",
               {Beside({Radios("RGBevelIn", "Bevel &Inner:", "BevelInner", {"None", "Lowered", "Raised"}),
                        Radios("RGBevelOut", "Bevel &Outer:", "BevelOuter", {"None", "Lowered", "Raised"}),
                        Column({Spin("SEPanelWi", "Widt&h:", "BevelWidth", 0, 100)})}),
                Row({Check("CBPanelBorder", "&Border", "BorderStyle"),
                     Spin("SEPanelBor", "&Width:", "BorderWidth", 0, 100)})}),
          GradientPage("TabGradient", "Gradient", "Gradient"),
      })});
}

TFormPlotWall::TFormPlotWall(TComponent* owner) : TEditorForm(owner) {
  const auto show_gradient = [this] {
    if (Wall().Gradient().GetVisible()) Wall().SetTransparent(false);
  };
  Build({
      Check("CBView3dWalls", "&Visible Walls")
          .Reads([this] { return Wall().ParentChart()->GetView3DWalls(); })
          .Writes([this](int on) { Wall().ParentChart()->SetView3DWalls(on); }),
      Custom(
          "TabSubWalls", [this](TWinControl* parent) { return MakeTabs(parent); }, [this] { ShowTabs(); })
          .Grows(),
      Beside({Column({ColorButton("BWallColor", "&Color...", "Color"), PenButton("BWallPen", "B&order...", "Pen"),
                      BrushButton("BWallBrush", "&Pattern...", "Brush"),
                      GradientButton("BGradient", "&Gradient...", "Gradient").Then(show_gradient)}),
              Column({Check("CBVisible", "V&isible", "Visible"), Check("CBTransp", "&Transparent", "Transparent"),
                      Check("CBDark3D", "&Dark 3D", "Dark3D").EnabledIf(On("Size")),
                      Spin("SEWallSize", "Siz&e:", "Size", 0, 100)})}),
  });
  // All tabs share the settings.
  Control("BWallColor").GetParent()->GetParent()->SetParent(Control<TTabControl>("TabSubWalls").Body);
}

std::array<TChartWall*, 4> TFormPlotWall::Walls() const {
  TCustomChart& chart = *Wall().ParentChart();
  return {&chart.LeftWall(), &chart.RightWall(), &chart.BottomWall(), &chart.BackWall()};
}

TControl* TFormPlotWall::MakeTabs(TWinControl* parent) {
  auto* tabs = Make<TTabControl>(parent);
  tabs->Body->Padding = 10;
  tabs->SetTabs({"Left", "Right", "Bottom", "Back"});
  tabs->OnChange = [this, tabs](TObject*) { Edit(Walls().at(tabs->GetActivePageIndex())); };
  return tabs;
}

void TFormPlotWall::ShowTabs() {
  Control<TTabControl>("TabSubWalls").SetActivePageIndex(PlaceOf(Walls(), &Wall()));
}

}  // namespace quillbox::chart
