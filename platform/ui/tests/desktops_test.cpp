// What must not depend on the desktop that the program runs on.
#include <gtest/gtest.h>

#include "platform/ui/dialogs.h"
#include "platform/ui/quick_hand.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"
#include "platform/ui/testing_toolkit.h"

namespace quillbox {
namespace {

TEST(Desktops, EnterGivesTheSameAnswerInEveryOrderOfButtons) {
  SetMessageHandler({});
  const testing::GnomeButtonOrder order;
  const std::pair<unsigned, int> questions[] = {
      {mbYesNo, mrYes}, {mbYes | mbNo | mbCancel, mrYes}, {mbOK | mbCancel, mrOk}, {mbYesNo | mbNoIsDefault, mrNo}};
  for (const auto& [buttons, answer] : questions) {
    Application().Post(nullptr, [] {
      testing::QuickHand hand(600);
      hand.Press(vkReturn);
      hand.Play();
    });
    EXPECT_EQ(MessageDlg("Go on?", mtConfirmation, buttons), answer) << buttons;
  }
}

struct Dialog : TForm {
  bool waits = true;
  bool IsAsking() const override { return !waits; }
};

TEST(Desktops, SheComesBackToTheDialogThatSheHasLeftUnlessSheClicksBehindItOrItDoesNotWait) {
  TForm text;
  Dialog dialog;
  auto* edit = Make<TEdit>(&text);
  dialog.SetBorderStyle(bsDialog);
  text.Show();
  testing::ProcessEvents();
  for (const auto& [waits, clicks] : {std::pair(true, false), {true, true}, {false, false}}) {
    dialog.waits = waits;
    dialog.Show();
    testing::Wait(500);
    testing::ComeBackTo(text);
    testing::ProcessEvents();
    ASSERT_TRUE(text.IsActive());
    if (clicks) testing::Click(*edit);
    testing::Wait(200);
    EXPECT_EQ(dialog.IsActive(), waits && !clicks);
  }
}

TEST(Desktops, AWindowThatClosesLeavesTheKeyboardToTheOneThatItBelongsTo) {
  TForm text, dialog, looked_at;
  dialog.SetBorderStyle(bsDialog);
  for (TForm* form : {&text, &dialog, &looked_at, &dialog}) {
    form->Show();
    testing::ProcessEvents();
  }
  dialog.Close();
  testing::ProcessEvents();
  EXPECT_TRUE(text.IsActive());
}

}  // namespace
}  // namespace quillbox
