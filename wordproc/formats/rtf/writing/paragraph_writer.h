#pragma once

#include <span>

#include "wordproc/formats/rtf/writing/output.h"

namespace quillbox::wp::rtf {

// Paragraphs and table rows. Indents, spacing and alignment are written for each paragraph. What
// has no word to switch it off (style, frame, shading, tabs, numbering, the definition of a row)
// opens a group that neighbours with the same values share.
class ParagraphWriter {
 public:
  ParagraphWriter(Output& out, bool with_borders) : out_(out), with_borders_(with_borders) {}

  void BeginParagraph(const TWPParRecord& par);
  void BeginRow(std::span<const TWPParRecord* const> cells);
  void BeginCell(const TWPParRecord& cell);
  void EndCell(const TWPParRecord& cell, bool ends_row);
  void CloseGroup();

 private:
  void ShareGroup(size_t start, bool must_be_new);
  void WriteTableName(const TWPTable* table);
  void WriteCellDefinition(const TWPParRecord& cell, int right_edge);
  void WriteSharedWords(const TWPParRecord& par);
  void WriteOwnWords(const TWPParRecord& par);
  void WriteNumberText(const TWPParRecord& par);
  void WriteSelectionMarkers(const TWPParRecord& par);

  Output& out_;
  bool with_borders_;
  std::string open_group_;  // the words that opened it; empty: none is open
  int table_number_ = -1;
};

}  // namespace quillbox::wp::rtf
