// The store's life: its properties, loading and saving.
#include "controls/el/store/ini_file.h"

#include <utility>

#include "controls/el/store/registry_branch.h"
#include "controls/el/tools/streams.h"
#include "platform/base/files.h"
#include "platform/base/properties.h"
#include "platform/base/scope_guards.h"

namespace quillbox::el {
namespace {

constexpr std::int64_t kLargestFile = 16 << 20;
constexpr char kWarning[] = "Automatically generated file. DO NOT MODIFY!!!";

template <class Work, class After>
void RunThen(Work work, After after) {
  try {
    work();
  } catch (...) {
    after();
    throw;
  }
  after();
}

}  // namespace

const ClassInfo& TElIniFile::Info() {
  using T = TElIniFile;
  static const ClassInfo info =
      ClassTable<T>("TElIniFile", TComponent::Info())
          .Field("BinaryMode", &T::BinaryMode, false)
          .Field("Comment", &T::Comment, std::string(";"))
          .Property("Delimiter", &T::GetDelimiter, &T::SetDelimiter, std::int64_t{'\\'})
          .Field("DivChar", &T::DivChar, std::int64_t{'='})
          .Field("LazyWrite", &T::LazyWrite, true)
          .Property("Path", &T::GetPath, &T::SetPath, std::string())
          .Property("Simple", &T::GetSimple, &T::SetSimple, false)
          .Enumeration("RegRoot",
                       {"rrtUnknown", "rrtHKEY_CLASSES_ROOT", "rrtHKEY_CURRENT_USER", "rrtHKEY_LOCAL_MACHINE",
                        "rrtHKEY_USERS", "rrtHKEY_CURRENT_CONFIG"},
                       &T::GetRegRoot, &T::SetRegRoot, rrtHKEY_CURRENT_USER)
          .Property("UseRegistry", &T::GetUseRegistry, &T::SetUseRegistry, false)
          .Field("WarningMessage", &T::WarningMessage, std::string(kWarning));
  return info;
}
const ClassInfo& TElIniFile::Class() const { return Info(); }

TElIniFile::TElIniFile(TComponent* owner) : TComponent(owner), WarningMessage(kWarning) {}
TElIniFile::~TElIniFile() { Destroying(); }

void TElIniFile::Loaded() {
  TComponent::Loaded();
  if (!path_.empty()) LoadIfPossible();
}

// ---- Loading and saving ----

void TElIniFile::ClearTree() {
  root_.Clear();
  current_ = &root_;
}

void TElIniFile::LoadFromBytes(std::string_view contents) {
  ClearTree();
  const ScopeExit unchanged([this] { modified_ = false; });
  if (BinaryMode)
    ReadRecords(contents);
  else
    ReadText(contents);
}

void TElIniFile::SaveToStream(TStream& stream) const {
  if (BinaryMode) return WriteRecords(stream, root_);
  if (!WarningMessage.empty()) WriteLine(stream, Comment + WarningMessage);
  WriteText(stream, root_);
}

bool TElIniFile::Load() {
  if (registry_) return false;
  DoBeforeLoad();
  const auto read = [this] {
    ClearTree();
    modified_ = false;
    load_failed_ = FileExists(path_);
    if (FileSize(path_) > kLargestFile) throw EReadError("This is too large for a settings file: " + path_);
    LoadFromBytes(ReadFile(path_));
    load_failed_ = false;
  };
  RunThen(read, [this] { DoAfterLoad(); });
  return true;
}

bool TElIniFile::LoadIfPossible() {
  try {
    return Load();
  } catch (const Exception&) {
    return false;
  }
}

bool TElIniFile::Save() {
  DoBeforeSave();
  const bool has_file = !registry_ && !path_.empty();
  const auto write = [&] {
    if (registry_) registry_->UpdateFile();
    if (!has_file) return;
    TMemoryStream contents;
    SaveToStream(contents);
    SaveFile(path_, contents.Text(), Links::Follow);
    modified_ = load_failed_ = false;
  };
  RunThen(write, [this] { DoAfterSave(); });
  return has_file;
}

void TElIniFile::SaveIfModified() {
  if (!LazyWrite || !modified_ || load_failed_) return;
  try {
    Save();
  } catch (const Exception&) {
    // Settings are worth no message at the end of their use.
  }
}

bool TElIniFile::Changed() {
  if (registry_) {
    if (!LazyWrite) registry_->UpdateFile();
    return true;
  }
  modified_ = true;
  if (!LazyWrite && !load_failed_) Save();
  return true;
}

void TElIniFile::DoBeforeLoad() {
  if (OnBeforeLoad) OnBeforeLoad(this);
}
void TElIniFile::DoAfterLoad() {
  if (OnAfterLoad) OnAfterLoad(this);
}
void TElIniFile::DoBeforeSave() {
  if (OnBeforeSave) OnBeforeSave(this);
}
void TElIniFile::DoAfterSave() {
  if (OnAfterSave) OnAfterSave(this);
}

// ---- Properties ----

void TElIniFile::RefuseInRegistry(const std::string& message) const {
  if (registry_) throw EElIniError(message);
}

void TElIniFile::SetDelimiter(char delimiter) {
  if (delimiter == delimiter_) return;
  if (delimiter != '\\') RefuseInRegistry("Changing delimiter is not available when using registry.");
  delimiter_ = delimiter;
  if (!LazyWrite && !Loading()) Changed();
}

void TElIniFile::SetPath(const std::string& path) {
  if (!registry_) {
    if (path != path_) load_failed_ = false;
    path_ = path;
    return;
  }
  std::string key = path.ends_with('\\') ? path.substr(0, path.size() - 1) : path;
  if (!key.starts_with('\\')) key.insert(0, "\\");
  const std::string old = std::exchange(path_, key);
  if (registry_->CreateKey(RegistryKey("\\")))
    registry_key_ = "\\";
  else
    path_ = old;
}

// The tree takes its new shape by being written in one manner and read in the other.
void TElIniFile::SetSimple(bool on) {
  if (registry_ || on == simple_) return;
  const ScopedValue<bool> still_modified(modified_, false);
  TMemoryStream contents;
  SaveToStream(contents);
  simple_ = on;
  LoadFromBytes(contents.Text());
}

void TElIniFile::SetRegRoot(TRegRootType root) {
  if (root > rrtUnknown && root <= rrtHKEY_CURRENT_CONFIG) reg_root_ = root;
}

void TElIniFile::SetUseRegistry(bool on) {
  if (on == GetUseRegistry()) return;
  if (!on) return registry_.reset();
  registry_key_ = '\\' + current_->Path('\\');
  registry_ = std::make_unique<RegistryBranch>();
  if (path_.empty()) path_ = "\\SOFTWARE";
  registry_->CreateKey(RegistryKey(""));
}

}  // namespace quillbox::el
