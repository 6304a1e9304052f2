// The editors of points, lines and areas.
#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/pen_dialog.h"
#include "charting/editors/pages/series_page.h"
#include "charting/editors/series/series_editor.h"
#include "charting/engine/series/line_series.h"

namespace quillbox::chart {
namespace {

using namespace fields;

// Its subject is a pointer. Given a series, it edits that one's pointer and offers "Color Each" as well.
class TSeriesPointerEditor : public TSeriesEditor {
 public:
  explicit TSeriesPointerEditor(TComponent* owner) : TSeriesEditor(owner) {
    const Condition seen = On("Visible");
    const Condition solid =
        Both(seen, Both([this] { return IsIn3D(); }, Is("Style", psRectangle, psTriangle, psDownTriangle)));
    const Condition sizable = [this] { return Pointer().AllowChangeSize; };
    const auto make_lines_button = [](TWinControl* parent) { return Make<TButtonPen>(parent, "&Lines..."); };
    Build({Beside({
        Column({Check("CBDrawPoint", "&Visible", "Visible"), Check("CB3dPoint", "&3D", "Draw3D").EnabledIf(solid),
                Check("CBPoDark", "Dar&k 3D", "Dark3D").EnabledIf(Both(solid, On("Draw3D"))),
                Check("CBInflate", "Inflate &Margins", "InflateMargins").EnabledIf(seen),
                Check("CBColorEach", "&Color Each ")
                    .Reads([this] { return series_->GetColorEachPoint(); })
                    .Writes([this](int on) { series_->SetColorEachPoint(on); })
                    .ShownIf([this] { return series_ != nullptr; })}),
        Column(
            {Choice("CBStyle", "&Style:", "Style",
                    {"Square", "Circle", "Triangle", "Down Triangle", "Cross", "Diagonal Cross", "Star", "Diamond",
                     "Small Dot"})
                 .Symbols([this](TCanvas& canvas, int style, const TRect& rect) { DrawStyle(canvas, style, rect); })
                 .EnabledIf(seen),
             Spin("SEPointHorizSize", "&Width:", "HorizSize", 1, 1000).EnabledIf(seen).ShownIf(sizable),
             Spin("SEPointVertSize", "&Height:", "VertSize", 1, 1000).EnabledIf(seen).ShownIf(sizable),
             Table(2, {BrushButton("BPointFillColor", "&Pattern...", "Brush").EnabledIf(seen),
                       Check("CBDefBrushColor", "&Default")
                           .Reads(Is("Brush.Color", clDefault))
                           .Writes([this](int on) { UseSeriesColor(on); })
                           .EnabledIf(seen),
                       PenButton("BPoinPenCol", "B&order...", "Pen").EnabledIf(seen),
                       Custom("BLines", make_lines_button)})}),
    })});
    Control("BLines").Hide();
  }

 protected:
  void FormShow() override {
    series_ = dynamic_cast<TChartSeries*>(GetSubject());
    if (series_) TagObject = &PartAt(*series_, "Pointer");
  }
  TChartSeries* series_ = nullptr;

 private:
  TSeriesPointer& Pointer() const { return Subject<TSeriesPointer>(); }

  void UseSeriesColor(bool on) {
    if (on) Pointer().Brush().SetColor(clDefault);
  }

  void DrawStyle(TCanvas& canvas, int style, const TRect& rect) const {
    const auto* page = dynamic_cast<TFormPlotSeries*>(Owner());
    const TChartSeries* series = page ? page->EditedSeries() : series_;
    Painter painter(canvas);
    Pointer().DrawFlat(painter, {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2},
                       series ? series->GetSeriesColor() : DefaultPaletteColor(0), {4, 4},
                       static_cast<TSeriesPointerStyle>(style));
  }
};

class TLinePointEditor : public TSeriesPointerEditor {
 public:
  using TSeriesPointerEditor::TSeriesPointerEditor;

 private:
  void FormShow() override {
    Control<TButtonPen>("BLines").LinkPen(&Part<TPen>("LinesPen"));
    Control("BLines").Show();
    TSeriesPointerEditor::FormShow();
  }
};

class TCustomSeriesEditor : public TSeriesEditor {
 public:
  explicit TCustomSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    const Condition line = IsA("TLineSeries");
    const auto follow_pen = [this] {
      if (!IsIn3D()) TakeColorOf("LinePen");
    };
    Build({Beside({
        Column({ColorButton("BLineColor", "&Color...", "SeriesColor"),
                PenButton("BLineBorder", "&Border...", "LinePen").Then(follow_pen).ShownIf(line),
                BrushButton("BBrush", "&Pattern...", "Brush").ShownIf(line),
                PenButton("BOutline", "&Outline...", "OutLine").ShownIf(line)}),
        Column({ColorEach(), Check("CBClick", "Clic&kable", "ClickableLine"),
                Check("CBDark3D", "&Dark 3D", "Dark3D").ShownIf(line),
                Choice("CBStack", "S&tack:", "Stacked", {"None", "Overlap", "Stack", "Stack 100%"}),
                Spin("EHeight", "&Height 3D:", "LineHeight", 0, 100).ShownIf(line)}),
        Column({Group("Line Mode:", {Check("CBStairs", "&Stairs", "Stairs"),
                                     Check("CBInvStairs", "&Inverted", "InvertedStairs").EnabledIf(On("Stairs"))})
                    .ShownIf(line)}),
    })});
  }

 private:
  void FormShow() override { AddPointerTab(); }
};

class TAreaSeriesEditor : public TSeriesEditor {
 public:
  explicit TAreaSeriesEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({
        Beside(
            {Radios("RGMultiArea", "&Multiple Areas:", "MultiArea", {"None", "Stacked", "Stacked 100%"}),
             Group("Area:", {Choice("CBAreaBrush", "&Pattern:", "Brush.Style",
                                    {"Solid", "Clear", "Horizontal", "Vertical", "Diagonal", "B.Diagonal", "Cross",
                                     "Diag.Cross"}),
                             Table(2, {Check("CBStairs", "&Stairs", "Stairs"),
                                       Check("CBInvStairs", "Inverted", "InvertedStairs").EnabledIf(On("Stairs")),
                                       PenButton("BAreaLinePen", "&Border...", "LinePen"),
                                       PenButton("BAreaLinesPen", "Area &Lines...", "AreaLinesPen")})})}),
        Group("Color:", {Row({SeriesColorButton("BAreaColor"), ColorEach()})}),
        Row({Check("CBUseOrigin", "&Use Origin", "UseYOrigin"),
             Spin("EOrigin", "&Origin:", "YOrigin", -30000, 30000).EnabledIf(On("UseYOrigin"))}),
    });
  }

 private:
  void FormShow() override {
    Control<TButtonColor>("BAreaColor").GetColorProc = [this] {
      return ColorOr(Subject<TAreaSeries>().GetAreaColor(), Series().GetSeriesColor());
    };
    AddPointerTab();
  }
};

// A series that is little more than a pen: the pen dialog without its buttons.
class TPenSeriesEditor : public TSeriesEditor {
 protected:
  TPenSeriesEditor(TComponent* owner, const char* pen_path) : TSeriesEditor(owner), pen_path_(pen_path) {}

  Field PenSettings(Condition color_enabled) {
    const auto make = [this](TWinControl* parent) {
      dialog_ = new TPenDialog(this);
      dialog_->BOk->GetParent()->Hide();
      dialog_->BColor->OnClick = [this](TObject*) {
        TakeColorOf(pen_path_);
        dialog_->CBStyle->Invalidate();
      };
      return Make<TPanel>(parent);
    };
    return Custom("PenPanel", make, [this, color_enabled] { dialog_->BColor->SetEnabled(color_enabled()); });
  }

 private:
  void FormShow() override {
    dialog_->Pen = &Part<TPen>(pen_path_);
    AddFormTo(*dialog_, Control<TPanel>("PenPanel"), nullptr);
  }
  const char* pen_path_;
  TPenDialog* dialog_ = nullptr;
};

class TFastLineSeriesEditor : public TPenSeriesEditor {
 public:
  explicit TFastLineSeriesEditor(TComponent* owner) : TPenSeriesEditor(owner, "LinePen") {
    Build({Beside({PenSettings([] { return true; }), Column({Check("CBDrawAll", "Draw &All", "DrawAllPoints")})})});
  }
};

class TVolumeSeriesEditor : public TPenSeriesEditor {
 public:
  explicit TVolumeSeriesEditor(TComponent* owner) : TPenSeriesEditor(owner, "Pen") {
    Build({Beside({PenSettings(Off("ColorEachPoint")),
                   Column({ColorEach(), Check("CBUseOrigin", "&Use Y Origin", "UseYOrigin")})})});
  }
};

class THighLowEditor : public TSeriesEditor {
 public:
  explicit THighLowEditor(TComponent* owner) : TSeriesEditor(owner) {
    Build({Beside({Column({PenButton("BHighPen", "&High...", "HighPen"), PenButton("BLowPen", "&Low...", "LowPen"),
                           PenButton("BPen", "&Lines...", "Pen")}),
                   Column({BrushButton("BBrush", "&Pattern...", "HighBrush"),
                           BrushButton("BLowBrush", "P&attern...", "LowBrush"),
                           ColorButton("BColor", "&Color...", "SeriesColor")})}),
           ColorEach("&Color Each")});
  }
};

}  // namespace

void RegisterLineEditors() {
  RegisterEditor<TSeriesPointerEditor>("TSeriesPointerEditor");
  RegisterEditor<TLinePointEditor>("TLinePointEditor");
  RegisterEditor<TCustomSeriesEditor>("TCustomSeriesEditor");
  RegisterEditor<TAreaSeriesEditor>("TAreaSeriesEditor");
  RegisterEditor<TFastLineSeriesEditor>("TFastLineSeriesEditor");
  RegisterEditor<TVolumeSeriesEditor>("TVolumeSeriesEditor");
  RegisterEditor<THighLowEditor>("THighLowEditor");
}

}  // namespace quillbox::chart
