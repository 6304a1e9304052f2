#pragma once

#include "app/main_page.h"

namespace quillbox {

class TAdvStringGrid;

// A keyword with the text around it, one row for each place where it stands.
class KwicPage : public MainPage {
 public:
  explicit KwicPage(TForm1& main);
  std::string Title() const override { return "&Key-Word-In-Context"; }
  void LoadOptions(const OptionsFile& file) override;
  void SaveOptions(OptionsFile& file) const override;
  void TakeOptions(EngineOptions& options) const override;
  void Shown() override;
  void CountsChanged() override;
  void OptionsChanged() override;

  // Chooses where the keyword comes from and the keyword itself, and builds the list.
  // The page is shown by then.
  void ShowKeyword(const std::string& word, KwicSource source);
  bool BuildKwicList();
  bool ListBuilt() const;
  std::string Keyword() const;  // of the last list
  TAdvStringGrid& KwicGrid() const;
};

}  // namespace quillbox
