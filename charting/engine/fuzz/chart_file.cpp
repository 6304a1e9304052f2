// Any bytes as a chart file: refused with a message, or a chart that can be drawn, saved and read again.
#include <cstdlib>

#include "charting/engine/chart.h"
#include "platform/ui/forms.h"

using namespace quillbox;
using namespace quillbox::chart;

// The font library keeps its settings until the end.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }  // NOLINT

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size) {
  static int argc = 1;
  static char name[] = "fuzz_chart_file";
  static char* argv[] = {name, nullptr};
  setenv("QT_QPA_PLATFORM", "offscreen", 1);
  static const TApplication* const app = new TApplication(argc, argv);
  (void)app;

  TChart chart(nullptr);
  TMemoryStream file(std::string_view(reinterpret_cast<const char*>(data), size));
  try {
    LoadChartFromStream(chart, file);
  } catch (const Exception&) {
    if (chart.GetSeriesCount() > 0) std::abort();
    return 0;
  }
  chart.SetBounds(0, 0, 160, 120);
  chart.CreateBitmapImage(chart.ClientRect());
  chart.SeriesAt(80, 60);
  TMemoryStream again;
  SaveChartToStream(chart, again);
  again.SetPosition(0);
  LoadChartFromStream(chart, again);
  return 0;
}
