#pragma once

#include <memory>
#include <vector>

#include "platform/ui/pictures.h"

namespace quillbox::el {

// Pictures of one size, whose places are handed out and taken back.
class TElGlyphList {
 public:
  TElGlyphList(int width, int height) : images_(nullptr, width, height) {}
  int AddMasked(const TBitmap& image, TColor mask);  // clDefault: its bottom left pixel; clNone: none
  void FreeIndex(int index);
  int Count() const { return count_; }  // of the places in use
  const TImageList& Images() const { return images_; }

 private:
  TImageList images_;
  std::vector<bool> used_;
  int count_ = 0;
};

// One list for each size.
class TElGlyphCache {
 public:
  TElGlyphList& GetList(int width, int height);
  void ReturnList(const TElGlyphList* list);  // it goes when nobody has a place in it
  bool Empty() const { return lists_.empty(); }

 private:
  std::vector<std::unique_ptr<TElGlyphList>> lists_;
};

// That of all buttons; it lives as long as one of them holds it.
std::shared_ptr<TElGlyphCache> GlyphCache();

}  // namespace quillbox::el
