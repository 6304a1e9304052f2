// Looks for base forms with a damaged file of stemming rules.

#include <cstdint>

#include "engine/lemmatizer.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quillbox;
  const std::string name = JoinPath(TempFolder(), "rules.lem");
  SaveFile(name, std::string_view(reinterpret_cast<const char*>(data), size));
  try {
    TLemmatizer lemmatizer(name);
    for (const char* word : {"", "s", "Studies", "went", "RUNNING", "dog's", "l'\xE9t\xE9"}) {
      lemmatizer.GetStem(word);
      lemmatizer.GetStemCase(word);
    }
  } catch (const Exception&) {
    // A refusal in words is a right answer.
  }
  return 0;
}
