#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace quillbox {

// A piece that an edit left alone, by its places in the two texts.
struct CommonRun {
  std::size_t before, after, length;
};

// What an editor knows about the text that it gives back: from which texts it has pieces, also moved and
// doubled ones.
struct TextSource {
  std::string stored;  // as it lay in the file
  std::vector<CommonRun> pieces;
};
using TextOrigins = std::vector<TextSource>;

// What the shortest edit from one text to the other leaves, from left to right. None when
// thousands of characters differ, and not in one place only.
std::optional<std::vector<CommonRun>> FindCommonRuns(std::string_view before, std::string_view after);

}  // namespace quillbox
