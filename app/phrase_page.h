#pragma once

#include "app/main_page.h"

namespace quillbox {

class TAdvStringGrid;

// Runs of words that come back.
class PhrasePage : public MainPage {
 public:
  explicit PhrasePage(TForm1& main);
  std::string Title() const override { return "Phrase Finder"; }
  void LoadOptions(const OptionsFile& file) override;
  void SaveOptions(OptionsFile& file) const override;
  void TakeOptions(EngineOptions& options) const override;
  void OptionsChanged() override;
  TAdvStringGrid& PhraseGrid() const;
};

}  // namespace quillbox
