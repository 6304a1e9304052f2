#include "controls/el/buttons/glyph_cache.h"

#include <algorithm>

namespace quillbox::el {

int TElGlyphList::AddMasked(const TBitmap& image, TColor mask) {
  const int index = static_cast<int>(std::find(used_.begin(), used_.end(), false) - used_.begin());
  if (index == images_.Count()) {
    images_.Add(image, mask);
    used_.push_back(true);
  } else {
    images_.Replace(index, image, mask);
    used_[index] = true;
  }
  ++count_;
  return index;
}

void TElGlyphList::FreeIndex(int index) {
  if (index < 0 || index >= images_.Count() || !used_[index]) return;
  used_[index] = false;
  --count_;
}

TElGlyphList& TElGlyphCache::GetList(int width, int height) {
  for (const auto& list : lists_)
    if (list->Images().GetWidth() == width && list->Images().GetHeight() == height) return *list;
  return *lists_.emplace_back(std::make_unique<TElGlyphList>(width, height));
}

void TElGlyphCache::ReturnList(const TElGlyphList* list) {
  std::erase_if(lists_, [list](const auto& own) { return own.get() == list && own->Count() == 0; });
}

std::shared_ptr<TElGlyphCache> GlyphCache() {
  static std::weak_ptr<TElGlyphCache> shared;
  std::shared_ptr<TElGlyphCache> cache = shared.lock();
  if (!cache) shared = cache = std::make_shared<TElGlyphCache>();
  return cache;
}

}  // namespace quillbox::el
