#include "platform/data/engine/table.h"

#include <utility>

#include "platform/base/byte_order.h"
#include "platform/base/file_state.h"
#include "platform/base/files.h"
#include "platform/data/engine/engine_error.h"
#include "platform/data/engine/engine_progress.h"
#include "platform/data/engine/files/named_texts.h"
#include "platform/data/engine/files/table_replacement.h"
#include "platform/data/engine/text/table_encoding.h"

namespace quillbox {

namespace {

std::vector<std::weak_ptr<Table>>& OpenTables() {
  static std::vector<std::weak_ptr<Table>> tables;
  return tables;
}

[[noreturn]] void InUse(const std::string& name, const std::string& holder) {
  throw EngineError(kAdsFileInUse,
                    "The table \"" + name + "\" is in use by " + holder +
                        ". Close it there and try again, or copy the files to a folder of your own.");
}

std::string NameAsSpelled(const std::string& name) { return NameFromSystem(NameToSystem(name)); }

// LibreOffice Calc saves the texts of "My survey.dbf" as "My%20survey.dbt", and does not find them there itself.
std::string NameBySpreadsheet(const std::string& table) {
  std::string with_codes;
  for (const char c : ExtractFileName(table)) with_codes += c == ' ' ? "%20" : std::string(1, c);
  return with_codes == ExtractFileName(table) ? "" : JoinPath(ExtractFileDir(table), with_codes);
}

// The memo file of that name, unless it belongs to another table of that name.
std::string MemosBySpreadsheet(const std::string& table, const std::string& name) {
  const bool is_another = FileExists(name) && StateOfFile(name).node != StateOfFile(table).node;
  return name.empty() || is_another ? "" : FileOfTable(name, ".DBT");
}

// Calc saves an empty one, its head alone, when it has not found the texts of the table. Those are in the other.
bool IsNewer(const std::string& name, const std::string& other) {
  constexpr int kHeadSize = 512;
  const FileState a = StateOfFile(name), b = StateOfFile(other);
  return a.size > kHeadSize && std::pair(a.seconds, a.nanoseconds) > std::pair(b.seconds, b.nanoseconds);
}

[[noreturn]] void MissesMemoFile(const std::string& name, const std::string& by_spreadsheet) {
  const std::string start = "The memo file \"" + name + "\" is ";
  const std::string other = ExtractFileName(NameAsSpelled(by_spreadsheet));
  if (FileExists(name))
    throw EngineError(kAdsFileNotFound, start + "an old one: LibreOffice Calc has saved \"" + other +
                                            "\" since. Move the old one to another folder.");
  if (FileExists(by_spreadsheet))
    throw EngineError(kAdsFileNotFound, start + "missing: LibreOffice Calc has saved it as \"" + other +
                                            "\", which cannot be renamed here. Copy that file and the table to a "
                                            "folder of your own, and open the table there.");
  throw EngineError(
      kAdsFileNotFound,
      start +
          "missing. Copy it to the folder of its table. If the table has a new name, rename its memo file "
          "too.\r\n\r\n"
          "If a spreadsheet has just saved the table, it may have failed at a character. Save it there again, "
          "with the character set UTF-8.");
}

}  // namespace

Table::Table(const std::string& name) : records_(name), fields_(records_.Layout()) {}

std::shared_ptr<Table> Table::Open(const Request& request) {
  FinishReplacement(request.name);
  const auto table = std::make_shared<Table>(request.name);
  std::erase_if(OpenTables(), [](const auto& other) { return other.expired(); });
  for (const auto& entry : OpenTables()) {
    const std::shared_ptr<Table> other = entry.lock();
    if (!other || !(other->records_.File().Id() == table->records_.File().Id())) continue;
    if (other->exclusive_ || request.exclusive) InUse(request.name, "this program");
    other->Claim(request);
    if (!request.read_only) other->CheckMemos();
    return other;
  }
  table->Claim(request);
  table->Load(request);
  if (!request.read_only) table->CheckMemos();
  OpenTables().push_back(table);
  return table;
}

void Table::Claim(const Request& request) {
  DiskFile& file = records_.File();
  const bool alone = request.exclusive || (!request.read_only && file.Writable());
  if (!file.Lock(alone || alone_)) InUse(request.name, file.LockHolder());
  alone_ = alone_ || alone;
  exclusive_ = request.exclusive;
}

void Table::Load(const Request& request) {
  records_.ReadHeader();
  being_filled_ = Count() == 0;
  if (Layout().HasMemo()) {
    const std::string name = NameAsSpelled(MemoFile::NameFor(Name(), Layout().version));
    const auto by_spreadsheet = [this](const std::string& table) {
      return Layout().IsOfSpreadsheet() ? MemosBySpreadsheet(Name(), table) : std::string();
    };
    const std::string other = by_spreadsheet(NameBySpreadsheet(Name()));
    if (!other.empty()) RenameFile(other, name);  // never over an old one
    memo_ = MemoFile::Open(Name(), Layout().version);
    if (!memo_ || IsNewer(other, name)) MissesMemoFile(name, other);
    // It writes those of "SURVEY.DBF" to "SURVEY.dbt", and leaves an old "SURVEY.DBT".
    for (const char* ending : {".dbf", ".DBF"}) {
      const std::string newer = by_spreadsheet(ChangeFileExt(name, ending));
      if (IsNewer(newer, name)) MissesMemoFile(name, newer);
    }
  }
  const bool oem = request.char_type == kAdsOem;
  FoundEncoding found = FindEncoding(*this, oem);
  if (!found.encoding.Known() && oem) found.encoding = TextEncoding(CodePage::Oem850);
  records_.Layout().encoding = found.encoding;
  records_.Layout().ShowNames();
  encoding_name_ = found.name;
  unsupported_encoding_ = found.unsupported;
  encoding_is_assumed_ = found.assumed && !found.encoding.Known();
  if (Layout().has_own_index && FileExists(ChangeFileExt(Name(), ".MDX")))
    unknown_index_ = ChangeFileExt(Name(), ".MDX");
  context_.layout = &Layout();
  context_.fields = &fields_;
  context_.memo = memo_.get();
  context_.is_missing = &is_missing_;
  empty_record_.resize(static_cast<std::size_t>(Layout().record_length));
  fields_.Clear(empty_record_.data());
  if (FileExists(OwnIndexName())) own_index_ = std::make_shared<IndexFile>(*this, OwnIndexName());
}

void Table::CheckMemos() {
  if (!memo_ || lost_texts_) return;
  NamedTexts texts;
  bool any_deleted = false;
  for (std::uint32_t number = 1; number <= Count(); ++number) {
    TellOfRecord(number, Count());
    const char* const record = Record(number);
    if (record[0] == '*') {
      any_deleted = true;
      continue;
    }
    for (const FieldInfo& field : Layout().fields)
      if (field.IsMemo()) texts.Add(fields_.MemoBlock(field, record));
  }
  lost_texts_ = texts.CountLost(*memo_, !any_deleted && Layout().IsOfSpreadsheet());
}

std::string Table::ObstacleToTexts() const {
  if (lost_texts_.value_or(0) == 0) return {};
  return "The memo file \"" + memo_->Name() + "\" is cut off or damaged, and " + std::to_string(*lost_texts_) +
         " of its texts cannot be read. What is saved there now could become the text of another case, so no text "
         "can be saved.\r\n\r\nPut back copies of the table and its memo file from before.";
}

void Table::Create(const std::string& name, const TableLayout& layout, int memo_block) {
  if (FileExists(name)) {
    // Nobody may lose a table that is open, here or elsewhere.
    DiskFile old(name, DiskFile::Mode::Read);
    if (!old.Lock(true)) InUse(name, old.LockHolder());
  }
  SaveFile(name, BuildHeader(layout) + '\x1A');
  for (const char* extension : {".CDX", ".CPG", ".FPT", ".DBT"}) DeleteFile(FileOfTable(name, extension));
  if (layout.HasMemo()) MemoFile::Create(name, layout.version, memo_block);
}

const CharacterCounts& Table::Characters() {
  if (!characters_) characters_ = CountCharacters(*this);
  return *characters_;
}

void Table::NameField(int index, std::string name) {
  records_.Layout().fields[static_cast<std::size_t>(index)].name = std::move(name);
}

bool Table::Writable() { return records_.File().Writable() && (!memo_ || memo_->Writable()); }

EvalContext& Table::Look(std::uint32_t number, const char* record) {
  context_.record = record;
  context_.number = number;
  return context_;
}

EvalContext& Table::LookAtEmpty() { return Look(Count() + 1, empty_record_.data()); }

void Table::Refresh() {
  records_.Refresh();
  if (memo_) memo_->Refresh();
}

std::uint32_t Table::Append(const std::string& record) {
  std::string bytes = record;
  for (const FieldInfo& field : Layout().fields) {
    if (!field.auto_number) continue;
    last_auto_number_ = records_.TakeAutoNumber(field);
    StoreLittle(bytes.data() + field.offset, *last_auto_number_);
  }
  Change(Count() + 1, nullptr, bytes.data());
  return Count();
}

void Table::Write(std::uint32_t number, const std::string& record) {
  const std::string old(Record(number), record.size());
  if (undo_ && number <= undo_->old_count) undo_->records.try_emplace(number, old);
  Change(number, old.data(), record.data());
  for (const FieldInfo& field : Layout().fields) {
    const std::uint32_t text = field.IsMemo() ? fields_.MemoBlock(field, old.data()) : 0;
    if (text != 0 && text != fields_.MemoBlock(field, record.data())) replaced_texts_.Add(text);
  }
}

bool Table::Settle() {
  records_.File().Flush();
  // Before the end of a transaction the old texts may be wanted again.
  if (replaced_texts_.IsEmpty() || undo_) return IsAsLeft();
  std::vector<const FieldInfo*> memos;
  for (const FieldInfo& field : Layout().fields)
    if (field.IsMemo()) memos.push_back(&field);
  replaced_texts_.BeginLook(*memo_);
  const bool as_left = records_.IsAsLeft([&](const char* record) {
    for (const FieldInfo* field : memos) replaced_texts_.Named(fields_.MemoBlock(*field, record));
  });
  if (!as_left) return false;
  try {
    replaced_texts_.Erase(*memo_);
    memo_->Flush();
  } catch (const EngineError& error) {
    throw EngineError(error.Code(),
                      "The new text is saved, but the one that it replaces is still in the memo file. It will be "
                      "removed with the next change.\r\n\r\n" +
                          error.Message());
  }
  return true;
}

// `old_record` is null for a new record, `new_record` for the last one when it goes.
void Table::Change(std::uint32_t number, const char* old_record, const char* new_record) {
  if (!unknown_index_.empty() && !(old_record && new_record && fields_.DifferInMemosOnly(old_record, new_record)))
    throw EngineError(
        kAdsUnsupported,
        "The record cannot be written: the index \"" + unknown_index_ +
            "\" cannot be kept up to date here. Only memos can be changed; remove the index to change more.");
  std::vector<KeyChange> changes;
  for (IndexFile* index : indexes_)
    for (const auto& order : index->Orders()) order->Plan(number, old_record, new_record, changes);
  std::vector<IndexFile*> files;
  for (const KeyChange& change : changes)
    if (files.empty() || files.back() != &change.order->File()) files.push_back(&change.order->File());

  for (const IndexFile* file : files) file->RequireChangeable();

  const auto put = [&](const char* from, const char* to) {
    if (!to)
      records_.DropLast();
    else if (from)
      records_.Overwrite(number, to);
    else
      records_.Append(to);
  };
  for (IndexFile* file : files) file->SetChanging(true);
  ++version_;
  try {
    put(old_record, new_record);
  } catch (...) {
    if (old_record && new_record) TryOverwrite(number, old_record);
    for (IndexFile* file : files) file->SetChanging(false);
    throw;
  }
  try {
    for (const KeyChange& change : changes) change.order->Apply(change, number);
  } catch (...) {
    put(new_record, old_record);  // the index files stay marked and are made anew
    throw;
  }
  for (IndexFile* file : files) file->SetChanging(false);
}

void Table::TryOverwrite(std::uint32_t number, const char* record) noexcept {
  try {
    records_.Overwrite(number, record);
  } catch (const EngineError&) {
    // The first failure is the one that is reported.
  }
}

std::string Table::OwnIndexName() { return FileOfTable(Name(), ".CDX"); }

std::shared_ptr<IndexFile> Table::FindIndex(const std::string& name) const {
  const std::string path = NameToSystem(ExpandFileName(name));
  for (IndexFile* index : indexes_)
    if (NameToSystem(ExpandFileName(index->Name())) == path) return index->shared_from_this();
  return nullptr;
}

std::shared_ptr<IndexFile> Table::OpenIndex(const std::string& name) {
  if (const auto open = FindIndex(name)) return open;
  return std::make_shared<IndexFile>(*this, name);
}

std::shared_ptr<IndexFile> Table::IndexForNewOrder(const std::string& name, bool compound) {
  if (const auto open = FindIndex(name)) return open;
  const auto index = std::make_shared<IndexFile>(*this, name, compound);
  if (!own_index_ && IsOwnIndex(name)) own_index_ = index;
  return index;
}

bool Table::IsOwnIndex(const std::string& name) {
  return NameToSystem(ExpandFileName(name)) == NameToSystem(ExpandFileName(OwnIndexName()));
}

void Table::NoteIndexFile(const std::string& name) {
  if (!IsOwnIndex(name)) return;
  char files = 0;
  records_.File().Read(kOwnFilesAt, &files, 1);
  if (files & kOwnIndexBit) return;
  files |= kOwnIndexBit;
  records_.WriteHeader(kOwnFilesAt, {&files, 1});
}

void Table::BeginTransaction() {
  if (!undo_) undo_.emplace(Undo{Count(), {}});
}

void Table::EndTransaction(bool keep) {
  if (!undo_) return;
  const Undo undo = *std::exchange(undo_, std::nullopt);
  if (keep) return;
  const std::size_t length = empty_record_.size();
  while (Count() > undo.old_count) {
    const std::string last(Record(Count()), length);
    Change(Count(), last.data(), nullptr);
  }
  for (const auto& [number, record] : undo.records) Write(number, record);
}

bool Table::LockRecord(std::uint32_t number, const void* owner) {
  return locks_.try_emplace(number, owner).first->second == owner;
}

void Table::ReleaseLocks(const void* owner) {
  std::erase_if(locks_, [owner](const auto& lock) { return lock.second == owner; });
}

void Table::UnlockRecord(std::uint32_t number, const void* owner) {
  const auto lock = locks_.find(number);
  if (lock != locks_.end() && lock->second == owner) locks_.erase(lock);
}

}  // namespace quillbox
