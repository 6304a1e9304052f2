// Looks words up in a damaged compiled word list.

#include <cstdint>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "spell/main_dictionary.h"
#include "spell/words/phonetics_map.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quillbox;
  const std::string name = JoinPath(TempFolder(), "words.adm");
  SaveFile(name, std::string_view(reinterpret_cast<const char*>(data), size));
  try {
    TMainDictionary words;
    words.LoadFromFile(name);
    for (const char* word : {"", "a", "cat", "cats", "catalogue", "dog", "internationalisation", "\xE9t\xE9"})
      words.WordExists(word);
    spelling::TPhoneticsMap sounds;
    sounds.SetLanguage(0);
    std::vector<std::string> alike;
    words.GetPhoneticSuggestions("catz", sounds, alike);
  } catch (const Exception&) {
    // A refusal in words is a right answer.
  }
  return 0;
}
