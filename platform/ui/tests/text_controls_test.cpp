#include <gtest/gtest.h>

#include "platform/ui/clipboard.h"
#include "platform/ui/quick_hand.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

TEST(Memo, LinesAndPlacesCountTheirEnds) {
  for (const bool shown : {false, true}) {
    TForm form;
    auto* memo = Make<TMemo>(&form);
    if (shown) form.Show();
    TStrings& lines = memo->Lines();
    EXPECT_EQ(lines.GetCount(), 0);
    lines.Add("one");
    lines.Add("two\r\nthree\nfour");
    lines.Insert(1, "");
    EXPECT_EQ(memo->GetText(), "one\r\n\r\ntwo\r\nthree\r\nfour");
    EXPECT_EQ(lines.GetCount(), 5);
    lines.Delete(1);
    lines.Delete(3);
    lines.Put(0, "1\xE9");
    EXPECT_EQ(memo->GetText(), "1\xE9\r\ntwo\r\nthree");
    EXPECT_THROW(lines.Get(3), EListError);

    const std::string text = memo->GetText();
    const int at = static_cast<int>(text.find("three"));
    memo->Select(at, 3);
    EXPECT_EQ(memo->GetSelStart(), at);
    EXPECT_EQ(memo->GetSelText(), "thr");
    memo->SetSelText("<\r\n>");
    EXPECT_EQ(memo->GetText(), "1\xE9\r\ntwo\r\n<\r\n>ee");
    memo->Select(2, 99);  // to the end
    EXPECT_EQ(memo->GetSelText(), "\r\ntwo\r\n<\r\n>ee");
  }
}

TEST(Memo, ManyLinesInOneUpdateAreOneChange) {
  TForm form;
  auto* memo = Make<TMemo>(&form);
  form.Show();
  int changes = 0;
  memo->OnChange = [&](TObject*) { ++changes; };
  memo->Lines().BeginUpdate();
  for (int i = 0; i < 1000; ++i) memo->Lines().Add(std::to_string(i));
  memo->Lines().EndUpdate();
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(memo->Lines().Get(999), "999");
}

TEST(Memo, StandsStillWhereItIsNarrowerThanItsScrollBar) {
  TForm form;
  auto* memo = Make<TMemo>(&form);
  memo->SetText("some words that need more than one line");
  form.Show();
  for (int width = 30; width > 0; --width) {
    memo->SetBounds(0, 0, width, 60);
    ProcessEvents();
  }
  EXPECT_EQ(memo->GetWidth(), 1);
}

TEST(Edit, TextKeepsItsRulesHoweverItArrives) {
  TForm form;
  auto* edit = Make<TEdit>(&form);
  form.Show();
  edit->SetCharCase(ecUpperCase);
  TypeText(*edit, "ab\xE9");
  EXPECT_EQ(edit->GetText(), "AB\xC9");
  edit->Select(1, 1);
  edit->SetSelText("xy");
  EXPECT_EQ(edit->GetText(), "AXY\xC9");
  EXPECT_EQ(edit->GetSelStart(), 3);

  Clipboard().SetText("paste");
  edit->SelectAll();
  PressKey(*edit, 'V', {.ctrl = true});
  EXPECT_EQ(edit->GetText(), "PASTE");
  edit->SetMaxLength(6);
  TypeText(*edit, "123");
  EXPECT_EQ(edit->GetText(), "PASTE1");
  edit->SelectAll();
  PressKey(*edit, 'X', {.ctrl = true});
  EXPECT_EQ(edit->GetText(), "");
  EXPECT_EQ(Clipboard().GetText(), "PASTE1");
  Clipboard().Set({"", {{"UTF-8 Text", "a? \u039A\u0391"}}});  // in a dictionary, "??" would be any two letters
  PressKey(*edit, 'V', {.ctrl = true});
  EXPECT_EQ(edit->GetText(), "A? \x95\x95");
  edit->SetText("");
  edit->SetReadOnly(true);
  PressKey(*edit, 'V', {.ctrl = true});
  EXPECT_EQ(edit->GetText(), "");
}

TEST(SpinEdit, WhatIsTypedCountsOnceItLiesWithinTheLimits) {
  TForm form;
  auto* column = Make<TColumn>(&form);
  auto* spin = Make<TSpinEdit>(column, 5, 50, 30);
  auto* other = Make<TEdit>(column);
  std::string seen;
  spin->OnChange = [&](TObject*) {
    seen += IntToStr(spin->GetValue()) + ' ';
    spin->SetValue(spin->GetValue());  // as an option that is shown again
  };
  const auto type = [&](const std::string& keys) {  // '<' is Backspace
    for (const char key : keys) key == '<' ? PressKey(*spin, vkBack) : TypeText(*spin, std::string(1, key));
    return spin->GetText() + '=' + IntToStr(spin->GetValue());
  };
  form.Show();
  const auto enter = [&] {
    spin->SetFocus();
    PressKey(*spin, vkEnd);
  };
  enter();
  EXPECT_EQ(type("<<"), "=30");
  EXPECT_EQ(type("1"), "1=30") << "on its way";
  EXPECT_EQ(type("5"), "15=15");
  EXPECT_EQ(type("0"), "15=15") << "too large";
  EXPECT_EQ(type("<"), "1=30") << "as before the typing";
  other->SetFocus();
  EXPECT_EQ(spin->GetText(), "30");
  enter();
  EXPECT_EQ(type("<<8<"), "=30");
  EXPECT_EQ(seen, "15 30 8 30 ");

  PressKey(*spin, vkDown);
  EXPECT_EQ(spin->GetValue(), 29);
  EXPECT_EQ(type("12"), "12=12") << "a step selects the number";
  PressKey(*spin, vkReturn);
  EXPECT_EQ(type("<"), "=12");
  PressKey(*spin, vkReturn);
  EXPECT_EQ(spin->GetText(), "12");
  spin->SetValue(50);
  PressKey(*spin, vkEnd);
  EXPECT_EQ(type("<"), "5=5");
  PressKey(*spin, vkUp);
  EXPECT_EQ(spin->GetValue(), 6) << "from what is typed";
  PressKey(*spin, vkBack);
  form.Hide();
  form.Show();
  EXPECT_EQ(spin->GetText(), "6");
  other->SetFocus();
  spin->SetFocus();
  EXPECT_EQ(type("8"), "8=8") << "in place of the old number";
}

TEST(SpinEdit, AKeyThatIsHeldDownStepsOnlyWhileItsWindowHasTheKeyboard) {
  TForm form, other;
  auto* spin = Make<TSpinEdit>(&form, 0, 1000);
  form.Show();
  ProcessEvents();
  spin->OnChange = [&](TObject*) {
    if (spin->GetValue() == 2) Application().Post(&other, [&] { other.Show(); });
  };
  HoldKey(vkUp, 5);
  ASSERT_TRUE(other.IsActive());
  const int left_at = spin->GetValue();
  Wait(600);
  EXPECT_EQ(spin->GetValue(), left_at);
}

TEST(SpinEdit, KeepsWithinItsLimits) {
  TForm form;
  auto* spin = Make<TSpinEdit>(&form, 5, 50, 7);
  for (const bool shown : {false, true}) {
    form.SetVisible(shown);
    spin->SetRange(5, 50);
    spin->SetValue(99);
    EXPECT_EQ(spin->GetText(), "50");
    spin->SetRange(2, 9);
    EXPECT_EQ(spin->GetText(), "9");
    spin->SetRange(0, 0);
    spin->SetValue(-1000);
    EXPECT_EQ(spin->GetValue(), -1000);
  }
  spin->SetRange(2, 9);
  spin->Wrap = true;
  PressKey(*spin, vkDown);
  EXPECT_EQ(spin->GetValue(), 9);
}

TEST(ComboBox, TheChosenItemStaysWhileOthersComeAndGo) {
  TForm form;
  auto* combo = Make<TComboBox>(&form);
  for (const char* text : {"b", "d", "f"}) combo->Items().Add(text);
  combo->SetItemIndex(1);
  combo->Items().Delete(0);
  EXPECT_EQ(combo->GetText(), "d");
  combo->Items().Insert(0, "a");
  EXPECT_EQ(combo->GetText(), "d");
  combo->Items().Delete(1);
  EXPECT_EQ(combo->GetItemIndex(), -1);
  combo->SetText("f");
  EXPECT_EQ(combo->GetItemIndex(), 1);
  combo->Items().Insert(0, "g");
  combo->Items().SetSorted(true);
  EXPECT_EQ(combo->GetText(), "f");
  combo->Items().Clear();
  combo->Items().Add("f");
  EXPECT_EQ(combo->GetItemIndex(), -1);
}

TEST(ComboBox, FindsWhatIsTyped) {
  TForm form;
  auto* combo = Make<TComboBox>(&form);
  for (const char* text : {" 9", " 12", " 20", " 24", "Other"}) combo->Items().Add(text);
  form.Show();
  TypeText(*combo, "24");
  EXPECT_EQ(combo->GetText(), " 24");
  Wait(600);
  TypeText(*combo, "o");
  EXPECT_EQ(combo->GetText(), "Other");
}

TEST(ComboBox, ADoubleClickLeavesItsListOpen) {
  TForm form;
  auto* combo = Make<TComboBox>(&form);
  combo->Items().Add("a");
  form.Show();
  ClickFast(*combo, 2);
  EXPECT_TRUE(combo->GetDroppedDown());
  combo->SetDroppedDown(false);
}

TEST(ComboBox, ALongListIsDrawnNotCopied) {
  TForm form;
  auto* combo = Make<TComboBox>(&form);
  combo->Items().BeginUpdate();
  for (int i = 0; i < 200000; ++i) combo->Items().Add("word " + std::to_string(i));
  combo->Items().EndUpdate();
  form.Show();
  combo->SetDroppedDown(true);
  ProcessEvents();
  EXPECT_TRUE(combo->GetDroppedDown());
  combo->SetDroppedDown(false);
  EXPECT_FALSE(combo->GetDroppedDown());
  combo->SetItemIndex(199999);
  PressKey(*combo, vkUp);
  EXPECT_EQ(combo->GetText(), "word 199998");
}

}  // namespace
