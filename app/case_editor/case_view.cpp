#include "app/case_editor/case_view.h"

#include <algorithm>

#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/collation.h"

namespace quillbox {
namespace {

std::string Folded(const std::string& text) {
  std::string folded = AnsiUpperCase(AnsiLowerCase(text));
  std::replace_if(folded.begin(), folded.end(), IsApostrophe, '\'');
  return folded;
}

}  // namespace

std::optional<std::pair<int, int>> FindAsCounted(const std::string& text, const std::string& wanted, int from) {
  const std::string all = Folded(text);
  const std::string sought = Folded(PlainSpelling(wanted));
  std::string searched;
  std::vector<int> places;  // in the text
  for (int i = 0; i < std::ssize(all); ++i) {
    if (all[i] == kSoftHyphen) continue;
    searched += all[i];
    places.push_back(i);
  }
  size_t found = searched.find(sought, std::lower_bound(places.begin(), places.end(), from) - places.begin());
  if (found == searched.npos) found = searched.find(sought);
  if (sought.empty() || found == searched.npos) return std::nullopt;
  return std::pair(places[found], places[found + sought.size() - 1] + 1);
}

}  // namespace quillbox
