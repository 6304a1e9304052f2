#include "platform/data/engine/index/key_sorter.h"

#include <algorithm>
#include <cstring>

#include "platform/base/byte_order.h"

namespace quillbox {

void KeySorter::Add(std::string_view key, std::uint32_t record) {
  key = key.substr(0, key.find_last_not_of(format_.fill) + 1);
  char start[8];
  std::memset(start, format_.fill, sizeof start);
  std::copy_n(key.begin(), std::min<std::size_t>(key.size(), 8), start);
  items_.push_back({LoadBig64(start), rests_.size(), static_cast<std::uint32_t>(key.size()), record});
  if (key.size() > 8) rests_.append(key.substr(8));
  longest_ = std::max(longest_, key.size());
  sorted_ = sorted_ && (items_.size() < 2 || Compare(items_[items_.size() - 2], items_.back()) < 0);
}

int KeySorter::Compare(const Item& a, const Item& b) const {
  if (a.start != b.start) return a.start < b.start ? -1 : 1;
  const std::string_view x = Rest(a), y = Rest(b);
  const std::size_t common = std::min(x.size(), y.size());
  if (common > 0)
    if (const int order = std::memcmp(x.data(), y.data(), common)) return order;
  // The shorter key goes on with fill.
  for (const char c : (x.size() > y.size() ? x : y).substr(common)) {
    if (c == format_.fill) continue;
    const bool longer_is_greater = static_cast<unsigned char>(c) > static_cast<unsigned char>(format_.fill);
    return (x.size() > y.size()) == longer_is_greater ? 1 : -1;
  }
  return a.record < b.record ? -1 : a.record > b.record;
}

void KeySorter::Sort() {
  if (!sorted_)
    std::sort(items_.begin(), items_.end(), [this](const Item& a, const Item& b) { return Compare(a, b) < 0; });
  sorted_ = true;
}

void KeySorter::Visit(int key_length,
                      const std::function<void(std::string_view key, std::uint32_t record)>& visit) const {
  const std::size_t length = static_cast<std::size_t>(key_length);
  std::string key(std::max<std::size_t>(length, 8), format_.fill);
  for (const Item& item : items_) {
    StoreBig64(key.data(), item.start);
    const std::string_view rest = Rest(item).substr(0, length > 8 ? length - 8 : 0);
    std::memset(key.data() + 8, format_.fill, key.size() - 8);
    std::copy(rest.begin(), rest.end(), key.begin() + 8);
    visit(std::string_view(key).substr(0, length), item.record);
  }
}

}  // namespace quillbox
