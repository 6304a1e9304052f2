#include "app/case_editor/document_parser.h"

#include <algorithm>
#include <utility>

#include "platform/base/ansi.h"
#include "platform/base/scope_guards.h"
#include "platform/base/text_tools.h"
#include "wordproc/engine/editing/part.h"

namespace quillbox {
namespace {

constexpr size_t kWordsWorthOneSnapshot = 20;  // for Undo, which otherwise keeps the paragraph of each

}  // namespace

void SelectWords(wp::TWPCustomRtfEdit& editor, const PlacedText& words, int start, int end) {
  start = std::clamp<int>(start, 0, words.text.size());
  end = std::clamp<int>(end, start, words.text.size());
  editor.HideSelection();
  editor.SetCursorPosition(words.places[start]);
  if (end > start) editor.SetSelection(words.places[start], words.places[end - 1] + 1 - words.places[start]);
}

// From the end on, so that the places in front stay true. Stretches that only blanks part get one sign.
void PutSignsForLeftOut(wp::TWPCustomRtfEdit& editor, const CodedSegments& segments, int start, int end) {
  const PlacedText words = WordsOf(editor.Document(), segments);
  const std::string_view text = words.text;
  const auto only_blanks = [text](size_t from, size_t to) {
    return Trimmed(text.substr(from, to - from), " \t\r\n\xA0").empty();
  };
  for (size_t i = words.left_out.size(); i-- > 0;) {
    const int to = std::min<int>(words.left_out[i].end, end);
    while (i > 0 && only_blanks(words.left_out[i - 1].end, words.left_out[i].begin)) --i;
    const int from = std::max<int>(words.left_out[i].begin, start);
    if (from >= to) continue;
    SelectWords(editor, words, from, to);
    editor.SetSelText(ShownPart(words, from, to));
  }
  const PlacedText shown = WordsOf(editor.Document());
  const auto behind = text.size() - std::min<size_t>(end, text.size());
  SelectWords(editor, shown, start, static_cast<int>(shown.text.size() - behind));
}

void DocumentParser::Initialize(TObject*) {
  offset_ = word_end_ = 0;
  limit_.reset();
}

std::string DocumentParser::GetLine() {
  const std::string& text = Text();
  const size_t start = offset_ == 0 ? 0 : text.rfind('\n', offset_ - 1) + 1;
  return text.substr(start, text.find('\r', start) - start);
}

bool DocumentParser::MoveNext() {
  const bool inside = offset_ < limit_.value_or(Length());
  offset_ = std::min(offset_ + 1, Length());
  return inside;
}

bool DocumentParser::MovePrevious() {
  if (offset_ == 0) return false;
  --offset_;
  return true;
}

void DocumentParser::SetPosition(int x, int y, spelling::PositionKind kind) {
  const int offset = y > 0 ? Length() : std::clamp(x, 0, Length());
  if (kind == spelling::PositionKind::Current) offset_ = offset;
  if (kind == spelling::PositionKind::EndLimit) limit_ = offset;
}

void DocumentParser::StartWord(int length) {
  word_end_ = std::exchange(offset_, std::max(offset_ - length, 0));
  if (!in_update_) SelectWords(editor_, words_(), offset_, word_end_);
}

void DocumentParser::ReplaceWord(const std::string& text, std::int32_t state) {
  if (!in_update_) return InOneUpdate([&] { ReplaceWord(text, state); });
  const auto is_first = [this] { return replacements_.empty() || word_end_ <= replacements_.front().start; };
  if (!is_first() && offset_ - growth_ < replacements_.back().end) ReplaceInDocument();
  if (replacements_.empty()) text_ = words_().text;
  if (is_first())
    replacements_.push_front({offset_, word_end_, text});
  else
    replacements_.push_back({offset_ - growth_, word_end_ - growth_, text});
  text_.replace(offset_, word_end_ - offset_, text);
  const int growth = static_cast<int>(text.size()) - (word_end_ - offset_);
  growth_ += growth;
  word_end_ += growth;
  if (limit_ && *limit_ > offset_) *limit_ += growth;
  IgnoreWord(state);
}

void DocumentParser::InOneUpdate(const std::function<void()>& work) {
  const ScopedValue updating(in_update_, true);
  try {
    work();
  } catch (...) {
    ReplaceInDocument();
    throw;
  }
  ReplaceInDocument();
}

// From the end on, so that the places of the words in front stay true.
void DocumentParser::ReplaceInDocument() {
  if (replacements_.empty()) return;
  const PlacedText old = words_();
  const std::deque<Replacement> replacements = std::exchange(replacements_, {});
  growth_ = 0;
  editor_.ApplyEdit([&] {
    const ScopedValue told_once(editor_.OnChange, TNotifyEvent());
    const wp::BulkUpdate update(editor_);
    const wp::SeparateStep step(editor_.Document(), wp::UndoAction::Input);
    std::optional<wp::WholeTextUndo> one_snapshot;
    if (replacements.size() > kWordsWorthOneSnapshot)
      one_snapshot.emplace(editor_.Document(), wp::UndoAction::Input);
    std::for_each(replacements.rbegin(), replacements.rend(),
                  [&](const Replacement& replacement) { Replace(old, replacement); });
  });
  // The editor may have refused some.
  const int missing = Length() - static_cast<int>(text_.size());
  offset_ += missing;
  word_end_ += missing;
  if (limit_) *limit_ += missing;
  SelectWords(editor_, words_(), word_end_, word_end_);
}

// Ones that the character set lacks: others stand for them among the words.
bool DocumentParser::HasForeignLetters(const PlacedText& words, const Replacement& replacement) const {
  const int first = words.places[replacement.start];
  const wp::TextPos word = editor_.Document().Edited().PosAt(first);
  for (int i = replacement.start; i < replacement.end; ++i) {
    const char16_t letter = word.par->CharAt(word.offset + words.places[i] - first);
    if (AnsiToUtf16({&words.text[i], 1}) != std::u16string(1, letter)) return true;
  }
  return false;
}

// Only what differs is replaced, and one stretch between marks at a time: a code may begin or
// end inside the word.
void DocumentParser::Replace(const PlacedText& old, const Replacement& replacement) {
  int start = replacement.start, end = replacement.end;
  std::string_view fresh = replacement.text;
  const auto may_spare = [&] { return end - start > 1 && !fresh.empty(); };  // one letter must lend its look
  for (; may_spare() && old.text[start] == fresh.front(); ++start) fresh.remove_prefix(1);
  for (; may_spare() && old.text[end - 1] == fresh.back(); --end) fresh.remove_suffix(1);
  // A word of which little stays is another one, and has letters of its own.
  if (2 * fresh.size() > replacement.text.size() && HasForeignLetters(old, replacement)) {
    start = replacement.start, end = replacement.end;
    fresh = replacement.text;
  }

  while (end > start) {
    int from = end - 1;
    while (from > start && old.places[from] - old.places[from - 1] <= 1) --from;
    SelectWords(editor_, old, from, end);
    editor_.SetSelText(from == start ? fresh : std::string_view());
    end = from;
  }
}

void DocumentParser::GetSelectionPosition(TPoint& start, TPoint& end) {
  start = end = GetCursorPosition();
  if (!editor_.HasSelection()) return;
  start.x = words_().OffsetOf(editor_.GetSelStart());
  end.x = words_().OffsetOf(editor_.GetSelStart() + editor_.GetSelLength());
}

TRect DocumentParser::GetControlRect() {
  const TPoint origin = editor_.ClientOrigin();
  return TRect::Sized(origin.x, origin.y, editor_.GetWidth(), editor_.GetHeight());
}

TRect DocumentParser::GetWordRect() {
  const TRect caret = editor_.Engine().View.CaretRect();
  const TPoint origin = editor_.ClientToScreen({caret.left, caret.top});
  return TRect::Sized(origin.x, origin.y, caret.Width(), caret.Height());
}

}  // namespace quillbox
