#pragma once

#include "controls/entry/notebook.h"

namespace quillbox {

// The tabs of the main window, as the keyboard needs them: Ctrl+Tab and Ctrl+Shift+Tab turn
// the pages, and a letter that a tab shares with a control of the page in front is the control's.
class MainNotebook : public TOvcNotebook {
 public:
  using TOvcNotebook::TOvcNotebook;
  bool TurnByKey(int key, TShiftState shift);  // false: it is no such key
  bool CMDialogChar(char character) override;
};

}  // namespace quillbox
