#pragma once

#include "wordproc/document/document.h"

namespace quillbox::wp {

class TWPRTFTextInput;

// What the parts of the editing layer have in common: their engine and its document.
class EditingPart {
 public:
  explicit EditingPart(TWPRTFTextInput& engine);
  EditingPart(const EditingPart&) = delete;
  EditingPart& operator=(const EditingPart&) = delete;

 protected:
  ~EditingPart() = default;

  template <class Event, class... Args>
  void Fire(const Event& event, Args&&... args) const {
    if (event) event(text_.Sender(), std::forward<Args>(args)...);
  }

  TWPRTFTextInput& engine_;
  TWPRTFText& text_;
};

// An empty item of a list counts only from Enter until the next input or move. Whether there was one.
inline bool ForgetBegunItem(TWPRTFText& text) {
  TWPParRecord* begun = std::exchange(text.LastTypedPar, nullptr);
  if (!begun || begun->Number == 0) return false;
  begun->MarkChanged();
  return true;
}

// An undo step that nothing before or after it folds into.
class [[nodiscard]] SeparateStep {
 public:
  SeparateStep(TWPRTFText& text, UndoAction action) : level_(text.History), group_(text, action) {}

 private:
  struct Level {
    explicit Level(UndoHistory& history) : history(history) { history.NewUndoLevel(); }
    ~Level() { history.NewUndoLevel(); }
    UndoHistory& history;
  };
  Level level_;  // outlives the group
  UndoGroup group_;
};

}  // namespace quillbox::wp
