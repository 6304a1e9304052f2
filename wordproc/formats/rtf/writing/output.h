#pragma once

#include <array>
#include <string>
#include <string_view>
#include <unordered_map>

#include "wordproc/document/defs/names.h"
#include "wordproc/document/document.h"
#include "wordproc/formats/text/colors.h"

namespace quillbox::wp::rtf {

// What the parts of the writer share: the bytes so far, and the numbers of fonts and colours in the file.
class Output {
 public:
  Output(TWPRTFText& document, std::string& bytes) : text(document), colors(document), bytes_(bytes) {}

  bool Stores(TOneStoreOption option) const { return text.Header.StoreOptions.Has(option); }

  void Put(std::string_view words) { bytes_ += words; }
  void Put(std::string_view word, std::int64_t value);
  void PutIf(bool condition, std::string_view word);
  void PutUnlessZero(std::string_view word, int value);
  void PutByte(int byte);  // \'hh
  void PutHex(std::string_view data);
  void PutText(std::u16string_view chars, int font);  // characters of the document
  // Names, and texts outside the paragraphs: they are read back alike in any font.
  void PutName(std::u16string_view name);
  void PutName(std::string_view name) { PutName(DecodeName(name)); }
  void PutBookmarkName(std::string_view name);  // with bytes alone: other programs take a \u for text behind it

  // Takes back and gives what was put since `size`.
  size_t Size() const { return bytes_.size(); }
  std::string TakeFrom(size_t size);

  int FontSlot(std::string_view name) const;  // 0 for an unknown one
  int FontNumber(std::string_view name) const { return font_map[FontSlot(name)]; }

  TWPRTFText& text;
  ColorMode colors;
  std::array<std::uint8_t, 256> font_map{};
  std::array<std::uint8_t, 256> color_map{};
  int white = 0;  // its number in the file; 0 when it has none
  bool has_list_table = false;
  bool has_stylesheet = false;
  int footnote_style = 0;                                       // its number in the stylesheet; 0 without one
  std::unordered_map<const TWPParRecord*, int> stand_in_lists;  // the \ls of paragraphs with old-style numbering

 private:
  void PutAscii(char c);
  int ByteInFont(char16_t c, int font) const;

  std::string& bytes_;
};

std::string EscapeRtfText(std::u16string_view text);    // as PutName
std::string EscapeRtfString(std::u16string_view text);  // blanks too

}  // namespace quillbox::wp::rtf
