#include "controls/memo/editing/text_pieces.h"

#include <gtest/gtest.h>

#include <random>

namespace quillbox::memo {
namespace {

// The place of every character in the text that was loaded.
std::vector<int> PlacesOf(const std::vector<TextPiece>& pieces) {
  std::vector<int> places;
  for (const TextPiece& piece : pieces)
    for (int i = 0; i < piece.length; ++i)
      places.push_back(piece.from == TextPiece::kWritten ? TextPiece::kWritten : piece.from + i);
  return places;
}

}  // namespace

// Against a plain list of characters: with a wrong place, another letter would be saved.
TEST(PieceList, KnowsWhereEachCharacterComesFrom) {
  std::mt19937 random(11);
  const auto any = [&](size_t most) { return static_cast<int>(random() % (most + 1)); };
  for (int length = 0; length <= 40; length += 5) {
    PieceList list;
    list.Loaded(length);
    std::vector<int> model = PlacesOf(list.All());
    std::vector<TextPiece> copied;
    for (int step = 0; step < 300; ++step) {
      const int from = any(model.size()), to = from + any(std::min<size_t>(model.size() - from, 6));
      if (step % 3 == 0) copied = list.Range(from, to);
      const std::vector<TextPiece> pasted = step % 2 ? copied : std::vector<TextPiece>();
      const std::vector<int> fresh = pasted.empty() ? std::vector(any(4), TextPiece::kWritten) : PlacesOf(pasted);
      list.Replace(from, to, static_cast<int>(fresh.size()), pasted);
      model.erase(model.begin() + from, model.begin() + to);
      model.insert(model.begin() + from, fresh.begin(), fresh.end());
      ASSERT_EQ(PlacesOf(list.All()), model) << step;
      ASSERT_EQ(PlacesOf(list.Range(from, to)), std::vector(model.begin() + std::min<size_t>(from, model.size()),
                                                            model.begin() + std::min<size_t>(to, model.size())));
    }
    const std::vector<TextPiece> all = list.All();
    for (size_t i = 1; i < all.size(); ++i) {
      const bool written = all[i - 1].from == TextPiece::kWritten;
      EXPECT_NE(all[i].from, written ? TextPiece::kWritten : all[i - 1].from + all[i - 1].length) << "one piece";
    }
  }
}

}  // namespace quillbox::memo
