#pragma once

#include <map>

#include "wordproc/formats/html/reading/flow.h"

namespace quillbox::wp::html {

// Tables. The document's do not nest: one that holds another is read as plain paragraphs.
class Tables {
 public:
  Tables(Flow& flow, std::u16string_view page) : flow_(flow), page_(page) {}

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
  void ScanTables();
  TWPParRecord& NewTableCell(int columns);
  void AddCoveredCells();
  int WidthSpecOf(const Token& tag);
  void SpanRows(const Token& tag, TWPParRecord& par, size_t first_column);
  void DistributeWidths();
  int ColorIndex(const Token& tag, int otherwise);

  Flow& flow_;
  std::u16string_view page_;
  std::map<const char16_t*, Outline> outlines_;  // by the place of the start tag
  std::optional<Table> table_;
  Row row_;
};

}  // namespace quillbox::wp::html
