#include "platform/base/testing_streams.h"

#include <memory>
#include <set>

#include "platform/base/component.h"
#include "platform/base/filer.h"
#include "platform/base/lists.h"

namespace quillbox::testing {
namespace {

struct FreeComponent {
  void operator()(TComponent* component) const { component->Free(); }
};
using Made = std::unique_ptr<TComponent, FreeComponent>;

// A property of an object or of one of its parts: "Font.Color".
struct Place {
  TPersistent* object;
  const PropertyInfo* property;
};

TPersistent* PartOf(const PropertyInfo& property, const TPersistent& object) {
  return property.kind == PropertyKind::Object ? std::get<TPersistent*>(property.get(object)) : nullptr;
}

// Parts that are compared and changed as a whole.
bool IsWhole(const TPersistent* part) {
  return !part || dynamic_cast<const TCollection*>(part) || dynamic_cast<const TStrings*>(part) ||
         part->Class().AllProperties().empty();
}

Place Resolve(TPersistent& object, const std::string& path) {
  Place place{&object, nullptr};
  for (size_t from = 0;;) {
    const size_t point = path.find('.', from);
    place.property = place.object->Class().Find(path.substr(from, point - from));
    if (point == std::string::npos) return place;
    place.object = PartOf(*place.property, *place.object);
    from = point + 1;
  }
}

void FindPaths(const TPersistent& object, const std::string& prefix, std::vector<std::string>& paths) {
  for (const PropertyInfo* property : object.Class().AllProperties()) {
    if (!property->set || !property->in_streams) continue;
    const TPersistent* part = PartOf(*property, object);
    if (part && !IsWhole(part))
      FindPaths(*part, prefix + property->name + ".", paths);
    else
      paths.push_back(prefix + property->name);
  }
}

std::string BytesOf(const TPersistent& part) {
  TMemoryStream bytes;
  TWriter(bytes).WriteProperties(part);
  return std::string(bytes.Text());
}

// As a text that tells two values apart.
std::string Shown(const Place& place) {
  const PropertyValue value = place.property->get(*place.object);
  if (const auto* text = std::get_if<std::string>(&value)) return "\"" + *text + "\"";
  if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "true" : "false";
  if (const auto* real = std::get_if<double>(&value)) return std::to_string(*real);
  if (const auto* number = std::get_if<std::int64_t>(&value)) return std::to_string(*number);
  const auto* object = std::get_if<TPersistent*>(&value);
  if (!object || !*object) return "nothing";
  if (place.property->kind == PropertyKind::Component) return static_cast<TComponent*>(*object)->GetName();
  const auto* collection = dynamic_cast<const TCollection*>(*object);
  if (!collection) return BytesOf(**object);
  std::string items = std::to_string(collection->Count()) + " items";
  for (int i = 0; i < collection->Count(); ++i) items += "; " + BytesOf(*collection->Items(i));
  return items;
}

// Bytes as they may stand in a message.
std::string Printable(std::string text) {
  for (char& c : text)
    if (static_cast<unsigned char>(c) < ' ' || static_cast<unsigned char>(c) > '~') c = '.';
  return text.size() > 120 ? text.substr(0, 120) + "..." : text;
}

std::vector<PropertyValue> OtherValues(const PropertyInfo& property, const PropertyValue& now) {
  const auto count = static_cast<std::int64_t>(property.names.size());
  std::vector<PropertyValue> values;
  if (const auto* text = std::get_if<std::string>(&now)) {
    values = {*text + "x", std::string("x"), std::string("1"), std::string("")};
  } else if (const auto* flag = std::get_if<bool>(&now)) {
    values = {!*flag};
  } else if (const auto* real = std::get_if<double>(&now)) {
    for (const double step : {0.5, 1.0, -0.5, 10.0, -10.0}) values.emplace_back(*real + step);
  } else if (const auto* number = std::get_if<std::int64_t>(&now)) {
    if (property.kind == PropertyKind::Enumeration) {
      for (std::int64_t step = 1; step < count; ++step) values.emplace_back((*number + step) % count);
    } else if (property.kind == PropertyKind::Set) {
      values.emplace_back(~*number & ((std::int64_t{1} << count) - 1));
      for (std::int64_t member = 0; member < count; ++member)
        values.emplace_back(*number ^ (std::int64_t{1} << member));
    } else {
      for (const int step : {1, 3, -1, 10, -10, 100, -100, 1000}) values.emplace_back(*number + step);
      for (const std::int64_t other : {0, 1, 2, 50}) values.emplace_back(other);
    }
  }
  return values;
}

PropertyValue EmptyLike(const PropertyValue& now) {
  if (std::holds_alternative<std::string>(now)) return std::string();
  if (std::holds_alternative<bool>(now)) return false;
  if (std::holds_alternative<double>(now)) return 0.0;
  return std::int64_t{0};
}

bool Set(const Place& place, const PropertyValue& value) {
  const std::string before = Shown(place);
  try {
    place.property->set(*place.object, value);
  } catch (const std::exception&) {
    return false;  // refused
  }
  return Shown(place) != before;
}

class Checker {
 public:
  Checker(const StreamCheck& check, const ClassInfo& info) : check_(check), info_(info) {}

  std::string Run(std::set<std::string>& used) {
    if (Excepted("", used)) return {};
    std::vector<std::string> paths;
    try {
      FindPaths(*Make(), "", paths);
    } catch (const std::exception& error) {
      return info_.Name() + ": " + error.what() + "\n";
    }
    std::erase_if(paths, [&](const std::string& path) { return Excepted(path, used); });
    for (const std::string& path : paths) {
      bool changed = false;
      Try(path, [&](TComponent& object) {
        changed = Change(object, path);
        return changed;
      });
      if (!changed) Tell(path, "cannot be changed");
      Try(path + " emptied", [&](TComponent& object) {
        const Place place = Resolve(object, path);
        const PropertyValue now = place.property->get(*place.object);
        return !std::holds_alternative<TPersistent*>(now) && Set(place, EmptyLike(now));
      });
    }
    if (found_.empty()) {
      Try("all together", [&](TComponent& object) {
        for (const std::string& path : paths) Change(object, path);
        return true;
      });
    }
    return found_;
  }

 private:
  bool Excepted(const std::string& path, std::set<std::string>& used) const {
    for (const ClassInfo* info = &info_; info; info = info->Parent()) {
      // A part stands for all that is in it.
      for (std::string name = path;; name.resize(name.rfind('.'))) {
        const std::string key = info->Name() + (name.empty() ? "" : "." + name);
        if (check_.exceptions.contains(key)) {
          used.insert(key);
          return true;
        }
        if (name.find('.') == std::string::npos) break;
      }
    }
    return false;
  }

  Made Make() const {
    return Made(static_cast<TComponent*>(CreateByName(info_.Name(), TComponent::Info(), nullptr)));
  }

  void Tell(const std::string& what, const std::string& message) {
    found_ += info_.Name() + "." + what + ": " + message + "\n";
  }

  // A reference leads to a component of the object's own, under a name by which the copy finds its twin.
  bool Refer(TComponent& object, const Place& place, const std::string& name) {
    std::vector<ComponentFactory> factories = check_.targets;
    for (const ClassInfo* info : RegisteredClasses())
      if (info->InheritsFrom(TComponent::Info()))
        factories.push_back(
            [info](TComponent* owner) { return CreateByName(info->Name(), TComponent::Info(), owner); });
    for (const ComponentFactory& make : factories) {
      auto* target = static_cast<TComponent*>(make(&object));
      target->SetName(name);
      if (Set(place, static_cast<TPersistent*>(target))) {
        targets_.emplace_back(name, make);
        return true;
      }
      target->Free();
    }
    return false;
  }

  bool Change(TComponent& object, const std::string& path) {
    const Place place = Resolve(object, path);
    const PropertyValue now = place.property->get(*place.object);
    if (place.property->kind == PropertyKind::Component)
      return Refer(object, place, "Target" + std::to_string(targets_.size()));
    if (TPersistent* part = PartOf(*place.property, *place.object)) return ChangeWhole(*part);
    for (const PropertyValue& value : OtherValues(*place.property, now))
      if (Set(place, value)) return true;
    return false;
  }

  bool ChangeWhole(TPersistent& part) const {
    if (auto* lines = dynamic_cast<TStrings*>(&part)) return lines->Add("1"), !lines->Empty();
    auto* collection = dynamic_cast<TCollection*>(&part);
    if (!collection) return check_.change_part && check_.change_part(part);
    TPersistent* item = collection->Add();
    std::vector<std::string> paths;
    FindPaths(*item, "", paths);
    for (const std::string& path : paths) {
      const Place place = Resolve(*item, path);
      if (place.property->kind == PropertyKind::Component) continue;
      if (TPersistent* inner = PartOf(*place.property, *place.object)) {
        ChangeWhole(*inner);
        continue;
      }
      for (const PropertyValue& value : OtherValues(*place.property, place.property->get(*place.object)))
        if (Set(place, value)) break;
    }
    return true;
  }

  // Changes a new object, sends it through a stream and compares; `change` is false when there was nothing to do.
  template <class F>
  void Try(const std::string& what, const F& change) {
    targets_.clear();
    try {
      const Made original = Make(), copy = Make();
      if (!change(*original)) return;
      TMemoryStream stream;
      TWriter(stream).WriteRootComponent(*original);
      stream.SetPosition(0);
      for (const auto& [name, make] : targets_) static_cast<TComponent*>(make(copy.get()))->SetName(name);
      TReader(stream).ReadRootComponent(copy.get());
      Compare(what, *original, *copy);
    } catch (const std::exception& error) {
      Tell(what, error.what());
    }
  }

  void Compare(const std::string& what, TComponent& original, TComponent& copy) {
    std::vector<std::string> paths;
    FindPaths(original, "", paths);
    std::set<std::string> used;
    for (const std::string& path : paths) {
      if (Excepted(path, used)) continue;
      const std::string wanted = Shown(Resolve(original, path)), got = Shown(Resolve(copy, path));
      if (wanted == got) continue;
      Tell(what,
           (what.starts_with(path) ? "" : path + " ") + Printable(wanted) + " comes back as " + Printable(got));
    }
  }

  const StreamCheck& check_;
  const ClassInfo& info_;
  std::vector<std::pair<std::string, ComponentFactory>> targets_;
  std::string found_;
};

}  // namespace

std::string StreamCheck::Run() const {
  std::string found;
  std::set<std::string> used;
  for (const ClassInfo* info : RegisteredClasses())
    if (info->InheritsFrom(TComponent::Info())) found += Checker(*this, *info).Run(used);
  for (const auto& exception : exceptions)
    if (!used.contains(exception.first)) found += exception.first + " is an exception that no class needs\n";
  return found;
}

}  // namespace quillbox::testing
