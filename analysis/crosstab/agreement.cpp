#include "analysis/crosstab/agreement.h"

#include <algorithm>
#include <cstdint>
#include <numeric>
#include <vector>

#include "analysis/numeric/number_fields.h"

namespace quillbox {
namespace {

// How often one coder of a pair gave a code while the other gave another, over all
// pairs. Codes are numbered in the order in which they are met; a code that finds no
// more room takes its pair out of the table.
class CoderPairTable {
 public:
  CoderPairTable(std::span<const Code> codes, int cases, int coders) {
    std::vector<double> given(static_cast<size_t>(coders));
    for (size_t b = 0; b < given.size(); ++b) {
      for (size_t e = b + 1; e < given.size(); ++e) {
        int next = 0;  // the case that comes next
        for (size_t i = 0; i < codes.size();) {
          const int c = codes[i].case_number;
          std::fill(given.begin(), given.end(), 0);
          for (; i < codes.size() && codes[i].case_number == c; ++i)
            given[static_cast<size_t>(codes[i].coder)] = codes[i].value;
          if (c > next) Count(0, 0, c - next);
          Count(given[b], given[e], 1);
          next = c + 1;
        }
        if (cases > next) Count(0, 0, cases - next);
      }
    }
    SortCodes();
  }

  int Codes() const { return static_cast<int>(codes_.size()); }
  double Pairs() const { return static_cast<double>(pairs_); }
  // By the rank of the codes, from 0.
  double Cell(int i, int j) const { return static_cast<double>(cells_[Place(i)][Place(j)]); }
  double RowTotal(int i) const {
    const auto& row = cells_[Place(i)];
    return static_cast<double>(std::accumulate(row.begin(), row.end(), std::int64_t{0}));
  }
  double ColumnTotal(int j) const {
    std::int64_t total = 0;
    for (const auto& row : cells_) total += row[Place(j)];
    return static_cast<double>(total);
  }

 private:
  static constexpr size_t kMostCodes = 255;

  void Count(double first, double second, int n) {
    const int i = Find(first), j = Find(second);
    if (i < 0 || j < 0) return;
    cells_[static_cast<size_t>(i)][static_cast<size_t>(j)] += n;
    pairs_ += n;
  }
  int Find(double code) {
    const auto at = std::find(codes_.begin(), codes_.end(), code);
    if (at != codes_.end()) return static_cast<int>(at - codes_.begin());
    if (codes_.size() == kMostCodes) return -1;
    codes_.push_back(code);
    for (auto& row : cells_) row.push_back(0);
    cells_.emplace_back(codes_.size(), 0);
    return Codes() - 1;
  }
  void SortCodes() {
    order_.resize(codes_.size());
    std::iota(order_.begin(), order_.end(), size_t{0});
    std::sort(order_.begin(), order_.end(), [this](size_t a, size_t b) { return codes_[a] < codes_[b]; });
  }
  size_t Place(int rank) const { return order_[static_cast<size_t>(rank)]; }

  std::vector<double> codes_;
  std::vector<std::vector<std::int64_t>> cells_;
  std::vector<size_t> order_;
  std::int64_t pairs_ = 0;
};

}  // namespace

double AgreementCoefficient(Agreement kind, std::span<const Code> codes, int cases, int coders) {
  const CoderPairTable table(codes, cases, coders);
  const double t = table.Pairs(), q = table.Codes();
  if (t == 0) return MissingValue;
  // Disagreements weigh by the distance of the codes' ranks, not of their values.
  double agreed = 0, pc = 0, ps = 0, d2 = 0, s2 = 0, s1c = 0, s1r = 0, u1 = 0, u2 = 0;
  for (int i = 0; i < table.Codes(); ++i) {
    const double r = table.RowTotal(i), c = table.ColumnTotal(i);
    agreed += table.Cell(i, i);
    pc += r * c / t / t;
    ps += (r + c) / (2 * t) * ((r + c) / (2 * t));
    for (int j = 0; j < table.Codes(); ++j) d2 += (i - j) * (i - j) * table.Cell(i, j);
    s2 += i * i * (r + c);
    s1c += i * c;
    s1r += i * r;
    u1 += t / q * (i + 1);
    u2 += t / q * (i + 1) * (i + 1);
  }
  const double share = agreed / t;
  const bool one_code = q == 1;  // no difference could be expected: all divisors are 0
  switch (kind) {
    case Agreement::PctAgreement: return 100 * share;
    case Agreement::CohensKappa: return one_code ? MissingValue : (share - pc) / (1 - pc);
    case Agreement::ScottsPi: return one_code ? MissingValue : (share - ps) / (1 - ps);
    case Agreement::FreeNominal: return one_code ? MissingValue : (share - 1 / q) / (1 - 1 / q);
    case Agreement::KrippendorffsR:
      return one_code ? MissingValue : 1 - d2 / (s2 - (s1c + s1r) * (s1c + s1r) / (2 * t));
    case Agreement::KrippendorffsRBar: return one_code ? MissingValue : 1 - d2 / (s2 - 2 * s1c * s1r / t);
    case Agreement::FreeOrdinal: return one_code ? MissingValue : 1 - d2 / 2 / (u2 - u1 * u1 / t);
    default: return MissingValue;
  }
}

double IntraclassR(std::span<const Code> codes, int cases, int coders) {
  const double n = cases, k = coders;
  if (cases < 2 || coders < 2) return MissingValue;
  std::vector<double> columns(static_cast<size_t>(coders), 0);
  double squares = 0, row_squares = 0, sum = 0;
  for (size_t i = 0; i < codes.size();) {
    const int c = codes[i].case_number;
    double row = 0;
    for (; i < codes.size() && codes[i].case_number == c; ++i) {
      row += codes[i].value;
      squares += codes[i].value * codes[i].value;
      columns[static_cast<size_t>(codes[i].coder)] += codes[i].value;
    }
    row_squares += row * row;
    sum += row;
  }
  double column_squares = 0;
  for (const double column : columns) column_squares += column * column;
  const double correction = sum * sum / (k * n);
  const double rows = (row_squares / k - correction) / (n - 1);
  const double error = (squares - column_squares / n - row_squares / k + correction) / ((n - 1) * (k - 1));
  const double whole = rows + (k - 1) * error;
  return whole > 1e-12 * squares ? (rows - error) / whole : MissingValue;
}

}  // namespace quillbox
