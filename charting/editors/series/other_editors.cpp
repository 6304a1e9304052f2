// The editors of shapes, Gantt bars, arrows, candles, box plots and calendars.
#include "charting/editors/series/series_editor.h"
#include "charting/engine/series/range_series.h"
#include "charting/engine/series/shape_series.h"

namespace quillbox::chart {
namespace {

using namespace fields;

class TChartShapeEditor : public TSeriesEditor {
 public:
  explicit TChartShapeEditor(TComponent* owner) : TSeriesEditor(owner) {
    const Condition may_be_round =
        Both(Is("Style", TChartShapeStyle::Rectangle), [this] { return style_chosen_ || !IsIn3D(); });
    Build({Pages(
        "PageControl1",
        {
            Page(
                "TabStyle", "Style",
                {Row({Choice("CBStyle", "&Style:", "Style",
                             {"Rectangle", "Circle", "Vertical Line", "Horiz. Line", "Triangle", "Invert. Triangle",
                              "Line", "Diamond", "Cube", "Cross", "Diagonal Cross", "Star", "Pyramid",
                              "Invert. Pyramid"})
                          .Then([this] { style_chosen_ = true; }),
                      Check("CBTrans", "Tra&nsparent", "Transparent"),
                      Check("CBRound", "&Round Rectangle", "RoundRectangle").EnabledIf(may_be_round)}),
                 Row({ColorButton("BShapeColor", "&Color...", "SeriesColor"),
                      PenButton("BShapePen", "Bor&der...", "Pen"),
                      BrushButton("BShapeBrush", "&Pattern...", "Brush"),
                      GradientButton("Button1", "&Gradient...", "Gradient")}),
                 Beside({Radios("RGAlign", "&Horiz. Alignment", "Alignment", {"Left", "Center", "Right"})
                             .Columns(3)
                             .Values({taLeftJustify, taCenter, taRightJustify}),
                         Radios("RGVertAlign", "&Alignment", "VertAlign", {"Top", "Center", "Bottom"}).Columns(3)}),
                 Memo("MemoText", "Te&xt:", "Text")}),
            Page("TabPosition", "Position",
                 {Corner("SEX0", "&Left:", &TChartShape::GetX0, &TChartShape::SetX0),
                  Corner("SEX1", "&Right", &TChartShape::GetX1, &TChartShape::SetX1),
                  Corner("SEY0", "&Top:", &TChartShape::GetY0, &TChartShape::SetY0),
                  Corner("SEY1", "&Bottom:", &TChartShape::GetY1, &TChartShape::SetY1),
                  Choice("CBUnits", "&Units:", "XYStyle", {"Pixels", "Axis", "Axis Origin"})}),
            FontPage("TabText", "Text", "Font"),
        })});
  }

 private:
  TChartShape& Shape() const { return Subject<TChartShape>(); }
  void FormShow() override { Control("MemoText").Font().Assign(Shape().Font()); }

  Field Corner(const char* name, const char* caption, double (TChartShape::*get)() const,
               void (TChartShape::*set)(double)) {
    return NumberBox(name, caption, "")
        .ReadsText([this, get] { return Shape().GetCount() == 2 ? FloatToStr((Shape().*get)()) : ""; })
        .WritesText([this, set](const std::string& text) { (Shape().*set)(StrToFloat(text)); });
  }

  bool style_chosen_ = false;
};

class TGanttSeriesEditor : public TSeriesEditor {
 public:
  explicit TGanttSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({Beside(
        {Column({SeriesColorButton("BColor"), PenButton("BConnLines", "Co&nnecting Lines...", "ConnectingPen")}),
         Column({ColorEach(), Spin("SEPointVertSize", "&Height:", "Pointer.VertSize", 1, 1000)})})});
  }

 private:
  void FormShow() override { AddPointerTab(PlotConst::kGantt); }
};

class TArrowSeriesEditor : public TSeriesEditor {
 public:
  explicit TArrowSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    const auto let_colors_show = [this] {
      if (Series().GetColorEachPoint()) Part<TBrush>("Pointer.Brush").SetColor(clDefault);
    };
    Build({Beside({Column({SeriesColorButton("BArrowColor"), BrushButton("BBrush", "&Pattern...", "Pointer.Brush"),
                           PenButton("BPen", "&Border...", "Pointer.Pen")}),
                   Column({ColorEach().Then(let_colors_show), Spin("SEArrowWidth", "&Width:", "ArrowWidth", 1, 100),
                           Spin("SEArrowHeight", "&Height:", "ArrowHeight", 1, 100)})})});
  }
};

class TCandleEditor : public TSeriesEditor {
 public:
  explicit TCandleEditor(TComponent* owner) : TSeriesEditor(owner) {
    const Condition bar = Is("CandleStyle", TCandleStyle::Bar);
    Build({Beside({Radios("RGStyle", "Style:", "CandleStyle", {"&Stick", "&Bar", "Open Close"}),
                   Column({Check("CBShowOpen", "Show &Open", "ShowOpenTick").EnabledIf(bar),
                           Check("CBShowClose", "Show &Close", "ShowCloseTick").EnabledIf(bar),
                           Check("CBDraw3D", "Draw &3D", "Draw3D").EnabledIf(Not(bar)),
                           Check("CBDark3D", "Dar&k 3D", "Dark3D").EnabledIf(Not(bar))}),
                   Column({ColorButton("BUpColor", "&Up Close...", "UpCloseColor"),
                           ColorButton("BDownColor", "&Down Close...", "DownCloseColor"),
                           PenButton("Button1", "Bo&rder...", "Pen")})}),
           Spin("SEWidth", "Candle &Width:", "CandleWidth", 0, 100)});
  }
};

class TBoxSeriesEditor : public TSeriesEditor {
 public:
  explicit TBoxSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({Table(3, {PenButton("BMedian", "&Median...", "MedianPen"),
                     NumberBox("EPos", "&Position:", "Position").ReportsErrors(),
                     PenButton("BWhisker", "&Whisker...", "WhiskerPen"),
                     NumberBox("ELength", "&Length:", "WhiskerLength").ReportsErrors()})});
  }

 private:
  void FormShow() override {
    AddPointerTab(PlotConst::kBox);
    AddPointerTab(PlotConst::kExtrOut, "ExtrOut");
    AddPointerTab(PlotConst::kMildOut, "MildOut");
  }
};

class TCalendarSeriesEditor : public TSeriesEditor {
 public:
  explicit TCalendarSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    const auto cell = [](const char* caption, const char* path) {
      return Page("", caption, {Pages("", {ShapePages(path)})});
    };
    Build({Pages("PageControl1",
                 {
                     Page("TabOptions", "Options",
                          {Table(2, {Check("CBWeekDays", "Show &Weekdays", "WeekDays.Visible"),
                                     Check("CBWeekUpper", "&Uppercase", "WeekDays.UpperCase"),
                                     Check("CBMonths", "Show &Months", "Months.Visible"),
                                     Check("CBMonthUpper", "U&ppercase", "Months.UpperCase"),
                                     Check("CBTrailing", "&Trailing days", "Trailing.Visible"),
                                     Check("CBToday", "Show T&oday", "Today.Visible"),
                                     Check("CBPrevious", "Show Pr&evious Button", "PreviousButtonVisible"),
                                     Check("CBNext", "Show Ne&xt Button", "NextButtonVisible"),
                                     PenButton("ButtonPen1", "&Lines...", "Pen")})}),
                     cell("Days", "Days"),
                     cell("Weekdays", "WeekDays"),
                     cell("Today", "Today"),
                     cell("Sunday", "Sunday"),
                     cell("Trailing", "Trailing"),
                     cell("Months", "Months"),
                 })});
  }
};

}  // namespace

void RegisterOtherEditors() {
  RegisterEditor<TChartShapeEditor>("TChartShapeEditor");
  RegisterEditor<TGanttSeriesEditor>("TGanttSeriesEditor");
  RegisterEditor<TArrowSeriesEditor>("TArrowSeriesEditor");
  RegisterEditor<TCandleEditor>("TCandleEditor");
  RegisterEditor<TBoxSeriesEditor>("TBoxSeriesEditor");
  RegisterEditor<TCalendarSeriesEditor>("TCalendarSeriesEditor");
}

}  // namespace quillbox::chart
