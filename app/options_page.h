#pragma once

#include "app/main_page.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

// How texts are cut into words, which cases and words count, and where the per-case
// records are kept.
class OptionsPage : public MainPage {
 public:
  explicit OptionsPage(TForm1& main);
  std::string Title() const override { return "&Options"; }
  void LoadOptions(const OptionsFile& file) override;
  void SaveOptions(OptionsFile& file) const override;
  void TakeOptions(EngineOptions& options) const override;

  int PctDecimals() const { return pct_decimals_->GetValue(); }  // of all percentages

 private:
  // What the counts depend on: they are out of date after a change.
  TCheckBox* AddCheck(TWinControl* parent, const std::string& caption, const char* key, bool EngineOptions::*field);
  TSpinEdit* AddNumber(TWinControl* parent, const char* key, int EngineOptions::*field, int min, int max,
                       int value);
  // "Add words with: (frequency | case occurrence) ... : n", a row of a table
  void AddMinimum(TWinControl* parent, const std::string& caption, const std::string& by_cases,
                  bool EngineOptions::*active, bool EngineOptions::*cases, int EngineOptions::*minimum,
                  const char* active_key, const char* cases_key, const char* minimum_key);
  TWinControl* AddGroup(TWinControl* parent, const std::string& caption);

  struct Check {
    std::string key;
    bool EngineOptions::*field;
    TWinControl* control;  // a check box or a radio button
  };
  struct Number {
    std::string key;
    int EngineOptions::*field;
    TSpinEdit* control;
  };
  static bool IsOn(const Check& check);
  static void Set(const Check& check, bool on);
  std::vector<Check> checks_;
  std::vector<Number> numbers_;
  TEdit* valid_char2_;
  TSpinEdit* pct_decimals_;
};

}  // namespace quillbox
