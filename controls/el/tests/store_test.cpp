#include <gtest/gtest.h>

#include "controls/el/store/property_store.h"
#include "controls/el/store/sound_map.h"
#include "controls/el/tools/colors.h"
#include "controls/el/tools/lists.h"
#include "controls/el/tools/strings.h"
#include "platform/base/files.h"
#include "platform/ui/sound.h"

namespace quillbox::el {
namespace {

using namespace std::string_literals;

std::string Written(const TElIniFile& store) {
  TMemoryStream stream;
  store.SaveToStream(stream);
  return std::string(stream.Text());
}

std::string TextOf(TElIniFile& store, const std::string& key, const std::string& name) {
  std::string text;
  store.ReadString(key, name, text, "none");
  return text;
}

TEST(ElTools, BytesAsTextBelieveNoCount) {
  std::string data;
  EXPECT_EQ(BinaryToText("\x01\x0A\xFF"), "454C 3 01 0A FF ");
  EXPECT_TRUE(TextToBinary("454C 3 01 0A FF", data));
  EXPECT_EQ(data, "\x01\x0A\xFF");
  for (const char* bad : {"454C 7FFFFFFF 01", "454C -1", "454C 1 G", "x"}) EXPECT_FALSE(TextToBinary(bad, data));
  EXPECT_EQ(HexToInt("-A"), -10);
  EXPECT_THROW(HexToInt("G"), EConvertError);
  ReplaceAll(data = "a-a", "a", "aa");
  EXPECT_EQ(data, "aa-aa");
}

TEST(ElTools, Colors) {
  EXPECT_EQ(RGBToHLS(clRed), (Hls{0, 126, 252}));
  const FrameColors teal = ShadesOf(clTeal);
  EXPECT_EQ(teal.highlight, RGB(0, 170, 170));
  EXPECT_EQ(teal.dark, RGB(0, 65, 65));
  EXPECT_EQ(teal.shadow, RGB(0, 85, 85));
  EXPECT_EQ(RedOf(LighterColor(clBlack, 70)), 178);
  EXPECT_EQ(RedOf(LightenByPercent(clBlack, 70)), 179);
  EXPECT_EQ(DarkerColor(clSilver, 200), clBlack);
}

TEST(ElTools, ListGrowsInStepsAndFreesWhatItOwns) {
  TElList list;
  std::vector<int> capacities;
  while (list.GetCount() < 1100)
    if (list.Add(nullptr); capacities.empty() || capacities.back() != list.GetCapacity())
      capacities.push_back(list.GetCapacity());
  EXPECT_EQ(capacities, (std::vector{1, 4, 13, 40, 121, 364, 1093, 2373}));
  const TRef<TComponent> item = new TComponent;
  list.Put(1, item.Get());
  list.AutoClearObjects = true;
  list.DeleteRange(0, 5);
  EXPECT_FALSE(item);
  EXPECT_EQ(list.GetCapacity(), 1186);
  EXPECT_THROW(list.Get(-1), EElListError);
}

TEST(ElStore, WritesBothFormats) {
  TElIniFile store;
  store.WriteInteger("A", "Left", 120);
  EXPECT_EQ(Written(store), ";Automatically generated file. DO NOT MODIFY!!!\r\n\r\n[A]\r\nLeft=120\r\n");
  store.BinaryMode = true;
  const std::string bytes = "\1\0\0\0\0\1\1\0\0\0A\0\4\0\0\0Left\2\4\0\0\0x\0\0\0"s;
  EXPECT_EQ(Written(store), bytes);
  store.LoadFromBytes(bytes);
  EXPECT_EQ(TextOf(store, "\\a", " LEFT"), "120");
  EXPECT_THROW(store.LoadFromBytes("\1\xFF\xFF\xFF\x7F"), EReadError);
}

TEST(ElStore, KindsComeFromTheText) {
  using enum ElIniValueType;
  TElIniFile store;
  const std::tuple<const char*, ElIniValueType, const char*> cases[] = {
      {"V=007", String, "007"},
      {"V=+5", String, "+5"},
      {"V= 12", String, " 12"},
      {"V=12", Integer, "12"},
      {"V=True", Boolean, "true"},
      {"V=x;y", String, "x"},
      {"V=0.0", Int64, "none"},
      {"V=\"x;y\"", String, "\"x;y\""},
      {"V[5]=a\nV[0]=b", StringList, "a\r\nb\r\n"},
      {"V=454C 1 a", Binary, "454C 1 0A "}};
  for (const auto& [text, kind, read] : cases) {
    store.LoadFromBytes(text);
    EXPECT_EQ(store.GetValueEntry("", "V")->value.kind, kind) << text;
    EXPECT_EQ(TextOf(store, "", "V"), read);
  }
}

TEST(ElStore, TextsAndNamesCannotBreakTheFile) {
  TElIniFile store;
  for (const char* name : {"a=b", "a]", "#a", "[a", "a;b", "a\nb", "a\""})
    EXPECT_FALSE(store.WriteInteger("K", name, 1));
  store.WriteString("K", "Text", "one\r\n[Evil]");
  store.WriteInteger("K\\X", "Inner", 1);
  store.WriteInteger("K", "X", 2);
  store.LoadFromBytes(Written(store));
  EXPECT_FALSE(store.KeyExists("Evil"));
  EXPECT_EQ(TextOf(store, "K", "X") + TextOf(store, "K\\X", "Inner"), "21");
}

TEST(ElStore, FindsNamesAmongVeryManyAndAfterChanges) {
  constexpr int kLines = 300'000;  // searched one by one, they would take many minutes
  std::string text;
  for (int i = 0; i < kLines; ++i) text += "a line\n";
  TElIniFile store;
  store.LoadFromBytes(text + "Old=1\nGone=2");
  EXPECT_TRUE(store.RenameValue("", "old", "New") && store.Delete("", "gone"));
  EXPECT_EQ(TextOf(store, "", "NEW") + TextOf(store, "", "Old") + TextOf(store, "", "Gone"), "1nonenone");
}

TEST(ElStore, CurrentKey) {
  TElIniFile store;
  EXPECT_FALSE(store.OpenKey("\\A\\\\B", true));
  store.SetDelimiter('/');
  ASSERT_TRUE(store.OpenKey("/", false) && store.OpenKey("A/B/C", true));
  EXPECT_EQ(store.CurrentKey(), "/A/B/C");
  store.WriteInteger("", "N", 1);
  EXPECT_TRUE(store.Delete("/A/B", ""));
  EXPECT_EQ(store.CurrentKey(), "/A");
  store.WriteBinary("B", "Data", "0123456789", 10);
  int size = 0;
  EXPECT_FALSE(store.ReadBinary("B", "Data", nullptr, size));
  EXPECT_EQ(size, 10);
  store.SetSimple(true);
  TStringList keys;
  store.EnumSubKeys("/", keys);
  EXPECT_EQ(keys.GetCommaText(), "A,A/B");
  EXPECT_FALSE(store.WriteBool("A", "On", true));
}

TEST(ElStore, SparesAFileThatItCouldNotReadOrHasNotChanged) {
  const std::string name = TempFileName("state", ".CFG");
  const auto session = [&name](bool writes) {
    TElIniFile store;
    store.SetPath(name);
    store.LoadIfPossible();
    if (writes) store.WriteInteger("A", "Left", 1);
  };
  session(true);
  EXPECT_TRUE(ReadFile(name).ends_with("Left=1\r\n"));
  SaveFile(name, "[A]\n;by hand\n");
  session(false);
  EXPECT_EQ(ReadFile(name), "[A]\n;by hand\n");
  SaveFile(name, "[A]\0\0"s);
  session(true);
  EXPECT_EQ(ReadFile(name), "[A]\0\0"s);
}

TEST(ElStore, RegistryKeepsKindsAndFeedsTheSoundMap) {
  {
    TElIniFile store;
    store.SetUseRegistry(true);
    store.SetPath("AppEvents\\Schemes\\Apps\\Q\\");
    store.WriteString("Click\\.current", "", " click.wav");
    store.WriteString("Off\\.current", "", "off.wav");
    store.WriteBool("Off", "Disabled", true);
    store.WriteString("Off", "a=b", "dword:1\r\n");
    EXPECT_EQ(TextOf(store, "Off", "a=b"), "dword:1\r\n");
    store.WriteInteger("Gone\\Deep", "N", 1);
    EXPECT_TRUE(store.Delete("Gone", ""));
    TStringList keys;
    store.EnumSubKeys("", keys);
    EXPECT_EQ(keys.GetCommaText(), "Click,Off");
    EXPECT_THROW(store.CreateValue("", "x"), EElIniError);
  }
  std::string played;
  SetSoundHandler([&played](const std::string& file) { played += file; });
  TElSoundMap sounds;
  sounds.SetApplicationKey("Q");
  for (const char* event : {"Click", "Off", "Unknown"}) sounds.Play(event);
  SetSoundHandler({});
  EXPECT_EQ(played, "click.wav");
  EXPECT_THROW(sounds.SetApplicationKey("a?"), Exception);
}

TEST(ElStore, StreamedTreeChoosesProperties) {
  TElStoredProps chosen, read;
  chosen.AddItem(chosen.AddItem(nullptr, TElPropData{.name = "A"}),
                 TElPropData{TElPropData::Kind::Property, false, "Comment"});
  TMemoryStream stream, damaged("\xFF\xFF\xFF\x7F");
  chosen.SaveToStream(stream);
  stream.SetPosition(0);
  read.LoadFromStream(stream);
  EXPECT_THROW(read.LoadFromStream(damaged), EReadError);

  TComponent form;
  auto* component = new TElIniFile(&form);
  component->SetName("A");
  TElIniFile store;
  read.SaveProperties(form, store);
  component->Comment = component->WarningMessage = "changed";
  read.RestoreProperties(form, store);
  EXPECT_EQ(component->Comment + component->WarningMessage, ";changed");
}

}  // namespace
}  // namespace quillbox::el
