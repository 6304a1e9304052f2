#pragma once

#include <string>

#include "app/options_file.h"
#include "engine/options.h"
#include "platform/ui/layout.h"

namespace quillbox {

class TForm1;

// One page of the main window with its controls and what they do. The main window
// tells it what happens; it asks the main window for everything that pages share.
class MainPage : public TColumn {
 public:
  explicit MainPage(TForm1& main);

  virtual std::string Title() const = 0;  // of its tab, with "&"

  // Options travel between the controls, the project's file and the engine. While
  // they are loaded, change handlers are silent (Loading()).
  virtual void LoadOptions(const OptionsFile& file) {}
  virtual void SaveOptions(OptionsFile& file) const {}
  virtual void TakeOptions(EngineOptions& options) const {}

  virtual void Shown() {}           // turned to, after a recount when one was due
  virtual void CountStarts() {}     // results on screen grow pale
  virtual void CountsChanged() {}   // a count has ended, perhaps early
  virtual void OptionsChanged() {}  // the counts no longer match the options

 protected:
  TForm1& main_;
};

}  // namespace quillbox
