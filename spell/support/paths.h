#pragma once

#include <string>
#include <string_view>

namespace quillbox::spelling {

inline std::string GetSpellVersion() { return "3.2.2 Pro"; }

std::string ReplaceFirst(std::string_view pattern, std::string_view replacement, std::string text);

// Replaces the first %AppDir% (the program's writable folder), %AppName%, %UserName%, %AppData% and
// %MyDocuments%, and then environment variables written as %NAME%.
std::string ExpandPathMacros(const std::string& text);

enum class SpecialFolder { Documents, ApplicationData };
std::string GetSpecialFolder(SpecialFolder folder);
void ForceFolders(const std::string& path);   // a failure shows when something is saved there
bool CanCreateFile(const std::string& name);  // touches nothing
std::string ExcludeTrailingDelimiter(std::string path);
bool HasFolder(std::string_view name);

}  // namespace quillbox::spelling
