#include <algorithm>
#include <map>
#include <utility>

#include "platform/ui/std_controls.h"

namespace quillbox {

bool TListBoxItems::Has(int index, Mark mark) const {
  return index >= 0 && index < static_cast<int>(marks_.size()) && (marks_[index] & mark);
}

void TListBoxItems::Set(int index, Mark mark, bool on) {
  if (index < 0 || index >= GetCount()) IndexError(index);
  if (static_cast<int>(marks_.size()) <= index) marks_.resize(index + 1);
  marks_[index] = static_cast<unsigned char>(on ? marks_[index] | mark : marks_[index] & ~mark);
}

void TListBoxItems::ClearMarks(Mark mark) {
  for (unsigned char& marks : marks_) marks = static_cast<unsigned char>(marks & ~mark);
}

void TListBoxItems::Inserted(int index) {
  if (index < static_cast<int>(marks_.size())) marks_.insert(marks_.begin() + index, 0);
  if (index <= current) ++current;
}

int TListBoxItems::AddObject(const std::string& text, TObject* object) {
  const int before = GetCount();
  const int index = TStringList::AddObject(text, object);
  if (GetCount() > before) Inserted(index);
  return index;
}

void TListBoxItems::Insert(int index, const std::string& text) {
  TStringList::Insert(index, text);
  Inserted(index);
}

void TListBoxItems::Delete(int index) {
  TStringList::Delete(index);
  if (index < static_cast<int>(marks_.size())) marks_.erase(marks_.begin() + index);
  if (index == current)
    current = -1;
  else if (index < current)
    --current;
}

void TListBoxItems::Clear() {
  marks_.clear();
  current = -1;
  TStringList::Clear();
}

void TListBoxItems::Exchange(int a, int b) {
  TStringList::Exchange(a, b);
  const int last = std::max(a, b);
  if (static_cast<int>(marks_.size()) <= last) marks_.resize(last + 1);
  std::swap(marks_[a], marks_[b]);
  if (current == a)
    current = b;
  else if (current == b)
    current = a;
}

void TListBoxItems::Sort() {
  // Equal items keep their order, so the marks can be dealt out again in the old one.
  std::map<std::pair<std::string, TObject*>, std::vector<std::pair<unsigned char, bool>>> old;
  for (int i = GetCount() - 1; i >= 0; --i) {
    const unsigned char marks = i < static_cast<int>(marks_.size()) ? marks_[i] : 0;
    old[{Text(i), GetObject(i)}].emplace_back(marks, i == current);
  }
  TStringList::Sort();
  marks_.assign(GetCount(), 0);
  for (int i = 0; i < GetCount(); ++i) {
    auto& left = old[{Text(i), GetObject(i)}];
    marks_[i] = left.back().first;
    if (left.back().second) current = i;
    left.pop_back();
  }
}

}  // namespace quillbox
