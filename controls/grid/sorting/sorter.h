#pragma once

#include <memory>
#include <string>
#include <vector>

#include "controls/grid/grid_types.h"
#include "controls/grid/sorting/sort_keys.h"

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
  struct Column;
  Column& Prepared(int col);
  SortKey& KeyOf(Column& column, int row);
  int CompareKeys(Column& column, SortKey& a, SortKey& b, int row1, int row2);
  int CompareCascade(int col, int row1, int row2);
  int CompareIndexed(int row1, int row2);
  struct Place {
    SortLead lead;
    int row;  // the one that stands here, by its old number
  };
  int Compare(const Place& a, const Place& b);
  void ReadPlaces(int first, int last);
  void QuickSort(int first, int last);
  void SortRange(int first, int last);
  void PutInOrder(int first, int last);
  bool Ready();

  TAdvStringGrid& grid_;
  std::vector<std::unique_ptr<Column>> columns_;
  std::vector<Place> places_;  // of the rows being sorted
  int stop_at_ = 1;            // the result that keeps the quicksort's marks walking
  bool sorting_ = false;       // not only comparing two cells
  bool indexed_ = false;
  bool within_nodes_ = false;
  bool first_descending_ = false;
};

}  // namespace quillbox
