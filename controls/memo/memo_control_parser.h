#pragma once

#include <optional>

#include "controls/memo/keyword_memo.h"
#include "spell/control_parser.h"

namespace quillbox::memo {

// Lets the spell checker walk the text of a keyword memo. X is the offset, Y always 0.
class TKeywordMemoControlParser : public spelling::TControlParser {
 public:
  void Initialize(TObject* control) override;
  char GetChar() override;
  std::string GetLine() override;
  bool MoveNext() override;
  bool MovePrevious() override;
  void SetPosition(int x, int y, spelling::PositionKind kind) override;
  TPoint GetPosition() override { return {Offset(), 0}; }
  void StartWord(int length) override;
  void ReplaceWord(const std::string& text, std::int32_t state) override;
  void IgnoreWord(std::int32_t state) override;
  void CenterOnWord() override;
  void InOneUpdate(const std::function<void()>& work) override;
  TPoint GetCursorPosition() override { return {Memo().GetSelStart(), 0}; }
  void GetSelectionPosition(TPoint& start, TPoint& end) override;
  TRect GetControlRect() override;
  TRect GetWordRect() override;

 private:
  TKeywordMemo& Memo() const;
  int Offset() const { return reading_ ? reading_->GetOffset() : 0; }

  TRef<TKeywordMemo> memo_;
  std::optional<TMemoNavigator> reading_, limit_;
};

}  // namespace quillbox::memo
