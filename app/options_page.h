#pragma once

#include "app/main_page.h"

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

  int PctDecimals() const;  // of all percentages
};

}  // namespace quillbox
