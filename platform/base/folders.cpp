#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <filesystem>

#include "platform/base/collation.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"

namespace quillbox {
namespace {

FolderSettings& Chosen() {
  static FolderSettings settings;
  return settings;
}

std::string Environment(const char* name) {
  const char* value = std::getenv(name);
  return value ? NameFromSystem(value) : std::string();
}

std::string HomeFolder() {
  const std::string home = Environment("HOME");
  return home.empty() ? "/tmp" : home;
}

// A folder of the desktop's rules; a relative value there counts as none.
std::string DesktopFolder(const char* variable, const char* under_home) {
  const std::string folder = Environment(variable);
  return folder.starts_with('/') ? folder : JoinPath(HomeFolder(), under_home);
}

std::string Made(const std::string& folder) {
  ForceDirectories(folder);
  return folder;
}

class PrivateTempFolder {
 public:
  // The system may clear it away during a long session. Then it is made anew, as private as before.
  const std::string& Path() {
    struct stat info;
    if (path_.empty() || lstat(NameToSystem(path_).c_str(), &info) != 0 || !S_ISDIR(info.st_mode) ||
        info.st_uid != geteuid())
      Make();
    return path_;
  }
  ~PrivateTempFolder() {
    std::error_code error;
    if (!path_.empty() && getpid() == owner_) std::filesystem::remove_all(NameToSystem(path_), error);
  }

 private:
  void Make() {
    std::string base = Environment("TMPDIR");
    if (!DirectoryExists(base)) base = "/tmp";
    std::string name = RealPath(base) + "/quillbox-XXXXXX";
    if (!mkdtemp(name.data()))
      throw EFCreateError("Cannot create a folder for temporary files in \"" + base + "\"");
    path_ = NameFromSystem(name);
  }
  std::string path_;
  pid_t owner_ = getpid();
};

}  // namespace

void SetFolders(const FolderSettings& folders) { Chosen() = folders; }

std::string ProgramFolder() {
  if (!Chosen().program.empty()) return Made(Chosen().program);
  return Made(JoinPath(DesktopFolder("XDG_DATA_HOME", ".local/share"), "quillbox"));
}

std::string SettingsFolder() {
  if (!Chosen().settings.empty()) return Made(Chosen().settings);
  return Made(JoinPath(DesktopFolder("XDG_CONFIG_HOME", ".config"), "quillbox"));
}

std::string ResourceFolder() {
  if (!Chosen().resources.empty()) return Chosen().resources;
  const std::string given = Environment("QUILLBOX_RESOURCES");
  if (!given.empty()) return given;
  char program[PATH_MAX];
  const ssize_t length = readlink("/proc/self/exe", program, sizeof program);
  if (length > 0) {
    const std::string home = ExtractFileDir(NameFromSystem({program, static_cast<size_t>(length)}));
    const std::string built = JoinPath(home, "resources");
    if (DirectoryExists(built)) return built;
    const std::string installed = JoinPath(ExtractFileDir(home), "share/quillbox");  // beside bin/
    if (DirectoryExists(installed)) return installed;
  }
  return "/usr/share/quillbox";
}

std::string ResourceFile(std::string_view relative) {
  std::string name(relative);
  std::replace(name.begin(), name.end(), '\\', '/');  // it is shown to the user
  const std::string own = JoinPath(ProgramFolder(), name);
  if (FileExists(own)) return own;
  const std::string installed = JoinPath(ResourceFolder(), name);
  return FileExists(installed) ? installed : own;
}

std::vector<std::string> FindResources(std::string_view folder, std::string_view mask) {
  std::vector<std::string> names = FindFiles(JoinPath(ProgramFolder(), folder), mask);
  for (std::string& name : FindFiles(JoinPath(ResourceFolder(), folder), mask)) {
    if (std::none_of(names.begin(), names.end(), [&](const std::string& own) { return AnsiSameText(own, name); }))
      names.push_back(std::move(name));
  }
  std::sort(names.begin(), names.end(),
            [](const std::string& a, const std::string& b) { return AnsiCompareText(a, b) < 0; });
  return names;
}

std::string TempFolder() {
  static PrivateTempFolder folder;
  return folder.Path();
}

std::string TempFileName(std::string_view prefix, std::string_view extension) {
  static int next = 0;
  std::string name;
  do {
    name = JoinPath(TempFolder(), std::string(prefix) + std::to_string(++next)).append(extension);
  } while (FileExists(name) || DirectoryExists(name));
  return name;
}

std::string DocumentsFolder() {
  const std::string home = HomeFolder();
  const std::string list = JoinPath(DesktopFolder("XDG_CONFIG_HOME", ".config"), "user-dirs.dirs");
  if (FileExists(list)) {
    const std::string text = ReadFile(list);
    constexpr std::string_view kKey = "XDG_DOCUMENTS_DIR=\"";
    const size_t at = text.starts_with(kKey) ? 0 : text.find(std::string("\n").append(kKey));
    if (at != std::string::npos) {
      const size_t start = text.find('"', at) + 1;
      std::string folder = text.substr(start, text.find('"', start) - start);
      if (folder.starts_with("$HOME"))
        folder = JoinPath(home, NameFromSystem(folder.substr(5)));
      else
        folder = NameFromSystem(folder);
      if (DirectoryExists(folder)) return folder;
    }
  }
  const std::string usual = JoinPath(home, "Documents");
  return DirectoryExists(usual) ? usual : home;
}

}  // namespace quillbox
