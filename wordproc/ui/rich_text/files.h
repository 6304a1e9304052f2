#pragma once

#include <functional>
#include <string>

#include "platform/base/file_state.h"
#include "wordproc/ui/base/part.h"

namespace quillbox::wp {

// Opening and saving. The editor's IOResult tells how the last of these ended.
class EditorFiles : public RichTextPart {
 public:
  using PartOf::PartOf;

  // ---- With the user. A failure is told to her, and answers false or no name. ----
  bool OpenDialog();  // asks about unsaved changes first
  std::string SaveAsDialog();
  bool Save();            // under the last name, else it asks for one
  bool AskSaveChanges();  // whether the text may go now

  // ---- For the program. These raise when the file cannot be opened or written. ----
  void LoadFromFile(const std::string& name);  // in place of the text, which stays if it cannot be read
  void SaveToFile(const std::string& name);
  // Has `load` fill the cleared document, provided that it succeeds on a scratch one first.
  bool ReplaceText(const std::function<IoResult(TWPRTFText&)>& load);

  const std::string& GetLastFileName() const { return text_.Io.LastFileName; }
  void SetLastFileName(const std::string& name);

  std::string InitialDir;
  std::function<void(const std::string& name)> CheckName;  // raises when she must not save under it
  TNotifyEvent OnChangeLastFilename;

 private:
  bool AskAndLoad();
  bool OfferToSave();
  bool AgreesToReplaceChanges(const std::string& name, std::string& kept_name);  // of other programs
  bool AgreesToLosses(const std::string& name);
  bool SaveTelling(const std::string& name, const std::string& kept_name = {});

  FileState last_state_;  // of the file, as it was loaded or saved last
  bool open_dialog_busy_ = false;
};

}  // namespace quillbox::wp
