#pragma once

#include <string>
#include <vector>

#include "platform/data/dataset/dataset.h"

namespace quillbox {

class TDataLink;

// Stands between a data set and the controls that show it, so that a form can
// exchange the one without touching the others.
class TDataSource : public TComponent {
 public:
  explicit TDataSource(TComponent* owner = nullptr) : TComponent(owner) {}
  ~TDataSource() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TDataSet* GetDataSet() const { return data_set_; }
  void SetDataSet(TDataSet* data_set);
  TDataSetState State() const { return data_set_ ? data_set_->State() : TDataSetState::Inactive; }
  void Edit();  // only with AutoEdit
  bool IsLinkedTo(const TDataSet* data_set) const;

  bool AutoEdit = true;  // typing into a control starts an edit

 private:
  friend class TDataSet;
  friend class TDataLink;
  void DataEvent(TDataEvent event, TField* field);

  TDataSet* data_set_ = nullptr;
  std::vector<TDataLink*> links_;
};

// What one listener hears of a data source.
class TDataLink : public TObject {
 public:
  TDataLink() = default;
  ~TDataLink() override;

  TDataSource* GetDataSource() const { return source_; }
  void SetDataSource(TDataSource* source);
  TDataSet* DataSet() const { return source_ ? source_->GetDataSet() : nullptr; }
  bool Active() const { return active_; }
  bool Editing() const { return editing_; }
  bool GetReadOnly() const { return read_only_; }
  void SetReadOnly(bool read_only);
  bool Edit();          // true when the data set is being edited now
  void UpdateRecord();  // hands over what was typed

 protected:
  virtual void ActiveChanged() {}
  virtual void EditingChanged() {}
  virtual void DataSetChanged() { RecordChanged(nullptr); }
  virtual void DataSetScrolled() { DataSetChanged(); }
  virtual void LayoutChanged() { DataSetChanged(); }
  virtual void RecordChanged(TField* field) {}  // null: every field
  virtual void UpdateData() {}
  virtual void CheckBrowseMode() {}

 private:
  friend class TDataSource;
  void DataEvent(TDataEvent event, TField* field);
  void UpdateState();

  TDataSource* source_ = nullptr;
  bool active_ = false, editing_ = false, read_only_ = false, updating_ = false;
};

// Binds a control to one field of the current record.
class TFieldDataLink : public TDataLink {
 public:
  const std::string& GetFieldName() const { return field_name_; }
  void SetFieldName(const std::string& name);
  TField* Field() const { return field_; }
  bool CanModify() const { return !GetReadOnly() && field_ && field_->CanModify(); }
  bool Editing() const { return TDataLink::Editing() && CanModify(); }
  bool Edit();
  void Modified() { modified_ = true; }  // the control holds text that the field doesn't have yet
  void Reset();                          // show the field's value again

  TComponent* Control = nullptr;  // the sender of the events
  TNotifyEvent OnDataChange, OnEditingChange, OnUpdateData, OnActiveChange;

 protected:
  void ActiveChanged() override;
  void EditingChanged() override;
  void LayoutChanged() override;
  void RecordChanged(TField* field) override;
  void UpdateData() override;

 private:
  void Fire(const TNotifyEvent& event) {
    if (event) event(Control);
  }
  void BindField();
  std::string field_name_;
  TField* field_ = nullptr;
  bool modified_ = false;
};

// Tells a detail data set that the master's key fields have new values.
class TMasterDataLink : public TDataLink {
 public:
  explicit TMasterDataLink(TDataSet* detail) : detail_(detail) {}
  const std::string& GetFieldNames() const { return field_names_; }  // "A;B"
  void SetFieldNames(const std::string& names);
  const std::vector<TField*>& Fields() const { return fields_; }

  TNotifyEvent OnMasterChange, OnMasterDisable;

 protected:
  void ActiveChanged() override;
  void LayoutChanged() override { ActiveChanged(); }
  void RecordChanged(TField* field) override;
  void CheckBrowseMode() override;

 private:
  TDataSet* detail_;
  std::string field_names_;
  std::vector<TField*> fields_;
};

}  // namespace quillbox
