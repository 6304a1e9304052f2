#include "controls/el/tools/streams.h"

#include <random>

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox::el {

void WriteCounted(TStream& stream, std::string_view text) {
  WriteNumber(stream, static_cast<std::int32_t>(text.size()));
  if (!text.empty()) stream.WriteText(text);
}

std::string ReadCounted(TStream& stream) {
  const auto length = ReadNumber<std::int32_t>(stream);
  if (length < 0 || length > stream.GetSize() - stream.GetPosition())
    throw EReadError("Invalid string header read from the stream");
  std::string text(length, '\0');
  if (length > 0) stream.ReadBuffer(text.data(), length);
  return text;
}

bool WriteStringToStream(TStream& stream, std::string_view text) {
  try {
    WriteCounted(stream, text);
    return true;
  } catch (const EStreamError&) {
    return false;
  }
}

bool ReadStringFromStream(TStream& stream, std::string& text) {
  try {
    text = ReadCounted(stream);
    return true;
  } catch (const EStreamError&) {
    return false;
  }
}

void WriteLine(TStream& stream, std::string_view text) {
  stream.WriteText(std::string(text) + (text.ends_with("\r\n") ? "" : "\r\n"));
}

std::string IncludeTrailingSlash(const std::string& path) {
  return path.empty() || path.ends_with('\\') || path.ends_with('/') ? path : path + '\\';
}

std::string GetTempFileNameGUID(const std::string& folder) {
  std::random_device random;
  std::string guid = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
  for (char& digit : guid)
    if (digit == 'x') digit = IntToHex(random() % 16, 1).front();
  // The folder keeps its letters: they matter to the file system.
  return (folder.empty() ? IncludeTrailingSlash(TempFolder()) : folder) + LowerCase(guid);
}

}  // namespace quillbox::el
