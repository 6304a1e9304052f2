#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/ui/controls.h"
#include "spell/control_parser.h"
#include "workbench/workbench.h"

namespace quillbox {

// One way to show and edit a text of a case: as plain text, or with its formatting.
class CaseView {
 public:
  virtual ~CaseView() = default;
  virtual TWinControl& Panel() = 0;   // all of it
  virtual TWinControl& Editor() = 0;  // what takes the focus
  virtual void Hide() { Panel().SetVisible(false); }

  virtual void Load(const std::string& stored, const workbench::CasePlace& place) = 0;
  virtual void ScrollToSelection() = 0;          // for a text that was loaded before its window had a size
  virtual bool MayEdit() const { return true; }  // not what could only be read in part
  virtual void SetEditable(bool on) = 0;
  virtual bool Modified() const = 0;
  virtual std::string StoredText() = 0;
  virtual std::string TextForFile() { return StoredText(); }   // on its own, as other programs read it
  virtual std::optional<TextOrigins> Origins() { return {}; }  // of its characters, when the view follows them
  virtual bool DiffersFrom(const std::string& stored) { return StoredText() != stored; }
  virtual std::vector<std::string> Losses() { return {}; }  // what would go unnoticed if that were stored
  virtual void MarkSaved() = 0;

  virtual std::string SelectedText() = 0;
  virtual bool FindNext(const std::string& text) = 0;  // behind the selection, then from the start
  virtual void Print(const std::string& title) = 0;    // asks for the printer
  virtual std::unique_ptr<spelling::TControlParser> MakeParser() = 0;
};

// Start and end of the next `wanted` from there on, else of the first one. As the count reads words: in any
// letter case, with either apostrophe, and whatever soft hyphens there are.
std::optional<std::pair<int, int>> FindAsCounted(const std::string& text, const std::string& wanted, int from);

std::unique_ptr<CaseView> MakePlainView(TWinControl* parent, study::Study& study, TNotifyEvent changed);
std::unique_ptr<CaseView> MakeFormattedView(TWinControl* parent, study::Study& study, TNotifyEvent changed);

}  // namespace quillbox
