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

const std::string& TStringList::Text(int index) const {
  if (index < 0 || index >= GetCount()) IndexError(index);
  return items_[static_cast<size_t>(index)].text;
}

std::string TStringList::Get(int index) const { return Text(index); }

void TStringList::Put(int index, const std::string& text) {
  if (sorted_) throw EStringListError("Operation not allowed on sorted list");
  if (index < 0 || index >= GetCount()) IndexError(index);
  Changing();
  items_[static_cast<size_t>(index)].text = text;
  Changed();
}

TObject* TStringList::GetObject(int index) const {
  if (index < 0 || index >= GetCount()) IndexError(index);
  return items_[static_cast<size_t>(index)].object;
}

void TStringList::PutObject(int index, TObject* object) {
  if (index < 0 || index >= GetCount()) IndexError(index);
  Changing();
  items_[static_cast<size_t>(index)].object = object;
  Changed();
}

int TStringList::Add(const std::string& text) { return AddObject(text, nullptr); }

int TStringList::AddObject(const std::string& text, TObject* object) {
  int index = GetCount();
  // A list that is filled in order needs no search.
  if (sorted_ && index > 0 && CompareStrings(items_.back().text, text) >= 0 && Find(text, index)) {
    if (Duplicates == TDuplicates::Ignore) return index;
    if (Duplicates == TDuplicates::Error) throw EStringListError("String list does not allow duplicates");
  }
  Changing();
  items_.insert(items_.begin() + index, Item{text, object});
  Changed();
  return index;
}

void TStringList::Insert(int index, const std::string& text) {
  if (sorted_) throw EStringListError("Operation not allowed on sorted list");
  if (index < 0 || index > GetCount()) IndexError(index);
  Changing();
  items_.insert(items_.begin() + index, Item{text, nullptr});
  Changed();
}

void TStringList::Delete(int index) {
  if (index < 0 || index >= GetCount()) IndexError(index);
  Changing();
  items_.erase(items_.begin() + index);
  Changed();
}

void TStringList::Clear() {
  if (items_.empty()) return;
  Changing();
  items_.clear();
  Changed();
}

void TStringList::Exchange(int a, int b) {
  if (a < 0 || a >= GetCount()) IndexError(a);
  if (b < 0 || b >= GetCount()) IndexError(b);
  Changing();
  std::swap(items_[static_cast<size_t>(a)], items_[static_cast<size_t>(b)]);
  Changed();
}

int TStringList::IndexOf(const std::string& text) const {
  int index = -1;
  if (sorted_) return Find(text, index) ? index : -1;
  for (int i = 0; i < GetCount(); ++i)
    if (CompareStrings(items_[static_cast<size_t>(i)].text, text) == 0) return i;
  return -1;
}

bool TStringList::Find(const std::string& text, int& index) const {
  const auto at = std::lower_bound(items_.begin(), items_.end(), text, [this](const Item& item, const std::string& t) {
    return CompareStrings(item.text, t) < 0;
  });
  index = static_cast<int>(at - items_.begin());
  return at != items_.end() && CompareStrings(at->text, text) == 0;
}

void TStringList::Sort() {
  if (sorted_ || items_.size() < 2) return;
  CustomSort([this](const std::string& a, const std::string& b) { return CompareStrings(a, b) < 0; });
}

void TStringList::CustomSort(const std::function<bool(const std::string&, const std::string&)>& less) {
  Changing();
  std::stable_sort(items_.begin(), items_.end(), [&](const Item& a, const Item& b) { return less(a.text, b.text); });
  Changed();
}

void TStringList::SetSorted(bool sorted) {
  if (sorted == sorted_) return;
  if (sorted) Sort();
  sorted_ = sorted;
}

int TStringList::CompareStrings(const std::string& a, const std::string& b) const {
  return case_sensitive_ ? AnsiCompareStr(a, b) : AnsiCompareText(a, b);
}

void TStringList::Changing() {
  if (!Updating() && OnChanging) OnChanging(this);
}

void TStringList::Changed() {
  if (!Updating() && OnChange) OnChange(this);
}

void TStringList::SetUpdateState(bool updating) {
  if (updating) {
    if (OnChanging) OnChanging(this);
  } else if (OnChange) {
    OnChange(this);
  }
}

}  // namespace quillbox
