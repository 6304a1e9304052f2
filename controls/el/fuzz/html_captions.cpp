// Parses any caption, with and without wrapping, and looks for links in it.
#include "controls/el/html/html_render.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  // The metrics of every font named are kept, so all names are one here.
  struct OneFace : quillbox::PlainMeasurer {
    const quillbox::FontMetrics& Metrics(const quillbox::FontSpec& font) override {
      return PlainMeasurer::Metrics({"", font.height});
    }
  };
  static OneFace measurer;
  quillbox::SetMeasurer(&measurer);
  quillbox::el::TElHTMLRender render;
  std::string reference;
  for (const int width : {0, 1, 60}) {
    render.ParseCaption({reinterpret_cast<const char*>(data), size}, width, width > 0);
    for (int at = 0; at < 100; at += 9) render.LinkAt({at, at / 2}, {}, {0, 0, 100, 100}, reference);
  }
  return 0;
}
