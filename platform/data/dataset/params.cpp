#include "platform/data/dataset/params.h"

#include "platform/base/collation.h"
#include "platform/base/numbers.h"
#include "platform/base/properties.h"

namespace quillbox {

const ClassInfo& TParam::Info() {
  static const ClassInfo info = ClassTable<TParam>("TParam", TCollectionItem::Info())
                                    .Property("Name", &TParam::GetName, &TParam::SetName, std::string())
                                    .Property("Value", &TParam::GetAsString, &TParam::SetAsString, std::string());
  return info;
}
const ClassInfo& TParam::Class() const { return Info(); }

void TParam::SetValue(const Variant& value) {
  static constexpr TFieldType kTypes[] = {ftUnknown, ftBoolean, ftInteger, ftFloat, ftString};
  if (type_ == ftUnknown) type_ = kTypes[value.index()];
  value_ = value;
  Bound = !IsNull();
  Share();
}

void TParam::Share() const {
  for (int i = 0; Collection() && i < Collection()->Count(); ++i) {
    auto& other = static_cast<TParam&>(*Collection()->Items(i));
    if (&other != this && !name_.empty() && SameText(other.name_, name_)) other.Assign(*this);
  }
}

std::string TParam::GetAsString() const {
  switch (value_.index()) {
    case 0: return {};
    case 1: return std::get<bool>(value_) ? "True" : "False";
    case 2: return IntToStr(std::get<std::int64_t>(value_));
    case 3: return FloatToStr(std::get<double>(value_));
    default: return std::get<std::string>(value_);
  }
}

double TParam::GetAsFloat() const {
  switch (value_.index()) {
    case 0: return 0;
    case 1: return std::get<bool>(value_);
    case 2: return static_cast<double>(std::get<std::int64_t>(value_));
    case 3: return std::get<double>(value_);
    default: return StrToFloat(std::get<std::string>(value_));
  }
}

void TParam::AssignField(const TField& field) {
  type_ = field.DataType();
  SetValue(field.GetValue());
}

void TParam::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TParam*>(&source);
  if (!other) return TCollectionItem::Assign(source);
  name_ = other->name_;
  type_ = other->type_;
  value_ = other->value_;
  Bound = other->Bound;
}

TParam& TParams::Add(const std::string& name) {
  auto& param = static_cast<TParam&>(*TCollection::Add());
  param.SetName(name);
  return param;
}

TParam* TParams::FindParam(std::string_view name) const {
  for (int i = 0; i < Count(); ++i) {
    if (SameText((*this)[i].GetName(), name)) return &(*this)[i];
  }
  return nullptr;
}

TParam& TParams::ParamByName(std::string_view name) const {
  if (TParam* param = FindParam(name)) return *param;
  DatabaseError(Format("Parameter '%s' not found", {name}));
}

void TParams::AssignValues(const TParams& source) {
  for (int i = 0; i < Count(); ++i) {
    if (const TParam* other = source.FindParam((*this)[i].GetName())) (*this)[i].Assign(*other);
  }
}

}  // namespace quillbox
