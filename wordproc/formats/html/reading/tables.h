#pragma once

#include <map>

#include "wordproc/formats/html/reading/flow.h"

namespace quillbox::wp::html {

// Tables. The document's do not nest: one that holds another is read as plain paragraphs.
class Tables {
 public:
  Tables(Flow& flow, std::u16string_view page) : flow_(flow), page_(page), covered_room_(RoomFor(page)) {}

  void Begin(const Token& tag);
  void End();
  void BeginRow(const Token& tag);
  void EndRow();
  void BeginCell(const Token& tag, TParAlign align);

 private:
  struct Outline {
    int columns = 0;
    bool holds_table = false;
  };
  struct Column {
    int covered_rows = 0;  // further ones, by a cell from above
    int width_spec = 0;    // from the last row that gave widths
  };
  struct Table {
    int number = 0;
    bool border = false;
    int color = 0;
    std::vector<Column> columns;
  };
  struct Row {
    std::vector<TWPParRecord*> cells;
    size_t column = 0;
    int position = 0;
    int color = 0;
    bool gave_widths = false;
  };
  // A few tags can cover very many cells: no more than the page could have written out, or a small table needs.
  static size_t RoomFor(std::u16string_view page) {
    constexpr size_t kAlways = 10'000, kShortestTag = 4;
    return std::max(page.size() / kShortestTag, kAlways);
  }
  void ScanTables();
  TWPParRecord& NewTableCell(int columns);
  void AddCoveredCells();
  int WidthSpecOf(const Token& tag);
  void SpanRows(const Token& tag, TWPParRecord& par, size_t first_column);
  void DistributeWidths();
  int ColorIndex(const Token& tag, int otherwise);

  Flow& flow_;
  std::u16string_view page_;
  size_t covered_room_;
  std::map<const char16_t*, Outline> outlines_;  // by the place of the start tag
  std::optional<Table> table_;
  Row row_;
};

}  // namespace quillbox::wp::html
