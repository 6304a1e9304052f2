#pragma once

#include <string>

#include "platform/ui/pictures.h"

// Small drawings as text: one line a row, "." for white, "#" for anything else.
namespace quillbox {

inline std::string Art(const TBitmap& bitmap) {
  std::string art;
  for (int y = 0; y < bitmap.GetHeight(); ++y) {
    for (int x = 0; x < bitmap.GetWidth(); ++x) art += (bitmap.ScanLine(y)[x] & 0xFFFFFF) == 0xFFFFFF ? '.' : '#';
    art += '\n';
  }
  return art;
}

inline bool SamePixels(const TBitmap& a, const TBitmap& b) {
  if (a.GetWidth() != b.GetWidth() || a.GetHeight() != b.GetHeight()) return false;
  for (int y = 0; y < a.GetHeight(); ++y)
    for (int x = 0; x < a.GetWidth(); ++x)
      if ((a.ScanLine(y)[x] ^ b.ScanLine(y)[x]) & 0xFFFFFF) return false;
  return true;
}

}  // namespace quillbox
