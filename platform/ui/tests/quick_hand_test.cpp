#include "platform/ui/quick_hand.h"

#include <gtest/gtest.h>

#include "platform/ui/dialogs.h"
#include "platform/ui/layout.h"
#include "platform/ui/menus.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"
#include "platform/ui/testing_toolkit.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

struct Window : TForm {
  TEdit* edit;
  TMemo* memo;
  TListBox* list;
  TButton* remove;
  TButton* zoom;
  int removed = 0, zoomed = 0, opened = 0, keys = 0;

  Window() {
    auto* column = Make<TColumn>(this);
    edit = Make<TEdit>(column);
    memo = Make<TMemo>(column);
    list = Make<TListBox>(column);
    for (const char* item : {"a", "b", "c", "d", "e"}) list->Items().Add(item);
    list->OnDblClick = [this](TObject*) { ++opened; };
    list->OnKeyDown = [this](TObject*, int&, TShiftState) { ++keys; };
    remove = Make<TButton>(column, "&Remove");
    remove->SetDefault(true);
    remove->OnClick = [this](TObject*) { ++removed; };
    zoom = Make<TButton>(column, "Zoom");
    zoom->SetStepping(true);
    zoom->OnClick = [this](TObject*) { ++zoomed; };
    Show();
    ProcessEvents();
  }
};

TEST(QuickHand, ADoubleClickIsOneCommand) {
  Window w;
  ClickFast(*w.remove, 2);
  EXPECT_EQ(w.removed, 1);
  for (const int pace : {50, 150, 250, 350, 500, 1000}) {
    QuickHand hand(pace);
    hand.Click(*w.zoom, 6);
    hand.Play();
    EXPECT_EQ(std::exchange(w.zoomed, 0), 6) << pace;
  }
  w.list->SetItemIndex(0);
  ClickFast(*w.list, 2);
  EXPECT_EQ(w.opened, 1);
  ClickFast(*w.remove, 1);
  ClickFast(*w.zoom, 1);
  EXPECT_EQ(w.removed, 2);
  EXPECT_EQ(w.zoomed, 1);

  // The first click closes the window in front.
  TForm above;
  above.SetBounds(w.GetLeft(), w.GetTop(), w.GetWidth(), w.GetHeight());
  auto* close = Make<TButton>(&above, "Close");
  close->SetAlign(alClient);
  close->OnClick = [&](TObject*) { above.Close(); };
  above.Show();
  ProcessEvents();
  w.remove->SetAlign(alNone);
  w.remove->SetParent(&w);
  w.remove->SetBounds(0, 0, w.GetWidth(), w.GetHeight());
  w.remove->SetText("");  // would take any press
  ClickFast(*close, 2);
  EXPECT_FALSE(above.GetVisible());
  EXPECT_EQ(w.removed, 2);
  ClickFast(*w.remove, 1);
  EXPECT_EQ(w.removed, 3);
}

TEST(QuickHand, APressIsNotForAButtonThatHasJustComeUnderThePointer) {
  TForm form;
  TButton stop(&form, "Stop"), go_on(&form, "Go on");
  int pressed = 0;
  go_on.OnClick = [&](TObject*) { ++pressed; };
  for (TButton* button : {&stop, &go_on}) {
    button->SetParent(&form);
    button->SetBounds(0, 0, 90, 40);
  }
  go_on.Hide();
  form.Show();
  QuickHand hand(200);
  hand.Rest(1000);
  hand.Click(stop, 0);
  hand.Rest(1000);
  hand.Play();
  stop.Hide();  // the work has ended by itself
  go_on.Show();
  for (const int expected : {0, 1}) {
    hand.Click(go_on);
    hand.Play();
    EXPECT_EQ(pressed, expected);
    hand.Rest(1000);
  }
}

TEST(QuickHand, APressAtAnotherPlaceIsForWhatHasJustCome) {
  TForm form, above;
  auto* turn = Make<TButton>(&form, "Next page");
  auto* go = Make<TButton>(&form, "Go");
  auto* close = Make<TButton>(&above, "Close");
  int pressed = 0;
  form.SetBounds(0, 0, 400, 200);
  turn->SetBounds(0, 0, 90, 40);
  turn->OnClick = [&](TObject*) { go->Show(); };
  go->SetBounds(200, 0, 90, 40);
  go->OnClick = [&](TObject*) { ++pressed, above.Show(); };
  go->Hide();
  above.SetBounds(0, 300, 99, 99);
  close->OnClick = [&](TObject*) { above.Close(), go->Hide(); };
  form.Show();
  QuickHand hand(250);
  hand.Rest(1000);
  for (TButton* button : {turn, go, close, turn, go}) hand.Click(*button);
  hand.Play();
  EXPECT_EQ(pressed, 2);
}

TEST(QuickHand, APressThatWasOnItsWayIsNotForAButtonThatCanBePressedSinceUnlessHerLetterHasEnabledIt) {
  Window w;
  w.edit->OnChange = [&](TObject*) { w.zoom->SetEnabled(true); };
  for (const bool types : {false, true}) {
    w.zoom->SetEnabled(false);
    w.edit->SetFocus();
    QuickHand hand(50);
    hand.Rest(1000);
    hand.Click(*w.zoom, 0);
    if (types) hand.Type("x");
    hand.Play();
    w.zoom->SetEnabled(true);
    hand.Click(*w.zoom);
    hand.Play();
    EXPECT_EQ(w.zoomed, types);
  }
}

TEST(QuickHand, TheSecondPressIsNotForTheWindowBehindTheOneThatTheFirstHasOpened) {
  TForm form, beside;
  auto* open = Make<TButton>(&form, "Open");
  open->SetBounds(0, 0, 90, 40);
  int presses = 0;
  form.OnMouseDown = [&](TObject*, TMouseButton, TShiftState, int, int) { ++presses; };
  form.Show();
  beside.SetBounds(500, 0, 99, 99);
  open->OnClick = [&](TObject*) { open->SetVisible(false), beside.Show(); };
  ClickFast(*open, 2);
  EXPECT_TRUE(beside.Showing());
  EXPECT_EQ(presses, 0);
  ClickFast(*open, 1);
  EXPECT_EQ(presses, 1);
}

TEST(QuickHand, TheSecondEnterIsNotForAWindowThatTheFirstHasOpenedOrUncovered) {
  TForm form, text;
  auto* open = Make<TButton>(&form, "Open");
  auto* memo = Make<TMemo>(&text);
  open->OnClick = [&](TObject*) { text.Show(), memo->SetFocus(); };
  form.Show();
  ProcessEvents();
  open->SetFocus();
  HoldKey(vkReturn, 0);
  ASSERT_TRUE(memo->Focused());
  HoldKey(vkReturn, 0);
  EXPECT_EQ(memo->GetText(), "");

  TForm above;
  auto* close = Make<TButton>(&above, "Close");
  close->OnClick = [&](TObject*) { above.Close(); };
  HoldKey(vkHome, 0);
  above.Show();
  ProcessEvents();
  HoldKey(vkReturn, 0);
  ASSERT_FALSE(above.GetVisible());
  text.SetFocus();
  for (int i = 0; i < 3; ++i) HoldKey(vkReturn, 0);
  EXPECT_EQ(memo->GetText(), "");
}

TEST(QuickHand, AHeldKeyWritesAndMovesButGivesNoCommandAgain) {
  Window w;
  w.memo->SetFocus();
  HoldKey('A', 3);
  HoldKey(vkReturn, 1);
  EXPECT_EQ(w.memo->GetText(), "aaaa\r\n\r\n");
  HoldKey(vkBack, 4);
  EXPECT_EQ(w.memo->GetText(), "a");
  w.list->SetFocus();
  w.list->SetItemIndex(0);
  HoldKey(vkDown, 2);
  EXPECT_EQ(w.list->GetItemIndex(), 3);
  w.keys = 0;
  HoldKey(vkDelete, 5);
  EXPECT_EQ(w.keys, 1);
  w.edit->SetFocus();
  HoldKey(vkReturn, 5);
  EXPECT_EQ(w.removed, 1);
  EXPECT_EQ(w.edit->GetText(), "");

  // Nor does it answer the question that it has brought.
  SetMessageHandler({});
  int answer = mrNone;
  w.remove->OnClick = [&](TObject*) { answer = MessageDlg("Remove?", mtConfirmation, mbYes | mbNo | mbCancel); };
  QuickHand hand(1000);
  hand.Hold(vkReturn, 30);
  hand.Press(vkEscape);
  hand.Play();
  EXPECT_EQ(answer, mrCancel);
  w.Show();
  w.edit->SetFocus();
  ProcessEvents();
  answer = mrNone;
  hand.Press(vkReturn);
  hand.Hold('N', 30);
  for (int i = 0; i < 200; ++i) hand.Rest(10);  // a button that a letter presses is seen going down first
  hand.Press(vkEscape);
  hand.Play();
  EXPECT_EQ(answer, mrCancel);

  // Nor does it choose from the menu that it has opened.
  TPopupMenu menu(nullptr);
  int chosen = 0;
  menu.Add("&Remove", [&](TObject*) { ++chosen; });
  w.remove->OnClick = [&](TObject*) { menu.Popup({0, 0}); };
  w.Show();
  w.edit->SetFocus();
  ProcessEvents();
  for (const int key : std::initializer_list<int>{vkReturn, 'R'}) {
    hand.Hold(key, 5, {.alt = key == 'R'});
    hand.Press(vkEscape);
    hand.Play();
    EXPECT_EQ(chosen, 0);
  }

  // An arrow that is still down when its question comes has not gone to the first button.
  answer = mrNone;
  w.list->OnKeyDown = [&](TObject*, int& key, TShiftState) {
    if (std::exchange(key, 0) == vkDown) answer = MessageDlg("Leave?", mtConfirmation, mbYes | mbNo | mbCancel);
  };
  w.Show();
  w.list->SetFocus();
  ProcessEvents();
  for (const int key : {vkDown, vkSpace, vkEscape}) {
    hand.Press(key);
    hand.Rest(1000);
  }
  hand.Play();
  EXPECT_EQ(answer, mrCancel);

  // The key that closes a window writes nothing into the next one.
  w.memo->SetFocus();
  TForm above;
  auto* ok = Make<TButton>(&above, "OK");
  ok->OnClick = [&](TObject*) { above.Close(); };
  HoldKey(vkHome, 0);
  above.Show();
  ProcessEvents();
  HoldKey(vkReturn, 5);
  EXPECT_FALSE(above.GetVisible());
  EXPECT_EQ(w.memo->GetText(), "a");
}

// What the question answers to this hand; Escape, much later, is its Cancel.
int AnswerBy(int pace, const std::function<void(QuickHand&)>& plan) {
  QuickHand hand(pace);
  Application().Post(nullptr, [&] {
    plan(hand);
    hand.Rest(2000);
    hand.Press(vkEscape);
    hand.Play();
  });
  return MessageDlg("Save the changes?", mtConfirmation, mbYes | mbNo | mbCancel);
}

TEST(QuickHand, AQuestionTakesTheFirstKeyAfterACommandAndNoText) {
  SetMessageHandler({});
  Window w;
  const auto command = [&] {
    w.Show();
    w.edit->SetFocus();
    ProcessEvents();
    HoldKey(vkPageDown, 0, {.ctrl = true});
  };
  for (const int pace : {50, 150, 250, 350, 500, 1000}) {
    SCOPED_TRACE(pace);
    command();
    EXPECT_EQ(AnswerBy(pace, [](QuickHand& hand) { hand.Press(vkReturn); }), mrYes);
    command();
    EXPECT_EQ(AnswerBy(pace, [](QuickHand& hand) { hand.Type("  ny not now  I write on\n"); }), mrCancel);
    command();
    EXPECT_EQ(AnswerBy(pace, [](QuickHand& hand) { hand.Press(vkTab), hand.Press(vkSpace); }), mrNo);
    command();
    EXPECT_EQ(AnswerBy(pace, [](QuickHand& hand) { hand.Press(vkDown), hand.Rest(1000), hand.Press(vkReturn); }),
              pace < 400 ? mrYes : mrNo);  // soon, it was for the list behind
    command();
    TypeOn("It comes by itself");
    EXPECT_EQ(AnswerBy(pace, [](QuickHand& hand) { hand.Press(vkReturn); }), mrCancel);
    command();
    TypeOn("It is done");
    CloseByTitleBar(w);
    EXPECT_EQ(AnswerBy(pace, [](QuickHand& hand) { hand.Press(vkReturn); }), mrYes);
    command();
    const auto corrects_on = [](QuickHand& hand) {  // and then looks up
      hand.Press(vkRight, {.ctrl = true});
      hand.Type("no");
      hand.Rest(2000);
      hand.Press(vkReturn);
    };
    EXPECT_EQ(AnswerBy(pace, corrects_on), mrYes);
  }
}

TEST(QuickHand, ABlankPressesAButtonThatSheHasGoneTo) {
  TForm form;
  auto* row = Make<TRow>(&form);
  auto* first = Make<TButton>(row, "First");
  auto* second = Make<TButton>(row, "Second");
  int pressed = 0;
  for (TButton* button : {first, second}) button->OnClick = [&](TObject*) { ++pressed; };
  form.Show();
  ProcessEvents();
  ASSERT_TRUE(first->Focused());
  TypeOn("a b ");
  EXPECT_EQ(pressed, 0);
  HoldKey(vkTab, 0);
  TypeOn("  ");
  EXPECT_EQ(pressed, 2);
}

TEST(QuickHand, ADialogThatIsGoneGetsNoMoreKeys) {
  Window w;
  int answers = 0;
  w.remove->OnClick = [&](TObject*) {  // its event goes on, as that of a command does while its window is open
    auto dialog = std::make_unique<TForm>();
    auto* edit = Make<TEdit>(dialog.get());
    edit->OnKeyDown = [&](TObject*, int&, TShiftState) { ++answers; };
    dialog->Show();
    ProcessEvents();
    TypeOn("a");
    SendLetterLater(*edit, 'b');
    dialog.reset();
    TypeOn("c");
  };
  ClickFast(*w.remove, 1);
  EXPECT_EQ(answers, 1);
}

}  // namespace
