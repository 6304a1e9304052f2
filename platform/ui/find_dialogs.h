#pragma once

#include <string>

#include "platform/base/component.h"

namespace quillbox {

class TForm;

enum TFindOptions : unsigned { frDown = 1, frMatchCase = 2, frWholeWord = 4, frReplaceAll = 8 };

// Asks what to look for, and stays open beside the window that does the looking.
class TFindDialog : public TComponent {
 public:
  using TComponent::TComponent;

  void Execute();  // shows it, or brings it to the front
  void CloseDialog();
  TForm* Window() const { return window_.Get(); }  // null until it was shown

  // Shown by Execute; they hold what the user chose when an event fires.
  std::string FindText;
  unsigned Options = frDown;
  TNotifyEvent OnFind, OnClose;

 private:
  TRef<TForm> window_;
};

// It always searches downwards.
class TReplaceDialog : public TFindDialog {
 public:
  using TFindDialog::TFindDialog;

  std::string ReplaceText;
  TNotifyEvent OnReplace;  // with frReplaceAll for all
};

}  // namespace quillbox
