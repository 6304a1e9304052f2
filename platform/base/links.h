#pragma once

#include <string>
#include <string_view>

namespace quillbox {

// A folder may come from somebody else, with symbolic links to any file of the user's in it.

// Hidden files below it are no part of a folder: it may be the user's home.
bool IsWithin(std::string_view real_path, std::string_view folder);

// Is it a link to something that is not in its folder? To save under such a name replaces the link.
bool LeadsOut(std::string_view name);

// The same file by a name without links: to save where they lead, once the user knows of it.
std::string NameBehindLinks(std::string_view name);

}  // namespace quillbox
