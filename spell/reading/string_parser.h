#pragma once

#include <optional>
#include <string>

#include "spell/control_parser.h"

namespace quillbox::spelling {

// Walks a string of the caller's, and changes it in place. It is one line, and X counts from 1.
class TStringParser : public TControlParser {
 public:
  explicit TStringParser(std::string& text) : text_(text) {}
  void Initialize(TObject* control) override;

  char GetChar() override { return x_ <= Length() ? text_[x_ - 1] : '\0'; }
  std::string GetLine() override { return text_; }
  bool MoveNext() override;
  bool MovePrevious() override;
  void SetPosition(int x, int y, PositionKind kind) override;
  TPoint GetPosition() override { return {x_, 0}; }
  void StartWord(int length) override;
  void ReplaceWord(const std::string& text, std::int32_t state) override;
  void IgnoreWord(std::int32_t state) override { x_ += word_length_; }
  void CenterOnWord() override {}
  TPoint GetCursorPosition() override { return GetPosition(); }
  void GetSelectionPosition(TPoint& start, TPoint& end) override { start = end = GetPosition(); }
  TRect GetControlRect() override { return {-1, -1, -1, -1}; }
  TRect GetWordRect() override { return GetControlRect(); }

 private:
  int Length() const { return static_cast<int>(text_.size()); }

  std::string& text_;
  int x_ = 1;
  std::optional<int> limit_;
  int word_length_ = 0;
};

}  // namespace quillbox::spelling
