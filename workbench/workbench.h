#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "study/study.h"

namespace quillbox::el {
class TElIniFile;
}

namespace quillbox::workbench {

// Where a long pass shows itself: a gauge, a status line, a Stop button. PassBar is one.
class PassDisplay {
 public:
  virtual ~PassDisplay() = default;
  virtual void ShowRunning(bool running) = 0;
  virtual void ShowProgress(double percent) = 0;             // 0 hides the gauge
  virtual void ShowStatusText(const std::string& text) = 0;  // what a pass does, or a command has done
  virtual void ShowState(const std::string& text) = 0;       // what the window shows, beside that
};

enum class PassEnd { Finished, Stopped, Refused };

// A place in the texts.
struct CasePlace {
  int record_number = 0;
  int text_variable = 0;         // from 0
  int position = 0, length = 0;  // of what is to be seen there, from 0
};

// What every window may ask of the program. The main window is one; tests have their own
// (testing/test_workbench.h). It outlives the windows that are given it.
class Workbench {
 public:
  explicit Workbench(study::Study& study);
  virtual ~Workbench();
  Workbench(const Workbench&) = delete;
  Workbench& operator=(const Workbench&) = delete;

  study::Study& GetStudy() const { return study_; }
  // The store of Quillbox.CFG, for a TElFormPersist. It is empty when the file is damaged, which then stays as it
  // is.
  el::TElIniFile& WindowStates() const { return *window_states_; }

  // ---- Long work. Without a display it shows in the main window; a window that covers
  // that one, or is modal, brings its own, so that its user can press Stop. ----

  // One pass at a time in the whole program: a second one is refused with a beep. The windows
  // go on living meanwhile, so whoever changes or closes what a pass works on asks
  // PassRuns() first. What `pass` raises goes on to the caller, with the display put back.
  PassEnd RunPass(const std::function<void(TProgress&)>& pass, PassDisplay* display = nullptr);
  // The same for work that says whether it is done; the status line tells it afterwards, also when it raises.
  struct Outcome {
    std::string done, not_done;
  };
  bool RunTask(const Outcome& outcome, const std::function<bool(TProgress&)>& task, PassDisplay* display = nullptr);
  bool PassRuns() const;
  bool PassSaves() const { return saves_; }  // a task that tells what it has done: it leaves a file or a print
  void StopPass();

  // Counts as a pass; the study's listeners hear of it. True when the count is whole and current.
  bool Recount(PassDisplay* display = nullptr);
  bool RecountIfNeeded(PassDisplay* display = nullptr);  // the same, unless it is so already

  // ---- Commands that the main window carries out ----
  void ShowStatusText(const std::string& text) { MainDisplay().ShowStatusText(text); }
  void ShowState(const std::string& text) { MainDisplay().ShowState(text); }
  virtual void ShowKeyword(const std::string& word, KwicSource source) = 0;  // turns to its contexts
  // Words, phrases (NEW_YORK) or categories as results show them. These may ask the user, and
  // are false when nothing has changed.
  virtual bool AddToDictionary(const std::vector<std::string>& words) = 0;
  virtual bool RemoveFromDictionary(const std::vector<std::string>& words) = 0;
  virtual bool AddToExclusionList(const std::vector<std::string>& words) = 0;
  virtual bool EditCase(const CasePlace& place) = 0;
  virtual void OpenDragEditor(std::shared_ptr<const PhraseList> phrases) = 0;  // on these phrases, or on the words

 protected:
  virtual PassDisplay& MainDisplay() = 0;
  virtual void PassEnded() {}  // in whatever way

 private:
  class Running;
  study::Study& study_;
  std::unique_ptr<el::TElIniFile> window_states_;
  Running* running_ = nullptr;
  bool saves_ = false;
};

}  // namespace quillbox::workbench
