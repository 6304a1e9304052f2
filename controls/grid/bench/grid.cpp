// The result grid at the size of a large word list: 200,000 rows of 10 columns.
#include <algorithm>
#include <random>
#include <string>
#include <vector>

#include "benchmark/bench.h"
#include "controls/grid/adv_grid.h"
#include "controls/grid/update_lock.h"
#include "platform/ui/forms.h"

using namespace quillbox;

namespace {

constexpr int kRows = 200'000, kCols = 10;

std::vector<std::vector<std::string>> MakeTexts() {
  std::mt19937 random(1);
  std::vector<std::vector<std::string>> texts(kRows);
  for (auto& row : texts) {
    for (int col = 0; col < kCols; ++col) {
      std::string text;
      for (unsigned length = 3 + random() % 10; length > 0; --length)
        text += static_cast<char>('a' + random() % 26);
      row.push_back(text);
    }
  }
  return texts;
}

}  // namespace

int main(int argc, char** argv) {
  if (!std::getenv("QT_QPA_PLATFORM")) setenv("QT_QPA_PLATFORM", "offscreen", 1);
  TApplication app(argc, argv);
  const auto texts = MakeTexts();
  TForm form;
  auto& grid = *new TAdvStringGrid(&form);
  grid.SetParent(&form);
  grid.SetAlign(alClient);
  form.SetClientSize(1000, 800);
  form.Show();
  app.ProcessMessages();

  bench::Group group("grid");
  const auto fill = [&](TAdvStringGrid& target) {
    const UpdateLock lock(target);
    target.SetColCount(kCols);
    target.SetRowCount(kRows);
    for (int row = 0; row < kRows; ++row) {
      for (int col = 0; col < kCols; ++col) target.SetCellText(col, row, texts[row][col]);
    }
  };
  group.Ratio(
      "fill / vectors of strings", 5,
      [&] {
        std::vector<std::vector<std::string>> plain(kRows, std::vector<std::string>(kCols));
        for (int row = 0; row < kRows; ++row) {
          for (int col = 0; col < kCols; ++col) plain[row][col] = texts[row][col];
        }
        bench::Keep(plain);
      },
      [&] {
        TAdvStringGrid fresh(nullptr);
        fill(fresh);
      });
  fill(grid);

  const auto paint = [&](int top) {
    grid.SetTopRow(top);
    for (int i = 0; i < 20; ++i) grid.Repaint();
  };
  group.Ratio(
      "paint the last rows / the first", 1.5, [&] { paint(1); }, [&] { paint(kRows); });

  int sorted = 0;  // each turn another column, so that the rows are never in order yet
  group.Ratio(
      "sort by a text column / stable_sort", 5,
      [&] {
        std::vector<std::string> column;
        for (const auto& row : texts) column.push_back(row[1]);
        std::stable_sort(column.begin(), column.end());
        bench::Keep(column);
      },
      [&] {
        sorted = sorted % (kCols - 1) + 1;
        grid.SortSettings.Column = sorted;
        grid.SortRows();
      });

  group.Value("fit all columns, seconds", bench::Seconds([&] { grid.AutoSizeColumns(true); }), 1.5);
  return group.Finish();
}
