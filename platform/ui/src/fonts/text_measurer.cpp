#include "platform/base/text_metrics.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/fonts/fonts.h"

namespace quillbox {
namespace {

// Measures with the very tables that the canvas draws with.
class FaceMeasurer : public TextMeasurer {
 public:
  const FontMetrics& Metrics(const FontSpec& font) override { return FaceOf(font).metrics; }
  int WideWidth(const FontSpec& font, char16_t character) override { return WideWidthOf(font, character); }
};

}  // namespace

void StartGraphics() {
  static FaceMeasurer measurer;
  SetStandardMeasurer(&measurer);
  LoadSystemColors();
}

}  // namespace quillbox
