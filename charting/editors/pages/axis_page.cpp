#include "charting/editors/pages/axis_page.h"

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"
#include "charting/editors/dialogs/axis_dialogs.h"

namespace quillbox::chart {

using namespace fields;

Names AxisNames(TCustomAxisPanel& chart) {
  Names names;
  for (const char* name : {PlotConst::kLeftAxis, PlotConst::kRightAxis, PlotConst::kTopAxis, PlotConst::kBottomAxis,
                           PlotConst::kDepthAxis})
    names.push_back(Translated(name));
  for (int i = 0; i < chart.CustomAxes().Count(); ++i) names.push_back(PlotConst::kCustomAxis + IntToStr(i));
  return names;
}

TFormPlotAxis::TFormPlotAxis(TComponent* owner) : TEditorForm(owner) {
  Build({Beside({AxisList(), Pages("PageAxis", {ScalesPage(), TitlePage(), LabelsPage(), TicksPage(), MinorPage(),
                                                PositionPage()})})});
  Control("LBAxes").SetStretch(1);  // down its column, which itself stays narrow
}

Field TFormPlotAxis::AxisList() {
  const auto make_list = [this](TWinControl* parent) {
    auto* label = Make<TLabel>(parent, "A&xes:");
    auto* list = Make<TListBox>(parent);
    label->FocusControl = list;
    list->OnClick = [this, list](TObject*) {
      if (list->GetItemIndex() >= 0) Edit(Chart().Axes().at(list->GetItemIndex()));
    };
    return list;
  };
  const auto small_button = [](const char* caption, const char* hint, const std::function<void()>& click) {
    return [=](TWinControl* parent) {
      auto* button = Make<TButton>(parent, caption);
      button->SetWidth(32);
      button->SetHint(hint);
      button->OnClick = [click](TObject*) { click(); };
      return button;
    };
  };
  return Column({
      Check("CBShow", "Visible").Reads([this] { return Chart().GetAxisVisible(); }).Writes([this](int on) {
        Chart().SetAxisVisible(on);
      }),
      Check("CBAxisBeh", "&Behind").Reads([this] { return Chart().GetAxisBehind(); }).Writes([this](int on) {
        Chart().SetAxisBehind(on);
      }),
      Custom("LBAxes", make_list, [this] { ShowAxisList(); }),
      Row({Custom("BAdd", small_button("+", "Add an axis", [this] { Edit(Chart().CustomAxes().Add()); })),
           Custom("BDelete", small_button("-", "Delete this axis", [this] { DeleteAxis(); })).EnabledIf([this] {
             return EditedAxis().IsCustom();
           })}),
  });
}

void TFormPlotAxis::ShowAxisList() {
  auto& list = Control<TListBox>("LBAxes");
  const std::vector<TChartAxis*> axes = Chart().Axes();
  if (list.Items().GetCount() != static_cast<int>(axes.size())) {
    list.Items().Clear();
    for (const std::string& name : AxisNames(Chart())) list.Items().Add(name);
  }
  list.SetItemIndex(static_cast<int>(std::find(axes.begin(), axes.end(), &EditedAxis()) - axes.begin()));
}

void TFormPlotAxis::DeleteAxis() {
  const std::vector<TChartAxis*> axes = Chart().Axes();
  const auto place = std::find(axes.begin(), axes.end(), &EditedAxis());
  delete *place;
  Edit(*(place - 1));
}

Field TFormPlotAxis::ScalesPage() {
  const auto recalculate = [this] { EditedAxis().RecalcAutoMinMax(); };
  const auto increment_text = [this] {
    const TChartAxis& axis = EditedAxis();
    return GetIncrementText(axis.IsDateTimeAxis(), axis.GetExactDateTime(), axis.GetAxisValuesFormat(),
                            axis.GetIncrement());
  };
  const Condition flat = [this] { return !EditedAxis().IsDepthAxis(); };
  const auto automatic = [this](const char* name, const char* caption, auto get, auto set) {
    return Check(name, caption).Reads([this, get] { return (EditedAxis().*get)(); }).Writes([this, set](int on) {
      (EditedAxis().*set)(on);
    });
  };
  const Condition by_bound = [this] { return !EditedAxis().GetAutomatic(); };
  return Page(
      "TabScales", "Scales",
      {
          Row({automatic("CBAutomatic", "&Automatic", &TChartAxis::GetAutomatic, &TChartAxis::SetAutomatic)
                   .Then(recalculate),
               Check("CBVisible", "&Visible", "Visible"), Check("CBInverted", "&Inverted", "Inverted")}),
          Table(4,
                {Readout("LAxisMax", "Maximum:", [this] { return BoundText(EditedAxis().GetMaximum()); }),
                 Action("BAxisMax", "C&hange...", [this] { ChangeBound(Bound::Maximum); }).EnabledIf([this] {
                   return !EditedAxis().GetAutomaticMaximum();
                 }),
                 automatic("CBAutoMax", "A&uto", &TChartAxis::GetAutomaticMaximum, &TChartAxis::SetAutomaticMaximum)
                     .Then(recalculate)
                     .EnabledIf(by_bound),
                 Readout("LAxisMin", "Minimum:", [this] { return BoundText(EditedAxis().GetMinimum()); }),
                 Action("BAxisMin", "Cha&nge...", [this] { ChangeBound(Bound::Minimum); }).EnabledIf([this] {
                   return !EditedAxis().GetAutomaticMinimum();
                 }),
                 automatic("CBAutoMin", "Aut&o", &TChartAxis::GetAutomaticMinimum, &TChartAxis::SetAutomaticMinimum)
                     .Then(recalculate)
                     .EnabledIf(by_bound),
                 Readout("LAxisIncre", "Desired Increment:", increment_text),
                 Action("BIncre", "&Change...", [this] { ChangeIncrement(); })}),
          Row({Check("CBLogarithmic", "Logarith&mic", "Logarithmic").EnabledIf(flat),
               Spin("ELogBase", "L&og Base:", "LogarithmicBase", 2, 100).EnabledIf(Both(flat, On("Logarithmic")))}),
      });
}

std::string TFormPlotAxis::BoundText(double bound) const {
  if (!EditedAxis().IsDateTimeAxis() || !IsValidDate(bound))
    return ValueText(EditedAxis().GetAxisValuesFormat(), bound);
  return bound >= 1 ? DateTimeToStr(bound) : TimeToStr(bound);
}

void TFormPlotAxis::ChangeBound(Bound bound) {
  TChartAxis& axis = EditedAxis();
  const bool upper = bound == Bound::Maximum;
  const Scoped<TAxisMaxMin> dialog(new TAxisMaxMin(this));
  dialog->SetCaption(Translated(upper ? PlotConst::kMaximum : PlotConst::kMinimum) + ' ' +
                     Chart().GetAxisDisplayName(axis));
  dialog->IsDateTime = axis.IsDateTimeAxis();
  dialog->Value = upper ? axis.GetMaximum() : axis.GetMinimum();
  if (dialog->ShowModal() != mrOk) return;
  if (upper) {
    axis.SetMaximum(dialog->Value);
    axis.SetAutomaticMaximum(false);
  } else {
    axis.SetMinimum(dialog->Value);
    axis.SetAutomaticMinimum(false);
  }
}

void TFormPlotAxis::ChangeIncrement() {
  TChartAxis& axis = EditedAxis();
  const Scoped<TAxisIncrement> dialog(new TAxisIncrement(this));
  dialog->SetCaption(Format(Translated(PlotConst::kDesiredIncrement), {Chart().GetAxisDisplayName(axis)}));
  dialog->IsDateTime = axis.IsDateTimeAxis();
  dialog->IsExact = axis.GetExactDateTime();
  dialog->Increment = axis.GetIncrement();
  dialog->Step = FindDateTimeStep(axis.GetIncrement());
  if (dialog->ShowModal() != mrOk) return;
  axis.SetIncrement(dialog->Increment);
  axis.SetExactDateTime(dialog->IsExact);
}

Field TFormPlotAxis::TitlePage() {
  return Page("TabTitle", "Title",
              {Pages("PageTitle", {
                                      Page("TabTitleStyle", "Style",
                                           {TextBox("ETitle", "T&itle:", "Title.Caption").Grows(),
                                            Row({Spin("SETitleAngle", "&Angle:", "Title.Angle", 0, 360).Step(90),
                                                 Spin("SETitleSize", "Si&ze:", "TitleSize", 0, 1000)}),
                                            Check("CBTitleVisible", "&Visible", "Title.Visible")}),
                                      FontPage("TabTitleText", "Text", "Title.Font"),
                                  })});
}

Field TFormPlotAxis::LabelsPage() {
  return Page(
      "TabLabels", "Labels",
      {Pages(
          "PageLabels",
          {
              Page("TabLabelsStyle", "Style",
                   {Beside({Column({Check("CBLabels", "V&isible", "Labels"),
                                    Check("CBMultiline", "Multi-lin&e", "LabelsMultiLine"),
                                    Check("CBOnAxis", "Label On A&xis", "LabelsOnAxis"),
                                    Check("CBRoundFirst", "Ro&und First", "RoundFirstLabel")}),
                            Column({Spin("SELabelsSize", "Si&ze:", "LabelsSize", 0, 1000),
                                    Spin("SELabelsAngle", "An&gle:", "LabelsAngle", 0, 360).Step(90),
                                    Spin("SESepar", "Min. Se&paration %:", "LabelsSeparation", 0, 100).Step(10)})}),
                    Radios("RGLabelStyle", "St&yle:", "LabelStyle", {"Auto", "None", "Value", "Mark", "Text"})
                        .Columns(3)}),
              Page("TabLabelsFormat", "Format",
                   {FormatBox("CBFormat", PlotConst::kValuesFormat, "")
                        .CaptionFrom([this] {
                          return EditedAxis().IsDateTimeAxis() ? PlotConst::kDateTimeFormat
                                                               : PlotConst::kValuesFormat;
                        })
                        .ItemsFrom([this] { return LabelFormats(); })
                        .ReadsText([this] { return LabelFormat(); })
                        .WritesText([this](const std::string& format) { SetLabelFormat(format); }),
                    Check("CBExpo", "&Exponential", "LabelsExponent"),
                    Check("CBLabelAlign", "&Default Alignment", "LabelsAlign")
                        .Values({static_cast<int>(TAxisLabelAlign::Opposite),
                                 static_cast<int>(TAxisLabelAlign::Default)})
                        .EnabledIf([this] { return EditedAxis().GetDirection() == Direction::Y; })}),
              FontPage("TabLabelsText", "Text", "LabelsFont"),
          })});
}

Names TFormPlotAxis::LabelFormats() const {
  if (!EditedAxis().IsDateTimeAxis()) return LocalValueFormats();
  const FormatSettings& user = Formats();
  if (Range() <= 1) return {user.short_time_format, user.long_time_format, "hh:mm", "hh:mm:ss", "hh:mm:ss.zzz"};
  return {user.short_date_format,
          user.long_date_format,
          "yyyy-mm-dd",
          "mm-dd-yyyy",
          "dd-mm-yyyy",
          "ddd",
          "dddd",
          "mmm",
          "mmmm"};
}

std::string TFormPlotAxis::LabelFormat() const {
  const TChartAxis& axis = EditedAxis();
  if (axis.IsDateTimeAxis())
    return axis.GetDateTimeFormat().empty() ? DefaultDateTimeFormatForRange(Range()) : axis.GetDateTimeFormat();
  return LocalizeNumberText(axis.GetAxisValuesFormat().empty() ? PlotConst::kDefaultValueFormat
                                                               : axis.GetAxisValuesFormat());
}

void TFormPlotAxis::SetLabelFormat(const std::string& format) {
  if (EditedAxis().IsDateTimeAxis())
    EditedAxis().SetDateTimeFormat(format);
  else
    EditedAxis().SetAxisValuesFormat(DelocalizeNumberText(format));
}

Field TFormPlotAxis::TicksPage() {
  return Page("TabTicks", "Ticks",
              {
                  Beside({Column({PenButton("BAxisPen", "&Axis...", "Axis")}),
                          Row({PenButton("BAxisGrid", "&Grid...", "Grid"),
                               Check("CBGridCentered", "C&entered", "GridCentered")})}),
                  Table(3, {PenButton("BTickPen", "T&icks...", "Ticks"),
                            Spin("SEAxisTickLength", "Len:", "TickLength", 0, 1000),
                            PenButton("BTickInner", "I&nner...", "TicksInner"),
                            Spin("SEInnerTicksLength", "Len:", "TickInnerLength", 0, 1000)}),
                  Check("CBTickOnLabels", "At Labels Onl&y", "TickOnLabelsOnly"),
              });
}

Field TFormPlotAxis::MinorPage() {
  return Page("TabMinor", "Minor",
              {Table(3, {PenButton("BTickMinor", "&Ticks...", "MinorTicks"),
                         Spin("SEAxisMinorTickLen", "Length:", "MinorTickLength", 0, 1000),
                         PenButton("BMinorGrid", "&Grid...", "MinorGrid"),
                         Spin("SEMinorCount", "&Count:", "MinorTickCount", 0, 1000)})});
}

Field TFormPlotAxis::PositionPage() {
  const Condition flat = [this] { return !EditedAxis().IsDepthAxis(); };
  const Condition custom = [this] { return EditedAxis().IsCustom(); };
  return Page("TabPositions", "Position",
              {
                  Spin("EPos", "&Position %:", "PositionPercent", -100, 100).EnabledIf(flat),
                  Spin("EStart", "St&art %:", "StartPosition", 0, 100)
                      .AllowIf([this](int start) { return start < EditedAxis().GetEndPosition(); })
                      .EnabledIf(flat),
                  Spin("EEnd", "&End %:", "EndPosition", 0, 100)
                      .AllowIf([this](int end) { return end > EditedAxis().GetStartPosition(); })
                      .EnabledIf(flat),
                  Check("CBOtherSide", "&Other side", "OtherSide").EnabledIf(custom),
                  Check("CBHorizAxis", "&Horizontal", "Horizontal").EnabledIf(custom),
              });
}

}  // namespace quillbox::chart
