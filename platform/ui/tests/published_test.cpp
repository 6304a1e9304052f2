#include <gtest/gtest.h>

#include "platform/base/filer.h"
#include "platform/ui/classes.h"
#include "platform/ui/menus.h"
#include "platform/ui/quick_hand.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"

namespace quillbox {
namespace {

TEST(StandardClasses, WhatCanBeSetComesBackFromAStream) {
  RegisterStandardClasses();
  EXPECT_EQ(testing::StreamCheckOfControls().Run(), "");
}

std::string TabOrderOf(const TForm& form) {
  std::string order;
  TWinControl* at = nullptr;
  for (int i = 0; i < form.ControlCount(); ++i) {
    at = form.FindNextControl(at, true);
    order += at->GetName();
  }
  return order;
}

TEST(StandardClasses, AFormIsReadWithItsTabOrder) {
  RegisterStandardClasses();
  unsigned seed = 7;
  const auto next = [&seed](int count) {
    return static_cast<int>((seed = seed * 1103515245 + 12345) >> 16) % count;
  };
  for (int trial = 0; trial < 50; ++trial) {
    TForm form;
    for (const char* name : {"A", "B", "C", "D", "E"}) Make<TButton>(&form)->SetName(name);
    for (int moves = next(4); moves > 0; --moves)
      static_cast<TWinControl*>(form.Controls(next(5)))->SetTabOrder(next(5));
    TMemoryStream stream;
    TWriter(stream).WriteRootComponent(form);
    stream.SetPosition(0);
    TForm copy;
    TReader(stream).ReadRootComponent(&copy);
    const std::string order = TabOrderOf(form);
    EXPECT_EQ(TabOrderOf(copy), order) << trial;
    // What is read into a form leaves the controls that it has.
    TForm plain;
    TMemoryStream properties;
    TWriter(properties).WriteRootComponent(plain);
    properties.SetPosition(0);
    TReader(properties).ReadRootComponent(&form);
    EXPECT_EQ(TabOrderOf(form), order) << trial;
  }
}

TEST(StandardClasses, AGridIsReadWithoutTheEditorThatItHadOpen) {
  RegisterStandardClasses();
  TForm form;
  auto* grid = new TStringGrid(&form);
  grid->SetParent(&form);
  grid->SetOptions(grid->GetOptions() | goEditing);
  auto* own = new TButton(grid);
  own->SetName("Own");
  own->SetParent(grid);
  form.Show();
  grid->SetEditorMode(true);
  ASSERT_EQ(grid->ControlCount(), 2);
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(form);
  stream.SetPosition(0);
  TForm copy;
  TReader(stream).ReadRootComponent(&copy);
  auto& read = dynamic_cast<TStringGrid&>(*copy.Controls(0));
  ASSERT_EQ(read.ControlCount(), 1);
  EXPECT_EQ(read.Controls(0)->GetName(), "Own");
}

TEST(StandardClasses, TheHintOfTheHighlightedMenuItemStandsInTheApplication) {
  TForm form;
  TButton* button = Make<TButton>(&form, "Menu");
  TPopupMenu menu(&form);
  menu.Add("Open")->Hint = "Opens a file";
  TMenuItem* more = menu.Add("More");
  more->Hint = "Further commands";
  more->Add("Print")->Hint = "Prints the file";
  form.Show();
  button->SetFocus();
  std::string told;
  Application().OnHint = [&](TObject*) { told += Application().GetHint() + "|"; };
  testing::QuickHand hand(200);
  hand.Click(*button);
  for (const int key : {vkDown, vkDown, vkRight, vkLeft, vkEscape}) hand.Press(key);
  button->OnClick = [&](TObject*) { menu.Popup({0, 0}); };
  hand.Play();
  Application().OnHint = {};
  EXPECT_EQ(told, "Opens a file|Further commands|Prints the file|Further commands||");
}

TEST(StandardClasses, TheHintOfTheMenuBarIsGoneWhenNothingIsHighlighted) {
  TForm form;
  TButton* button = Make<TButton>(&form, "Here");
  TMainMenu menu(&form);
  TMenuItem* file = menu.Items().Add("&File");
  file->Hint = "Files";
  file->Add("Open")->Hint = "Opens a file";
  form.SetMenu(&menu);
  form.Show();
  button->SetFocus();
  std::string told;
  Application().OnHint = [&](TObject*) { told += Application().GetHint() + "|"; };
  testing::QuickHand hand(200);
  hand.Press('F', {.alt = true});
  hand.Press(vkEscape);  // the bar has the keyboard now
  hand.Play();
  button->SetFocus();
  testing::ProcessEvents();
  Application().OnHint = {};
  EXPECT_EQ(told, "Files|Opens a file||Files||");
}

}  // namespace
}  // namespace quillbox
