#include "controls/grid/workbook/sheet_cells.h"

#include <algorithm>
#include <map>
#include <sstream>
#include <string_view>
#include <vector>

#include "controls/grid/workbook/package.h"

namespace quillbox {
namespace {

using pugi::xml_node;

constexpr long long kFirstOwnNumberFormat = 164;  // those below are the same in every workbook

std::string TextOf(xml_node element) {
  std::ostringstream text;
  element.print(text, "", pugi::format_raw);
  return text.str();
}

// The place of an entry like `entry` in a counted list, which gains one if it has none.
int PlaceIn(xml_node list, xml_node entry) {
  if (!list.child(entry.name())) ThrowUnreadableWorkbook();
  const std::string wanted = TextOf(entry);
  int place = 0;
  for (const xml_node other : list.children(entry.name())) {
    if (TextOf(other) == wanted) return place;
    ++place;
  }
  list.append_copy(entry);
  AttributeOf(list, "count") = place + 1;
  return place;
}

xml_node EntryAt(xml_node list, int place) {
  xml_node entry = list.first_child();
  while (entry && place-- > 0) entry = entry.next_sibling();
  return entry;
}

long long NumberFormatIn(xml_node styles, const char* picture) {
  xml_node list = styles.child("numFmts");
  if (!list) list = styles.prepend_child("numFmts");
  if (const xml_node known = list.find_child_by_attribute("formatCode", picture))
    return known.attribute("numFmtId").as_uint();
  long long id = kFirstOwnNumberFormat;
  int count = 1;
  for (const xml_node other : list.children("numFmt")) {
    id = std::max(id, other.attribute("numFmtId").as_uint() + 1LL);
    ++count;
  }
  xml_node added = list.append_child("numFmt");
  added.append_attribute("numFmtId") = id;
  added.append_attribute("formatCode") = picture;
  AttributeOf(list, "count") = count;
  return id;
}

// "AB12" is in column 28.
int ColumnOf(std::string_view address) {
  constexpr size_t kMostLetters = 3;
  int col = 0;
  for (const char letter : address.substr(0, kMostLetters)) {
    if (letter < 'A' || letter > 'Z') break;
    col = col * ('Z' - 'A' + 1) + (letter - 'A' + 1);
  }
  return col;
}

// Rows and cells may go without an address; then taking one out would move the others.
void RequireAddress(xml_node element) {
  if (!element.attribute("r")) ThrowUnreadableWorkbook();
}

void ClearCells(xml_node row, int cols) {
  row.remove_attribute("spans");
  for (xml_node cell = row.child("c"); cell; cell = row.child("c")) {
    RequireAddress(cell);
    if (ColumnOf(cell.attribute("r").value()) > cols) return;
    if (cell.child("f").attribute("ref"))
      throw EWorkbookError("the sheet of that name has formulas that other cells share");
    row.remove_child(cell);
  }
}

}  // namespace

pugi::xml_attribute AttributeOf(xml_node element, const char* name) {
  const pugi::xml_attribute attribute = element.attribute(name);
  return attribute ? attribute : element.append_attribute(name);
}

// The formats of our own sheets have a font, a number format and an alignment, and nothing else.
void MoveFormats(xml_node sheet, xml_node own_styles, xml_node other_styles) {
  std::vector<int> places;
  for (const xml_node format : own_styles.child("cellXfs").children("xf")) {
    if (places.empty()) {
      places.push_back(0);  // the plain one
      continue;
    }
    pugi::xml_attribute font = format.attribute("fontId"), number = format.attribute("numFmtId");
    if (font.as_int() != 0)
      font = PlaceIn(other_styles.child("fonts"), EntryAt(own_styles.child("fonts"), font.as_int()));
    if (const xml_node own = own_styles.child("numFmts").find_child_by_attribute("numFmtId", number.value()))
      number = NumberFormatIn(other_styles, own.attribute("formatCode").value());
    places.push_back(PlaceIn(other_styles.child("cellXfs"), format));
  }
  for (const xml_node row : sheet.child("sheetData").children("row")) {
    for (const xml_node cell : row.children("c")) {
      pugi::xml_attribute format = cell.attribute("s");
      if (format.as_uint() < places.size()) format = places[format.as_uint()];
    }
  }
}

void RefillSheet(xml_node sheet, xml_node filling, SheetExtent extent) {
  xml_node data = sheet.child("sheetData");
  if (!data) ThrowUnreadableWorkbook();
  // Its headings would no longer be those that the table's own part names.
  if (sheet.child("tableParts")) throw EWorkbookError("the sheet of that name holds a table");
  sheet.remove_child("dimension");  // readers find it out themselves
  std::map<int, xml_node> rows;
  for (const xml_node row : data.children("row")) {
    RequireAddress(row);
    const int number = row.attribute("r").as_int();
    rows[number] = row;
    if (number <= extent.rows) ClearCells(row, extent.cols);
  }
  for (const xml_node row : filling.child("sheetData").children("row")) {
    const int number = row.attribute("r").as_int();
    const auto next = rows.lower_bound(number);
    if (next == rows.end()) {
      data.append_copy(row);
    } else if (next->first != number) {
      data.insert_copy_before(row, next->second);
    } else {
      for (xml_node cell = row.last_child(); cell; cell = cell.previous_sibling()) next->second.prepend_copy(cell);
    }
  }
}

void ForgetResults(xml_node sheet) {
  for (const xml_node row : sheet.child("sheetData").children("row")) {
    for (xml_node cell : row.children("c")) {
      if (cell.child("f")) cell.remove_child("v");
    }
  }
}

}  // namespace quillbox
