// Any bytes as an EMF or WMF: refused, or drawn and written again in both formats.
#include "platform/ui/forms.h"
#include "platform/ui/metafile/metafile.h"

using namespace quillbox;

// The library that finds fonts never frees a few bytes of its settings.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }  // NOLINT

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, size_t size) {
  static int argc = 1;
  static char name[] = "metafiles";
  static char* argv[] = {name, nullptr};
  static const auto* const application = new TApplication(argc, argv);  // texts need its fonts, to the very end
  (void)application;

  TMetafile picture;
  try {
    TMemoryStream file(std::string(reinterpret_cast<const char*>(data), size));
    picture.LoadFromStream(file);
  } catch (const EInvalidGraphic&) {
    return 0;
  }
  const TMetafile copy = TMetafile::Record(64, 48, [&](TCanvas& canvas) {
    canvas.StretchDraw({0, 0, 64, 48}, picture);
  });
  picture.ToBitmap(64, 48);
  for (TMetafile written : {picture, copy}) {
    written.SetEnhanced(!picture.GetEnhanced());
    TMemoryStream file;
    written.SaveToStream(file);
    file.SetPosition(0);
    TMetafile().LoadFromStream(file);  // what we write, we can read
  }
  return 0;
}
