#include "controls/memo/memo_control_parser.h"

#include <algorithm>

namespace quillbox::memo {

TKeywordMemo& TKeywordMemoControlParser::Memo() const {
  if (!memo_) throw EInvalidOperation("The parser has no memo");
  return *memo_;
}

void TKeywordMemoControlParser::Initialize(TObject* control) {
  memo_ = dynamic_cast<TKeywordMemo*>(control);
  limit_.reset();
  reading_.emplace(Memo().Store());
  Memo().SetHideSelection(false);  // the word must show while the dialog has the focus
}

char TKeywordMemoControlParser::GetChar() { return Offset() < Memo().TextLength() ? reading_->CharAt() : '\0'; }

std::string TKeywordMemoControlParser::GetLine() {
  Memo().Layout().ThroughOffset(Offset());
  return Memo().GetLineText(reading_->LineIndex());
}

bool TKeywordMemoControlParser::MoveNext() {
  const int end = limit_ ? limit_->GetOffset() : Memo().TextLength();
  const bool inside = Offset() < end;
  reading_->SetOffset(Offset() + 1);
  return inside;
}

bool TKeywordMemoControlParser::MovePrevious() {
  if (Offset() == 0) return false;
  reading_->SetOffset(Offset() - 1);
  return true;
}

void TKeywordMemoControlParser::SetPosition(int x, int y, spelling::PositionKind kind) {
  const int offset = y > 0 ? Memo().TextLength() : std::min(x, Memo().TextLength());
  if (kind == spelling::PositionKind::Current) reading_->SetOffset(offset);
  if (kind == spelling::PositionKind::EndLimit) limit_.emplace(Memo().Store(), offset);
}

void TKeywordMemoControlParser::StartWord(int length) {
  Memo().SetSelStart(Offset() - length);
  Memo().SetSelLength(length);
  reading_->SetOffset(Offset() - length);
}

// Only what differs: the file may hold another letter than the one that stands for it here. A word of which little
// stays is another one, and has letters of its own.
void TKeywordMemoControlParser::ReplaceWord(const std::string& text, std::int32_t state) {
  const std::string old = Memo().GetSelText();
  auto head = static_cast<int>(std::ranges::mismatch(old, text).in1 - old.begin());
  const std::string_view gone = std::string_view(old).substr(head), fresh = std::string_view(text).substr(head);
  const auto same_end = std::mismatch(gone.rbegin(), gone.rend(), fresh.rbegin(), fresh.rend());
  auto tail = static_cast<int>(same_end.first - gone.rbegin());
  if (2 * (head + tail) < std::ssize(text)) head = tail = 0;
  Memo().SetSelStart(Memo().Editor().From() + head);
  Memo().SetSelLength(static_cast<int>(old.size()) - head - tail);
  if (old != text) Memo().SetSelText(std::string_view(text).substr(head, text.size() - head - tail));
  Memo().SetSelStart(Memo().Editor().To() + tail);
  IgnoreWord(state);  // behind the new text, or behind the old one when the memo refused
}

void TKeywordMemoControlParser::IgnoreWord(std::int32_t) { reading_->SetOffset(Memo().Editor().To()); }

void TKeywordMemoControlParser::CenterOnWord() {
  TKeywordMemo& memo = Memo();
  const MemoView& view = memo.View();
  int x = 0;
  if (!memo.GetWordWrap()) {
    const int left = view.PointOf(memo.Editor().From()).x, right = view.PointOf(memo.Editor().To()).x;
    x = view.HorizontalPosition() + (left < 0 ? left : std::max(0, right - memo.ClientWidth()));
  }
  memo.ScrollTo(std::max(0, memo.CaretLine() * memo.GetLineHeight() - memo.ClientHeight() / 2), x);
}

// A long paragraph would be laid out anew for every word that is replaced in it.
void TKeywordMemoControlParser::InOneUpdate(const std::function<void()>& work) {
  Memo().InOneUpdate([&] { Memo().Editor().InOneChange(work); });
}

void TKeywordMemoControlParser::GetSelectionPosition(TPoint& start, TPoint& end) {
  start = {Memo().Editor().From(), 0};
  end = {Memo().Editor().To(), 0};
}

TRect TKeywordMemoControlParser::GetControlRect() {
  const TPoint origin = Memo().ClientOrigin();
  return TRect::Sized(origin.x, origin.y, Memo().GetWidth(), Memo().GetHeight());
}

TRect TKeywordMemoControlParser::GetWordRect() {
  TKeywordMemo& memo = Memo();
  const TPoint start = memo.ClientToScreen(memo.View().PointOf(memo.Editor().From()));
  const TPoint end = memo.ClientToScreen(memo.View().PointOf(memo.Editor().To()));
  return {start.x, start.y, end.x, end.y + memo.GetLineHeight()};
}

}  // namespace quillbox::memo
