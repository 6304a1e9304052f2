#include "analysis_windows/discriminant/discriminant_window.h"

#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/menus.h"

namespace quillbox {
namespace {

constexpr int kResultsPage = 1;

struct Output {
  const char* name;
  const char* caption;
  bool DiscriminantOptions::*option;
};
constexpr Output kOutputs[] = {
    {"ClassTbl", "Classification table", &DiscriminantOptions::classification_table},
    {"ClassCoeff", "Classification coefficients", &DiscriminantOptions::classification_coefficients},
    {"ClassCases", "Classification of cases", &DiscriminantOptions::cases},
    {"AnovaChk", "Univariate ANOVAs", &DiscriminantOptions::univariate_tests},
    {"PCovChk", "Pooled within covariance matrix", &DiscriminantOptions::within_covariance},
    {"TotCova", "Total covariance matrix", &DiscriminantOptions::total_covariance},
    {"RawCoeff", "Unstandardized coefficients", &DiscriminantOptions::raw_coefficients},
    {"StandardCoeff", "Standardized coefficients", &DiscriminantOptions::standardized_coefficients},
    {"Correl", "Variables x functions correlations", &DiscriminantOptions::correlations},
};

}  // namespace

TDiscriminantDlg::TDiscriminantDlg(workbench::Workbench& workbench, const CrosstabInput& input)
    : TAnalysisForm(workbench, "Classification analysis", {771, 550}),
      data_(LoadDiscriminantCases(input.count->Records(), input.keywords, input.options.variable)) {
  SetOrigin(input.count->GetOrigin());
  for (std::string& group : data_.groups) group = workbench.GetStudy().Data().GetValueLabel(group, input.with);
  TOvcNotebook* notebook = AddNotebook(Content());
  notebook->SetName("Result");
  BuildOptionsPage(AddPage(notebook, "Analysis"));

  TColumn* results = AddPage(notebook, "Results");
  auto* tools = Make<TRow>(results);
  tools->AddSpring();
  AddCloseButton(tools);
  classification_edit_ = AddListing(results);
  classification_edit_->SetName("ClassificationEdit");

  notebook->OnPageChanged = [this](TObject*, int page) {
    if (page == kResultsPage && !results_current_) ComputeDF();
  };
}

void TDiscriminantDlg::BuildOptionsPage(TColumn* page) {
  auto* tools = Make<TRow>(page);
  workbench::AddChoice(tools, "Analysis:", {"Discriminant analysis"})->SetName("AnalType");
  tools->AddSpring();
  AddCloseButton(tools);

  auto* row = Make<TRow>(page);
  row->SetStretch(1);
  row->CrossAlign = TCrossAlign::Fill;
  row->Spacing = page->Spacing;
  BuildPredictors(row);
  auto* column = Make<TColumn>(row);
  column->SetStretch(1);
  column->Spacing = page->Spacing;
  BuildPriors(column);
  BuildOutputs(column);
  auto_ = Make<TCheckBox>(column, "Automatic computation");
}

void TDiscriminantDlg::BuildPredictors(TRow* row) {
  TColumn* group = workbench::AddGroup(row, "Predictors");
  group->GetParent()->SetStretch(1);
  pred_list_ = Make<TCheckListBox>(group);
  pred_list_->SetName("PredList");
  pred_list_->SetStretch(1);
  pred_list_->Font().SetName("Arial");
  for (const std::string& keyword : data_.keywords) pred_list_->SetChecked(pred_list_->Items().Add(keyword), true);
  pred_list_->OnClickCheck = [this](TObject*) { PredListClickCheck(); };
  pred_list_->PopupMenu = new TPopupMenu(this);
  pred_list_->PopupMenu->Add("Select all", [this](TObject*) { CheckAll(true); });
  pred_list_->PopupMenu->Add("Deselect all", [this](TObject*) { CheckAll(false); });
}

void TDiscriminantDlg::BuildPriors(TColumn* column) {
  TColumn* group = workbench::AddGroup(column, "Prior proportions");
  const auto add = [&](const std::string& caption, Priors priors) {
    auto* button = Make<TRadioButton>(group, caption);
    button->SetName(priors == Priors::Equal ? "PriorEqual" : "PriorAsData");
    button->SetChecked(options_.priors == priors);
    button->OnClick = [this, button, priors](TObject*) {
      if (button->GetChecked()) options_.priors = priors;
      SettingModified();
    };
  };
  add("Equal proportions", Priors::Equal);
  add("Same as data", Priors::AsData);
}

void TDiscriminantDlg::BuildOutputs(TColumn* column) {
  TColumn* group = workbench::AddGroup(column, "Output:");
  for (const Output& output : kOutputs) {
    auto* box = Make<TCheckBox>(group, output.caption);
    box->SetName(output.name);
    box->SetChecked(options_.*output.option);
    box->OnClick = [this, box, option = output.option](TObject*) {
      options_.*option = box->GetChecked();
      SettingModified();
    };
  }
}

void TDiscriminantDlg::SettingModified() { results_current_ = false; }

void TDiscriminantDlg::PredListClickCheck() {
  SettingModified();
  if (auto_->GetChecked()) ComputeDF();
}

void TDiscriminantDlg::CheckAll(bool checked) {
  for (int i = 0; i < pred_list_->Items().GetCount(); ++i) pred_list_->SetChecked(i, checked);
  PredListClickCheck();
}

void TDiscriminantDlg::ComputeDF() {
  options_.predictors.clear();
  for (int i = 0; i < pred_list_->Items().GetCount(); ++i)
    if (pred_list_->GetChecked(i)) options_.predictors.push_back(i);

  ShowReason("");
  DiscriminantListing listing;
  try {
    if (!RunPass([&](TProgress& progress) { listing = RunDiscriminantAnalysis(data_, options_, progress); }))
      throw EAbort();
  } catch (const ECannotClassify& error) {
    return ShowReason(error.Message());
  } catch (const EAbort&) {
    return ShowReason("The analysis was stopped. Turn to the page \"Results\" again to repeat it.");
  }
  const WaitCursor cursor;
  classification_edit_->SetWordWrap(false);
  ShowListing(*classification_edit_, WithOrigin(GetOrigin(), listing.lines));
  StatusLine().ShowState(FixedText(listing.percent_correct, 1) +
                         "% of the cases are classified correctly; the functions were fitted to these same cases");
  results_current_ = true;
  if (!listing.notice.empty()) ShowMessage(listing.notice);
}

void TDiscriminantDlg::ShowReason(const std::string& text) {
  classification_edit_->SetText(text);
  classification_edit_->SetWordWrap(true);
  StatusLine().ShowState(text);
}

}  // namespace quillbox
