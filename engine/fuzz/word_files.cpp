// Counts a few texts with a damaged dictionary and exclusion list.
// An input is one byte of options and the text of both files.

#include <cstdint>

#include "engine/dictionary_files.h"
#include "engine/engine.h"
#include "platform/base/files.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quillbox;
  if (size == 0) return 0;
  const auto option = [&](int bit) { return (data[0] >> bit & 1) != 0; };
  const std::string_view text(reinterpret_cast<const char*>(data) + 1, size - 1);
  const std::string name = JoinPath(TempFolder(), option(0) ? "old.SUB" : "words.CAT");
  SaveFile(name, text);
  try {
    Engine engine;
    EngineOptions& options = engine.Options;
    options.SubstitutionActive = true;
    options.ChangeL = ConvertSubToCat(name);
    options.ExclusionActive = option(1);
    options.ExclusionL = name;
    options.IncludeLevel = option(2) ? 2 : 1;
    options.Collapse = option(3);
    options.Overlap = option(4);
    options.CaseSensitive = option(5);
    MemoryCaseSource cases({"The cat sat on the river bank.", "Dogs and cats, a guide dog and a house"});
    TProgress progress;
    engine.CountWords(cases, progress);
  } catch (const Exception&) {
    // A refusal in words is the right answer to most inputs.
  }
  return 0;
}
