#include "analysis_windows/heat_map/heat_map_window.h"

#include "analysis_windows/heat_map/hits_window.h"
#include "platform/base/collation.h"
#include "platform/base/counted.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"
#include "workbench/settings.h"

namespace quillbox::heat_map {
namespace {

using clustering::Dendrogram;

constexpr const char* kSection = "OPTIONS";
constexpr int kGroupTreePage = 2;

std::string CaptionOf(const HeatTable& table) {
  return table.tabulate == Tabulate::CaseOccurrence ? "Heatmap on case occurrence" : "Heatmap on keyword frequency";
}

// `kind` is "Word" or "Group".
void ReadTreeSettings(const TIniFile& ini, const std::string& kind, Dendrogram& tree) {
  tree.show_levels = ini.ReadInteger(kSection, kind + " leaves", 0) == 1;
  tree.font_size = std::clamp(ini.ReadInteger(kSection, kind + " Font Size", tree.font_size),
                              Dendrogram::kLeastFontSize, Dendrogram::kMostFontSize);
}

void WriteTreeSettings(TIniFile& ini, const std::string& kind, const Dendrogram& tree) {
  ini.WriteInteger(kSection, kind + " leaves", tree.show_levels ? 1 : 0);
  ini.WriteInteger(kSection, kind + " Font Size", tree.font_size);
}

}  // namespace

void ShowHeatMap(workbench::Workbench& workbench, const CrosstabInput& input) {
  std::optional<HeatMap> map;
  workbench.RunTask({"", "No heat map was made"}, [&](TProgress& progress) {
    progress.Status("Reading map");
    map = ClusterHeatMap(MakeHeatTable(input.table, input.keywords), progress);
    return map.has_value();
  });
  if (map) THeatMapDlg(workbench, input, std::move(*map)).ShowModal();
}

THeatMapDlg::THeatMapDlg(workbench::Workbench& workbench, const CrosstabInput& input, HeatMap map)
    : TAnalysisForm(workbench, CaptionOf(map.table), {1000, 680}),
      count_(input.count),
      options_(input.options),
      with_(input.with),
      drawing_(std::make_shared<const HeatMap>(std::move(map))) {
  SetOrigin(count_->GetOrigin());
  LoadSettings();
  const auto changed = [this] { ShowDrawing(); };
  notebook_ = AddNotebook(Content());
  notebook_->SetName("OvcNotebook1");
  map_page_.emplace(AddPage(notebook_, "Heatmap"), drawing_, MapPage::Calls{changed, [this] { ShowHits(); }});
  keyword_tree_.emplace(AddPage(notebook_, "Keyword Dendrogram"), drawing_.Rows, "keyword", "W", changed);
  group_tree_.emplace(AddPage(notebook_, "Group Dendrogram"), drawing_.Columns, "group", "G", changed);
  statistics_.emplace(AddPage(notebook_, "Clustering Statistics"), drawing_.Map());
  ShowDrawing();
  StatusLine().ShowState(Counted(drawing_.Rows.Count(), "keyword") + " by " + with_);
}

// The controls borrow the drawing, so they go first.
THeatMapDlg::~THeatMapDlg() { delete notebook_; }

void THeatMapDlg::DoHide() {
  SaveSettings();
  TAnalysisForm::DoHide();
}

void THeatMapDlg::LoadSettings() {
  const TIniFile ini(workbench::ProgramIniPath());
  workbench::RestoreWindowPosition(*this, ini, kSection, "Heatmap");
  const int scheme = ini.ReadInteger(kSection, "Heatmap colors", 0);
  if (scheme >= 0 && scheme < std::ssize(HeatSchemeNames()))
    drawing_.Scale.scheme = static_cast<HeatScheme>(scheme);
  drawing_.Columns.SetClustered(ini.ReadBool(kSection, "Cluster columns", true));
  ReadTreeSettings(ini, "Word", drawing_.Rows.dendrogram);
  ReadTreeSettings(ini, "Group", drawing_.Columns.dendrogram);
  drawing_.SetFontSize(ini.ReadInteger(kSection, "Heat Font Size", drawing_.GetFontSize()));
}

void THeatMapDlg::SaveSettings() const {
  TIniFile ini(workbench::ProgramIniPath());
  workbench::SaveWindowPosition(*this, ini, kSection, "Heatmap");
  ini.WriteInteger(kSection, "Heatmap colors", static_cast<int>(drawing_.Scale.scheme));
  ini.WriteBool(kSection, "Cluster columns", drawing_.Columns.clustered);
  WriteTreeSettings(ini, "Word", drawing_.Rows.dendrogram);
  WriteTreeSettings(ini, "Group", drawing_.Columns.dendrogram);
  ini.WriteInteger(kSection, "Heat Font Size", drawing_.GetFontSize());
}

void THeatMapDlg::ShowDrawing() {
  map_page_->ShowDrawing();
  keyword_tree_->RedrawTree();
  group_tree_->RedrawTree();
  notebook_->GetPage(kGroupTreePage)->SetPageVisible(drawing_.Columns.clustered);
  statistics_->ShowGroups(drawing_.Columns.clustered);
}

void THeatMapDlg::ShowHits() {
  GetWorkbench().GetStudy().Data().RefuseToReadChanges();  // the list shows the texts
  const HeatTable& table = drawing_.Map().table;
  HitList list{count_, with_, {}, table.column_labels, {}};
  for (const int row : map_page_->View().SelectedRows()) list.keywords.push_back(table.row_labels[row]);
  std::sort(list.keywords.begin(), list.keywords.end(),
            [](const std::string& a, const std::string& b) { return AnsiCompareStr(a, b) < 0; });
  std::vector<bool> columns(table.ColCount());
  for (const int col : map_page_->View().SelectedColumns()) columns[col] = true;

  const RecordStore& store = count_->Records();
  list.hits = FindHeatHits(store, GetTempValue(store, {}, options_).column_of_text, list.keywords, columns);
  if (list.hits.empty()) return ShowMessage("No hit!");
  if (std::ssize(list.hits) > THitDlg::kMostHits)
    throw Exception(Format("These cells have %d hits, and the list takes up to %d. Select fewer cells.",
                           {list.hits.size(), THitDlg::kMostHits}));
  THitDlg(GetWorkbench(), list).ShowModal();
}

}  // namespace quillbox::heat_map
