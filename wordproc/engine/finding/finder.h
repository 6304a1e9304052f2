#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "wordproc/engine/finding/pattern.h"

namespace quillbox::wp {

class TWPRTFTextInput;

// Finds and replaces in the edited text. Positions are absolute ones, and a hit never crosses
// the end of a paragraph. It keeps no pointer into the text, which may change between two calls.
//
//   finder.Text = &engine;  finder.Wildcard = u'*';  finder.Search(engine.Text.GetCursorPos());
//   if (finder.FindNext(u"walk*ing")) Select(finder.GetFoundPosition(), finder.GetFoundLength());
class TWPTextFinder : public FindOptions {
 public:
  TWPTextFinder();

  TWPRTFTextInput* Text = nullptr;  // borrowed
  // The search goes on in the paragraph of the last hit, even if text came or went before it.
  bool KeepPosition = false;
  std::function<bool()> StopRequested;  // asked now and then by ReplaceAll; at first the Escape key

  // ---- Where the search stands. These forget the hit. ----
  int SetPosition(int position);  // returns the start of the paragraph there
  void Search(int position) { SetPosition(position); }
  void Reset();
  void ClearSearch();                     // also the options, but for BlankDelimiters
  bool AtEnd() const { return at_end_; }  // it ran off the text and finds nothing until it is positioned

  // ---- Searching ----
  bool FindNext(std::u16string_view pattern);      // behind the last hit
  bool FindPrevious(std::u16string_view pattern);  // before it
  bool Found() const { return found_; }
  int GetFoundPosition() const { return found_ ? FoundPos : 0; }
  int GetFoundLength() const { return found_ ? FoundLen : 0; }
  std::u16string GetFoundText() const;

  // ---- Replacing, in the look of the hit's first character. Each call is one undo step and has
  // the text laid out. Read-only and protected text stays as it is. ----
  bool ReplaceFound(std::u16string_view replacement);
  // From where FindNext would go on; returns how many were replaced.
  int ReplaceAll(std::u16string_view pattern, std::u16string_view replacement);

  // ---- Of the last search ----
  int FoundPos = 0;  // these two also after ReplaceAll: its last replacement
  int FoundLen = 0;
  TWPCharAttrRecord FoundAttr;
  bool Backward = false;
  std::u16string LastPattern;
  std::u16string ReplaceText;
  int ReplaceCount = 0;

 private:
  TWPRTFText& Document() const;
  TextPos Place() const;
  void StandAt(TextPos place);
  bool Prepare(std::u16string_view pattern, bool backward);
  bool FindForward(Pattern& pattern);
  bool FindBackward(Pattern& pattern);
  bool Take(TWPParRecord& par, const std::optional<Hit>& hit);
  bool Replace(std::u16string_view replacement);
  Hit DeleteAllButOneStretch(TWPParRecord& par, Hit hit);

  // The start of the hit, or where the next search begins; both ways of naming it.
  int position_ = 0;
  int par_index_ = 0;
  int par_offset_ = 0;
  bool found_ = false;
  bool at_end_ = false;
};

}  // namespace quillbox::wp
