#pragma once

#include <optional>
#include <string>

#include "controls/grid/adv_grid.h"
#include "workbench/workbench.h"

// Tables on their way to files and paper. All of it runs as a pass that can be stopped, and
// the display says how it ended. Lines of a title are parted by CR LF; the first one is also
// proposed as the file's name. Below them people read what the table stands on.
namespace quillbox::workbench {

// Asks for name and type (spreadsheet, HTML, delimited or plain text). False: nothing was saved.
bool SaveTableToDisk(Workbench& workbench, const std::string& title, const study::Origin& origin,
                     TAdvStringGrid& grid, PassDisplay* display = nullptr);

// Asks for the title, proposing this one, and for the printer. False: nothing was printed.
bool PrintTheGrid(Workbench& workbench, const std::string& title, const study::Origin& origin, TAdvStringGrid& grid,
                  PassDisplay* display = nullptr);

// ---- The steps of saving, for those who have more to offer ----

enum class TableFormat { DataFile, Workbook, Html, Commas, Tabs, FixedText };
struct TableFile {
  std::string name;  // ends as its format does
  TableFormat format = TableFormat::Workbook;
};

// Offers the formats from `first` on. False when the user cancels.
bool AskForTableFile(Workbench& workbench, const std::string& proposal, TableFormat first, TableFile& file);

// The title as the readers of the format want it: programs get the table's name alone.
std::string TitleFor(TableFormat format, const std::string& title, const study::Origin& origin,
                     std::optional<int> revision_now = {});

// In any format but DataFile. False when it was stopped; an old file stays as it was then.
bool WriteTable(TAdvStringGrid& grid, const std::string& title, const TableFile& file, TProgress& progress);

}  // namespace quillbox::workbench
