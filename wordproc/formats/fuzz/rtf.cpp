#include "wordproc/formats/fuzz/exercise.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, size_t size) {
  quillbox::wp::ExerciseFormat("RTF", data, size);
  return 0;
}
