#include "wordproc/engine/objects/object_classes.h"
#include "wordproc/formats/fuzz/exercise.h"

// With the controls of forms registered, a page makes them, and the RTF written from it carries
// their object streams.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, size_t size) {
  quillbox::wp::RegisterObjectClasses();
  quillbox::wp::ExerciseFormat(size > 0 && data[0] == '{' ? "RTF" : "HTML", data, size);
  return 0;
}
