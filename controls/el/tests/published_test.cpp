#include <gtest/gtest.h>

#include "controls/el/boxes/panel.h"
#include "controls/el/buttons/popup_button.h"
#include "controls/el/classes.h"
#include "controls/el/menus/menus.h"
#include "controls/el/store/property_store.h"
#include "platform/base/filer.h"
#include "platform/ui/testing.h"

namespace quillbox::el {
namespace {

TEST(ElPublished, WhatCanBeSetComesBackFromAStream) {
  RegisterElClasses();
  testing::StreamCheck check = testing::StreamCheckOfControls();
  check.exceptions = {{"TElColorCombo.Text", "is the name of SelectedColor"},
                      {"TElColorCombo.Caption", "is the same"}};
  EXPECT_EQ(check.Run(), "");
}

TEST(ElPublished, WhatStandsOnAPanelComesBackWithTheForm) {
  RegisterElClasses();
  TForm form, copy;
  TElPanel* panel = Make<TElPanel>(&form);
  panel->SetName("Panel");
  Make<TElPopupButton>(panel)->SetName("Button");
  auto* of_panel = new TElPopupButton(panel);  // its name may be there twice
  of_panel->SetName("Button");
  of_panel->SetParent(panel);
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(form);
  stream.SetPosition(0);
  TReader(stream).ReadRootComponent(&copy);
  const auto* button = dynamic_cast<TElPopupButton*>(copy.FindComponent("Button"));
  ASSERT_TRUE(button);
  EXPECT_EQ(button->GetParent(), copy.FindComponent("Panel"));
  EXPECT_EQ(button->GetParent()->ControlCount(), 2);
}

TEST(ElPublished, AMenuComesBackWithItsItems) {
  RegisterElClasses();
  TForm form;
  TElPopupMenu menu(&form), copy(&form);
  TElMenuItem* item = menu.Items().Add("&File")->Add("&Save");
  item->ShortCut = "Ctrl+S";
  item->SetBreak(mbBarBreak);
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(menu);
  stream.SetPosition(0);
  TReader(stream).ReadRootComponent(&copy);
  EXPECT_EQ(copy.Items().Items(0)->Items(0)->ShortCut, "Ctrl+S");
  EXPECT_EQ(copy.Items().Items(0)->Items(0)->GetBreak(), mbBarBreak);
}

TEST(ElPublished, TheStoreKeepsNestedAndNamedProperties) {
  TForm form;
  TElIniFile store;
  const auto copy = [&store](TPersistent& from, TPersistent& to) {
    store.LoadFromBytes("");
    SaveObjectProperties(from, store);
    LoadObjectProperties(to, store);
  };
  TElPanel *panel = new TElPanel(&form), *other_panel = new TElPanel(&form);
  panel->SetLeftGrabHandle({true, false, 5, ghkMove});
  copy(*panel, *other_panel);
  EXPECT_EQ(other_panel->GetLeftGrabHandle(), panel->GetLeftGrabHandle());

  TElPopupButton *button = new TElPopupButton(&form), *other_button = new TElPopupButton(&form);
  button->PopupPlace = ppTop;
  button->SetLinkStyle(fsBold);
  copy(*button, *other_button);
  EXPECT_EQ(other_button->PopupPlace, ppTop);
  EXPECT_EQ(other_button->GetLinkStyle(), fsBold);
  store.WriteInteger("", "LinkStyle", 999);  // no such styles
  LoadObjectProperties(*other_button, store);
  EXPECT_EQ(other_button->GetLinkStyle(), fsBold);
}

}  // namespace
}  // namespace quillbox::el
