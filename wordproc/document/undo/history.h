#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "platform/base/component.h"
#include "wordproc/document/undo/kinds.h"

namespace quillbox::wp {

class Snapshot;
class TDURerozUndoObject;
class TWPParRecord;
class TWPRTFText;
class TWPUndoStack;
struct TTextObj;

// The document's side of undo. Nothing is recorded without wpActivateUndo.
//
// The operations of edit/ record their own steps, so their callers only put an UndoGroup
// around what the user sees as one. SaveUndo is for those who change a paragraph
// themselves. A second snapshot of the same thing is harmless, except for ParInserted and
// ParRemoved, which must be recorded exactly once.
class UndoHistory {
 public:
  explicit UndoHistory(TWPRTFText& text);
  ~UndoHistory();

  // ---- Recording: before the change ----
  // Without an action it takes that of the enclosing UndoGroup. Snapshots of one kind of
  // one paragraph that follow each other fold into the first.
  void SaveUndo(TWPParRecord* par, SnapshotKind kind, UndoAction action = UndoAction::None);
  void SaveObjectUndo(TTextObj* entry, SnapshotKind kind, UndoAction action);  // its size or place
  void SaveStyleCollectionUndo(UndoAction action);
  // One snapshot of everything, and no finer ones until UnlockUndo. See WholeTextUndo.
  void SaveUndoAndLock(UndoAction action);
  void UnlockUndo();
  bool IsRecording() const;

  void NewUndoLevel();  // the next snapshot does not fold, unless a group is open
  void ForceNewUndoLevel();
  void BeginUndoGroup();
  bool EndUndoGroup();  // whether groups stay open

  // ---- Applying ----
  void Undo();
  void Redo();
  bool CanUndo() const;
  bool CanRedo() const;
  void ClearUndo();

  TWPUndoStack& GetUndoStack();  // the shared one, or its own
  TWPUndoStack* GetWPUndoStack() const;
  void SetWPUndoStack(TWPUndoStack* stack);  // one that several editors share; null for its own
  void NotifyUndoChange();

  bool UndoLocked = false;
  int UndoSuspended = 0;
  bool KeepsCursor = true;                     // steps bring back cursor and scroll position
  std::function<std::int64_t()> Milliseconds;  // the clock by which whole-text snapshots fold

 private:
  friend class TDURerozUndoObject;
  friend class UndoGroup;
  TWPUndoStack* ExistingStack() const;
  bool StackIsLocked() const;
  void Link(TWPUndoStack& stack);
  void Unlink();
  void BeforeUndoApply();
  void AfterUndoApply();
  bool Folds(TWPParRecord& par, SnapshotKind kind, UndoAction action);
  std::unique_ptr<TDURerozUndoObject> MakeEntry(TWPParRecord& par, SnapshotKind kind, UndoAction action);
  std::unique_ptr<TDURerozUndoObject> MakeEntry(std::unique_ptr<Snapshot> snapshot, UndoAction action);
  void Add(std::unique_ptr<TDURerozUndoObject> entry);

  TWPRTFText& text_;
  std::unique_ptr<TWPUndoStack> own_stack_;
  TRef<TComponent> shared_stack_;
  UndoAction action_ = UndoAction::None;
  // A snapshot that folded into an earlier step. If its group records more, it is needed after all.
  std::unique_ptr<TDURerozUndoObject> folded_;
  bool group_folds_into_whole_text_ = false;
  int group_depth_ = 0;
  int stack_group_depth_ = 0;  // the depth at which the stack's group was opened
  bool reformat_after_undo_ = false;
  bool renumber_after_undo_ = false;
};

// All that is recorded in the scope is one step, named by the outermost group's action.
class [[nodiscard]] UndoGroup {
 public:
  UndoGroup(TWPRTFText& text, UndoAction action);
  UndoGroup(const UndoGroup&) = delete;
  UndoGroup& operator=(const UndoGroup&) = delete;
  ~UndoGroup();

 private:
  UndoHistory& history_;
  UndoAction outer_action_;
};

// SaveUndoAndLock for the scope.
class [[nodiscard]] WholeTextUndo {
 public:
  WholeTextUndo(TWPRTFText& text, UndoAction action);
  WholeTextUndo(const WholeTextUndo&) = delete;
  WholeTextUndo& operator=(const WholeTextUndo&) = delete;
  ~WholeTextUndo();

 private:
  UndoHistory& history_;
  bool was_locked_;
};

// For what the program writes, not the user: it makes no steps in a text that has none.
// Where there are steps it is recorded too, since they would no longer fit otherwise.
class [[nodiscard]] ProgramChange {
 public:
  explicit ProgramChange(TWPRTFText& text, bool record_anyway = false);
  ProgramChange(const ProgramChange&) = delete;
  ProgramChange& operator=(const ProgramChange&) = delete;
  ~ProgramChange() { history_.UndoSuspended -= suspends_; }

 private:
  UndoHistory& history_;
  int suspends_;
};

}  // namespace quillbox::wp
