#include "analysis/correspondence/correspondence.h"

#include <algorithm>
#include <numeric>

#include "analysis/numeric/eigenpairs.h"
#include "analysis/numeric/number_fields.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

constexpr int kMostForWholeMatrix = 120;
constexpr double kNoInertia = 1e-13;  // what is below is rounding

using Cell = CrosstabMatrix::Cell;
using Coordinates = Correspondence::Coordinates;

// The rows or the columns of the table.
struct Side {
  explicit Side(int count) : totals(count) {}
  int Count() const { return static_cast<int>(totals.size()); }
  int Filled() const { return Count() - static_cast<int>(std::count(totals.begin(), totals.end(), 0.0)); }
  // The square roots of the masses: the direction of the trivial axis.
  TFixedVector RootsOfMasses(double total) const {
    TFixedVector roots;
    for (const double own : totals) roots.push_back(std::sqrt(own / total));
    return roots;
  }
  TFixedVector totals;
};

// The table with no more columns than rows, each cell divided by the root of its row's and its
// column's total. Its cross product has the inertias as eigenvalues, and the trivial 1.
class ScaledTable {
 public:
  ScaledTable(const CrosstabMatrix& table, const Side& rows, const Side& columns, bool transposed)
      : rows_(transposed ? columns.Count() : rows.Count()) {
    double total = 0;
    for (int r = 0; r < table.RowCount(); ++r) {
      total += rows.totals[r];
      if (!transposed) rows_[r].reserve(table.Row(r).size());
      for (const Cell& cell : table.Row(r)) {
        const double value = cell.value / std::sqrt(rows.totals[r] * columns.totals[cell.column]);
        sum_of_squares_ += value * value;
        if (transposed)
          rows_[cell.column].push_back({static_cast<std::uint32_t>(r), value});
        else
          rows_[r].push_back({cell.column, value});
      }
    }
    row_roots_ = (transposed ? columns : rows).RootsOfMasses(total);
    column_roots_ = (transposed ? rows : columns).RootsOfMasses(total);
  }

  int ColCount() const { return static_cast<int>(column_roots_.size()); }
  double TotalInertia() const { return sum_of_squares_ - 1; }

  // The cross product without the trivial axis: as a matrix, and multiplied with a vector.
  TFixedMatrix CrossProduct() const {
    TFixedMatrix product(ColCount(), ColCount());
    for (const std::vector<Cell>& row : rows_) {
      for (size_t i = 0; i < row.size(); ++i) {
        double* const sums = product.Row(static_cast<int>(row[i].column)).data();
        const double value = row[i].value;
        for (size_t j = 0; j <= i; ++j) sums[row[j].column] += value * row[j].value;
      }
    }
    for (int i = 0; i < ColCount(); ++i)
      for (int j = 0; j <= i; ++j) product(j, i) = product(i, j) -= column_roots_[i] * column_roots_[j];
    return product;
  }

  TFixedVector CrossProductTimes(const TFixedVector& vector, TProgress& progress) const {
    TFixedVector product(vector.size());
    for (const std::vector<Cell>& row : rows_) {
      if (progress.Stopped()) throw EAbort();
      const double sum = RowTimes(row, vector);
      for (const Cell& cell : row) product[cell.column] += sum * cell.value;
    }
    AddMultiple(product, -DotProduct(vector, column_roots_), column_roots_);
    return product;
  }

  void PlaceColumns(const Eigenpair& pair, int axis, std::vector<Coordinates>& items) const {
    for (size_t i = 0; i < items.size(); ++i)
      if (column_roots_[i] > 0) items[i][axis] = pair.vector[i] / column_roots_[i];
  }

  // A row stands at the mean of its columns; dividing by the root of the inertia standardises that.
  void ProjectRows(const Eigenpair& pair, int axis, std::vector<Coordinates>& items) const {
    for (size_t i = 0; i < items.size(); ++i)
      if (row_roots_[i] > 0)
        items[i][axis] = RowTimes(rows_[i], pair.vector) / (row_roots_[i] * std::sqrt(pair.value));
  }

 private:
  static double RowTimes(const std::vector<Cell>& row, const TFixedVector& vector) {
    double sum = 0;
    for (const Cell& cell : row) sum += cell.value * vector[cell.column];
    return sum;
  }

  std::vector<std::vector<Cell>> rows_;
  TFixedVector row_roots_, column_roots_;
  double sum_of_squares_ = 0;
};

void AddUp(const CrosstabMatrix& table, Side& keywords, Side& groups) {
  for (int r = 0; r < table.RowCount(); ++r) {
    for (const Cell& cell : table.Row(r)) {
      if (cell.value < 0)
        throw ENoCorrespondence(
            "The table has negative frequencies, which a correspondence analysis cannot place. Tabulate the case "
            "occurrence, or take the negative weights out of the dictionary.");
      keywords.totals[r] += cell.value;
      groups.totals[cell.column] += cell.value;
    }
  }
  if (keywords.Filled() < 2)
    throw ENoCorrespondence("A correspondence analysis needs at least two keywords that occur in the table.");
  if (groups.Filled() < 2)
    throw ENoCorrespondence(
        "A correspondence analysis needs at least two groups with keywords. Choose another variable under "
        "\"With:\".");
}

std::vector<Eigenpair> FindAxes(const ScaledTable& table, int count, TProgress& progress) {
  if (table.ColCount() > kMostForWholeMatrix)
    return LargestEigenpairs([&](const TFixedVector& vector) { return table.CrossProductTimes(vector, progress); },
                             table.ColCount(), count, progress);
  const std::vector<Eigenpair> all = Tqli(HouseholderReduce(table.CrossProduct()));
  return {all.rbegin(), all.rbegin() + count};
}

// The direction of an axis is arbitrary; this makes it the same whatever the order of the table.
void TurnToFarthestGroup(Correspondence& result, int axis) {
  const auto farthest = std::max_element(
      result.groups.begin(), result.groups.end(),
      [axis](const Coordinates& a, const Coordinates& b) { return std::fabs(a[axis]) < std::fabs(b[axis]); });
  if ((*farthest)[axis] >= 0) return;
  for (std::vector<Coordinates>* items : {&result.keywords, &result.groups})
    for (Coordinates& item : *items) item[axis] = 0 - item[axis];  // leaves 0 without a sign
}

void ListEigenvalues(const Correspondence& result, std::vector<std::string>& lines) {
  lines.insert(lines.end(), {"", "EIGENVALUES", "", "   Eigenvalues     Percentages    Cumul. Percent",
                             "   -----------     -----------    --------------"});
  double cumulative = 0;
  for (const double value : result.eigenvalues) {
    cumulative += value;
    lines.push_back(Format("%12.3f %15.3f %16.3f",
                           {value, value * 100 / result.total_inertia, cumulative * 100 / result.total_inertia}));
  }
}

void ListCoordinates(const std::string& title, const std::vector<Coordinates>& items,
                     const std::vector<std::string>& labels, int axis_count, std::vector<std::string>& lines) {
  constexpr size_t kNarrowest = 18, kIndent = 3;
  size_t width = kNarrowest;
  for (const std::string& label : labels) width = std::max(width, label.size());
  std::string heading = "          Item.        Axis 1  Axis 2  Axis 3";
  std::string rule = "   ------------------  ------  ------  ------";
  heading.insert(kIndent + kNarrowest, width - kNarrowest, ' ');
  rule.insert(kIndent, width - kNarrowest, '-');
  lines.insert(lines.end(), {"", title, "", heading, rule});
  for (size_t i = 0; i < items.size(); ++i) {
    std::string line = "   " + LeftJustify(labels[i], static_cast<int>(width));
    for (int axis = 0; axis < axis_count; ++axis) line += Format(" %7.3f", {items[i][axis]});
    lines.push_back(std::move(line));
  }
}

}  // namespace

Correspondence CorrespondenceRun(const CrosstabMatrix& table, TProgress& progress) {
  Side keywords(table.RowCount()), groups(table.ColCount());
  AddUp(table, keywords, groups);
  const bool transposed = keywords.Count() < groups.Count();
  const ScaledTable scaled(table, keywords, groups, transposed);
  if (scaled.TotalInertia() < kNoInertia * scaled.ColCount())
    throw ENoCorrespondence("All groups use the keywords in the same proportions: there is no difference to plot.");

  Correspondence result;
  result.total_inertia = scaled.TotalInertia();
  result.has_empty_items = keywords.Filled() < keywords.Count() || groups.Filled() < groups.Count();
  result.keyword_totals = keywords.totals;
  result.keywords.resize(keywords.Count());
  result.groups.resize(groups.Count());
  const int axis_count = std::min({keywords.Filled() - 1, groups.Filled() - 1, Correspondence::kMostAxes});
  for (const Eigenpair& pair : FindAxes(scaled, axis_count, progress)) {
    const int axis = result.AxisCount();
    const bool has_inertia = pair.value > kNoInertia;
    result.eigenvalues.push_back(has_inertia ? pair.value : 0);
    if (!has_inertia) continue;  // any direction would do for it
    scaled.PlaceColumns(pair, axis, transposed ? result.keywords : result.groups);
    scaled.ProjectRows(pair, axis, transposed ? result.groups : result.keywords);
    TurnToFarthestGroup(result, axis);
  }
  return result;
}

std::vector<int> KeywordsByContribution(const Correspondence& result) {
  std::vector<double> contributions(result.keywords.size());
  for (size_t i = 0; i < contributions.size(); ++i)
    for (int axis = 0; axis < result.AxisCount(); ++axis)
      contributions[i] +=
          result.keyword_totals[i] * result.eigenvalues[axis] * std::pow(result.keywords[i][axis], 2);
  std::vector<int> order(contributions.size());
  std::iota(order.begin(), order.end(), 0);
  std::stable_sort(order.begin(), order.end(), [&](int a, int b) { return contributions[a] > contributions[b]; });
  return order;
}

std::vector<std::string> CorrespondenceReport(const Correspondence& result,
                                              const std::vector<std::string>& keywords,
                                              const std::vector<std::string>& groups) {
  std::vector<std::string> lines;
  ListEigenvalues(result, lines);
  ListCoordinates("VARIABLES COORDINATES", result.groups, groups, result.AxisCount(), lines);
  ListCoordinates("WORDS/CATEGORIES COORDINATES", result.keywords, keywords, result.AxisCount(), lines);
  return lines;
}

}  // namespace quillbox
