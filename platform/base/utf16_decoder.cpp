#include "platform/base/utf16_decoder.h"

#include <array>
#include <cerrno>
#include <cstdint>

namespace quillbox {

Utf16Decoder::Utf16Decoder(const std::string& encoding) : handle_(iconv_open("UTF-16LE", encoding.c_str())) {}

Utf16Decoder::~Utf16Decoder() {
  if (Exists()) iconv_close(handle_);
}

bool Utf16Decoder::Exists() const { return reinterpret_cast<std::intptr_t>(handle_) != -1; }

Utf16Decoder::End Utf16Decoder::Decode(std::string_view& bytes, std::u16string& text) {
  if (bytes.empty()) return End::Done;
  char* in = const_cast<char*>(bytes.data());
  size_t left = bytes.size();
  int error = E2BIG;
  while (error == E2BIG) error = Step(&in, &left, text);
  bytes.remove_prefix(bytes.size() - left);
  return error == 0 ? End::Done : error == EINVAL ? End::Cut : End::Invalid;
}

void Utf16Decoder::Finish(std::u16string& text) { Step(nullptr, nullptr, text); }

int Utf16Decoder::Step(char** in, size_t* left, std::u16string& text) {
  std::array<char16_t, 512> buffer;
  char* out = reinterpret_cast<char*>(buffer.data());
  size_t room = sizeof buffer;
  const int error = iconv(handle_, in, left, &out, &room) == static_cast<size_t>(-1) ? errno : 0;
  text.append(buffer.data(), buffer.size() - room / sizeof(char16_t));
  return error;
}

}  // namespace quillbox
