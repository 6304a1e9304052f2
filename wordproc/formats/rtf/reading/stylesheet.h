#pragma once

#include <map>

#include "wordproc/formats/rtf/reading/reading.h"

namespace quillbox::wp::rtf {

// The file's paragraph styles. The document keeps their names; what they define goes into the text.
class StyleSheet {
 public:
  explicit StyleSheet(Reading& reading) : reading_(reading) {}

  void BeginEntry();
  void NoteWord(const Command& command);  // any word inside an entry
  void Select(int number);                // \s in the text

 private:
  struct Definition {
    std::string name;
    int based_on = -1;
    int code_page = 0;  // of its font
    TWPRTFTextStyle own;
    std::optional<TWPRTFTextStyle> resolved;  // with what it inherits
  };
  void EndEntry(std::u16string_view name);
  void Resolve(Definition& definition);

  Reading& reading_;
  std::map<int, Definition> definitions_;
  Definition entry_;
  int number_ = -1;
  bool is_paragraph_style_ = true;
};

}  // namespace quillbox::wp::rtf
