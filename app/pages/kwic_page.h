#pragma once

#include <optional>

#include "app/pages/result_page.h"
#include "workbench/case_memo.h"
#include "workbench/option_controls.h"

namespace quillbox {

class TOvcComboBox;

// A keyword with the text around it, one row for each place where it stands.
class KwicPage : public ResultPage {
 public:
  KwicPage(TComponent* owner, workbench::Workbench& workbench);
  std::string Title() const override { return "&Key-Word-In-Context"; }
  std::string Choices() const override;
  bool ShowsCounts() const override { return true; }
  bool IsOutdated() const override;
  void Shown() override;

  // Chooses where the keyword comes from and the keyword itself, and builds the list.
  void ShowKeyword(const std::string& word, KwicSource source);
  std::string Keyword() const { return contexts_ ? contexts_->options.KWICWord : ""; }  // of the list
  // The rows as they stand in the grid; null before the first list.
  const study::Contexts* List() const { return contexts_ ? &*contexts_ : nullptr; }
  const study::Contexts* WholeList();  // made again if need be; null when the user stops that

 private:
  void OptionsChanged() override;
  void CountEnded() override;
  void SavingOptions(study::OptionsFile& file) override;
  void Remake() override;
  void SaveTable() override;
  std::string StateText() const override;
  std::string OutdatedText() const override;
  void ShowState() override;

  // ---- The keyword ----
  void BuildKeywordRow();
  KwicSource Source() const { return study_.GetOptions().KWICList; }
  void KWICListChange();
  void FillWords();  // of the chosen source; the chosen word stays when it is still there
  bool Choose(const std::string& word);
  std::string ChosenWord() const;
  void BuildKwicList(const std::string& word, KwicSource source);
  void Go() { BuildKwicList(ChosenWord(), Source()); }

  // ---- The list (kwic_page_list.cpp) ----
  void BuildOrderRow();
  void BuildList();
  void ContextDelimitorChange();
  KwicOrder Order() const;
  void OrderChosen();
  bool SortRows(study::Contexts& contexts, TProgress& progress);  // false when it was stopped
  void ShowRows();
  std::string CellText(const KwicRow& row, int col) const;
  void FitContexts();
  void ShareContexts();
  void FitPrintedContext(int col, int& width) const;
  const KwicRow* CurrentRow() const;  // null without any
  workbench::CasePlace PlaceOf(const KwicRow& row);
  void EditBtnClick();
  void ShowCase();  // the whole text of the current row's case, below the list

  workbench::OptionControls options_;
  TLabel* word_label_ = nullptr;
  TOvcComboBox* kwic_word_ = nullptr;
  TEdit* kwic_user_word_ = nullptr;
  TComboBox* kwic_sort_ = nullptr;
  TButton* get_kwic_ = nullptr;
  TButton* report_ = nullptr;
  TLabel* case_title_ = nullptr;
  workbench::CaseMemo* case_text_ = nullptr;
  TButton* edit_ = nullptr;

  study::CountPtr words_of_;  // the count whose words are offered
  std::optional<study::Contexts> contexts_;
  int order_of_rows_ = 0;  // among the choices of "Sort by"
  bool filling_ = false;
};

}  // namespace quillbox
