#include "platform/data/engine/engine_progress.h"

#include "platform/base/progress.h"
#include "platform/data/engine/engine_api.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

namespace {
TProgress* g_progress = nullptr;
}

void AdsSetProgress(TProgress* progress) { g_progress = progress; }

void TellOfRecord(std::uint32_t number, std::uint32_t count) {
  if (!g_progress) return;
  if (number % 64 == 0) g_progress->Percent(100.0 * number / count);
  if (g_progress->Stopped()) throw EngineError(kAdsStopped, "The work has been stopped.");
}

}  // namespace quillbox
