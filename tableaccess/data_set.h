#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/data/dataset/data_source.h"
#include "tableaccess/blob_cache.h"
#include "tableaccess/errors.h"
#include "tableaccess/field_values.h"
#include "tableaccess/index_files.h"
#include "tableaccess/table_options.h"

namespace quillbox {

class TAdsConnection;

// One record in memory.
struct TAdsRecordBuffer : TRecordBuffer {
  std::vector<char> image;           // as the engine gives it
  std::vector<TAdsBlobCache> blobs;  // one for each field that lives outside the image
  TAdsBookmark record = 0;           // physical number; 0 for a new record
  int rec_no = -1;                   // what GetRecNo shows
  bool appended = false;             // a new record that the engine has already made room for
};

// The values of an order's fields for one end of a range.
struct TAdsKeyBuffer {
  TAdsRecordBuffer record;
  std::vector<int> lengths;  // by field number - 1; -1: not set
  int field_count = 0;
  bool modified = false;
  bool exclusive = false;
};

// Common base of tables and queries: serves the records of one engine handle.
class TAdsDataSet : public TDataSet {
 public:
  explicit TAdsDataSet(TComponent* owner = nullptr);
  ~TAdsDataSet() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // ---- Where the table is ----
  const std::string& GetDatabaseName() const { return database_name_; }
  virtual void SetDatabaseName(const std::string& name);  // a folder, an alias of ads.ini or a connection
  const std::string& GetTableName() const { return table_name_; }
  TAdsTableTypes GetTableType() const { return table_type_; }
  virtual void SetTableType(TAdsTableTypes type);
  TAdsConnection* GetAdsConnection() const { return connection_; }
  void SetAdsConnection(TAdsConnection* connection);
  std::string GetDatabasePath();  // the folder that these come to

  bool GetExclusive() const { return exclusive_; }
  void SetExclusive(bool exclusive);
  bool GetReadOnly() const { return read_only_; }
  void SetReadOnly(bool read_only);
  TAdsTableOptions& AdsTableOptions() { return options_; }
  const TAdsTableOptions& AdsTableOptions() const { return options_; }
  static std::string GetVersion();  // "7.0 (ACE 7.00)"

  bool Sequenced = false;  // record numbers count along the active order
  TSequencedLevels SequencedLevel = slStandard;
  bool StoreActive = true;
  std::string InfoExpression, InfoStructure;  // kept for the form's author

  // ---- The order ----
  std::string GetIndexName() const;
  void SetIndexName(const std::string& tag);  // empty: natural order
  std::string GetIndexFieldNames() const;
  void SetIndexFieldNames(const std::string& fields);  // the order over these fields
  TAdsIndexFiles& IndexFiles() { return index_files_; }
  void OpenIndexFile(const std::string& name);
  void CloseIndexFile(const std::string& name);
  int GetSegmentCount() const;  // fields of the active order's key
  TField* GetSegmentField(int index) const;
  int GetSegmentFieldNum(int index) const;
  bool GetIsIndexField(const TField& field) const;

  // ---- A part of the order ----
  bool GetScoped() const { return scoped_; }
  void SetScoped(bool scoped);
  const std::string& GetScopeBegin() const { return scope_begin_; }
  void SetScopeBegin(const std::string& text);
  const std::string& GetScopeEnd() const { return scope_end_; }
  void SetScopeEnd(const std::string& text);
  bool HasActiveScope() const;
  // A range: assign the key fields between an Edit... call and Post, for each end,
  // then apply it. `exclusive` leaves out the records that equal the end.
  void EditRangeStart(bool exclusive = false) { EditRange(kRangeStart, exclusive); }
  void EditRangeEnd(bool exclusive = false) { EditRange(kRangeEnd, exclusive); }
  void ApplyRange();
  void CancelRange();
  TDataSource* GetMasterSource() const { return master_.GetDataSource(); }
  void SetMasterSource(TDataSource* source);
  const std::string& GetMasterFields() const { return master_.GetFieldNames(); }
  void SetMasterFields(const std::string& fields) { master_.SetFieldNames(fields); }

  void SetFiltered(bool filtered) override;
  bool Locate(std::string_view key_fields, const std::vector<Variant>& values, unsigned options = loNone) override;
  std::vector<Variant> Lookup(std::string_view key_fields, const std::vector<Variant>& values,
                              std::string_view result_fields) override;
  bool IsSequenced() const override { return Sequenced; }
  bool BookmarkValid(const TBookmark& bookmark) override;
  int CompareBookmarks(const TBookmark& a, const TBookmark& b) override;
  bool GetCurrentRecord(std::string& image);  // false on an empty or a new one
  void Post() override;
  void Cancel() override;

  // ---- The engine's side ----
  TAdsHandle Handle() const { return table_; }       // 0 while closed
  TAdsHandle OrderHandle() const { return order_; }  // the table's own in natural order
  TAdsHandle ActiveIndexHandle() const { return order_ == table_ ? 0 : order_; }
  const TACEFieldDefs& AceFieldDefs() const { return ace_fields_; }
  virtual std::uint32_t GetLastAutoInc() = 0;
  virtual void DropConnectionHandles() {}  // after its connection closed it
  void ApplyDefaultIndex();                // of a data dictionary

  [[noreturn]] void BatchMove() { Raise("The method BatchMove in TAdsDataSet is not supported."); }
  [[noreturn]] void RenameTable() { Raise("The method RenameTable in TAdsDataSet is not supported."); }

  static void ForEach(const std::function<void(TAdsDataSet&)>& visit);  // every living one

 protected:
  virtual TAdsHandle OpenCursorHandle() = 0;
  virtual std::uint32_t GetCurrentRecNo();
  void Check(std::uint32_t code) const { CheckAceError(this, code); }
  [[noreturn]] void Raise(const std::string& message) const { RaiseLayerError(this, message); }
  void CheckClosed() const;  // "Cannot perform this operation on an open dataset"
  // Puts the engine on the current record; gives where it stood.
  TAdsBookmark SyncCursor();
  int CountingMode() const;
  TAdsHandle CountingHandle(int mode) const;  // the table's where the order hides nothing
  void SetTableNameText(const std::string& name) { table_name_ = name; }
  void FollowEngineType(TAdsHandle table);  // takes the kind of an open table for its own
  int EngineTableType() const { return engine_type_; }
  void OpenIndexFiles(TAdsHandle table, const std::string& folder);

  void BeforeDestruction() override;

  std::unique_ptr<TRecordBuffer> AllocRecordBuffer() override;
  TGetResult GetRecord(TRecordBuffer& buffer, TGetMode mode, bool check) override;
  bool GetFieldData(const TField& field, FieldData* data) override;
  void SetFieldData(TField& field, const FieldData* data) override;
  std::unique_ptr<TStream> CreateBlobStream(TBlobField& field, FileMode mode) override;
  void InternalOpen() override;
  void InternalClose() override;
  void InternalInitFieldDefs() override { ReadFieldDefs(table_); }
  void InitFieldDefs() override;
  bool IsCursorOpen() const override { return table_ != 0; }
  void InternalFirst() override { Check(AdsGotoBOF(order_)); }
  void InternalLast() override;
  void InternalGotoBookmark(const TBookmark& bookmark) override;
  void InternalSetToRecord(TRecordBuffer& buffer) override;
  TBookmark GetBookmarkData(const TRecordBuffer& buffer) const override;
  void InternalRefresh() override;
  void InternalInitRecord(TRecordBuffer& buffer) override;
  void InternalEdit() override;
  void InternalPost() override;
  void InternalAddRecord(TRecordBuffer& buffer, bool append) override;
  void InternalDelete() override;
  void InternalCancel() override;
  bool GetCanModify() const override { return can_modify_ && !read_only_; }
  int GetRecordCount() override;
  int GetRecordNumber() override;
  void SetRecordNumber(int number) override;
  bool FindRecord(bool restart, bool forward) override;
  void SetFilterText(const std::string& text) override;
  void UpdateIndexDefs() override;
  void DoAfterOpen() override;
  void DoOnNewRecord() override;
  TDataSource* GetDataSource() const override { return master_.GetDataSource(); }

 private:
  friend class TAdsTableOptions;
  friend class TAdsBlobStream;
  friend class TAdsConnection;
  friend class TAdsIndexFiles;
  enum class IndexKind { None, Name, Fields, DictionaryDefault };

  // data_set.cpp, data_set_fetch.cpp
  void ReadFieldDefs(TAdsHandle table);
  bool IsVisible() const;  // in the active order, with its filter
  bool AcceptRecord(TAdsRecordBuffer& buffer);
  // data_set_fields.cpp
  TAdsRecordBuffer* StateBuffer() const;  // the record that the fields show now
  TAdsBlobCache* BlobCache(const TField& field, bool force);
  void ResetBlobs(TAdsRecordBuffer& buffer) const;
  // data_set_indexes.cpp
  void SwitchIndex();
  void SelectIndex(IndexKind kind, const std::string& name, const std::string& fields);
  std::string ActiveIndexFields();
  // data_set_ranges.cpp
  enum KeyBuffer { kRangeStart, kRangeEnd, kCurrentStart, kCurrentEnd, kSaved, kKeyBufferCount };
  void ActivateScope();
  void DeactivateScope();
  void InitKeyBuffer(TAdsKeyBuffer& buffer);
  std::string BuildKey(const TAdsKeyBuffer& buffer);
  bool SetCursorRange();
  bool ResetCursorRange();
  void EditRange(KeyBuffer which, bool exclusive);
  void EndKeyEdit(bool commit);
  void MasterChanged();
  // data_set_filters.cpp
  void ActivateFilter();
  void DeactivateFilter();
  int AOFOptions() const;
  bool LocateRecord(std::string_view key_fields, const std::vector<Variant>& values, unsigned options);
  TAdsHandle SeekableIndex(std::string_view key_fields, std::string& last_segment);
  bool SeekRecord(TAdsHandle index, const std::vector<TField*>& fields, const std::string& partial_field);
  bool FilterForRecord(const std::vector<TField*>& fields, unsigned options);
  // data_set_edit.cpp
  void ApplyDefault(TACEFieldDef& def, const TField& field, TAdsRecordBuffer& buffer);
  void LockRecord(std::uint32_t record);
  void UnlockRecord(std::uint32_t record);

  std::string database_name_, table_name_, alias_folder_;
  TAdsTableTypes table_type_ = ttAdsADT;
  int engine_type_ = kAdsAdt;
  TAdsConnection* connection_ = nullptr;
  bool exclusive_ = false, read_only_ = false;
  TAdsTableOptions options_;

  TAdsHandle table_ = 0, order_ = 0;
  std::uint32_t open_options_ = 0;
  bool can_modify_ = false;
  int record_length_ = 0, image_type_ = kAdsCdx;
  TACEFieldDefs ace_fields_;
  std::vector<int> blob_fields_;  // places in ace_fields_

  IndexKind index_kind_ = IndexKind::None;
  std::string index_name_, index_fields_, default_tag_;
  TAdsIndexFiles index_files_;
  bool scoped_ = false;
  std::string scope_begin_, scope_end_;
  TMasterDataLink master_;
  TAdsKeyBuffer keys_[kKeyBufferCount];
  TAdsKeyBuffer* key_ = nullptr;

  TAdsRecordBuffer* filter_buffer_ = nullptr;
  TAdsRecordBuffer old_values_;
};

}  // namespace quillbox
