#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "platform/ui/grids.h"

namespace quillbox {
namespace {

// The same operations on plain vectors say what must come out.
TEST(AxisSizes, AgreesWithPlainSums) {
  std::mt19937 random(7);
  const auto any = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
  for (const int gap : {0, 1}) {
    AxisSizes sizes;
    sizes.SetDefault(20);
    sizes.SetGap(gap);
    sizes.SetCount(50);
    std::vector<int> plain(50, 20);
    int usual = 20;
    for (int step = 0; step < 3000; ++step) {
      const int count = static_cast<int>(plain.size()), at = any(count), other = any(count);
      switch (any(8)) {
        case 0:
          sizes.Insert(at, 3);
          plain.insert(plain.begin() + at, 3, usual);
          break;
        case 1:
          if (count > 20) {
            sizes.Remove(at, 1);
            plain.erase(plain.begin() + at);
          }
          break;
        case 2: {
          sizes.Move(at, other);
          const int size = plain[static_cast<size_t>(at)];
          plain.erase(plain.begin() + at);
          plain.insert(plain.begin() + other, size);
          break;
        }
        case 3:
          sizes.Swap(at, other);
          std::swap(plain[static_cast<size_t>(at)], plain[static_cast<size_t>(other)]);
          break;
        case 4:
          if (step % 40 == 0) {
            sizes.SetCount(30);
            plain.resize(30, usual);
          }
          break;
        default: {
          const int size = any(4) == 0 ? 0 : any(60);
          sizes.SetSize(at, size);
          plain[static_cast<size_t>(at)] = size;
        }
      }
      std::int64_t start = 0;
      for (size_t i = 0; i < plain.size(); ++i) {
        ASSERT_EQ(sizes.Start(static_cast<int>(i)), start) << "step " << step << " item " << i;
        const int extent = plain[i] + gap;
        if (extent > 0) {
          ASSERT_EQ(sizes.IndexAt(start), static_cast<int>(i)) << "step " << step;
          ASSERT_EQ(sizes.IndexAt(start + extent - 1), static_cast<int>(i)) << "step " << step;
        }
        start += extent;
      }
      ASSERT_EQ(sizes.IndexAt(start), static_cast<int>(plain.size()));
      usual = sizes.GetDefault();
    }
  }
}

TEST(GapList, AgreesWithAVector) {
  std::mt19937 random(3);
  GapList<int> list;
  std::vector<int> plain;
  int next = 0;
  for (int step = 0; step < 5000; ++step) {
    const int at = static_cast<int>(random() % (plain.size() + 1));
    const int count = static_cast<int>(random() % 4);
    if (random() % 2 == 0) {
      std::vector<std::unique_ptr<int>> items;
      for (int i = 0; i < count; ++i) items.push_back(std::make_unique<int>(next + i));
      list.Insert(at, std::move(items));
      for (int i = 0; i < count; ++i) plain.insert(plain.begin() + at + i, next + i);
      next += count;
    } else {
      const int taken = std::min(count, static_cast<int>(plain.size()) - at);
      const auto items = list.Take(at, taken);
      for (int i = 0; i < taken; ++i) ASSERT_EQ(*items[static_cast<size_t>(i)], plain[static_cast<size_t>(at + i)]);
      plain.erase(plain.begin() + at, plain.begin() + at + taken);
    }
    ASSERT_EQ(list.Count(), static_cast<int>(plain.size()));
    for (size_t i = 0; i < plain.size(); ++i) ASSERT_EQ(*list[static_cast<int>(i)], plain[i]) << "step " << step;
  }
}

}  // namespace
}  // namespace quillbox
