#include "app/window_position.h"

#include "engine/text_functions.h"
#include "platform/base/ini_files.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

constexpr const char* kFile = "QUILLBOX.INI";
constexpr const char* kSection = "Quillbox";

}  // namespace

void SaveWindowPosition(const TForm& form) {
  TIniFile file(kFile);
  const TRect r = form.NormalBounds();
  file.WriteString(kSection, "Main window", Format("%d\t%d\t%d\t%d", {r.left, r.top, r.Width(), r.Height()}));
  file.WriteBool(kSection, "Main window State", form.GetWindowState() == wsMaximized);
}

void RestoreWindowPosition(TForm& form) {
  const TIniFile file(kFile);
  const std::string place = file.ReadString(kSection, "Main window", "");
  int values[4];
  for (int i = 0; i < 4; ++i) {
    std::int64_t value;
    if (!TryStrToInt(GetTabField(place, i + 1), value)) return;
    values[i] = static_cast<int>(value);
  }
  const auto [left, top, width, height] = values;
  if (width > 0 && height > 0) form.SetNormalBounds({left, top, left + width, top + height});
  if (file.ReadBool(kSection, "Main window State", false)) form.SetWindowState(wsMaximized);
}

}  // namespace quillbox
