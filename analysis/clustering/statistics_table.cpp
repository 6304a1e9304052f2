#include "analysis/clustering/statistics_table.h"

#include <algorithm>
#include <array>

#include "engine/text_functions.h"
#include "platform/base/numbers.h"

namespace quillbox::clustering {

namespace {

constexpr int kTitleRow = 1, kUnitRow = 2, kCoefficientRow = 3, kFirstBlockRow = 5;
constexpr int kRowsAroundMatrix = 3;  // its title, the labels, a gap
constexpr std::array<const char*, 4> kProgressTitles = {"Node", "Group 1", "Group 2", "Similarity"};

}  // namespace

StatisticsTable::StatisticsTable(const Clustering& clustering, MatrixType type)
    : items_(clustering.items), steps_(MergeSteps(clustering.tree, items_.labels)) {
  if (items_.of_cases) type = MatrixType::Similarity;
  int row = kFirstBlockRow;
  const auto add_matrix = [&](int& title_row) {
    title_row = row;
    row += items_.ItemCount() + kRowsAroundMatrix;
  };
  if (type != MatrixType::Similarity) add_matrix(counts_title_row_);
  if (type != MatrixType::Cooccurrence) add_matrix(similarities_title_row_);
  progress_title_row_ = row;
}

int StatisticsTable::ColCount() const { return std::max<int>(items_.ItemCount() + 1, kProgressTitles.size()); }

bool StatisticsTable::IsHeading(int col, int row) const {
  return row <= kFirstBlockRow || (col == 0 && (row == similarities_title_row_ || row == progress_title_row_));
}

std::vector<int> StatisticsTable::TitleRows() const {
  std::vector<int> rows;
  for (int row = kTitleRow; row <= kFirstBlockRow; ++row) rows.push_back(row);
  if (similarities_title_row_ > kFirstBlockRow) rows.push_back(similarities_title_row_);
  rows.push_back(progress_title_row_);
  return rows;
}

int StatisticsTable::ColumnTitlesOf(int row) const {
  if (row >= progress_title_row_) return progress_title_row_ + kRowsBeforeMerges - 1;
  if (similarities_title_row_ != kNoBlock && row >= similarities_title_row_) return similarities_title_row_ + 1;
  return row >= kFirstBlockRow ? counts_title_row_ + 1 : row;
}

std::string StatisticsTable::Cell(int col, int row) const {
  if (row >= progress_title_row_) return ProgressCell(col, row - progress_title_row_);
  if (similarities_title_row_ != kNoBlock && row >= similarities_title_row_)
    return MatrixCell(false, col, row - similarities_title_row_);
  if (row >= kFirstBlockRow) return MatrixCell(true, col, row - counts_title_row_);
  return col == 0 ? SettingsCell(row) : "";
}

std::string StatisticsTable::CoefficientText() const {
  const std::string name = items_.of_cases ? "" : items_.options.CoefficientName();
  return name.substr(0, name.find('('));
}

std::string StatisticsTable::SettingsCell(int row) const {
  if (row == kTitleRow) return "CLUSTER ANALYSIS";
  if (items_.of_cases) return {};
  if (row == kCoefficientRow) return "   " + CoefficientText();
  if (row != kUnitRow) return {};
  const CooccurrenceOptions& options = items_.options;
  return "   Cooccurrence : " + (options.unit == OccurrenceUnit::WindowOfWords
                                     ? "Window of " + IntToStr(options.window_words) + " words"
                                     : kOccurrenceUnitNames[static_cast<int>(options.unit)]);
}

std::string StatisticsTable::MatrixCell(bool counts, int col, int row) const {
  if (row == 0) {
    if (col > 0) return {};
    return counts ? "Cooccurrence matrix" : "Similarity matrix : " + std::string(TrimBlanks(CoefficientText()));
  }
  const int across = col - 1, down = row - 2;
  if (across >= items_.ItemCount() || down >= items_.ItemCount()) return {};
  if (down < 0) return across < 0 ? "" : items_.labels[across];
  if (across < 0) return items_.labels[down];
  if (across > down) return {};
  return counts ? FloatToStr(items_.Count(across, down))
                : FloatToStrF(items_.Exact(across, down), FloatFormat::Fixed, 8, 3);
}

std::string StatisticsTable::ProgressCell(int col, int row) const {
  if (col >= static_cast<int>(kProgressTitles.size())) return {};
  if (row == 0 && col == 0) return "Clustering progress";
  const int merge = row - kRowsBeforeMerges;
  if (merge == -1) return kProgressTitles[col];
  if (merge < 0 || merge >= static_cast<int>(steps_.size())) return {};
  const MergeStep& step = steps_[merge];
  return std::array{IntToStr(merge + 1), step.group1, step.group2, step.level}[col];
}

}  // namespace quillbox::clustering
