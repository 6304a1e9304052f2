#pragma once

#include "wordproc/formats/rtf/reading/paragraphs.h"

namespace quillbox::wp::rtf {

// Rows and cells. The cells get their widths and frames when their row ends, since some
// writers define a row only behind its text.
class Tables {
 public:
  Tables(Reading& reading, Paragraphs& paragraphs) : reading_(reading), paragraphs_(paragraphs) {}

  void Apply(const Command& command);
  void BeginTableName();
  void BeginCellText(std::string TWPCell::*text);

  ParProperties& CellBeingDefined() { return cell_format_; }
  bool IsDefiningRow() const { return defining_ && reading_.group.in_row; }
  TWPParRecord& RowStart() const { return cells_.empty() ? reading_.Paragraph() : *cells_.front(); }
  void CloseOpenRow();  // one that lacks its \row

 private:
  struct CellDefinition {
    ParProperties format;
    decltype(TWPCell::Padding) padding{};
    int right_edge = 0;
    int merged = 0;  // further cells of the file that it takes in
  };
  struct RowDefinition {
    std::vector<CellDefinition> cells;
    int left = 0;
    int gap = 0;
    int farthest_edge = 0;
    decltype(TWPCell::Padding) padding{};  // of the cells that do not say
    TParAlign align = paralLeft;
  };
  void DefineCell(int right_edge);
  void EndCell();
  void EndRow();
  void LayOutCell(TWPParRecord& par, size_t index, int start) const;
  int TableOfRow();
  void StoreBounds(TableValues& table) const;

  Reading& reading_;
  Paragraphs& paragraphs_;
  RowDefinition row_;
  ParProperties cell_format_;
  decltype(TWPCell::Padding) cell_padding_{};
  bool merges_with_previous_ = false;
  bool defining_ = false;
  std::vector<TWPParRecord*> cells_;  // of the open row
  int ends_passed_ = 0;               // inside the current, merged cell
  std::optional<TableValues> named_table_;
};

}  // namespace quillbox::wp::rtf
