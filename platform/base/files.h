#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/streams.h"

namespace quillbox {

// ---- Names. Every routine takes "\" and "/" alike, and finds an existing file or
// folder whatever the letter case of its name. Names are ANSI text like all other
// text; a character outside the code page survives the way from the command line
// or a dialog to the disk and back (NameFromSystem, NameToSystem). ----
std::string NameFromSystem(std::string_view utf8);
std::string NameToSystem(std::string_view name);  // the real UTF-8 path; letter case as on disk

std::string ExtractFilePath(std::string_view name);  // with its last separator
std::string ExtractFileDir(std::string_view name);   // without
std::string ExtractFileName(std::string_view name);
std::string ExtractFileExt(std::string_view name);  // ".CAT", or empty
std::string ChangeFileExt(std::string_view name, std::string_view extension);
// "S.fpt" of "S.dbf", and "S.FPT" of "S.DBF": a folder may hold both.
std::string FileOfTable(std::string_view table, std::string_view extension);
std::string JoinPath(std::string_view folder, std::string_view name);
std::string FileNameFor(std::string_view title);    // its first line, without what no file name may hold
std::string ExpandFileName(std::string_view name);  // absolute
std::string RelativeTo(std::string_view folder, std::string_view name);  // unchanged when outside

bool FileExists(std::string_view name);
bool DirectoryExists(std::string_view name);
bool FileIsWritable(std::string_view name);    // without touching it; a missing file: could it be created
std::int64_t FileSize(std::string_view name);  // -1 when missing
bool DeleteFile(std::string_view name);
bool RenameFile(std::string_view from, std::string_view to);  // never over an existing file
bool IsLink(std::string_view name);                           // a symbolic one, wherever it leads
std::string RealPath(std::string_view name);  // UTF-8: where all links lead, also when nothing is there yet
std::string RealPathOf(int open_file);        // empty when the system does not tell
bool ForceDirectories(std::string_view folder);
// Names (not paths) that match "*.lem", sorted, from the folder as it is given.
std::vector<std::string> FindFiles(std::string_view folder, std::string_view mask);

// ---- Folders ----
// The user's own writable folder for the program (XDG data home). What is read may
// also lie in the installed resources behind it: ResourceFile("Proof\English.lem")
// gives the user's file when there is one, else the installed one; for a missing
// file it gives the name in the writable folder.
std::string ProgramFolder();
std::string ResourceFolder();
std::string ResourceFile(std::string_view relative);
std::vector<std::string> FindResources(std::string_view folder,
                                       std::string_view mask);  // both places, each name once
std::string SettingsFolder();  // "Windows folder": the user's configuration, never the program folder
std::string TempFolder();      // private to this run, removed at its end
std::string TempFileName(std::string_view prefix, std::string_view extension);  // unused, in TempFolder()
std::string DocumentsFolder();
// For tests and for the start-up code; empty strings keep the default.
struct FolderSettings {
  std::string program, resources, settings;
};
void SetFolders(const FolderSettings& folders);

// ---- Reading and saving ----
// Only ordinary files: a device or a pipe may never end. Raises EFOpenError, EReadError.
std::string ReadFile(std::string_view name);
// For files that nobody has chosen: raises as well when it is larger than 32 MB.
std::string ReadSmallFile(std::string_view name);
// The one way to save a file of the user's: writes beside the old file, flushes,
// checks, swaps in. Whatever fails leaves the old file and raises EFileError with
// the file's name and the reason. A table that is open anywhere is never replaced.
// It takes the place of a symbolic link: the folder may come from somebody else, and the link lead to any
// file of the user's. What was read through a link, and her own settings, are saved where it leads.
enum class Links { Replace, Follow };
void SaveFile(std::string_view name, const std::function<void(TStream&)>& write, Links links = Links::Replace);
void SaveFile(std::string_view name, std::string_view contents, Links links = Links::Replace);

}  // namespace quillbox
