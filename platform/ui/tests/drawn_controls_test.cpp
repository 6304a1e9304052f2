// Lists, speed buttons, splitter and labels, worked with mouse and keyboard.
#include <gtest/gtest.h>

#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"

namespace quillbox {
namespace {

using namespace testing;

struct ListWindow {
  explicit ListWindow(int items) {
    form.SetClientSize(200, 200);
    list->SetAlign(alClient);
    for (int i = 0; i < items; ++i) list->Items().Add("item " + std::to_string(i));
    list->OnClick = [this](TObject*) { ++clicks; };
    list->OnClickCheck = [this](TObject*) { ++ticks; };
    form.Show();
    ProcessEvents();
  }
  TPoint At(int index) const { return list->ItemRect(index).TopLeft() + TPoint{40, 5}; }
  void Click(int index, TShiftState shift = {}) { testing::Click(*list, At(index).x, At(index).y, mbLeft, shift); }

  TForm form;
  TCheckListBox* list = Make<TCheckListBox>(&form);
  int clicks = 0, ticks = 0;
};

TEST(ListBox, FollowsMouseAndKeys) {
  ListWindow w(1000);
  w.Click(2);
  EXPECT_EQ(w.list->GetItemIndex(), 2);
  EXPECT_EQ(w.clicks, 1);
  struct Step {
    int key;
    int index;
  };
  const int page = (w.list->ClientHeight() / w.list->ItemHeight());
  for (const Step step :
       {Step{vkDown, 3}, {vkUp, 2}, {vkPageDown, 2 + page}, {vkEnd, 999}, {vkDown, 999}, {vkHome, 0}}) {
    PressKey(*w.list, step.key);
    EXPECT_EQ(w.list->GetItemIndex(), step.index);
    EXPECT_FALSE(w.list->ItemRect(step.index).Intersected(w.list->ClientRect()).Empty());
  }
  EXPECT_EQ(w.clicks, 6);  // not for the key that changed nothing
  TypeText(*w.list, "item 77");
  EXPECT_EQ(w.list->GetItemIndex(), 77);
  w.clicks = 0;
  w.list->SetItemIndex(5);
  EXPECT_EQ(w.clicks, 0);
  EXPECT_GE(w.list->ItemRect(5).top, 0);
  Wheel(*w.list, 20, 20, -120);
  EXPECT_LT(w.list->ItemRect(5).top, 5 * w.list->ItemHeight());
}

TEST(ListBox, SelectsSeveral) {
  ListWindow w(20);
  w.list->MultiSelect = true;
  const auto selected = [&] {
    std::string text;
    for (int i = 0; i < 20; ++i) text += w.list->GetSelected(i) ? std::to_string(i) + " " : "";
    return text;
  };
  TShiftState shift, ctrl;
  shift.shift = ctrl.ctrl = true;
  w.Click(1);
  w.Click(4, shift);
  EXPECT_EQ(selected(), "1 2 3 4 ");
  w.Click(6, ctrl);
  w.Click(2, ctrl);
  EXPECT_EQ(selected(), "1 3 4 6 ");
  EXPECT_EQ(w.list->SelCount(), 4);
  w.Click(0);
  EXPECT_EQ(selected(), "0 ");
  Drag(*w.list, w.At(2), w.At(5));
  EXPECT_EQ(selected(), "2 3 4 5 ");
}

TEST(ListBox, TicksMoveWithTheirItems) {
  ListWindow w(0);
  for (const char* word : {"pear", "apple", "fig"}) w.list->Items().Add(word);
  Click(*w.list, 8, w.At(1).y);  // the box before "apple"
  EXPECT_EQ(w.ticks, 1);
  w.list->SetItemIndex(2);
  PressKey(*w.list, vkSpace);  // "fig"
  EXPECT_EQ(w.ticks, 2);
  w.list->SetChecked(2, true);
  EXPECT_EQ(w.ticks, 2);
  w.list->Items().SetSorted(true);
  w.list->Items().Add("banana");
  w.list->Items().Delete(w.list->Items().IndexOf("pear"));
  std::string ticked;
  for (int i = 0; i < w.list->Items().GetCount(); ++i) {
    ticked += w.list->Items().Get(i) + (w.list->GetChecked(i) ? "+ " : " ");
  }
  EXPECT_EQ(ticked, "apple+ banana fig+ ");
  EXPECT_EQ(w.list->Items().Get(w.list->GetItemIndex()), "fig");
}

TEST(SpeedButton, GroupsLetOneDown) {
  TForm form;
  auto* row = Make<TRow>(&form);
  std::vector<TSpeedButton*> buttons;
  int clicks = 0;
  for (const char* name : {"a", "b", "plain"}) {
    buttons.push_back(Make<TSpeedButton>(row, name));
    buttons.back()->OnClick = [&](TObject*) { ++clicks; };
  }
  buttons[0]->GroupIndex = buttons[1]->GroupIndex = 1;
  form.Show();
  ProcessEvents();
  const auto down = [&] {
    return std::string() + (buttons[0]->GetDown() ? "a" : "") + (buttons[1]->GetDown() ? "b" : "");
  };
  Click(*buttons[0]);
  EXPECT_EQ(down(), "a");
  Click(*buttons[1]);
  EXPECT_EQ(down(), "b");
  Click(*buttons[1]);
  EXPECT_EQ(down(), "b");
  buttons[1]->AllowAllUp = true;
  Click(*buttons[1]);
  EXPECT_EQ(down(), "");
  Click(*buttons[2]);
  EXPECT_FALSE(buttons[2]->GetDown());
  EXPECT_EQ(clicks, 5);
  buttons[0]->SetDown(true);
  EXPECT_EQ(clicks, 5);
}

TEST(Splitter, SizesItsNeighbour) {
  TForm form;
  form.SetClientSize(400, 200);
  auto* left = Make<TPanel>(&form);
  left->SetWidth(100);
  left->SetAlign(alLeft);
  auto* splitter = Make<TSplitter>(&form);
  auto* rest = Make<TPanel>(&form);
  rest->SetAlign(alClient);
  int moved = 0;
  splitter->OnMoved = [&](TObject*) { ++moved; };
  form.Show();
  ProcessEvents();
  ASSERT_EQ(left->GetWidth(), 100);
  Drag(*splitter, {2, 50}, {62, 50});
  EXPECT_EQ(left->GetWidth(), 160);
  EXPECT_EQ(rest->GetLeft(), 160 + splitter->GetWidth());
  Drag(*splitter, {2, 50}, {-300, 50});
  EXPECT_EQ(left->GetWidth(), splitter->MinSize);
  EXPECT_EQ(moved, 2);
}

TEST(Label, WrapsAndLeadsToItsControl) {
  TForm form;
  auto* column = Make<TColumn>(&form);
  auto* label = Make<TLabel>(column, "&Name of the case");
  auto* other = Make<TEdit>(column);
  auto* edit = Make<TEdit>(column);
  label->FocusControl = edit;
  const int line = label->PreferredSize().cy;
  EXPECT_EQ(label->HeightFor(10), line);
  label->WordWrap = true;
  EXPECT_EQ(label->HeightFor(label->PreferredSize().cx), line);
  EXPECT_EQ(label->HeightFor(label->PreferredSize().cx - 1), 2 * line);
  form.Show();
  ProcessEvents();
  other->SetFocus();
  TShiftState alt;
  alt.alt = true;
  PressKey('N', alt);
  EXPECT_TRUE(edit->Focused());
}

}  // namespace
}  // namespace quillbox
