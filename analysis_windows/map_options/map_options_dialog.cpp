#include "analysis_windows/map_options/map_options_dialog.h"

#include "analysis_windows/frame/analysis_form.h"
#include "analysis_windows/map_options/font_strings.h"
#include "charting/engine/chart.h"
#include "controls/entry/controller.h"
#include "platform/ui/dialogs.h"
#include "workbench/settings.h"

namespace quillbox::maps {

using workbench::AddButton;
using workbench::MakeLabelled;

namespace {

// Switches on the left, labelled values on the right.
std::pair<TColumn*, TTable*> SplitPage(TColumn* page) {
  auto* row = Make<TRow>(page);
  row->CrossAlign = TCrossAlign::Start;
  row->Spacing = 28;
  auto* switches = Make<TColumn>(row);
  switches->Spacing = 10;
  switches->Padding = 2;
  switches->CrossAlign = TCrossAlign::Start;
  return {switches, Make<TTable>(row, 2)};
}

}  // namespace

TOpChartDlg::TOpChartDlg(chart::TChart& chart) : chart_(chart), look_(LookOf(chart)) {
  new TOvcController(this);
  TColumn* column = workbench::MakeDialogFrame(*this, "Chart Options");
  SetBorderStyle(bsFixed);
  SetPosition(poScreenCenter);
  column->SetMinSize(440, 0);
  TOvcNotebook* notebook = AddNotebook(column);
  AddPointsPage(AddPage(notebook, "Data Points"));
  AddLabelsPage(AddPage(notebook, "Data Labels"));
  AddWallsPage(AddPage(notebook, "Walls && Frame"));
  AddTitlePage(AddPage(notebook, "Title"));

  auto* buttons = Make<TButtonRow>(column);
  AddButton(buttons, "&Advanced...", "", "Advanced editing", [this] {
    advanced_ = true;
    SetModalResult(kAdvancedEditing);
  })->SetName("AdvanceEditing");
  TButton* close = buttons->AddButton("Close", mrOk);
  close->SetName("CloseDialog");
  close->SetHint("Close dialog");
  close->Cancel = true;
}

// The desktop may show a close box all the same; it means "Close dialog".
bool TOpChartDlg::CloseQuery() {
  if (advanced_) return true;
  SetModalResult(mrOk);
  try {
    TIniFile file(workbench::ProgramIniPath());
    WriteLook(look_, file, chart_.GetName());
    file.UpdateFile();
  } catch (const Exception& error) {
    ShowErrorBox(error.Message());  // the dialog closes, and the look holds for this session
  }
  return true;
}

void TOpChartDlg::AddPointsPage(TColumn* page) {
  const auto [switches, values] = SplitPage(page);
  AddSwitch(switches, "PointsVisible", "View data points", look_.points_visible);
  AddSwitch(switches, "Dark3D", "Shadow", look_.points_shaded)->SetEnabled(chart_.GetSeries(0)->HasZValues());
  TComboBox* style = workbench::AddChoice(values, "Style:", {kPointStyleNames.begin(), kPointStyleNames.end()});
  style->SetName("PointStyle");
  style->SetItemIndex(look_.point_style);
  style->OnChange = [this, style](TObject*) {
    look_.point_style = style->GetItemIndex();
    SaveChartSetting();
  };
  AddNumber(values, "PointerSize", "Size:", 1, MapLook::kLargestPoint, look_.point_size);
}

void TOpChartDlg::AddLabelsPage(TColumn* page) {
  const auto [switches, values] = SplitPage(page);
  AddSwitch(switches, "MarksTransparent", "Transparent labels", look_.marks_transparent);
  AddSwitch(switches, "MarksFrameVisible", "Border", look_.marks_frame);
  AddFont(switches, "ChangeMarksFont", look_.marks_font);
  AddColor(values, "MarksBackColor", "Background:", look_.marks_color);
  AddNumber(values, "MarkLength", "Vertical gap:", 0, MapLook::kLargestGap, look_.marks_gap);
}

void TOpChartDlg::AddWallsPage(TColumn* page) {
  const auto [switches, values] = SplitPage(page);
  AddSwitch(switches, "WallVisible", "Walls visible", look_.walls_visible);
  AddSwitch(switches, "WallTransparent", "Transparent", look_.walls_transparent);
  AddSwitch(switches, "WallDark3D", "Dark 3D", look_.walls_shaded);
  AddColor(values, "FrameColor", "Background color:", look_.background);
}

void TOpChartDlg::AddTitlePage(TColumn* page) {
  auto* row = Make<TRow>(page);
  AddSwitch(row, "ShowTitle", "Show Title", look_.title_visible);
  row->AddSpring();
  AddFont(row, "ChangeTitleFont", look_.title_font);
  auto* text = Make<TMemo>(page);
  text->SetName("TitleText");
  text->SetWordWrap(false);
  text->SetHeight(4 * Font().Metrics().height);
  text->SetStretch(1);
  text->SetText(look_.title);
  text->OnChange = [this, text](TObject*) {
    look_.title = text->GetText();
    SaveChartSetting();
  };
}

TCheckBox* TOpChartDlg::AddSwitch(TWinControl* parent, const std::string& name, const std::string& caption,
                                  bool& field) {
  auto* box = Make<TCheckBox>(parent, caption);
  box->SetName(name);
  box->SetChecked(field);
  box->OnClick = [this, box, &field](TObject*) {
    field = box->GetChecked();
    SaveChartSetting();
  };
  return box;
}

void TOpChartDlg::AddNumber(TWinControl* parent, const std::string& name, const std::string& caption, int least,
                            int most, int& field) {
  auto* edit = MakeLabelled<TSpinEdit>(parent, caption, least, most, std::clamp(field, least, most));
  edit->SetName(name);
  edit->OnChange = [this, edit, &field](TObject*) {
    field = edit->GetValue();
    SaveChartSetting();
  };
}

void TOpChartDlg::AddColor(TWinControl* parent, const std::string& name, const std::string& caption,
                           TColor& field) {
  auto* button = MakeLabelled<TdfsColorButton>(parent, caption);
  button->SetName(name);
  button->CustomColors().Fill(clWhite);
  button->SetColor(field);
  button->OnColorChange = [this, button, &field](TObject*) {
    field = button->GetColor();
    SaveChartSetting();
  };
}

void TOpChartDlg::AddFont(TWinControl* parent, const std::string& name, std::string& field) {
  AddButton(parent, "Font...", "", "", [this, &field] {
    TFontDialog dialog;
    StringToFont(field, dialog.Font);
    if (!dialog.Execute()) return;
    field = FontToString(dialog.Font);
    SaveChartSetting();
  })->SetName(name);
}

}  // namespace quillbox::maps
