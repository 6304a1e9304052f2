#pragma once

#include <functional>
#include <string_view>

namespace quillbox {

// For a file that the program lays unasked beside one of the user's, such as a backup: when `save`
// has made it anew, whoever may read or write `model` may do so with this file too. Colleagues
// in one folder would shut each other out otherwise.
void SharedSave(std::string_view name, std::string_view model, const std::function<void()>& save);

}  // namespace quillbox
