#pragma once

#include <string>

namespace quillbox {

class TAdvStringGrid;

// Files from a grid. Each raises EAdvGridError "Cannot Create file ..." when it cannot
// be written, and an existing file is replaced only by a complete one.
void WriteFixedText(TAdvStringGrid& grid, const std::string& file_name);
void WriteDelimited(TAdvStringGrid& grid, const std::string& file_name, bool append);
void WriteHtmlTable(TAdvStringGrid& grid, const std::string& file_name, bool append);
// An .xlsx workbook of one sheet. With a sheet name, an existing workbook keeps what it has: it gains
// the sheet, or the one of that name is refilled.
void WriteWorkbook(TAdvStringGrid& grid, const std::string& file_name, const std::string& sheet_name);

}  // namespace quillbox
