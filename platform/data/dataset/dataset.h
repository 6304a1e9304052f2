#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/component.h"
#include "platform/base/lists.h"
#include "platform/data/dataset/database_error.h"
#include "platform/data/dataset/field.h"
#include "platform/data/dataset/field_defs.h"

namespace quillbox {

class TDataSource;

enum class TDataSetState { Inactive, Browse, Edit, Insert, SetKey, CalcFields, Filter, NewValue, OldValue };

enum class TDataEvent {
  FieldChange,
  RecordChange,
  DataSetChange,
  DataSetScroll,
  LayoutChange,
  UpdateRecord,
  UpdateState,
  CheckBrowseMode,
  PropertyChange,
};

enum class TGetMode { Current, Next, Prior };
enum class TGetResult { Ok, Begin, End, Error };

// Whatever the kind of data set keeps of one record. Calculated values are held
// here, so that each record in memory has its own.
struct TRecordBuffer {
  virtual ~TRecordBuffer() = default;
  struct Calculated {
    bool present = false;
    FieldData data;
    std::string text;
  };
  std::vector<Calculated> calculated;
};

using TBookmark = std::string;  // empty: none

enum TLocateOptions : unsigned { loNone = 0, loCaseInsensitive = 1, loPartialKey = 2 };

// A table as its reader sees it: a current record with fields, moves, edits, and
// news for the controls that show it. One record is held in memory, and a second
// buffer into which the next one is fetched. Descendants bring the records.
class TDataSet : public TComponent {
 public:
  explicit TDataSet(TComponent* owner = nullptr);
  ~TDataSet() override;  // a descendant's destructor must have closed it: it calls Destroying()
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Loaded() override;

  void Open() { SetActive(true); }
  void Close() { SetActive(false); }
  bool GetActive() const { return state_ != TDataSetState::Inactive; }
  void SetActive(bool active);
  TDataSetState State() const { return state_; }

  // ---- Fields. Look a field up once before a long pass, not for every record. ----
  int FieldCount() const { return static_cast<int>(fields_.size()); }
  TField& Fields(int index) const;
  TField* FindField(std::string_view name) const;                // ignores case
  TField& FieldByName(std::string_view name) const;              // "Field 'X' not found"
  std::vector<TField*> FieldList(std::string_view names) const;  // "A;B"
  const TFieldDefs& FieldDefs();
  const TIndexDefs& IndexDefs();

  // ---- Moving ----
  void First();
  void Last();
  void Next() { MoveBy(1); }
  void Prior() { MoveBy(-1); }
  int MoveBy(int distance);  // records really moved
  bool Bof() const { return bof_; }
  bool Eof() const { return eof_; }
  bool IsEmpty() const { return !has_record_; }
  int RecordCount();
  int GetRecNo();
  void SetRecNo(int number);
  virtual bool IsSequenced() const { return true; }
  void Refresh();

  TBookmark GetBookmark() const;  // empty without a record
  void GotoBookmark(const TBookmark& bookmark);
  virtual bool BookmarkValid(const TBookmark& bookmark) { return false; }
  virtual int CompareBookmarks(const TBookmark& a, const TBookmark& b) { return a.compare(b); }

  // ---- Searching. Values stand in the order of the fields ("A;B"). ----
  const std::string& GetFilter() const { return filter_; }
  void SetFilter(const std::string& text) { SetFilterText(text); }
  bool GetFiltered() const { return filtered_; }
  virtual void SetFiltered(bool filtered) { filtered_ = filtered; }
  bool FindFirst() { return FindRecord(true, true); }
  bool FindLast() { return FindRecord(true, false); }
  bool FindNext() { return FindRecord(false, true); }
  bool FindPrior() { return FindRecord(false, false); }
  bool Found() const { return found_; }
  virtual bool Locate(std::string_view key_fields, const std::vector<Variant>& values, unsigned options = loNone);
  // The result fields of the record that fits, without moving to it; empty when none does.
  virtual std::vector<Variant> Lookup(std::string_view key_fields, const std::vector<Variant>& values,
                                      std::string_view result_fields);

  // ---- Editing ----
  bool CanModify() const { return GetCanModify(); }
  bool Modified() const { return modified_; }
  void Edit();
  void Insert();
  void Append();
  void AppendRecord(const std::vector<Variant>& values);
  virtual void Post();
  virtual void Cancel();
  void Delete();
  // Posts or drops what is being edited; raises on a closed data set.
  void CheckBrowseMode();
  void UpdateRecord();  // asks the controls for what was typed

  // ---- Controls. Nothing is shown between the two. ----
  void DisableControls() { ++disable_count_; }
  void EnableControls();
  bool ControlsDisabled() const { return disable_count_ > 0; }
  // Nothing else may happen to a data set that depends on itself.
  bool IsLinkedTo(const TDataSource* source) const;

  bool AutoCalcFields = true;
  TEvent<> BeforeOpen, AfterOpen, BeforeClose, AfterClose, BeforeInsert, AfterInsert, BeforeEdit, AfterEdit,
      BeforePost, AfterPost, BeforeCancel, AfterCancel, BeforeDelete, AfterDelete, BeforeScroll, AfterScroll,
      OnCalcFields, OnNewRecord;
  const TEvent<bool&>& GetOnFilterRecord() const { return on_filter_record_; }
  void SetOnFilterRecord(TEvent<bool&> event) { on_filter_record_ = std::move(event); }

  // The program's handler for exceptions that no caller can take (may be empty).
  static std::function<void(std::exception_ptr)> OnException;

 protected:
  // ---- What a kind of data set brings ----
  virtual std::unique_ptr<TRecordBuffer> AllocRecordBuffer() = 0;
  virtual TGetResult GetRecord(TRecordBuffer& buffer, TGetMode mode, bool check) = 0;
  virtual bool GetFieldData(const TField& field, FieldData* data) = 0;  // false: no value
  virtual void SetFieldData(TField& field, const FieldData* data) = 0;  // null: no value
  virtual std::unique_ptr<TStream> CreateBlobStream(TBlobField& field, FileMode mode) = 0;
  virtual void InternalOpen() = 0;
  virtual void InternalClose() = 0;
  virtual void InternalInitFieldDefs() = 0;
  virtual void InitFieldDefs() { InternalInitFieldDefs(); }  // also of a closed one
  virtual bool IsCursorOpen() const = 0;
  virtual void InternalFirst() = 0;  // before the first record
  virtual void InternalLast() = 0;   // behind the last record
  virtual void InternalGotoBookmark(const TBookmark& bookmark) = 0;
  virtual void InternalSetToRecord(TRecordBuffer& buffer) = 0;
  virtual TBookmark GetBookmarkData(const TRecordBuffer& buffer) const = 0;
  virtual void InternalRefresh() {}
  virtual void InternalInitRecord(TRecordBuffer& buffer) = 0;
  virtual void InternalEdit() {}
  virtual void InternalPost() = 0;
  virtual void InternalAddRecord(TRecordBuffer& buffer, bool append) = 0;
  virtual void InternalDelete() = 0;
  virtual void InternalCancel() {}
  virtual void InternalHandleException();  // inside a catch block
  virtual bool GetCanModify() const { return true; }
  virtual int GetRecordCount() { return -1; }
  virtual int GetRecordNumber() { return -1; }
  virtual void SetRecordNumber(int number) {}
  virtual bool FindRecord(bool restart, bool forward) { return false; }
  virtual void SetFilterText(const std::string& text) { filter_ = text; }
  virtual void UpdateIndexDefs() {}
  virtual void InitRecord(TRecordBuffer& buffer);
  virtual void DoAfterOpen() { Fire(AfterOpen); }
  virtual void DoBeforeCancel() { Fire(BeforeCancel); }
  virtual void DoOnNewRecord() { Fire(OnNewRecord); }
  virtual void DataEvent(TDataEvent event, TField* field = nullptr);
  virtual TDataSource* GetDataSource() const { return nullptr; }  // the master's

  // ---- For them to use ----
  void CheckActive() const;
  void CheckInactive() const;
  void CreateFields();         // one for each definition, unless the program gave its own
  void BindFields(bool bind);  // false also deletes the ones made by CreateFields
  TFieldDefs& MutableFieldDefs() { return field_defs_; }
  TIndexDefs& MutableIndexDefs() { return index_defs_; }
  TRecordBuffer& ActiveBuffer() const { return *record_; }
  TRecordBuffer& SpareBuffer() const { return *spare_; }  // while inserting: the record that was current
  void CursorMoved() { cursor_at_record_ = false; }       // the engine no longer stands on the current record
  void UpdateCursorPos();                                 // makes it stand there again
  // Reads the record under the cursor again, or one near it; `exact` raises when it is gone.
  void Resync(bool exact = false);
  void ReleaseBuffers();  // new ones are made on the next fetch
  void ClearRecord();     // the data set is empty
  void Fire(const TEvent<>& event) {
    if (event) event(this);
  }
  void SetState(TDataSetState state);
  void SetModified(bool modified) { modified_ = modified; }
  void SetFound(bool found) { found_ = found; }
  void StoreFiltered(bool filtered) { filtered_ = filtered; }
  void StoreFilterText(const std::string& text) { filter_ = text; }

  // Calculated fields. The buffer counts while the state is CalcFields.
  void CalculateFields(TRecordBuffer& buffer);
  bool GetCalculated(const TRecordBuffer& buffer, const TField& field, FieldData* data) const;
  void SetCalculated(TRecordBuffer& buffer, const TField& field, const FieldData* data);
  TRecordBuffer* CalcBuffer() const { return calc_buffer_; }

  // A state for the length of a block; the controls hear nothing of it.
  class TempState {
   public:
    TempState(TDataSet& data_set, TDataSetState state) : data_set_(data_set), old_(data_set.state_) {
      data_set.state_ = state;
      ++data_set.disable_count_;
    }
    ~TempState() {
      data_set_.state_ = old_;
      --data_set_.disable_count_;
    }
    TempState(const TempState&) = delete;
    TempState& operator=(const TempState&) = delete;

   private:
    TDataSet& data_set_;
    TDataSetState old_;
  };

 private:
  friend class TField;
  friend class TBlobField;
  friend class TDataSource;
  friend class TDataLink;
  bool Fetch(TGetMode mode);
  void BeginInsert(bool append);
  void FinishPost(const std::function<void()>& write);
  void AddField(TField* field);
  void RemoveField(TField* field);
  void CheckCanModify() const;

  TDataSetState state_ = TDataSetState::Inactive;
  bool bof_ = true, eof_ = true, found_ = false, modified_ = false, filtered_ = false;
  bool open_when_loaded_ = false;
  bool has_record_ = false;
  bool cursor_at_record_ = false;
  bool changed_while_disabled_ = false;
  int disable_count_ = 0;
  int calculated_count_ = 0;
  std::unique_ptr<TRecordBuffer> record_, spare_;
  TRecordBuffer* calc_buffer_ = nullptr;
  std::vector<TField*> fields_;
  std::vector<std::unique_ptr<TField>> own_fields_;  // made by CreateFields
  std::vector<TDataSource*> sources_;
  TFieldDefs field_defs_;
  TIndexDefs index_defs_;
  std::string filter_;
  TEvent<bool&> on_filter_record_;
};

}  // namespace quillbox
