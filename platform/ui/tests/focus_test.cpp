#include <gtest/gtest.h>

#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

struct Dialog : TForm {
  std::string log;
  TEdit* name = nullptr;
  TEdit* age = nullptr;
  TPanel* panel = nullptr;
  TEdit* inner = nullptr;
  TButton* ok = nullptr;
  TButton* other = nullptr;
  TButton* cancel = nullptr;

  Dialog() {
    auto* column = Make<TColumn>(this);
    auto* label = Make<TLabel>(column, "&Name");
    name = Make<TEdit>(column);
    label->FocusControl = name;
    age = Make<TEdit>(column);
    panel = Make<TPanel>(column);
    inner = Make<TEdit>(panel);
    inner->SetAlign(alTop);
    ok = Make<TButton>(column, "OK");
    ok->SetDefault(true);
    other = Make<TButton>(column, "&Other");
    cancel = Make<TButton>(column, "Cancel");
    cancel->Cancel = true;
    Follow(name, "name");
    Follow(age, "age");
    Follow(panel, "panel");
    Follow(inner, "inner");
    for (auto [button, what] : {std::pair{ok, "ok"}, {other, "other"}, {cancel, "cancel"}})
      button->OnClick = [this, what = std::string(what)](TObject*) { log += "press " + what + " "; };
  }
  void Follow(TWinControl* control, const std::string& what) {
    control->OnEnter = [this, what](TObject*) { log += "+" + what + " "; };
    control->OnExit = [this, what](TObject*) { log += "-" + what + " "; };
  }
  std::string Take() { return std::exchange(log, {}); }
};

TEST(Focus, HoldersAreEnteredAndLeftWithTheirContent) {
  Dialog d;
  d.Show();
  EXPECT_EQ(d.Take(), "+name ");
  PressKey(vkTab);
  EXPECT_EQ(d.Take(), "-name +age ");
  PressKey(vkTab);
  EXPECT_EQ(d.Take(), "-age +panel +inner ");
  PressKey(vkTab);
  EXPECT_EQ(d.Take(), "-inner -panel ");
  EXPECT_TRUE(d.ok->Focused());
  PressKey(vkTab, {.shift = true});
  EXPECT_EQ(d.Take(), "+panel +inner ");
  Click(*d.age);
  EXPECT_EQ(d.Take(), "-inner -panel +age ");
  PressKey('N', {.alt = true});
  EXPECT_EQ(d.Take(), "-age +name ");
  EXPECT_EQ(d.GetActiveControl(), d.name);
  EXPECT_EQ(d.age->GetText(), "");  // the letter was no text
}

TEST(Focus, AControlMayRefuseToBeLeft) {
  Dialog d;
  std::string shown;
  Application().OnException = [&](TObject*, const std::exception& error) { shown = error.what(); };
  d.age->OnExit = [](TObject* sender) {
    if (static_cast<TEdit*>(sender)->GetText() != "30") throw EConvertError("not a number");
  };
  d.Show();
  d.age->SetFocus();
  d.Take();

  PressKey(vkTab);
  EXPECT_TRUE(d.age->Focused());
  EXPECT_EQ(std::exchange(shown, ""), "not a number");
  Click(*d.ok);  // neither the focus nor the press gets through
  EXPECT_TRUE(d.age->Focused());
  EXPECT_EQ(std::exchange(shown, ""), "not a number");
  EXPECT_THROW(d.name->SetFocus(), EConvertError);
  EXPECT_TRUE(d.age->Focused());
  EXPECT_EQ(d.Take(), "");

  d.age->SetText("30");
  Click(*d.ok);
  EXPECT_EQ(d.Take(), "press ok +age ");
  Application().OnException = nullptr;
}

TEST(Focus, EnterEscapeAndLettersFindTheirButton) {
  Dialog d;
  d.Show();
  d.Take();
  const auto after = [&](int key, TShiftState shift = {}) {
    PressKey(key, shift);
    return d.Take();
  };
  EXPECT_EQ(after(vkReturn), "press ok ");
  EXPECT_EQ(after(vkEscape), "press cancel ");
  EXPECT_EQ(after('O', {.alt = true}), "press other ");
  d.other->SetFocus();
  d.Take();
  EXPECT_EQ(after(vkReturn), "press other ");
  EXPECT_EQ(after(vkSpace), "press other ");
  d.ok->SetEnabled(false);
  d.name->SetFocus();
  d.Take();
  EXPECT_EQ(after(vkReturn), "");
}

TEST(Focus, AMemoKeepsEnterWhileItCanBeWrittenIn) {
  Dialog d;
  auto* memo = Make<TMemo>(d.panel);
  memo->SetAlign(alClient);
  d.Show();
  memo->SetFocus();
  d.Take();
  TypeText(*memo, "a");
  PressKey(vkReturn);
  TypeText(*memo, "b");
  EXPECT_EQ(memo->GetText(), "a\r\nb");
  EXPECT_EQ(d.Take(), "");
  memo->SetReadOnly(true);
  PressKey(vkReturn);
  EXPECT_EQ(d.Take(), "press ok ");
  PressKey(vkEscape);
  EXPECT_EQ(d.Take(), "press cancel ");
}

TEST(Focus, HiddenAndDisabledControlsCannotTakeIt) {
  Dialog d;
  EXPECT_THROW(d.name->SetFocus(), EInvalidOperation);
  EXPECT_FALSE(d.name->FocusIfPossible());
  d.SetActiveControl(d.age);
  d.Show();
  EXPECT_TRUE(d.age->Focused());
  d.panel->SetEnabled(false);
  EXPECT_THROW(d.inner->SetFocus(), EInvalidOperation);
  PressKey(vkTab);
  EXPECT_TRUE(d.ok->Focused());
}

TEST(Focus, TheKeyboardGoesOnWhenItsControlIsGone) {
  Dialog d;
  d.Show();
  d.age->SetFocus();
  d.age->SetEnabled(false);
  d.age->SetEnabled(true);  // a moment's rest moves nothing
  ProcessEvents();
  EXPECT_TRUE(d.age->Focused());
  PressKey('A');
  EXPECT_EQ(d.age->GetText(), "a");
  d.age->SetEnabled(false);
  ProcessEvents();
  EXPECT_TRUE(d.inner->Focused());
  d.panel->Hide();
  ProcessEvents();
  EXPECT_TRUE(d.name->Focused());  // a button would wait for the next blank
  d.age->SetEnabled(true);
  ProcessEvents();
  EXPECT_TRUE(d.age->Focused());  // she was working there
  d.age->Free();
  ProcessEvents();
  EXPECT_TRUE(d.name->Focused());
}

TEST(Focus, AClickOnAButtonBorrowsTheKeyboard) {
  Dialog d;
  d.Show();
  d.age->SetFocus();
  Click(*d.other);
  EXPECT_TRUE(d.age->Focused());
  d.other->OnClick = [&](TObject*) { d.name->SetFocus(); };
  Click(*d.other);
  EXPECT_TRUE(d.name->Focused());

  d.other->SetFocus();  // reached by keys, it stays there until it is switched off
  d.other->OnClick = nullptr;
  PressKey(vkSpace);
  EXPECT_TRUE(d.other->Focused());
  d.other->SetEnabled(false);
  ProcessEvents();
  EXPECT_TRUE(d.name->Focused());

  d.cancel->SetFocus();
  d.Hide();
  d.Show();
  EXPECT_TRUE(d.name->Focused());
}

}  // namespace
