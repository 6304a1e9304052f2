#pragma once

#include <memory>
#include <string>
#include <vector>

#include "controls/grid/grid_types.h"

namespace quillbox {

class TAdvStringGrid;

// Sorts rows: the comparison reads each cell once and keeps what it found, the rows
// are put in their new order at the end. Ties fall as the quicksort leaves them.
class GridSorter {
 public:
  explicit GridSorter(TAdvStringGrid& grid);
  ~GridSorter();
  void Sort();             // by SortSettings.Column
  void SortIndexed();      // by the sort index list
  void SortWithinNodes();  // under each outline row by itself
  int CompareCells(RealCol col, int row1, int row2);

 private:
  struct Key;
  struct Column;
  Column& Prepared(int col);
  Key& KeyOf(Column& column, int row);
  int CompareKeys(Column& column, Key& a, Key& b, int row1, int row2);
  int CompareCascade(int col, int row1, int row2);
  int CompareIndexed(int row1, int row2);
  int Compare(int row1, int row2);
  void QuickSort(int first, int last);
  void SortRange(int first, int last);
  void PutInOrder(int first, int last);
  bool Ready();

  TAdvStringGrid& grid_;
  std::vector<std::unique_ptr<Column>> columns_;
  std::vector<int> order_;  // the old row at each place
  int stop_at_ = 1;         // the result that keeps the quicksort's marks walking
  bool indexed_ = false;
};

}  // namespace quillbox
