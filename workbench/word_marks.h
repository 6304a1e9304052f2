#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/ui/graphics.h"
#include "study/study.h"

namespace quillbox::workbench {

// What the last count finds of the dictionary in one text, and in which colours it is shown.
class WordMarks {
 public:
  struct Mark {
    int start, end;
    std::string category;
    TColor color;
  };
  using Marks = std::vector<Mark>;

  explicit WordMarks(study::Study& study) : study_(study) {}
  void FollowCount();
  Marks Find(std::string_view text);

  static Marks::const_iterator From(const Marks& marks, int offset);  // the first that ends behind it
  static const Mark* At(const Marks& marks, int offset);

 private:
  TColor ColorOf(std::string_view word, const std::string& category) const;

  study::Study& study_;
  study::CountPtr count_;
  std::unique_ptr<DictionaryHits> finder_;
  std::map<std::string, TColor> colors_;  // the user's own, of words and categories
};

}  // namespace quillbox::workbench
