#include "engine/word_list.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <functional>
#include <limits>

#include "engine/frequencies.h"
#include "platform/base/collation.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"

namespace quillbox {

namespace {

using Statistic = double WordCountRec::*;

Statistic StatisticOf(int number) {
  static constexpr Statistic kStatistics[] = {&WordCountRec::Frequency, &WordCountRec::CaseCount,
                                              &WordCountRec::LastCase,  &WordCountRec::FirstOrder,
                                              &WordCountRec::Extra5,    &WordCountRec::Extra6};
  if (number < 1 || number > 6) throw EListError("A word has no statistic " + std::to_string(number));
  return kStatistics[number - 1];
}

}  // namespace

std::string ReverseText(std::string_view text) { return {text.rbegin(), text.rend()}; }

// ---- Texts ----

void TS_StringList::CheckIndex(int index) const {
  if (index < 0 || index >= GetCount()) IndexError(index);
}

void TS_StringList::CheckUnsorted() const {
  if (sorted_) throw EStringListError("Operation not allowed on sorted list");
}

const std::string& TS_StringList::Text(int index) const {
  CheckIndex(index);
  return entries_[index].text;
}

void TS_StringList::Put(int index, const std::string& text) {
  CheckUnsorted();
  CheckIndex(index);
  entries_[index].text = text;
  slots_.clear();
}

int TS_StringList::Append(const std::string& text) {
  const int index = GetCount();
  entries_.push_back({text, {}, -1});
  if (slots_.empty()) return index;
  if (entries_.size() * 2 > slots_.size()) {
    BuildSlots();
  } else if (int& slot = slots_[Slot(text)]; slot < 0) {
    slot = index;
  }
  return index;
}

int TS_StringList::InsertAt(int index, const std::string& text) {
  if (index == GetCount()) return Append(text);
  entries_.insert(entries_.begin() + index, {text, {}, -1});
  slots_.clear();
  return index;
}

int TS_StringList::Add(const std::string& text) {
  if (!sorted_) return Append(text);
  int index;
  if (Find(text, index)) {
    if (Duplicates == TDuplicates::Ignore) return index;
    if (Duplicates == TDuplicates::Error) throw EStringListError("String list does not allow duplicates");
  }
  return InsertAt(index, text);
}

void TS_StringList::Insert(int index, const std::string& text) {
  CheckUnsorted();
  if (index != GetCount()) CheckIndex(index);
  InsertAt(index, text);
}

void TS_StringList::Delete(int index) {
  CheckIndex(index);
  entries_.erase(entries_.begin() + index);
  slots_.clear();
}

void TS_StringList::Clear() {
  entries_.clear();
  categories_.clear();
  slots_.clear();
}

void TS_StringList::RemoveIf(const std::function<bool(int index)>& condition) {
  std::size_t kept = 0;
  for (std::size_t i = 0; i < entries_.size(); ++i) {
    if (condition(static_cast<int>(i))) continue;
    if (kept != i) entries_[kept] = std::move(entries_[i]);
    ++kept;
  }
  entries_.resize(kept);
  slots_.clear();
}

void TS_StringList::Exchange(int a, int b) {
  CheckIndex(a);
  CheckIndex(b);
  std::swap(entries_[a], entries_[b]);
  slots_.clear();
}

void TS_StringList::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TS_StringList*>(&source);
  if (!other) return TStrings::Assign(source);
  entries_ = other->entries_;
  categories_ = other->categories_;
  slots_.clear();
  sorted_ = false;
  SetSorted(other->sorted_);
}

void TS_StringList::AddStringsFrom(const TStrings& other) {
  const auto* words = dynamic_cast<const TS_StringList*>(&other);
  if (!words) return AddStrings(other);
  const std::vector<Entry> added = words->entries_;  // the other list may be this one
  for (const Entry& entry : added) {
    const int count = GetCount();
    const int index = Add(entry.text);
    if (GetCount() == count) continue;  // it was there
    entries_[index].record = entry.record;
    if (entry.category >= 0) SetCategory(index, std::string(words->categories_[entry.category]));
  }
}

// ---- Searching ----

std::size_t TS_StringList::Slot(std::string_view text) const {
  const std::size_t mask = slots_.size() - 1;
  std::size_t i = std::hash<std::string_view>()(text) & mask;
  while (slots_[i] >= 0 && entries_[slots_[i]].text != text) i = (i + 1) & mask;
  return i;
}

void TS_StringList::BuildSlots() const {
  slots_.assign(std::bit_ceil(entries_.size() * 4 + 16), -1);
  for (int i = 0; i < GetCount(); ++i)
    if (int& slot = slots_[Slot(entries_[i].text)]; slot < 0) slot = i;
}

int TS_StringList::IndexOfText(std::string_view text) const {
  if (slots_.empty()) {
    constexpr int kEntriesForOneSearch = 16;
    if (sorted_ && ++searches_ * kEntriesForOneSearch < GetCount()) {
      int index;
      return Find(text, index) ? index : -1;
    }
    searches_ = 0;
    BuildSlots();
  }
  return slots_[Slot(text)];
}

bool TS_StringList::Find(std::string_view text, int& index) const {
  const auto at = std::lower_bound(entries_.begin(), entries_.end(), text, [](const Entry& e, std::string_view t) {
    return AnsiCompareStr(e.text, t) < 0;
  });
  index = static_cast<int>(at - entries_.begin());
  return at != entries_.end() && at->text == text;
}

// ---- Sorting ----

void TS_StringList::Permute(const std::vector<int>& order) {
  std::vector<Entry> sorted;
  sorted.reserve(entries_.size());
  for (const int i : order) sorted.push_back(std::move(entries_[i]));
  entries_ = std::move(sorted);
  slots_.clear();
}

void TS_StringList::Sort() {
  if (sorted_ || GetCount() < 2) return;
  SortByValue(0, true, false);
}

void TS_StringList::SetSorted(bool sorted) {
  if (sorted) Sort();
  sorted_ = sorted;
}

void TS_StringList::SortByValue(int statistic, bool ascending) { SortByValue(statistic, ascending, false); }

void TS_StringList::SortByValueThenEnding(int statistic, bool ascending) {
  SortByValue(statistic, ascending, true);
}

void TS_StringList::SortByEnding() { SortByValue(0, true, true); }

// Statistic 0 is no value: the texts alone decide.
void TS_StringList::SortByValue(int statistic, bool ascending, bool by_ending) {
  struct Key {
    double value;
    std::string text;
    int index;
  };
  const bool texts_in_order = sorted_ && !by_ending;
  std::vector<Key> keys(entries_.size());
  for (int i = 0; i < GetCount(); ++i) {
    Key& key = keys[i];
    key.index = i;
    key.value = statistic ? Settled(entries_[i].record.*StatisticOf(statistic)) : 0;
    if (!ascending) key.value = -key.value;
    if (std::isnan(key.value)) key.value = std::numeric_limits<double>::infinity();
    if (!texts_in_order) key.text = CollationKey(by_ending ? ReverseText(entries_[i].text) : entries_[i].text);
  }
  std::stable_sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) {
    return a.value != b.value ? a.value < b.value : a.text < b.text;
  });
  std::vector<int> order(keys.size());
  for (std::size_t i = 0; i < keys.size(); ++i) order[i] = keys[i].index;
  Permute(order);
  sorted_ = false;
}

// ---- Statistics ----

int TS_StringList::Accumulate(const std::string& text, int case_id, double weight) {
  int index = IndexOfText(text);
  if (index < 0) {
    index = Add(text);
    entries_[index].record.FirstOrder = GetCount();
  }
  WordCountRec& record = entries_[index].record;
  record.Frequency += weight;
  if (case_id == 0 || record.LastCase != case_id) ++record.CaseCount;
  record.LastCase = case_id;
  return index;
}

void TS_StringList::AccumulateAt(int index, int case_id, double weight) {
  WordCountRec& record = Record(index);
  record.Frequency += weight;
  if (record.LastCase != case_id) ++record.CaseCount;
  record.LastCase = case_id;
}

void TS_StringList::AddWithWeight(const std::string& text, int case_id, double weight) {
  const double order = GetCount();
  Record(Add(text)) = {weight, 1, static_cast<double>(case_id), order, 0, 0};
}

double TS_StringList::GetValue(int index, int statistic) const {
  return index < 0 ? 0 : Record(index).*StatisticOf(statistic);
}

void TS_StringList::SetValue(int index, int statistic, double value) {
  Record(index).*StatisticOf(statistic) = value;
}

const WordCountRec& TS_StringList::Record(int index) const {
  CheckIndex(index);
  return entries_[index].record;
}

WordCountRec& TS_StringList::Record(int index) {
  CheckIndex(index);
  return entries_[index].record;
}

// ---- Categories ----

const std::string& TS_StringList::GetCategory(int index) const {
  static const std::string none;
  if (index < 0) return none;
  CheckIndex(index);
  const int category = entries_[index].category;
  return category < 0 ? none : categories_[category];
}

void TS_StringList::SetCategory(int index, const std::string& category) {
  CheckIndex(index);
  if (entries_[index].category >= 0) return;
  // Entries of one category follow each other in a dictionary.
  if (categories_.empty() || categories_.back() != category) categories_.push_back(category);
  entries_[index].category = static_cast<int>(categories_.size()) - 1;
}

int TS_StringList::IndexOfCategory(std::string_view category) const {
  for (int i = 0; i < GetCount(); ++i)
    if (entries_[i].category >= 0 && categories_[entries_[i].category] == category) return i;
  return -1;
}

// ---- Files ----

void TS_StringList::LoadFromTextFile(const std::string& name) {
  Clear();
  if (!FileExists(name)) return;
  TStringList lines;
  lines.LoadFromFile(name);
  const bool sorted = sorted_;
  sorted_ = false;
  for (int i = 0; i < lines.GetCount(); ++i)
    if (!sorted || Duplicates == TDuplicates::Accept || IndexOfText(lines.Text(i)) < 0) Append(lines.Text(i));
  SetSorted(sorted);
}

}  // namespace quillbox
