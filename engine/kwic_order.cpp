#include "engine/kwic_order.h"

#include <algorithm>
#include <compare>
#include <tuple>

#include "engine/tokenizer.h"
#include "platform/base/collation.h"
#include "platform/base/numbers.h"

namespace quillbox {

namespace {

// Keyword, kind of value, number, text of the value, contexts.
using Key = std::tuple<std::string, int, double, std::string, std::string>;
enum ValueKind { kMissing, kNumber, kText };

std::string TextKey(const std::string& text) { return CollationKey(PlainSpelling(text), false); }

void SetValue(Key& key, const std::string& value) {
  double number;
  if (value.empty()) {
    std::get<1>(key) = kMissing;
  } else if (TryStrToFloat(value, number)) {
    std::get<1>(key) = kNumber;
    std::get<2>(key) = number;
    std::get<3>(key) = LongDigits(value);
  } else {
    std::get<1>(key) = kText;
    std::get<3>(key) = TextKey(value);
  }
}

Key KeyOf(const KwicRow& row, const KwicOrder& order, const CaseSource& cases, const WordRules& rules) {
  Key key;
  std::string& keyword = std::get<0>(key);
  std::string& contexts = std::get<4>(key);
  if (order.By == KwicOrder::CaseNumber) {
    SetValue(key, IntToStr(row.RecordNumber));
    contexts = TextKey(row.Keyword);
    return key;
  }
  keyword = TextKey(row.Keyword);
  contexts = TextKey(order.By == KwicOrder::KeywordAndBefore ? ReverseContextKey(row.Left, rules) : row.Right);
  if (order.By < KwicOrder::KeywordAndValue) return key;

  const bool further = order.Variable < static_cast<int>(row.Values.size());
  if (order.Variable < static_cast<int>(row.Moments.size()) && row.Moments[order.Variable]) {
    std::get<1>(key) = kNumber;
    std::get<2>(key) = *row.Moments[order.Variable];
  } else {
    SetValue(key, further ? row.Values[order.Variable] : cases.TextVariableName(row.TextVariable));
  }
  if (order.By == KwicOrder::ValueAndKeyword) {
    contexts = keyword + '\0' + contexts;
    keyword.clear();
  }
  return key;
}

}  // namespace

std::string ReverseContextKey(std::string_view before, const WordRules& rules) {
  constexpr int kMostWords = 16;
  std::string key;
  for (int i = 0; i < kMostWords; ++i) {
    while (!before.empty() && !rules.StartsWord(before.back())) before.remove_suffix(1);
    std::size_t start = before.size();
    while (start > 0 && rules.GoesOn(before, start - 1)) --start;
    if (start == before.size()) break;
    while (!rules.StartsWord(before[start])) ++start;
    (key += ' ') += before.substr(start);
    before.remove_suffix(before.size() - start);
  }
  return key;
}

bool SortKwicRows(std::vector<KwicRow>& rows, const KwicOrder& order, const CaseSource& cases,
                  const WordRules& rules, TProgress& progress) {
  constexpr std::size_t kShortList = 10'000, kRowsForAReport = 4096;
  const auto stopped = [&, stoppable = rows.size() > kShortList] { return stoppable && progress.Stopped(); };
  std::vector<std::pair<Key, std::size_t>> keys;
  keys.reserve(rows.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    if (stopped()) return false;
    if (i % kRowsForAReport == 0)
      progress.Percent(100.0 * static_cast<double>(i) / static_cast<double>(rows.size()));
    keys.emplace_back(KeyOf(rows[i], order, cases, rules), i);
  }
  struct SortStopped {};
  // Equal ones stand as in the text, whatever order they had.
  const auto place = [&](std::size_t i) {
    return std::tuple(rows[i].RecordNumber, rows[i].TextVariable, rows[i].Position, i);
  };
  try {
    std::sort(keys.begin(), keys.end(), [&](const auto& a, const auto& b) {
      if (stopped()) throw SortStopped{};
      if (const auto by_key = a.first <=> b.first; std::is_neq(by_key)) return std::is_lt(by_key);
      return place(a.second) < place(b.second);
    });
  } catch (const SortStopped&) {
    return false;
  }
  std::vector<KwicRow> sorted;
  sorted.reserve(rows.size());
  for (const auto& key : keys) sorted.push_back(std::move(rows[key.second]));
  rows = std::move(sorted);
  return true;
}

}  // namespace quillbox
