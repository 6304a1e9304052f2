#pragma once

#include <algorithm>
#include <cstring>

#include "platform/base/errors.h"
#include "platform/base/filer.h"

// What the two sources of TReader share.
namespace quillbox {

[[noreturn]] inline void StreamFormatError() { throw EReadError("Invalid stream format"); }
[[noreturn]] inline void PropertyValueError() { throw EReadError("Invalid property value"); }

struct TReader::State {
  struct Reference {
    TPersistent* object;
    const PropertyInfo* property;
    std::string name;
  };

  // Held while something nested is read.
  class Deeper {
   public:
    explicit Deeper(State& state) : depth_(state.depth) {
      constexpr int kDeepest = 100;
      if (depth_ >= kDeepest) StreamFormatError();
      ++depth_;
    }
    ~Deeper() { --depth_; }

   private:
    int& depth_;
  };

  TStream& stream;
  char buffer[4096];
  size_t position = 0, filled = 0;
  int depth = 0;
  std::string wanted;  // the defined part that is looked for, and whether it was found
  bool handled = false;
  std::vector<Reference> references;
  std::vector<TComponent*> loaded;
  TComponent* root = nullptr;

  explicit State(TStream& s) : stream(s) {}

  std::int64_t Left() const {
    return static_cast<std::int64_t>(filled - position) + stream.GetSize() - stream.GetPosition();
  }
  void Get(void* data, size_t size) {
    auto* out = static_cast<char*>(data);
    while (size > 0) {
      if (position == filled) {
        filled = static_cast<size_t>(stream.Read(buffer, sizeof buffer));
        position = 0;
        if (filled == 0) throw EReadError("Stream read error");
      }
      const size_t part = std::min(size, filled - position);
      std::memcpy(out, buffer + position, part);
      position += part;
      out += part;
      size -= part;
    }
  }
  unsigned char Peek() {
    unsigned char byte;
    Get(&byte, 1);
    --position;
    return byte;
  }
  template <class T>
  T Number() {
    T value;
    Get(&value, sizeof value);
    return value;
  }
  ValueType Type() { return Number<ValueType>(); }
  std::string Bytes(std::int64_t size) {
    if (size < 0 || size > Left()) StreamFormatError();
    std::string text(static_cast<size_t>(size), '\0');
    Get(text.data(), text.size());
    return text;
  }
  std::string ShortText() { return Bytes(Number<unsigned char>()); }
  // Puts the stream itself where the reading stands.
  void Synchronize() {
    if (position < filled) stream.Seek(-static_cast<std::int64_t>(filled - position), SeekFrom::Current);
    position = filled = 0;
  }
};

}  // namespace quillbox
