#include "engine/passages.h"

#include <algorithm>

#include "platform/base/text_tools.h"

namespace quillbox {

std::span<const Stretch> Passages::LeftOutIn(std::size_t from, std::size_t to) const {
  const auto first = std::partition_point(left_out.begin(), left_out.end(),
                                          [from](const Stretch& stretch) { return stretch.end <= from; });
  const auto last =
      std::partition_point(first, left_out.end(), [to](const Stretch& stretch) { return stretch.begin < to; });
  return {first, last};
}

std::string ShownPart(const Passages& passages, std::size_t from, std::size_t to) {
  constexpr std::string_view kSign = "[...]", kBlanks = " \t\r\n\xA0\xB6";  // also the paragraph marks of contexts
  const std::string_view text = passages.text;
  to = std::min(to, text.size());
  std::string shown;
  std::size_t behind_sign = shown.npos;
  for (const Stretch& stretch : passages.LeftOutIn(from, to)) {
    const std::size_t start = std::max(stretch.begin, from);
    const std::string_view hidden = Trimmed(text.substr(start, std::min(stretch.end, to) - start), kBlanks);
    if (hidden.empty()) continue;
    const auto begin = static_cast<std::size_t>(hidden.data() - text.data());
    shown += text.substr(from, begin - from);
    from = begin + hidden.size();
    if (behind_sign != shown.npos && shown.find_first_not_of(kBlanks, behind_sign) == shown.npos) {
      shown.resize(behind_sign);  // one sign for all that lies between two words
    } else {
      if (begin > 0 && !IsBlankChar(text[begin - 1])) shown += ' ';
      shown += kSign;
      behind_sign = shown.size();
    }
    if (from < text.size() && !IsBlankChar(text[from])) shown += ' ';
  }
  return shown += text.substr(from, to - from);
}

}  // namespace quillbox
