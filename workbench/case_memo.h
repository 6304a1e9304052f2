#pragma once

#include <optional>
#include <string>

#include "controls/memo/keyword_memo.h"
#include "workbench/word_marks.h"

namespace quillbox::workbench {

// The text of a case, with what the last count found of the dictionary in bold and in colour,
// text in braces slanted and text in brackets on yellow. The pointer over a word names its category.
class CaseMemo : public memo::TKeywordMemo {
 public:
  CaseMemo(TComponent* owner, study::Study& study);

  // Selects and shows a stretch of it, given as the engine counts: every line end as it is stored.
  void ShowText(const std::string& text, int position = 0, int length = 0);
  std::string StoredText();  // with the kind of line ends that it came with

  void CMHintShow(THintInfo& info) override;

 protected:
  void Edited(int start, int stop) override;
  void TextLoaded() override { hits_.reset(); }

 private:
  class Colouring;
  const WordMarks::Marks& Hits();

  study::Study& study_;
  WordMarks marker_;
  std::optional<WordMarks::Marks> hits_;  // in the text as it is now
};

}  // namespace quillbox::workbench
