#pragma once

#include <string>

#include "platform/ui/layout.h"
#include "workbench/workbench.h"

namespace quillbox {

// One page of the main window. It writes what the user chooses into the study, listens to
// the study, and asks the workbench for everything else. No page knows another.
class MainPage : public TColumn, protected study::StudyListener {
 public:
  MainPage(TComponent* owner, workbench::Workbench& workbench);

  virtual std::string Title() const = 0;              // of its tab, with "&"
  virtual bool ShowsCounts() const { return false; }  // then the words are counted before it is shown
  virtual void Shown() {}                             // turned to
  virtual void CountArrived() {}                      // while it is in front, and no pass runs any more
  virtual void Recounted() {}                         // the same, when the user has pressed "Recount"
  virtual void FilterChanged() {}                     // the same, when she has chosen another filter

 protected:
  workbench::Workbench& workbench_;
  study::Study& study_;
};

}  // namespace quillbox
