#include "spell/ui/edit_parser.h"

#include <tuple>

namespace quillbox::spelling {

TCustomEdit& TWinAPIControlParser::Edit() const {
  if (!edit_) throw EInvalidOperation("The parser has no edit control");
  return *edit_;
}

void TWinAPIControlParser::Initialize(TObject* control) {
  edit_ = dynamic_cast<TCustomEdit*>(control);
  limit_.reset();
  word_start_ = word_length_ = 0;
  SetPosition(0, 0, PositionKind::Current);
}

void TWinAPIControlParser::FetchLine() {
  line_ = at_.y < Edit().LineCount() ? Edit().LineText(at_.y) + "\r\n" : "";
}

bool TWinAPIControlParser::WithinLimit() const {
  return !limit_ || std::tie(at_.y, at_.x) <= std::tie(limit_->y, limit_->x);
}

char TWinAPIControlParser::GetChar() { return at_.x < std::ssize(line_) && WithinLimit() ? line_[at_.x] : '\0'; }

bool TWinAPIControlParser::MoveNext() {
  if (line_.empty()) return false;
  if (++at_.x >= std::ssize(line_)) SetPosition(0, at_.y + 1, PositionKind::Current);
  return !line_.empty() && WithinLimit();
}

bool TWinAPIControlParser::MovePrevious() {
  if (at_ == TPoint{}) return false;
  if (--at_.x >= 0) return true;
  SetPosition(0, at_.y - 1, PositionKind::Current);
  at_.x = std::max(0, static_cast<int>(line_.size()) - 1);
  return true;
}

void TWinAPIControlParser::SetPosition(int x, int y, PositionKind kind) {
  if (kind == PositionKind::EndLimit) limit_ = TPoint{x, y};
  if (kind != PositionKind::Current) return;
  at_.y = std::clamp(y, 0, Edit().LineCount());
  FetchLine();
  at_.x = std::clamp(x, 0, std::max(0, static_cast<int>(line_.size()) - 1));
}

void TWinAPIControlParser::StartWord(int length) {
  at_.x = std::max(0, at_.x - length);
  word_start_ = line_.empty() ? static_cast<int>(Edit().GetText().size()) : Edit().LineStart(at_.y) + at_.x;
  word_length_ = length;
  Edit().Select(word_start_, length);
}

void TWinAPIControlParser::ReplaceWord(const std::string& text, std::int32_t) {
  const int length = static_cast<int>(text.size());
  Edit().Select(word_start_, word_length_);
  Edit().SetSelText(text);
  if (limit_ && limit_->y == at_.y) limit_->x += length - word_length_;
  SetPosition(at_.x + length, at_.y, PositionKind::Current);
}

void TWinAPIControlParser::CenterOnWord() {
  TCustomEdit& edit = Edit();
  const int visible = edit.ClientHeight() / edit.Font().Metrics().height;
  edit.ScrollLines(at_.y - edit.FirstVisibleLine() - visible / 2);
  edit.ScrollCaretIntoView();
}

TPoint TWinAPIControlParser::PositionOf(int place) const {
  const int line = Edit().LineFromPlace(place);
  return {place - Edit().LineStart(line), line};
}

void TWinAPIControlParser::GetSelectionPosition(TPoint& start, TPoint& end) {
  start = GetCursorPosition();
  end = PositionOf(Edit().GetSelStart() + Edit().GetSelLength());
}

TRect TWinAPIControlParser::GetControlRect() {
  const TPoint origin = Edit().ClientOrigin();
  return TRect::Sized(origin.x, origin.y, Edit().GetWidth(), Edit().GetHeight());
}

TRect TWinAPIControlParser::GetWordRect() {
  TCustomEdit& edit = Edit();
  const TPoint start = edit.ClientToScreen(edit.PointOfPlace(edit.GetSelStart()));
  const TPoint end = edit.ClientToScreen(edit.PointOfPlace(edit.GetSelStart() + edit.GetSelLength()));
  return {start.x, start.y, end.x, end.y + edit.Font().Metrics().height};
}

}  // namespace quillbox::spelling
