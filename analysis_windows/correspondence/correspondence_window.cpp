#include "analysis_windows/correspondence/correspondence_window.h"

#include "analysis_windows/maps/label_note.h"
#include "platform/ui/dialogs.h"
#include "workbench/chart_files.h"

namespace quillbox::correspondence {

void ShowCorrespondence(workbench::Workbench& workbench, const CrosstabInput& input) {
  LabelledCorrespondence data{{}, {}, input.table.headings};
  for (int i = 0; i < input.keywords.GetCount(); ++i) data.keywords.push_back(input.keywords.Text(i));
  const workbench::PassEnd end =
      workbench.RunPass([&](TProgress& progress) { data.result = CorrespondenceRun(input.table.cells, progress); });
  if (end != workbench::PassEnd::Finished) return;
  if (data.result.has_empty_items) ShowMessage(kEmptyRowNotice);
  TPcoDLG(workbench, data, input.count->GetOrigin()).ShowModal();
}

TPcoDLG::TPcoDLG(workbench::Workbench& workbench, const LabelledCorrespondence& data, const study::Origin& origin)
    : TAnalysisForm(workbench, "Correspondence Analysis", {920, 700}),
      points_(data),
      report_(WithOrigin(origin, CorrespondenceReport(data.result, data.keywords, data.groups))) {
  notebook_ = AddNotebook(Content());
  notebook_->SetName("OvcNotebook1");
  flat_map_.emplace(*this, AddPage(notebook_, "2D Map "), points_);
  if (data.result.AxisCount() == Correspondence::kMostAxes)
    space_map_.emplace(*this, AddPage(notebook_, "&3D Map"), points_);
  BuildReportPage(AddPage(notebook_, "&Statistics"));
  notebook_->OnPageChanged = [this](TObject*, int) { ShowStatus(); };
  for (chart::TChart* map : {&flat_map_->Map(), space_map_ ? &space_map_->Map() : nullptr}) {
    if (!map) continue;
    map->OnLeftOut = [this](TObject*) { ShowStatus(); };
    workbench::NameCases(*map, origin);
  }
  ShowStatus();
}

void TPcoDLG::ShowStatus() {
  std::string text;
  for (const std::string& axis : points_.axes) text += axis + "   ";
  const int page = notebook_->GetPageIndex();
  const chart::TChart* map = page == 0 ? &flat_map_->Map() : page == 1 && space_map_ ? &space_map_->Map() : nullptr;
  if (map) text += "A name without a dot is centred on its point." + maps::NoteOnLabels(*map, "   ");
  StatusLine().ShowState(text);
}

// The controls call the pages, so they go first.
TPcoDLG::~TPcoDLG() { delete notebook_; }

bool TPcoDLG::CloseQuery() {
  return TAnalysisForm::CloseQuery() && flat_map_->MayLeave() && (!space_map_ || space_map_->MayLeave());
}

void TPcoDLG::BuildReportPage(TColumn* page) {
  auto* tools = Make<TRow>(page);
  TMemo* memo = AddListing(page);
  memo->SetName("Memo1");
  ShowListing(*memo, report_);
  tools->AddSpring();
  workbench::AddButton(tools, "", "print", "Print", [this, memo] {
    PrintListing(*memo, report_);
  })->SetName("PrintDendo");
  AddCloseButton(tools);
}

}  // namespace quillbox::correspondence
