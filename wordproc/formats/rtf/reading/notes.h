#pragma once

#include "wordproc/formats/rtf/reading/reading.h"

namespace quillbox::wp::rtf {

// Bookmarks and footnotes.
class Notes {
 public:
  explicit Notes(Reading& reading) : reading_(reading) {}

  void BeginBookmark(char16_t mark);
  void WriteAutomaticMark();
  void BeginFootnote();
  void SetFootnoteNumber(int number);

 private:
  bool EndsWithMark() const;

  Reading& reading_;
  Footnote* footnote_ = nullptr;  // being read
};

}  // namespace quillbox::wp::rtf
