#include "controls/memo/text/navigator.h"

#include <algorithm>
#include <utility>

namespace quillbox::memo {

TMemoNavigator::TMemoNavigator(MemoText& text, int offset) {
  Attach(text);
  SetOffset(offset);
}

TMemoNavigator::~TMemoNavigator() { Detach(); }

void TMemoNavigator::Attach(MemoText& text) {
  text_ = &text;
  text.navigators_.push_back(this);
}

void TMemoNavigator::Detach() {
  if (MemoText* text = std::exchange(text_, nullptr)) std::erase(text->navigators_, this);
  if (const TNotifyEvent event = std::exchange(OnDestroy, nullptr)) event(this);
}

MemoText& TMemoNavigator::Text() const {
  if (!text_) throw EInvalidOperation("The navigator has no memo");
  return *text_;
}

void TMemoNavigator::SetOffset(int offset) {
  offset_ = std::clamp(offset, 0, Text().Length() + 1);
  Invalidate();
}

void TMemoNavigator::Assign(const TMemoNavigator& other) {
  SetOffset(other.offset_);
  entries_passed_ = other.entries_passed_;
}

void TMemoNavigator::Replaced(int from, int to, int new_length) {
  if (offset_ < from) return;
  const bool behind = offset_ >= to && offset_ > from;
  offset_ = behind ? offset_ - (to - from) + new_length : from + (FollowEnd ? new_length : 0);
  Invalidate();
}

std::string TMemoNavigator::CopyText(int count) const {
  return Text().Range(offset_, offset_ + std::min(count, Text().Length() - offset_));
}

int TMemoNavigator::SetLineColumn(int column) {
  const DisplayLineRecord& line = Lines()[ParLine()];
  SetOffset(offset_ - LineColumn() + std::clamp(column, 0, line.end - line.start));
  return offset_;
}

int TMemoNavigator::EntryIndex() const {
  const ParagraphRecord& paragraph = ParRecord();
  const int column = ParColumn();
  return std::min(paragraph.EntriesBefore(column) + entries_passed_, paragraph.EntriesBefore(column + 1));
}

void TMemoNavigator::SkipEntriesHere() {
  entries_passed_ = ParRecord().EntriesBefore(ParColumn() + 1) - ParRecord().EntriesBefore(ParColumn());
}

bool TMemoNavigator::NextEntry(int limit) {
  const MemoText& text = Text();
  for (int i = ParIndex(); i < text.ParagraphCount() && text.ParagraphStart(i) <= limit; ++i) {
    const ParagraphRecord& paragraph = text.Paragraph(i);
    const int start = text.ParagraphStart(i);
    const auto next = static_cast<size_t>(paragraph.EntriesBefore(offset_ - start + 1));
    if (next == paragraph.entries.size()) continue;
    if (start + paragraph.entries[next].column > limit) return false;
    SetOffset(start + paragraph.entries[next].column);
    return true;
  }
  return false;
}

bool TMemoNavigator::PrevEntry(int limit) {
  const MemoText& text = Text();
  for (int i = ParIndex(); i >= 0 && text.ParagraphEnd(i) >= limit; --i) {
    const ParagraphRecord& paragraph = text.Paragraph(i);
    const int start = text.ParagraphStart(i);
    const int before = paragraph.EntriesBefore(offset_ - start);
    if (before == 0) continue;
    if (start + paragraph.entries[before - 1].column < limit) return false;
    SetOffset(start + paragraph.entries[before - 1].column);
    return true;
  }
  return false;
}

void TMemoNavigator::InsertEntry(DynFormatEntry entry) {
  ParagraphRecord& paragraph = ParRecord();
  entry.column = std::min(ParColumn(), paragraph.Length());
  paragraph.entries.insert(paragraph.entries.begin() + EntryIndex(), entry);
  ++entries_passed_;
  Text().Invalidate(ParIndex(), entry.column);
}

void TMemoNavigator::DeleteEntry() {
  std::vector<DynFormatEntry>& entries = ParRecord().entries;
  const auto entry = entries.begin() + EntryIndex();
  if (entry == entries.end() || entry->column != ParColumn()) throw Exception("Internal KeywordMemo error");
  entries.erase(entry);
  Text().Invalidate(ParIndex(), ParColumn());
}

}  // namespace quillbox::memo
