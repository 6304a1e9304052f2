// The editors of pies and of the other round series.
#include "charting/editors/common/pen_dialog.h"
#include "charting/editors/series/series_editor.h"
#include "charting/engine/panel/axis_panel.h"

namespace quillbox::chart {
namespace {

using namespace fields;

class TCircledSeriesEditor : public TSeriesEditor {
 public:
  explicit TCircledSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({
        Row({Check("CBCircled", "&Circled", "Circled"),
             Check("CB3D", "&3 Dimensions")
                 .Reads([this] { return IsIn3D(); })
                 .Writes([this](int on) { Series().GetParentChart()->SetView3D(on); })
                 .EnabledIf([this] { return Series().GetParentChart() != nullptr; })}),
        Row({Spin("Edit1", "&Rotation:", "RotationAngle", 0, 360).Step(5).Wraps(),
             ColorButton("BBack", "C&olor...", "CircleBackColor")}),
        Group("Radius:", {Table(3, {Spin("Edit2", "&Horizontal:", "CustomXRadius", 0, 2000).Step(5),
                                    Automatic("CBAutoXR", "&Auto", "CustomXRadius"),
                                    Spin("Edit3", "&Vertical:", "CustomYRadius", 0, 2000).Step(5),
                                    Automatic("CBAutoYR", "A&uto", "CustomYRadius")})}),
    });
  }

 private:
  Field Automatic(const char* name, const char* caption, const char* radius) {
    return Check(name, caption).Reads(Off(radius)).Writes([this, radius](int on) {
      if (on) SetNumber(radius, 0);
    });
  }
};

class TPieSeriesEditor : public TSeriesEditor {
 public:
  explicit TPieSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    const Condition groups = On("OtherSlice.Style");
    Build({
        Beside({Column({Spin("SEExpBig", "&Explode biggest:", "ExplodeBiggest", 0, 100).Step(5),
                        Spin("Edit1", "Total angle:", "AngleSize", 1, 360).Step(5)}),
                Column({Check("CBDark3d", "&Dark 3D", "Dark3D").EnabledIf([this] { return IsIn3D(); }),
                        Check("CBPatterns", "Pa&tterns", "UsePatterns")}),
                Column({PenButton("BPen", "&Border...", "Pen")})}),
        Beside({Group("Group slices:",
                      {Choice("CBOther", "&Style:", "OtherSlice.Style", {"None", "Below %", "Below Value"}),
                       NumberBox("EOtherValue", "&Value:", "OtherSlice.Value").ReportsErrors().EnabledIf(groups),
                       TextBox("EOtherLabel", "&Label:", "OtherSlice.Text").EnabledIf(groups)}),
                Group("Shadow:", {Spin("Edit3", "&Horiz. Size:", "Shadow.HorizSize", -100, 100),
                                  Spin("Edit4", "&Vert. Size:", "Shadow.VertSize", -100, 100),
                                  ColorButton("BShadowColor", "&Color...", "Shadow.Color")})}),
    });
  }

 private:
  void FormShow() override { AddTab("TCircledSeriesEditor", PlotConst::kCircled); }
};

class TDonutSeriesEditor : public TSeriesEditor {
 public:
  explicit TDonutSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({Spin("EDonut", "&Hole %: ", "DonutPercent", 0, 100).Step(5).Wraps()});
  }

 private:
  void FormShow() override { AddTab("TPieSeriesEditor", PlotConst::kPie); }
};

// Clocks and wind roses have no use for some of its controls, and a clock has more.
class TPolarSeriesEditor : public TSeriesEditor {
 public:
  explicit TPolarSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    const Condition clock = IsA("TClockSeries"), polar = IsA("TPolarSeries"), labelled = On("CircleLabels");
    Build({Beside({
        Column(
            {Check("CBClose", "C&lose Circle", "CloseCircle").ShownIf(Not(clock)),
             Check("CBRoman", "&Roman", "Style").ShownIf(clock),
             Spin("SEAngleInc", "Angle &Increment:", "AngleIncrement", 0, 360).ShownIf(polar),
             Spin("SERadiusInc", "Radius Increment:", "RadiusIncrement", 0, 32767).ShownIf(Not(clock)),
             Spin("Edit1", "&Transparency:", "Transparency", 0, 100).Step(5),
             Group("Labels:", {Check("CBAngleLabels", "&Visible", "CircleLabels"),
                               Check("CBLabelsRot", "R&otated", "CircleLabelsRotated").EnabledIf(labelled),
                               Check("CBClockWise", "ClockWise", "ClockWiseLabels")
                                   .EnabledIf(labelled)
                                   .ShownIf(Both(polar, Not(IsA("TWindRoseSeries")))),
                               Check("CBInside", "I&nside", "CircleLabelsInside"),
                               Row({FontButton("BFont", "&Font...", "CircleLabelsFont").EnabledIf(labelled)})})}),
        Column({PenButton("BPen", "&Pen...", "Pen").ShownIf(Not(clock)),
                PenButton("BPiePen", "&Circle...", "CirclePen"), BrushButton("BBrush", "Pattern...", "Brush"),
                PenButton("BHour", "&Hours...", "PenHours").ShownIf(clock),
                PenButton("BMinute", "&Minutes...", "PenMinutes").ShownIf(clock),
                PenButton("BSecond", "&Seconds...", "PenSeconds").ShownIf(clock), RadiusButton().ShownIf(clock)}),
    })});
  }

 private:
  Field RadiusButton() {
    const auto link = [this] {
      const bool has_axis = Series().GetParentChart() != nullptr;
      Control<TButtonPen>("BRadius").LinkPen(has_axis ? &Series().AxisFor(Direction::Y).Grid() : nullptr);
    };
    return Custom(
        "BRadius", [](TWinControl* parent) { return Make<TButtonPen>(parent, "R&adius..."); }, link);
  }

  void FormShow() override {
    AddTab("TCircledSeriesEditor", PlotConst::kCircled);
    AddPointerTab();
  }
};
using TClockEditor = TPolarSeriesEditor;
using TWindRoseEditor = TPolarSeriesEditor;

class TSmithSeriesEdit : public TSeriesEditor {
 public:
  explicit TSmithSeriesEdit(TComponent* owner) : TSeriesEditor(owner) {
    Build({
        Beside({Column({Check("CBC", "&C Labels", "CLabels"), PenButton("BCPen", "C &Pen...", "CCirclePen"),
                        FontButton("BCFont", "&Font...", "CLabelsFont")}),
                Column({Check("CBR", "&R Labels", "RLabels"), PenButton("BRPen", "R P&en...", "RCirclePen"),
                        FontButton("BRFont", "Fo&nt...", "RLabelsFont")}),
                Column({ColorEach("C&olor Each"), PenButton("BCircle", "&Circle...", "CirclePen"),
                        PenButton("BBorder", "&Border...", "Pen")})}),
        Row({TextBox("EImag", "&Imag. Symbol:", "ImagSymbol")}),
    });
  }

 private:
  void FormShow() override {
    AddTab("TCircledSeriesEditor", PlotConst::kCircled);
    AddPointerTab();
  }
};

}  // namespace

void RegisterRoundEditors() {
  RegisterEditor<TCircledSeriesEditor>("TCircledSeriesEditor");
  RegisterEditor<TPieSeriesEditor>("TPieSeriesEditor");
  RegisterEditor<TDonutSeriesEditor>("TDonutSeriesEditor");
  RegisterEditor<TPolarSeriesEditor>("TPolarSeriesEditor");
  RegisterEditor<TClockEditor>("TClockEditor");
  RegisterEditor<TWindRoseEditor>("TWindRoseEditor");
  RegisterEditor<TSmithSeriesEdit>("TSmithSeriesEdit");
}

}  // namespace quillbox::chart
