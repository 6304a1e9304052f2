#include "analysis/crosstab/groups.h"

#include <algorithm>
#include <numeric>

#include "platform/base/collation.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"

namespace quillbox {
namespace {

constexpr double kNoValue = -9;

// A number field writes each number in one way only. Where two texts stand for one number, they
// are names, such as 1.1 and 1.10.
struct Key {
  bool is_number = false;
  double number = 0;
  std::string text;

  explicit Key(std::string_view value) : text(Trimmed(value)) {
    int code = 0;
    number = Val(text, code);
    const bool is_logical = text == "False" || text == "True";
    is_number = text.empty() || code == 0 || TryStrToFloat(text, number) || is_logical;
    if (is_logical) number = text == "True";
    if (text.empty()) number = kNoValue;
  }
  Key(std::string_view value, double moment) : is_number(true), number(moment), text(value) {}
  bool Empty() const { return text.empty(); }
  int Compare(const Key& other) const {
    if (is_number != other.is_number) return is_number ? -1 : 1;
    if (is_number && number != other.number) return number < other.number ? -1 : 1;
    return AnsiCompareStr(text, other.text);
  }
};

// The distinct values of a variable as the groups that they fall into.
struct Grouped {
  std::vector<Key> keys;      // one for each group, ascending
  std::vector<int> of_value;  // the group of each distinct value; -1: left out
};

std::vector<Key> DistinctKeys(const RecordStore& store, int variable) {
  const std::vector<std::string>& values = store.DistinctValues(variable);
  const std::vector<double>& moments = store.DistinctMoments(variable);
  std::vector<Key> keys;
  for (size_t i = 0; i < values.size(); ++i)
    keys.push_back(moments.empty() ? Key(values[i]) : Key(values[i], moments[i]));
  return keys;
}

Grouped GroupDistinctValues(const std::vector<Key>& keys, const std::vector<bool>& use) {
  std::vector<int> order;
  for (size_t i = 0; i < keys.size(); ++i)
    if (use[i]) order.push_back(static_cast<int>(i));
  std::sort(order.begin(), order.end(), [&](int a, int b) {
    const int d = keys[static_cast<size_t>(a)].Compare(keys[static_cast<size_t>(b)]);
    return d != 0 ? d < 0 : a < b;
  });
  Grouped result;
  result.of_value.assign(keys.size(), -1);
  for (const int i : order) {
    const Key& key = keys[static_cast<size_t>(i)];
    if (result.keys.empty() || result.keys.back().Compare(key) != 0) result.keys.push_back(key);
    result.of_value[static_cast<size_t>(i)] = static_cast<int>(result.keys.size()) - 1;
  }
  return result;
}

void AddVariable(const RecordStore& store, int variable, GroupValues& groups) {
  const std::vector<Key> distinct = DistinctKeys(store, variable);
  std::vector<bool> use(distinct.size());
  for (size_t i = 0; i < distinct.size(); ++i) use[i] = !distinct[i].Empty();

  // A group goes when none of its cases has words, however its value is written.
  Grouped grouped = GroupDistinctValues(distinct, use);
  std::vector<bool> has_words(grouped.keys.size());
  for (int c = 0; c < store.CaseCount(); ++c) {
    const int group = grouped.of_value[static_cast<size_t>(store.ValueNumber(c, variable))];
    if (group >= 0 && !store.Records(c).empty()) has_words[static_cast<size_t>(group)] = true;
  }
  for (size_t group = 0; group < grouped.keys.size(); ++group)
    if (!has_words[group]) groups.without_words.push_back(grouped.keys[group].text);
  for (size_t i = 0; i < distinct.size(); ++i)
    if (use[i]) use[i] = has_words[static_cast<size_t>(grouped.of_value[i])];
  grouped = GroupDistinctValues(distinct, use);

  for (const Key& key : grouped.keys) groups.values.push_back({key.text});
  for (int c = 0; c < store.CaseCount(); ++c) {
    const int column = grouped.of_value[static_cast<size_t>(store.ValueNumber(c, variable))];
    groups.column_of_text.insert(groups.column_of_text.end(), static_cast<size_t>(store.TextVariableCount()),
                                 column);
    if (column < 0) continue;
    groups.values[static_cast<size_t>(column)].cases += 1;
    groups.values[static_cast<size_t>(column)].words += store.WordTotal(c);
  }
}

void AddCases(const RecordStore& store, GroupValues& groups) {
  std::vector<int> order(static_cast<size_t>(store.CaseCount()));
  std::iota(order.begin(), order.end(), 0);
  const auto earlier = [&](int a, int b) { return store.RecordNumber(a) < store.RecordNumber(b); };
  if (!std::is_sorted(order.begin(), order.end(), earlier)) std::stable_sort(order.begin(), order.end(), earlier);
  groups.values.reserve(order.size());
  groups.column_of_text.resize(static_cast<size_t>(store.TextCount()));
  for (size_t column = 0; column < order.size(); ++column) {
    const int c = order[column];
    groups.values.push_back({IntToStr(store.RecordNumber(c)), 1, static_cast<double>(store.WordTotal(c))});
    for (int t = 0; t < store.TextVariableCount(); ++t)
      groups.column_of_text[static_cast<size_t>(c * store.TextVariableCount() + t)] = static_cast<int>(column);
  }
}

void AddTextVariables(const RecordStore& store, GroupValues& groups) {
  const int count = store.TextVariableCount();
  for (int t = 0; t < count; ++t) {
    GroupValue value{IntToStr(t + 1), static_cast<double>(store.CaseCount())};
    for (int c = 0; c < store.CaseCount(); ++c) value.words += store.WordTotal(c, t);
    groups.values.push_back(std::move(value));
  }
  groups.column_of_text.resize(static_cast<size_t>(store.TextCount()));
  for (size_t text = 0; text < groups.column_of_text.size(); ++text)
    groups.column_of_text[text] = static_cast<int>(text) % count;
}

void AddKeywords(const RecordStore& store, const TS_StringList& keywords, GroupValues& groups) {
  for (int i = 0; i < keywords.GetCount(); ++i) {
    GroupValue value{keywords.Text(i)};
    int last = -1;
    for (const RecordStore::WordRecord& record : store.WordRecords(store.WordOf(keywords.Text(i)))) {
      const int c = store.CaseOfText(record.text);
      if (c == last) continue;
      last = c;
      value.cases += 1;
      value.words += store.WordTotal(c);
    }
    groups.values.push_back(std::move(value));
  }
}

}  // namespace

GroupValues GetTempValue(const RecordStore& store, const TS_StringList& keywords, const CrosstabOptions& options) {
  GroupValues groups;
  switch (options.with) {
    case CrossWith::OtherKeywords: AddKeywords(store, keywords, groups); break;
    case CrossWith::CasesNumber: AddCases(store, groups); break;
    case CrossWith::Variable: AddVariable(store, options.variable, groups); break;
    case CrossWith::TextVariables: AddTextVariables(store, groups); break;
  }
  return groups;
}

CaseGroups GroupCases(const RecordStore& store, int variable) {
  const std::vector<Key> distinct = DistinctKeys(store, variable);
  std::vector<bool> use(distinct.size(), false);
  for (int c = 0; c < store.CaseCount(); ++c) use[static_cast<size_t>(store.ValueNumber(c, variable))] = true;
  const Grouped grouped = GroupDistinctValues(distinct, use);

  CaseGroups groups;
  groups.sizes.assign(grouped.keys.size(), 0);
  for (int c = 0; c < store.CaseCount(); ++c) {
    const int group = grouped.of_value[static_cast<size_t>(store.ValueNumber(c, variable))];
    groups.of_case.push_back(group);
    ++groups.sizes[static_cast<size_t>(group)];
  }
  if (grouped.keys.empty() || grouped.keys.back().is_number)  // texts come last
    for (const Key& key : grouped.keys) groups.numbers.push_back(key.number);
  return groups;
}

}  // namespace quillbox
