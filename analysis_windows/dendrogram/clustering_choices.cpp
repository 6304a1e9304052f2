#include "analysis_windows/dendrogram/clustering_choices.h"

#include "analysis_windows/dendrogram/result_page.h"

namespace quillbox::dendrogram {

namespace {

using workbench::AddChoice;

constexpr const char* kNoVariable = "<none>";
constexpr int kDefaultWindow = 5;

}  // namespace

ClusteringChoices::ClusteringChoices(TColumn* page, study::Study& study) : study_(study) {
  auto* row = Make<TRow>(workbench::AddGroup(page, "Clustering"));
  row->CrossAlign = TCrossAlign::Start;
  row->Spacing = 32;
  auto* kinds = Make<TColumn>(row);
  kinds->Padding = 2;
  kinds->Spacing = 12;
  cluster_word_ = Named("ClusterWord", Make<TRadioButton>(kinds, "Keywords/Categories"));
  cluster_records_ = Named("ClusterRecords", Make<TRadioButton>(kinds, "Cases/Documents"));
  AddKeywordChoices(row);
  AddCaseChoices(row);
  row->SetMinSize(0, word_panel_->PreferredSize().cy);  // as high with the one panel as with the other
  Load(study.Settings());
  ShowChosen();

  const auto changed = [this](TObject*) { Changed(); };
  cluster_word_->OnClick = cluster_records_->OnClick = changed;
  coefficient_->OnChange = var_list_->OnChange = window_word_->OnChange = changed;
  occ_indicator_->OnChange = [this](TObject*) {
    study_.ChangeOptions([this](study::Options& options) { options.OccIndicator = Cooccurrence().unit; });
    Changed();
  };
}

void ClusteringChoices::AddKeywordChoices(TWinControl* parent) {
  using clustering::kCoefficientNames, clustering::kOccurrenceUnitNames;
  word_panel_ = Named("WordClusterPanel", Make<TTable>(parent, 2));
  auto* label = Make<TLabel>(word_panel_, "Occurrence:");
  auto* unit_row = Make<TRow>(word_panel_);
  label->FocusControl = occ_indicator_ = Named("OccIndicator", Make<TComboBox>(unit_row));
  for (const char* name : kOccurrenceUnitNames) occ_indicator_->Items().Add(name);
  window_row_ = Make<TRow>(unit_row);
  window_word_ = Named("WindowWord",
                       workbench::MakeLabelled<TSpinEdit>(window_row_, "Number of words:", 2, 50, kDefaultWindow));
  coefficient_ = Named(
      "Coefficient", AddChoice(word_panel_, "Coefficient:", {kCoefficientNames.begin(), kCoefficientNames.end()}));
}

void ClusteringChoices::AddCaseChoices(TWinControl* parent) {
  std::vector<std::string> variables = study_.Data().AllFields();
  variables.insert(variables.begin(), kNoVariable);
  record_panel_ = Named("RecordClusterPanel", Make<TTable>(parent, 2));
  var_list_ = Named("VarList", AddChoice(record_panel_, "Case label:", variables));
}

void ClusteringChoices::Load(const study::OptionsFile& file) {
  (file.ReadBool("ClusterWord", true) ? cluster_word_ : cluster_records_)->SetChecked(true);
  occ_indicator_->SetItemIndex(static_cast<int>(study_.GetOptions().OccIndicator));
  window_word_->SetValue(file.ReadInteger("WindowNWord", kDefaultWindow));
  var_list_->SetItemIndex(std::max(0, var_list_->Items().IndexOf(file.ReadString("Case Desc", kNoVariable))));
}

// The unit is an option of the count, and the study saves it.
void ClusteringChoices::Save(study::OptionsFile& file) const {
  file.WriteInteger("WindowNWord", window_word_->GetValue());
  file.WriteBool("ClusterWord", !OfCases());
  file.WriteString("Case Desc", var_list_->GetText());
}

clustering::CooccurrenceOptions ClusteringChoices::Cooccurrence() const {
  return {static_cast<OccurrenceUnit>(occ_indicator_->GetItemIndex()), window_word_->GetValue(),
          static_cast<clustering::CoefficientType>(coefficient_->GetItemIndex())};
}

std::string ClusteringChoices::CaseLabelVariable() const {
  return var_list_->GetItemIndex() > 0 ? var_list_->GetText() : "";
}

void ClusteringChoices::FitToCount() {
  const study::CountPtr count = study_.LastCount();
  const bool keywords_fit = count->IncludedWords().GetCount() <= clustering::kMostItems;
  const bool cases_fit = count->Records().CaseCount() <= clustering::kMostItems;
  cluster_word_->SetEnabled(keywords_fit);
  cluster_records_->SetEnabled(cases_fit);
  if (!cases_fit)
    cluster_word_->SetChecked(true);
  else if (!keywords_fit)
    cluster_records_->SetChecked(true);
  occ_indicator_->SetItemIndex(static_cast<int>(study_.GetOptions().OccIndicator));
  ShowChosen();
}

void ClusteringChoices::ShowChosen() {
  word_panel_->SetVisible(!OfCases());
  record_panel_->SetVisible(OfCases());
  window_row_->SetVisible(Cooccurrence().unit == OccurrenceUnit::WindowOfWords);
}

void ClusteringChoices::Changed() {
  ShowChosen();
  if (OnChange) OnChange();
}

}  // namespace quillbox::dendrogram
