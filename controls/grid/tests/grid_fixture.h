#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "controls/grid/adv_grid.h"
#include "platform/ui/testing.h"

namespace quillbox {

// A grid with one fixed row and column whose cells say where they were filled: "c,r".
class GridFixture : public ::testing::Test {
 protected:
  GridFixture() {
    grid.SetParent(&form);
    grid.SetAlign(alClient);
    form.SetClientSize(500, 400);
  }
  void Fill(int cols, int rows) {
    grid.SetColCount(cols);
    grid.SetRowCount(rows);
    for (int row = 0; row < rows; ++row) {
      for (int col = 0; col < cols; ++col) {
        grid.SetCellText(col, row, std::to_string(col) + "," + std::to_string(row));
      }
    }
  }
  void FillColumn(int col, const std::vector<std::string>& texts) {
    if (grid.GetRowCount() != static_cast<int>(texts.size()) + 1)
      grid.SetRowCount(static_cast<int>(texts.size()) + 1);
    for (size_t i = 0; i < texts.size(); ++i) grid.SetCellText(col, static_cast<int>(i) + 1, texts[i]);
  }
  std::vector<std::string> Column(int col) const {  // without the heading
    std::vector<std::string> texts;
    for (int row = 1; row < grid.GetRowCount(); ++row) texts.push_back(grid.GetCellText(col, row));
    return texts;
  }
  void Show() {
    form.Show();
    testing::ProcessEvents();
    grid.FocusIfPossible();
  }
  TPoint Middle(int shown_col, int row) const {
    const TRect rect = grid.CellRect(shown_col, row);
    return {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
  }
  void ClickCell(int shown_col, int row, TShiftState shift = {}) {
    const TPoint p = Middle(shown_col, row);
    testing::Click(grid, p.x, p.y, mbLeft, shift);
  }

  TForm form;
  TAdvStringGrid& grid = *new TAdvStringGrid(&form);
};

}  // namespace quillbox
