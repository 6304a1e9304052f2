#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

namespace quillbox {

// Record numbers in the sequence of an order, and the place of each of them. Both
// are looked up in no time; only a change in the middle moves what follows.
class RecordSequence {
 public:
  // False when a number is 0, above `largest`, or there twice.
  bool Assign(std::vector<std::uint32_t> records, std::uint32_t largest) {
    std::vector<std::uint32_t> places(std::size_t{largest} + 1);
    for (std::size_t i = 0; i < records.size(); ++i) {
      const std::uint32_t record = records[i];
      if (record == 0 || record > largest || places[record] != 0) return false;
      places[record] = static_cast<std::uint32_t>(i + 1);
    }
    records_ = std::move(records);
    places_ = std::move(places);
    return true;
  }

  std::uint32_t Count() const { return static_cast<std::uint32_t>(records_.size()); }
  std::uint32_t At(std::uint32_t place) const { return records_[place - 1]; }  // places count from 1
  std::uint32_t PlaceOf(std::uint32_t record) const { return record < places_.size() ? places_[record] : 0; }

  void InsertAfter(std::uint32_t before, std::uint32_t record) {
    const std::uint32_t place = before ? PlaceOf(before) : 0;
    records_.insert(records_.begin() + place, record);
    if (record >= places_.size()) places_.resize(std::max<std::size_t>(record + 1, places_.size() * 3 / 2));
    Renumber(place);
  }
  void Remove(std::uint32_t record) {
    const std::uint32_t place = PlaceOf(record);
    if (place == 0) return;
    records_.erase(records_.begin() + (place - 1));
    places_[record] = 0;
    Renumber(place - 1);
  }

 private:
  void Renumber(std::size_t from) {
    for (std::size_t i = from; i < records_.size(); ++i) places_[records_[i]] = static_cast<std::uint32_t>(i + 1);
  }
  std::vector<std::uint32_t> records_, places_;
};

}  // namespace quillbox
