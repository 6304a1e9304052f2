#pragma once

#include "study/study.h"

namespace quillbox::study {

// The table has one cursor, so one pass at a time may walk through it.
class Study::Pass {
 public:
  explicit Pass(Study& study) : study_(study) {
    if (study.in_pass_) throw Exception("The cases are being read. Wait until that has ended, or press Stop.");
    study.in_pass_ = true;
  }
  // For one that makes a result of what the texts say.
  Pass(Study& study, const CodedSegments& segments) : Pass(study) {
    study.data_.RefuseToReadChanges();
    study.data_.Cases().Segments = segments;
  }
  ~Pass() {
    study_.data_.Cases().Segments = {};
    study_.in_pass_ = false;
  }
  Pass(const Pass&) = delete;
  Pass& operator=(const Pass&) = delete;

 private:
  Study& study_;
};

}  // namespace quillbox::study
