#include "wordproc/document/text/extra_data.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/filer.h"
#include "wordproc/document/defs/defaults.h"
#include "wordproc/document/defs/published.h"

namespace quillbox::wp {

const ClassInfo& TWPRTFExtraDataItem::Info() {
  using I = TWPRTFExtraDataItem;
  static const ClassInfo info = ClassTable<I>("TWPRTFExtraDataItem", TCollectionItem::Info())
                                    .Field("Name", &I::Name)
                                    .Add(WideText<I>("Text", &I::Text))
                                    .Enumeration("SubType", ValueNames<TWPRTFExtraSubType>(), &I::SubType)
                                    .Set("Options", ValueNames<TWPRTFExtraDataOption>(), &I::Options);
  return info;
}

void TWPRTFExtraDataItem::DefineProperties(TFiler& filer) {
  filer.DefineBinaryProperty(
      "Data",
      [this](TStream& stream) {
        Data = stream.ReadToEnd();
        Mode = ExtraMode::Data;
      },
      [this](TStream& stream) { stream.WriteText(Data); }, Mode == ExtraMode::Data);
}

void TWPRTFExtraDataItem::ClearData() {
  Text.clear();
  Data.clear();
}

std::string TWPRTFExtraDataItem::GetDisplayName() const {
  if (Mode == ExtraMode::Text && !Text.empty()) return Name + "= \"" + Utf16ToAnsi(Text) + "\"";
  if (Mode == ExtraMode::Data && !Data.empty()) return Name + " (" + std::to_string(Data.size()) + " Bytes)";
  return Name + " <empty>";
}

bool TWPRTFExtraDataItem::IsRtfInfoName() const {
  return std::any_of(kDocumentInfoNames.begin(), kDocumentInfoNames.end(),
                     [this](std::string_view name) { return SameText(name, Name); });
}

TWPRTFExtraDataItem& TWPRTFExtraDataCollection::Add(std::string_view name, ExtraMode mode) {
  TWPRTFExtraDataItem& item = AddItem();
  item.Name = name;
  item.Mode = mode;
  return item;
}

TWPRTFExtraDataItem* TWPRTFExtraDataCollection::FindItem(std::string_view name, ExtraMode mode) {
  for (TWPRTFExtraDataItem& item : *this)
    if (item.Mode == mode && item.Name.size() == name.size() && AnsiSameText(item.Name, name)) return &item;
  return nullptr;
}

TWPRTFExtraDataItem& TWPRTFExtraDataCollection::FindOrAddDataItem(std::string_view name) {
  TWPRTFExtraDataItem* item = FindItem(name, ExtraMode::Data);
  return item ? *item : Add(name, ExtraMode::Data);
}

std::u16string TWPRTFExtraDataCollection::ReadText(std::string_view name) {
  const TWPRTFExtraDataItem* item = FindItem(name, ExtraMode::Text);
  return item ? item->Text : std::u16string();
}

void TWPRTFExtraDataCollection::WriteText(std::string_view name, std::u16string_view value) {
  if (!value.empty() || FindItem(name, ExtraMode::Text)) AppendText(name, value, false);
}

void TWPRTFExtraDataCollection::AppendText(std::string_view name, std::u16string_view value, bool append) {
  TWPRTFExtraDataItem* item = FindItem(name, ExtraMode::Text);
  if (!item) item = &Add(name);
  if (append)
    item->Text += value;
  else
    item->Text = value;
}

void TWPRTFExtraDataCollection::ClearWithDocument() {
  RemoveIf([](const TWPRTFExtraDataItem& item) { return !item.Options.Has(wpxDoNotRemoveOnClear); });
  for (TWPRTFExtraDataItem& item : *this)
    if (!item.Options.Has(wpxDoNotClear)) item.ClearData();
}

}  // namespace quillbox::wp
