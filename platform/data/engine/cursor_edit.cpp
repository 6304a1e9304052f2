#include <algorithm>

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
  if (field.type == kAdsMemo && !field.binary) table_->Fields().Page().ToProcess(text.data(), text.size());
}

std::uint32_t Cursor::MemoLength(const FieldInfo& field) {
  if (const Pending* pending = PendingHere())
    if (const auto memo = pending->memos.find(&field); memo != pending->memos.end())
      return static_cast<std::uint32_t>(memo->second.size());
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
    table_->Fields().SetText(field, pending.record.data(), text);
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

void Cursor::Write() {
  CurrentRecord();
  if (!PendingHere()) return;
  std::string record = pending_->record;
  for (const auto& [field, text] : pending_->memos) {
    std::uint32_t block = 0;
    if (!text.empty()) {
      std::string stored = text;
      if (field->type == kAdsMemo && !field->binary) stored = table_->Fields().Page().ToFile(text);
      block = table_->Memo()->Append(stored, field->type == kAdsMemo    ? MemoFile::Kind::Text
                                             : field->type == kAdsImage ? MemoFile::Kind::Picture
                                                                        : MemoFile::Kind::Binary);
    }
    table_->Fields().SetMemoBlock(*field, record.data(), block);
  }
  if (pending_->is_new)
    record_ = table_->Append(record);
  else
    table_->Write(record_, record);
  pending_.reset();
}

bool Cursor::Cancel() {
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
