#include "wordproc/formats/rtf/reading/document_data.h"

#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::rtf {
namespace {

constexpr int kMostItems = 1000;

TWPRTFExtraSubType SubTypeOf(int type) {
  switch (type) {
    case 3: return wpxNumber;
    case 11: return wpxBoolean;
    case 30: return wpxString;
    case 64: return wpxDate;
    default: return wpxDefault;
  }
}

}  // namespace

void DocumentData::Begin(const Command& command) {
  switch (command.word) {
    case Word::Info: return reading_.Enter(Destination::Info);
    case Word::DataItem: return reading_.Enter(Destination::Dropped);
    case Word::InfoItem: return BeginInfoItem(command.name == "comment" ? "doccomm" : command.name);
    case Word::PropertyValue: return BeginValue();
    case Word::DataBytes:
      return reading_.Enter(Destination::Collected, [this](std::u16string_view digits) { StoreBytes(digits); });
    default:
      return reading_.Enter(Destination::Collected, [this](std::u16string_view name) { name_ = NameOf(name); });
  }
}

void DocumentData::BeginInfoItem(std::string_view word) {
  name_ = word;
  type_ = 0;
  for (const std::string_view name : kDocumentInfoNames)
    if (ascii::Same(name, word)) name_ = name;
  BeginValue();
}

void DocumentData::BeginValue() {
  reading_.Enter(Destination::Collected, [this](std::u16string_view value) {
    TWPRTFExtraDataItem* item = ItemToLoad(ExtraMode::Text);
    if (!item) return;
    item->Text = value.substr(std::min(value.find_first_not_of(u' '), value.size()));
    item->SubType = SubTypeOf(type_);
  });
}

void DocumentData::StoreBytes(std::u16string_view digits) {
  TWPRTFExtraDataItem* item = ItemToLoad(ExtraMode::Data);
  if (!item) return;
  item->Data.clear();
  for (; digits.size() >= 2 && WPIsHexDigit(digits[0]) && WPIsHexDigit(digits[1]); digits.remove_prefix(2))
    item->Data += static_cast<char>(HexDigitValue(digits[0]) << 4 | HexDigitValue(digits[1]));
}

TWPRTFExtraDataItem* DocumentData::ItemToLoad(ExtraMode mode) {
  TWPRTFExtraDataCollection& items = reading_.text.RTFVariables;
  const std::string name = std::exchange(name_, {});
  if (name.empty()) return nullptr;
  if (TWPRTFExtraDataItem* item = items.FindItem(name, mode))
    return item->Options.Has(wpxLoadFromRTF) ? item : nullptr;
  return reading_.Loads(loDontAddRTFVariables) || items.Count() >= kMostItems ? nullptr : &items.Add(name, mode);
}

}  // namespace quillbox::wp::rtf
