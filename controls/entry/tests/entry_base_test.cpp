#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "controls/entry/entry_control.h"
#include "controls/entry/hint_chain.h"
#include "controls/entry/ini_store.h"
#include "controls/entry/sparse_array.h"
#include "platform/base/files.h"
#include "platform/ui/testing.h"

namespace quillbox {
namespace {

using ::testing::ElementsAre;

TEST(StringResources, AreFoundByNumber) {
  const std::pair<int, const char*> cases[] = {
      {30169, "Duplicate command found while adding a new command to the table"},
      {30218, "Sparse array is at the maximum size"},
      {33843, "ccWordRight"},
      {30220, "Unknown"},
      {1, "Unknown"},
      {40000, "Unknown"},
  };
  for (const auto& [id, text] : cases) EXPECT_EQ(LibraryString(id), text);

  using namespace std::string_literals;
  const std::string one = "STR0\1\0\0\0\7\0\0\0\x14\0\0\0\2\0\0\0\xE9\0\x14\x20"s;  // 7: e acute, long dash
  TOvcStringResource table(one);
  EXPECT_EQ(table.GetString(7), "\xE9\x97");
  EXPECT_EQ(table.GetString(8), "");
  table.RaiseMissing = true;
  EXPECT_THROW(table.GetString(8), ETpsStringResourceError);
  EXPECT_THROW(table.Open("STR1\0\0\0\0"s), ETpsStringResourceError);
  EXPECT_THROW(table.Open("STR0\xFF\xFF\xFF\xFF"s), ETpsStringResourceError);
  TOvcStringResource cut(std::string_view(one).substr(0, one.size() - 1));
  EXPECT_EQ(cut.GetString(7), "");
}

TEST(SparseArray, EndsWithItsLastItem) {
  int x = 0, y = 0;
  TOvcSparseArray array;
  EXPECT_EQ(array.GetItem(2559999), nullptr);
  EXPECT_EQ(array.Add(&x), 0);
  EXPECT_EQ(array.Add(nullptr), 1);
  EXPECT_EQ(array.Count(), 1);
  array.PutItem(300, &y);
  EXPECT_EQ(array.Count(), 301);
  array.Exchange(0, 700);
  EXPECT_EQ(array.Count(), 701);
  std::vector<int> seen;
  const auto note = [&](int index, void* item) { return seen.push_back(index), item != &x; };
  EXPECT_EQ(array.Iterate(note), 700);
  EXPECT_EQ(array.Iterate(note, true), 700);
  EXPECT_THAT(seen, ElementsAre(300, 700, 700));
  array.PutItem(700, nullptr);
  EXPECT_EQ(array.Count(), 301);

  array.Exchange(-5, -5);
  EXPECT_THROW(array.Exchange(-5, 0), ESAEOutOfBounds);
  EXPECT_THROW(array.GetItem(2560000), ESAEOutOfBounds);
  EXPECT_THROW(array.PutItem(-1, &x), ESAEOutOfBounds);
  array.PutItem(2559999, &x);
  EXPECT_THROW(array.Add(&y), ESAEAtMaxSize);
  array.Clear();
  EXPECT_EQ(array.Add(&y), 0);
}

// With a clock of its own.
class Pool : public TOvcTimerPool {
 public:
  Pool() : TOvcTimerPool(nullptr) {}
  unsigned Now() const override { return now; }
  void Tick(unsigned to) {
    now = to;
    HandlePoolTimer();
  }
  unsigned now = 0xFFFFFF00u;  // the count soon begins anew
};

TEST(TimerPool, SuitsAllIntervals) {
  const struct {
    std::vector<unsigned> intervals;
    unsigned period;
  } cases[] = {{{}, 0}, {{10}, 55}, {{100, 250}, 55}, {{200, 600}, 200}, {{600, 200, 300}, 100}};
  for (const auto& c : cases) {
    Pool pool;
    for (const unsigned i : c.intervals) pool.RegisterTrigger(i, {});
    EXPECT_EQ(pool.Resolution(), c.period);
  }
}

TEST(TimerPool, CallsWhatIsDue) {
  Pool pool;
  std::vector<std::string> calls;
  const auto note = [&](const char* name) {
    return
        [&calls, name](TObject*, int, unsigned, int elapsed) { calls.push_back(name + std::to_string(elapsed)); };
  };
  const unsigned start = pool.now;
  pool.RegisterTrigger(1000, note("long "));
  const int once = pool.RegisterOneShotTrigger(500, note("once "));
  int removed = 0;
  // Takes another one away that is due as well, and brings a new one.
  pool.RegisterOneShotTrigger(400, [&](TObject*, int, unsigned, int) {
    pool.UnregisterTrigger(removed);
    pool.RegisterTrigger(2000, note("new "));
  });
  removed = pool.RegisterTrigger(450, note("removed "));
  pool.Tick(start + 472);
  pool.Tick(start + 473);
  pool.Tick(start + 972);
  pool.Tick(start + 973);
  EXPECT_THAT(calls, ElementsAre("once 473", "long 973"));
  pool.UnregisterTrigger(once);
  EXPECT_GT(pool.Resolution(), 0u);
}

TEST(IniStore, ReadsSwitches) {
  TOvcIniFileStore store;
  EXPECT_EQ(store.GetIniFileName(), store.FileName());  // of the program
  EXPECT_EQ(ExtractFileExt(store.GetIniFileName()), ".INI");
  store.UseExeDir = true;
  store.SetIniFileName("elsewhere/Switches");
  EXPECT_EQ(store.FileName(), JoinPath(ProgramFolder(), "Switches.INI"));
  store.UseExeDir = false;
  store.SetIniFileName("settings.cfg");
  EXPECT_EQ(store.FileName(), "settings.cfg");

  store.SetIniFileName(TempFileName("store", ".ini"));
  SaveFile(store.FileName(), "[S]\r\na=1yes\r\nb=10\r\nc=0\r\nd=true\r\ne=\r\nf= 1\r\n");
  EXPECT_THROW(store.ReadBoolean("S", "a", true), EInvalidOperation);
  store.Open();
  std::string read;
  for (const char* item : {"a", "b", "c", "d", "e", "f"}) read += store.ReadBoolean("S", item, true) ? '1' : '0';
  EXPECT_EQ(read, "110000");
  EXPECT_TRUE(store.ReadBoolean("S", "missing", true));
  EXPECT_FALSE(store.ReadBoolean("S", "missing", false));
}

// ---- Controls ----

class Entry : public TOvcCustomControlEx {
 public:
  using TOvcCustomControlEx::TOvcCustomControlEx;
};

TEST(EntryControls, NeedAController) {
  TForm form;
  auto* entry = Make<Entry>(&form);
  EXPECT_THROW(form.HandleNeeded(), ENoControllerAssigned);
  auto* controller = new TOvcController(&form);
  entry->HandleNeeded();
  EXPECT_EQ(entry->GetController(), controller);
  controller->Free();
  EXPECT_EQ(entry->GetController(), nullptr);
  controller = new TOvcController(&form);
  EXPECT_EQ(entry->GetController(), controller);
}

TEST(EntryControls, HearOfTheFocusWhenItHasMoved) {
  TForm form;
  form.SetClientSize(200, 100);
  new TOvcController(&form);
  auto* entry = Make<Entry>(&form);
  auto* edit = Make<TEdit>(&form);
  form.Show();
  std::string heard;
  entry->AfterEnter = [&](TObject*) { heard += entry->Focused() ? "in " : "?"; };
  entry->AfterExit = [&](TObject*) { heard += edit->Focused() ? "out" : "?"; };
  edit->SetFocus();
  entry->SetFocus();
  EXPECT_EQ(heard, "");
  testing::ProcessEvents();
  edit->SetFocus();
  testing::ProcessEvents();
  EXPECT_EQ(heard, "in out");
}

TEST(EntryControls, CarryALabelAlong) {
  TForm form;
  form.SetClientSize(400, 300);
  new TOvcController(&form);
  auto* entry = Make<Entry>(&form);
  entry->SetName("Edit1");
  entry->SetBounds(50, 60, 80, 20);
  form.Show();
  EXPECT_THROW(entry->LabelInfo().Label(), Exception);
  entry->LabelInfo().SetVisible(true);
  TOvcAttachedLabel* label = &entry->LabelInfo().Label();
  EXPECT_EQ(label->GetCaption(), "Edit1Label1");
  EXPECT_EQ(label->GetTop() + label->GetHeight(), 60);

  label->SetLeft(55);
  testing::ProcessEvents();
  EXPECT_EQ(entry->LabelInfo().GetOffsetX(), 5);
  entry->SetBounds(100, 160, 80, 20);
  testing::ProcessEvents();
  EXPECT_EQ(label->GetLeft(), 105);
  EXPECT_EQ(label->GetTop() + label->GetHeight(), 160);
  EXPECT_EQ(NextFreeComponentName(form, "Edit1Label"), "Edit1Label2");
  EXPECT_THROW(NextFreeComponentName(form, "1 Label"), EComponentError);
  label->Free();
  EXPECT_FALSE(entry->LabelInfo().GetVisible());
}

TEST(HintChain, AsksEveryHandler) {
  std::string order;
  const auto handler = [&](const char* name) {
    return [&order, name](TObject*, THintInfo& info) {
      order += name + info.text;
      info.text = name;
    };
  };
  Application().OnShowHint = handler("a");
  THintInfo info;
  {
    THintHandlerChain chain;
    chain.AddShowHintHandler(handler("b"));
    Application().OnShowHint(&Application(), info);
  }
  Application().OnShowHint(&Application(), info);
  EXPECT_EQ(order, "babaa");
  Application().OnShowHint = nullptr;
}

TEST(Controller, KeepsItsEpochInRange) {
  TOvcController controller(nullptr);
  for (const auto& [year, epoch] : {std::pair{1600, 1600}, {1599, 1600}, {3999, 3999}, {4000, 3999}}) {
    controller.SetEpoch(year);
    EXPECT_EQ(controller.GetEpoch(), epoch);
  }
  controller.OnGetEpoch = [](TObject*, int& epoch) { epoch = 1950; };
  EXPECT_EQ(controller.GetEpoch(), 1950);
}

}  // namespace
}  // namespace quillbox
