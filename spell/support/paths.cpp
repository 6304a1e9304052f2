#include "spell/support/paths.h"

#include <pwd.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>

#include "platform/base/files.h"

namespace quillbox::spelling {
namespace {

bool IsDelimiter(char c) { return c == '\\' || c == '/'; }

// It becomes part of file names, so it must not lead into another folder.
std::string UserName() {
  const passwd* user = getpwuid(getuid());
  std::string name = user && user->pw_name ? NameFromSystem(user->pw_name) : std::string();
  std::replace_if(name.begin(), name.end(), IsDelimiter, '_');
  return name.empty() ? "default" : name;
}

std::string WithEnvironment(std::string text) {
  for (size_t open = text.find('%'); open != text.npos;) {
    const size_t close = text.find('%', open + 1);
    if (close == text.npos) break;
    const char* value = std::getenv(text.substr(open + 1, close - open - 1).c_str());
    if (!value) {
      open = close;
      continue;
    }
    const std::string expanded = NameFromSystem(value);
    text.replace(open, close - open + 1, expanded);
    open = text.find('%', open + expanded.size());
  }
  return text;
}

}  // namespace

std::string ReplaceFirst(std::string_view pattern, std::string_view replacement, std::string text) {
  if (const size_t at = text.find(pattern); at != text.npos) text.replace(at, pattern.size(), replacement);
  return text;
}

std::string ExpandPathMacros(const std::string& text) {
  using Value = std::string (*)();
  const std::pair<std::string_view, Value> macros[] = {
      {"%AppDir%", [] { return ExcludeTrailingDelimiter(ProgramFolder()); }},
      {"%AppName%", [] { return std::string("Quillbox"); }},
      {"%UserName%", UserName},
      {"%AppData%", [] { return GetSpecialFolder(SpecialFolder::ApplicationData); }},
      {"%MyDocuments%", [] { return GetSpecialFolder(SpecialFolder::Documents); }}};
  std::string result = text;
  for (const auto& [name, value] : macros)
    if (text.find(name) != text.npos) result = ReplaceFirst(name, value(), std::move(result));
  return WithEnvironment(std::move(result));
}

std::string GetSpecialFolder(SpecialFolder folder) {
  return ExcludeTrailingDelimiter(folder == SpecialFolder::Documents ? DocumentsFolder() : SettingsFolder());
}

void ForceFolders(const std::string& path) { ForceDirectories(path); }

bool CanCreateFile(const std::string& name) { return FileIsWritable(name); }

std::string ExcludeTrailingDelimiter(std::string path) {
  if (!path.empty() && IsDelimiter(path.back())) path.pop_back();
  return path;
}

bool HasFolder(std::string_view name) { return std::any_of(name.begin(), name.end(), IsDelimiter); }

}  // namespace quillbox::spelling
