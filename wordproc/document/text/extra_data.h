#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "wordproc/document/defs/enum_set.h"
#include "wordproc/document/lists/published_items.h"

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

struct ExtraDataValues {
  std::string Name;
  std::u16string Text;
  std::string Data;
  ExtraMode Mode = ExtraMode::Text;
  TWPRTFExtraSubType SubType = wpxDefault;
  EnumSet<TWPRTFExtraDataOption> Options{wpxSaveToRTF, wpxLoadFromRTF};
};

// A named value that travels with the document: title, author, a variable, some bytes.
class TWPRTFExtraDataItem : public ValueItem<ExtraDataValues> {
 public:
  using ValueItem::ValueItem;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();
  void DefineProperties(TFiler& filer) override;  // the bytes

  void ClearData();
  std::string GetDisplayName() const override;
  bool IsRtfInfoName() const;
};

// Names ignore case.
class TWPRTFExtraDataCollection : public ItemCollection<TWPRTFExtraDataItem> {
 public:
  TWPRTFExtraDataItem& Add(std::string_view name, ExtraMode mode = ExtraMode::Text);
  TWPRTFExtraDataItem* FindItem(std::string_view name, ExtraMode mode);
  TWPRTFExtraDataItem& FindOrAddDataItem(std::string_view name);
  std::u16string ReadText(std::string_view name);
  void WriteText(std::string_view name, std::u16string_view value);  // an empty value adds no item
  void AppendText(std::string_view name, std::u16string_view value, bool append);
  void ClearWithDocument();  // as far as each item's options allow
};

}  // namespace quillbox::wp
