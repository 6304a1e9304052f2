#include "controls/entry/ovc_combo_box.h"

#include <gtest/gtest.h>

#include "controls/entry/entry_classes.h"
#include "controls/entry/entry_errors.h"
#include "controls/entry/knob.h"
#include "platform/base/filer.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

struct ComboWindow : TForm {
  TOvcComboBox* combo;
  int told = 0;
  explicit ComboWindow(TOvcComboStyle style) {
    new TOvcController(this);
    combo = Make<TOvcComboBox>(this, style);
    combo->SetBounds(0, 0, 200, 24);
    for (const char* item : {"Apple", "Berry", "Cherry", "Date"}) combo->Items().Add(item);
    combo->OnSelectionChange = [this](TObject*) { ++told; };
  }
  // With the keys, from the open list.
  void Choose(const std::string& item) {
    combo->SetItemIndex(-1);
    combo->SetDroppedDown(true);
    ProcessEvents();
    int index = combo->RecentCount();
    while (combo->Items()[index] != item) ++index;
    combo->SetItemIndex(index);
    combo->SetDroppedDown(false);
    combo->Click();
    ProcessEvents();
  }
  std::string List() const {
    std::string list;
    for (int i = 0; i < combo->Items().GetCount(); ++i) list += combo->Items()[i][0];
    return list;
  }
};

TEST(OvcComboBox, RepeatsWhatWasChosenLast) {
  ComboWindow w(ocsDropDownList);
  w.Show();
  for (const char* item : {"Apple", "Berry", "Cherry", "Apple"}) w.Choose(item);
  EXPECT_EQ(w.List(), "ACBABCD");
  EXPECT_EQ(w.combo->GetItemIndex(), 3);  // the ordinary one
  w.Choose("Date");
  EXPECT_EQ(w.List(), "DACABCD");
  EXPECT_EQ(w.combo->GetText(), "Date");
  EXPECT_EQ(w.told, 5);

  w.combo->Items().Clear();  // filled anew by the program: nothing of it gets lost
  for (const char* item : {"Apple", "Elder"}) w.combo->Items().Add(item);
  w.Choose("Elder");
  EXPECT_EQ(w.List(), "EDAAE");

  w.combo->SetMRUListCount(0);
  w.Choose("Apple");
  EXPECT_EQ(w.List(), "AE");
  EXPECT_EQ(w.told, 7);
}

TEST(OvcComboBox, CompletesWhatIsTyped) {
  ComboWindow w(ocsDropDown);
  w.combo->SetKeyDelay(0);
  w.Show();
  w.combo->SetFocus();
  const auto type = [&](const std::string& text, int then = 0) {
    w.combo->SetText("");
    TypeText(*w.combo, text);
    if (then) PressKey(*w.combo, then);
    for (int i = 0; i < 10 && w.combo->GetSelLength() == 0; ++i) Wait(20);
  };
  type("ch");
  EXPECT_EQ(w.combo->GetText(), "Cherry");
  EXPECT_EQ(w.combo->GetSelStart(), 2);
  EXPECT_EQ(w.combo->GetSelLength(), 4);
  type("da", vkBack);
  EXPECT_EQ(w.combo->GetText(), "d");
  type("be", vkReturn);
  EXPECT_EQ(w.combo->GetText(), "Berry");
  EXPECT_EQ(w.combo->GetSelLength(), 5);
}

TEST(OvcComboBox, NeedsAController) {
  TForm form;
  Make<TOvcComboBox>(&form);
  EXPECT_THROW(form.HandleNeeded(), ENoControllerAssigned);
}

TEST(OvcComboBox, BordersSwitchTheLook) {
  TOvcComboBox combo(nullptr);
  combo.Borders().LeftBorder().SetEnabled(true);
  EXPECT_TRUE(combo.GetHotTrack());
  EXPECT_FALSE(combo.GetCtl3D());
  combo.Borders().LeftBorder().SetEnabled(false);
  EXPECT_FALSE(combo.GetHotTrack());
  EXPECT_TRUE(combo.GetCtl3D());
}

TEST(OvcComboBox, StaysSortedBelowItsRecentItems) {
  ComboWindow w(ocsDropDownList);
  w.combo->SetSorted(true);
  w.Show();
  w.Choose("Date");
  w.combo->Items().Add("Avocado");
  w.Choose("Cherry");
  EXPECT_EQ(w.List(), "CDAABCD");
  w.combo->SetMRUListCount(0);
  EXPECT_TRUE(w.combo->Items().GetSorted());
}

TEST(EntryControls, KeepTheirItemsAndReferencesInAStream) {
  RegisterEntryClasses();
  RegisterClass<TLabel>();
  TForm form, copy;
  for (TForm* each : {&form, &copy}) (new TOvcController(each))->SetName("Controller");
  auto* combo = Make<TOvcComboBox>(&form);
  combo->SetName("Words");
  combo->SetController(LocateFormController(&form));
  combo->Items().SetCommaText("pear,apple");
  combo->SetSorted(true);
  combo->SetText("pear");
  combo->SetDropDownCount(4);
  combo->MaxLength = 5;
  auto* label = Make<TOvcAttachedLabel>(&form);
  label->SetName("WordsLabel");
  label->SetControl(combo);
  auto* number = Make<TLabel>(&form);
  number->SetName("Number");
  auto* knob = Make<TKnob>(&form);
  knob->SetName("Knob");
  knob->SetPositionLabel(number);

  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(form);
  stream.SetPosition(0);
  TReader(stream).ReadRootComponent(&copy);
  auto& read = dynamic_cast<TOvcComboBox&>(*copy.FindComponent("Words"));
  EXPECT_EQ(read.Items().GetCommaText(), "apple,pear");
  EXPECT_TRUE(read.GetSorted());
  EXPECT_EQ(read.GetText(), "pear");
  EXPECT_EQ(read.GetItemIndex(), 1);
  EXPECT_EQ(read.GetDropDownCount(), 4);
  EXPECT_EQ(read.MaxLength, 5);
  EXPECT_EQ(read.GetController(), copy.FindComponent("Controller"));
  EXPECT_EQ(dynamic_cast<TOvcAttachedLabel&>(*copy.FindComponent("WordsLabel")).GetControl(), &read);
  EXPECT_EQ(dynamic_cast<TKnob&>(*copy.FindComponent("Knob")).GetPositionLabel(), copy.FindComponent("Number"));
  copy.Show();
  read.SetText("");
  TypeText(read, "abcdefg");
  EXPECT_EQ(read.GetText(), "abcde");
}

}  // namespace
