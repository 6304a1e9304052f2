#include "platform/base/text_metrics.h"

#include <algorithm>
#include <cstdlib>
#include <map>

#include "platform/base/ansi.h"

namespace quillbox {
namespace {

TextMeasurer* g_injected = nullptr;
TextMeasurer* g_standard = nullptr;

}  // namespace

int FontMetrics::Fitting(std::string_view text, int width) const {
  int used = 0;
  int count = 0;
  for (const char c : text) {
    used += widths[static_cast<unsigned char>(c)];
    if (used > width) break;
    ++count;
  }
  return count;
}

TextMeasurer& Measurer() {
  static PlainMeasurer plain;
  if (g_injected) return *g_injected;
  return g_standard ? *g_standard : plain;
}

void SetMeasurer(TextMeasurer* measurer) { g_injected = measurer; }
void SetStandardMeasurer(TextMeasurer* measurer) { g_standard = measurer; }

const FontMetrics& PlainMeasurer::Metrics(const FontSpec& font) {
  static std::map<int, FontMetrics> cache;
  constexpr int kTallest = 10'000;  // a damaged file may ask for any height
  const int height = std::abs(std::clamp(font.height, -kTallest, kTallest));
  auto [it, fresh] = cache.try_emplace(height);
  if (fresh) {
    FontMetrics& m = it->second;
    m.height = height;
    m.ascent = height * 4 / 5;
    m.descent = height - m.ascent;
    m.average_width = m.max_width = (height + 1) / 2;
    m.widths.fill(static_cast<short>(m.average_width));
  }
  return it->second;
}

int TextMeasurer::WideWidth(const FontSpec& font, char16_t character) {
  return Metrics(font).Width(Utf16ToAnsi({&character, 1}));
}

}  // namespace quillbox
