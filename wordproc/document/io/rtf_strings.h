#pragma once

#include "platform/base/lists.h"

namespace quillbox::wp {

class TWPRTFText;

// The paragraphs of the edited text as lines in the process code page, one byte for each
// character, marks and hidden text included.
class TWPRtfStrings : public TStrings {
 public:
  explicit TWPRtfStrings(TWPRTFText& text) : text_(text) {}

  int GetCount() const override;
  std::string Get(int index) const override;  // empty beyond the last
  void Put(int index, const std::string& line) override;
  void Insert(int index, const std::string& line) override;
  void Delete(int index) override;
  void Clear() override;
  void LoadFromStream(TStream& stream) override;      // the content decides the format
  void SaveToStream(TStream& stream) const override;  // as plain text

 protected:
  void SetUpdateState(bool updating) override;

 private:
  TWPRTFText& text_;
};

}  // namespace quillbox::wp
