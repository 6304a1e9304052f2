#pragma once

#include <span>
#include <string>

#include "controls/memo/text/memo_text.h"

namespace quillbox::memo {

// A place in the text of a memo that stays with its character across edits.
class TMemoNavigator : public TObject {
 public:
  explicit TMemoNavigator(MemoText& text, int offset = 0);
  explicit TMemoNavigator(TComponent* memo);  // a TKeywordMemo, or null
  ~TMemoNavigator() override;

  bool FollowEnd = false;  // when its text is replaced it goes behind the new text, not before it
  TNotifyEvent OnDestroy;  // once: when it dies, or when its memo does
  bool Attached() const { return text_ != nullptr; }
  TComponent* Memo() const { return text_ ? text_->Memo() : nullptr; }

  int GetOffset() const { return offset_; }
  void SetOffset(int offset);  // up to the LF behind the last paragraph
  void Assign(const TMemoNavigator& other);
  void Invalidate() { entries_passed_ = 0; }

  int ParIndex() const { return Place().paragraph; }
  int ParColumn() const { return Place().column; }
  ParagraphRecord& ParRecord() const { return Text().Paragraph(ParIndex()); }
  char CharAt() const { return Text().CharAt(offset_); }
  std::string CopyText(int count) const;
  unsigned StaticStyle() const { return Text().StaticStyleAt(Place()); }

  // ---- Display lines ----
  std::span<const DisplayLineRecord> Lines() const { return ParRecord().lines; }
  int ParLine() const { return ParRecord().LineOf(ParColumn()); }
  int LineIndex() const { return Text().LineOf(offset_); }
  void SetLineIndex(int line) { SetOffset(Text().LineStart(line)); }
  int LineColumn() const { return ParColumn() - Lines()[ParLine()].start; }
  int SetLineColumn(int column);  // returns the offset

  // ---- Format entries. It stands before those of its own column until it has passed them. ----
  int EntryIndex() const;
  const DynFormatEntry& CurrentEntry() const { return ParRecord().EntryBefore(EntryIndex()); }
  void SkipEntriesHere();
  bool NextEntry(int limit);
  bool PrevEntry(int limit);
  void InsertEntry(DynFormatEntry entry);
  void DeleteEntry();

 private:
  friend class MemoText;
  MemoText& Text() const;
  TextPlace Place() const { return Text().PlaceOf(offset_); }
  void Attach(MemoText& text);
  void Detach();
  void Replaced(int from, int to, int new_length);

  MemoText* text_ = nullptr;
  int offset_ = 0;
  int entries_passed_ = 0;
};

}  // namespace quillbox::memo
