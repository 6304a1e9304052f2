#include "wordproc/document/io/protocol.h"

namespace quillbox::wp {

IoResult TWPCustomTextWriter::SetStream(TStream& stream) {
  Stream = &stream;
  return IoResult::Ok;
}

IoResult TWPCustomTextWriter::WriteRaw(std::string_view bytes) {
  const auto count = static_cast<std::int64_t>(bytes.size());
  if (count == 0 || (Stream && Stream->Write(bytes.data(), count) == count)) return IoResult::Ok;
  return Error = IoResult::Failed;
}

IoResult TWPCustomTextWriter::WriteHexData(std::string_view bytes) {
  std::string digits;
  digits.reserve(2 * bytes.size());
  for (const char byte : bytes) PutHexByte(digits, static_cast<unsigned char>(byte));
  return WriteRaw(digits);
}

void TWPCustomTextWriter::PutDecimal(std::string& out, std::int64_t value) { out += std::to_string(value); }

void TWPCustomTextWriter::PutHexByte(std::string& out, unsigned char byte) {
  constexpr std::string_view kDigits = "0123456789abcdef";
  out += kDigits[byte >> 4];
  out += kDigits[byte & 0x0F];
}

}  // namespace quillbox::wp
