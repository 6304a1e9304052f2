#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "platform/base/component.h"
#include "platform/base/dates.h"
#include "platform/base/streams.h"
#include "platform/data/dataset/field_types.h"

namespace quillbox {

class TDataSet;

// One column of a data set; its value is the one in the data set's current record.
// A data set makes its fields when it opens and deletes them when it closes, unless
// the program gave it fields of its own (SetDataSet).
class TField : public TComponent {
 public:
  TField(TComponent* owner, TFieldType type) : TComponent(owner), type_(type) {}
  ~TField() override;

  TFieldType DataType() const { return type_; }
  virtual bool IsBlob() const { return false; }
  int GetSize() const { return size_; }  // characters or bytes; 0 where the type fixes it
  void SetSize(int size) { size_ = size; }
  const std::string& GetFieldName() const { return field_name_; }
  void SetFieldName(const std::string& name);
  const std::string& GetDisplayLabel() const { return display_label_.empty() ? field_name_ : display_label_; }
  void SetDisplayLabel(const std::string& label) { display_label_ = label; }
  TDataSet* GetDataSet() const { return data_set_; }
  void SetDataSet(TDataSet* data_set);       // closed data sets only
  int FieldNo() const { return field_no_; }  // in the table, from 1; 0 while closed, -1 when calculated
  bool CanModify() const;

  TFieldKind FieldKind = fkData;
  bool ReadOnly = false;
  std::string DefaultExpression;  // the value in a new record
  TEvent<> OnChange;
  TEvent<> OnValidate;  // the field already reads as the new value; raise to refuse it

  // For fkLookup: the fields of this data set and of the other one that must agree.
  TDataSet* LookupDataSet = nullptr;
  std::string KeyFields, LookupKeyFields, LookupResultField;

  // ---- The value. Without one, text is empty and numbers are 0. ----
  bool IsNull() const { return !GetData(nullptr); }
  virtual void Clear() { SetData(nullptr); }
  // Text without a copy, good until the record changes or this field is asked again.
  // Strings come without trailing blanks, floats in their shortest form, dates in
  // the short date format.
  virtual std::string_view AsText() const = 0;
  std::string GetAsString() const { return std::string(AsText()); }
  virtual void SetAsString(std::string_view text) = 0;
  virtual std::int64_t GetAsInteger() const;
  virtual void SetAsInteger(std::int64_t value);
  virtual double GetAsFloat() const;
  virtual void SetAsFloat(double value);
  virtual bool GetAsBoolean() const;
  virtual void SetAsBoolean(bool value);
  virtual TDateTime GetAsDateTime() const;
  virtual void SetAsDateTime(TDateTime value);
  virtual Variant GetValue() const = 0;
  void SetValue(const Variant& value);
  void Assign(const TPersistent& source) override;  // the value of another field

  std::string GetText() const { return GetAsString(); }  // to edit
  void SetText(std::string_view text) { SetAsString(text); }
  virtual std::string DisplayText() const { return GetAsString(); }
  virtual bool IsValidChar(char c) const { return true; }

  // Between the field and the record, for data sets.
  bool GetData(FieldData* data) const;   // false: no value
  void SetData(const FieldData* data);   // null: no value
  void Validate(const FieldData* data);  // runs OnValidate

 protected:
  [[noreturn]] void AccessError(const char* type) const;
  [[noreturn]] void ValueError(std::string_view text, const char* type) const;
  mutable std::string text_;  // what AsText made

 private:
  friend class TDataSet;
  TFieldType type_;
  int size_ = 0;
  int field_no_ = 0;
  int calculated_index_ = -1;  // its place among the calculated fields
  std::string field_name_;
  std::string display_label_;
  TDataSet* data_set_ = nullptr;
  bool validating_ = false;
  const FieldData* new_data_ = nullptr;  // while validating
};

class TStringField : public TField {
 public:
  explicit TStringField(TComponent* owner) : TField(owner, ftString) {}
  std::string_view AsText() const override;
  void SetAsString(std::string_view text) override;  // cut to the field's size
  std::int64_t GetAsInteger() const override;
  void SetAsInteger(std::int64_t value) override;
  double GetAsFloat() const override;
  void SetAsFloat(double value) override;
  bool GetAsBoolean() const override;
  void SetAsBoolean(bool value) override;
  TDateTime GetAsDateTime() const override;
  void SetAsDateTime(TDateTime value) override;
  Variant GetValue() const override;
};

class TBytesField : public TField {
 public:
  explicit TBytesField(TComponent* owner, TFieldType type = ftBytes) : TField(owner, type) {}
  std::string_view AsText() const override;  // the bytes as they are
  void SetAsString(std::string_view text) override;
  Variant GetValue() const override;
};

// ftSmallint, ftInteger, ftWord, ftAutoInc
class TIntegerField : public TField {
 public:
  explicit TIntegerField(TComponent* owner, TFieldType type = ftInteger) : TField(owner, type) {}
  std::string_view AsText() const override;
  void SetAsString(std::string_view text) override;
  std::int64_t GetAsInteger() const override;
  void SetAsInteger(std::int64_t value) override;  // "%d is not a valid value for field '%s'. ..."
  double GetAsFloat() const override { return static_cast<double>(GetAsInteger()); }
  void SetAsFloat(double value) override;
  Variant GetValue() const override;
  bool IsValidChar(char c) const override;
};

// ftFloat, ftCurrency, ftBCD
class TFloatField : public TField {
 public:
  explicit TFloatField(TComponent* owner, TFieldType type = ftFloat) : TField(owner, type) {}
  std::string_view AsText() const override;
  void SetAsString(std::string_view text) override;
  std::int64_t GetAsInteger() const override;
  void SetAsInteger(std::int64_t value) override { SetAsFloat(static_cast<double>(value)); }
  double GetAsFloat() const override;
  void SetAsFloat(double value) override;
  Variant GetValue() const override;
  bool IsValidChar(char c) const override;
};

class TBooleanField : public TField {
 public:
  explicit TBooleanField(TComponent* owner) : TField(owner, ftBoolean) {}
  std::string_view AsText() const override;  // "True", "False"
  void SetAsString(std::string_view text) override;
  bool GetAsBoolean() const override;
  void SetAsBoolean(bool value) override;
  Variant GetValue() const override;
};

// ftDate, ftTime, ftDateTime
class TDateTimeField : public TField {
 public:
  explicit TDateTimeField(TComponent* owner, TFieldType type = ftDateTime) : TField(owner, type) {}
  std::string_view AsText() const override;
  void SetAsString(std::string_view text) override;
  double GetAsFloat() const override { return GetAsDateTime(); }
  void SetAsFloat(double value) override { SetAsDateTime(value); }
  TDateTime GetAsDateTime() const override;
  void SetAsDateTime(TDateTime value) override;
  Variant GetValue() const override;
};

// ftMemo, ftBlob, ftGraphic: read and written through streams.
class TBlobField : public TField {
 public:
  explicit TBlobField(TComponent* owner, TFieldType type = ftBlob) : TField(owner, type) {}
  bool IsBlob() const override { return true; }
  void Clear() override { SetAsString({}); }
  std::string_view AsText() const override;
  void SetAsString(std::string_view text) override;
  Variant GetValue() const override;
  std::string DisplayText() const override;  // "(MEMO)", "(BLOB)"
  std::int64_t BlobSize() const;
  void SaveToStream(TStream& stream) const;
  void LoadFromStream(TStream& stream);

  bool Modified = false;
};

std::unique_ptr<TField> NewField(TFieldType type);  // null for a type without fields

}  // namespace quillbox
