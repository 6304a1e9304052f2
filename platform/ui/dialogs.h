#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/base/component.h"
#include "platform/ui/controls.h"

namespace quillbox {

enum TMsgDlgType { mtWarning, mtError, mtInformation, mtConfirmation };
enum : unsigned {
  mbOK = 1,
  mbCancel = 2,
  mbYes = 4,
  mbNo = 8,
  mbAbort = 16,
  mbRetry = 32,
  mbIgnore = 64,
  mbNoIsDefault = 128,  // no button: Enter presses No
  mbYesToAll = 256,     // the answer is mrAll
  mbYesNo = 12,
  mbYesNoCancel = 14,
};

// Every question and message goes through one function, which tests replace.
using MessageHandler = std::function<int(const std::string& text, TMsgDlgType type, unsigned buttons)>;
void SetMessageHandler(MessageHandler handler);  // empty: real boxes
int MessageDlg(const std::string& text, TMsgDlgType type, unsigned buttons);
void ShowMessage(const std::string& text);
void ShowErrorBox(const std::string& text);  // with a beep
bool ConfirmYesNo(const std::string& question);
bool ConfirmLoss(const std::string& question);  // the same where Yes loses work: Enter means No
bool InputQuery(const std::string& caption, const std::string& prompt, std::string& value);

class TFileDialog : public TComponent {
 public:
  using TComponent::TComponent;
  std::string Title;
  std::string Filter;      // "Dictionaries (*.cat)|*.cat|All files|*"
  int FilterIndex = 1;     // from 1; the chosen one afterwards
  std::string DefaultExt;  // without a dot; for a name without ending where any file may be chosen
  std::string InitialDir;
  std::vector<std::string> Places;  // folders to offer beside the usual ones
  std::string FileName;
  virtual bool Execute() = 0;
  // In place of the window: tests answer with what is typed there, or with "" for Cancel, and
  // choose a type by FilterIndex.
  static std::function<std::string(TFileDialog&)> Answer;
};
class TOpenDialog : public TFileDialog {
 public:
  using TFileDialog::TFileDialog;
  bool Execute() override;
};
// Name and type always fit when it is done. An ending that belongs to an entry of the filter
// chooses that entry; any other dot is a part of the name, and the chosen entry adds its ending.
class TSaveDialog : public TFileDialog {
 public:
  using TFileDialog::TFileDialog;
  bool Execute() override;
};

class TFontDialog : public TComponent {
 public:
  using TComponent::TComponent;
  TFont Font;
  bool Execute();
  static std::function<bool(TFontDialog&)> Answer;  // in place of the window, for tests
};

enum : unsigned {
  cdFullOpen = 1,         // the part for mixing a colour shows from the start, not only after a button
  cdPreventFullOpen = 2,  // that button is disabled
  cdShowHelp = 4,
  cdSolidColor = 8,  // these two come to the same: the screen shows every colour solid
  cdAnyColor = 16
};
using TColorDialogOptions = unsigned;

class TColorDialog : public TComponent {
 public:
  using TComponent::TComponent;
  TColor Color = clBlack;
  std::vector<TColor> CustomColors;  // 16, kept between calls by the owner
  TColorDialogOptions Options = cdFullOpen;
  TNotifyEvent OnHelp;
  bool Execute();
  static std::function<bool(TColorDialog&)> Answer;
};

}  // namespace quillbox
