#pragma once

#include <algorithm>

namespace quillbox {

struct TPoint {
  int x = 0;
  int y = 0;
  friend bool operator==(const TPoint&, const TPoint&) = default;
  friend TPoint operator+(TPoint a, TPoint b) { return {a.x + b.x, a.y + b.y}; }
  friend TPoint operator-(TPoint a, TPoint b) { return {a.x - b.x, a.y - b.y}; }
};

struct TSize {
  int cx = 0;
  int cy = 0;
  friend bool operator==(const TSize&, const TSize&) = default;
};

// Right and bottom lie just outside: Width() == right - left.
struct TRect {
  int left = 0;
  int top = 0;
  int right = 0;
  int bottom = 0;

  static TRect Sized(int left, int top, int width, int height) { return {left, top, left + width, top + height}; }
  int Width() const { return right - left; }
  int Height() const { return bottom - top; }
  TPoint TopLeft() const { return {left, top}; }
  TPoint BottomRight() const { return {right, bottom}; }
  bool Empty() const { return right <= left || bottom <= top; }
  bool Contains(TPoint p) const { return p.x >= left && p.x < right && p.y >= top && p.y < bottom; }
  TRect Inflated(int dx, int dy) const { return {left - dx, top - dy, right + dx, bottom + dy}; }
  TRect Offset(int dx, int dy) const { return {left + dx, top + dy, right + dx, bottom + dy}; }
  TRect Intersected(const TRect& o) const {
    TRect r{std::max(left, o.left), std::max(top, o.top), std::min(right, o.right), std::min(bottom, o.bottom)};
    return r.Empty() ? TRect{} : r;
  }
  TRect United(const TRect& o) const {
    if (Empty()) return o;
    if (o.Empty()) return *this;
    return {std::min(left, o.left), std::min(top, o.top), std::max(right, o.right), std::max(bottom, o.bottom)};
  }
  friend bool operator==(const TRect&, const TRect&) = default;
};

}  // namespace quillbox
