#pragma once

#include <string>
#include <string_view>

#include "platform/base/lists.h"
#include "platform/data/dataset/dataset.h"

namespace quillbox {

// One named value of a statement. A name that stands there several times has one value.
class TParam : public TCollectionItem {
 public:
  explicit TParam(TCollection* collection) : TCollectionItem(collection) {}
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  const std::string& GetName() const { return name_; }
  void SetName(const std::string& name) { name_ = name; }
  TFieldType GetDataType() const { return type_; }
  void SetDataType(TFieldType type) { type_ = type, Share(); }
  const Variant& GetValue() const { return value_; }
  void SetValue(const Variant& value);  // gives an unknown type the value's
  std::string GetAsString() const;
  void SetAsString(const std::string& text) { SetValue(text); }
  double GetAsFloat() const;
  bool IsNull() const { return quillbox::IsNull(value_); }
  void Clear() { value_ = {}, Bound = false, Share(); }
  void AssignField(const TField& field);
  void Assign(const TPersistent& source) override;

  bool Bound = false;  // it was given a value

 private:
  void Share() const;
  // As a text that means the same wherever the form is read: numbers with a point.
  std::string GetStoredValue() const;
  void SetStoredValue(const std::string& text);

  std::string name_;
  TFieldType type_ = ftUnknown;
  Variant value_;
};

class TParams : public TCollection {
 public:
  explicit TParams(TPersistent* owner = nullptr)
      : TCollection([](TCollection* list) { return new TParam(list); }, owner) {}
  TParam& operator[](int index) const { return static_cast<TParam&>(*Items(index)); }
  TParam& Add(const std::string& name);
  TParam* FindParam(std::string_view name) const;    // ignores case
  TParam& ParamByName(std::string_view name) const;  // "Parameter 'X' not found"
  void AssignValues(const TParams& source);          // by name
};

}  // namespace quillbox
