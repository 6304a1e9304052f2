#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "controls/memo/text/paragraph.h"
#include "controls/memo/text/running_offsets.h"
#include "platform/base/component.h"

namespace quillbox::memo {

class TMemoNavigator;

QUILLBOX_ERROR(ERangeError, EListError);
[[noreturn]] void RaiseIndexError();

inline constexpr std::string_view kBreak = "\r\n";
inline constexpr int kBreakLength = 2;

struct TextPlace {
  int paragraph = 0;
  int column = 0;  // the paragraph's length is its CR, one more its LF
};

// The paragraphs of a memo, at least one. An offset counts the break between two of them as
// two characters, CR and LF, which are not stored.
class MemoText {
 public:
  explicit MemoText(TComponent* memo = nullptr);
  ~MemoText();  // its navigators are detached and told
  MemoText(const MemoText&) = delete;
  MemoText& operator=(const MemoText&) = delete;

  TComponent* Memo() const { return memo_; }
  bool StaticFormat = true;  // the codes count; load the text again after a change
  bool IsCode(char c) const { return StaticFormat && IsStaticCode(c); }

  // ---- Reading ----
  int Length() const { return offsets_.Total() - kBreakLength; }
  int ParagraphCount() const { return static_cast<int>(paragraphs_.size()); }
  const ParagraphRecord& Paragraph(int index) const;
  ParagraphRecord& Paragraph(int index);
  int ParagraphStart(int index) const;
  int ParagraphEnd(int index) const { return ParagraphStart(index) + Paragraph(index).Length(); }
  TextPlace PlaceOf(int offset) const;  // the nearest one for an offset outside
  char CharAt(int offset) const;        // CR and LF follow the last paragraph too
  std::string Range(int from, int to) const;
  unsigned StaticStyleAt(TextPlace place) const;

  // ---- Display lines, as far as they are laid out ----
  int LineCount() const { return first_lines_.Total(); }
  int FirstLine(int paragraph) const { return first_lines_.Start(paragraph); }
  int ParagraphOfLine(int line) const { return first_lines_.ItemAt(line); }
  int LineOf(int offset) const;
  int LineStart(int line) const;  // offsets; the nearest line for one outside
  int LineEnd(int line) const;

  // ---- Changing. In new text every CR must have its LF; `from` and `to` stand on no LF. ----
  void Replace(int from, int to, std::string_view text);  // raises "Text too long"
  void Assign(std::vector<ParagraphRecord> paragraphs);   // none: the empty text
  int Shrinkings() const { return shrinkings_; }          // how often lines were taken away

  // ---- The paragraphs that wait for marks and lines ----
  bool AllLaidOut() const { return stale_from_ >= stale_to_; }
  int FirstStale() const { return AllLaidOut() ? ParagraphCount() : stale_from_; }
  void Invalidate(int paragraph, int from_column = 0);
  void FirstStaleIsDone();  // its `lines` are true now

 private:
  friend class TMemoNavigator;
  void ReplaceParagraphs(TextPlace from, TextPlace to, std::string_view text);
  void CarryStaticStyle(int first, int last);

  TComponent* memo_;
  std::vector<std::unique_ptr<ParagraphRecord>> paragraphs_;  // records never move
  RunningOffsets offsets_, first_lines_;
  std::vector<TMemoNavigator*> navigators_;
  int stale_from_ = 0, stale_to_ = 0;
  int shrinkings_ = 0;
};

}  // namespace quillbox::memo
