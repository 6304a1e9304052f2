#pragma once

#include "wordproc/document/objects/fields.h"
#include "wordproc/formats/html/reading/flow.h"

namespace quillbox::wp::html {

// What stands in the text for an element: pictures, controls, rules, and markup that is kept for writing back.
class Objects {
 public:
  explicit Objects(Flow& flow) : flow_(flow) {}

  void InsertImage(const Token& tag);
  void InsertControl(const Token& tag);
  void InsertRule(const Token& tag);
  void ReadBackground(const Token& body);
  void KeepComment(std::u16string_view comment);
  void KeepUnknown(const Token& token);  // a tag or an entity

 private:
  void InsertOfClass(const std::string& class_name, const Token& tag);
  void KeepAsNote(std::u16string_view markup);
  std::shared_ptr<TWPTagField> KeepAsField(std::u16string_view code, const std::string& name);
  Picture RequestBitmap(const std::string& name) const;

  Flow& flow_;
  int note_count_ = 0;
};

}  // namespace quillbox::wp::html
