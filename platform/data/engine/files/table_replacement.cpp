#include "platform/data/engine/files/table_replacement.h"

#include <algorithm>
#include <filesystem>
#include <optional>

#include "platform/base/collation.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/data/engine/engine_api.h"
#include "platform/data/engine/engine_error.h"
#include "platform/data/engine/files/disk_file.h"

namespace quillbox {

namespace {

namespace fs = std::filesystem;

constexpr std::string_view kWaiting = ".ready";
constexpr const char* kCompanions[] = {".FPT", ".DBT", ".CPG"};
// They tell of the old records: their order and their encoding.
constexpr const char* kOutdatedExtensions[] = {".CDX", ".CPG"};

std::string Waiting(const std::string& name) { return name + std::string(kWaiting); }

[[noreturn]] void Fail(const std::string& name, const std::string& reason) {
  throw EngineError(kAdsFileError, "The file \"" + name + "\" could not be saved. " + reason);
}

// One that somebody else has made could be a link to anywhere.
bool IsWaiting(const std::string& name) { return FileExists(Waiting(name)) && !IsLink(Waiting(name)); }

// With what a killed program had not yet written whole: SaveFile adds a dot and six characters.
void RemoveWaitingFile(const std::string& name) {
  DeleteFile(Waiting(name));
  const std::string start = ExtractFileName(Waiting(name)) + '.', folder = ExtractFileDir(name);
  for (const std::string& other : FindFiles(folder, "*"))
    if (other.size() == start.size() + 6 && AnsiSameText(other.substr(0, start.size()), start))
      DeleteFile(JoinPath(folder, other));
}

void RemoveWaiting(const std::string& name) {
  RemoveWaitingFile(name);  // first: it says that the others are whole
  for (const char* extension : kCompanions) RemoveWaitingFile(FileOfTable(name, extension));
}

// Raises EAbort when it is stopped.
void Copy(const std::string& draft, TStream& target, TProgress& progress) {
  constexpr std::int64_t kPiece = 1 << 20;
  TFileStream source(draft, FileMode::Read);
  const std::int64_t size = source.GetSize();
  for (std::int64_t done = 0; done < size;) {
    const std::int64_t piece = std::min(kPiece, size - done);
    target.CopyFrom(source, piece);
    done += piece;
    progress.Percent(100.0 * static_cast<double>(done) / static_cast<double>(size));
    if (progress.Stopped()) throw EAbort();
  }
}

void PutBeside(const std::string& name, const std::string& draft, TProgress& progress) {
  const bool replaces = FileExists(name);
  if (DirectoryExists(name) || !FileIsWritable(name))
    Fail(name, "It cannot be written. Choose another name or folder.");
  const std::string waiting = Waiting(NameFromSystem(NameToSystem(name)));  // in the letter case of the old file
  SaveFile(waiting, [&](TStream& stream) { Copy(draft, stream, progress); });
  std::error_code ignored;  // some file systems have no permissions
  if (replaces) fs::permissions(NameToSystem(waiting), fs::status(NameToSystem(name)).permissions(), ignored);
}

void SwapIn(const std::string& name) {
  const std::string waiting = NameToSystem(Waiting(name));
  std::error_code error;
  fs::rename(waiting, waiting.substr(0, waiting.size() - kWaiting.size()), error);
  if (error) Fail(name, error.message() + ". Its contents are in \"" + Waiting(name) + "\".");
}

}  // namespace

bool ReplaceTable(const std::string& name, const std::string& draft, TProgress& progress) {
  FinishReplacement(name);
  // Once the old one has gone, its name would stand for the other.
  if (FindFiles(ExtractFileDir(name), ExtractFileName(name)).size() > 1)
    Fail(name, "The folder has another table of this name in other letters. Choose another name.");
  std::optional<DiskFile> old;  // a link is replaced itself, not what it leads to
  if (FileExists(name) && !IsLink(name) && !old.emplace(name, DiskFile::Mode::Read).Lock(true))
    Fail(name, "It is open in this or another program. Choose another name.");
  RemoveWaiting(name);
  try {
    for (const char* extension : kCompanions)
      if (FileExists(FileOfTable(draft, extension)))
        PutBeside(FileOfTable(name, extension), FileOfTable(draft, extension), progress);
    PutBeside(name, draft, progress);
    if (FileExists(name) && !DeleteFile(name)) Fail(name, "The old file cannot be removed.");
  } catch (const EAbort&) {
    RemoveWaiting(name);
    return false;
  } catch (...) {
    RemoveWaiting(name);
    throw;
  }
  FinishReplacement(name);
  return true;
}

void FinishReplacement(const std::string& name) {
  if (FileExists(name) || !IsWaiting(name)) return;
  for (const char* extension : kOutdatedExtensions) DeleteFile(FileOfTable(name, extension));
  for (const char* extension : kCompanions)
    if (IsWaiting(FileOfTable(name, extension))) SwapIn(FileOfTable(name, extension));
  SwapIn(name);
}

}  // namespace quillbox
