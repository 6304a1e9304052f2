#pragma once

#include <map>
#include <memory>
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
  // With `shown`, a sign stands for what that choice leaves out.
  void ShowText(const std::string& stored, const CasePlace& place, const CodedSegments* shown = nullptr);
  void ScrollToSelection();  // as ShowText does, which needs the lines at their final width
  std::string StoredText();  // with the kind of line ends that it came with
  // Where the characters of that come from, also when they were moved, or copied from another text.
  TextOrigins Origins();

  void CMHintShow(THintInfo& info) override;

 protected:
  void Edited(int start, int stop) override;
  void EditsEnd() override;
  void TextLoaded() override { found_ = marked_by_ = std::nullopt; }
  void SelectionCopied() override;
  std::string SelectionInUtf8() override;
  std::vector<memo::TextPiece> PiecesOfPasted(std::string& text) override;

 private:
  class Colouring;
  struct Source;
  struct Copy;
  static Copy& LastCopy();
  int StartOf(const std::shared_ptr<const Source>& source);
  std::pair<std::shared_ptr<const Source>, memo::TextPiece> WithinSource(memo::TextPiece piece) const;
  const WordMarks::Marks& Hits();

  study::Study& study_;
  WordMarks marker_;
  MemoReader reader_;
  // The text that was shown, and those from which something was pasted. The memo's pieces count through all.
  std::map<int, std::shared_ptr<const Source>> sources_;
  std::vector<Stretch> left_out_;  // of the text, by the count
  struct Found {
    WordMarks::Marks marks;
    int text_length = 0;
  };
  std::optional<Found> found_;      // in the text as it is now
  std::optional<Found> marked_by_;  // before the edits of this update
};

}  // namespace quillbox::workbench
