#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/component.h"
#include "platform/base/streams.h"

namespace quillbox::wp {

class TWPUndoObject;
class TWPUndoStack;

// A handler sets `entry` to null to say that it has done the work.
template <class... Values>
using UndoHandler = std::function<void(TWPUndoStack& stack, TObject* source, TWPUndoObject*& entry, Values...)>;
using TWPUndoActionEvent = UndoHandler<>;
using TWPApplyStringUndoEvent = UndoHandler<int /*id*/, const std::string&>;
using TWPApplyIntegerUndoEvent = UndoHandler<int /*id*/, int>;
using TWPApplyStreamUndoEvent = UndoHandler<int /*id*/, TMemoryStream&>;
using TWPUndoManagerNotifyEvent = std::function<void(TWPUndoStack& stack, TObject* source)>;

enum class UndoEntryKind : std::uint8_t { Any, Checkpoint, Change, Deletion, Input, Text, Integer, Stream };

// One entry of the stack. Applying it is expected to add the opposite entry.
class TWPUndoObject {
 public:
  virtual ~TWPUndoObject() = default;
  virtual std::string GetKindName() const;
  virtual void Apply();
  virtual bool CanMerge(const TWPUndoObject& other) const;
  TMemoryStream& GetStream();  // made on first use

  TWPUndoStack* Stack = nullptr;  // set when it is added
  int Group = 0;                  // 0: a step of its own
  bool IsRedo = false;
  TObject* Source = nullptr;  // the document or editor that it belongs to
  int Key = 0;
  int ID = 0;
  UndoEntryKind Kind = UndoEntryKind::Any;
  std::string Text;
  int Value = 0;
  std::unique_ptr<TObject> Owned;
  std::shared_ptr<TObject> Data;  // shared with other entries
  TWPUndoActionEvent OnApply;

 private:
  std::unique_ptr<TMemoryStream> stream_;
};

// How a source hears that its entries are applied.
struct TWPUndoManagerLink {
  TObject* Source = nullptr;
  TWPUndoManagerNotifyEvent BeforeApply;
  TWPUndoManagerNotifyEvent AfterApply;
  std::function<void(bool on)> ShowHourglass;  // around a step of many entries
  bool Applied = false;
};

// The undo and redo steps of one or several documents. It orders, groups and limits
// entries; what they do is their own affair.
class TWPUndoStack : public TComponent {
 public:
  using TComponent::TComponent;
  ~TWPUndoStack() override;
  void Loaded() override;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();

  // ---- Recording ----
  virtual bool AddUndo(bool is_redo, std::unique_ptr<TWPUndoObject> entry);
  bool AddOrMerge(bool is_redo, std::unique_ptr<TWPUndoObject> entry);  // false when it merged
  TWPUndoObject* GetLast(bool redo) const;                              // null after a new level
  void NewLevel();                                                      // unless a group is open
  void ForceNewLevel() { no_merge_ = true; }
  void BeginGroup();
  bool EndGroup();        // whether groups stay open
  int OpenGroup() const;  // the group that a new entry would join; 0 for none
  bool OpenGroupHasEntries(bool redo) const;

  // ---- Applying. Each returns whether more is left. ----
  virtual bool Undo();
  virtual bool Redo();
  bool CanUndo() const { return static_cast<int>(undo_.size()) > checkpoints_; }
  bool CanRedo() const { return !redo_.empty(); }
  bool Undoing() const { return undoing_; }
  bool Redoing() const { return redoing_; }
  std::string UndoName() const;  // of the next step; empty when there is none
  std::string RedoName() const;
  int EntryCount() const { return static_cast<int>(undo_.size()); }
  int CountSteps() const { return steps_; }

  int GetMaxCount() const { return max_count_; }
  void SetMaxCount(int steps);  // 0 or less: no limit
  void Clear();

  // ---- Sources ----
  TWPUndoManagerLink& AddEditorLink(TObject* source);
  void RemoveEditorLink(TObject* source);
  void ClearEditorEntries(TObject* source);
  bool IsLockedFor(const TObject* source) const;
  std::vector<const TObject*> LockedEditors;

  virtual void DoChange();
  TNotifyEvent OnChange;
  TWPUndoActionEvent OnTakeSnapshot;
  TWPUndoActionEvent OnApplyUndoAction;  // for entries that nobody else handled
  TWPApplyStringUndoEvent OnUndoStringAction;
  TWPApplyIntegerUndoEvent OnUndoIntegerAction;
  TWPApplyStreamUndoEvent OnUndoStreamAction;
  TWPUndoManagerNotifyEvent BeforeApply;
  TWPUndoManagerNotifyEvent AfterApply;

 protected:
  void Notification(TComponent* component, TOperation operation) override;

 private:
  using Entries = std::deque<std::unique_ptr<TWPUndoObject>>;
  void ApplyLastStep(Entries& entries, bool drop_checkpoints);
  std::unique_ptr<TWPUndoObject> PopLast(Entries& entries);
  void Count(const TWPUndoObject& entry, const TWPUndoObject* before, int sign);
  void DropOldestStep();
  void NotifyBeforeApply(TObject* source);
  void NotifyAfterApply();
  void ShowHourglass(bool on);

  Entries undo_;
  Entries redo_;
  std::vector<std::unique_ptr<TWPUndoManagerLink>> links_;
  int steps_ = 0;
  int checkpoints_ = 0;  // among the undo entries
  int max_count_ = -1;
  int group_number_ = 1;
  int group_depth_ = 0;
  bool in_group_ = false;
  bool no_merge_ = false;
  bool undoing_ = false;
  bool redoing_ = false;
};

}  // namespace quillbox::wp
