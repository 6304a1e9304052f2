#include "analysis_windows/row_chart/row_chart_data.h"

#include <algorithm>
#include <cmath>

#include "platform/base/numbers.h"

namespace quillbox::row_chart {
namespace {

constexpr int kMostRows = 200, kMostValues = 6000;

int DecimalsIn(const std::string& text) {
  const size_t point = text.find(Formats().decimal_separator);
  if (point == std::string::npos) return 0;
  return static_cast<int>(std::min(text.find_first_not_of("0123456789", point + 1), text.size()) - point) - 1;
}

double FigureIn(std::string text) {
  if (const size_t sign = text.find('%'); sign != std::string::npos) text.erase(sign, 1);
  return text.find_first_not_of(' ') == std::string::npos ? 0 : StrToFloat(text);
}

}  // namespace

std::string RowChartData::Title() const {
  const char* what = captions.tabulate == Tabulate::CaseOccurrence ? "occurrence" : "frequency";
  return captions.display + " of " + what + " by " + captions.with;
}

std::string RowChartData::ValueFormat() const {
  return "#,##0" + (decimals > 0 ? '.' + std::string(static_cast<size_t>(decimals), '0') : std::string()) +
         (captions.percentages ? "%" : "");
}

double RowChartData::Largest() const {
  double largest = 0;
  for (const Row& row : rows)
    for (const double value : row.values) largest = std::max(largest, value);
  return largest;
}

double RowChartData::Smallest() const {
  double smallest = 0;
  for (const Row& row : rows)
    for (const double value : row.values) smallest = std::min(smallest, value);
  return smallest;
}

RowChartData ReadSelectedRows(const TAdvStringGrid& grid, int columns, CrosstabCaptions captions) {
  const int selected = grid.GetSelectedRowCount();
  if (selected == 0) throw Exception("Please select rows to chart");
  const int most = std::clamp(kMostValues / std::max(columns, 1), 1, kMostRows);
  if (selected > most)
    throw Exception(
        Format("A chart of this table can show up to %d rows, and %d are selected. Select fewer, or look at "
               "all of them in the heat map.",
               {most, selected}));

  RowChartData data{std::move(captions), {}, {}, 0};
  for (int col = 1; col <= columns; ++col) data.groups.push_back(grid.GetCellText(col, 0));
  for (int row = 1; row < grid.GetRowCount(); ++row) {
    if (!grid.IsRowSelected(row)) continue;
    data.rows.push_back({grid.GetCellText(0, row), {}});
    for (int col = 1; col <= columns; ++col) {
      const std::string text = grid.GetCellText(col, row);
      data.rows.back().values.push_back(FigureIn(text));
      data.decimals = std::max(data.decimals, DecimalsIn(text));
    }
  }
  return data;
}

ValueScale::ValueScale(double smallest, double largest) : minimum(smallest) {
  constexpr double kHeadroom = 1.1, kTenth = 0.1;
  const double span = largest - smallest;
  // The chart's options show it, so it has few decimals.
  constexpr double kNearlyWhole = 1e-6;
  const double parts = largest < 1 ? 1e4 : 1e2;
  maximum = std::ceil(largest * kHeadroom * parts - kNearlyWhole) / parts;
  increment = span < 2 ? 0.1 : span < 5 ? 0.5 : std::nearbyint(span * kHeadroom * kTenth);
}

}  // namespace quillbox::row_chart
