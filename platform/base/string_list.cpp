#include <algorithm>

#include "platform/base/collation.h"
#include "platform/base/errors.h"
#include "platform/base/lists.h"
#include "platform/base/properties.h"

namespace quillbox {

const ClassInfo& TStringList::Info() {
  static const ClassInfo info("TStringList", &TStrings::Info());
  return info;
}

const ClassInfo& TStringList::Class() const { return Info(); }

size_t TStringList::Place(const std::vector<Item>& items, const std::string& text) const {
  // A list that is filled in order needs no search.
  if (items.empty() || CompareStrings(items.back().text, text) < 0) return items.size();
  const auto at =
      std::lower_bound(items.begin(), items.end(), text,
                       [this](const Item& item, const std::string& t) { return CompareStrings(item.text, t) < 0; });
  return static_cast<size_t>(at - items.begin());
}

std::vector<TStringList::Item>& TStringList::Items() const {
  if (recent_.empty()) return items_;
  size_t from = items_.size(), to = from + recent_.size();
  items_.resize(to);
  while (!recent_.empty()) {
    const bool keep = from > 0 && CompareStrings(items_[from - 1].text, recent_.back().text) >= 0;
    items_[--to] = std::move(keep ? items_[--from] : recent_.back());
    if (!keep) recent_.pop_back();
  }
  return items_;
}

TStringList::Item& TStringList::At(int index) const {
  if (index < 0 || index >= GetCount()) IndexError(index);
  return Items()[static_cast<size_t>(index)];
}

const std::string& TStringList::Text(int index) const { return At(index).text; }
std::string TStringList::Get(int index) const { return At(index).text; }
TObject* TStringList::GetObject(int index) const { return At(index).object; }

void TStringList::Put(int index, const std::string& text) {
  if (sorted_) throw EStringListError("Operation not allowed on sorted list");
  Item& item = At(index);
  item.text = text;
  Changed();
}

void TStringList::PutObject(int index, TObject* object) {
  Item& item = At(index);
  item.object = object;
  Changed();
}

int TStringList::Add(const std::string& text) { return AddObject(text, nullptr); }

int TStringList::AddObject(const std::string& text, TObject* object) {
  int index = GetCount();
  if (sorted_ && Find(text, index)) {
    if (Duplicates == TDuplicates::Ignore) return index;
    if (Duplicates == TDuplicates::Error) throw EStringListError("String list does not allow duplicates");
  }
  if (index == GetCount() && recent_.empty()) {
    items_.push_back({text, object});
  } else {
    recent_.insert(recent_.begin() + static_cast<std::ptrdiff_t>(Place(recent_, text)), Item{text, object});
    if (recent_.size() * recent_.size() > 4 * items_.size() + 4096) Items();
  }
  Changed();
  return index;
}

void TStringList::Insert(int index, const std::string& text) {
  if (sorted_) throw EStringListError("Operation not allowed on sorted list");
  if (index < 0 || index > GetCount()) IndexError(index);
  items_.insert(items_.begin() + index, Item{text, nullptr});
  Changed();
}

void TStringList::Delete(int index) {
  At(index);
  Items().erase(items_.begin() + index);
  Changed();
}

void TStringList::Clear() {
  if (GetCount() == 0) return;
  items_.clear();
  recent_.clear();
  Changed();
}

void TStringList::Exchange(int a, int b) {
  Item& first = At(a);
  Item& second = At(b);
  std::swap(first, second);
  Changed();
}

int TStringList::IndexOf(const std::string& text) const {
  int index = -1;
  if (sorted_) return Find(text, index) ? index : -1;
  for (size_t i = 0; i < items_.size(); ++i)
    if (CompareStrings(items_[i].text, text) == 0) return static_cast<int>(i);
  return -1;
}

bool TStringList::Find(const std::string& text, int& index) const {
  const size_t old = Place(items_, text), recent = Place(recent_, text);
  index = static_cast<int>(old + recent);
  return (old < items_.size() && CompareStrings(items_[old].text, text) == 0) ||
         (recent < recent_.size() && CompareStrings(recent_[recent].text, text) == 0);
}

void TStringList::Sort() {
  if (sorted_ || items_.size() < 2) return;
  CustomSort([this](const std::string& a, const std::string& b) { return CompareStrings(a, b) < 0; });
}

void TStringList::CustomSort(const std::function<bool(const std::string&, const std::string&)>& less) {
  std::vector<Item>& items = Items();
  std::stable_sort(items.begin(), items.end(), [&](const Item& a, const Item& b) { return less(a.text, b.text); });
  Changed();
}

void TStringList::SetSorted(bool sorted) {
  if (sorted == sorted_) return;
  if (sorted)
    Sort();
  else
    Items();
  sorted_ = sorted;
}

int TStringList::CompareStrings(const std::string& a, const std::string& b) const {
  return case_sensitive_ ? AnsiCompareStr(a, b) : AnsiCompareText(a, b);
}

void TStringList::Changed() {
  if (!Updating() && OnChange) OnChange(this);
}

void TStringList::SetUpdateState(bool updating) {
  if (!updating && OnChange) OnChange(this);
}

}  // namespace quillbox
