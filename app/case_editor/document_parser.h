#pragma once

#include <climits>
#include <deque>
#include <functional>
#include <optional>
#include <string>

#include "engine/memo_reader.h"
#include "spell/control_parser.h"
#include "wordproc/ui/editor/rtf_edit.h"

namespace quillbox {

// Lets the spell checker walk the words of a formatted text as the count reads them: without
// what is hidden, and across the marks of coded segments. X is the offset in those words, Y is 0.
class DocumentParser : public spelling::TControlParser {
 public:
  using Words = std::function<const PlacedText&()>;  // of the text as it is now
  DocumentParser(wp::TWPCustomRtfEdit& editor, Words words) : editor_(editor), words_(std::move(words)) {}

  void Initialize(TObject*) override;
  char GetChar() override { return offset_ < Length() ? Text()[offset_] : '\0'; }
  std::string GetLine() override;
  bool MoveNext() override;
  bool MovePrevious() override;
  void SetPosition(int x, int y, spelling::PositionKind kind) override;
  TPoint GetPosition() override { return {offset_, 0}; }
  void StartWord(int length) override;
  void ReplaceWord(const std::string& text, std::int32_t state) override;
  void IgnoreWord(std::int32_t) override { offset_ = word_end_; }
  void CenterOnWord() override { editor_.KeepCursorVisible(); }
  void InOneUpdate(const std::function<void()>& work) override;
  TPoint GetCursorPosition() override { return {words_().OffsetOf(editor_.GetCursorOffset()), 0}; }
  void GetSelectionPosition(TPoint& start, TPoint& end) override;
  TRect GetControlRect() override;
  TRect GetWordRect() override;

 private:
  struct Replacement {
    int start, end;  // in the words of the document
    std::string text;
  };

  const std::string& Text() const { return replacements_.empty() ? words_().text : text_; }
  int Length() const { return static_cast<int>(Text().size()); }
  void ReplaceInDocument();
  bool HasForeignLetters(const PlacedText& words, const Replacement& replacement) const;
  void Replace(const PlacedText& old, const Replacement& replacement);

  wp::TWPCustomRtfEdit& editor_;
  Words words_;
  int offset_ = 0, word_end_ = 0;
  std::optional<int> limit_;

  // After each change of the document its words must be read anew. So an update replaces them in a text of its
  // own, and in the document at its end.
  bool in_update_ = false;
  std::deque<Replacement> replacements_;  // in the order of the text: a check goes forward, and its Undo back
  std::string text_;                      // once there are any
  int growth_ = 0;
};

// Selects a stretch of the words in the document that they came from.
void SelectWords(wp::TWPCustomRtfEdit& editor, const PlacedText& words, int start, int end);

// Replaces what the segments leave out of a stretch of the words by "[...]", and selects that stretch.
void PutSignsForLeftOut(wp::TWPCustomRtfEdit& editor, const CodedSegments& segments, int start = 0,
                        int end = INT_MAX);

}  // namespace quillbox
