#include "platform/ui/src/dialogs/file_types.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"

namespace quillbox {
namespace {

std::vector<std::string> SplitAt(const std::string& text, char separator) {
  std::vector<std::string> parts;
  for (size_t start = 0; start <= text.size();) {
    const size_t end = std::min(text.find(separator, start), text.size());
    if (end > start) parts.push_back(text.substr(start, end - start));
    start = end + 1;
  }
  return parts;
}

bool BelongsTo(const std::string& ending, const FilterEntry& type) {
  return std::any_of(type.endings.begin(), type.endings.end(),
                     [&](const std::string& own) { return AnsiSameText(own, ending); });
}

// ".csv", but not the ".2" of "wave 1.2" nor the ". Smith" of "Dr. Smith".
bool LooksLikeEnding(const std::string& ending) {
  return ending.size() > 1 && IsCharAlpha(ending[1]) && ending.find(' ') == ending.npos;
}

}  // namespace

std::vector<FilterEntry> FilterEntries(const std::string& filter) {
  std::vector<FilterEntry> types;
  const std::vector<std::string> parts = SplitAt(filter, '|');
  for (size_t i = 0; i + 1 < parts.size(); i += 2) {
    FilterEntry type{parts[i].substr(0, parts[i].find(" (")), SplitAt(parts[i + 1], ';'), {}};
    for (std::string& pattern : type.patterns) {
      if (pattern == "*.*") pattern = "*";
      if (pattern.starts_with("*.")) type.endings.push_back(pattern.substr(1));
    }
    if (type.endings.size() < type.patterns.size()) type.endings.clear();
    types.push_back(std::move(type));
  }
  return types;
}

TypedFile FileToSave(const std::string& typed, const std::vector<FilterEntry>& types, size_t chosen,
                     const std::string& default_ending) {
  const std::string ending = ExtractFileExt(typed);
  if (chosen < types.size() && BelongsTo(ending, types[chosen])) return {typed, chosen};
  for (size_t type = 0; type < types.size(); ++type)
    if (BelongsTo(ending, types[type])) return {typed, type};

  const bool any_file = chosen >= types.size() || types[chosen].endings.empty();
  const std::string added = any_file ? default_ending : types[chosen].endings.front();
  if (any_file && (LooksLikeEnding(ending) || added.empty())) return {typed, chosen};
  return {typed + added.substr(typed.ends_with('.') ? 1 : 0), chosen};
}

std::string FollowType(const std::string& typed, const std::vector<FilterEntry>& types, size_t chosen) {
  const std::string ending = ExtractFileExt(typed);
  if (chosen >= types.size() || types[chosen].endings.empty() || BelongsTo(ending, types[chosen])) return typed;
  const bool known =
      std::any_of(types.begin(), types.end(), [&](const FilterEntry& type) { return BelongsTo(ending, type); });
  return known ? ChangeFileExt(typed, types[chosen].endings.front()) : typed;
}

}  // namespace quillbox
