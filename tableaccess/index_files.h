#pragma once

#include "platform/base/lists.h"

namespace quillbox {

class TAdsDataSet;

// The names of the index files that belong to a data set's table. While it is open
// the list and the open files go together.
class TAdsIndexFiles : public TStringList {
 public:
  explicit TAdsIndexFiles(TAdsDataSet& owner);
  int Add(const std::string& name) override;
  void Insert(int index, const std::string& name) override;
  void Delete(int index) override;
  void Clear() override;

 protected:
  void Changed() override;

 private:
  TAdsDataSet& owner_;
};

}  // namespace quillbox
