#include "spell/user/custom_dictionary.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "spell/support/paths.h"

namespace quillbox::spelling {
namespace {

// Keeps another program from saving between our reading a file and our writing it. The folder is
// locked, because the file itself is exchanged.
class FolderLock {
 public:
  explicit FolderLock(const std::string& file)
      : fd_(open(NameToSystem(ExtractFileDir(ExpandFileName(file))).c_str(), O_RDONLY | O_CLOEXEC)) {
    constexpr int kTries = 200, kPauseMicroseconds = 10'000;
    for (int i = 0; fd_ >= 0 && i < kTries && flock(fd_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++i)
      usleep(kPauseMicroseconds);
  }
  ~FolderLock() {
    if (fd_ >= 0) close(fd_);
  }
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int fd_;
};

std::string ReadBounded(const std::string& name) {
  constexpr std::int64_t kLargestFile = 256 << 20;
  if (FileSize(name) > kLargestFile) throw EReadError("\"" + name + "\" is too large for a user dictionary.");
  return ReadFile(name);
}

}  // namespace

TCustomDictionary::~TCustomDictionary() { TCustomDictionary::Save(); }

bool TCustomDictionary::CheckFile(const std::string& name) try {
  if (name.empty()) return true;
  return FileExists(name) ? WordTable::FromBytes(ReadBounded(name)).has_value() : CanCreateFile(name);
} catch (const EStreamError&) {
  return false;
}

void TCustomDictionary::SetFileName(const std::string& name) {
  if (!CheckFile(name)) return;
  const bool was_active = active_;
  SetActive(false);
  if (active_) return;  // its words could not be saved, and would be lost
  file_name_ = name;
  SetActive(was_active);
}

void TCustomDictionary::SetActive(bool active) {
  if (active == active_ || (!active && !Save())) return;
  table_ = {};
  bytes_seen_.clear();
  log_.clear();
  active_ = active;
  modified_ = active && !file_name_.empty() && !FileExists(file_name_);
  if (active) Refresh();
}

void TCustomDictionary::SetModified() {
  SetActive(true);
  modified_ = true;
}

void TCustomDictionary::Refresh() {
  try {
    if (active_) MergeWithFile();
  } catch (const EStreamError&) {
    // It goes on with the words that it has. The file is left alone, and Save will say why.
  }
}

void TCustomDictionary::MergeWithFile() {
  if (file_name_.empty() || !FileExists(file_name_)) return;
  std::string bytes = ReadBounded(file_name_);
  if (bytes == bytes_seen_ && !bytes.empty()) return;
  std::optional<WordTable> table = WordTable::FromBytes(bytes);
  if (!table) throw EReadError("\"" + file_name_ + "\" is damaged or is no user dictionary. Move it away.");
  for (const Change& change : log_) change.ApplyTo(*table);
  table_ = std::move(*table);
  bytes_seen_ = std::move(bytes);
}

void TCustomDictionary::WriteFile() {
  const FolderLock lock(file_name_);
  MergeWithFile();
  std::string bytes = table_.ToBytes();
  SaveFile(file_name_, bytes, Links::Follow);
  bytes_seen_ = std::move(bytes);
}

bool TCustomDictionary::Save() {
  try {
    if (modified_ && !file_name_.empty()) WriteFile();
  } catch (const EStreamError& error) {
    save_error_ = error.Message();
    return false;
  }
  modified_ = false;
  log_.clear();
  save_error_.clear();
  return true;
}

void TCustomDictionary::SaveToFile(const std::string& name) { SaveFile(name, Table().ToBytes()); }

std::optional<Entry> TCustomDictionary::Find(EntryKind kind, std::string_view word) {
  const std::optional<Entry> entry = Table().FindEntry(word);
  return entry && entry->kind == kind ? entry : std::nullopt;
}

bool TCustomDictionary::GetAutoCorrectReplacement(std::string_view word, std::string& replacement) {
  const std::optional<Entry> entry = Find(EntryKind::AutoCorrect, word);
  if (entry) replacement = entry->replacement;
  return entry.has_value();
}

void TCustomDictionary::GetAutoCorrect(int index, std::string& word, std::string& replacement) {
  const Entry entry = At(EntryKind::AutoCorrect, index);
  word = entry.word;
  replacement = entry.replacement;
}

bool TCustomDictionary::Change::ApplyTo(WordTable& table) const {
  return adds ? table.AddEntry(kind, word, replacement) : table.RemoveEntry(kind, word);
}

bool TCustomDictionary::Apply(Change change) {
  if (!change.ApplyTo(Table())) return false;
  modified_ = true;
  if (!file_name_.empty()) log_.push_back(std::move(change));
  return true;
}

void TCustomDictionary::Clear() {
  Table().Clear();
  log_.clear();
}

}  // namespace quillbox::spelling
