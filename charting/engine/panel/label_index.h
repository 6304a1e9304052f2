#pragma once

#include <bit>
#include <cstdint>
#include <vector>

#include "charting/engine/panel/label_search.h"

// What tells the search for labels quickly which of them, and which points, are near a place.
namespace quillbox::chart {

// The points of a picture by the squares in which they lie.
class PointsBySquare {
 public:
  PointsBySquare(const Rect& area, const std::vector<LabelledPoint>& points)
      : area_(area), columns_(Square(area.Width()) + 1), squares_(columns_ * (Square(area.Height()) + 1)) {
    for (const LabelledPoint& point : points)
      squares_[Row(point.point.y) * columns_ + Column(point.point.x)].push_back(&point);
  }

  // Those in `rect`, and some around it.
  template <class Work>
  void VisitNear(const Rect& rect, const Work& work) const {
    const size_t left = Column(rect.left), right = Column(rect.right), bottom = Row(rect.bottom);
    for (size_t row = Row(rect.top); row <= bottom; ++row)
      for (size_t column = left; column <= right; ++column)
        for (const LabelledPoint* point : squares_[row * columns_ + column]) work(*point);
  }

 private:
  static size_t Square(double offset) {
    constexpr double kSide = 24;
    return static_cast<size_t>(offset / kSide);
  }
  size_t Column(double x) const { return Square(std::clamp(Bounded(x - area_.left), 0.0, area_.Width())); }
  size_t Row(double y) const { return Square(std::clamp(Bounded(y - area_.top), 0.0, area_.Height())); }

  Rect area_;
  size_t columns_;
  std::vector<std::vector<const LabelledPoint*>> squares_;
};

// Which labels reach into which strips of a picture, across and down: a bit for each label.
class LabelsByStrip {
 public:
  struct Reach {
    int first_row = 0, last_row = -1, first_column = 0, last_column = -1;
  };

  LabelsByStrip(const Rect& area, size_t labels)
      : area_(area), words_((labels + kBits - 1) / kBits), rows_(kStrips * words_), columns_(kStrips * words_) {}

  Reach ReachOf(const Rect& rect) const {
    const auto strip = [](double offset, double length) {
      return std::clamp(static_cast<int>(Bounded(offset * kStrips / length)), 0, kStrips - 1);
    };
    return {strip(rect.top - area_.top, area_.Height()), strip(rect.bottom - area_.top, area_.Height()),
            strip(rect.left - area_.left, area_.Width()), strip(rect.right - area_.left, area_.Width())};
  }

  // Puts a label there, or takes it away again.
  void Flip(size_t label, const Reach& reach) {
    const std::uint64_t bit = std::uint64_t{1} << label % kBits;
    for (int i = reach.first_row; i <= reach.last_row; ++i) rows_[i * words_ + label / kBits] ^= bit;
    for (int i = reach.first_column; i <= reach.last_column; ++i) columns_[i * words_ + label / kBits] ^= bit;
  }

  // All that may be in the way there, until `work` answers false.
  template <class Work>
  void Visit(const Reach& reach, const Work& work) const {
    for (size_t word = 0; word < words_; ++word)
      for (std::uint64_t near = In(rows_, reach.first_row, reach.last_row, word) &
                                In(columns_, reach.first_column, reach.last_column, word);
           near != 0; near &= near - 1)
        if (!work(word * kBits + std::countr_zero(near))) return;
  }

 private:
  static constexpr int kStrips = 64;
  static constexpr size_t kBits = 64;

  std::uint64_t In(const std::vector<std::uint64_t>& strips, int first, int last, size_t word) const {
    std::uint64_t labels = 0;
    for (int i = first; i <= last; ++i) labels |= strips[i * words_ + word];
    return labels;
  }

  Rect area_;
  size_t words_;
  std::vector<std::uint64_t> rows_, columns_;
};

}  // namespace quillbox::chart
