#pragma once

#include <map>

#include "wordproc/formats/rtf/reading/reading.h"

namespace quillbox::wp::rtf {

// The file's fonts. One enters the document's table when it is first used.
class FontTable {
 public:
  explicit FontTable(Reading& reading) : reading_(reading) {}

  void Begin();
  void Apply(const Command& command);  // inside the table
  void TakeChars(std::u16string_view chars);
  void SetDefault(int number) { default_number_ = number; }
  void NoteDeclaredCodePage() { code_page_declared_ = true; }

  void Select(int number);  // for the open group
  void SelectDefault() { Select(fonts_.contains(default_number_) ? default_number_ : 0); }
  std::string UseName(int number);

 private:
  struct Font {
    std::u16string name;
    int charset = kNoCharset;
    int code_page = 0;
    int slot = -1;
  };
  void Complete();
  int SlotOf(Font& font);
  int CodePageOf(const Font& font) const;

  Reading& reading_;
  std::map<int, Font> fonts_;
  Font font_;  // being defined
  int number_ = -1;
  int default_number_ = 0;
  bool code_page_declared_ = false;
};

// The file's colours, as indexes of the document's table.
class ColorTable {
 public:
  explicit ColorTable(Reading& reading) : reading_(reading) {}

  void Begin();
  void Apply(const Command& command);
  void TakeChars(std::string_view chars);
  int IndexOf(int number) const { return number > 0 && number < count_ ? indexes_[number] : 0; }

 private:
  int Enter(TColor color);

  Reading& reading_;
  std::array<std::uint8_t, 256> indexes_{};
  int count_ = 0;
  unsigned red_ = 0, green_ = 0, blue_ = 0;
};

}  // namespace quillbox::wp::rtf
