#pragma once

#include "app/main_page.h"

namespace quillbox {

class TAdvStringGrid;

// Words or categories against the values of a variable, with statistics.
class CrosstabPage : public MainPage {
 public:
  explicit CrosstabPage(TForm1& main);
  std::string Title() const override { return "&Crosstab"; }
  void LoadOptions(const OptionsFile& file) override;
  void SaveOptions(OptionsFile& file) const override;
  void Shown() override;
  void CountsChanged() override;
  void OptionsChanged() override;

  bool Built() const;  // the table is that of the last count
  TAdvStringGrid& CrossGrid() const;
};

}  // namespace quillbox
