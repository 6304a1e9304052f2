#include "controls/memo/layout/memo_layout.h"

#include <algorithm>

#include "platform/base/scope_guards.h"

namespace quillbox::memo {
namespace {

int WidestLine(const ParagraphRecord& paragraph) {
  int widest = 0;
  for (const DisplayLineRecord& line : paragraph.lines) widest = std::max(widest, line.width);
  return widest;
}

}  // namespace

bool MemoLayout::SetMeasures(const MemoFonts& fonts, int width) {
  if (width_ == width && fonts == measure_.Fonts()) return false;
  if (fonts != measure_.Fonts()) measure_ = TextMeasure(fonts);
  width_ = width;
  for (int i = 0; i < text_.ParagraphCount(); ++i) text_.Invalidate(i);
  return true;
}

template <class Condition>
void MemoLayout::WorkWhile(const Condition& more) {
  constexpr int kParagraphsPerReport = 256;
  if (working_) return;
  const ScopedValue busy(working_, true);
  for (int done = 1; !text_.AllLaidOut() && more(); ++done) {
    FormatParagraph(text_.FirstStale());
    if (OnProgress && done % kParagraphsPerReport == 0) OnProgress(PercentDone());
  }
}

void MemoLayout::Through(int paragraph) {
  WorkWhile([&] { return text_.FirstStale() <= paragraph; });
}

void MemoLayout::ThroughLine(int line) {
  WorkWhile([&] { return text_.FirstLine(text_.FirstStale()) <= line; });
}

void MemoLayout::WorkFor(std::chrono::milliseconds time) {
  const auto end = std::chrono::steady_clock::now() + time;
  WorkWhile([&] { return std::chrono::steady_clock::now() < end; });
}

void MemoLayout::FormatParagraph(int index) {
  marker_.Mark(index);
  if (text_.FirstStale() != index) return;  // a highlighter has reached back; that comes first
  ParagraphRecord& paragraph = text_.Paragraph(index);
  const int was = WidestLine(paragraph);
  if (!paragraph.laid_out && width_)
    BreakIntoLines(paragraph, measure_, *width_);
  else if (!paragraph.laid_out)
    paragraph.lines.assign(1, {.end = paragraph.Length(), .static_style = paragraph.static_style});
  text_.FirstStaleIsDone();

  const int now = WidestLine(paragraph);
  if (longest_ && now >= *longest_)
    longest_ = now;
  else if (longest_ == was)
    longest_.reset();
}

int MemoLayout::LongestLine() {
  if (longest_ && shrinkings_seen_ == text_.Shrinkings()) return *longest_;
  shrinkings_seen_ = text_.Shrinkings();
  longest_ = 0;
  for (int i = 0; i < text_.ParagraphCount(); ++i) longest_ = std::max(*longest_, WidestLine(text_.Paragraph(i)));
  return *longest_;
}

int MemoLayout::PercentDone() const {
  return static_cast<int>(std::int64_t{text_.FirstStale()} * 100 / text_.ParagraphCount());
}

}  // namespace quillbox::memo
