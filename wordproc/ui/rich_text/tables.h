#pragma once

#include <string>
#include <vector>

#include "wordproc/ui/base/part.h"

namespace quillbox::wp {

// Commands for the table at the cursor. Each asks CanEdit, is one undo step and is shown.
class EditorTables : public RichTextPart {
 public:
  using PartOf::PartOf;

  // In a paragraph of its own behind the cursor's, or in that one if it is empty; behind a table it
  // continues that. The cursor goes to the first cell. Less than one column or row inserts nothing.
  void InsertTable(int columns, int rows, bool borders) { InsertTableWithTitles(columns, rows, borders, {}); }
  void InsertTableWithTitles(int columns, int rows, bool borders, const std::vector<std::u16string>& titles);

  // ---- Outside tables these do nothing. ----
  bool InsertRow();
  bool DeleteRow();
  bool InsertColumn();
  bool DeleteColumn();
  void SplitCell();
  void CombineCell();
  void ClearAndCombineCells();
  void MoveToCell(int index);  // from 0
  void MoveToRow(int index);

 private:
  template <class Change>
  bool ChangeTable(Change change);
  TWPParRecord& BuildTable(TWPParRecord& place, int columns, int rows, bool borders,
                           const std::vector<std::u16string>& titles);
  void AddParagraphBehind(TWPParRecord& par);
  void SetBorder(TWPParRecord& cell, Border side, bool on);  // of all cells of its row  // of its row
  void SplitKeepingParagraphBehind();
  void MoveTo(TWPParRecord* cell);
};

}  // namespace quillbox::wp
