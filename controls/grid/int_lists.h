#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/base/object.h"

namespace quillbox {

// Whole numbers that belong to a cell, with news of every change.
class TIntList : public TPersistent {
 public:
  explicit TIntList(int col = -1, int row = -1) : Col(col), Row(row) {}
  int Count() const { return static_cast<int>(items_.size()); }
  int Get(int index) const { return items_.at(static_cast<size_t>(index)); }
  void Set(int index, int value);
  void Add(int value);
  void Delete(int index);
  void Clear();
  const std::vector<int>& Items() const { return items_; }
  std::string GetCommaText() const;
  void SetCommaText(const std::string& text);  // raises EConvertError for what is no number

  int Col, Row;
  TEvent<int, int> OnChange;  // column and row of the cell

 protected:
  void Changed() {
    if (OnChange) OnChange(this, Col, Row);
  }
  std::vector<int> items_;
};

// Widths or heights in pixels: "64,100,64". No more than `most` are read.
std::vector<int> SizesOfText(const std::string& text, int most);

// The columns of a sort by several columns, the first one first. The top bit of an
// entry marks a descending column.
class TSortIndexList : public TIntList {
 public:
  void AddSortIndex(int col, bool ascending);
  int FindSortIndex(int col) const;  // -1 when it is not there
  void ToggleSortIndex(int col);
  int Column(int index) const { return Get(index) & 0x7FFFFFFF; }
  bool Descending(int index) const { return Get(index) < 0; }
};

}  // namespace quillbox
