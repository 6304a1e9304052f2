#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/pages/main_page.h"
#include "controls/grid/adv_grid.h"
#include "platform/ui/menus.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

// A page with a table. It knows how the table came about and never lets it pass for more: one
// that was stopped says so, on the page and in every copy; one that the options have left
// behind is slanted, and is made again before it is saved, printed or copied.
class ResultPage : public MainPage {
 public:
  // `table_name` is the title of what is saved and printed.
  ResultPage(TComponent* owner, workbench::Workbench& workbench, std::string table_name);

  TAdvStringGrid& Grid() const { return *grid_; }
  bool HasTable() const;
  virtual bool IsOutdated() const { return origin_.revision != study_.Revision(); }
  std::string TableTitle() const { return table_name_ + Choices(); }
  virtual std::string Choices() const { return {}; }  // that it was made with on the page, each behind a line end
  const study::Origin& GetOrigin() const { return origin_; }

  // Makes the table again if it is out of date. False when there is none to give away.
  bool BringUpToDate();
  void Recounted() override {
    if (origin_.revision > 0) BringUpToDate();
  }

 protected:
  // ---- Building the page, from top to bottom ----
  void AddTableButtons(TWinControl* row);  // "Save" and "Print"
  void AddGrid(const std::vector<std::string>& headings, int fixed_cols);
  // For the chosen rows. The first one is also what a double click and Enter do.
  TMenuItem* AddCommand(const std::string& caption, std::function<void()> command);
  // `chosen` follows a choice in the list. One made while a pass may be reading the table is taken back.
  void WhenChosen(TComboBox* list, std::function<void()> chosen);
  void AddCommandLine() { menu_->AddLine(); }

  // ---- The table ----
  virtual void SaveTable();                   // asks for a file
  virtual void Remake() = 0;                  // with the present options
  virtual std::string StateText() const = 0;  // for the status line
  virtual std::string OutdatedText() const { return "  (out of date)"; }
  void TableMade(study::Origin origin);
  // After a correction she goes on where she was: at the same row, else in the same place.
  void FillKeepingRow(const std::function<void()>& fill);
  virtual void ShowState();  // look, buttons, and the status line when the page is in front
  void OptionsChanged() override { ShowState(); }

  TAdvStringGrid* grid_ = nullptr;
  TPopupMenu* menu_;

 private:
  bool BringSelectionUpToDate();  // to copy it

  const std::string table_name_;
  study::Origin origin_;
  TLabel* stop_note_ = nullptr;
  std::vector<TButton*> table_buttons_;
};

}  // namespace quillbox
