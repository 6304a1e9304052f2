#include "wordproc/document/undo/history.h"

#include <chrono>
#include <optional>

#include "wordproc/document/document.h"
#include "wordproc/document/undo/snapshots.h"
#include "wordproc/document/undo/undo_stack.h"

namespace quillbox::wp {
namespace {

constexpr std::int64_t kWholeTextFoldsWithinMs = 500;

std::int64_t SteadyMilliseconds() {
  const auto now = std::chrono::steady_clock::now().time_since_epoch();
  return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
}

// With wpStreamUndoOperation these stay as they are, and all others become the whole text.
// ParInserted comes after its change, too late for that.
bool StaysFine(SnapshotKind kind) {
  return kind == SnapshotKind::Text || kind == SnapshotKind::Indents || kind == SnapshotKind::Alignment ||
         kind == SnapshotKind::PageLayout || kind == SnapshotKind::ParInserted;
}

}  // namespace

// A snapshot as an entry of the stack.
class TDURerozUndoObject : public TWPUndoObject {
 public:
  // Only a step's first entry keeps the view: it is applied last, and finding the cursor's
  // index after every change of a long step would walk the text each time.
  TDURerozUndoObject(TWPRTFText& text, std::unique_ptr<Snapshot> snapshot, UndoAction action, bool with_view)
      : Action(action), HeaderFooterId(text.EditedId()), text_(text), snapshot_(std::move(snapshot)) {
    Source = &text;
    if (with_view && text.History.KeepsCursor)
      view_ = {text.Cursor.par->Index(), text.Cursor.offset, text.Host().GetScrollY()};
  }

  std::string GetKindName() const override { return WPUndoKindText(Action); }
  bool CanMerge(const TWPUndoObject& other) const override { return false; }

  void Apply() override {
    TWPUndoObject* open = this;
    if (Stack->OnApplyUndoAction) Stack->OnApplyUndoAction(*Stack, Source, open);
    if (!open || !snapshot_ || !text_.SelectHeaderFooterById(HeaderFooterId)) return;

    const bool to_redo = !IsRedo;
    auto opposite =
        std::make_unique<TDURerozUndoObject>(text_, nullptr, Action, !Stack->OpenGroupHasEntries(to_redo));
    opposite->snapshot_ = snapshot_->Restore();
    if (snapshot_->ConcernsNumbering() || (opposite->snapshot_ && opposite->snapshot_->ConcernsNumbering()))
      text_.History.renumber_after_undo_ = true;
    if (opposite->snapshot_ && (IsRedo || text_.EditOptions.Has(wpActivateRedo)))
      Stack->AddUndo(to_redo, std::move(opposite));
    if (view_) RestoreView();
    text_.History.reformat_after_undo_ = true;
  }

  SnapshotKind Keeps = SnapshotKind::None;  // None: nothing folds into it
  UndoAction Action;
  int HeaderFooterId;
  int ParIndex = 0;
  std::int64_t Taken = 0;

 private:
  struct View {
    int par_index;
    int offset;
    int scroll_y;
  };

  void RestoreView() {
    ParChain& chain = text_.Edited();
    TWPParRecord* par = chain.At(std::min(view_->par_index, chain.Count() - 1));
    text_.Cursor = {par, std::min(view_->offset, par->Length())};
    text_.Host().SetScrollY(view_->scroll_y);
  }

  TWPRTFText& text_;
  std::unique_ptr<Snapshot> snapshot_;
  std::optional<View> view_;
};

UndoHistory::UndoHistory(TWPRTFText& text) : Milliseconds(SteadyMilliseconds), text_(text) {}
UndoHistory::~UndoHistory() = default;

// ---- The stack ----

TWPUndoStack* UndoHistory::GetWPUndoStack() const { return static_cast<TWPUndoStack*>(shared_stack_.Get()); }

TWPUndoStack* UndoHistory::ExistingStack() const { return shared_stack_ ? GetWPUndoStack() : own_stack_.get(); }

TWPUndoStack& UndoHistory::GetUndoStack() {
  if (TWPUndoStack* stack = ExistingStack()) return *stack;
  own_stack_ = std::make_unique<TWPUndoStack>();
  own_stack_->OnChange = [this](TObject*) { NotifyUndoChange(); };
  Link(*own_stack_);
  return *own_stack_;
}

void UndoHistory::SetWPUndoStack(TWPUndoStack* stack) {
  if (stack == shared_stack_.Get()) return;
  Unlink();
  shared_stack_ = stack;
  if (stack) Link(*stack);
}

void UndoHistory::Link(TWPUndoStack& stack) {
  TWPUndoManagerLink& link = stack.AddEditorLink(&text_);
  link.BeforeApply = [this](TWPUndoStack&, TObject*) { BeforeUndoApply(); };
  link.AfterApply = [this](TWPUndoStack&, TObject*) { AfterUndoApply(); };
  link.ShowHourglass = [this](bool on) { text_.Host().ShowHourglass(on); };
}

void UndoHistory::Unlink() {
  folded_.reset();
  if (shared_stack_) {
    ExistingStack()->RemoveEditorLink(&text_);
    ExistingStack()->ClearEditorEntries(&text_);
  }
  own_stack_.reset();
}

bool UndoHistory::StackIsLocked() const {
  const TWPUndoStack* stack = ExistingStack();
  return stack && (stack->IsLockedFor(&text_) || (text_.Sender() && stack->IsLockedFor(text_.Sender())));
}

void UndoHistory::NotifyUndoChange() {
  TWPUndoStack* stack = ExistingStack();
  if (stack && !UndoLocked && text_.Events.OnUndoChange) text_.Events.OnUndoChange(text_.Sender(), *stack);
}

// ---- Recording ----

bool UndoHistory::IsRecording() const {
  if (!text_.EditOptions.Has(wpActivateUndo) || UndoLocked || UndoSuspended > 0 || StackIsLocked()) return false;
  const TWPUndoStack* stack = ExistingStack();
  return !stack || !(stack->Undoing() || stack->Redoing());
}

void UndoHistory::SaveUndo(TWPParRecord* par, SnapshotKind kind, UndoAction action) {
  // Steps find their paragraphs in the edited text; what happens to another is none of theirs.
  if (!par || kind == SnapshotKind::None || !IsRecording() || &par->Chain() != &text_.Edited()) return;
  if (text_.EditOptions.Has(wpStreamUndoOperation) && !StaysFine(kind)) kind = SnapshotKind::WholeText;
  if (action == UndoAction::None) action = action_ != UndoAction::None ? action_ : UndoAction::Any;
  if (!Folds(*par, kind, action)) Add(MakeEntry(*par, kind, action));
}

std::unique_ptr<TDURerozUndoObject> UndoHistory::MakeEntry(TWPParRecord& par, SnapshotKind kind,
                                                           UndoAction action) {
  auto entry = MakeEntry(TakeSnapshot(text_, par, kind), action);
  entry->Keeps = kind;
  entry->ParIndex = par.Index();
  if (kind == SnapshotKind::WholeText) entry->Taken = Milliseconds();
  return entry;
}

std::unique_ptr<TDURerozUndoObject> UndoHistory::MakeEntry(std::unique_ptr<Snapshot> snapshot, UndoAction action) {
  const bool is_first = !folded_ && !GetUndoStack().OpenGroupHasEntries(false);
  return std::make_unique<TDURerozUndoObject>(text_, std::move(snapshot), action, is_first);
}

bool UndoHistory::Folds(TWPParRecord& par, SnapshotKind kind, UndoAction action) {
  TWPUndoStack& stack = GetUndoStack();
  auto* last = dynamic_cast<TDURerozUndoObject*>(stack.GetLast(false));
  if (!last || last->Source != &text_ || last->HeaderFooterId != text_.EditedId()) return false;
  const bool in_later_group = stack.OpenGroup() != 0 && stack.OpenGroup() != last->Group;

  if (last->Keeps == SnapshotKind::WholeText) {
    if (!group_folds_into_whole_text_ && Milliseconds() - last->Taken > kWholeTextFoldsWithinMs) return false;
    group_folds_into_whole_text_ = in_later_group;  // however long the rest of the group takes
  } else {
    if (last->Keeps != kind || last->ParIndex != par.Index()) return false;
    if (kind == SnapshotKind::ParInserted || kind == SnapshotKind::ParRemoved) return false;
    if (in_later_group && !folded_) folded_ = MakeEntry(par, kind, action);
  }
  if (!folded_) last->Action = action;
  return true;
}

void UndoHistory::Add(std::unique_ptr<TDURerozUndoObject> entry) {
  TWPUndoStack& stack = GetUndoStack();
  group_folds_into_whole_text_ = false;
  if (folded_) stack.AddUndo(false, std::move(folded_));
  stack.AddUndo(false, std::move(entry));
}

void UndoHistory::SaveObjectUndo(TTextObj* entry, SnapshotKind kind, UndoAction action) {
  if (IsRecording() && text_.References.NumberOfEntry(entry) > 0)
    Add(MakeEntry(TakeObjectSnapshot(text_, *entry, kind), action));
}

void UndoHistory::SaveStyleCollectionUndo(UndoAction action) {
  if (IsRecording() && text_.Host().StyleCollection()) Add(MakeEntry(TakeStyleCollectionSnapshot(text_), action));
}

void UndoHistory::SaveUndoAndLock(UndoAction action) {
  if (StackIsLocked()) return;
  if (IsRecording() && !group_folds_into_whole_text_)
    Add(MakeEntry(*text_.Cursor.par, SnapshotKind::WholeText, action));
  UndoLocked = true;
}

void UndoHistory::UnlockUndo() {
  UndoLocked = false;
  NotifyUndoChange();
}

// ---- Levels and groups ----

void UndoHistory::NewUndoLevel() {
  if (ExistingStack() && !UndoLocked && !StackIsLocked()) ExistingStack()->NewLevel();
}

void UndoHistory::ForceNewUndoLevel() {
  if (ExistingStack() && !UndoLocked && !StackIsLocked()) ExistingStack()->ForceNewLevel();
}

// The outermost group decides whether the stack hears of it, so that a lock which comes
// or goes in between cannot leave a group open.
void UndoHistory::BeginUndoGroup() {
  ++group_depth_;
  if (stack_group_depth_ > 0 || !IsRecording()) return;
  stack_group_depth_ = group_depth_;
  GetUndoStack().BeginGroup();
}

bool UndoHistory::EndUndoGroup() {
  if (group_depth_ == 0) return false;
  if (group_depth_-- != stack_group_depth_) return group_depth_ > 0;
  stack_group_depth_ = 0;
  group_folds_into_whole_text_ = false;
  TWPUndoStack& stack = GetUndoStack();
  if (const auto unneeded = std::move(folded_))
    if (auto* last = dynamic_cast<TDURerozUndoObject*>(stack.GetLast(false))) last->Action = unneeded->Action;
  const bool others_open = stack.EndGroup();
  if (shared_stack_) NotifyUndoChange();  // the own stack has said so already
  return others_open || group_depth_ > 0;
}

// ---- Applying ----

void UndoHistory::Undo() {
  folded_.reset();
  if (ExistingStack() && !StackIsLocked()) ExistingStack()->Undo();
}

void UndoHistory::Redo() {
  folded_.reset();
  if (ExistingStack() && !StackIsLocked()) ExistingStack()->Redo();
}

bool UndoHistory::CanUndo() const { return ExistingStack() && ExistingStack()->CanUndo(); }
bool UndoHistory::CanRedo() const { return ExistingStack() && ExistingStack()->CanRedo(); }

void UndoHistory::ClearUndo() {
  folded_.reset();
  if (!ExistingStack() || StackIsLocked()) return;
  if (!shared_stack_) return own_stack_->Clear();
  ExistingStack()->ClearEditorEntries(&text_);
  NotifyUndoChange();
}

void UndoHistory::BeforeUndoApply() { text_.ClearSelection(); }

void UndoHistory::AfterUndoApply() {
  if (std::exchange(renumber_after_undo_, false)) UpdateNumbering(text_);
  if (std::exchange(reformat_after_undo_, false)) text_.Host().FormatAndShow(true);
  text_.CheckSelectionChanged();
  NotifyUndoChange();
}

// ---- Scopes ----

UndoGroup::UndoGroup(TWPRTFText& text, UndoAction action)
    : history_(text.History), outer_action_(history_.action_) {
  history_.BeginUndoGroup();
  if (outer_action_ == UndoAction::None) history_.action_ = action;
}

UndoGroup::~UndoGroup() {
  history_.action_ = outer_action_;
  IgnoringErrors([this] { history_.EndUndoGroup(); });
}

WholeTextUndo::WholeTextUndo(TWPRTFText& text, UndoAction action)
    : history_(text.History), was_locked_(history_.UndoLocked) {
  history_.SaveUndoAndLock(action);
}

WholeTextUndo::~WholeTextUndo() {
  if (!was_locked_) IgnoringErrors([this] { history_.UnlockUndo(); });
}

ProgramChange::ProgramChange(TWPRTFText& text, bool record_anyway)
    : history_(text.History), suspends_(record_anyway || history_.CanUndo() || history_.CanRedo() ? 0 : 1) {
  history_.UndoSuspended += suspends_;
}

}  // namespace quillbox::wp
