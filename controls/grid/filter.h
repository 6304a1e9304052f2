#pragma once

#include <string>

#include "platform/base/lists.h"

namespace quillbox {

class TAdvStringGrid;

// One condition of the row filter.
class TFilterData : public TCollectionItem {
 public:
  using TCollectionItem::TCollectionItem;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;
  int Column = 0;  // a real one
  std::string Condition;
  bool CaseSensitive = true;
};

// A row is shown when all conditions accept it.
class TFilter : public TCollection {
 public:
  explicit TFilter(TAdvStringGrid* grid);
  TFilterData& operator[](int index) const { return static_cast<TFilterData&>(*Items(index)); }
  void Add(int column, const std::string& condition, bool case_sensitive = true);
  using TCollection::Add;
};

}  // namespace quillbox
