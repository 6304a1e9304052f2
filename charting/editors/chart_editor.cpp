#include "charting/editors/chart_editor.h"

#include "charting/editors/chart_edit_form.h"
#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"
#include "platform/base/reference_property.h"
#include "platform/base/scope_guards.h"

namespace quillbox::chart {
namespace {

// The members of the set travel as bits.
template <class E>
PropertyInfo EditorSet(std::string name, std::vector<std::string> names, std::set<E> TChartEditor::*field) {
  const std::set<E> first = TChartEditor().*field;
  const auto bits = [](const std::set<E>& set) {
    std::int64_t all = 0;
    for (const E member : set) all |= std::int64_t{1} << member;
    return all;
  };
  PropertyInfo property;
  property.name = std::move(name);
  property.kind = PropertyKind::Set;
  property.default_value = bits(first);
  property.get = [=](const TPersistent& editor) { return bits(static_cast<const TChartEditor&>(editor).*field); };
  property.set = [field, count = names.size()](TPersistent& editor, const PropertyValue& value) {
    std::set<E> set;
    for (size_t member = 0; member < count; ++member)
      if (std::get<std::int64_t>(value) >> member & 1) set.insert(static_cast<E>(member));
    static_cast<TChartEditor&>(editor).*field = std::move(set);
  };
  property.names = std::move(names);
  return property;
}

}  // namespace

const ClassInfo& TCustomChartEditor::Info() {
  static const ClassInfo info = ClassTable<TCustomChartEditor>("TCustomChartEditor", TComponent::Info())
                                    .Add(Reference<TCustomChartEditor, TCustomChart>(
                                        "Chart", &TCustomChartEditor::GetChart, &TCustomChartEditor::SetChart));
  return info;
}

const ClassInfo& TChartEditor::Info() {
  const std::vector<std::string> tabs = {"cetMain",       "cetGeneral",       "cetAxis",        "cetTitles",
                                         "cetLegend",     "cetPanel",         "cetPaging",      "cetWalls",
                                         "cet3D",         "cetSeriesGeneral", "cetSeriesMarks", "cetAllSeries",
                                         "cetSeriesData", "cetExport",        "cetTools",       "cetPrintPreview"};
  static const ClassInfo info =
      ClassTable<TChartEditor>("TChartEditor", TCustomChartEditor::Info())
          .Field("AutoRepaint", &TChartEditor::AutoRepaint, true)
          .Enumeration("DefaultTab", tabs, &TChartEditor::DefaultTab, cetMain)
          .Add(EditorSet("HideTabs", tabs, &TChartEditor::HideTabs))
          .Add(EditorSet("Options",
                         {"ceAdd", "ceDelete", "ceChange", "ceClone", "ceDataSource", "ceTitle", "ceHelp"},
                         &TChartEditor::Options))
          .Field("Title", &TChartEditor::Title, std::string());
  return info;
}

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
