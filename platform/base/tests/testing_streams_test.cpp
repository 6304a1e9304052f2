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

TEST(Published, TheStreamCheckNamesWhatIsLost) {
  RegisterClass<Pump>();
  testing::StreamCheck check;
  check.exceptions = {{"Pump.Weight", "there is none"}};
  for (const ClassInfo* info : RegisteredClasses())
    if (info != &Pump::Info()) check.exceptions[info->Name()] = "belongs to another test";
  EXPECT_EQ(check.Run(),
            "Pump.Label emptied: \"\" comes back as \"pump\"\nPump.Weight is an exception that no class needs\n");
}

}  // namespace
}  // namespace quillbox
