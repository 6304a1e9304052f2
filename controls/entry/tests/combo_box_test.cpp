#include "controls/entry/ovc_combo_box.h"

#include <gtest/gtest.h>

#include "controls/entry/entry_errors.h"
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

TEST(OvcComboBox, ItsListGetsItsUsualWidthBack) {
  struct Box : TOvcComboBox {
    using TOvcComboBox::TOvcComboBox;
    bool DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override {
      width = rect.Width();
      return TOvcComboBox::DrawItem(canvas, index, rect, selected);
    }
    int width = 0;
  };
  TForm form;
  new TOvcController(&form);
  auto* combo = Make<Box>(&form);
  combo->SetBounds(0, 0, 100, 24);
  combo->Items().Add("Apple");
  form.Show();
  std::vector<int> widths;
  for (const int width : {-1, 300, -1}) {
    combo->SetDroppedWidth(width);
    combo->SetDroppedDown(true);
    Wait(50);
    widths.push_back(combo->width);
    combo->SetDroppedDown(false);
  }
  EXPECT_GT(widths[1], 250);
  EXPECT_LT(widths[0], 120);
  EXPECT_EQ(widths[2], widths[0]);
}

TEST(OvcComboBox, TakesNoMoreThanItsMaxLength) {
  ComboWindow w(ocsDropDown);
  w.combo->MaxLength = 5;
  w.Show();
  TypeText(*w.combo, "uvwxyz");
  EXPECT_EQ(w.combo->GetText(), "uvwxy");
}

}  // namespace
