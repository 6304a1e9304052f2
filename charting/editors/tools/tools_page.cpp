#include "charting/editors/tools/tools_page.h"

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"
#include "charting/editors/tools/tool_editors.h"
#include "platform/ui/layout.h"

namespace quillbox::chart {
namespace {

void DrawToolItem(TCanvas& canvas, const TRect& rect, bool selected, const ClassInfo& tool_class,
                  const std::string& text) {
  TBitmap icon;
  LoadSeriesClassBitmap(tool_class, icon);
  canvas.Brush().SetColor(selected ? clHighlight : clWindow);
  canvas.FillRect(rect);
  canvas.Brush().SetColor(clWindow);  // the icons are dark lines
  canvas.FillRect({rect.left, rect.top, rect.left + 18, rect.bottom});
  canvas.Draw(rect.left + 1, rect.top + 1, icon);
  canvas.Brush().SetStyle(bsClear);
  canvas.Font().SetColor(selected ? clHighlightText : clWindowText);
  canvas.TextOut(rect.left + 21, rect.top + 2, text);
}

}  // namespace

TPlotToolsGallery::TPlotToolsGallery(TComponent* owner)
    : TForm(owner), types_(PlotToolTypes().begin(), PlotToolTypes().end()) {
  SetCaption("Chart Tools Gallery");
  SetBorderStyle(bsDialog);
  SetPosition(poScreenCenter);
  auto* column = Make<TColumn>(this);
  column->Padding = column->Spacing = 10;
  LBTool = Make<TListBox>(column);
  LBTool->SetStretch(1);
  std::sort(types_.begin(), types_.end(),
            [](const auto& a, const auto& b) { return a.description < b.description; });
  for (const TPlotToolType& type : types_) LBTool->Items().Add(type.description);
  LBTool->SetMinSize(240, LBTool->ItemHeight() * LBTool->Items().GetCount() + 4);
  LBTool->SetItemIndex(0);
  LBTool->OnDrawItem = [this](TObject*, TCanvas& canvas, int item, const TRect& rect, bool selected) {
    DrawToolItem(canvas, rect, selected, *ClassOfItem(item), LBTool->Items()[item]);
  };
  LBTool->OnDblClick = [this](TObject*) { SetModalResult(mrOk); };
  auto* buttons = Make<TButtonRow>(column);
  BOk = buttons->AddButton("&Add", mrOk);
  BCan = buttons->AddButton("Cancel", mrCancel);
  PlotTranslateControl(*this);
}

TFormPlotTools::TFormPlotTools(TComponent* owner, TCustomChart& chart) : TForm(owner), chart_(chart) {
  auto* column = Make<TColumn>(this);
  column->Padding = column->Spacing = 8;
  auto* bar = Make<TRow>(column);
  BAdd = MakeButton(bar, "&Add...", [this] { AddTool(); });
  BDelete = MakeButton(bar, "&Delete", [this] { DeleteTool(); });
  BMoveUp = MakeArrowButton(bar, Arrow::Up, [this] { MoveTool(-1); });
  BMoveDown = MakeArrowButton(bar, Arrow::Down, [this] { MoveTool(1); });
  CBActive = Make<TCheckBox>(bar, "A&ctive");
  CBActive->OnClick = [this](TObject*) {
    if (SelectedTool()) SelectedTool()->SetActive(CBActive->GetChecked());
  };

  auto* body = Make<TPanel>(column);
  body->SetStretch(1);
  LBTools = Make<TListBox>(body);
  LBTools->SetAlign(alLeft);
  LBTools->SetWidth(140);
  LBTools->OnClick = [this](TObject*) { LBToolsClick(); };
  LBTools->OnDrawItem = [this](TObject*, TCanvas& canvas, int item, const TRect& rect, bool selected) {
    if (const TPlotCustomTool* tool = ToolAt(item))
      DrawToolItem(canvas, rect, selected, tool->Class(), tool->Description());
  };
  Make<TSplitter>(body)->SetAlign(alLeft);
  Panel1 = Make<TPanel>(body);
  Panel1->SetAlign(alClient);
  FillTools(0);
}

TPlotCustomTool* TFormPlotTools::ToolAt(int item) const {
  return item >= 0 && item < chart_.Tools().GetCount() ? chart_.Tools().Items(item) : nullptr;
}

void TFormPlotTools::FillTools(int item_to_select) {
  LBTools->Items().Clear();
  for (TPlotCustomTool* tool : chart_.Tools()) LBTools->Items().AddObject(tool->Description(), tool);
  LBTools->SetItemIndex(std::min(item_to_select, chart_.Tools().GetCount() - 1));
  LBToolsClick();
}

void TFormPlotTools::DropEditor() {
  if (editor_) std::exchange(editor_, nullptr)->Free();
}

void TFormPlotTools::LBToolsClick() {
  if (LBTools->Items().GetCount() != chart_.Tools().GetCount())  // the paging page adds a tool as well
    return FillTools(std::max(0, LBTools->GetItemIndex()));
  DropEditor();
  EnableButtons();
  TPlotCustomTool* tool = SelectedTool();
  CBActive->SetChecked(tool && tool->GetActive());
  if (tool) editor_ = CreateToolEditor(tool->GetEditorClassName(), this);
  if (editor_) EmbedEditor(*editor_, *Panel1, tool);
}

void TFormPlotTools::EnableButtons() {
  const int item = LBTools->GetItemIndex();
  EnableControls(item >= 0, {CBActive, BDelete});
  BMoveUp->SetEnabled(item > 0);
  BMoveDown->SetEnabled(item >= 0 && item < LBTools->Items().GetCount() - 1);
}

void TFormPlotTools::AddTool() {
  const Scoped<TPlotToolsGallery> gallery(new TPlotToolsGallery(this));
  if (gallery->ShowModal() != mrOk || !gallery->ChosenClass()) return;
  const TChartTools& tools = chart_.Tools();
  const bool chart_owns =
      !chart_.Owner() || std::any_of(tools.begin(), tools.end(),
                                     [this](const TPlotCustomTool* tool) { return tool->Owner() == &chart_; });
  CreateNewTool(chart_owns ? &chart_ : chart_.Owner(), &chart_, gallery->ChosenClass());
  FillTools(tools.GetCount() - 1);
  LBTools->FocusIfPossible();
}

void TFormPlotTools::DeleteTool() {
  const int item = LBTools->GetItemIndex();
  if (!SelectedTool() || !PlotYesNoDelete(SelectedTool()->Description())) return;
  DropEditor();
  SelectedTool()->Free();
  FillTools(item > 1 ? item - 1 : chart_.Tools().GetCount() - 1);
}

// The chart's list is also the order in which its tools are saved.
void TFormPlotTools::MoveTool(int step) {
  const int item = LBTools->GetItemIndex();
  TPlotCustomTool *moved = ToolAt(item), *other = ToolAt(item + step);
  if (!moved || !other) return;
  chart_.Tools().Exchange(item, item + step);
  if (moved->Owner() && moved->Owner() == other->Owner()) {
    const int index = moved->GetComponentIndex();
    moved->SetComponentIndex(other->GetComponentIndex());
    other->SetComponentIndex(index);
  }
  chart_.Invalidate();
  FillTools(item + step);
}

}  // namespace quillbox::chart
