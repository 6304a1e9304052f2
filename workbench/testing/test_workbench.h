#pragma once

#include <string>
#include <vector>

#include "platform/ui/dialogs.h"
#include "platform/ui/forms.h"
#include "study/testing/study_folder.h"
#include "workbench/workbench.h"

namespace quillbox::workbench {

// Keeps what a pass shows, and lets a test act in the midst of one.
class TestDisplay : public PassDisplay {
 public:
  void ShowRunning(bool on) override { running = on; }
  void ShowProgress(double percent) override {
    if (on_progress && percent > 0) on_progress(percent);
  }
  void ShowStatusText(const std::string& text) override {
    status = text;
    if (on_status) on_status(text);
  }
  void ShowState(const std::string& text) override { state = text; }

  bool running = false;
  std::string status, state;
  std::function<void(double)> on_progress;
  std::function<void(const std::string&)> on_status;
};

struct OwnedStudy {
  study::Study owned_study;
};

// The program without its main window, for tests of other windows. It notes what it is asked
// for. While it lives, messages and errors that would be shown are noted too.
//
//   study::SampleFolder folder;  // or TableFolder, PeopleFolder
//   TestWorkbench bench(folder);
//   bench.Recount();
//   TDendrogram window(bench);
class TestWorkbench : private OwnedStudy, public Workbench {
 public:
  explicit TestWorkbench(const study::StudyFolder& folder) : TestWorkbench(folder.Line()) {}
  explicit TestWorkbench(const study::CommandLine& line) : OwnedStudy{study::Study(line)}, Workbench(owned_study) {
    SetMessageHandler([this](const std::string& text, TMsgDlgType, unsigned) {
      messages.push_back(text);
      return answer;
    });
    Application().OnException = [this](TObject*, const std::exception& error) {
      messages.emplace_back(error.what());
    };
    GetStudy().SetQuestions({{}, ConfirmYesNo, ShowMessage});
  }
  ~TestWorkbench() override {
    SetMessageHandler({});
    Application().OnException = {};
    TFileDialog::Answer = {};
  }

  void ShowKeyword(const std::string& word, KwicSource) override { shown_keywords.push_back(word); }
  bool AddToDictionary(const std::vector<std::string>& words) override { return Note(added_words, words); }
  bool RemoveFromDictionary(const std::vector<std::string>& words) override { return Note(removed_words, words); }
  bool AddToExclusionList(const std::vector<std::string>& words) override { return Note(excluded_words, words); }
  void OpenDragEditor(std::shared_ptr<const PhraseList>) override {}
  bool EditCase(const CasePlace& place) override {
    edited_cases.push_back(place);
    return false;
  }

  TestDisplay display;  // in place of the main window's
  std::vector<std::string> messages;
  int answer = mrYes;  // to every question
  std::vector<std::string> shown_keywords, added_words, removed_words, excluded_words;
  std::vector<CasePlace> edited_cases;

 private:
  PassDisplay& MainDisplay() override { return display; }
  static bool Note(std::vector<std::string>& list, const std::vector<std::string>& words) {
    list.insert(list.end(), words.begin(), words.end());
    return !words.empty();
  }
};

}  // namespace quillbox::workbench
