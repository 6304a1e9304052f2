#pragma once

#include "app/kwic_window.h"
#include "app/main_page.h"
#include "engine/kwic.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

class TAdvStringGrid;
class TOvcComboBox;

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
  bool ListBuilt() const { return list_built_; }
  const std::string& Keyword() const { return keyword_; }  // of the last list
  const std::vector<KwicRow>& Rows() const { return rows_; }
  TAdvStringGrid& KwicGrid() const { return *grid_; }

 private:
  void FillWords();  // of the chosen source; the chosen word stays when it is still there
  std::string ChosenWord() const;
  void KWICListChange();
  void ContextDelimitorChange();
  void SortRows();
  KwicOrder Order() const;
  void FillGrid();
  void FitColumns();
  void ShareContexts();
  void FitPrintedContext(int col, int& width) const;
  void ShowState();
  void ShowCase();  // the whole text of the current row's case, below the list
  void ShowReport();
  void UpdateButtons();

  TComboBox* kwic_list_;
  TLabel* label12_;
  TOvcComboBox* kwic_word_;
  TEdit* kwic_user_word_;
  TComboBox* kwic_sort_;
  TComboBox* context_delimitor_;
  TButton* get_kwic_;
  TButton* report_;
  TAdvStringGrid* grid_;
  TLabel* case_title_;
  TMemo* case_text_;
  TKWICwindow window_;

  std::vector<KwicRow> rows_;  // as they stand in the grid
  std::string keyword_;
  bool list_built_ = false;
  bool report_ready_ = false;  // not after a change of the delimiter
  bool words_stale_ = true;    // the list of words is not that of the last count
  bool filling_ = false;
};

}  // namespace quillbox
