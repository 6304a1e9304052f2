#pragma once

#include <bit>
#include <cmath>
#include <cstdint>
#include <string>
#include <string_view>

#include "platform/ui/pictures.h"

// The numbers of picture files: low byte first.
namespace quillbox::metafile {

// A record, or the file, ends before what it promises.
QUILLBOX_ERROR(ETruncated, EInvalidGraphic);

class ByteReader {
 public:
  explicit ByteReader(std::string_view data) : data_(data) {}
  size_t Size() const { return data_.size(); }
  size_t Left() const { return data_.size() - position_; }

  std::string_view Slice(size_t start, size_t length) const {  // wherever it stands now
    if (start > data_.size() || length > data_.size() - start)
      throw ETruncated("The picture is damaged and cannot be shown.");
    return data_.substr(start, length);
  }
  std::string_view Bytes(size_t length) {
    const std::string_view bytes = Slice(position_, length);
    position_ += length;
    return bytes;
  }
  std::string_view Rest() { return Bytes(Left()); }
  void Skip(size_t length) { Bytes(length); }

  std::uint8_t U8() { return static_cast<std::uint8_t>(Bytes(1)[0]); }
  std::uint16_t U16() {
    const unsigned low = U8();
    return static_cast<std::uint16_t>(low | U8() << 8);
  }
  std::uint32_t U32() {
    const std::uint32_t low = U16();
    return low | std::uint32_t{U16()} << 16;
  }
  int I16() { return static_cast<std::int16_t>(U16()); }
  int I32() { return static_cast<std::int32_t>(U32()); }
  double Float() {  // 0 for what is no number
    const auto value = std::bit_cast<float>(U32());
    return std::isfinite(value) ? value : 0;
  }

 private:
  std::string_view data_;
  size_t position_ = 0;
};

// Takes signed and unsigned numbers alike and keeps their low bytes.
class ByteWriter {
 public:
  size_t Size() const { return data_.size(); }
  const std::string& Data() const { return data_; }
  std::string Take() { return std::move(data_); }

  ByteWriter& Bytes(std::string_view bytes) {
    data_ += bytes;
    return *this;
  }
  ByteWriter& U8(std::uint64_t value) {
    data_ += static_cast<char>(value & 0xFF);
    return *this;
  }
  ByteWriter& U16(std::uint64_t value) { return U8(value).U8(value >> 8); }
  ByteWriter& U32(std::uint64_t value) { return U16(value).U16(value >> 16); }
  ByteWriter& Float(double value) { return U32(std::bit_cast<std::uint32_t>(static_cast<float>(value))); }
  ByteWriter& PadTo(size_t multiple) {
    while (data_.size() % multiple) data_ += '\0';
    return *this;
  }

 private:
  std::string data_;
};

}  // namespace quillbox::metafile
