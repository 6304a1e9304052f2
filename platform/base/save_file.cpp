#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <climits>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/links.h"
#include "platform/base/numbers.h"
#include "platform/base/shared_save.h"

namespace quillbox {
namespace {

// Gathers small writes; writers of text add a few bytes at a time.
class SaveStream : public TFileStream {
 public:
  using TFileStream::TFileStream;
  std::int64_t Write(const void* data, std::int64_t count) override {
    if (static_cast<std::int64_t>(buffer_.size()) + count > kBufferSize) Flush();
    if (count > kBufferSize) {
      WriteNow(data, count);
      return count;
    }
    buffer_.append(static_cast<const char*>(data), static_cast<size_t>(count));
    return count;
  }
  std::int64_t Read(void* data, std::int64_t count) override {
    Flush();
    return TFileStream::Read(data, count);
  }
  std::int64_t Seek(std::int64_t offset, SeekFrom from) override {
    Flush();
    return TFileStream::Seek(offset, from);
  }
  std::int64_t GetSize() const override {
    const_cast<SaveStream*>(this)->Flush();
    return TFileStream::GetSize();
  }
  void SetSize(std::int64_t size) override {
    Flush();
    TFileStream::SetSize(size);
  }
  void Flush() {
    const std::string waiting = std::move(buffer_);
    buffer_.clear();
    WriteNow(waiting.data(), static_cast<std::int64_t>(waiting.size()));
  }

 private:
  void WriteNow(const void* data, std::int64_t count) {
    errno = 0;
    if (TFileStream::Write(data, count) != count)
      throw EWriteError(errno ? std::strerror(errno) : "The disk took only a part");
  }
  static constexpr std::int64_t kBufferSize = 1 << 16;
  std::string buffer_;
};

// A locked file is a table that somebody works on. To replace it would take it away.
bool IsInUse(const std::string& path) {
  const int fd = open(path.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
  if (fd < 0) return false;
  const bool in_use = flock(fd, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
  close(fd);
  return in_use;
}

constexpr std::string_view kDraft = ".saving-", kDraftEnd = "XXXXXX";

// "survey.CAT.saving-": a name that leaves no room behind it is cut, between two letters.
std::filesystem::path StartOfDrafts(const std::filesystem::path& path) {
  std::string name = path.filename().string();
  size_t end = std::min(name.size(), NAME_MAX - kDraft.size() - kDraftEnd.size());
  while (end < name.size() && (name[end] & 0xC0) == 0x80) --end;
  return path.parent_path() / name.substr(0, end).append(kDraft);
}

// What a save left here that was killed. The drafts of others are locked while they write.
void RemoveLeftDrafts(const std::filesystem::path& drafts) {
  const std::string start = drafts.filename().string();
  std::error_code error;
  std::filesystem::directory_iterator entry(drafts.has_parent_path() ? drafts.parent_path() : ".", error);
  for (; !error && entry != std::filesystem::directory_iterator(); entry.increment(error)) {
    const std::string name = entry->path().filename().string();
    if (!name.starts_with(start) || name.size() != start.size() + kDraftEnd.size()) continue;
    const int fd = open(entry->path().c_str(), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
    if (fd < 0) continue;
    if (flock(fd, LOCK_EX | LOCK_NB) == 0) unlink(entry->path().c_str());
    close(fd);
  }
}

// Gives its name and an open, locked file, or -1.
int MakeDraft(const std::filesystem::path& drafts, std::string& name) {
  while (true) {
    name = drafts.string().append(kDraftEnd);
    const int fd = mkostemp(name.data(), O_CLOEXEC);
    struct stat made;
    if (fd < 0 || flock(fd, LOCK_EX) != 0 || fstat(fd, &made) != 0 || made.st_nlink > 0) return fd;
    close(fd);  // another save took it for a left one before it was locked
  }
}

// Only root may give a file away. For others it becomes theirs, but stays with the group that shares it.
// A stick or a network share may know no permissions.
void ShareLike(const struct stat& model, mode_t mode, int fd) {
  if (model.st_uid != geteuid() || model.st_gid != getegid()) {
    if (fchown(fd, model.st_uid, model.st_gid) != 0) (void)!fchown(fd, static_cast<uid_t>(-1), model.st_gid);
  }
  (void)!fchmod(fd, mode);
}

}  // namespace

void SaveFile(std::string_view name, const std::function<void(TStream&)>& write, Links links) {
  const auto fail = [&](const std::string& reason) {
    return EFileError("The file \"" + std::string(name) + "\" could not be saved. " + reason);
  };
  const std::filesystem::path named = links == Links::Follow ? RealPath(name) : NameToSystem(name);
  // The folder stays the same one, whatever takes the place of its name meanwhile.
  const int folder =
      open(named.has_parent_path() ? named.parent_path().c_str() : ".", O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  const TFileStream closes_it(folder);
  std::filesystem::path place = RealPathOf(folder), held = "/proc/self/fd/" + std::to_string(folder);
  if (place.empty()) place = held = named.parent_path();  // the system does not tell
  const std::string path = held / named.filename();
  struct stat old;
  const bool replaces = lstat(path.c_str(), &old) == 0 && !S_ISLNK(old.st_mode);
  if (replaces && S_ISDIR(old.st_mode)) throw fail(std::strerror(EISDIR));
  if (replaces && !S_ISREG(old.st_mode)) throw fail("A device has this name. Choose another one.");
  if (replaces && access(path.c_str(), W_OK) != 0) throw fail(std::strerror(errno));
  if (replaces && IsInUse(path)) throw fail("It is open in this or another program. Choose another name.");
  if (replaces) JudgeFile(name, place / named.filename());

  const std::filesystem::path drafts = StartOfDrafts(path);
  RemoveLeftDrafts(drafts);
  std::string beside;
  const int fd = MakeDraft(drafts, beside);
  if (fd < 0) throw fail(std::strerror(errno));
  try {
    SaveStream stream(fd);
    write(stream);
    stream.Flush();
    if (replaces) {
      ShareLike(old, old.st_mode & 07777, fd);
    } else {
      const mode_t mask = umask(0);
      umask(mask);
      (void)!fchmod(fd, 0666 & ~mask);
    }
    if (fsync(fd) != 0 && errno != EINVAL) throw EWriteError(std::strerror(errno));
    if (rename(beside.c_str(), path.c_str()) != 0) throw EWriteError(std::strerror(errno));
  } catch (const EAbort&) {
    unlink(beside.c_str());
    throw;
  } catch (const std::exception& e) {
    unlink(beside.c_str());
    throw fail(e.what());
  } catch (...) {
    unlink(beside.c_str());
    throw;
  }
  fsync(folder);
}

void SaveFile(std::string_view name, std::string_view contents, Links links) {
  SaveFile(
      name, [&](TStream& stream) { stream.WriteText(contents); }, links);
}

void SharedSave(std::string_view name, std::string_view model, const std::function<void()>& save) {
  const bool is_new = !FileExists(name);
  save();
  struct stat shared;
  if (!is_new || stat(NameToSystem(model).c_str(), &shared) != 0) return;
  const int fd = open(NameToSystem(name).c_str(), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
  if (fd < 0) return;
  ShareLike(shared, (shared.st_mode & 0666) | 0600, fd);
  close(fd);
}

std::string UnusedName(const std::string& first) {
  std::string name = first;
  for (int number = 2; FileExists(name) || IsLink(name); ++number)
    name = ChangeFileExt(first, " " + IntToStr(number) + ExtractFileExt(first));
  return name;
}

void SaveInFirst(const std::vector<std::string>& places,
                 const std::function<void(const std::string& place)>& save) {
  for (const std::string& place : places) {
    try {
      return save(place);
    } catch (const Exception&) {
      if (place == places.back()) throw;
    }
  }
}

std::string KeepBeside(const std::string& model, const std::string& name, std::string_view text) {
  std::string in_folder = name;  // a variable may be called "Pro/Con"
  std::replace_if(
      in_folder.begin(), in_folder.end(), [](char c) { return c == '/' || c == '\\'; }, '_');
  ForceDirectories(ProgramFolder());
  std::string path;
  // The file may be writable where its folder is not.
  SaveInFirst({ExtractFileDir(model), ProgramFolder()}, [&](const std::string& folder) {
    path = UnusedName(JoinPath(folder, in_folder));
    SharedSave(path, model, [&] { SaveFile(path, text); });
  });
  return path;
}

}  // namespace quillbox
