#pragma once

#include <string>
#include <vector>

#include "controls/memo/text/navigator.h"
#include "platform/base/component.h"

namespace quillbox::memo {

// What a memo tells those who listen to it.
struct MemoNotice {
  enum class Kind { TextChanged, Scrolled, CaretMoved, LeftClickOnSpan, RightClickOnSpan };
  Kind kind;
  int context = 0;  // of the span
  std::string text = {};
};

class MemoListener : public TComponent {
 public:
  using TComponent::TComponent;
  virtual void MemoNotified(TComponent& memo, const MemoNotice& notice) {}
};

// Descendants add spans of their own to the memos that they are attached to, and hear of
// clicks on spans. The hooks are called paragraph by paragraph.
class TMemoHighlighter : public MemoListener {
 public:
  using MemoListener::MemoListener;

  // Before the keywords are searched. Spans are made with the memo's SetDynFormat.
  virtual void HighlightRange(TMemoNavigator& start, TMemoNavigator& end, int keyword_count) {}
  // True when it has opened a span before `limit`, or closed its open one, with InsertEntry, and
  // has moved `current` behind what it has read.
  virtual bool MatchStart(TMemoNavigator& current, TMemoNavigator& limit, int key_count) { return false; }
  virtual bool MatchStop(TMemoNavigator& current, TMemoNavigator& limit, int key_count) { return false; }

  std::vector<TComponent*> Memos;  // kept by the memos
};

}  // namespace quillbox::memo
