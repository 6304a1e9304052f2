// Reads a damaged component stream into controls with children, collections and pictures.

#include <cstdint>

#include "controls/entry/notebook.h"
#include "controls/entry/outline.h"
#include "platform/base/filer.h"

namespace {

using namespace quillbox;

template <class Control>
void ReadInto(std::string_view bytes) {
  TMemoryStream stream(bytes);
  Control control(nullptr);
  try {
    TReader reader(stream);
    reader.OnError = [](TReader&, const std::string&) { return true; };
    reader.ReadRootComponent(&control);
  } catch (const Exception&) {
    // A refusal in words is a right answer.
  }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  const std::string_view bytes(reinterpret_cast<const char*>(data), size);
  RegisterClass<TOvcTabPage>();
  ReadInto<TOvcNotebook>(bytes);
  ReadInto<TOutlineCPlus>(bytes);
  return 0;
}
