#include "platform/ui/sound.h"

#include "platform/base/files.h"
#include "platform/ui/src/bridge.h"

namespace quillbox {
namespace {

std::function<void(const std::string&)> g_handler;

}  // namespace

void SetSoundHandler(std::function<void(const std::string&)> handler) { g_handler = std::move(handler); }

bool PlaySound(const std::string& file_name, bool wait) {
  if (g_handler) {
    g_handler(file_name);
    return true;
  }
  if (!FileExists(file_name)) return false;
  // A whole path cannot be taken for an option.
  const QStringList arguments{QString::fromStdString(NameToSystem(ExpandFileName(file_name)))};
  for (const char* name : {"pw-play", "paplay", "aplay"}) {
    const QString player = QStandardPaths::findExecutable(QLatin1String(name));
    if (player.isEmpty()) continue;
    return wait ? QProcess::execute(player, arguments) == 0 : QProcess::startDetached(player, arguments);
  }
  return false;
}

}  // namespace quillbox
