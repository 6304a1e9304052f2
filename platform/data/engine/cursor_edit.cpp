
#include "platform/base/scope_guards.h"
#include "platform/base/text_tools.h"
#include "platform/data/engine/cursor.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

const char* Cursor::Bytes() {
  const std::uint32_t record = CurrentRecord();
  return PendingHere() ? pending_->record.data() : table_->Record(record);
}

void Cursor::GetText(const FieldInfo& field, std::string& text) {
  const char* const record = Bytes();
  if (!field.IsMemo()) return table_->Fields().GetText(field, record, text);
  if (const Pending* pending = PendingHere()) {
    const auto memo = pending->memos.find(&field);
    if (memo != pending->memos.end()) {
      text = memo->second;
      return;
    }
  }
  text.clear();
  const std::uint32_t block = table_->Fields().MemoBlock(field, record);
  if (block == 0) return;
  table_->Memo()->Read(block, text);
  if (field.type == kAdsMemo && !field.binary) table_->Memo()->Texts(table_->Layout().encoding).Show(text);
}

std::string Cursor::StoredBytes(const FieldInfo& field) {
  const char* const record = table_->Record(CurrentRecord());
  if (!field.IsMemo()) return std::string(TrimmedRight(table_->Fields().Bytes(field, record)));
  std::string bytes;
  if (const std::uint32_t block = table_->Fields().MemoBlock(field, record)) table_->Memo()->Read(block, bytes);
  return bytes;
}

std::uint32_t Cursor::MemoLength(const FieldInfo& field) {
  if (PendingHere() || !table_->Memo()->Texts(table_->Layout().encoding).Plain()) {
    std::string text;
    GetText(field, text);
    return static_cast<std::uint32_t>(text.size());
  }
  const std::uint32_t block = table_->Fields().MemoBlock(field, Bytes());
  return block ? table_->Memo()->Length(block) : 0;
}

bool Cursor::IsEmpty(const FieldInfo& field) {
  if (const Pending* pending = PendingHere())
    if (const auto memo = pending->memos.find(&field); memo != pending->memos.end()) return memo->second.empty();
  return table_->Fields().IsEmpty(field, Bytes());
}

Cursor::Pending& Cursor::Change() {
  const std::uint32_t record = CurrentRecord();
  if (read_only_)
    throw EngineError(kAdsPermission, "The table \"" + table_->Name() + "\" is open for reading only.");
  if (!PendingHere()) {
    const std::size_t length = static_cast<std::size_t>(table_->Layout().record_length);
    pending_.emplace(Pending{record, false, std::string(table_->Record(record), length), {}});
  }
  return *pending_;
}

void Cursor::Append() {
  if (read_only_)
    throw EngineError(kAdsPermission, "The table \"" + table_->Name() + "\" is open for reading only.");
  const std::size_t length = static_cast<std::size_t>(table_->Layout().record_length);
  const std::uint32_t number = table_->Count() + 1;
  pending_.emplace(Pending{number, true, std::string(table_->LookAtEmpty().record, length), {}});
  Stand(number);
}

void Cursor::SetField(const FieldInfo& field, std::string_view text) {
  Pending& pending = Change();
  if (field.IsMemo())
    pending.memos[&field] = text;
  else
    table_->Fields().SetText(field, pending.record.data(), text, Origins());
}

void Cursor::SetImageBytes(const FieldInfo& field, std::string_view bytes) {
  Pending& pending = Change();
  if (field.IsMemo())
    pending.memos[&field] = bytes;
  else
    table_->Fields().SetImageBytes(field, pending.record.data(), bytes);
}

void Cursor::SetEmpty(const FieldInfo& field) {
  Pending& pending = Change();
  if (field.IsMemo())
    pending.memos[&field].clear();
  else
    table_->Fields().SetEmpty(field, pending.record.data());
}

std::uint32_t Cursor::AppendMemo(const FieldInfo& field, const std::string& text) {
  if (text.empty()) return 0;
  MemoFile& memos = *table_->Memo();
  if (const std::string obstacle = table_->ObstacleToTexts(); !obstacle.empty())
    throw EngineError(kAdsFileDamaged, obstacle);
  if (field.type != kAdsMemo)
    return memos.Append(text, field.type == kAdsImage ? MemoFile::Kind::Picture : MemoFile::Kind::Binary);
  const StoredText texts = memos.Texts(table_->Layout().encoding);
  if (field.binary || texts.Plain()) return memos.Append(text, MemoFile::Kind::Text);
  std::string old;
  if (const std::uint32_t block = table_->Fields().MemoBlock(field, pending_->record.data()))
    memos.Read(block, old);
  return memos.Append(texts.Store(text, old, field.name, Origins()), MemoFile::Kind::Text);
}

void Cursor::WritePending() {
  std::string record = pending_->record;
  for (const auto& [field, text] : pending_->memos)
    table_->Fields().SetMemoBlock(*field, record.data(), AppendMemo(*field, text));
  // After a power cut no record may name a text that never reached the disk.
  if (!pending_->memos.empty() && !(pending_->is_new && table_->BeingFilled())) table_->Memo()->Flush();
  if (pending_->is_new)
    record_ = table_->Append(record);
  else
    table_->Write(record_, record);
}

void Cursor::Write() {
  const ScopeExit forget_origins([this] { origins_.reset(); });
  CurrentRecord();
  if (!PendingHere()) return;
  if (pending_->memos.empty()) {
    WritePending();
  } else {
    const std::uint64_t memo_size = table_->Memo()->Size();
    const std::uint32_t count = table_->Count();
    const std::string old(pending_->is_new ? "" : table_->Record(record_),
                          pending_->is_new ? 0 : pending_->record.size());
    try {
      WritePending();
    } catch (...) {
      const bool as_before = table_->Count() == count &&
                             (old.empty() || old.compare(0, old.size(), table_->Record(record_), old.size()) == 0);
      if (as_before) table_->Memo()->CutTo(memo_size);
      throw;
    }
  }
  pending_.reset();
}

bool Cursor::Cancel() {
  origins_.reset();
  if (!pending_) return false;
  const bool here = PendingHere() != nullptr, was_new = pending_->is_new;
  pending_.reset();
  if (here && was_new) StandOutside(table_->Count() == 0, true);
  return true;
}

void Cursor::Delete() {
  const std::uint32_t record = CurrentRecord();
  const bool waiting = PendingHere() != nullptr;
  Change().record[0] = '*';
  if (waiting) return;
  const std::string bytes = pending_->record;
  pending_.reset();
  table_->Write(record, bytes);
}

}  // namespace quillbox
