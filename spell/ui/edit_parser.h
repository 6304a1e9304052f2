#pragma once

#include <optional>
#include <string>

#include "platform/ui/text_controls.h"
#include "spell/control_parser.h"

namespace quillbox::spelling {

// Walks the text of an edit or a plain memo. Lines and characters count from 0, and every line
// ends with CR LF, the last one too.
class TWinAPIControlParser : public TControlParser {
 public:
  void Initialize(TObject* control) override;
  char GetChar() override;
  std::string GetLine() override { return line_; }
  bool MoveNext() override;
  bool MovePrevious() override;
  void SetPosition(int x, int y, PositionKind kind) override;
  TPoint GetPosition() override { return at_; }
  void StartWord(int length) override;
  void ReplaceWord(const std::string& text, std::int32_t state) override;
  void IgnoreWord(std::int32_t state) override { at_.x += word_length_; }
  void CenterOnWord() override;
  TPoint GetCursorPosition() override { return PositionOf(Edit().GetSelStart()); }
  void GetSelectionPosition(TPoint& start, TPoint& end) override;
  TRect GetControlRect() override;
  TRect GetWordRect() override;

 private:
  TCustomEdit& Edit() const;
  TPoint PositionOf(int place) const;
  void FetchLine();
  bool WithinLimit() const;

  TRef<TCustomEdit> edit_;
  TPoint at_;
  std::optional<TPoint> limit_;
  std::string line_;  // the one at at_.y; empty behind the last
  int word_start_ = 0, word_length_ = 0;
};

}  // namespace quillbox::spelling
