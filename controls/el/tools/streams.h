#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/base/streams.h"

namespace quillbox::el {

class TDirectMemoryStream : public TMemoryStream {
 public:
  using TMemoryStream::TMemoryStream;
};

// Numbers stand in streams as they do in memory, low byte first. Reading raises when the stream is short.
template <class Number>
void WriteNumber(TStream& stream, Number value) {
  stream.WriteBuffer(&value, sizeof value);
}
template <class Number>
Number ReadNumber(TStream& stream) {
  Number value{};
  stream.ReadBuffer(&value, sizeof value);
  return value;
}

// A text behind its 32-bit length. These two raise; a length is believed only as far as the stream goes.
void WriteCounted(TStream& stream, std::string_view text);
std::string ReadCounted(TStream& stream);
// The same, with false in place of the exception.
bool WriteStringToStream(TStream& stream, std::string_view text);
bool ReadStringFromStream(TStream& stream, std::string& text);

void WriteLine(TStream& stream, std::string_view text);  // with CR LF, unless it ends so

std::string IncludeTrailingSlash(const std::string& path);
std::string GetTempFileNameGUID(const std::string& folder);  // empty: the temporary one; makes no file

}  // namespace quillbox::el
