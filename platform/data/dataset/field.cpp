#include "platform/data/dataset/field.h"

#include <charconv>
#include <cmath>

#include "platform/base/numbers.h"
#include "platform/data/dataset/dataset.h"

namespace quillbox {

TField::~TField() {
  if (data_set_) data_set_->RemoveField(this);
}

void TField::SetFieldName(const std::string& name) {
  if (data_set_) data_set_->CheckInactive();
  field_name_ = name;
}

void TField::SetDataSet(TDataSet* data_set) {
  if (data_set == data_set_) return;
  if (data_set_) data_set_->CheckInactive();
  if (data_set) data_set->CheckInactive();
  if (data_set_) data_set_->RemoveField(this);
  data_set_ = data_set;
  if (data_set) data_set->AddField(this);
}

bool TField::CanModify() const { return FieldKind == fkData && !ReadOnly && data_set_ && data_set_->CanModify(); }

bool TField::GetData(FieldData* data) const {
  if (validating_) {
    if (new_data_ && data) *data = *new_data_;
    return new_data_ != nullptr;
  }
  if (!data_set_) DatabaseError(Format("Field '%s' has no dataset", {field_name_}), this);
  return data_set_->GetFieldData(*this, data);
}

void TField::SetData(const FieldData* data) {
  if (!data_set_) DatabaseError(Format("Field '%s' has no dataset", {field_name_}), this);
  data_set_->SetFieldData(*this, data);
}

void TField::Validate(const FieldData* data) {
  if (!OnValidate || validating_) return;
  validating_ = true;
  new_data_ = data;
  try {
    OnValidate(this);
  } catch (...) {
    validating_ = false;
    throw;
  }
  validating_ = false;
}

void TField::AccessError(const char* type) const {
  DatabaseError(Format("Cannot access field '%s' as type %s", {GetDisplayLabel(), type}), data_set_);
}

void TField::ValueError(std::string_view text, const char* type) const {
  DatabaseError(Format("'%s' is not a valid %s value for field '%s'", {text, type, GetDisplayLabel()}), data_set_);
}

std::int64_t TField::GetAsInteger() const { AccessError("Integer"); }
void TField::SetAsInteger(std::int64_t) { AccessError("Integer"); }
double TField::GetAsFloat() const { AccessError("Float"); }
void TField::SetAsFloat(double) { AccessError("Float"); }
bool TField::GetAsBoolean() const { AccessError("Boolean"); }
void TField::SetAsBoolean(bool) { AccessError("Boolean"); }
TDateTime TField::GetAsDateTime() const { AccessError("DateTime"); }
void TField::SetAsDateTime(TDateTime) { AccessError("DateTime"); }

void TField::SetValue(const Variant& value) {
  switch (value.index()) {
    case 0: return Clear();
    case 1: return SetAsBoolean(std::get<bool>(value));
    case 2: return SetAsInteger(std::get<std::int64_t>(value));
    case 3: return SetAsFloat(std::get<double>(value));
    default: return SetAsString(std::get<std::string>(value));
  }
}

void TField::Assign(const TPersistent& source) {
  if (auto* field = dynamic_cast<const TField*>(&source)) return SetValue(field->GetValue());
  TComponent::Assign(source);
}

// ---- Strings and bytes ----

std::string_view TStringField::AsText() const {
  FieldData data;
  return GetData(&data) ? data.text : std::string_view();
}

void TStringField::SetAsString(std::string_view text) {
  FieldData data;
  data.text = GetSize() > 0 ? text.substr(0, GetSize()) : text;
  SetData(&data);
}

std::int64_t TStringField::GetAsInteger() const {
  const std::string_view text = AsText();
  return text.empty() ? 0 : StrToInt(text);
}
void TStringField::SetAsInteger(std::int64_t value) { SetAsString(IntToStr(value)); }
double TStringField::GetAsFloat() const {
  const std::string_view text = AsText();
  return text.empty() ? 0 : StrToFloat(text);
}
void TStringField::SetAsFloat(double value) { SetAsString(FloatToStr(value)); }
bool TStringField::GetAsBoolean() const {
  const std::string_view text = AsText();
  return !text.empty() && std::string_view("TtYy").find(text[0]) != std::string_view::npos;
}
void TStringField::SetAsBoolean(bool value) { SetAsString(value ? "T" : "F"); }
TDateTime TStringField::GetAsDateTime() const {
  const std::string_view text = AsText();
  return text.empty() ? 0 : StrToDateTime(text);
}
void TStringField::SetAsDateTime(TDateTime value) { SetAsString(DateTimeToStr(value)); }
Variant TStringField::GetValue() const {
  FieldData data;
  return GetData(&data) ? Variant(std::string(data.text)) : Variant();
}

std::string_view TBytesField::AsText() const {
  FieldData data;
  return GetData(&data) ? data.text : std::string_view();
}
void TBytesField::SetAsString(std::string_view text) {
  FieldData data;
  text_.assign(text.substr(0, GetSize()));
  text_.resize(GetSize());  // raw bytes always fill the field
  data.text = text_;
  SetData(&data);
}
Variant TBytesField::GetValue() const {
  FieldData data;
  return GetData(&data) ? Variant(std::string(data.text)) : Variant();
}

// ---- Whole numbers ----

namespace {

// Numbers are read as text for every record of a pass; the usual ones are whole.
bool IsWhole(double value) {
  return std::fabs(value) < 1e15 && value == static_cast<double>(static_cast<std::int64_t>(value));
}

std::string_view WriteWhole(std::string& text, std::int64_t value) {
  char digits[24];
  text.assign(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
  return text;
}

}  // namespace

std::string_view TIntegerField::AsText() const {
  FieldData data;
  if (!GetData(&data)) return {};
  return WriteWhole(text_, data.integer);
}

void TIntegerField::SetAsString(std::string_view text) {
  if (text.find_first_not_of(' ') == std::string_view::npos) return Clear();
  std::int64_t value;
  if (!TryStrToInt(text, value)) ValueError(text, "integer");
  SetAsInteger(value);
}

std::int64_t TIntegerField::GetAsInteger() const {
  FieldData data;
  return GetData(&data) ? data.integer : 0;
}

void TIntegerField::SetAsInteger(std::int64_t value) {
  std::int64_t low = INT32_MIN, high = INT32_MAX;
  if (DataType() == ftSmallint) low = INT16_MIN, high = INT16_MAX;
  if (DataType() == ftWord) low = 0, high = UINT16_MAX;
  if (value < low || value > high) {
    DatabaseError(Format("%d is not a valid value for field '%s'. The allowed range is %d to %d",
                         {value, GetDisplayLabel(), low, high}),
                  GetDataSet());
  }
  FieldData data;
  data.integer = value;
  SetData(&data);
}

void TIntegerField::SetAsFloat(double value) { SetAsInteger(Round(value)); }

Variant TIntegerField::GetValue() const {
  FieldData data;
  return GetData(&data) ? Variant(data.integer) : Variant();
}

bool TIntegerField::IsValidChar(char c) const { return (c >= '0' && c <= '9') || c == '-' || c == '+'; }

// ---- Floats ----

std::string_view TFloatField::AsText() const {
  FieldData data;
  if (!GetData(&data)) return {};
  if (!data.text.empty()) return data.text;
  if (IsWhole(data.real)) return WriteWhole(text_, static_cast<std::int64_t>(data.real));
  return text_ = FloatToStr(data.real);
}

void TFloatField::SetAsString(std::string_view text) {
  if (text.find_first_not_of(' ') == std::string_view::npos) return Clear();
  double value;
  if (!TryStrToFloat(text, value)) ValueError(text, "floating point");
  SetAsFloat(value);
}

std::int64_t TFloatField::GetAsInteger() const {
  const double value = GetAsFloat();
  return IsWhole(value) ? static_cast<std::int64_t>(value) : Round(value);
}

double TFloatField::GetAsFloat() const {
  FieldData data;
  return GetData(&data) ? data.real : 0;
}

void TFloatField::SetAsFloat(double value) {
  FieldData data;
  data.real = value;
  SetData(&data);
}

Variant TFloatField::GetValue() const {
  FieldData data;
  return GetData(&data) ? Variant(data.real) : Variant();
}

bool TFloatField::IsValidChar(char c) const {
  return (c >= '0' && c <= '9') || c == '-' || c == '+' || c == 'e' || c == 'E' || c == Formats().decimal_separator;
}

// ---- Truth values ----

std::string_view TBooleanField::AsText() const {
  FieldData data;
  if (!GetData(&data)) return {};
  return data.integer ? "True" : "False";
}

void TBooleanField::SetAsString(std::string_view text) {
  if (text.empty()) return Clear();
  if (std::string_view("TtYy1").find(text[0]) != std::string_view::npos) return SetAsBoolean(true);
  if (std::string_view("FfNn0").find(text[0]) != std::string_view::npos) return SetAsBoolean(false);
  ValueError(text, "boolean");
}

bool TBooleanField::GetAsBoolean() const {
  FieldData data;
  return GetData(&data) && data.integer != 0;
}

void TBooleanField::SetAsBoolean(bool value) {
  FieldData data;
  data.integer = value;
  SetData(&data);
}

Variant TBooleanField::GetValue() const {
  FieldData data;
  return GetData(&data) ? Variant(data.integer != 0) : Variant();
}

// ---- Dates and times ----

std::string_view TDateTimeField::AsText() const {
  if (IsNull()) return {};
  const TDateTime value = GetAsDateTime();
  return text_ = DataType() == ftDate   ? DateToStr(value)
                 : DataType() == ftTime ? TimeToStr(value)
                                        : DateTimeToStr(value);
}

void TDateTimeField::SetAsString(std::string_view text) {
  if (text.find_first_not_of(' ') == std::string_view::npos) return Clear();
  TDateTime value;
  const bool valid = DataType() == ftDate   ? TryStrToDate(text, value)
                     : DataType() == ftTime ? TryStrToTime(text, value)
                                            : TryStrToDateTime(text, value);
  if (!valid) ValueError(text, DataType() == ftTime ? "time" : "date");
  SetAsDateTime(value);
}

// Before day 0 the time of day is still counted forwards: -1.25 is six o'clock in
// the morning of the day before day 0.
TDateTime TDateTimeField::GetAsDateTime() const {
  FieldData data;
  if (!GetData(&data)) return 0;
  if (DataType() == ftDate) return static_cast<double>(data.integer - kDayOffset);
  if (DataType() == ftTime) return static_cast<double>(data.integer) / kMillisecondsPerDay;
  const double day = std::floor(data.real / kMillisecondsPerDay);
  const double time = (data.real - day * kMillisecondsPerDay) / kMillisecondsPerDay;
  const double date = day - kDayOffset;
  return date < 0 ? date - time : date + time;
}

void TDateTimeField::SetAsDateTime(TDateTime value) {
  const double date = std::trunc(value);
  const double milliseconds = std::round(std::fabs(value - date) * kMillisecondsPerDay);
  FieldData data;
  if (DataType() == ftDate)
    data.integer = static_cast<std::int64_t>(date) + kDayOffset;
  else if (DataType() == ftTime)
    data.integer = static_cast<std::int64_t>(milliseconds);
  else
    data.real = (date + kDayOffset) * kMillisecondsPerDay + milliseconds;
  SetData(&data);
}

Variant TDateTimeField::GetValue() const { return IsNull() ? Variant() : Variant(GetAsDateTime()); }

// ---- Long texts and pictures ----

std::string_view TBlobField::AsText() const {
  FieldData data;
  return GetData(&data) ? data.text : std::string_view();
}

void TBlobField::SetAsString(std::string_view text) {
  const std::string copy(text);  // the text may be this field's own
  GetDataSet()->CreateBlobStream(*this, FileMode::Create)->WriteText(copy);
}

Variant TBlobField::GetValue() const {
  FieldData data;
  return GetData(&data) ? Variant(std::string(data.text)) : Variant();
}

std::string TBlobField::DisplayText() const {
  return DataType() == ftMemo || DataType() == ftFmtMemo ? "(MEMO)" : "(BLOB)";
}
std::int64_t TBlobField::BlobSize() const { return static_cast<std::int64_t>(AsText().size()); }
void TBlobField::SaveToStream(TStream& stream) const { stream.WriteText(AsText()); }
void TBlobField::LoadFromStream(TStream& stream) {
  GetDataSet()->CreateBlobStream(*this, FileMode::Create)->CopyFrom(stream, 0);
}

std::unique_ptr<TField> NewField(TFieldType type) {
  switch (type) {
    case ftString: return std::make_unique<TStringField>(nullptr);
    case ftSmallint:
    case ftInteger:
    case ftWord:
    case ftAutoInc: return std::make_unique<TIntegerField>(nullptr, type);
    case ftBoolean: return std::make_unique<TBooleanField>(nullptr);
    case ftFloat:
    case ftCurrency:
    case ftBCD: return std::make_unique<TFloatField>(nullptr, type);
    case ftDate:
    case ftTime:
    case ftDateTime: return std::make_unique<TDateTimeField>(nullptr, type);
    case ftBytes:
    case ftVarBytes: return std::make_unique<TBytesField>(nullptr, type);
    case ftBlob:
    case ftMemo:
    case ftGraphic:
    case ftFmtMemo:
    case ftTypedBinary: return std::make_unique<TBlobField>(nullptr, type);
    default: return nullptr;
  }
}

}  // namespace quillbox
