#pragma once

#include <string>
#include <vector>

#include "controls/el/buttons/popup_button.h"
#include "controls/entry/notebook.h"
#include "controls/grid/adv_grid.h"
#include "workbench/form_parts.h"
#include "workbench/pass_bar.h"
#include "workbench/picture_files.h"

namespace quillbox {

// A modal window whose content stands above a status line. While it runs a pass the content is
// disabled and the window cannot be closed; otherwise Esc closes it.
class TAnalysisForm : public TForm {
 public:
  TAnalysisForm(workbench::Workbench& workbench, const std::string& caption, TSize size);

  workbench::Workbench& GetWorkbench() const { return workbench_; }
  workbench::PassBar& StatusLine() const { return *status_line_; }
  const study::Origin& GetOrigin() const { return origin_; }  // of what it shows
  bool RunPass(const std::function<void(TProgress&)>& pass);  // false: stopped or refused
  bool CMDialogKey(int key, TShiftState shift) override;

 protected:
  TColumn* Content() const { return content_; }
  void SetOrigin(const study::Origin& origin) { origin_ = origin; }
  bool CloseQuery() override;

 private:
  workbench::Workbench& workbench_;
  TColumn* content_;
  workbench::PassBar* status_line_;
  study::Origin origin_;
};

// A notebook that takes the room left in a column.
TOvcNotebook* AddNotebook(TColumn* column);
// The column that fills a new page of it.
TColumn* AddPage(TOvcNotebook* notebook, const std::string& caption);

// ---- Buttons for a tool bar that stands in a TAnalysisForm ----

// "Save WHAT to disk" and "Print WHAT".
void AddPictureButtons(TWinControl* tool_bar, const std::string& what,
                       const std::function<DrawnPicture()>& picture);
struct TitledTable {
  std::string title;
  TAdvStringGrid& grid;
};
void AddTableButtons(TWinControl* tool_bar, const std::function<TitledTable()>& table);
// A button that stays down until it is pressed again, or another one of the same `group` is.
using ToggleButton = el::TElPopupButton;
ToggleButton* AddToggle(TWinControl* tool_bar, const std::string& glyph, const std::string& hint, int group,
                        std::function<void()> on_click);
TButton* AddCloseButton(TWinControl* tool_bar, const std::string& hint = "Close");

// A memo for text in fixed columns, which takes the room left.
TMemo* AddListing(TColumn* column);
void ShowListing(TMemo& memo, const std::vector<std::string>& lines);
// The lines below what they stand on, so that they name it wherever they are copied or printed.
std::vector<std::string> WithOrigin(const study::Origin& origin, const std::vector<std::string>& lines);
// Runs the print dialog and prints the lines in the font of the memo that shows them.
void PrintListing(TMemo& memo, const std::vector<std::string>& lines);
// Makes the font smaller when a line is wider than that: broken or cut columns of numbers would mislead.
void FitListing(TCanvas& canvas, const std::vector<std::string>& lines, int width);

}  // namespace quillbox
