#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace quillbox {

// For a file that the program lays unasked beside one of the user's, such as a backup: when `save`
// has made it anew, whoever may read or write `model` may do so with this file too. Colleagues
// in one folder would shut each other out otherwise.
void SharedSave(std::string_view name, std::string_view model, const std::function<void()>& save);

// For a file that must replace none: "pets kept.CAT", or "pets kept 2.CAT" where that is taken.
std::string UnusedName(const std::string& first);

// Saves in the first of these places that can be written; raises what is wrong with the last.
void SaveInFirst(const std::vector<std::string>& places, const std::function<void(const std::string& place)>& save);

// For work that nobody can be asked about any more: puts it into a new file beside `model`, or into the
// program's own folder when that one cannot be written. Returns the file's name.
std::string KeepBeside(const std::string& model, const std::string& name, std::string_view text);

}  // namespace quillbox
