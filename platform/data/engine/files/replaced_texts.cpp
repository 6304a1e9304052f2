#include "platform/data/engine/files/replaced_texts.h"

#include <algorithm>

#include "platform/data/engine/engine_error.h"

namespace quillbox {

namespace {

// In a damaged file a text may claim to reach anywhere.
std::uint64_t BlockBehind(MemoFile& memos, std::uint32_t block) {
  try {
    return memos.BlockBehindText(block);
  } catch (const EngineError&) {
    return UINT64_MAX;
  }
}

}  // namespace

void ReplacedTexts::BeginLook(MemoFile& memos) {
  std::ranges::sort(texts_, {}, &Text::block);
  const auto same = [](const Text& a, const Text& b) { return a.block == b.block; };
  texts_.erase(std::unique(texts_.begin(), texts_.end(), same), texts_.end());
  for (Text& text : texts_) text = {text.block, BlockBehind(memos, text.block)};
}

void ReplacedTexts::Named(std::uint32_t block) {
  const auto next = std::ranges::upper_bound(texts_, block, {}, &Text::block);
  if (next != texts_.end()) next->neighbour = std::max(next->neighbour, block);
  if (next != texts_.begin() && block < std::prev(next)->behind) std::prev(next)->kept = true;
}

void ReplacedTexts::Erase(MemoFile& memos) {
  std::uint32_t neighbour = 0;
  for (const Text& text : texts_) {
    neighbour = std::max(neighbour, text.neighbour);
    const bool reached = neighbour > 0 && BlockBehind(memos, neighbour) > text.block;
    if (!text.kept && !reached && text.behind != UINT64_MAX) memos.Erase(text.block);
  }
  texts_.clear();
}

}  // namespace quillbox
