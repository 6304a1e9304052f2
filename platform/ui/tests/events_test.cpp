// Which changes fire events, from the program and from the user.
#include <gtest/gtest.h>

#include "platform/ui/layout.h"
#include "platform/ui/quick_hand.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

TEST(Events, ProgramChangesFireByKindOfControl) {
  struct Case {
    const char* name;
    int expected;  // after a new value and the same value again
    std::function<std::function<void()>(TWinControl*, TNotifyEvent)> make;
  };
  const Case cases[] = {
      {"check box", 1,
       [](TWinControl* p, TNotifyEvent e) {
         auto* c = Make<TCheckBox>(p, "a");
         c->OnClick = e;
         return [c] { c->SetChecked(true); };
       }},
      {"radio button", 1,
       [](TWinControl* p, TNotifyEvent e) {
         auto* c = Make<TRadioButton>(p, "a");
         c->OnClick = e;
         return [c] { c->SetChecked(true); };
       }},
      {"spin edit", 1,
       [](TWinControl* p, TNotifyEvent e) {
         auto* c = Make<TSpinEdit>(p, 0, 9);
         c->OnChange = e;
         return [c] { c->SetValue(5); };
       }},
      {"track bar", 1,
       [](TWinControl* p, TNotifyEvent e) {
         auto* c = Make<TTrackBar>(p);
         c->OnChange = e;
         return [c] { c->SetPosition(5); };
       }},
      {"edit", 1,
       [](TWinControl* p, TNotifyEvent e) {
         auto* c = Make<TEdit>(p);
         c->OnChange = e;
         return [c] { c->SetText("new"); };
       }},
      {"memo", 1,
       [](TWinControl* p, TNotifyEvent e) {
         auto* c = Make<TMemo>(p);
         c->OnChange = e;
         return [c] { c->SetText("new\r\nlines"); };
       }},
      {"combo index", 0,
       [](TWinControl* p, TNotifyEvent e) {
         auto* c = Make<TComboBox>(p);
         c->Items().Add("x");
         c->Items().Add("y");
         c->OnChange = c->OnClick = c->OnSelect = e;
         return [c] { c->SetItemIndex(1); };
       }},
      {"combo text", 0,
       [](TWinControl* p, TNotifyEvent e) {
         auto* c = Make<TComboBox>(p, csDropDown);
         c->OnChange = c->OnClick = c->OnSelect = e;
         return [c] { c->SetText("free"); };
       }},
      {"page", 0,
       [](TWinControl* p, TNotifyEvent e) {
         auto* c = Make<TPageControl>(p);
         c->AddPage("1");
         c->AddPage("2");
         c->OnChange = e;
         return [c] { c->SetActivePageIndex(1); };
       }},
  };
  for (const bool shown : {false, true}) {
    for (const Case& test : cases) {
      SCOPED_TRACE(std::string(test.name) + (shown ? ", shown" : ", no window yet"));
      TForm form;
      int fired = 0;
      const auto change = test.make(Make<TColumn>(&form), [&](TObject*) { ++fired; });
      if (shown) form.Show();
      ProcessEvents();
      fired = 0;
      change();
      change();
      ProcessEvents();
      EXPECT_EQ(fired, test.expected);
    }
  }
}

TEST(Events, UserChangesFireOnce) {
  TForm form;
  auto* column = Make<TColumn>(&form);
  auto* check = Make<TCheckBox>(column, "check");
  auto* first = Make<TRadioButton>(column, "first");
  auto* second = Make<TRadioButton>(column, "second");
  auto* edit = Make<TEdit>(column);
  auto* spin = Make<TSpinEdit>(column, 0, 50);
  auto* combo = Make<TComboBox>(column);
  for (const char* text : {"ant", "bee", "cat"}) combo->Items().Add(text);
  std::string log;
  const auto note = [&](const std::string& what) { return [&log, what](TObject*) { log += what + " "; }; };
  check->OnClick = note("check");
  first->OnClick = note("first");
  second->OnClick = note("second");
  edit->OnChange = note("edit");
  spin->OnChange = note("spin");
  combo->OnChange = note("combo");
  form.Show();

  const auto happened = [&](const std::function<void()>& act) {
    log.clear();
    act();
    return log;
  };
  EXPECT_EQ(happened([&] { Click(*check, 8, 8); }), "check ");
  EXPECT_TRUE(check->GetChecked());
  EXPECT_EQ(happened([&] { Click(*first, 8, 8); }), "first ");
  EXPECT_EQ(happened([&] { Click(*first, 8, 8); }), "");
  EXPECT_EQ(happened([&] { PressKey(*first, vkDown); }), "second ");
  EXPECT_FALSE(first->GetChecked());
  EXPECT_TRUE(second->Focused());
  EXPECT_EQ(happened([&] { TypeText(*edit, "ab"); }), "edit edit ");
  EXPECT_EQ(edit->GetText(), "ab");
  EXPECT_EQ(happened([&] { PressKey(*spin, vkUp); }), "spin ");
  EXPECT_EQ(spin->GetValue(), 1);
  EXPECT_EQ(happened([&] { PressKey(*combo, vkDown); }), "combo ");
  EXPECT_EQ(combo->GetText(), "ant");
  EXPECT_EQ(happened([&] { TypeText(*combo, "c"); }), "combo ");
  EXPECT_EQ(combo->GetItemIndex(), 2);
}

TEST(Events, AComboBoxHearsOfTheMouseOverItsText) {
  TForm form;
  auto* combo = Make<TComboBox>(&form, csDropDown);
  combo->SetText("ant");
  std::string told;
  combo->OnMouseMove = [&](TObject*, TShiftState, int x, int) { told += std::to_string(x) + " "; };
  combo->OnDblClick = [&](TObject*) { told += "double "; };
  combo->OnStartDrag = [&](TObject*) { told += "drag "; };
  combo->OnEndDrag = [&](TObject*) { told += "end "; };
  form.Show();
  MoveMouse(*combo, 12, 9);
  combo->OnMouseMove = {};
  ClickFast(*combo, 2);
  EXPECT_EQ(combo->GetSelLength(), 3);
  Drag(*combo, {12, 9}, {60, 9});
  combo->DragMode = dmAutomatic;
  Drag(*combo, {12, 9}, {60, 9});
  EXPECT_EQ(told, "12 double drag end ");
}

TEST(Events, AChoiceFromAListIsNoDrag) {
  TForm form;
  auto* combo = Make<TComboBox>(&form);
  combo->Items().Add("ant");
  combo->DragMode = dmAutomatic;
  bool dragged = false;
  combo->OnStartDrag = [&](TObject*) { dragged = true; };
  form.Show();
  ClickFast(*combo, 1);
  combo->SetDroppedDown(false);
  MoveMouse(*combo, 62, 9);
  EXPECT_FALSE(dragged);
}

TEST(Events, TheWheelChangesOnlyTheFieldInUse) {
  TForm form;
  auto* column = Make<TColumn>(&form);
  auto* spin = Make<TSpinEdit>(column, 0, 50, 5);
  auto* combo = Make<TComboBox>(column);
  for (const char* text : {"ant", "bee", "cat"}) combo->Items().Add(text);
  combo->SetItemIndex(0);
  int passed_on = 0;
  form.OnMouseWheel = [&](TObject*, TShiftState, int, TPoint, bool&) { ++passed_on; };
  form.Show();
  combo->SetFocus();  // as the first field of a page that she has turned to
  Wheel(*combo, 5, 5, -120);
  EXPECT_EQ(combo->GetText(), "ant");
  Click(*combo);
  combo->SetDroppedDown(false);
  Wheel(*spin, 5, 5, -120);
  Wheel(*combo, 5, 5, -120);
  EXPECT_EQ(spin->GetValue(), 5);
  EXPECT_EQ(combo->GetText(), "bee");
  EXPECT_EQ(passed_on, 2);
  Click(*spin, 5, 5);
  Wheel(*spin, spin->GetWidth() - 5, 5, 120);
  Wheel(*combo, 5, 5, -120);
  EXPECT_EQ(spin->GetValue(), 6);
  EXPECT_EQ(combo->GetText(), "bee");
}

TEST(Events, KeysCanBeSwallowedAndChanged) {
  TForm form;
  auto* edit = Make<TEdit>(&form);
  edit->OnKeyPress = [](TObject*, char& key) {
    if (key == 'x') key = 0;
    if (key == ',') key = '.';
  };
  edit->OnKeyDown = [](TObject*, int& key, TShiftState) {
    if (key == 'Q' || key == vkBack) key = 0;
  };
  form.Show();
  TypeText(*edit, "1,5xq\xE9");  // the last is an accented letter of the code page
  PressKey(*edit, vkBack);
  EXPECT_EQ(edit->GetText(), "1.5\xE9");

  form.KeyPreview = true;
  form.OnKeyPress = [](TObject*, char& key) { key = '7'; };
  TypeText(*edit, "a");
  EXPECT_EQ(edit->GetText(),
            "1.5\xE9"
            "7");
}

TEST(Events, PageChangeCanBeRefused) {
  TForm form;
  auto* pages = Make<TPageControl>(&form);
  for (const char* name : {"&One", "&Two", "T&hree"}) pages->AddPage(name);
  int changes = 0;
  bool allowed = false;
  pages->OnChanging = [&](TObject*, bool& allow) { allow = allowed; };
  pages->OnChange = [&](TObject*) { ++changes; };
  form.Show();
  PressKey(form, 'T', {.alt = true});
  EXPECT_EQ(pages->GetActivePageIndex(), 0);
  allowed = true;
  PressKey(form, 'T', {.alt = true});
  EXPECT_EQ(pages->GetActivePageIndex(), 1);
  EXPECT_TRUE(pages->Pages(1)->Showing());
  EXPECT_FALSE(pages->Pages(0)->Showing());
  EXPECT_EQ(changes, 1);
}

}  // namespace
