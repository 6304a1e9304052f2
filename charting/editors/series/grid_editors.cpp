// The editors of series with three values for a point: surfaces, contours and points in a box.
#include "charting/editors/series/series_editor.h"
#include "charting/engine/series/grid_series.h"

namespace quillbox::chart {
namespace {

using namespace fields;

class TGrid3DSeriesEditor : public TSeriesEditor {
 public:
  explicit TGrid3DSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    const Condition defined = [this] { return Grid() && Grid()->IsGridDefined(); };
    const Condition flat = IsA("TColorGridSeries");
    Build({
        Group("Color Mode:",
              {Table(2, {Mode("RGColor", "&Series:", Coloring::Series),
                         Row({ColorButton("BColor", "C&olor...", "SeriesColor")}),
                         Mode("RGRange", "&Range:", Coloring::Range),
                         Row({ColorButton("BFromColor", "From...", "StartColor"),
                              ColorButton("BMidColor", "Middle...", "MidColor"),
                              ColorButton("BToColor", "To...", "EndColor")}),
                         Mode("RGPalette", "&Palette:", Coloring::Palette),
                         Row({Spin("SEPalette", "S&teps:", "PaletteSteps", 1, 1000),
                              Choice("CBPalStyle", "St&yle:", "PaletteStyle", {"Pale", "Strong"})})})}),
        Group("Grid size:",
              {Row({Spin("SEXGrid", "&X:", "", 1, 1000)
                        .Reads([this] { return Grid() ? Grid()->GetNumXValues() : 1; })
                        .Writes([this](int count) { Grid()->CreateValues(count, Grid()->GetNumZValues()); })
                        .EnabledIf(defined),
                    Spin("SEZGrid", "&Z:", "", 1, 1000)
                        .Reads([this] { return Grid() ? Grid()->GetNumZValues() : 1; })
                        .Writes([this](int count) { Grid()->CreateValues(Grid()->GetNumXValues(), count); })
                        .EnabledIf(defined),
                    Spin("EDepth", "&Depth:", "TimesZOrder", 1, 100).ShownIf(Not(flat))})}),
        Row({Check("CBIrreg", "&Irregular", "IrregularGrid").ShownIf(IsA("TCustom3DGridSeries")),
             PenButton("BGrid", "&Grid...", "Pen").ShownIf(flat)}),
    });
  }

 private:
  enum class Coloring { Series, Range, Palette };
  TCustom3DGridSeries* Grid() const { return dynamic_cast<TCustom3DGridSeries*>(GetSubject()); }

  Coloring GetColoring() const {
    return Number("UseColorRange") ? Coloring::Range : Number("UsePalette") ? Coloring::Palette : Coloring::Series;
  }

  Field Mode(const char* name, const char* caption, Coloring coloring) {
    return Radio(name, caption)
        .Reads([this, coloring] { return GetColoring() == coloring; })
        .Writes([this, coloring](int) {
          if (coloring == Coloring::Series) Series().SetColorEachPoint(false);
          SetNumber("UseColorRange", coloring == Coloring::Range);
          SetNumber("UsePalette", coloring == Coloring::Palette);
        });
  }
};
using TColorGridEditor = TGrid3DSeriesEditor;  // which has a pen in place of the depth for such a series

class TSurfaceSeriesEditor : public TSeriesEditor {
 public:
  explicit TSurfaceSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({
        Row({PenButton("Button2", "&Pen...", "Pen"), BrushButton("Button3", "&Brush...", "Brush"),
             BrushButton("Button1", "S&ide Brush...", "SideBrush"),
             PenButton("BLines", "&Lines...", "WaterLines").ShownIf(IsA("TWaterFallSeries"))}),
        Radios("RadioGroup1", "&Drawing Mode:", "", {"Solid", "WireFrame", "DotFrame"})
            .Columns(3)
            .Reads([this] { return Surface().GetWireFrame()  ? kWires
                                   : Surface().GetDotFrame() ? kDots
                                                             : kSolid; })
            .Writes([this](int mode) {
              Surface().SetWireFrame(mode == kWires);
              Surface().SetDotFrame(mode == kDots);
            }),
        Check("CBSmooth", "&Smooth palette", "SmoothPalette"),
    });
  }

 private:
  static constexpr int kSolid = 0, kWires = 1, kDots = 2;
  TSurfaceSeries& Surface() const { return Subject<TSurfaceSeries>(); }
  void FormShow() override { AddGrid3DTab(); }
};
using TWaterFallEditor = TSurfaceSeriesEditor;

class TContourSeriesEditor : public TSeriesEditor {
 public:
  explicit TContourSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    const Condition automatic = On("AutomaticLevels"), has_level = [this] { return Level() != nullptr; };
    const auto rebuild = [this] { Contour().CreateAutoLevels(); };
    Build({
        Row({PenButton("Button2", "&Pen...", "Pen"), Check("CBYPosLevel", "&Levels position", "YPositionLevel")}),
        Spin("SEYPos", "&Vertical Position:", "YPosition", 0, 100).EnabledIf(Off("YPositionLevel")),
        Group("Levels:",
              {Row({Check("CBAutoLevels", "&Automatic", "AutomaticLevels"),
                    Spin("SENum", "&Number:", "NumLevels", 1, 150).Then(rebuild).EnabledIf(automatic),
                    ColorEach("&Color Each").Then(rebuild).EnabledIf(automatic)}),
               Row({Spin("ELevel", "&Level:", "", 0, 149)
                        .Reads([this] { return ChosenLevel(); })
                        .Writes([this](int level) { level_ = level; })
                        .AllowIf([this](int level) { return level < Contour().GetNumLevels(); }),
                    Swatch("SHColor", "")
                        .Reads([this] { return static_cast<int>(Level() ? Level()->GetColor() : clWhite); })
                        .Writes([this](int color) { Level()->SetColor(static_cast<TColor>(color)); })
                        .EnabledIf(has_level),
                    NumberBox("EValue", "", "")
                        .ReadsText([this] { return Level() ? FormatFloat("0.###", Level()->GetUpToValue()) : ""; })
                        .WritesText([this](const std::string& text) { Level()->SetUpToValue(StrToFloat(text)); })
                        .ReportsErrors()
                        .EnabledIf(has_level)})}),
    });
  }

 private:
  TContourSeries& Contour() const { return Subject<TContourSeries>(); }
  void FormShow() override { AddGrid3DTab(); }

  TContourLevel* Level() const {
    TContourLevels& levels = Contour().Levels();
    return level_ < levels.Count() ? &levels.Items(level_) : nullptr;
  }

  // Keeps the chosen level among those that there are.
  int ChosenLevel() { return level_ = std::min(level_, Contour().GetNumLevels() - 1); }

  int level_ = 0;
};

class TTriSurfaceSeriesEditor : public TSeriesEditor {
 public:
  explicit TTriSurfaceSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({PenButton("Button2", "&Pen...", "Pen"), PenButton("Button1", "&Outline...", "Border"),
           BrushButton("Button3", "&Brush...", "Brush")});
  }

 private:
  void FormShow() override { AddGrid3DTab(); }
};

class TPoint3DSeriesEditor : public TSeriesEditor {
 public:
  explicit TPoint3DSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({Beside({Column({SeriesColorButton("BColor"), PenButton("Button1", "&Line...", "LinePen")}),
                   Column({ColorEach(), Spin("SEPointDepth", "Depth:", "DepthSize", 0, 100)})})});
  }

 private:
  void FormShow() override { AddPointerTab(); }
};

}  // namespace

void Register3DEditors() {
  RegisterEditor<TGrid3DSeriesEditor>("TGrid3DSeriesEditor");
  RegisterEditor<TColorGridEditor>("TColorGridEditor");
  RegisterEditor<TSurfaceSeriesEditor>("TSurfaceSeriesEditor");
  RegisterEditor<TWaterFallEditor>("TWaterFallEditor");
  RegisterEditor<TContourSeriesEditor>("TContourSeriesEditor");
  RegisterEditor<TTriSurfaceSeriesEditor>("TTriSurfaceSeriesEditor");
  RegisterEditor<TPoint3DSeriesEditor>("TPoint3DSeriesEditor");
}

}  // namespace quillbox::chart
