#include <cstdint>

#include "controls/grid/workbook/package.h"
#include "controls/grid/workbook/put_sheet.h"
#include "controls/grid/workbook/sheet_cells.h"

using namespace quillbox;

namespace {

// Parts by themselves: in an archive, a changed byte seldom passes the checksum.
void UseAsParts(const std::string& input) {
  pugi::xml_document theirs, ours;
  if (!theirs.load_buffer(input.data(), input.size())) return;
  ours.load_string(
      R"(<s><numFmts><numFmt numFmtId="164" formatCode="0.0"/></numFmts><fonts><font/><font><b/></font>)"
      R"(</fonts><cellXfs><xf/><xf numFmtId="164" fontId="1"/></cellXfs>)"
      R"(<sheetData><row r="2"><c r="A2" s="1"/></row></sheetData></s>)");
  MoveFormats(ours.first_child(), ours.first_child(), theirs.first_child());
  RefillSheet(theirs.first_child(), ours.first_child(), {2, 2});
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, size_t size) {
  const std::string input(reinterpret_cast<const char*>(data), size);
  try {
    if (input.starts_with("PK"))
      WorkbookWithSheet(input, input, {2, 2});
    else
      UseAsParts(input);
  } catch (const EWorkbookError&) {
  }
  return 0;
}
