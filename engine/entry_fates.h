#pragma once

#include <string>
#include <vector>

namespace quillbox {

class Engine;

// What becomes of an entry of the dictionary or the exclusion list in a count.
enum class Fate {
  Counts,            // it stands in the texts; on the exclusion list, it leaves something out
  InNoText,          // where it would count
  Excluded,          // by an entry of the exclusion list, as the word or phrase itself or as the first word of it
  CategoryExcluded,  // by one that has the name of its category
  Replaced,          // another entry is found in its place, and counts for something else
  NoWord,            // no text can hold it as it is written
};
struct EntryFate {
  std::string entry;
  Fate fate = Fate::Counts;
  std::string by;  // the other entry, or the other word
};

// Whether the texts of this count hold the words of an entry, together or apart.
bool TextsHold(const std::string& entry, const Engine& counted);

// The dictionary's entries that count in this count, and would count less if these words were excluded too.
std::vector<std::string> EntriesLostTo(const std::vector<std::string>& words, const Engine& counted);

}  // namespace quillbox
