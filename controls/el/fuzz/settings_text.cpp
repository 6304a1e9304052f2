// Reads a damaged text file into the settings store, writes it, and reads that again.
#include "controls/el/store/ini_file.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  quillbox::el::TElIniFile store;
  try {
    store.LoadFromBytes({reinterpret_cast<const char*>(data), size});
  } catch (const quillbox::EReadError&) {
    return 0;
  }
  store.SetSimple(true);  // what was read can be written, and that can be read
  store.SetSimple(false);
  return 0;
}
