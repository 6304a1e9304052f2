#include "platform/data/dataset/params.h"

#include <charconv>
#include <iterator>

#include "platform/base/collation.h"
#include "platform/base/numbers.h"
#include "platform/base/properties.h"

namespace quillbox {
namespace {

// Also a truth value or a time, whatever kind of value was given.
bool IsNumber(TFieldType type) { return (type >= ftSmallint && type <= ftDateTime) || type == ftAutoInc; }

}  // namespace

const ClassInfo& TParam::Info() {
  static const ClassInfo info =
      ClassTable<TParam>("TParam", TCollectionItem::Info())
          .Property("Name", &TParam::GetName, &TParam::SetName, std::string())
          .Enumeration("DataType",
                       {"ftUnknown", "ftString",     "ftSmallint", "ftInteger",     "ftWord",  "ftBoolean",
                        "ftFloat",   "ftCurrency",   "ftBCD",      "ftDate",        "ftTime",  "ftDateTime",
                        "ftBytes",   "ftVarBytes",   "ftAutoInc",  "ftBlob",        "ftMemo",  "ftGraphic",
                        "ftFmtMemo", "ftParadoxOle", "ftDBaseOle", "ftTypedBinary", "ftCursor"},
                       &TParam::GetDataType, &TParam::SetDataType, ftUnknown)
          .Property("Value", &TParam::GetStoredValue, &TParam::SetStoredValue, false)
          .StoredIf([](const TParam& param) { return !param.IsNull(); });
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

std::string TParam::GetStoredValue() const {
  const double* const number = std::get_if<double>(&value_);
  if (!number || !IsNumber(type_)) return GetAsString();
  char text[32];
  return {text, std::to_chars(text, std::end(text), *number).ptr};
}

void TParam::SetStoredValue(const std::string& text) {
  if (!IsNumber(type_)) return SetValue(text);
  std::int64_t whole = 0;
  int fault = 0;
  const double real = Val(text, fault);
  if (SameText(text, "True") || SameText(text, "False"))
    SetValue(SameText(text, "True"));
  else if (TryStrToInt(text, whole))
    SetValue(whole);
  else if (fault == 0)
    SetValue(real);
  else
    SetValue(text);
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
