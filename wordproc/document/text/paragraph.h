#pragma once

#include <algorithm>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/base/geometry.h"
#include "wordproc/document/text/par_properties.h"
#include "wordproc/document/text/styled_text.h"

namespace quillbox::wp {

class ParChain;

// What the layout keeps with a paragraph or a chain: its lines, measures, pages. The
// document only frees it together with its holder.
class LayoutData {
 public:
  virtual ~LayoutData() = default;
};

// Things that an application hangs on a paragraph.
class TParObject {
 public:
  virtual ~TParObject() = default;
  std::unique_ptr<TParObject> Next;
};
class TParBandObject : public TParObject {};  // marks a group of merged cells
class TParRectObject : public TParObject {    // a frame whose edges the layout refreshes
 public:
  TRect Rect;
};

// A line as a file recorded it.
struct StoredLine {
  int end = 0;     // offset behind its last character
  int height = 0;  // twips
};

// The part of a changed paragraph's text that may differ from what the layout last saw:
// all but the first `head` and the last `tail` characters.
struct ChangedSpan {
  int head = 0;
  int tail = 0;
};

// A paragraph: properties, characters with runs of attributes, and links. It has no
// lines; a place in it is the offset of a character.
//
// The methods here are the raw ones: they keep the chain's index and its list of changed
// paragraphs, but know nothing of protection, references or undo (for those see edit/).
// Properties are open fields: call MarkChanged() after writing one.
class TWPParRecord : public ParProperties {
 public:
  TWPParRecord(const TWPParRecord&) = delete;
  TWPParRecord& operator=(const TWPParRecord&) = delete;

  ParProperties& Properties() { return *this; }
  const ParProperties& Properties() const { return *this; }

  // ---- Its place ----
  ParChain& Chain() const { return *chain_; }
  TWPParRecord* Next() const { return next_; }
  TWPParRecord* Prev() const { return prev_; }
  int Index() const;                   // from 0
  int Start() const;                   // absolute position of its first character; a paragraph end counts 1
  unsigned Id() const { return id_; }  // never given twice

  // ---- Its text ----
  const StyledText& Content() const { return content_; }
  std::u16string_view Text() const { return content_.Chars(); }
  int Length() const { return content_.Length(); }
  bool Empty() const { return content_.Empty(); }
  const std::vector<AttrRun>& Runs() const { return content_.Runs(); }
  char16_t CharAt(int offset) const { return offset >= 0 && offset < Length() ? Text()[offset] : u'\0'; }
  // At the end that of the last character; `Attr` in an empty paragraph.
  const TWPCharAttrRecord& AttrAt(int offset) const;

  void Append(char16_t c, const TWPCharAttrRecord& attr) {
    content_.Append(c, attr);
    Appended(1);
  }
  void Append(std::u16string_view chars, const TWPCharAttrRecord& attr);
  void Replace(int offset, int count, const StyledText& with);
  void Insert(int offset, const StyledText& text) { Replace(offset, 0, text); }
  void Erase(int offset, int count) { Replace(offset, count, {}); }
  void SetContent(const StyledText& content) { Replace(0, Length(), content); }
  void ShrinkToFit() { content_.ShrinkToFit(); }

  // change(attr) for the characters in [from, to). Marks the paragraph when one differs.
  template <class Change>
  bool ChangeAttrs(int from, int to, Change change) {
    if (!content_.ChangeAttrs(from, to, change)) return false;
    MarkChanged({std::max(from, 0), std::max(Length() - to, 0)});
    return true;
  }
  // The same for bits that no layout depends on, such as afsWasChecked and afsMisSpelled.
  template <class Change>
  bool ChangeAttrsUnmarked(int from, int to, Change change) {
    return content_.ChangeAttrs(from, to, change);
  }

  // ---- Whether it must be laid out again ----
  bool Changed() const { return changed_slot_ >= 0; }
  void MarkChanged(ChangedSpan span = {});  // by default all of it
  ChangedSpan ChangedText() const { return changed_span_; }
  void ClearChanged();  // the layout's

  // ---- As a table cell ----
  const TWPCell* Cell() const { return cell_.get(); }  // null when it has none
  TWPCell& GetParExtraData();                          // makes one when it has none
  void SetCell(const TWPCell* cell);                   // a copy; null removes it

  TParBandObject* GetBandObject() const;

  TWPCharAttrRecord Attr;               // of the paragraph mark, and of text typed into the empty paragraph
  int NumberValue = 0;                  // given by UpdateNumbering
  std::u16string NumberPrefix;          // likewise: the numbers of the higher levels, where they are shown
  std::vector<StoredLine> StoredLines;  // from a preformatted file; any edit of the text drops them
  std::unique_ptr<TParObject> ParObjects;
  std::unique_ptr<LayoutData> Layout;

 private:
  friend class ParChain;
  explicit TWPParRecord(ParChain& chain);
  ~TWPParRecord() = default;
  void Appended(int count);

  ParChain* chain_;
  TWPParRecord* next_ = nullptr;
  TWPParRecord* prev_ = nullptr;
  StyledText content_;
  std::unique_ptr<TWPCell> cell_;
  unsigned id_;
  int changed_slot_ = -1;
  ChangedSpan changed_span_;
  mutable int index_ = 0;  // these two hold only while the chain's index reaches this paragraph
  mutable int start_ = 0;
};

// A place in a text: before the character at `offset`, or at the paragraph's end.
struct TextPos {
  TWPParRecord* par = nullptr;
  int offset = 0;

  explicit operator bool() const { return par != nullptr; }
  int Absolute() const { return par->Start() + offset; }
  friend bool operator==(const TextPos&, const TextPos&) = default;
};
inline TextPos EndOf(TWPParRecord& par) { return {&par, par.Length()}; }
// The nearest place that its paragraph has.
inline TextPos Clamped(TextPos place) { return {place.par, std::clamp(place.offset, 0, place.par->Length())}; }
bool IsBefore(const TextPos& a, const TextPos& b);  // both in one chain

struct TextRange {
  TextPos start;
  TextPos end;
};

// Whether `par` or one beyond it in that direction is neither hidden nor collapsed.
bool HasVisiblePar(const TWPParRecord* par, bool forward);
// From `from` up to and including `to`, or to the end of the chain when `to` does not follow.
int ParagraphsBetween(const TWPParRecord& from, const TWPParRecord& to);

}  // namespace quillbox::wp
