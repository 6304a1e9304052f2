#pragma once

#include <string>

namespace quillbox {

class TAdvStringGrid;

// Files from a grid. Each raises EAdvGridError "Cannot Create file ..." when it cannot
// be written, and an existing file is replaced only by a complete one.
void WriteFixedText(TAdvStringGrid& grid, const std::string& file_name);
void WriteDelimited(TAdvStringGrid& grid, const std::string& file_name, bool append);
void WriteHtmlTable(TAdvStringGrid& grid, const std::string& file_name, bool append);
void WriteWorkbook(TAdvStringGrid& grid, const std::string& file_name, const std::string& sheet_name);

// A1 for (0, 0); any number of columns.
std::string SheetAddress(int col, int row);

}  // namespace quillbox
