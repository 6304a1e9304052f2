#include "app/pages/result_page.h"

#include <algorithm>

#include "workbench/form_parts.h"
#include "workbench/result_grid.h"
#include "workbench/table_files.h"

namespace quillbox {

using namespace workbench;

ResultPage::ResultPage(TComponent* owner, Workbench& workbench, std::string table_name)
    : MainPage(owner, workbench), menu_(new TPopupMenu(this)), table_name_(std::move(table_name)) {
  menu_->OnPopup = [this](TObject*) {
    for (int i = 0; i < menu_->Items().Count(); ++i)
      menu_->Items().Items(i)->Enabled = HasTable() && !workbench_.PassRuns();
  };
}

// ---- Building the page ----

void ResultPage::AddTableButtons(TWinControl* row) {
  table_buttons_.push_back(AddButton(row, "", "save", "Save this table", [this] {
    if (BringUpToDate()) SaveTable();
  }));
  table_buttons_.push_back(AddButton(row, "", "print", "Print this table", [this] {
    if (BringUpToDate()) PrintTheGrid(workbench_, TableTitle(), origin_, *grid_);
  }));
  table_buttons_[0]->SetName("SaveTable");
  table_buttons_[1]->SetName("PrintTable");
  for (TButton* button : table_buttons_) button->SetEnabled(false);
}

void ResultPage::AddGrid(const std::vector<std::string>& headings, int fixed_cols) {
  stop_note_ = AddWarning(this);
  stop_note_->SetName("StopNote");
  grid_ = MakeResultGrid(this, headings, fixed_cols);
  grid_->OnClipboardCopy = [this, check = grid_->OnClipboardCopy](TObject* sender, bool& allow) {
    check(sender, allow);
    allow = allow && BringSelectionUpToDate();
  };
}

TMenuItem* ResultPage::AddCommand(const std::string& caption, std::function<void()> command) {
  const auto run = [this, command = std::move(command)] {
    if (HasTable() && !workbench_.PassRuns()) command();
  };
  if (!grid_->PopupMenu) {
    grid_->PopupMenu = menu_;
    grid_->OnDblClickCell = [run](TObject*, int row, int) {
      if (row > 0) run();
    };
    grid_->OnKeyDown = [run, others = grid_->OnKeyDown](TObject* sender, int& key, TShiftState shift) {
      if (key != vkReturn) return others(sender, key, shift);
      key = 0;
      run();
    };
  }
  return menu_->Add(caption, [run](TObject*) { run(); });
}

void ResultPage::WhenChosen(TComboBox* list, std::function<void()> chosen) {
  list->OnChange = [this, list, chosen = std::move(chosen), before = list->GetItemIndex()](TObject*) mutable {
    if (workbench_.PassRuns()) return list->SetItemIndex(before);
    before = list->GetItemIndex();
    chosen();
    before = list->GetItemIndex();  // a choice whose work was stopped may have been taken back
  };
}

// ---- The table ----

void ResultPage::SaveTable() { SaveTableToDisk(workbench_, TableTitle(), origin_, *grid_); }

bool ResultPage::HasTable() const { return HasData(*grid_); }

bool ResultPage::BringUpToDate() {
  if (workbench_.PassRuns()) return false;
  study_.RefreshWordFiles();
  if (!IsOutdated()) return HasTable();
  Remake();
  return HasTable() && !IsOutdated() && origin_.stopped.empty();  // who stops it wants no copy
}

// The rows may be others then: only "all" still means the same.
bool ResultPage::BringSelectionUpToDate() {
  study_.RefreshWordFiles();
  const bool all = grid_->GetSelectedRowCount() == grid_->GetRowCount() - grid_->GetFixedRows();
  if (!IsOutdated()) {
    if (all && !origin_.stopped.empty())
      throw Exception(stop_note_->GetCaption() + " A copy would not say so. Make the table again, or save it.");
    return HasTable();
  }
  if (!BringUpToDate()) return false;
  if (!all)
    throw Exception("This table was out of date and has been made again. Select the rows to copy once more.");
  grid_->SelectRows(grid_->GetFixedRows(), grid_->GetRowCount() - grid_->GetFixedRows());
  return true;
}

void ResultPage::TableMade(study::Origin origin) {
  origin_ = std::move(origin);
  stop_note_->SetCaption(origin_.stopped + ": this table is not complete.");
  stop_note_->SetVisible(!origin_.stopped.empty());
  ShowState();
}

void ResultPage::FillKeepingRow(const std::function<void()>& fill) {
  const int row = grid_->GetRow(), first = grid_->GetFixedRows();
  const std::string name = grid_->GetCellText(0, row);
  fill();
  if (row <= first) return;
  const int last = grid_->GetRowCount() - 1;
  const auto has_name = [&](int each) { return each <= last && grid_->GetCellText(0, each) == name; };
  int found = row;
  if (!has_name(row))
    for (found = first; found <= last && !has_name(found);) ++found;
  ChooseRow(*grid_, found <= last ? found : std::min(row, last));
}

void ResultPage::ShowState() {
  const bool outdated = origin_.revision > 0 && IsOutdated();  // also when it has no rows
  SetResultLook(*grid_, outdated ? ResultLook::Outdated : ResultLook::Current);
  for (TButton* button : table_buttons_) button->SetEnabled(HasTable());
  const std::string reason = study_.Data().ChangedOutside()
                                 ? "  (out of date: another program has changed the data. Start Quillbox again)"
                                 : OutdatedText();
  if (Showing())
    workbench_.ShowState(StateText() + (outdated ? reason : "") +
                         (HasTable() ? origin_.For(study::Reader::StatusLine) : ""));
}

}  // namespace quillbox
