#include "platform/ui/forms.h"
#include "wordproc/engine/objects/object_classes.h"
#include "wordproc/formats/fuzz/exercise.h"

// The font library keeps its configuration until the application object goes, which here it never does.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }  // NOLINT

// With the controls of forms registered, a page makes them, and the RTF written from it carries
// their object streams.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, size_t size) {
  static int argc = 1;
  static char name[] = "fuzz_form_objects";
  static char* argv[] = {name, nullptr};
  [[maybe_unused]] static const auto* volatile application =
      new quillbox::TApplication(argc, argv);  // a memo measures its text
  quillbox::wp::RegisterObjectClasses();
  quillbox::wp::ExerciseFormat(size > 0 && data[0] == '{' ? "RTF" : "HTML", data, size);
  return 0;
}
