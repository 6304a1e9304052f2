#include "wordproc/document/undo/undo_stack.h"

#include <algorithm>
#include <typeinfo>

#include "platform/base/properties.h"
#include "platform/base/scope_guards.h"

namespace quillbox::wp {
namespace {

constexpr size_t kEntriesWorthAnHourglass = 20;

bool IsCheckpoint(const TWPUndoObject& entry) { return entry.Kind == UndoEntryKind::Checkpoint; }

}  // namespace

// ---- An entry ----

std::string TWPUndoObject::GetKindName() const {
  switch (Kind) {
    case UndoEntryKind::Checkpoint: return "Checkpoint";
    case UndoEntryKind::Deletion: return "Deletion";
    case UndoEntryKind::Input: return "Input";
    case UndoEntryKind::Text: return "Text Change";
    case UndoEntryKind::Integer:
    case UndoEntryKind::Stream: return "Data Change";
    default: return "Change";
  }
}

void TWPUndoObject::Apply() {
  if (IsCheckpoint(*this) || !Stack) return;
  TWPUndoObject* open = this;
  if (OnApply) OnApply(*Stack, Source, open);
  if (!open) return;
  if (Kind == UndoEntryKind::Text && Stack->OnUndoStringAction) {
    Stack->OnUndoStringAction(*Stack, Source, open, ID, Text);
  } else if (Kind == UndoEntryKind::Integer && Stack->OnUndoIntegerAction) {
    Stack->OnUndoIntegerAction(*Stack, Source, open, ID, Value);
  } else if (Kind == UndoEntryKind::Stream && stream_ && Stack->OnUndoStreamAction) {
    stream_->SetPosition(0);
    Stack->OnUndoStreamAction(*Stack, Source, open, ID, *stream_);
  }
  if (open && Stack->OnApplyUndoAction) Stack->OnApplyUndoAction(*Stack, open->Source, open);
}

bool TWPUndoObject::CanMerge(const TWPUndoObject& other) const {
  return Stack && Kind == other.Kind && Key == other.Key && Source == other.Source && ID == other.ID &&
         typeid(*this) == typeid(other);
}

TMemoryStream& TWPUndoObject::GetStream() {
  if (!stream_) stream_ = std::make_unique<TMemoryStream>();
  return *stream_;
}

// ---- The stack ----

const ClassInfo& TWPUndoStack::Info() {
  static const ClassInfo info =
      ClassTable<TWPUndoStack>("TWPUndoStack", TComponent::Info())
          .Property("MaxCount", &TWPUndoStack::GetMaxCount, &TWPUndoStack::SetMaxCount, std::int64_t{-1});
  return info;
}

TWPUndoStack::~TWPUndoStack() { Destroying(); }

void TWPUndoStack::Loaded() {
  TComponent::Loaded();
  DoChange();
}

void TWPUndoStack::Notification(TComponent* component, TOperation operation) {
  TComponent::Notification(component, operation);
  if (operation == TOperation::Removed) RemoveEditorLink(component);
}

void TWPUndoStack::DoChange() {
  if (OnChange) OnChange(this);
}

// ---- Recording ----

int TWPUndoStack::OpenGroup() const { return in_group_ || undoing_ || redoing_ ? group_number_ : 0; }

bool TWPUndoStack::OpenGroupHasEntries(bool redo) const {
  const Entries& entries = redo ? redo_ : undo_;
  return OpenGroup() != 0 && !entries.empty() && entries.back()->Group == OpenGroup();
}

void TWPUndoStack::Count(const TWPUndoObject& entry, const TWPUndoObject* before, int sign) {
  const bool starts_step = entry.Group == 0 ? !IsCheckpoint(entry) : !before || before->Group != entry.Group;
  if (starts_step) steps_ += sign;
  if (IsCheckpoint(entry)) checkpoints_ += sign;
}

bool TWPUndoStack::AddUndo(bool is_redo, std::unique_ptr<TWPUndoObject> entry) {
  if (!entry) return false;
  entry->Stack = this;
  entry->IsRedo = is_redo;
  if (undoing_ || redoing_ || (in_group_ && !is_redo)) entry->Group = group_number_;
  if (is_redo) {
    redo_.push_back(std::move(entry));
  } else {
    if (!redoing_) redo_.clear();
    Count(*entry, undo_.empty() ? nullptr : undo_.back().get(), 1);
    undo_.push_back(std::move(entry));
    no_merge_ = false;
    SetMaxCount(max_count_);
  }
  DoChange();
  return true;
}

bool TWPUndoStack::AddOrMerge(bool is_redo, std::unique_ptr<TWPUndoObject> entry) {
  const TWPUndoObject* last = GetLast(is_redo);
  if (entry && last && last->IsRedo == is_redo && last->CanMerge(*entry)) return false;
  return AddUndo(is_redo, std::move(entry));
}

TWPUndoObject* TWPUndoStack::GetLast(bool redo) const {
  if (no_merge_) return nullptr;
  const Entries& entries = redo && !redo_.empty() ? redo_ : undo_;
  return entries.empty() ? nullptr : entries.back().get();
}

void TWPUndoStack::NewLevel() {
  if (group_depth_ == 0) no_merge_ = true;
}

void TWPUndoStack::BeginGroup() {
  const bool is_new = ++group_depth_ == 1 || !in_group_;
  in_group_ = true;
  if (!is_new || undoing_ || redoing_) return;
  ++group_number_;
  DoChange();
}

bool TWPUndoStack::EndGroup() {
  if (group_depth_ > 0 && --group_depth_ > 0) return true;
  in_group_ = false;
  DoChange();
  return false;
}

void TWPUndoStack::SetMaxCount(int steps) {
  max_count_ = steps;
  while (max_count_ > 0 && steps_ > max_count_) DropOldestStep();
}

// A group goes as a whole: its rest alone would lead to a text that never was.
void TWPUndoStack::DropOldestStep() {
  std::unique_ptr<TWPUndoObject> dropped;
  do {
    Count(*undo_.front(), dropped.get(), -1);
    dropped = std::move(undo_.front());
    undo_.pop_front();
  } while (dropped->Group != 0 && !undo_.empty() && undo_.front()->Group == dropped->Group);
}

void TWPUndoStack::Clear() {
  undo_.clear();
  redo_.clear();
  LockedEditors.clear();
  steps_ = checkpoints_ = 0;
  in_group_ = false;
  group_number_ = 1;
  DoChange();
}

// ---- Applying ----

std::unique_ptr<TWPUndoObject> TWPUndoStack::PopLast(Entries& entries) {
  std::unique_ptr<TWPUndoObject> entry = std::move(entries.back());
  entries.pop_back();
  if (&entries == &undo_) Count(*entry, undo_.empty() ? nullptr : undo_.back().get(), -1);
  return entry;
}

void TWPUndoStack::ApplyLastStep(Entries& entries, bool drop_checkpoints) {
  while (drop_checkpoints && !entries.empty() && IsCheckpoint(*entries.back())) PopLast(entries);
  if (entries.empty()) return;
  const int group = entries.back()->Group;
  const bool is_long = group != 0 && entries.size() > kEntriesWorthAnHourglass &&
                       entries[entries.size() - kEntriesWorthAnHourglass - 1]->Group == group;
  if (is_long) ShowHourglass(true);
  const ScopeExit afterwards([&] {
    no_merge_ = true;  // what comes next is a step of its own, and ends the redo history
    if (is_long) ShowHourglass(false);
  });
  do {
    const std::unique_ptr<TWPUndoObject> entry = PopLast(entries);
    if (drop_checkpoints && IsCheckpoint(*entry)) continue;
    if (entry->Source) NotifyBeforeApply(entry->Source);
    entry->Apply();
  } while (group != 0 && !entries.empty() && entries.back()->Group == group);
}

bool TWPUndoStack::Undo() {
  const bool nested = undoing_;
  if (!undo_.empty()) {
    if (!nested) ++group_number_;
    if (!nested) in_group_ = false;
    const ScopedValue running(undoing_, true);
    ApplyLastStep(undo_, !nested);
  }
  if (!nested) {
    NotifyAfterApply();
    DoChange();
  }
  return !undo_.empty();
}

bool TWPUndoStack::Redo() {
  if (!redo_.empty()) {
    ++group_number_;
    in_group_ = false;
    const ScopedValue running(redoing_, true);
    ApplyLastStep(redo_, false);
  }
  NotifyAfterApply();
  DoChange();
  return !redo_.empty();
}

std::string TWPUndoStack::UndoName() const {
  const auto last =
      std::find_if(undo_.rbegin(), undo_.rend(), [](const auto& entry) { return !IsCheckpoint(*entry); });
  return last == undo_.rend() ? std::string() : (*last)->GetKindName();
}

std::string TWPUndoStack::RedoName() const { return redo_.empty() ? std::string() : redo_.back()->GetKindName(); }

// ---- Sources ----

TWPUndoManagerLink& TWPUndoStack::AddEditorLink(TObject* source) {
  RemoveEditorLink(source);
  TWPUndoManagerLink& link = *links_.emplace_back(std::make_unique<TWPUndoManagerLink>());
  link.Source = source;
  if (auto* component = dynamic_cast<TComponent*>(source)) FreeNotification(component);
  return link;
}

void TWPUndoStack::RemoveEditorLink(TObject* source) {
  std::erase_if(links_, [source](const auto& link) { return link->Source == source; });
}

void TWPUndoStack::ClearEditorEntries(TObject* source) {
  const auto is_theirs = [source](const auto& entry) { return entry->Source == source; };
  std::erase_if(undo_, is_theirs);
  std::erase_if(redo_, is_theirs);
  std::erase(LockedEditors, source);
  steps_ = checkpoints_ = 0;
  for (size_t i = 0; i < undo_.size(); ++i) Count(*undo_[i], i > 0 ? undo_[i - 1].get() : nullptr, 1);
  in_group_ = false;
  DoChange();
}

bool TWPUndoStack::IsLockedFor(const TObject* source) const {
  return std::find(LockedEditors.begin(), LockedEditors.end(), source) != LockedEditors.end();
}

void TWPUndoStack::NotifyBeforeApply(TObject* source) {
  for (const auto& link : links_) {
    if (link->Source != source) continue;
    if (BeforeApply) BeforeApply(*this, source);
    if (link->BeforeApply) link->BeforeApply(*this, source);
    link->Applied = true;
  }
}

void TWPUndoStack::NotifyAfterApply() {
  for (const auto& link : links_) {
    if (!std::exchange(link->Applied, false)) continue;
    if (link->AfterApply) link->AfterApply(*this, link->Source);
    if (AfterApply) AfterApply(*this, link->Source);
  }
}

void TWPUndoStack::ShowHourglass(bool on) {
  for (const auto& link : links_)
    if (link->ShowHourglass) link->ShowHourglass(on);
}

}  // namespace quillbox::wp
