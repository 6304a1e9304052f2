#include "charting/editors/chart_editor.h"

#include "charting/editors/chart_edit_form.h"
#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"
#include "platform/base/scope_guards.h"

namespace quillbox::chart {

TChartEditorOptions AllChartEditorOptions() {
  return {ceAdd, ceDelete, ceChange, ceClone, ceDataSource, ceTitle, ceHelp};
}

TChartEditForm* CreateChartEditor(TCustomChart* chart) {
  auto* form = new TChartEditForm(&Application());
  form->SetChart(chart);
  PlotTranslateControl(*form);
  return form;
}

void EditChartPage(TComponent* owner, TCustomChart* chart, int page) {
  const Scoped<TChartEditForm> form(CreateChartEditor(chart));
  form->StartPage = page;
  form->ShowModal();
}

void EditChart(TComponent* owner, TCustomChart* chart) { EditChartPage(owner, chart, cetMain); }

void TChartEditor::Execute() {
  if (!GetChart()) return;
  const Scoped<TChartEditForm> form(CreateChartEditor(GetChart()));
  form->SetCaption(Title);
  form->EditorOptions = Options;
  form->StartPage = DefaultTab;
  form->HiddenTabs = HideTabs;
  const ScopeExit finish([this, &form, held = !AutoRepaint, repaints = GetChart()->AutoRepaint] {
    if (GetChart() && held) {
      GetChart()->AutoRepaint = repaints;
      GetChart()->Invalidate();
    }
    if (OnClose) OnClose(form.get());
    if (GetChart()) GetChart()->CancelMouse = true;  // the click that opened the dialog starts no zoom
  });
  if (OnShow) OnShow(form.get());
  if (!AutoRepaint && GetChart()) GetChart()->AutoRepaint = false;
  form->ShowModal();
}

}  // namespace quillbox::chart
