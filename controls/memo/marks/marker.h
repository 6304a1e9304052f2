#pragma once

#include "controls/memo/marks/highlighter.h"
#include "controls/memo/marks/keyword_list.h"
#include "controls/memo/marks/start_stop_keys.h"
#include "controls/memo/text/memo_text.h"

namespace quillbox::memo {

// Gives the paragraphs their format entries. Changed rules show in paragraphs that are marked
// afterwards: Forget makes that all of them.
class Marker {
 public:
  explicit Marker(MemoText& text) : text_(text) {}

  TKeywordList Keywords;
  TStartStopKeyList StartStopKeys;
  SeparatorSet Separators;
  bool ApplyKeyWords = true;
  bool ApplyStartStopKeys = true;
  TRef<TMemoHighlighter> Highlighter;
  TpmUpperCase GetUpperCaseType() const { return upper_case_; }
  void SetUpperCaseType(TpmUpperCase how);

  void Forget();
  // Marks a paragraph if it needs it, and hands its last format on to the next. Those above it
  // must have had their turn.
  void Mark(int paragraph);
  // One format for the text between two offsets, in place of the entries there. Unless it is
  // `rule_made` it only overrules spans of rules.
  void SetDynFormat(int from, int to, bool rule_made, const DynFormatEntry& entry);

 private:
  void ParseStartStop(int index);
  void ParseKeywords(int index);
  std::optional<int> OwnKeyOf(const DynFormatEntry& state) const;
  std::optional<int> OpenSpan(int index, int column);
  std::optional<int> CloseSpan(int index, int column, int key);
  template <class Hook>
  std::optional<int> AskHighlighter(Hook hook, int index, int column, int limit);

  MemoText& text_;
  TpmUpperCase upper_case_ = pmuAscii;
};

}  // namespace quillbox::memo
