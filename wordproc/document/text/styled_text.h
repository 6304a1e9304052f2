#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "wordproc/document/text/char_attr.h"

namespace quillbox::wp {

// Characters of one attribute, from the end of the run before up to `end`.
struct AttrRun {
  int end = 0;
  TWPCharAttrRecord attr;
  friend bool operator==(const AttrRun&, const AttrRun&) = default;
};

// Characters with their attributes, a plain value. The runs cover the text exactly;
// none is empty and no two neighbours are alike. Offsets outside the text are clamped.
class StyledText {
 public:
  StyledText() = default;
  StyledText(std::u16string_view chars, const TWPCharAttrRecord& attr) { Append(chars, attr); }

  std::u16string_view Chars() const { return chars_; }
  int Length() const { return static_cast<int>(chars_.size()); }
  bool Empty() const { return chars_.empty(); }
  const std::vector<AttrRun>& Runs() const { return runs_; }
  int RunIndexAt(int offset) const;  // the last run at and beyond the end; not for an empty text
  int RunStart(int index) const { return index > 0 ? runs_[index - 1].end : 0; }
  StyledText Slice(int from, int to) const;

  // visit(start, end, attr) for the part of each run that lies in [from, to).
  template <class Visit>
  void ForEachRun(int from, int to, Visit visit) const {
    from = std::max(from, 0);
    to = std::min(to, Length());
    if (from >= to) return;
    for (int i = RunIndexAt(from); from < to; ++i) {
      const int end = std::min(runs_[i].end, to);
      visit(from, end, runs_[i].attr);
      from = end;
    }
  }

  void Append(char16_t c, const TWPCharAttrRecord& attr) {
    chars_.push_back(c);
    ExtendRuns(attr);
  }
  void Append(std::u16string_view chars, const TWPCharAttrRecord& attr);
  void Append(const StyledText& other);
  void Replace(int offset, int count, const StyledText& with);
  void Clear();
  void ShrinkToFit();

  // change(attr) for the characters in [from, to); true when one of them came out different.
  template <class Change>
  bool ChangeAttrs(int from, int to, Change change) {
    std::vector<AttrRun> changed;
    bool differs = false;
    ForEachRun(from, to, [&](int, int end, const TWPCharAttrRecord& attr) {
      changed.push_back({end, attr});
      change(changed.back().attr);
      differs |= changed.back().attr != attr;
    });
    if (differs) ReplaceRuns(std::max(from, 0), changed.back().end, changed, 0);
    return differs;
  }

  friend bool operator==(const StyledText&, const StyledText&) = default;

 private:
  void ExtendRuns(const TWPCharAttrRecord& attr) {
    if (runs_.empty() || runs_.back().attr != attr) runs_.push_back({0, attr});
    runs_.back().end = Length();
  }
  // `runs`, whose ends are offsets in the new text, take the place of the old [from, to).
  void ReplaceRuns(int from, int to, const std::vector<AttrRun>& runs, int growth);

  std::u16string chars_;
  std::vector<AttrRun> runs_;
};

}  // namespace quillbox::wp
