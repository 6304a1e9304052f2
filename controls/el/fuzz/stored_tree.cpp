// Reads a damaged tree of stored properties and walks it.
#include "controls/el/store/property_store.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quillbox;
  TMemoryStream stream({reinterpret_cast<const char*>(data), size});
  el::TElStoredProps tree;
  try {
    tree.LoadFromStream(stream);
  } catch (const EStreamError&) {
    // What was read until then stays.
  }
  TComponent form;
  (new el::TElIniFile(&form))->SetName("A");
  el::TElIniFile store;
  tree.SaveProperties(form, store);
  tree.RestoreProperties(form, store);
  return 0;
}
