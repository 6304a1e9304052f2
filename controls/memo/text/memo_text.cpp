#include "controls/memo/text/memo_text.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "controls/memo/text/navigator.h"

namespace quillbox::memo {
namespace {

// Keeps the lines before an edit at `column`, and lets the last of them reach to the end.
void CutLines(ParagraphRecord& paragraph, int column) {
  paragraph.lines.resize(paragraph.LineOf(std::max(0, column - 1)) + 1);
  paragraph.lines.back().end = paragraph.Length();
}

}  // namespace

void RaiseIndexError() { throw ERangeError("List index out of bounds"); }

MemoText::MemoText(TComponent* memo) : memo_(memo) { Assign({}); }

MemoText::~MemoText() {
  while (!navigators_.empty()) navigators_.back()->Detach();
}

const ParagraphRecord& MemoText::Paragraph(int index) const {
  if (index < 0 || index >= ParagraphCount()) RaiseIndexError();
  return *paragraphs_[index];
}

ParagraphRecord& MemoText::Paragraph(int index) {
  if (index < 0 || index >= ParagraphCount()) RaiseIndexError();
  return *paragraphs_[index];
}

int MemoText::ParagraphStart(int index) const {
  if (index < 0 || index >= ParagraphCount()) RaiseIndexError();
  return offsets_.Start(index);
}

TextPlace MemoText::PlaceOf(int offset) const {
  offset = std::clamp(offset, 0, Length() + 1);
  const int paragraph = offsets_.ItemAt(offset);
  return {paragraph, offset - offsets_.Start(paragraph)};
}

char MemoText::CharAt(int offset) const {
  if (offset < 0 || offset > Length() + 1) RaiseIndexError();
  const TextPlace place = PlaceOf(offset);
  const ParagraphRecord& paragraph = Paragraph(place.paragraph);
  const int beyond = place.column - paragraph.Length();
  return beyond < 0 ? paragraph.text[place.column] : kBreak[beyond];
}

std::string MemoText::Range(int from, int to) const {
  from = std::max(from, 0);
  to = std::min(to, Length());
  if (from >= to) return {};
  const auto wanted = static_cast<size_t>(to - from);
  std::string result;
  result.reserve(wanted);
  const TextPlace place = PlaceOf(from);
  auto skip = static_cast<size_t>(place.column);
  for (int i = place.paragraph; result.size() < wanted; ++i) {
    for (const std::string_view piece : {std::string_view(paragraphs_[i]->text), kBreak}) {
      const size_t skipped = std::min(skip, piece.size());
      result += piece.substr(skipped, wanted - result.size());
      skip -= skipped;
    }
  }
  return result;
}

unsigned MemoText::StaticStyleAt(TextPlace place) const {
  if (!StaticFormat) return 0;
  const ParagraphRecord& paragraph = Paragraph(place.paragraph);
  const std::string_view before = std::string_view(paragraph.text).substr(0, place.column);
  if (!paragraph.laid_out) return paragraph.static_style ^ StylesToggledBy(before);
  const DisplayLineRecord& line = paragraph.lines[paragraph.LineOf(place.column)];
  return line.static_style ^ StylesToggledBy(before.substr(line.start));
}

int MemoText::LineOf(int offset) const {
  const TextPlace place = PlaceOf(offset);
  return FirstLine(place.paragraph) + Paragraph(place.paragraph).LineOf(place.column);
}

int MemoText::LineStart(int line) const {
  line = std::clamp(line, 0, LineCount() - 1);
  const int index = ParagraphOfLine(line);
  return ParagraphStart(index) + Paragraph(index).lines[line - FirstLine(index)].start;
}

int MemoText::LineEnd(int line) const {
  line = std::clamp(line, 0, LineCount() - 1);
  const int index = ParagraphOfLine(line);
  return ParagraphStart(index) + Paragraph(index).lines[line - FirstLine(index)].end;
}

void MemoText::Replace(int from, int to, std::string_view text) {
  if (text.size() > static_cast<size_t>(kLongestText - Length() + (to - from))) throw Exception("Text too long");
  ReplaceParagraphs(PlaceOf(from), PlaceOf(to), text);
  for (TMemoNavigator* navigator : navigators_) navigator->Replaced(from, to, static_cast<int>(text.size()));
}

void MemoText::ReplaceParagraphs(TextPlace from, TextPlace to, std::string_view text) {
  ParagraphRecord& first = Paragraph(from.paragraph);
  const int gone = to.paragraph - from.paragraph;
  std::vector<std::unique_ptr<ParagraphRecord>> added;
  size_t end = text.find(kBreak);
  if (gone == 0 && end == text.npos) {
    first.text.replace(from.column, to.column - from.column, text);
  } else {
    const std::string tail = Paragraph(to.paragraph).text.substr(to.column);
    first.text.replace(from.column, first.text.npos, text.substr(0, end));
    while (end != text.npos) {
      text.remove_prefix(end + kBreak.size());
      end = text.find(kBreak);
      added.push_back(std::make_unique<ParagraphRecord>());
      added.back()->text = text.substr(0, end);
    }
    (added.empty() ? first : *added.back()).text += tail;
  }
  first.marked = false;
  const int widest = std::max_element(first.lines.begin(), first.lines.end(), [](const auto& a, const auto& b) {
                       return a.width < b.width;
                     })->width;
  CutLines(first, from.column);
  first.lines.back().width = widest;  // so that the layout still knows how wide it was

  std::vector<int> lengths{first.Length() + kBreakLength}, line_counts{first.LineCount()};
  for (const auto& paragraph : added) {
    paragraph->lines.back().end = paragraph->Length();
    lengths.push_back(paragraph->Length() + kBreakLength);
    line_counts.push_back(1);
  }
  offsets_.Replace(from.paragraph, gone + 1, lengths);
  first_lines_.Replace(from.paragraph, gone + 1, line_counts);
  const auto behind = paragraphs_.begin() + from.paragraph + 1;
  paragraphs_.insert(paragraphs_.erase(behind, behind + gone), std::make_move_iterator(added.begin()),
                     std::make_move_iterator(added.end()));

  const int last = from.paragraph + static_cast<int>(added.size());
  if (gone > 0) ++shrinkings_;
  if (!AllLaidOut() && stale_to_ > from.paragraph) {
    stale_from_ = std::min(stale_from_, from.paragraph);
    stale_to_ = std::max(stale_to_ - to.paragraph, 1) + last;
  }
  Invalidate(from.paragraph, from.column);
  if (last > from.paragraph) Invalidate(last);
  if (StaticFormat) CarryStaticStyle(from.paragraph, last);
}

// Hands the style on through the changed paragraphs, and further for as long as it differs.
void MemoText::CarryStaticStyle(int first, int last) {
  for (int i = first; i + 1 < ParagraphCount(); ++i) {
    const unsigned style = paragraphs_[i]->static_style ^ StylesToggledBy(paragraphs_[i]->text);
    if (std::exchange(paragraphs_[i + 1]->static_style, style) != style)
      Invalidate(i + 1);
    else if (i >= last)
      return;
  }
}

void MemoText::Assign(std::vector<ParagraphRecord> paragraphs) {
  if (paragraphs.empty()) paragraphs.emplace_back();
  std::vector<int> lengths, line_counts;
  std::int64_t total = -kBreakLength;
  for (ParagraphRecord& paragraph : paragraphs) {
    total += static_cast<std::int64_t>(paragraph.text.size()) + kBreakLength;
    if (total > kLongestText) throw Exception("Text too long");
    paragraph.lines.back().end = paragraph.Length();
    lengths.push_back(paragraph.Length() + kBreakLength);
    line_counts.push_back(paragraph.LineCount());
  }
  paragraphs_.clear();
  for (ParagraphRecord& paragraph : paragraphs)
    paragraphs_.push_back(std::make_unique<ParagraphRecord>(std::move(paragraph)));
  offsets_.Replace(0, offsets_.Count(), lengths);
  first_lines_.Replace(0, first_lines_.Count(), line_counts);
  stale_from_ = 0;
  stale_to_ = ParagraphCount();
  ++shrinkings_;
  if (StaticFormat) CarryStaticStyle(0, ParagraphCount());
  for (TMemoNavigator* navigator : navigators_) navigator->SetOffset(0);
}

void MemoText::Invalidate(int paragraph, int from_column) {
  ParagraphRecord& record = Paragraph(paragraph);
  record.laid_out = false;
  record.unchanged_columns = std::min(record.unchanged_columns, from_column);
  const bool others = !AllLaidOut();
  stale_from_ = others ? std::min(stale_from_, paragraph) : paragraph;
  stale_to_ = others ? std::max(stale_to_, paragraph + 1) : paragraph + 1;
}

void MemoText::FirstStaleIsDone() {
  ParagraphRecord& record = Paragraph(stale_from_);
  record.laid_out = true;
  record.unchanged_columns = record.Length();
  first_lines_.SetSize(stale_from_++, record.LineCount());
}

}  // namespace quillbox::memo
