#include "platform/base/files.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <climits>
#include <cstring>
#include <filesystem>
#include <utility>

#include "platform/base/ansi.h"
#include "platform/base/code_pages.h"
#include "platform/base/collation.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "platform/base/unicode.h"

namespace quillbox {

// What the code page cannot hold is written "%uXXXX" inside the program: a
// character of its own, a byte of a damaged name (DCxx), a backslash that belongs
// to the name. The "%" of a name that looks so by itself is written the same way.
namespace {

constexpr size_t kEscapeLength = 6;

// The code of an escape at the start of `text`, or -1.
int EscapeAt(std::string_view text) {
  if (text.size() < kEscapeLength || text[0] != '%' || text[1] != 'u') return -1;
  int code = 0;
  for (const char c : text.substr(2, 4)) {
    const int digit = c >= '0' && c <= '9' ? c - '0' : c >= 'A' && c <= 'F' ? c - 'A' + 10 : -1;
    if (digit < 0) return -1;
    code = code * 16 + digit;
  }
  return code;
}

void AppendEscape(std::string& out, char16_t unit) { out += "%u" + IntToHex(unit, 4); }

}  // namespace

std::string NameFromSystem(std::string_view utf8) {
  std::string out;
  while (!utf8.empty()) {
    char32_t code_point = 0;
    const size_t length = DecodeUtf8(utf8, code_point);
    const std::string_view character = utf8.substr(0, std::max<size_t>(length, 1));
    if (length == 0) {
      AppendEscape(out, static_cast<char16_t>(0xDC00 + static_cast<unsigned char>(utf8[0])));
    } else if (utf8[0] == '\\' || EscapeAt(utf8) >= 0) {
      AppendEscape(out, static_cast<unsigned char>(utf8[0]));
    } else if (const std::string ansi = Utf8ToAnsi(character); AnsiToUtf8(ansi) == character) {
      out += ansi;
    } else {
      std::u16string units;
      AppendCodePoint(code_point, units);
      for (const char16_t unit : units) AppendEscape(out, unit);
    }
    utf8.remove_prefix(character.size());
  }
  return out;
}

namespace {

// UTF-8 with "/" between the parts, letter case still as written.
std::string PlainSystemName(std::string_view name) {
  std::string out;
  for (size_t i = 0; i < name.size(); ++i) {
    const int code = EscapeAt(name.substr(i));
    if (code <= 0 || code == '/') {
      out += name[i] == '\\' ? "/" : AnsiToUtf8(name.substr(i, 1));
      continue;
    }
    i += kEscapeLength - 1;
    const int low = IsHighSurrogate(code) ? EscapeAt(name.substr(i + 1)) : -1;
    if (IsLowSurrogate(low)) {
      AppendUtf8(JoinSurrogates(code, low), out);
      i += kEscapeLength;
    } else if (code >= 0xDC80 && code <= 0xDCFF) {
      out += static_cast<char>(code - 0xDC00);
    } else {
      AppendUtf8(static_cast<char32_t>(code), out);
    }
  }
  return out;
}

bool Exists(const std::string& path) {
  struct stat info;
  return stat(path.c_str(), &info) == 0 || lstat(path.c_str(), &info) == 0;
}

template <class Visit>
void ForEachEntry(const std::string& folder, const Visit& visit) {
  DIR* dir = opendir(folder.empty() ? "." : folder.c_str());
  if (!dir) return;
  while (const dirent* entry = readdir(dir))
    if (std::strcmp(entry->d_name, ".") != 0 && std::strcmp(entry->d_name, "..") != 0)
      visit(std::string(entry->d_name));
  closedir(dir);
}

// "S" and "s" are two studies when each has its table.
bool AreTwoStudies(const std::string& folder, const std::string& a, const std::string& b) {
  bool has_a = false, has_b = false;
  ForEachEntry(folder, [&](const std::string& entry) {
    if (AnsiLowerCase(ExtractFileExt(entry)) != ".dbf") return;
    has_a |= ChangeFileExt(entry, "") == a;
    has_b |= ChangeFileExt(entry, "") == b;
  });
  return has_a && has_b;
}

// A Mac writes the accents of names as letters of their own.
std::string JoinAccents(std::string_view utf8) {
  std::string out;
  char32_t last = 0;
  size_t last_at = 0;
  while (!utf8.empty()) {
    char32_t code_point = 0;
    const size_t length = std::max<size_t>(DecodeUtf8(utf8, code_point), 1);
    if (const char16_t joined = IsAccent(code_point) ? code_pages::Compose(last, code_point) : u'\0') {
      out.resize(last_at);
      AppendUtf8(last = joined, out);
    } else {
      last = code_point;
      last_at = out.size();
      out += utf8.substr(0, length);
    }
    utf8.remove_prefix(length);
  }
  return out;
}

// The entry of `folder` whose name differs in letter case only, or in how its accents are stored. Of several, one
// whose ending alone differs: "s.fpt" belongs to "s.dbf", and "S.FPT" to another table. Else the first by byte
// order, so that every run takes the same one. What belongs to another study is none.
std::string FindEntry(const std::string& folder, const std::string& name) {
  const auto plain = [](const std::string& entry) { return AnsiLowerCase(NameFromSystem(JoinAccents(entry))); };
  const std::string wanted = plain(name);
  const std::string stem = ChangeFileExt(name, "");
  std::string found;
  const auto rank = [&](const std::string& entry) {
    return std::make_pair(ChangeFileExt(entry, "") != stem, std::string_view(entry));
  };
  ForEachEntry(folder, [&](const std::string& entry) {
    if (entry.size() <= 4 * name.size() && plain(entry) == wanted && (found.empty() || rank(entry) < rank(found)))
      found = entry;
  });
  if (found.empty() || ChangeFileExt(found, "") == stem) return found;
  return AreTwoStudies(folder, stem, ChangeFileExt(found, "")) ? std::string() : found;
}

}  // namespace

std::string NameToSystem(std::string_view name) {
  const std::string plain = PlainSystemName(name);
  if (plain.empty() || Exists(plain)) return plain;
  std::string path;
  size_t at = 0;
  while (at < plain.size()) {
    const size_t end = std::min(plain.find('/', at), plain.size());
    const std::string part = plain.substr(at, end - at);
    if (!part.empty() && !Exists(path + part)) {
      const std::string entry = FindEntry(path, part);
      if (entry.empty()) return path + plain.substr(at);
      path += entry;
    } else {
      path += part;
    }
    if (end < plain.size()) path += '/';
    at = end + 1;
  }
  return path;
}

namespace {
size_t NameStart(std::string_view name) {
  const size_t separator = name.find_last_of("\\/");
  return separator == std::string_view::npos ? 0 : separator + 1;
}
}  // namespace

std::string ExtractFilePath(std::string_view name) { return std::string(name.substr(0, NameStart(name))); }

std::string ExtractFileDir(std::string_view name) {
  const size_t start = NameStart(name);
  return std::string(name.substr(0, start > 1 ? start - 1 : start));  // the root keeps its separator
}

std::string ExtractFileName(std::string_view name) { return std::string(name.substr(NameStart(name))); }

std::string FileNameFor(std::string_view title) {
  std::string name(title.substr(0, title.find('\r')));
  std::erase_if(name, [](char c) { return std::string_view("/\\:*?\"<>|").find(c) != std::string_view::npos; });
  return name;
}

std::string ExtractFileExt(std::string_view name) {
  name.remove_prefix(NameStart(name));
  const size_t dot = name.rfind('.');
  return dot == std::string_view::npos ? std::string() : std::string(name.substr(dot));
}

std::string ChangeFileExt(std::string_view name, std::string_view extension) {
  return std::string(name.substr(0, name.size() - ExtractFileExt(name).size())).append(extension);
}

std::string FileOfTable(std::string_view table, std::string_view extension) {
  const std::string own = ExtractFileExt(table);
  return ChangeFileExt(table, own == AnsiLowerCase(own) ? AnsiLowerCase(extension) : std::string(extension));
}

std::string JoinPath(std::string_view folder, std::string_view name) {
  while (!name.empty() && (name[0] == '\\' || name[0] == '/')) name.remove_prefix(1);
  std::string path(folder);
  if (!path.empty() && path.back() != '/' && path.back() != '\\') path += '/';
  return path.append(name);
}

std::string ExpandFileName(std::string_view name) {
  std::string plain(name);
  std::replace(plain.begin(), plain.end(), '\\', '/');
  if (!plain.starts_with('/')) {
    char current[PATH_MAX];
    plain = JoinPath(getcwd(current, sizeof current) ? NameFromSystem(current) : std::string("/"), plain);
  }
  return std::filesystem::path(plain).lexically_normal().string();
}

std::string RelativeTo(std::string_view folder, std::string_view name) {
  std::string base = ExpandFileName(folder);
  if (!base.ends_with('/')) base += '/';
  const std::string full = ExpandFileName(name);
  return full.starts_with(base) ? full.substr(base.size()) : std::string(name);
}

bool FileExists(std::string_view name) {
  struct stat info;
  return !name.empty() && stat(NameToSystem(name).c_str(), &info) == 0 && !S_ISDIR(info.st_mode);
}

bool DirectoryExists(std::string_view name) {
  struct stat info;
  return !name.empty() && stat(NameToSystem(name).c_str(), &info) == 0 && S_ISDIR(info.st_mode);
}

bool FileIsWritable(std::string_view name) {
  if (FileExists(name)) return access(NameToSystem(name).c_str(), W_OK) == 0;
  if (DirectoryExists(name) || ExtractFileName(name).empty()) return false;
  const std::string folder = ExtractFileDir(name);
  return access(folder.empty() ? "." : NameToSystem(folder).c_str(), W_OK | X_OK) == 0;
}

std::int64_t FileSize(std::string_view name) {
  struct stat info;
  return stat(NameToSystem(name).c_str(), &info) == 0 ? info.st_size : -1;
}

bool DeleteFile(std::string_view name) { return FileExists(name) && unlink(NameToSystem(name).c_str()) == 0; }

bool RenameFile(std::string_view from, std::string_view to) {
  const std::string source = NameToSystem(from);
  std::string target = NameToSystem(to);
  if (target == source)
    target = JoinPath(source.substr(0, NameStart(source)), PlainSystemName(ExtractFileName(to)));
  return renameat2(AT_FDCWD, source.c_str(), AT_FDCWD, target.c_str(), RENAME_NOREPLACE) == 0 ||
         ((errno == EINVAL || errno == ENOSYS) && !Exists(target) && rename(source.c_str(), target.c_str()) == 0);
}

bool IsLink(std::string_view name) {
  struct stat info;
  return lstat(NameToSystem(name).c_str(), &info) == 0 && S_ISLNK(info.st_mode);
}

std::string RealPathOf(int open_file) {
  constexpr std::string_view kReplaced = " (deleted)";  // since it was opened
  std::error_code error;
  const std::string place = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(open_file), error);
  return place.ends_with(kReplaced) ? place.substr(0, place.size() - kReplaced.size()) : place;
}

std::string RealPath(std::string_view name) {
  const int file = open(NameToSystem(name).c_str(), O_PATH | O_CLOEXEC);
  const std::string place = RealPathOf(file);
  if (file >= 0) close(file);
  if (!place.empty()) return place;
  std::error_code error;
  std::filesystem::path path = std::filesystem::absolute(NameToSystem(name), error);
  constexpr int kMostLinks = 40;  // as many as the system follows
  for (int i = 0; i < kMostLinks && std::filesystem::is_symlink(path, error); ++i)
    path = path.parent_path() / std::filesystem::read_symlink(path, error);
  const std::filesystem::path real = std::filesystem::weakly_canonical(path, error);
  return (error ? path : real).string();
}

bool ForceDirectories(std::string_view folder) {
  std::error_code error;
  std::filesystem::create_directories(NameToSystem(folder), error);
  return DirectoryExists(folder);
}

std::vector<std::string> FindFiles(std::string_view folder, std::string_view mask) {
  if (mask == "*.*") mask = "*";
  std::vector<std::string> names;
  const std::string path = NameToSystem(folder);
  ForEachEntry(path, [&](const std::string& entry) {
    const std::string name = NameFromSystem(entry);
    struct stat info;
    if (MatchesWildcards(AnsiLowerCase(mask), AnsiLowerCase(name)) &&
        stat(JoinPath(path, entry).c_str(), &info) == 0 && !S_ISDIR(info.st_mode))
      names.push_back(name);
  });
  std::sort(names.begin(), names.end(), [](const std::string& a, const std::string& b) {
    const int order = AnsiCompareText(a, b);
    return order != 0 ? order < 0 : a < b;
  });
  return names;
}

std::string ReadFile(std::string_view name) {
  TFileStream file{std::string(name), FileMode::Read};
  // Not beyond its size: the system's own endless files have none.
  std::string contents(static_cast<size_t>(file.GetSize()), '\0');
  contents.resize(static_cast<size_t>(file.Read(contents.data(), file.GetSize())));
  return contents;
}

std::string ReadSmallFile(std::string_view name) {
  constexpr int kMostMegabytes = 32;
  if (FileSize(name) > std::int64_t{kMostMegabytes} << 20)
    throw EFOpenError(Format("Cannot open file \"%s\". It is larger than %d MB, too large for its kind.",
                             {name, kMostMegabytes}));
  return ReadFile(name);
}

}  // namespace quillbox
