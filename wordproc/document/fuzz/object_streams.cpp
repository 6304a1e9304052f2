// Reads damaged object streams, embedded blocks and pictures. What was read must survive
// being written and read again.

#include <cstdint>
#include <cstdlib>

#include "wordproc/document/document.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/document/objects/registry.h"

namespace {

using namespace quillbox;
using namespace quillbox::wp;

ObjectPtr Read(TWPRTFText& text, std::string_view bytes) {
  TMemoryStream stream(bytes);
  ObjectPtr object = WPCreateObjectFromStream(&text, stream);
  if (!object) return nullptr;
  text.References.AddObject(object);
  object->ReadObjectStream(&stream);
  return object;
}

std::string Written(TWPObject& object) {
  TMemoryStream stream;
  object.WriteObjectStream(stream);
  return std::string(stream.Text());
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  const std::string_view bytes(reinterpret_cast<const char*>(data), size);
  WPRegisterClass<TWPOImageObject>();
  TMemoryStream blocks(bytes);
  MakeObject<TWPObject>()->ReadOLEObject(blocks);
  Picture::FromBytes(std::string(bytes));

  TWPRTFText text;
  const ObjectPtr object = Read(text, bytes);
  if (!object) return 0;
  if (auto* field = dynamic_cast<TWPObjectField*>(object.get())) field->GetFieldText(true);
  const std::string written = Written(*object);
  const ObjectPtr again = Read(text, written);
  if (!again || Written(*again) != written || !object->Clone()) std::abort();
  return 0;
}
