#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/base/properties.h"

// A chart has some hundred properties that all do the same: compare, store, repaint.
// In the header one line gives GetX and SetX, in the source one word publishes it:
//
//   class TLineSeries : public TCustomSeries {
//     CHART_CLASS
//     CHART_VALUE(bool, Stairs, false)
//     CHART_RANGE(int, LineHeight, 0, 0, 100)  // first value, least, most
//     CHART_PART(TChartPen, OutLine)           // OutLine() is an object of its own
//   };
//   CHART_TABLE(TLineSeries, TCustomSeries, PUBLISH(Stairs), PUBLISH(LineHeight), PUBLISH_PART(OutLine))
//
// Each macro leaves the class's section public.
namespace quillbox::chart {

// Whatever hears that one of its parts has changed.
class ChangeSink {
 public:
  virtual void Changed() = 0;

 protected:
  ~ChangeSink() = default;
};

// An object that is part of a chart and passes its changes on to its owner, if it has one.
class TChartPart : public TPersistent, public ChangeSink {
 public:
  explicit TChartPart(ChangeSink* owner = nullptr) : owner_(owner) {}
  void Assign(const TPersistent& source) override;  // the properties that both have
  void Changed() override;
  TNotifyEvent OnChange;

 private:
  ChangeSink* owner_;
};

// "Marks.Font.Color": a property of a nested object. Unknown names raise.
PropertyValue GetPropertyAt(const TPersistent& object, std::string_view path);
void SetPropertyAt(TPersistent& object, std::string_view path, const PropertyValue& value);
TPersistent& PartAt(TPersistent& object, std::string_view path);

ClassInfo MakeClassInfo(const char* name, const ClassInfo& parent, std::vector<PropertyInfo> properties);

namespace detail {

PropertyInfo NewProperty(const char* name, PropertyKind kind, std::vector<std::string> names);
std::int64_t AsInteger(const PropertyValue& value);
double AsFloat(const PropertyValue& value);
std::int64_t AsOrdinal(const PropertyValue& value, size_t count);  // raises EConvertError beyond the count

template <class V>
constexpr PropertyKind KindOf() {
  if (std::is_same_v<V, bool>) return PropertyKind::Boolean;
  if (std::is_same_v<V, std::string>) return PropertyKind::String;
  if (std::is_enum_v<V>) return PropertyKind::Enumeration;
  return std::is_floating_point_v<V> ? PropertyKind::Float : PropertyKind::Integer;
}

template <class T, class R, class G, class S, class A>
PropertyInfo Value(const char* name, R (G::*get)() const, void (S::*set)(A), std::vector<std::string> names = {}) {
  using V = std::decay_t<R>;
  constexpr PropertyKind kind = KindOf<V>();
  const size_t count = names.size();
  PropertyInfo property = NewProperty(name, kind, std::move(names));
  property.get = [get](const TPersistent& object) -> PropertyValue {
    const V value = (static_cast<const T&>(object).*get)();
    if constexpr (kind == PropertyKind::Integer || kind == PropertyKind::Enumeration)
      return static_cast<std::int64_t>(value);
    else
      return value;
  };
  property.set = [=](TPersistent& object, const PropertyValue& value) {
    T& target = static_cast<T&>(object);
    if constexpr (kind == PropertyKind::String)
      (target.*set)(std::get<std::string>(value));
    else if constexpr (kind == PropertyKind::Float)
      (target.*set)(AsFloat(value));
    else
      (target.*set)(static_cast<V>(count > 0 ? AsOrdinal(value, count) : AsInteger(value)));
  };
  return property;
}

PropertyInfo Part(const char* name, TPersistent& (*get)(TPersistent&));

}  // namespace detail
}  // namespace quillbox::chart

#define CHART_CLASS               \
 public:                          \
  static const ClassInfo& Info(); \
  const ClassInfo& Class() const override { return Info(); }

#define CHART_STORED_AS(Type, Name, first, stored)  \
 private:                                           \
  Type Name##_ = first;                             \
                                                    \
 public:                                            \
  const Type& Get##Name() const { return Name##_; } \
  void Set##Name(const Type& value) {               \
    if (Name##_ == (stored)) return;                \
    Name##_ = stored;                               \
    Changed();                                      \
  }
#define CHART_VALUE(Type, Name, first) CHART_STORED_AS(Type, Name, first, value)
#define CHART_RANGE(Type, Name, first, least, most) \
  CHART_STORED_AS(Type, Name, first, value >= (least) ? std::min<Type>(value, most) : Type(least))

#define CHART_PART(Type, Name, ...)              \
 private:                                        \
  Type Name##_{this __VA_OPT__(, ) __VA_ARGS__}; \
                                                 \
 public:                                         \
  Type& Name() { return Name##_; }               \
  const Type& Name() const { return Name##_; }

#define CHART_TABLE(Type, Parent, ...)                                                 \
  const ClassInfo& Type::Info() {                                                      \
    using Self [[maybe_unused]] = Type;                                                \
    static const ClassInfo info = MakeClassInfo(#Type, Parent::Info(), {__VA_ARGS__}); \
    return info;                                                                       \
  }
#define PUBLISH(Name) detail::Value<Self>(#Name, &Self::Get##Name, &Self::Set##Name)
#define PUBLISH_ENUM(Name, ...) detail::Value<Self>(#Name, &Self::Get##Name, &Self::Set##Name, {__VA_ARGS__})
#define PUBLISH_PART(Name) \
  detail::Part(#Name, [](TPersistent& object) -> TPersistent& { return static_cast<Self&>(object).Name(); })
