#include "analysis_windows/row_chart/chart_options_dialog.h"

#include "analysis_windows/frame/analysis_form.h"
#include "controls/entry/controller.h"
#include "platform/ui/dialogs.h"

namespace quillbox::row_chart {
namespace {

using chart::TLegendAlignment;
using workbench::MakeLabelled;

constexpr int k3DPage = 3;
constexpr int kSidePosition = 10;  // of a legend that comes to the left or the right

// `unreadable` is the value of a text that is no number.
TNumEdit* AddLimit(TTable* table, const std::string& caption, const std::string& name, double value,
                   double unreadable) {
  constexpr int kMostCharacters = 10;
  auto* edit = MakeLabelled<TNumEdit>(table, caption);
  edit->SetName(name);
  edit->SetMaxLength(kMostCharacters);
  edit->SetWidthInChars(kMostCharacters);
  edit->RangeMinimum = unreadable;
  edit->SetText(FloatToStr(value));
  return edit;
}

TSpinEdit* AddPercent(TWinControl* parent, const std::string& caption, const std::string& name, int least,
                      int value, std::function<void(int)> apply) {
  auto* spin = MakeLabelled<TSpinEdit>(parent, caption, least, 100);
  spin->SetName(name);
  spin->SetValue(value);
  spin->OnChange = [spin, apply = std::move(apply)](TObject*) { apply(spin->GetValue()); };
  return spin;
}

TCheckBox* AddSwitch(TWinControl* parent, const std::string& caption, bool checked,
                     std::function<void(bool)> apply) {
  auto* box = Make<TCheckBox>(parent, caption);
  box->SetChecked(checked);
  box->OnClick = [box, apply = std::move(apply)](TObject*) { apply(box->GetChecked()); };
  return box;
}

TRow* AddFillingRow(TWinControl* parent) {
  constexpr int kSpacing = 12;
  auto* row = Make<TRow>(parent);
  row->CrossAlign = TCrossAlign::Fill;
  row->Spacing = kSpacing;
  row->SetStretch(1);
  return row;
}

// The label that stands before a control.
TControl* LabelOf(TWinControl* control) {
  TWinControl* parent = control->GetParent();
  for (int i = 0; i < parent->ControlCount(); ++i)
    if (auto* label = dynamic_cast<TLabel*>(parent->Controls(i)); label && label->FocusControl == control)
      return label;
  return control;
}

// One of the four titles.
struct Title {
  std::string place, name;
  std::string text;
  TFont& font;
  std::function<void(const std::string& memo_text)> write;
};

Title TitleOf(chart::TChartAxis& axis, const std::string& place, const std::string& name) {
  return {place, name, CaptionToMemoText(axis.Title().GetCaption()), axis.Title().Font(),
          [&axis](const std::string& text) { axis.Title().SetCaption(MemoLinesToCaption(text)); }};
}

// Its memo and its button for the font.
TRow* AddTitleEditor(TRow* parent, const Title& title) {
  auto* row = AddFillingRow(parent);
  auto* memo = Make<TMemo>(row);
  memo->SetName(title.name);
  memo->SetStretch(1);
  memo->SetHeight(80);
  memo->SetWordWrap(false);
  memo->SetText(title.text);
  memo->OnChange = [memo, write = title.write](TObject*) { write(memo->GetText()); };
  workbench::AddButton(Make<TColumn>(row), "Font...", "", "", [&font = title.font] {
    TFontDialog dialog;
    dialog.Font.Assign(font);
    if (dialog.Execute()) font.Assign(dialog.Font);
  })->SetName(title.name + "Font");
  return row;
}

}  // namespace

std::string CaptionToMemoText(const std::string& caption) {
  std::string text;
  for (const char c : caption) text += c == '\r' ? "\r\n" : std::string(1, c);
  return text;
}

std::string MemoLinesToCaption(const std::string& text) {
  std::string caption = text;
  std::erase(caption, '\n');
  if (caption.ends_with('\r')) caption.pop_back();
  return caption;
}

TChartOptions::TChartOptions(chart::TChart& chart, ChartMode mode) : chart_(chart) {
  new TOvcController(this);
  TColumn* column = workbench::MakeDialogFrame(*this, "Chart options");
  SetBorderStyle(bsFixed);
  TOvcNotebook* notebook = AddNotebook(column);
  notebook->SetName("Notebook");
  BuildAxisPage(AddPage(notebook, "Left Axis"));
  BuildLegendPage(AddPage(notebook, "Legend"));
  BuildTitlesPage(AddPage(notebook, "Titles"));
  TRow* space = AddFillingRow(AddPage(notebook, "3D View"));
  BuildViewOptions(Make<TTable>(space, 2));
  BuildBarOptions(Make<TTable>(space, 2), mode);
  notebook->GetPage(k3DPage)->SetEnabled(chart.GetView3D());
  BuildButtons(Make<TButtonRow>(column));
}

void TChartOptions::BuildButtons(TButtonRow* row) {
  workbench::AddButton(row, "&Advanced...", "", "Advanced chart editing",
                       [this] { SetModalResult(kAdvancedEditing); });
  TButton* close = row->AddButton("Close", mrOk);
  close->SetHint("Close window");
  close->Cancel = true;
}

void TChartOptions::BuildAxisPage(TColumn* page) {
  constexpr double kUnreadableMaximum = 10000;
  chart::TChartAxis& axis = chart_.LeftAxis();
  TRow* row = AddFillingRow(page);
  auto* limits = Make<TTable>(workbench::AddGroup(row, "Limits"), 2);
  min_x_ = AddLimit(limits, "&Minimum:", "MinX", axis.GetMinimum(), 0);
  max_x_ = AddLimit(limits, "Ma&ximum:", "MaxX", axis.GetMaximum(), kUnreadableMaximum);
  gap_x_ = AddLimit(limits, "In&crement:", "GapX", axis.GetIncrement(), 0);
  gap_x_->PositiveOnly = true;
  gap_x_->SetHint("0 gives the usual steps: 5, 10, 20 ...");
  min_x_->OnChange = max_x_->OnChange = gap_x_->OnChange = [this](TObject*) { ApplyScale(); };
  before_typing_ = axis.SaveRange();
  min_x_->OnEnter = max_x_->OnEnter = [this, &axis](TObject*) { before_typing_ = axis.SaveRange(); };

  TColumn* grid = workbench::AddGroup(row, "Grid");
  grid->GetParent()->SetStretch(1);
  AddSwitch(grid, "&Horizontal grid", axis.Grid().GetVisible(), [&axis](bool on) {
    axis.Grid().SetVisible(on);
  })->SetName("VertGrid");
  auto* styles = Make<TComboBox>(grid);  // in the order of TPenStyle
  styles->SetName("GridStyleX");
  for (const char* style : {"Solid line", "Dashed line", "Dotted line ", "Dash dot", "Dash dash dot"})
    styles->Items().Add(style);
  styles->SetItemIndex(axis.Grid().GetStyle() <= psDashDotDot ? axis.Grid().GetStyle() : -1);
  styles->OnChange = [styles, &axis](TObject*) {
    axis.Grid().SetStyle(static_cast<TPenStyle>(styles->GetItemIndex()));
  };
}

// On the way to a maximum of 12 stands a 1, which may lie below the minimum.
void TChartOptions::ApplyScale() {
  chart::TChartAxis& axis = chart_.LeftAxis();
  refused_ = min_x_->GetValue() > max_x_->GetValue();
  if (refused_) return axis.RestoreRange(before_typing_);
  axis.SetAutomatic(false);
  axis.SetMinMax(min_x_->GetValue(), max_x_->GetValue());
  axis.SetIncrement(gap_x_->GetValue());
}

// Once, so that she can leave them as they are. The field keeps the keyboard, and what she types next takes the
// place of its text.
void TChartOptions::TellRefusal() {
  if (!std::exchange(refused_, false)) return;
  Application().Post(this, [this] {
    if (auto* limit = dynamic_cast<TNumEdit*>(GetActiveControl())) limit->SelectAll();
  });
  throw chart::AxisException(chart::PlotConst::kMinimumAboveMaximum);
}

// A button has the keyboard only for the click.
void TChartOptions::CMFocusChanged(TWinControl* to) {
  TForm::CMFocusChanged(to);
  if (to != min_x_ && to != max_x_ && !dynamic_cast<TButton*>(to)) TellRefusal();
}

bool TChartOptions::CloseQuery() {
  TellRefusal();
  return TForm::CloseQuery();
}

void TChartOptions::BuildLegendPage(TColumn* page) {
  chart::TChartLegend& legend = chart_.Legend();
  TRow* row = AddFillingRow(page);
  auto* sides = Make<TTable>(workbench::AddGroup(row, "Location:"), 2);
  auto* position = Make<TRow>(row);
  top_pos_ = AddPercent(position, "From Top:", "TopPos", 0, legend.GetTopPos(),
                        [&legend](int at) { legend.SetTopPos(at); });
  top_pos_label_ = static_cast<TLabel*>(LabelOf(top_pos_));

  const auto add = [&](const std::string& caption, TLegendAlignment side, int position) {
    auto* button = Make<TRadioButton>(sides, caption);
    button->SetName("Location_" + caption);
    button->SetChecked(legend.GetAlignment() == side);
    button->OnClick = [=, this](TObject*) {
      if (button->GetChecked()) PutLegendAt(side, position);
    };
    // Only a legend on the right keeps its position when the dialog opens.
    if (button->GetChecked() && side != TLegendAlignment::Right) PutLegendAt(side, position);
  };
  add("Left", TLegendAlignment::Left, kSidePosition);
  add("Top", TLegendAlignment::Top, 0);
  add("Right", TLegendAlignment::Right, kSidePosition);
  add("Bottom", TLegendAlignment::Bottom, 0);
}

void TChartOptions::PutLegendAt(TLegendAlignment side, int position) {
  chart_.Legend().SetAlignment(side);
  chart_.Legend().SetTopPos(position);
  top_pos_->SetValue(position);
  top_pos_label_->SetCaption(chart_.Legend().IsVerticalLayout() ? "From Top:" : "From Left:");
}

void TChartOptions::BuildTitlesPage(TColumn* page) {
  TStringList& heading = chart_.Title().Text();
  const Title titles[] = {
      {"&Top", "TopTitle", CaptionToMemoText(chart_.Title().Text().Joined()), chart_.Title().Font(),
       [&heading](const std::string& text) { heading.SetTextStr(text); }},
      TitleOf(chart_.BottomAxis(), "&Bottom", "BottomTitle"),
      TitleOf(chart_.LeftAxis(), "&Left", "LeftTitle"),
      TitleOf(chart_.RightAxis(), "&Right", "RightTitle")};
  TRow* row = AddFillingRow(page);
  auto* places = Make<TColumn>(row);
  auto editors = std::make_shared<std::vector<TRow*>>();
  for (const Title& title : titles) {
    auto* button = Make<TRadioButton>(places, title.place);
    TRow* editor = editors->emplace_back(AddTitleEditor(row, title));
    button->SetName("Title" + IntToStr(std::ssize(*editors)));
    button->SetChecked(editors->size() == 1);
    editor->SetVisible(button->GetChecked());
    button->OnClick = [button, editor, editors](TObject*) {
      if (!button->GetChecked()) return;
      for (TRow* other : *editors) other->SetVisible(other == editor);
    };
  }
}

void TChartOptions::BuildViewOptions(TTable* table) {
  chart::TView3DOptions& view = chart_.View3DOptions();
  AddPercent(table, "Zoom:", "Zoom3D", 1, view.GetZoom(), [&view](int zoom) { view.SetZoom(zoom); });
  AddPercent(table, "3D Percent:", "Pct3D", 1, chart_.GetChart3DPercent(),
             [this](int depth) { chart_.SetChart3DPercent(depth); });
  TSpinEdit* perspective = AddPercent(table, "Perspective:", "Perspective3D", 0, view.GetPerspective(),
                                      [&view](int strength) { view.SetPerspective(strength); });
  const auto apply = [&view, perspective](bool orthogonal) {
    view.SetOrthogonal(orthogonal);
    for (TControl* control : {LabelOf(perspective), static_cast<TControl*>(perspective)})
      control->SetVisible(!orthogonal);
  };
  AddSwitch(table, "Orthogonal", view.GetOrthogonal(), apply)->SetName("isOrthogonal");
  apply(view.GetOrthogonal());
}

// All bars take the look of the first.
void TChartOptions::BuildBarOptions(TTable* table, ChartMode mode) {
  using chart::TBarSeries;
  constexpr int kWithoutBars = 80;
  const std::vector<TBarSeries*> all =
      mode == ChartMode::Bars ? SeriesOf<TBarSeries>(chart_) : std::vector<TBarSeries*>();
  const auto for_all = [all](auto set) {
    return [all, set](auto value) {
      for (TBarSeries* bars : all) (bars->*set)(value);
    };
  };
  const TBarSeries* first = all.empty() ? nullptr : all.front();
  const auto set_width = for_all(&TBarSeries::SetBarWidthPercent);
  const auto set_depth = for_all(&TBarSeries::SetDepth);
  const auto set_shadow = for_all(&TBarSeries::SetDark3D);
  TSpinEdit* width =
      AddPercent(table, "Bar width:", "BarWidth", 1, first ? first->GetBarWidthPercent() : kWithoutBars, set_width);
  AddPercent(table, "Bar depth:", "BarDepth", 1, first ? first->GetDepth() : kWithoutBars, set_depth);
  TCheckBox* shadow = AddSwitch(table, "Bar shadow", first && first->GetDark3D(), set_shadow);
  for (TControl* control : std::initializer_list<TControl*>{LabelOf(width), width, shadow})
    control->SetEnabled(first != nullptr);
  if (!first) return;
  set_width(first->GetBarWidthPercent());
  set_depth(first->GetDepth());
  set_shadow(first->GetDark3D());
}

}  // namespace quillbox::row_chart
