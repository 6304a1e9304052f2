#include "platform/base/testing_streams.h"

#include <gtest/gtest.h>

#include "platform/base/component.h"
#include "platform/base/filer.h"

namespace quillbox {
namespace {

enum Flow { flSlow, flFast, flLast };

class Valve : public TPersistent {
 public:
  static const ClassInfo& Info() {
    static const ClassInfo info = ClassTable<Valve>("Valve", TPersistent::Info()).Field("Width", &Valve::Width);
    return info;
  }
  const ClassInfo& Class() const override { return Info(); }
  void Assign(const TPersistent& source) override { CopyProperties(source, *this); }
  int Width = 2;
};

class Basin : public TComponent {
 public:
  using TComponent::TComponent;
  Flow flow = flSlow;
  unsigned sides = 0;
  Valve valve;
};

class Pump : public Basin {
 public:
  using Basin::Basin;
  static const ClassInfo& Info() {
    static const ClassInfo info = ClassTable<Pump>("Pump", TComponent::Info())
                                      .Enumeration("Flow", {"flSlow", "flFast", "flLast"}, &Pump::flow, flSlow)
                                      .Set("Sides", {"sdLeft", "sdRight"}, &Pump::sides, 0)
                                      .Object("Valve", &Pump::valve)
                                      .ReadOnlyText("Version", "2.0")
                                      .Field("Label", &Pump::label)
                                      .Field("Speed", &Pump::speed, std::int64_t{1});
    return info;
  }
  const ClassInfo& Class() const override { return Info(); }
  std::string label = "pump";  // whose empty value the table loses
  int speed = 1;
};

TEST(Published, MembersOfAnAncestorHaveNamedValuesAndParts) {
  Pump pump(nullptr);
  SetProperty(pump, "Flow", std::int64_t{flFast});
  SetProperty(pump, "Sides", std::int64_t{2});
  pump.valve.Width = 7;
  SetProperty(pump, "Version", std::string("3"));
  EXPECT_EQ(std::get<std::string>(GetProperty(pump, "Version")), "2.0");
  EXPECT_THROW(SetProperty(pump, "Flow", std::int64_t{3}), EConvertError);
  EXPECT_THROW(SetProperty(pump, "Sides", std::int64_t{4}), EConvertError);

  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(pump);
  using namespace std::string_literals;
  EXPECT_EQ(stream.Text(),
            "TPF0\4Pump\0\4Flow\7\6flFast\5Sides\x0B\7sdRight\0\x0BValve.Width\2\7\5Label\6\4pump\0\0"s);

  // As numbers, too, which is how they travelled before they had names.
  TMemoryStream older("TPF0\4Pump\0\4Flow\2\2\5Sides\2\3\0\0"s);
  TReader(older).ReadRootComponent(&pump);
  EXPECT_EQ(pump.flow, flLast);
  EXPECT_EQ(pump.sides, 3u);
  TMemoryStream wrong("TPF0\4Pump\0\5Sides\2\4\0\0"s);
  EXPECT_THROW(TReader(wrong).ReadRootComponent(&pump), EReadError);
}

// Lives on a pump only. What sets its power ends the automatic that a stream has read before.
class Motor : public TComponent {
 public:
  explicit Motor(TComponent* pump) : TComponent(pump) {
    if (!dynamic_cast<Pump*>(pump)) throw EInvalidOperation("A motor needs its pump");
  }
  static const ClassInfo& Info() {
    static const ClassInfo info = ClassTable<Motor>("Motor", TComponent::Info())
                                      .Field("Automatic", &Motor::automatic, false)
                                      .Property("Power", &Motor::Power, &Motor::SetPower, std::int64_t{0})
                                      .Field("Target", &Motor::target, std::int64_t{0})
                                      .StoredIf([](const Motor& motor) { return motor.automatic; });
    return info;
  }
  const ClassInfo& Class() const override { return Info(); }
  int Power() const { return power; }
  void SetPower(int value) {
    power = value;
    automatic = false;
  }
  bool automatic = false;
  int power = 0, target = 0;
};

TEST(Published, TheStreamCheckNamesWhatIsLost) {
  RegisterClass<Pump>();
  RegisterClass<Motor>();
  testing::StreamCheck check;
  check.exceptions = {{"Pump.Weight", "there is none"}};
  for (const ClassInfo* info : RegisteredClasses())
    if (info != &Pump::Info() && info != &Motor::Info()) check.exceptions[info->Name()] = "belongs to another test";
  EXPECT_EQ(check.Run(),
            "Motor.all together, last first: Automatic true comes back as false\n"
            "Pump.Label emptied: \"\" comes back as \"pump\"\n"
            "Pump.Weight is an exception that no class needs\n");
}

}  // namespace
}  // namespace quillbox
