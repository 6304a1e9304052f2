#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/ui/graphics.h"
#include "study/study.h"
#include "workbench/workbench.h"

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
  void StartText(const CasePlace& place);                      // before Find
  const CodedSegments& Segments() const { return segments_; }  // that it read
  Marks Find(const Passages& passages);

  static Marks::const_iterator From(const Marks& marks, int offset);  // the first that ends behind it
  static const Mark* At(const Marks& marks, int offset);

 private:
  void FollowCount();
  TColor ColorOf(std::string_view word, const std::string& category) const;

  study::Study& study_;
  study::CountPtr count_;
  CodedSegments segments_;
  std::string earlier_texts_;  // of the case
  std::unique_ptr<DictionaryHits> finder_;
  std::map<std::string, TColor> colors_;  // the user's own, of words and categories
};

}  // namespace quillbox::workbench
