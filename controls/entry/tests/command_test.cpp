#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "controls/entry/command_processor.h"
#include "controls/entry/entry_errors.h"
#include "platform/base/files.h"

namespace quillbox {
namespace {

constexpr TShiftState kPlain{}, kShift{.shift = true}, kCtrl{.ctrl = true}, kAlt{.alt = true};

int Press(TOvcCommandProcessor& keys, int key, TShiftState shift = {}) {
  TKeyMessage message;
  message.key = key;
  message.shift = shift;
  return keys.TranslateKey(message);
}

TEST(Commands, ComeFromKeysAndPairsOfKeys) {
  const struct {
    bool letters;  // the table of pairs like Ctrl+Q, S
    std::vector<std::pair<int, TShiftState>> keys;
    std::vector<int> commands;
  } cases[] = {
      {false, {{vkLeft, kPlain}, {vkLeft, kShift}, {'A', kPlain}, {vkShift, kPlain}}, {46, 20, 252, 252}},
      {true, {{'Q', kCtrl}, {vkShift, kPlain}, {'S', kPlain}, {'S', kCtrl}}, {255, 255, 42, 46}},
      {true, {{'Q', kCtrl}, {'S', kCtrl}}, {255, 42}},
      {true, {{'Q', kCtrl}, {'S', kAlt}, {'S', kPlain}}, {255, 254, 252}},
      {true,
       {{'P', kCtrl}, {vkLeft, kPlain}, {vkLeft, kPlain}},
       {7, 252, 46}},                                                     // the key behind it is not translated
      {true, {{'K', kCtrl}, {'7', kPlain}, {'C', kCtrl}}, {255, 65, 6}},  // the first active table wins
  };
  for (const auto& c : cases) {
    TOvcCommandProcessor keys;
    keys.Table(1).Active = c.letters;
    std::vector<int> commands;
    for (const auto& [key, shift] : c.keys) commands.push_back(Press(keys, key, shift));
    EXPECT_EQ(commands, c.commands);
  }
}

TEST(Commands, AreBoundOnceInATable) {
  TOvcCommandProcessor keys;
  ASSERT_EQ(keys.TableCount(), 3);
  EXPECT_EQ(keys.Table(0).BindingCount(), 64);
  EXPECT_EQ(keys.Table(1).BindingCount(), 40);
  EXPECT_EQ(keys.Table(2).BindingCount(), 38);
  EXPECT_EQ(keys.Table(1).GetBinding(10).Keys(), 2152924241u);  // Ctrl+Q, S

  const CommandBinding f5{vkF5, 0, 0, 0, ccUserFirst};
  EXPECT_EQ(keys.AddBinding("DEFAULT", f5), 64);
  EXPECT_EQ(Press(keys, vkF5), ccUserFirst);
  EXPECT_THROW(keys.AddBinding("Default", f5), EDuplicateCommand);
  EXPECT_THROW(keys.AddBinding("Nobody", f5), ETableNotFound);

  const std::pair<const char*, const char*> titles[] = {
      {"Default2", "Default1"}, {"Own7", "Own7"}, {"Default", "Default2"}, {"", "(Unknown)"}};
  for (const auto& [given, taken] : titles) EXPECT_EQ(keys.Table(keys.NewTable(given, false)).Title, taken);
}

TEST(Commands, AreStoredAsDifferences) {
  TOvcCommandProcessor keys;
  TOvcCommandTable& table = keys.Table(0);
  table.DeleteBinding(0);                                        // Left
  table.ReplaceBinding(0, {vkRight, 0, 0, 0, ccUserFirst + 1});  // was Right
  table.AppendBinding({vkF5, 0, 0, 0, ccUserFirst});
  keys.AddBinding(keys.Table(keys.NewTable("Own", true)).Title, {vkF12, 2, 0, 0, 9});
  TMemoryStream stream;
  {
    TWriter writer(stream);
    keys.DefineProperties(writer);
    writer.WriteListEnd();
  }
  EXPECT_LT(stream.GetSize(), 120);
  stream.SetPosition(0);
  TOvcCommandProcessor read;
  read.ClearTables();
  TReader reader(stream);
  reader.ReadProperties(read);
  ASSERT_EQ(read.TableCount(), 4);
  EXPECT_FALSE(read.Table(1).Active);
  EXPECT_EQ(read.Table(1).BindingCount(), 40);
  EXPECT_EQ(read.Table(0).BindingCount(), 64);
  EXPECT_EQ(Press(read, vkLeft), ccNormalKey);
  EXPECT_EQ(Press(read, vkRight), ccUserFirst + 1);
  EXPECT_EQ(Press(read, vkF5), ccUserFirst);
  EXPECT_EQ(Press(read, vkF12, kShift), 9);
}

TEST(Commands, TravelInTextFiles) {
  const std::string name = TempFileName("keys", ".txt");
  TOvcCommandProcessor keys;
  TOvcCommandTable& own = keys.Table(keys.NewTable("My keys", true));
  own.AppendBinding({'Q', 4, 'S', 128, 42});
  own.AppendBinding({vkF5, 0, 0, 0, 1000});
  keys.SaveTableFile("my keys", name);
  EXPECT_EQ(ReadFile(name), "My keys\r\n  81   4  83 128    42\r\n 116   0   0   0  1000\r\n");
  keys.ClearTables();
  EXPECT_EQ(keys.LoadTableFile(name), 0);
  EXPECT_EQ(Press(keys, vkF5), 1000);

  for (const char* line : {"81 4 83 128", "81 4 83 300 1", "x 0 0 0 1"}) {
    SaveFile(name, std::string("Bad\r\n") + line);
    EXPECT_THROW(keys.LoadTableFile(name), EConvertError);
  }
  EXPECT_EQ(keys.TableCount(), 1);
}

}  // namespace
}  // namespace quillbox
