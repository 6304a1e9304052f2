#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

#include "wordproc/document/defs/enum_set.h"

namespace quillbox::wp {

enum TWPRTFExtraSubType : std::uint8_t { wpxDefault, wpxString, wpxNumber, wpxBoolean, wpxDate };
enum TWPRTFExtraDataOption : std::uint8_t {
  wpxSaveToRTF,
  wpxLoadFromRTF,
  wpxDoNotClear,
  wpxDoNotRemoveOnClear,
  wpxInvisible,
};
enum class ExtraMode : std::uint8_t { Text, Data };

// A named value that travels with the document: title, author, a variable, some bytes.
struct TWPRTFExtraDataItem {
  std::string Name;
  std::u16string Text;
  std::string Data;
  ExtraMode Mode = ExtraMode::Text;
  TWPRTFExtraSubType SubType = wpxDefault;
  EnumSet<TWPRTFExtraDataOption> Options{wpxSaveToRTF, wpxLoadFromRTF};

  void ClearData();
  std::string GetDisplayName() const;
  bool IsRtfInfoName() const;
};

// Names ignore case. Adding leaves the other items where they are.
class TWPRTFExtraDataCollection {
 public:
  int Count() const { return static_cast<int>(items_.size()); }
  TWPRTFExtraDataItem& GetItem(int index) { return items_.at(index); }
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }

  TWPRTFExtraDataItem& Add(std::string_view name, ExtraMode mode = ExtraMode::Text);
  void Delete(int index);
  TWPRTFExtraDataItem* FindItem(std::string_view name, ExtraMode mode);
  TWPRTFExtraDataItem& FindOrAddDataItem(std::string_view name);
  std::u16string ReadText(std::string_view name);
  void WriteText(std::string_view name, std::u16string_view value);  // an empty value adds no item
  void AppendText(std::string_view name, std::u16string_view value, bool append);
  void ClearWithDocument();  // as far as each item's options allow

 private:
  std::deque<TWPRTFExtraDataItem> items_;
};

}  // namespace quillbox::wp
