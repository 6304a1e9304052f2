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

// What an editor knows about the text that it gives back.
struct TextOrigins {
  std::string stored;             // the bytes in the file whose text was edited
  std::vector<CommonRun> pieces;  // of that text, in the order of the new one: also moved and doubled ones
};

// What the shortest edit from one text to the other leaves, from left to right. None when
// thousands of characters differ, and not in one place only.
std::optional<std::vector<CommonRun>> FindCommonRuns(std::string_view before, std::string_view after);

}  // namespace quillbox
