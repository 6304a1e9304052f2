#include "workbench/settings.h"

#include <algorithm>

#include "controls/entry/ini_store.h"
#include "engine/text_functions.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox::workbench {
namespace {

constexpr const char* kPositionsFile = "QUILLBOX.INI";  // in the folder of the user's settings
constexpr const char* kPositionsSection = "Quillbox";

}  // namespace

std::string WindowStatePath() { return ChangeFileExt(ProgramIniPath(), ".CFG"); }

bool FeatureIsOn(const std::string& name, bool fallback) {
  TOvcIniFileStore store(nullptr);
  store.SetIniFileName("Quillbox4");
  store.UseExeDir = true;
  store.Open();
  const bool on = store.ReadBoolean("OPTIONS", name, fallback);
  store.Close();
  return on;
}

void SaveWindowPosition(const TForm& form, const std::string& key) {
  TIniFile file(kPositionsFile);
  SaveWindowPosition(form, file, kPositionsSection, key);
}

bool RestoreWindowPosition(TForm& form, const std::string& key) {
  return RestoreWindowPosition(form, TIniFile(kPositionsFile), kPositionsSection, key);
}

void SaveWindowPosition(const TForm& form, TIniFile& file, const std::string& section, const std::string& key) {
  const TRect r = form.NormalBounds();
  file.WriteString(section, key, Format("%d\t%d\t%d\t%d", {r.left, r.top, r.Width(), r.Height()}));
  file.WriteBool(section, key + " State", form.GetWindowState() == wsMaximized);
}

bool RestoreWindowPosition(TForm& form, const TIniFile& file, const std::string& section, const std::string& key) {
  constexpr std::int64_t kFarthest = 100'000;
  const std::string place = file.ReadString(section, key, "");
  int values[4];
  for (int i = 0; i < 4; ++i) {
    std::int64_t value;
    if (!TryStrToInt(GetTabField(place, i + 1), value)) return false;
    values[i] = static_cast<int>(std::clamp(value, -kFarthest, kFarthest));
  }
  const auto [left, top, width, height] = values;
  if (width <= 0 || height <= 0) return false;
  const TRect room = Screen().WorkArea();  // it may have been stored on another screen, or at another scale
  form.SetNormalBounds({left, top, left + std::min(width, room.Width()), top + std::min(height, room.Height())});
  if (file.ReadBool(section, key + " State", false)) form.SetWindowState(wsMaximized);
  return true;
}

}  // namespace quillbox::workbench
