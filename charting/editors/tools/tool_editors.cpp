#include "charting/editors/tools/tool_editors.h"

#include "charting/editors/common/translate.h"
#include "charting/editors/pages/axis_page.h"
#include "charting/editors/pages/series_page.h"

namespace quillbox::chart {
namespace {

using namespace fields;

// What the editors of tools for a series, and those of tools for an axis, begin with.
class TToolEditor : public TEditorForm {
 protected:
  using TEditorForm::TEditorForm;
  TCustomChart* Chart() const { return Subject<TPlotCustomTool>().GetParentChart(); }
  TPlotCustomToolSeries& SeriesTool() const { return Subject<TPlotCustomToolSeries>(); }

  // `without`: what the tool works on while it has no series.
  Field SeriesChoice(const char* without = PlotConst::kNone) {
    return Choice("CBSeries", "&Series:", "")
        .ItemsFrom([this, without] {
          Names names;
          for (const TChartSeries* series : SeriesItems())
            names.push_back(series ? SeriesTitleOrName(*series) : Translated(without));
          return names;
        })
        .Reads([this] { return PlaceIn(SeriesItems(), SeriesTool().GetSeries()); })
        .Writes([this](int item) { SeriesTool().SetSeries(SeriesItems().at(item)); })
        .EnabledIf([this] { return SeriesItems().size() > 1; });
  }

  Field AxisChoice() {
    return Choice("CBAxis", "&Axis:", "")
        .ItemsFrom([this] { return Chart() ? WithoutDepth(AxisNames(*Chart())) : Names(); })
        .Reads([this] { return PlaceIn(AxisItems(), Subject<TPlotCustomToolAxis>().GetAxis()); })
        .Writes([this](int item) { Subject<TPlotCustomToolAxis>().SetAxis(AxisItems().at(item)); });
  }

  static Field ToolPen(const char* caption) { return PenButton("BPen", caption, "Pen"); }

 private:
  template <class T>
  static int PlaceIn(const std::vector<T*>& items, const T* item) {
    const auto found = std::find(items.begin(), items.end(), item);
    return found == items.end() ? -1 : static_cast<int>(found - items.begin());
  }

  template <class List>
  static List WithoutDepth(List axes) {
    axes.erase(axes.begin() + static_cast<int>(TChartAxis::Place::Depth));
    return axes;
  }

  std::vector<TChartAxis*> AxisItems() const {
    return Chart() ? WithoutDepth(Chart()->Axes()) : std::vector<TChartAxis*>();
  }

  std::vector<TChartSeries*> SeriesItems() const {
    std::vector<TChartSeries*> items{nullptr};
    if (Chart())
      for (TChartSeries* series : Chart()->SeriesList())
        if (series->GetListed()) items.push_back(series);
    return items;
  }
};

struct TSeriesToolEditor : TToolEditor {
  explicit TSeriesToolEditor(TComponent* owner) : TToolEditor(owner) { Build({SeriesChoice()}); }
};

struct TAxisToolEditor : TToolEditor {
  explicit TAxisToolEditor(TComponent* owner) : TToolEditor(owner) {
    Build({AxisChoice(), Row({ToolPen("&Border...")})});
  }
};

struct TCursorToolEditor : TToolEditor {
  explicit TCursorToolEditor(TComponent* owner) : TToolEditor(owner) {
    Build({SeriesChoice(), Choice("CBStyle", "S&tyle:", "Style", {"Horizontal", "Vertical", "Both"}),
           Check("CBSnap", "S&nap", "Snap").EnabledIf([this] { return SeriesTool().GetSeries() != nullptr; }),
           Check("CBFollow", "&Follow mouse", "FollowMouse"), Row({ToolPen("&Pen...")})});
  }
};

struct TDrawLineEdit : TToolEditor {
  explicit TDrawLineEdit(TComponent* owner) : TToolEditor(owner) {
    Build({SeriesChoice(), Choice("CBButton", "&Mouse button:", "Button", {"Left", "Right", "Middle"}),
           Check("CBEnable", "&Enable drawing", "EnableDraw"), Check("CBSelect", "E&nable Select", "EnableSelect"),
           Row({ToolPen("&Pen...")})});
  }
};

struct TChartImageToolEditor : TToolEditor {
  explicit TChartImageToolEditor(TComponent* owner) : TToolEditor(owner) {
    Build({SeriesChoice(),
           Group("Image:", {Row({PicturePreview("Image1", "Picture"), PictureButton("Button1", "Picture")})})});
  }
};

struct TNearestToolEdit : TToolEditor {
  explicit TNearestToolEdit(TComponent* owner) : TToolEditor(owner) {
    Build({SeriesChoice(), Choice("CBStyle", "S&tyle:", "Style", {"None", "Circle", "Rectangle", "Diamond"}),
           Spin("Edit1", "S&ize:", "Size", 0, 200), Check("CBDrawLine", "&Draw Line", "DrawLine"),
           Row({ToolPen("&Pen..."), BrushButton("Button1", "&Brush...", "Brush")})});
  }
};

struct TMarksTipToolEdit : TToolEditor {
  explicit TMarksTipToolEdit(TComponent* owner) : TToolEditor(owner) {
    Names styles = MarkStyleNames();
    for (std::string& style : styles)  // a list shows "&&" as it stands
      if (const size_t doubled = style.find("&&"); doubled != std::string::npos) style.erase(doubled, 1);
    Build({SeriesChoice(PlotConst::kAll), Choice("CBMarkStyle", "S&tyle:", "Style").Items(styles),
           Spin("EDelay", "&Delay:", "MouseDelay", 0, 30000).Step(50).Unit("msec."),
           Radios("RGMouseAction", "Mouse action:", "MouseAction", {"Move", "Click"}).Columns(2)});
  }
};

struct TDragMarksToolEditor : TToolEditor {
  explicit TDragMarksToolEditor(TComponent* owner) : TToolEditor(owner) {
    Build({SeriesChoice(PlotConst::kAll),
           Row({Action("Button1", "&Reset positions", [this] { ResetPositions(); })})});
  }

  void ResetPositions() const {
    if (TChartSeries* series = SeriesTool().GetSeries()) return series->Marks().ResetPositions();
    if (!Chart()) return;
    for (TChartSeries* series : Chart()->SeriesList()) series->Marks().ResetPositions();
  }
};

struct TColorLineToolEditor : TToolEditor {
  explicit TColorLineToolEditor(TComponent* owner) : TToolEditor(owner) {
    Build({AxisChoice(), NumberBox("EValue", "&Value: ", "Value"), Check("CBAllowDrag", "Allow &Drag", "AllowDrag"),
           Check("CBDragRepaint", "Drag &Repaint", "DragRepaint"),
           Check("CBNoLimitDrag", "No &Limit Drag", "NoLimitDrag"), Row({ToolPen("&Border...")})});
  }
};

struct TColorBandToolEditor : TToolEditor {
  explicit TColorBandToolEditor(TComponent* owner) : TToolEditor(owner) {
    Build({AxisChoice(), NumberBox("EStart", "&Start value:", "StartValue"),
           NumberBox("EEnd", "&End value:", "EndValue"), Spin("ETrans", "&Transparency:", "Transparency", 0, 100),
           Check("CBDrawBehind", "&Draw Behind", "DrawBehind"),
           Beside({Column({ColorButton("ButtonColor1", "&Color...", "Color"), ToolPen("&Border...")}),
                   Column({BrushButton("BPattern", "&Pattern...", "Brush"),
                           GradientButton("BGradient", "&Gradient...", "Gradient")})})});
  }
};

struct TAxisArrowToolEditor : TToolEditor {
  explicit TAxisArrowToolEditor(TComponent* owner) : TToolEditor(owner) {
    Build({AxisChoice(), Choice("CBPos", "&Position:", "Position", {"Start", "End", "Both"}),
           Spin("ELength", "&Length:", "Length", 0, 100),
           Spin("Edit1", "&Scroll:", "ScrollPercent", 1, 100).Unit("%"),
           Check("CBInv", "&Inverted Scroll", "ScrollInverted"),
           Row({ToolPen("&Border..."), BrushButton("Button1", "&Pattern...", "Brush")})});
  }
};

struct TAnnotationToolEdit : TEditorForm {
  explicit TAnnotationToolEdit(TComponent* owner) : TEditorForm(owner) {
    const Condition custom = On("Shape.CustomPosition");
    Build({Pages(
        "PageControl1",
        {
            Page("TabOptions", "Options",
                 {Memo("MemoText", "&Text:", "Text"),
                  Group("Position:",
                        {Choice("CBPos", "&Auto:", "Position",
                                {"Left top", "Left bottom", "Right top", "Right bottom"})
                             .Then([this] { SetNumber("Shape.CustomPosition", false); }),
                         Row({Check("CBCustPos", "&Custom", "Shape.CustomPosition"),
                              Spin("ECustLeft", "L&eft:", "Shape.Left", -100, 1000).Step(5).EnabledIf(custom),
                              Spin("ECustTop", "T&op:", "Shape.Top", -100, 1000).Step(5).EnabledIf(custom)})})}),
            ShapePages("Shape"),
        })});
  }
};

}  // namespace

TEditorForm* CreateToolEditor(const std::string& class_name, TComponent* owner) {
  RegisterEditor<TSeriesToolEditor>("TSeriesToolEditor");
  RegisterEditor<TAxisToolEditor>("TAxisToolEditor");
  RegisterEditor<TCursorToolEditor>("TCursorToolEditor");
  RegisterEditor<TDrawLineEdit>("TDrawLineEdit");
  RegisterEditor<TChartImageToolEditor>("TChartImageToolEditor");
  RegisterEditor<TNearestToolEdit>("TNearestToolEdit");
  RegisterEditor<TMarksTipToolEdit>("TMarksTipToolEdit");
  RegisterEditor<TDragMarksToolEditor>("TDragMarksToolEditor");
  RegisterEditor<TColorLineToolEditor>("TColorLineToolEditor");
  RegisterEditor<TColorBandToolEditor>("TColorBandToolEditor");
  RegisterEditor<TAxisArrowToolEditor>("TAxisArrowToolEditor");
  RegisterEditor<TAnnotationToolEdit>("TAnnotationToolEdit");
  return CreateRegisteredEditor(class_name, owner);
}

}  // namespace quillbox::chart
