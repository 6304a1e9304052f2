// Reads a damaged binary file into the settings store. What it writes then must come back unchanged.
#include <cstdlib>

#include "controls/el/store/ini_file.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  quillbox::el::TElIniFile store;
  store.BinaryMode = true;
  try {
    store.LoadFromBytes({reinterpret_cast<const char*>(data), size});
  } catch (const quillbox::EStreamError&) {
    return 0;
  }
  quillbox::TMemoryStream first, second;
  store.SaveToStream(first);
  store.LoadFromBytes(first.Text());
  store.SaveToStream(second);
  if (first.Text() != second.Text()) std::abort();
  return 0;
}
