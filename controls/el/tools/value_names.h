#pragma once

#include <string>
#include <vector>

// Of published properties' values.
namespace quillbox::el {

inline std::vector<std::string> FontStyleNames() { return {"fsBold", "fsItalic", "fsUnderline", "fsStrikeOut"}; }
inline std::vector<std::string> AlignmentNames() { return {"taLeftJustify", "taRightJustify", "taCenter"}; }

}  // namespace quillbox::el
