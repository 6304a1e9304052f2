#pragma once

#include "wordproc/formats/rtf/reading/reading.h"

namespace quillbox::wp::rtf {

// Title, author and the like, the user's properties, and named bytes.
class DocumentData {
 public:
  explicit DocumentData(Reading& reading) : reading_(reading) {}

  void Begin(const Command& command);  // a destination
  void BeginInfoItem(std::string_view word);
  void SetPropertyType(int type) { type_ = type; }

 private:
  TWPRTFExtraDataItem* ItemToLoad(ExtraMode mode);
  void BeginValue();
  void StoreBytes(std::u16string_view digits);

  Reading& reading_;
  std::string name_;
  int type_ = 0;
};

}  // namespace quillbox::wp::rtf
