#pragma once

#include <memory>
#include <string>
#include <vector>

#include "controls/entry/notebook.h"
#include "dictionaries/word_commands.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"
#include "workbench/pass_bar.h"
#include "workbench/workbench.h"

namespace quillbox {

namespace dendrogram {
class TDendrogram;
}
class CaseEditor;
class MainPage;
class FrequencyPage;
class CrosstabPage;
class KwicPage;
class TDragDictDlg;

// The main window: one view of the study. It holds the six pages, the status line and the
// commands that belong to no page, and it is the workbench of all other windows.
class TForm1 : public workbench::Workbench, public TForm, private study::StudyListener {
 public:
  enum PageNumber { kDictionaries, kOptions, kFrequencies, kCrosstab, kKwic, kPhrases };

  explicit TForm1(study::Study& study);
  ~TForm1() override;

  MainPage& Page(PageNumber page) const { return *pages_[page]; }
  TOvcNotebook& Notebook() const { return *notebook_; }
  void TurnTo(PageNumber page);  // also when it is shown already: the page gets its Shown()
  // The desktop's session ends: saves what can be saved without a question, and ends the program.
  void EndAtOnce();

  void ShowKeyword(const std::string& word, KwicSource source) override;
  bool AddToDictionary(const std::vector<std::string>& words) override { return words_.AddToDictionary(words); }
  bool RemoveFromDictionary(const std::vector<std::string>& words) override {
    return words_.RemoveFromDictionary(words);
  }
  bool AddToExclusionList(const std::vector<std::string>& words) override {
    return words_.AddToExclusionList(words);
  }
  bool EditCase(const workbench::CasePlace& place) override;
  void OpenDragEditor(std::shared_ptr<const PhraseList> phrases) override;

 private:
  void DoShow() override;
  void Activate() override;
  bool CloseQuery() override;  // stops a running pass first; saves options, offers results to the host
  workbench::PassDisplay& MainDisplay() override { return *bar_; }
  void PassEnded() override;
  void OptionsChanged() override { ShowStudy(); }
  void CountEnded() override;

  void BuildPages();
  void BuildFrame(TWinControl* parent);
  TButton* AddCommand(TWinControl* row, const std::string& caption, const std::string& glyph,
                      const std::string& hint, std::function<void()> command);
  void Start();
  void ShowStudy();
  std::string StateText() const;  // where the page in front has none of its own
  void TellNotice(const std::string& text);
  MainPage& PageInFront() const { return *pages_[notebook_->GetPageIndex()]; }
  void PageChanged();
  void FilterButtonClick();
  dendrogram::TDendrogram& Dendrogram();
  void TreeButtonClick();
  void ExportClick();
  bool OfferResults();

  WordCommands words_;
  CaseEditor* case_editor_ = nullptr;  // while it is open
  bool edits_texts_ = false;           // "Edit text" was ticked in it last
  std::unique_ptr<TDragDictDlg> drag_editor_;
  TOvcNotebook* notebook_ = nullptr;
  std::vector<MainPage*> pages_;
  FrequencyPage* frequencies_ = nullptr;
  CrosstabPage* crosstab_ = nullptr;
  KwicPage* kwic_ = nullptr;
  workbench::PassBar* bar_ = nullptr;
  TLabel* cases_ = nullptr;
  TButton* recount_ = nullptr;
  TButton* statistics_ = nullptr;
  TButton* tree_button_ = nullptr;
  std::unique_ptr<dendrogram::TDendrogram> dendrogram_;  // made when it is first needed

  bool started_ = false;
  bool count_is_new_ = false;  // and the page in front has not been told
  std::string notices_;        // of a pass, until the page shows what it brought
  bool close_after_pass_ = false;
};

}  // namespace quillbox
