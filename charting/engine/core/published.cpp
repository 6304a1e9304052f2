#include "charting/engine/core/published.h"

namespace quillbox::chart {
namespace {

class PlainTable : public ClassInfo {
 public:
  PlainTable(const char* name, const ClassInfo& parent, std::vector<PropertyInfo> properties)
      : ClassInfo(name, &parent) {
    properties_ = std::move(properties);
  }
};

// The object that holds the path's last name, and that name.
std::pair<TPersistent*, std::string> Resolve(TPersistent& object, std::string_view path) {
  const size_t point = path.rfind('.');
  if (point == std::string::npos) return {&object, std::string(path)};
  return {&PartAt(object, path.substr(0, point)), std::string(path.substr(point + 1))};
}

}  // namespace

void TChartPart::Assign(const TPersistent& source) {
  if (&source != this) CopyProperties(source, *this);
}

void TChartPart::Changed() {
  if (owner_) owner_->Changed();
  if (OnChange) OnChange(this);
}

PropertyValue GetPropertyAt(const TPersistent& object, std::string_view path) {
  const auto [holder, name] = Resolve(const_cast<TPersistent&>(object), path);
  return GetProperty(*holder, name);
}

void SetPropertyAt(TPersistent& object, std::string_view path, const PropertyValue& value) {
  const auto [holder, name] = Resolve(object, path);
  SetProperty(*holder, name, value);
}

TPersistent& PartAt(TPersistent& object, std::string_view path) {
  const PropertyValue value = GetPropertyAt(object, path);
  TPersistent* const* part = std::get_if<TPersistent*>(&value);
  if (!part || !*part) throw EInvalidOperation("Property " + std::string(path) + " is no object");
  return **part;
}

ClassInfo MakeClassInfo(const char* name, const ClassInfo& parent, std::vector<PropertyInfo> properties) {
  return PlainTable(name, parent, std::move(properties));
}

namespace detail {

// Every value is stored, so that a file keeps its look when a default changes.
PropertyInfo NewProperty(const char* name, PropertyKind kind, std::vector<std::string> names) {
  PropertyInfo property;
  property.name = name;
  property.kind = kind;
  property.names = std::move(names);
  if (kind == PropertyKind::String) property.default_value = false;  // no text equals it, not even an empty one
  return property;
}

std::int64_t AsInteger(const PropertyValue& value) {
  if (const bool* flag = std::get_if<bool>(&value)) return *flag;
  return std::get<std::int64_t>(value);
}

double AsFloat(const PropertyValue& value) {
  if (const double* number = std::get_if<double>(&value)) return *number;
  return static_cast<double>(AsInteger(value));
}

std::int64_t AsOrdinal(const PropertyValue& value, size_t count) {
  const std::int64_t ordinal = AsInteger(value);
  if (ordinal < 0 || ordinal >= static_cast<std::int64_t>(count)) throw EConvertError("Invalid property value");
  return ordinal;
}

PropertyInfo Part(const char* name, TPersistent& (*get)(TPersistent&)) {
  PropertyInfo property = NewProperty(name, PropertyKind::Object, {});
  property.get = [get](const TPersistent& object) -> PropertyValue {
    return &get(const_cast<TPersistent&>(object));
  };
  property.set = [get](TPersistent& object, const PropertyValue& value) {
    if (const TPersistent* source = std::get<TPersistent*>(value)) get(object).Assign(*source);
  };
  return property;
}

}  // namespace detail
}  // namespace quillbox::chart
