#include "platform/base/ansi.h"
#include "platform/base/byte_order.h"
#include "platform/base/collation.h"
#include "platform/base/filer.h"
#include "platform/base/files.h"
#include "platform/base/scope_guards.h"
#include "wordproc/document/objects/registry.h"

// The object stream, all numbers with the low byte first:
//   2 bytes  kSignature
//   2 bytes  n, then n bytes: the class name and a 0
//   the published properties as a component stream
//   4 bytes  the type of the data, ended by 0; all 0 for a linked object
//   the data
namespace quillbox::wp {
namespace {

constexpr int kSignature = 3601;
constexpr size_t kLongestClassName = 98;
constexpr size_t kTagSize = 4;
constexpr std::uint32_t kOleVersion = 0x0501;
constexpr size_t kOleBlockOverhead = 24;

std::string ReadUpTo(TStream& stream, size_t count) {
  std::string bytes(count, '\0');
  bytes.resize(std::max<std::int64_t>(stream.Read(bytes.data(), static_cast<std::int64_t>(count)), 0));
  return bytes;
}

std::uint32_t NumberIn(std::string_view bytes) { return LittleAt(bytes, 0, bytes.size()); }

std::string Word(size_t number) { return LittleBytes(number, 2); }

std::string UpToZero(const std::string& bytes) { return bytes.substr(0, bytes.find('\0')); }

std::string TypeOfFile(const std::string& name) {
  const std::string extension = ExtractFileExt(name);
  return extension.empty() ? extension : extension.substr(1, kTagSize);
}

// Signature, class name and component name. The stream's children are never read: they
// could be of any class that the program has registered.
void SkipComponentHead(TStream& stream) {
  if (ReadUpTo(stream, 4) != "TPF0") throw EReadError("Invalid stream format");
  for (int i = 0; i < 2; ++i) ReadUpTo(stream, NumberIn(ReadUpTo(stream, 1)));
}

}  // namespace

std::string ReadObjectClassName(TStream& stream) {
  stream.SetPosition(0);
  if (NumberIn(ReadUpTo(stream, 2)) != kSignature) return {};
  const std::string name = ReadUpTo(stream, NumberIn(ReadUpTo(stream, 2)));
  return name.size() > kLongestClassName + 1 ? std::string() : UpToZero(name);
}

void TWPObject::WriteObjectStream(TStream& stream) {
  BeforeWriteObject();
  const std::string name = ClassName().substr(0, kLongestClassName) + '\0';
  stream.WriteText(Word(kSignature) + Word(name.size()) + name);
  WriteProperties(stream);
  std::string tag;
  if (StreamName.empty()) {
    DataExt = GetDataExt();
    tag = DataExt.substr(0, kTagSize - 1);
  }
  const bool has_data = !tag.empty();
  tag.resize(kTagSize);
  stream.WriteText(tag);
  if (has_data) SaveData(stream);
  AfterWriteObject();
}

void TWPObject::ReadObjectStream(TStream* stream) {
  if (!stream) return;
  BeforeReadObject();
  if (SameText(ReadObjectClassName(*stream), ClassName().substr(0, kLongestClassName))) ReadProperties(*stream);
  DataExt = UpToZero(ReadUpTo(*stream, kTagSize).substr(0, kTagSize - 1));
  if (!DataExt.empty()) LoadData(*stream);
  if (!DataExt.empty() || StreamName.empty())
    DataLoaded = true;
  else
    AskForData(TWPOCurrState::Read);
  Loaded();
}

void TWPObject::WriteProperties(TStream& stream) {
  if (Reference) Extra = Reference->Name;
  TWriter(stream).WriteRootComponent(*this);
}

bool TWPObject::ReadProperties(TStream& stream) {
  // A damaged stream leaves the properties that it did not reach as they are.
  IgnoringErrors([&] {
    SkipComponentHead(stream);
    TReader reader(stream);
    reader.OnError = [this](TReader&, const std::string& message) { return ReaderError(message); };
    reader.ReadProperties(*this);
    reader.ReadListEnd();  // of the properties
    reader.ReadListEnd();  // of the children
  });
  if (Reference) Reference->Name = Extra;
  return true;
}

ObjectPtr TWPObject::Clone() {
  try {
    const ObjectPtr copy = WPCreateObjectByClassName(ClassName());
    if (!copy) return nullptr;
    TMemoryStream stream;
    WriteObjectStream(stream);
    copy->Text = Text;
    copy->ReadObjectStream(&stream);
    copy->FileName = FileName;
    copy->text_ = text_;
    copy->parent_font_ = parent_font_;
    copy->parent_color_ = parent_color_;
    copy->width_ = width_;
    copy->height_ = height_;
    copy->SizeSet = SizeSet;
    return copy;
  } catch (const std::exception&) {
    return nullptr;
  }
}

// ---- Data ----

void TWPObject::LoadFromFile(const std::string& name) {
  if (name.empty()) return;
  TFileStream file(name, FileMode::Read);
  DataExt = TypeOfFile(name);
  LoadData(file);
  if (SizeSet) return;
  width_ = GetNaturalWidth();
  height_ = GetNaturalHeight();
  if (!Reference) return;
  Reference->Width = GetWidthTW();
  Reference->Height = GetHeightTW();
}

void TWPObject::SaveToFile(const std::string& name) {
  DataExt = TypeOfFile(name);
  SaveFile(name, [this](TStream& file) { SaveData(file); });
}

void TWPObject::AskForData(TWPOCurrState state) {
  if (StreamName.empty() || DataLoaded || !OnLoadStream || in_load_event_) return;
  const ScopedValue asking(in_load_event_, true);
  OnLoadStream(this, StreamName, state, DataLoaded);
}

// A block: version, format, length of the class name, the name, two more lengths, size of the data, the data.
bool TWPObject::ReadOLEObject(TStream& stream) {
  ClearDataStreams();
  stream.SetPosition(0);
  const std::string all = stream.ReadToEnd();
  std::string_view rest = all;
  const auto take = [&rest](size_t count) { return std::exchange(rest, rest.substr(count)).substr(0, count); };
  while (rest.size() >= kOleBlockOverhead && NumberIn(take(4)) == kOleVersion) {
    const std::uint32_t format = NumberIn(take(4));
    const size_t name_size = NumberIn(take(4));
    if (rest.size() < name_size + kOleBlockOverhead / 2) break;
    const std::string name = UpToZero(std::string(take(name_size)));
    const std::uint32_t topic_length = NumberIn(take(4));
    const std::uint32_t item_length = NumberIn(take(4));
    const size_t data_size = NumberIn(take(4));
    if (rest.size() < data_size) break;
    if (data_size == 0) continue;
    auto block = std::make_unique<TWPObjectDataStream>(take(data_size));
    block->FormatId = format;
    block->TopicLength = topic_length;
    block->ItemLength = item_length;
    AddDataStream(name, std::move(block));
  }
  return !data_streams_.empty();
}

TWPObjectDataStream* TWPObject::GetDataStream(std::string_view name) const {
  const auto found = data_streams_.find(AnsiLowerCase(name));
  if (found == data_streams_.end()) return nullptr;
  found->second->SetPosition(0);
  return found->second.get();
}

void TWPObject::AddDataStream(std::string_view name, std::unique_ptr<TWPObjectDataStream> stream) {
  if (stream) data_streams_[AnsiLowerCase(name)] = std::move(stream);
}

}  // namespace quillbox::wp
