// The editors of bars and of what is like them.
#include "charting/editors/attributes/attribute_dialogs.h"
#include "charting/editors/series/series_editor.h"
#include "charting/engine/series/bar_series.h"

namespace quillbox::chart {
namespace {

using namespace fields;

class TBarSeriesEditor : public TSeriesEditor {
 public:
  explicit TBarSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    const auto edit_gradient = [this] { EditPlotGradientEx(this, Part<TChartGradient>("Gradient"), true); };
    Build({Beside({
        Column({Choice("CBBarStyle", "St&yle:", "BarStyle",
                       {"Rectangle", "Pyramid", "Invert. Pyramid", "Cylinder", "Ellipse", "Arrow", "Rect. Gradient",
                        "Cone"})
                    .ShownIf(Not(IsA("TImageBarSeries"))),
                Spin("SEBarwidth", "% Bar &Width:", "BarWidthPercent", 1, 100).Step(5),
                Spin("SEBarOffset", "% Bar O&ffset:", "OffsetPercent", -100, 100).Step(5),
                Check("CBDarkBar", "&Dark Bar 3D Sides", "Dark3D"),
                Check("CBBarSideMargins", "Bar S&ide Margins", "SideMargins"),
                Check("CBMarksAutoPosition", "&Auto Mark Position", "AutoMarkPosition")}),
        Column(
            {SeriesColorButton("BBarColor"), ColorEach(), BrushButton("BBarBrush", "&Pattern...", "Brush"),
             PenButton("BBarPen", "&Border...", "Pen"),
             Action("BGradient", "&Gradient...", edit_gradient).EnabledIf(Is("BarStyle", TBarStyle::RectGradient)),
             PenButton("BJoin", "&Join...", "JoinPen").ShownIf(IsA("TBarJoinSeries"))}),
    })});
  }

 private:
  void FormShow() override { AddTab("TStackBarSeriesEditor", PlotConst::kStack); }
};
using TBarJoinEditor = TBarSeriesEditor;  // which shows "Join" for such a series

class TStackBarSeriesEditor : public TSeriesEditor {
 public:
  explicit TStackBarSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    const auto focus_origin = [this] {
      Refresh();
      Control<TWinControl>("EYOrigin").FocusIfPossible();
    };
    Build({Beside({
        Radios("RGMultiBar", "&Multiple Bar:", "MultiBar", {"None", "Side", "Stacked", "Stacked 100%", "Side All"}),
        Column({Table(2, {Check("CBYOrigin", "Use &Origin:", "UseYOrigin").Then(focus_origin),
                          NumberBox("EYOrigin", "", "YOrigin").EnabledIf(On("UseYOrigin")),
                          Spin("EGroup", "&Stack Group:", "StackGroup", 0, 100)
                              .EnabledIf(Is("MultiBar", TMultiBar::Stacked, TMultiBar::Stacked100))})}),
    })});
  }
};

class TImageBarSeriesEditor : public TSeriesEditor {
 public:
  explicit TImageBarSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({Group("Image:",
                 {Beside({PicturePreview("Image1", "Image"),
                          Column({PictureButton("BBrowse", "Image"),
                                  Check("CBTiled", "&Tiled", "ImageTiled").EnabledIf(HasPicture("Image"))})})})});
  }

 private:
  void FormShow() override { AddTab("TBarSeriesEditor", PlotConst::kBar); }
};

class THistogramSeriesEditor : public TSeriesEditor {
 public:
  explicit THistogramSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({Beside({Column({SeriesColorButton("BAreaColor"), BrushButton("BBrush", "&Pattern...", "Brush"),
                           PenButton("BAreaLinePen", "&Border...", "Pen"),
                           PenButton("BAreaLinesPen", "&Lines...", "LinesPen")}),
                   Column({ColorEach(), Spin("Edit1", "&Transparency:", "Transparency", 0, 100).Step(5)})})});
  }
};

class TErrorSeriesEditor : public TSeriesEditor {
 public:
  explicit TErrorSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    const auto follow_pen = [this] {
      if (!HasBars()) TakeColorOf("ErrorPen");
    };
    Build({
        Row({PenButton("BPen", "&Border...", "ErrorPen").Then(follow_pen), ColorEach("&Color Each")}),
        Spin("SEBarwidth", "Error &Width:", "ErrorWidth", 0, 100),
        Radios("RGWidthUnit", "Width Units:", "ErrorWidthUnits", {"P&ercent", "P&ixels"}).Columns(2),
        Radios("RGStyle", "Style:", "ErrorStyle",
               {"&Left", "&Right", "Left &and Right", "&Top", "&Bottom", "T&op and Bottom"})
            .Columns(2)
            .ShownIf(IsA("TErrorSeries")),
    });
  }

 private:
  bool HasBars() const { return IsA("TErrorBarSeries")(); }
  void FormShow() override {
    if (HasBars()) AddTab("TBarSeriesEditor", PlotConst::kBar);
  }
};

class TPyramidSeriesEditor : public TSeriesEditor {
 public:
  explicit TPyramidSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({Beside({Column({SeriesColorButton("BColor"), BrushButton("Button1", "&Pattern...", "Brush"),
                           PenButton("BPen", "&Border...", "Pen")}),
                   Column({ColorEach(), Spin("Edit1", "&Size %:", "SizePercent", 0, 100).Step(5)})})});
  }
};

class TFunnelSeriesEditor : public TSeriesEditor {
 public:
  explicit TFunnelSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({Beside({Column({ColorButton("AboveColor", "&Above...", "AboveColor"),
                           ColorButton("WithinColor", "&Within...", "WithinColor"),
                           ColorButton("BelowColor", "B&elow...", "BelowColor")}),
                   Column({PenButton("ButtonPen1", "&Lines...", "LinesPen"),
                           PenButton("ButtonPen2", "&Border...", "Pen"),
                           BrushButton("Button1", "&Pattern...", "Brush")})}),
           Spin("Edit1", "&Dif. Limit:", "DifferenceLimit", 1, 50)});
  }
};

}  // namespace

void RegisterBarEditors() {
  RegisterEditor<TBarSeriesEditor>("TBarSeriesEditor");
  RegisterEditor<TStackBarSeriesEditor>("TStackBarSeriesEditor");
  RegisterEditor<TBarJoinEditor>("TBarJoinEditor");
  RegisterEditor<TImageBarSeriesEditor>("TImageBarSeriesEditor");
  RegisterEditor<THistogramSeriesEditor>("THistogramSeriesEditor");
  RegisterEditor<TErrorSeriesEditor>("TErrorSeriesEditor");
  RegisterEditor<TPyramidSeriesEditor>("TPyramidSeriesEditor");
  RegisterEditor<TFunnelSeriesEditor>("TFunnelSeriesEditor");
}

}  // namespace quillbox::chart
