#pragma once

#include <optional>
#include <string>

#include "controls/memo/keyword_memo.h"
#include "engine/memo_reader.h"
#include "workbench/word_marks.h"

namespace quillbox::workbench {

// The text of a case, with what the last count found of the dictionary in bold and in colour,
// text in braces slanted and text in brackets on yellow. The pointer over a word names its category.
class CaseMemo : public memo::TKeywordMemo {
 public:
  CaseMemo(TComponent* owner, study::Study& study);

  // Selects and shows a stretch of it, given as the engine counts: every line end as it is stored.
  // Of a formatted memo it shows the words, which are not to be changed here.
  void ShowText(const std::string& stored, const CasePlace& place);
  void ScrollToSelection();  // as ShowText does, which needs the lines at their final width
  std::string StoredText();  // with the kind of line ends that it came with
  // For each character of that its place in the text that was shown, also when it has been moved or
  // copied there; kWritten for a new one.
  static constexpr int kWritten = -1;
  std::vector<int> Origins();

  void CMHintShow(THintInfo& info) override;

 protected:
  void Edited(int start, int stop) override;
  void TextLoaded() override { hits_.reset(); }

 private:
  class Colouring;
  const WordMarks::Marks& Hits();
  void MarkAnewWhereHitsDiffer(const WordMarks::Marks& old, int growth);

  study::Study& study_;
  WordMarks marker_;
  MemoReader reader_;
  std::string shown_;
  std::optional<std::string> counted_;    // what the count read of the text, unless that was all
  std::optional<WordMarks::Marks> hits_;  // in the text as it is now
  int searched_length_ = 0;               // of the text in which they were found
};

}  // namespace quillbox::workbench
