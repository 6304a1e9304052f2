#include "platform/base/properties.h"

#include <map>
#include <stdexcept>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/component.h"
#include "platform/base/errors.h"
#include "platform/base/filer.h"

namespace quillbox {

const ClassInfo& TObject::Class() const {
  static const ClassInfo info("TObject", nullptr);
  return info;
}

std::string TObject::ClassName() const { return Class().Name(); }

const ClassInfo& TPersistent::Info() {
  static const ClassInfo info("TPersistent", nullptr);
  return info;
}

const ClassInfo& TPersistent::Class() const { return Info(); }

void TPersistent::Assign(const TPersistent& source) { source.AssignTo(*this); }

void TPersistent::AssignTo(TPersistent& target) const {
  throw EConvertError("Cannot assign a " + ClassName() + " to a " + target.ClassName());
}

void TPersistent::DefineProperties(TFiler& filer) {}

namespace {

// Tables are written with whatever literal is handy: 0 for a float, false for a flag.
bool SameValue(const PropertyValue& a, const PropertyValue& b) {
  const auto number = [](const PropertyValue& v, double& out) {
    if (auto* i = std::get_if<std::int64_t>(&v))
      out = static_cast<double>(*i);
    else if (auto* d = std::get_if<double>(&v))
      out = *d;
    else if (auto* flag = std::get_if<bool>(&v))
      out = *flag;
    else
      return false;
    return true;
  };
  double x = 0, y = 0;
  return a.index() == b.index() ? a == b : number(a, x) && number(b, y) && x == y;
}

}  // namespace

bool PropertyInfo::IsStored(const TPersistent& object) const {
  if (!set || !in_streams) return false;
  if (stored && !stored(object)) return false;
  if (kind == PropertyKind::Object) return true;
  const PropertyValue value = get(object);
  if (const auto* text = std::get_if<std::string>(&value); text && text->empty())
    return !std::holds_alternative<std::monostate>(default_value) && !SameValue(value, default_value);
  if (kind == PropertyKind::Component && std::get<TPersistent*>(value) == nullptr) return false;
  return std::holds_alternative<std::monostate>(default_value) || !SameValue(value, default_value);
}

bool ClassInfo::InheritsFrom(const ClassInfo& ancestor) const {
  for (const ClassInfo* info = this; info; info = info->parent_)
    if (info == &ancestor) return true;
  return false;
}

std::vector<const PropertyInfo*> ClassInfo::AllProperties() const {
  std::vector<const PropertyInfo*> all;
  if (parent_) all = parent_->AllProperties();
  for (const PropertyInfo& property : properties_) {
    // A class may publish an inherited property again, with another default.
    bool replaced = false;
    for (const PropertyInfo*& other : all) {
      if (!SameText(other->name, property.name)) continue;
      other = &property;
      replaced = true;
    }
    if (!replaced) all.push_back(&property);
  }
  return all;
}

const PropertyInfo* ClassInfo::Find(const std::string& name) const {
  for (const ClassInfo* info = this; info; info = info->parent_)
    for (const PropertyInfo& property : info->properties_)
      if (SameText(property.name, name)) return &property;
  return nullptr;
}

PropertyValue GetProperty(const TPersistent& object, const std::string& name) {
  const PropertyInfo* property = object.Class().Find(name);
  if (!property) throw EInvalidOperation("Property " + name + " does not exist");
  return property->get(object);
}

void SetProperty(TPersistent& object, const std::string& name, const PropertyValue& value) {
  const PropertyInfo* property = object.Class().Find(name);
  if (!property) throw EInvalidOperation("Property " + name + " does not exist");
  if (!property->set) throw EInvalidOperation("Property " + name + " is read-only");
  try {
    property->set(object, value);
  } catch (const std::bad_variant_access&) {
    throw EConvertError("Invalid value for property " + name);
  }
}

void CopyProperties(const TPersistent& source, TPersistent& target) {
  const ClassInfo& from = source.Class();
  for (const PropertyInfo* property : target.Class().AllProperties()) {
    const PropertyInfo* other = from.Find(property->name);
    if (other && other->kind == property->kind && property->set) property->set(target, other->get(source));
  }
}

namespace {

struct Registration {
  const ClassInfo* info;
  ComponentFactory factory;
};

std::map<std::string, Registration>& Registry() {
  static std::map<std::string, Registration> registry;
  return registry;
}

}  // namespace

void RegisterClass(const ClassInfo& info, ComponentFactory factory) {
  Registry().try_emplace(LowerCase(info.Name()), Registration{&info, std::move(factory)});
}

const ClassInfo* GetClass(const std::string& name) {
  const auto found = Registry().find(LowerCase(name));
  return found == Registry().end() ? nullptr : found->second.info;
}

std::vector<const ClassInfo*> RegisteredClasses() {
  std::vector<const ClassInfo*> classes;
  for (const auto& entry : Registry()) classes.push_back(entry.second.info);
  return classes;
}

TPersistent* CreateByName(const std::string& name, const ClassInfo& base, TComponent* owner) {
  const auto found = Registry().find(LowerCase(name));
  if (found == Registry().end() || !found->second.info->InheritsFrom(base))
    throw EClassNotFound("Class " + name + " not found");
  return found->second.factory(owner);
}

}  // namespace quillbox
