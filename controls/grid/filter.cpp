#include "controls/grid/filter.h"

#include "controls/grid/adv_grid.h"
#include "platform/base/properties.h"

namespace quillbox {

const ClassInfo& TFilterData::Info() {
  static const ClassInfo info = ClassTable<TFilterData>("TFilterData", TCollectionItem::Info())
                                    .Field("Column", &TFilterData::Column, std::int64_t{0})
                                    .Field("Condition", &TFilterData::Condition)
                                    .Field("CaseSensitive", &TFilterData::CaseSensitive, true);
  return info;
}
const ClassInfo& TFilterData::Class() const { return Info(); }

void TFilterData::Assign(const TPersistent& source) {
  if (dynamic_cast<const TFilterData*>(&source))
    CopyProperties(source, *this);
  else
    TCollectionItem::Assign(source);
}

TFilter::TFilter(TAdvStringGrid* grid)
    : TCollection([](TCollection* filter) { return new TFilterData(filter); }, grid) {}

void TFilter::Add(int column, const std::string& condition, bool case_sensitive) {
  auto& item = static_cast<TFilterData&>(*Add());
  item.Column = column;
  item.Condition = condition;
  item.CaseSensitive = case_sensitive;
}

}  // namespace quillbox
