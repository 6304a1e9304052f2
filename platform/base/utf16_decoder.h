#pragma once

#include <iconv.h>

#include <string>
#include <string_view>

namespace quillbox {

// The C library's converter from any encoding that it knows into UTF-16. What becomes of
// bytes that are no character is left to the caller.
class Utf16Decoder {
 public:
  enum class End {
    Done,
    Invalid,  // the next byte begins no character
    Cut,      // the last bytes lack their rest
  };

  explicit Utf16Decoder(const std::string& encoding);  // by the library's name: "CP1255", "UTF-8"
  ~Utf16Decoder();
  Utf16Decoder(const Utf16Decoder&) = delete;
  Utf16Decoder& operator=(const Utf16Decoder&) = delete;
  bool Exists() const;  // nothing else may be called without that

  // Takes whole characters off `bytes` and appends them, as far as it gets.
  End Decode(std::string_view& bytes, std::u16string& text);
  // Some encodings hold a letter back in case an accent follows.
  void Finish(std::u16string& text);

 private:
  int Step(char** in, size_t* left, std::u16string& text);  // gives the error's number, or 0

  iconv_t handle_;
};

}  // namespace quillbox
