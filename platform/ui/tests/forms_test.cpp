#include <gmock/gmock.h>

#include <cstdio>
#include <cstdlib>

#include "platform/ui/end_signals.h"
#include "platform/ui/layout.h"
#include "platform/ui/menus.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

// Collects what escapes from handlers in place of message boxes.
struct Errors {
  std::vector<std::string> seen;
  Errors() {
    Application().OnException = [this](TObject*, const std::exception& error) { seen.push_back(error.what()); };
  }
  ~Errors() { Application().OnException = nullptr; }
};

TEST(Forms, ADialogThatFollowsAnotherStandsOverTheSameWindow) {
  TForm asking, newer;
  newer.SetBounds(0, 0, 200, 200);
  asking.SetBounds(400, 300, 300, 250);
  for (TForm* form : {&newer, &asking}) {
    form->Show();
    ProcessEvents();
  }
  std::vector<int> places;
  for (int i = 0; i < 2; ++i) {
    TForm dialog;
    dialog.SetClientSize(100, 80);
    dialog.SetPosition(poOwnerFormCenter);
    WhenModal([&](TForm& shown) {
      places.push_back(shown.ClientToScreen({0, 0}).x);
      shown.Close();
    });
    dialog.ShowModal();
  }
  TForm beside;  // one that does not wait for an answer
  beside.SetClientSize(100, 80);
  beside.SetPosition(poOwnerFormCenter);
  beside.Show();
  places.push_back(beside.ClientToScreen({0, 0}).x);
  EXPECT_GT(places.at(0), asking.GetLeft());
  EXPECT_THAT(places, ::testing::Each(places.at(0)));
}

TEST(Forms, ADialogStandsOverTheWindowThatIsComing) {
  TForm active, coming, dialog;
  active.SetBounds(0, 0, 200, 200);
  active.Show();
  ProcessEvents();
  coming.SetBounds(400, 300, 300, 250);
  coming.Show();
  dialog.SetClientSize(100, 80);
  dialog.SetPosition(poOwnerFormCenter);
  dialog.Show();
  EXPECT_GT(dialog.ClientToScreen({0, 0}).x, coming.GetLeft());
}

TEST(Forms, AModalWindowEndsWithTheResultOfItsButton) {
  TForm form;
  auto* row = Make<TButtonRow>(&form);
  TButton* ok = row->AddButton("OK", mrOk);
  row->AddButton("Cancel", mrCancel);
  int shown = 0;
  form.OnShow = [&](TObject*) { ++shown; };

  WhenModal([](TForm& f) { Click(Find<TButton>(f, "OK")); });
  EXPECT_EQ(form.ShowModal(), mrOk);
  EXPECT_FALSE(form.GetVisible());

  WhenModal([](TForm& f) { PressKey(f, vkEscape); });
  EXPECT_EQ(form.ShowModal(), mrCancel);

  WhenModal([](TForm& f) { f.Close(); });
  EXPECT_EQ(form.ShowModal(), mrCancel);
  EXPECT_EQ(shown, 3);

  // The result is set before the handler runs, which may take it back.
  int presses = 0;
  ok->OnClick = [&](TObject*) {
    if (++presses < 3) form.SetModalResult(mrNone);
  };
  WhenModal([&](TForm&) {
    for (int i = 0; i < 3; ++i) Click(*ok);
  });
  EXPECT_EQ(form.ShowModal(), mrOk);
  EXPECT_EQ(presses, 3);
}

TEST(Forms, ClosingCanBeRefused) {
  TForm form;
  int asked = 0;
  form.OnCloseQuery = [&](TObject*, bool& close) { close = ++asked == 3; };
  form.Show();
  form.Close();
  EXPECT_TRUE(form.GetVisible());
  form.Hide();
  WhenModal([](TForm& f) {
    f.SetModalResult(mrOk);
    Application().Post(&f, [&f] { f.SetModalResult(mrYes); });
  });
  EXPECT_EQ(form.ShowModal(), mrYes);
  EXPECT_EQ(asked, 3);
}

TEST(Forms, ClosingCanFreeAWindow) {
  auto* form = new TForm;
  const auto life = form->Life();
  form->OnClose = [](TObject*, TCloseAction& action) { action = caFree; };
  form->Show();
  form->Close();
  EXPECT_FALSE(life.expired());
  ProcessEvents();
  EXPECT_TRUE(life.expired());
}

TEST(Forms, ErrorsInHandlersAreShownAndTheProgramGoesOn) {
  Errors errors;
  TForm form;
  auto* column = Make<TColumn>(&form);
  auto* button = Make<TButton>(column, "b");
  auto* edit = Make<TEdit>(column);
  button->OnClick = [](TObject*) { throw Exception("click"); };
  edit->OnChange = [](TObject*) { throw Exception("change"); };
  form.OnResize = [](TObject*) { throw Exception("resize"); };
  EXPECT_THROW(form.SetClientSize(300, 200), Exception);  // called by the program: it hears of it itself
  form.Show();
  Click(*button);
  TypeText(*edit, "x");
  EXPECT_THROW(edit->SetText("y"), Exception);
  Application().Post(&form, [] { throw EAbort(); });  // silent
  Application().Post(&form, [] { throw Exception("posted"); });
  ProcessEvents();
  EXPECT_EQ(errors.seen, (std::vector<std::string>{"click", "change", "posted"}));
  form.OnResize = nullptr;

  form.Hide();
  form.OnShow = [](TObject*) { throw Exception("show"); };
  EXPECT_THROW(form.ShowModal(), Exception);
  EXPECT_FALSE(form.GetVisible());
  EXPECT_FALSE(form.IsModal());
}

// Whatever a control tells, its handler may free the control, its holder or the window.
TEST(Forms, ControlsMayDieInsideTheirOwnEvents) {
  struct Parts {
    TForm* form;
    TColumn* column;
    TButton* button;
    TCheckBox* check;
    TRadioButton* radio;
    TEdit* edit;
    TMemo* memo;
    TSpinEdit* spin;
    TComboBox* combo;
    TPageControl* pages;
    TCustomControl* own;
  };
  struct Case {
    const char* name;
    std::function<void(Parts&, std::function<void()>)> arm;
    std::function<void(Parts&)> act;
  };
  const Case cases[] = {
      {"button click", [](Parts& p, auto die) { p.button->OnClick = [=](TObject*) { die(); }; },
       [](Parts& p) { Click(*p.button); }},
      {"mouse down",
       [](Parts& p, auto die) {
         p.own->OnMouseDown = [=](TObject*, TMouseButton, TShiftState, int, int) { die(); };
       },
       [](Parts& p) { Click(*p.own, 5, 5); }},
      {"double click", [](Parts& p, auto die) { p.own->OnDblClick = [=](TObject*) { die(); }; },
       [](Parts& p) { DoubleClick(*p.own, 5, 5); }},
      {"enter", [](Parts& p, auto die) { p.own->OnEnter = [=](TObject*) { die(); }; },
       [](Parts& p) { Click(*p.own, 5, 5); }},
      {"exit", [](Parts& p, auto die) { p.edit->OnExit = [=](TObject*) { die(); }; },
       [](Parts& p) {
         p.edit->SetFocus();
         PressKey(vkTab);
       }},
      {"check", [](Parts& p, auto die) { p.check->OnClick = [=](TObject*) { die(); }; },
       [](Parts& p) { Click(*p.check, 8, 8); }},
      {"radio", [](Parts& p, auto die) { p.radio->OnClick = [=](TObject*) { die(); }; },
       [](Parts& p) { Click(*p.radio, 8, 8); }},
      {"edit change", [](Parts& p, auto die) { p.edit->OnChange = [=](TObject*) { die(); }; },
       [](Parts& p) { TypeText(*p.edit, "abc"); }},
      {"key press", [](Parts& p, auto die) { p.edit->OnKeyPress = [=](TObject*, char&) { die(); }; },
       [](Parts& p) { TypeText(*p.edit, "abc"); }},
      {"memo change", [](Parts& p, auto die) { p.memo->OnChange = [=](TObject*) { die(); }; },
       [](Parts& p) { TypeText(*p.memo, "abc"); }},
      {"spin change", [](Parts& p, auto die) { p.spin->OnChange = [=](TObject*) { die(); }; },
       [](Parts& p) { PressKey(*p.spin, vkUp); }},
      {"combo change", [](Parts& p, auto die) { p.combo->OnChange = [=](TObject*) { die(); }; },
       [](Parts& p) { PressKey(*p.combo, vkDown); }},
      {"combo opens", [](Parts& p, auto die) { p.combo->OnDropDown = [=](TObject*) { die(); }; },
       [](Parts& p) { Click(*p.combo); }},
      {"page change", [](Parts& p, auto die) { p.pages->OnChange = [=](TObject*) { die(); }; },
       [](Parts& p) { PressKey(*p.pages, vkRight); }},
      {"resize", [](Parts& p, auto die) { p.own->OnResize = [=](TObject*) { die(); }; },
       [](Parts& p) { p.form->SetClientSize(700, 700); }},
  };
  enum { Itself, Holder, Window };
  Errors errors;
  for (const int victim : {Itself, Holder, Window}) {
    for (const Case& test : cases) {
      SCOPED_TRACE(std::string(test.name) + " frees " + std::to_string(victim));
      Parts p{};
      p.form = new TForm;
      p.column = Make<TColumn>(p.form);
      p.button = Make<TButton>(p.column, "button");
      p.check = Make<TCheckBox>(p.column, "check");
      p.radio = Make<TRadioButton>(p.column, "radio");
      p.edit = Make<TEdit>(p.column);
      p.memo = Make<TMemo>(p.column);
      p.spin = Make<TSpinEdit>(p.column, 0, 9);
      p.combo = Make<TComboBox>(p.column);
      p.combo->Items().Add("x");
      p.pages = Make<TPageControl>(p.column);
      p.pages->AddPage("1");
      p.pages->AddPage("2");
      p.own = Make<TCustomControl>(p.column);
      p.own->SetTabStop(true);
      p.own->SetMinSize(20, 20);
      p.form->Show();
      const auto life = p.form->Life();
      int deaths = 0;
      TWinControl* dying = nullptr;
      test.arm(p, [&] {
        if (deaths++) return;
        const std::string name = test.name;
        dying = victim == Window               ? static_cast<TWinControl*>(p.form)
                : victim == Holder             ? static_cast<TWinControl*>(p.column)
                : name == "button click"       ? p.button
                : name == "check"              ? p.check
                : name == "radio"              ? p.radio
                : name == "memo change"        ? p.memo
                : name == "spin change"        ? p.spin
                : name.substr(0, 5) == "combo" ? p.combo
                : name == "page change"        ? p.pages
                : name == "edit change" || name == "key press" || name == "exit" ? static_cast<TWinControl*>(p.edit)
                                                                                 : p.own;
        dying->Free();
      });
      test.act(p);
      ProcessEvents();
      EXPECT_GT(deaths, 0);
      EXPECT_EQ(life.expired(), victim == Window);
      if (!life.expired()) p.form->Free();
      ProcessEvents();
    }
  }
  EXPECT_TRUE(errors.seen.empty()) << errors.seen.front();
}

TEST(Application, SaysWhenThereIsNoDisplay) {
  const char* names[] = {"QT_QPA_PLATFORM", "DISPLAY", "WAYLAND_DISPLAY"};
  std::vector<std::string> old;
  for (const char* name : names) old.push_back(getenv(name) ? getenv(name) : "");
  struct Case {
    const char* values[3];
    const char* part;  // of the message; null: there is one
  };
  const Case cases[] = {{{"offscreen", "", ""}, nullptr},
                        {{"", "", ""}, "ssh -X"},
                        {{"", ":4711", ""}, "\":4711\" does not answer"},
                        {{"xcb", ":4711", ""}, "does not answer"},
                        {{"", "", "/nowhere/wayland-0"}, "does not answer"}};
  for (const Case& test : cases) {
    for (int i = 0; i < 3; ++i) setenv(names[i], test.values[i], 1);
    std::string why;
    EXPECT_EQ(TApplication::DisplayAvailable(why), test.part == nullptr);
    if (test.part) {
      EXPECT_NE(why.find(test.part), std::string::npos) << why;
    }
  }
  for (int i = 0; i < 3; ++i) old[i].empty() ? unsetenv(names[i]) : setenv(names[i], old[i].c_str(), 1);
}

TEST(Forms, PostedWorkIsDroppedWithItsReceiver) {
  std::string log;
  auto* gone = new TComponent;
  TComponent stays;
  Application().Post(gone, [&] { log += "gone "; });
  Application().Post(&stays, [&] { log += "stays "; });
  gone->Free();
  ProcessEvents();
  EXPECT_EQ(log, "stays ");
}

TEST(Forms, OnePassRunsAtATime) {
  EXPECT_FALSE(RunningPass::Active());
  {
    RunningPass pass;
    EXPECT_TRUE(pass);
    const RunningPass second;
    EXPECT_FALSE(second);
    EXPECT_TRUE(RunningPass::Active());
  }
  EXPECT_FALSE(RunningPass::Active());
}

TEST(Forms, MenuKeysWorkThroughTheMenusThatHoldThem) {
  TForm form;
  auto* menu = new TMainMenu(&form);
  TMenuItem* file = menu->Items().Add("&File");
  std::string log;
  TMenuItem* save = file->Add("&Save", [&](TObject*) { log += "save "; });
  save->ShortCut = "Ctrl+S";
  file->Add("Close", [&](TObject*) { log += "close "; })->ShortCut = "Shift+F4";
  bool can_save = false;
  file->OnClick = [&](TObject*) { save->Enabled = can_save; };
  auto* edit = Make<TEdit>(&form);
  form.SetMenu(menu);
  form.Show();
  EXPECT_LT(form.ClientHeight(), form.GetHeight());
  PressKey(*edit, 'S', {.ctrl = true});
  EXPECT_EQ(log, "");
  can_save = true;
  PressKey(*edit, 'S', {.ctrl = true});
  PressKey(*edit, vkF4);
  PressKey(*edit, vkF4, {.shift = true});
  EXPECT_EQ(log, "save close ");
}

struct WorkOfTheSession {
  ~WorkOfTheSession() { std::fputs(" Gone.", stderr); }
};

// The toolkit does not come back from its event loop then, but leaves by exit().
TEST(Ending, WorkIsKeptAlsoWhenTheDisplayGoesAway) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT(
      {
        CatchEndSignals();
        WhenAskedToEnd([] { std::fputs("Kept.", stderr); });
        static const WorkOfTheSession made_later;
        std::exit(1);
      },
      ::testing::ExitedWithCode(1), "Kept[.] Gone[.]");
}

TEST(Forms, AWindowLargerThanTheScreenScrolls) {
  TForm form;
  auto* column = Make<TColumn>(&form);
  auto* first = Make<TEdit>(column);
  for (int i = 0; i < 50; ++i) Make<TEdit>(column);
  int pressed = 0;
  auto* last = Make<TButton>(column, "Last");
  last->OnClick = [&](TObject*) { ++pressed; };
  form.Show();
  ProcessEvents();
  ASSERT_LE(form.GetHeight(), Screen().WorkArea().Height());
  const auto seen = [&](const TControl& control) {
    const int top = control.ClientOrigin().y - form.ClientOrigin().y;
    return top >= 0 && top + control.GetHeight() <= form.ClientRect().Height();
  };
  EXPECT_FALSE(seen(*last));
  PressKey(vkTab, {.shift = true});
  EXPECT_TRUE(seen(*last));
  Click(*last);
  EXPECT_EQ(pressed, 1);
  EXPECT_TRUE(seen(*last));  // though the keyboard is back in the first one
  TypeText(*first, "a");
  EXPECT_TRUE(seen(*first));
  Wheel(*first, 5, 5, -120 * 100);
  EXPECT_TRUE(seen(*last));
}

}  // namespace
