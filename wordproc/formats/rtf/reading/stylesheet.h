#pragma once

#include <map>

#include "wordproc/formats/rtf/reading/reading.h"

namespace quillbox::wp::rtf {

// The file's paragraph styles. What they define goes into the text; the document keeps those that it uses.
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
    int next = -1;
    int code_page = 0;  // of its font
    TWPRTFTextStyle own;
    std::optional<TWPRTFTextStyle> resolved;  // with what it inherits
  };
  void EndEntry(std::u16string_view name);
  void Resolve(Definition& definition);
  int Keep(const Definition& definition);  // its number in the document
  TWPRTFTextStyle LookOf(const Definition& definition) const;

  Reading& reading_;
  std::map<int, Definition> definitions_;
  Definition entry_;
  int number_ = -1;
  bool is_paragraph_style_ = true;
};

}  // namespace quillbox::wp::rtf
