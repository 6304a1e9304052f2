#include "analysis_windows/dendrogram/scaling_choices.h"

#include <cmath>

#include "analysis_windows/dendrogram/result_page.h"

namespace quillbox::dendrogram {

namespace {

constexpr std::string_view kSeedMark = "Seed: ";

std::string ToleranceText(int digits) {
  std::string text = FixedText(scaling::ScalingOptions{.tolerance_digits = digits}.Tolerance(), 9);
  return text.erase(text.find_last_not_of('0') + 1);
}

// Any number that can be typed names one of the generator's states.
std::uint32_t SeedOf(double number) {
  constexpr double kStates = 4294967296.0;
  return std::isfinite(number) ? static_cast<std::uint32_t>(Round(std::fmod(number, kStates))) : 0;
}

}  // namespace

ScalingChoices::ScalingChoices(TColumn* page, const study::OptionsFile& file) {
  TColumn* group = workbench::AddGroup(page, "Multidimensional scaling options");
  auto* row = Make<TRow>(group);
  row->CrossAlign = TCrossAlign::Start;
  row->Spacing = 32;
  AddLimits(row);
  AddStart(row);

  const scaling::ScalingOptions defaults;
  tolerance_value_->SetValue(file.ReadInteger("MDS Tolerance", defaults.tolerance_digits));
  max_iterations_->SetValue(file.ReadInteger("MDS Iterations", defaults.max_iterations));
  animation_->SetChecked(file.ReadBool("MDS Animation", defaults.animation));
  (file.ReadBool("MDS Metric", defaults.classical) ? classic_ : random_location_)->SetChecked(true);
  random_seed_->SetText(file.ReadString("MDS Seed", ""));
  SetOptions();

  const auto changed = [this](TObject*) { Changed(); };
  tolerance_value_->OnChange = max_iterations_->OnChange = random_seed_->OnChange = changed;
  animation_->OnClick = classic_->OnClick = random_location_->OnClick = changed;
  seed_history_->OnDblClick = [this](TObject*) { SeedHistoryDblClick(); };
}

void ScalingChoices::AddLimits(TWinControl* parent) {
  auto* column = Make<TColumn>(parent);
  column->Spacing = 10;
  auto* table = Make<TTable>(column, 2);
  auto* label = Make<TLabel>(table, "Tolerance:");
  auto* tolerance = Make<TRow>(table);
  label->FocusControl = tolerance_value_ = Named("ToleranceValue", Make<TSpinEdit>(tolerance, 2, 9));
  tolerance_text_ = Named("ToleranceV", Make<TEdit>(tolerance));
  tolerance_text_->SetReadOnly(true);
  tolerance_text_->SetTabStop(false);
  tolerance_text_->SetWidthInChars(12);
  tolerance_text_->SetColor(clBtnFace);
  tolerance_text_->Font().SetStyle(fsBold);
  max_iterations_ =
      Named("MaxIterations", workbench::MakeLabelled<TSpinEdit>(table, "Maximum Iterations:", 0, 10000));
  max_iterations_->Increment = 50;
  animation_ = Named("Animation", Make<TCheckBox>(column, "Real time animation"));
}

void ScalingChoices::AddStart(TWinControl* parent) {
  auto* column = Make<TColumn>(parent);
  column->Padding = 4;
  column->Spacing = 8;
  Make<TLabel>(column, "Initial configuration:");
  classic_ = Named("Classic", Make<TRadioButton>(column, "Classical scaling"));
  random_location_ = Named("RandomLocation", Make<TRadioButton>(column, "Randomized location"));
  auto* seed = Make<TRow>(column);
  seed_label_ = Make<TLabel>(seed, "Seed:");
  seed_label_->FocusControl = random_seed_ = Named("RandomSeed", Make<TNumEdit>(seed));
  random_seed_->IntegerOnly = true;
  random_seed_->SetWidthInChars(14);
  seed_history_ = Named("SeedHistory", Make<TListBox>(column));
  seed_history_->Items().SetSorted(true);
  seed_history_->SetHint("Double-click a line to have that map again");
  seed_history_->SetWidth(seed_history_->Font().Metrics().Width("3D - Stress: 0.00000000  Seed: -0000000000") + 32);
}

void ScalingChoices::Save(study::OptionsFile& file) const {
  file.WriteInteger("MDS Tolerance", tolerance_value_->GetValue());
  file.WriteInteger("MDS Iterations", max_iterations_->GetValue());
  file.WriteBool("MDS Animation", animation_->GetChecked());
  file.WriteBool("MDS Metric", Classical());
  file.WriteString("MDS Seed", random_seed_->GetText());
}

scaling::ScalingOptions ScalingChoices::Options(int dimensions) const {
  RandomGenerator clock;
  clock.Randomize();
  return {.dimensions = dimensions,
          .classical = Classical(),
          .seed = random_seed_->GetText().empty() ? clock.GetSeed() : SeedOf(random_seed_->GetValue()),
          .tolerance_digits = tolerance_value_->GetValue(),
          .max_iterations = max_iterations_->GetValue(),
          .animation = Animated()};
}

void ScalingChoices::AddSeedHistory(const scaling::ScalingOptions& run, double stress) {
  const std::string line = Format("%dD - Stress: %s  %s%d", {run.dimensions, FixedText(stress, 8), kSeedMark,
                                                             static_cast<std::int32_t>(run.seed)});
  if (!run.classical && seed_history_->Items().IndexOf(line) < 0) seed_history_->Items().Add(line);
}

void ScalingChoices::ClearSeedHistory() { seed_history_->Items().Clear(); }

void ScalingChoices::SeedHistoryDblClick() {
  if (seed_history_->GetItemIndex() < 0) return;
  const std::string line = seed_history_->Items()[seed_history_->GetItemIndex()];
  random_seed_->SetText(line.substr(line.find(kSeedMark) + kSeedMark.size()));
  Changed();
}

void ScalingChoices::SetOptions() {
  tolerance_text_->SetText(ToleranceText(tolerance_value_->GetValue()));
  seed_history_->SetItemIndex(-1);
  seed_label_->SetEnabled(!Classical());
  for (TControl* control : std::initializer_list<TControl*>{random_seed_, seed_history_}) {
    control->SetEnabled(!Classical());
    control->SetColor(Classical() ? clBtnFace : clWindow);
  }
}

void ScalingChoices::Changed() {
  SetOptions();
  if (OnChange) OnChange();
}

}  // namespace quillbox::dendrogram
