#include "controls/grid/int_lists.h"

#include <algorithm>

#include "platform/base/numbers.h"

namespace quillbox {

void TIntList::Set(int index, int value) {
  items_.at(static_cast<size_t>(index)) = value;
  Changed();
}

void TIntList::Add(int value) {
  items_.push_back(value);
  Changed();
}

void TIntList::Delete(int index) {
  items_.erase(items_.begin() + index);
  Changed();
}

void TIntList::Clear() {
  if (items_.empty()) return;
  items_.clear();
  Changed();
}

std::string TIntList::GetCommaText() const {
  std::string text;
  for (const int item : items_) {
    if (!text.empty()) text += ',';
    text += IntToStr(item);
  }
  return text;
}

void TIntList::SetCommaText(const std::string& text) {
  std::vector<int> items;
  for (size_t start = 0; start < text.size();) {
    const size_t end = std::min(text.find(',', start), text.size());
    items.push_back(static_cast<int>(StrToInt(text.substr(start, end - start))));
    start = end + 1;
  }
  items_ = std::move(items);
  Changed();
}

std::vector<int> SizesOfText(const std::string& text, int most) {
  constexpr int kLargest = 32'767;
  TIntList sizes;
  sizes.SetCommaText(text);
  std::vector<int> result = sizes.Items();
  result.resize(static_cast<size_t>(std::min(most, sizes.Count())));
  for (int& size : result) size = std::clamp(size, 0, kLargest);
  return result;
}

void TSortIndexList::AddSortIndex(int col, bool ascending) {
  Add(ascending ? col : static_cast<int>(static_cast<unsigned>(col) | 0x80000000u));
}

int TSortIndexList::FindSortIndex(int col) const {
  for (int i = 0; i < Count(); ++i) {
    if (Column(i) == col) return i;
  }
  return -1;
}

void TSortIndexList::ToggleSortIndex(int col) {
  const int place = FindSortIndex(col);
  if (place >= 0) Set(place, static_cast<int>(static_cast<unsigned>(Get(place)) ^ 0x80000000u));
}

}  // namespace quillbox
