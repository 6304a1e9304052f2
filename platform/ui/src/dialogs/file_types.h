#pragma once

#include <string>
#include <vector>

namespace quillbox {

// An entry of a dialog's filter: "Dictionaries (*.cat)|*.cat;*.dic".
struct FilterEntry {
  std::string label;                  // without its patterns
  std::vector<std::string> patterns;  // "*.cat", "*.dic"
  std::vector<std::string> endings;   // ".cat", ".dic"; none where any file may be chosen
};
std::vector<FilterEntry> FilterEntries(const std::string& filter);

struct TypedFile {
  std::string name;
  size_t type;  // its place in the list
};

// The one rule for the name and the type of a saved file. An ending that belongs to a type
// chooses it. Any other dot is a part of the name ("wave 1.2"), and the type that is chosen adds
// its ending. Where any file may be chosen, every ending stands, and `default_ending` (".cat")
// is added to a name that has none.
TypedFile FileToSave(const std::string& typed, const std::vector<FilterEntry>& types, size_t chosen,
                     const std::string& default_ending);

// The name after another type was chosen: an ending that belongs to a type gives way to the new one's.
std::string FollowType(const std::string& typed, const std::vector<FilterEntry>& types, size_t chosen);

}  // namespace quillbox
