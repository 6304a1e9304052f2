#include "platform/base/testing_streams.h"

#include <algorithm>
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
using Owned = std::unique_ptr<TComponent, FreeComponent>;

// A component, with the owner that it cannot be without.
struct Made {
  Owned owner, own;
  TComponent* object = nullptr;
};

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

// False: it has a condition of its own, such as the use of another property.
bool IsInStream(TPersistent& object, const std::string& path) {
  for (size_t end = path.find('.');; end = path.find('.', end + 1)) {
    const Place place = Resolve(object, path.substr(0, end));
    if (place.property->stored && !place.property->stored(*place.object)) return false;
    if (end == std::string::npos) return true;
  }
}

void FindPaths(const TPersistent& object, const std::string& prefix, std::vector<std::string>& paths) {
  for (const PropertyInfo* property : object.Class().AllProperties()) {
    if (!property->set || !property->in_streams) continue;
    if (property->kind == PropertyKind::Enumeration && property->names.size() == 1) continue;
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
      FindPaths(*Make().object, "", paths);
    } catch (const std::exception& error) {
      return info_.Name() + ": " + error.what() + "\n";
    }
    std::erase_if(paths, [&](const std::string& path) { return Excepted(path, used); });
    std::set<std::string> dependent;  // cannot be changed alone, or is not stored then
    for (const std::string& path : paths) {
      bool stored = false;
      Try(path, [&](TComponent& object) {
        const bool changed = Change(object, path);
        stored = changed && IsInStream(object, path);
        return changed;
      });
      if (!stored) dependent.insert(path);
      Try(path + " emptied", [&](TComponent& object) {
        const Place place = Resolve(object, path);
        if (auto* lines = dynamic_cast<TStrings*>(PartOf(*place.property, *place.object))) {
          const bool begins_filled = !lines->Empty();
          lines->Clear();
          return begins_filled;
        }
        const PropertyValue now = place.property->get(*place.object);
        return !std::holds_alternative<TPersistent*>(now) && Set(place, EmptyLike(now));
      });
    }
    if (found_.empty()) TryTogether("all together", paths, dependent);
    // Whatever order they were set in, the stream has its own.
    std::reverse(paths.begin(), paths.end());
    if (found_.empty()) TryTogether("all together, last first", paths, dependent);
    if (found_.empty())
      for (const std::string& path : dependent) Tell(path, "cannot be changed and stored");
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

  // Some live on others only, such as pages: then the first that takes them is their owner.
  Made Make() {
    if (owner_) return MakeOn(owner_);
    try {
      Made made;
      made.object = Create(nullptr);
      made.own.reset(made.object);
      return made;
    } catch (const std::exception& error) {
      for (const ComponentFactory& owner : Targets()) {
        try {
          Made made = MakeOn(owner);
          owner_ = owner;
          return made;
        } catch (const std::exception&) {
          continue;
        }
      }
      throw;
    }
  }
  Made MakeOn(const ComponentFactory& owner) const {
    Made made;
    made.owner.reset(static_cast<TComponent*>(owner(nullptr)));
    made.object = Create(made.owner.get());
    return made;
  }
  TComponent* Create(TComponent* owner) const {
    return static_cast<TComponent*>(CreateByName(info_.Name(), TComponent::Info(), owner));
  }

  // What references may lead to.
  std::vector<ComponentFactory> Targets() const {
    std::vector<ComponentFactory> factories = check_.targets;
    for (const ClassInfo* info : RegisteredClasses())
      if (info->InheritsFrom(TComponent::Info()))
        factories.push_back(
            [info](TComponent* owner) { return CreateByName(info->Name(), TComponent::Info(), owner); });
    return factories;
  }

  void Tell(const std::string& what, const std::string& message) {
    found_ += info_.Name() + "." + what + ": " + message + "\n";
  }

  // A reference leads to a component of the object's own, under a name by which the copy finds its twin.
  bool Refer(TComponent& object, const Place& place, const std::string& name) {
    for (const ComponentFactory& make : Targets()) {
      TComponent* target = nullptr;
      try {
        target = static_cast<TComponent*>(make(&object));
      } catch (const std::exception&) {
        continue;  // it cannot stand there
      }
      target->SetName(name);
      if (Set(place, static_cast<TPersistent*>(target)) && Shown(place) == name) {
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
      if (check_.prepare) check_.prepare(*original.object);
      if (!change(*original.object)) return;
      TMemoryStream stream;
      TWriter(stream).WriteRootComponent(*original.object);
      stream.SetPosition(0);
      for (const auto& [name, make] : targets_) static_cast<TComponent*>(make(copy.object))->SetName(name);
      TReader(stream).ReadRootComponent(copy.object);
      Compare(what, *original.object, *copy.object);
    } catch (const std::exception& error) {
      Tell(what, error.what());
    }
  }

  // Takes away from `dependent` what has been changed and stored now.
  void TryTogether(const std::string& what, const std::vector<std::string>& paths,
                   std::set<std::string>& dependent) {
    Try(what, [&](TComponent& object) {
      std::set<std::string> unchanged;
      for (const std::string& path : paths)
        if (!Change(object, path)) unchanged.insert(path);
      std::erase_if(dependent, [&](const std::string& path) {
        return (!unchanged.contains(path) || Change(object, path)) && IsInStream(object, path);
      });
      return true;
    });
  }

  void Compare(const std::string& what, TComponent& original, TComponent& copy) {
    std::vector<std::string> paths;
    FindPaths(original, "", paths);
    std::set<std::string> used;
    for (const std::string& path : paths) {
      if (Excepted(path, used) || !IsInStream(original, path)) continue;
      const std::string wanted = Shown(Resolve(original, path)), got = Shown(Resolve(copy, path));
      if (wanted == got) continue;
      Tell(what,
           (what.starts_with(path) ? "" : path + " ") + Printable(wanted) + " comes back as " + Printable(got));
    }
  }

  const StreamCheck& check_;
  const ClassInfo& info_;
  ComponentFactory owner_;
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
