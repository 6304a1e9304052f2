#pragma once

#include <bit>
#include <cstdint>

#include "charting/engine/drawing/geometry.h"

namespace quillbox::chart {

// Which parts of a picture are taken: one bit for a square of some pixels.
class Occupancy {
 public:
  explicit Occupancy(const Rect& area)
      : area_(area),
        cells_per_pixel_(1 / std::max({2.0, area.Width() / kMostCells, area.Height() / kMostCells})),
        rows_(static_cast<int>(area.Height() * cells_per_pixel_) + 1),
        words_(static_cast<int>(area.Width() * cells_per_pixel_) / kBits + 1),
        bits_(static_cast<size_t>(rows_) * words_) {}
  friend bool operator==(const Occupancy&, const Occupancy&) = default;

  void Take(const Rect& rect) {
    Visit(rect, [this](size_t word, std::uint64_t mask) {
      bits_[word] |= mask;
      return true;
    });
  }

  bool IsFree(const Rect& rect) const {
    return Visit(rect, [this](size_t word, std::uint64_t mask) { return (bits_[word] & mask) == 0; });
  }

  int TakenIn(const Rect& rect) const {
    int taken = 0;
    Visit(rect, [&](size_t word, std::uint64_t mask) {
      taken += std::popcount(bits_[word] & mask);
      return true;
    });
    return taken;
  }

 private:
  static constexpr int kBits = 64;
  static constexpr double kMostCells = 2000;

  // False when `work` has stopped it.
  template <class Work>
  bool Visit(const Rect& rect, const Work& work) const {
    const auto cell = [this](double offset, int count) {
      return std::clamp(static_cast<int>(Bounded(offset) * cells_per_pixel_), 0, count - 1);
    };
    const int left = cell(rect.left - area_.left, words_ * kBits),
              right = cell(rect.right - area_.left, words_ * kBits);
    const int top = cell(rect.top + 1 - area_.top, rows_), bottom = cell(rect.bottom - 1 - area_.top, rows_);
    for (int word = left / kBits; word <= right / kBits; ++word) {
      const int first = std::max(left - word * kBits, 0), last = std::min(right - word * kBits, kBits - 1);
      const std::uint64_t mask = (~std::uint64_t{0} << first) & (~std::uint64_t{0} >> (kBits - 1 - last));
      for (int row = top; row <= bottom; ++row)
        if (!work(static_cast<size_t>(row) * words_ + word, mask)) return false;
    }
    return true;
  }

  Rect area_;
  double cells_per_pixel_;
  int rows_, words_;
  std::vector<std::uint64_t> bits_;
};

}  // namespace quillbox::chart
