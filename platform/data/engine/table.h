#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/engine/expression/expression.h"
#include "platform/data/engine/files/memo_file.h"
#include "platform/data/engine/files/record_fields.h"
#include "platform/data/engine/files/record_file.h"
#include "platform/data/engine/files/replaced_texts.h"
#include "platform/data/engine/index/index_file.h"

namespace quillbox {

// One table on disk with its memos and all index files that are open for it. All
// cursors of the program on the same file share it.
class Table {
 public:
  struct Request {
    std::string name;
    int char_type = kAdsAnsi;
    bool exclusive = false;
    bool read_only = false;
  };
  // Raises kAdsFileInUse when somebody is in the way: any number may read, one
  // program at a time may write.
  static std::shared_ptr<Table> Open(const Request& request);
  static void Create(const std::string& name, const TableLayout& layout, int memo_block);
  explicit Table(const std::string& name);  // only finds the file; use Open
  Table(const Table&) = delete;

  const std::string& Name() { return records_.File().Name(); }
  const TableLayout& Layout() { return records_.Layout(); }
  void NameField(int index, std::string name);  // until it is closed; a file holds 10 characters only
  const RecordFields& Fields() const { return fields_; }
  MemoFile* Memo() { return memo_.get(); }
  bool Writable();
  // For the user: why no text can be saved, which is so when the memo file was cut off. Mostly empty.
  std::string ObstacleToTexts() const;
  bool Exclusive() const { return exclusive_; }
  std::uint32_t Count() const { return records_.Count(); }
  std::uint64_t Version() const { return version_; }  // another one after every change
  void Touch() { ++version_; }
  // It was empty when it was opened: a new table, whose records need not each wait for the disk.
  bool BeingFilled() const { return being_filled_; }
  const std::string& EncodingName() const { return encoding_name_; }  // "UTF-8", "850"; empty: not known
  const std::string& UnsupportedEncoding() const { return unsupported_encoding_; }
  bool EncodingIsAssumed() const { return encoding_is_assumed_; }
  const CharacterCounts& Characters();  // of all texts, as they were at the first call

  const char* Record(std::uint32_t number) { return records_.Record(number); }  // borrowed until the next call
  EvalContext& Look(std::uint32_t number, const char* record);                  // for expressions of indexes
  EvalContext& Look(std::uint32_t number) { return Look(number, Record(number)); }
  EvalContext& LookAtEmpty();
  const MissingTest& IsMissing() const { return is_missing_; }
  void SetMissingTest(MissingTest test) { is_missing_ = std::move(test); }
  void Refresh();

  // Record and open indexes change together or not at all. Returns the number.
  std::uint32_t Append(const std::string& record);
  void Write(std::uint32_t number, const std::string& record);
  std::optional<std::uint32_t> LastAutoNumber() const { return last_auto_number_; }
  // Returns when all changes are on the disk, and the texts that they replaced are gone from it. False: another
  // program has changed the table meanwhile, so those texts stay.
  bool Settle();
  bool IsAsLeft() { return records_.IsAsLeft(); }  // nobody else has changed it, since this was first asked

  // Index files that are open already are found again.
  std::shared_ptr<IndexFile> OpenIndex(const std::string& name);
  std::shared_ptr<IndexFile> IndexForNewOrder(const std::string& name, bool compound);
  const std::shared_ptr<IndexFile>& OwnIndex() const { return own_index_; }  // the .CDX of the same name
  std::string OwnIndexName();
  void NoteIndexFile(const std::string& name);  // that it was made; the header tells of the table's own

  void BeginTransaction();
  void EndTransaction(bool keep);

  bool LockRecord(std::uint32_t number, const void* owner);
  void UnlockRecord(std::uint32_t number, const void* owner);
  void ReleaseLocks(const void* owner);

 private:
  friend class IndexFile;
  void Claim(const Request& request);
  void Load(const Request& request);
  void CheckMemos();
  std::shared_ptr<IndexFile> FindIndex(const std::string& name) const;
  bool IsOwnIndex(const std::string& name);
  void TryOverwrite(std::uint32_t number, const char* record) noexcept;
  void Change(std::uint32_t number, const char* old_record, const char* new_record);

  RecordFile records_;
  RecordFields fields_;
  std::unique_ptr<MemoFile> memo_;
  std::optional<std::uint32_t> lost_texts_;  // once they were looked for
  ReplacedTexts replaced_texts_;
  std::vector<IndexFile*> indexes_;
  std::shared_ptr<IndexFile> own_index_;
  MissingTest is_missing_;
  EvalContext context_;
  std::string empty_record_;
  std::string encoding_name_, unsupported_encoding_;
  bool encoding_is_assumed_ = false;
  std::optional<CharacterCounts> characters_;
  std::string unknown_index_;  // the table's own index, of a kind that cannot be kept up here
  bool being_filled_ = false;
  std::uint64_t version_ = 1;
  bool exclusive_ = false;  // for one cursor only
  bool alone_ = false;      // no other program has the file
  std::optional<std::uint32_t> last_auto_number_;
  std::map<std::uint32_t, const void*> locks_;

  // What records held before the transaction; those above `old_count` did not exist.
  struct Undo {
    std::uint32_t old_count;
    std::map<std::uint32_t, std::string> records;
  };
  std::optional<Undo> undo_;
};

}  // namespace quillbox
