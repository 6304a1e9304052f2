#include "platform/data/dataset/field_defs.h"

#include "platform/base/collation.h"

namespace quillbox {
namespace {

template <class Items>
int IndexOfName(const Items& items, std::string_view name) {
  for (size_t i = 0; i < items.size(); ++i) {
    if (SameText(items[i].name, name)) return static_cast<int>(i);
  }
  return -1;
}

}  // namespace

int TFieldDefs::IndexOf(std::string_view name) const { return IndexOfName(items_, name); }
int TIndexDefs::IndexOf(std::string_view name) const { return IndexOfName(items_, name); }

const TIndexDef* TIndexDefs::FindForFields(std::string_view fields) const {
  for (const TIndexDef& def : items_) {
    if (SameText(def.fields, fields)) return &def;
  }
  for (const TIndexDef& def : items_) {
    const std::string_view own = def.fields;
    if (own.size() > fields.size() && own[fields.size()] == ';' && SameText(own.substr(0, fields.size()), fields)) {
      return &def;
    }
  }
  return nullptr;
}

}  // namespace quillbox
