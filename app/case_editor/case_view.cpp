#include "app/case_editor/case_view.h"

#include <algorithm>

#include "engine/tokenizer.h"
#include "platform/base/ansi.h"

namespace quillbox {

std::optional<std::pair<int, int>> FindAsCounted(const std::string& text, const std::string& wanted, int from) {
  const std::string searched = SearchForm(text), sought = SearchForm(wanted);
  std::vector<int> places;  // in the text, which has soft hyphens between them
  for (int i = 0; i < std::ssize(text); ++i)
    if (text[i] != kSoftHyphen) places.push_back(i);
  size_t found = searched.find(sought, std::lower_bound(places.begin(), places.end(), from) - places.begin());
  if (found == searched.npos) found = searched.find(sought);
  if (sought.empty() || found == searched.npos) return std::nullopt;
  return std::pair(places[found], places[found + sought.size() - 1] + 1);
}

}  // namespace quillbox
