#pragma once

#include <array>
#include <string>
#include <utility>
#include <vector>

#include "platform/ui/forms.h"
#include "platform/ui/menus.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox {

// A report in a small word processor: to edit, search, save and print. Filled first, inside a
// wp::BulkUpdate of its editor, then shown modally.
class TReportDlg : public TForm {
 public:
  enum Style { kHeading = 1, kContext = 2, kKeyword = 3 };

  explicit TReportDlg(TComponent* owner);
  wp::TWPRichText& RtfMemo() const { return *editor_; }

  void ClearText();
  void AddText(const std::string& text, int spacing);  // a new paragraph; `spacing` before it, in twips
  void AppendText(const std::string& text, Style style);
  // When nobody can be asked any more: puts a report that has been changed beside the data file.
  void KeepUnsaved(const std::string& data_file);

 protected:
  void DoShow() override;
  bool CloseQuery() override;

 private:
  void AddTools();
  void AddEditor();
  void AddMenus();  // they give the keyboard what the tool bars give the mouse
  void FillFileMenu(TMenuItem& file);
  void FillEditMenu(TMenuItem& edit);
  void FillViewMenu(TMenuItem& view);
  void FillFormatMenu(TMenuItem& format);
  void FillTableMenu(TMenuItem& table);
  TMenuItem& AddMenu(TMainMenu& bar, const std::string& caption);
  void AddCommand(TMenuItem& menu, const std::string& caption, const std::string& keys, wp::TWPAction action);
  void ShowCommandStates();
  void ChooseFont();
  wp::TParProps Piece(const std::string& text, Style style) const;

  wp::TWPRichText* editor_ = nullptr;
  std::vector<std::pair<TMenuItem*, wp::TWPAction>> commands_;
  std::array<wp::TWPCharAttrRecord, 3> looks_;  // of the styles
};

}  // namespace quillbox
