#include <gtest/gtest.h>

#include "controls/el/boxes/color_combo.h"
#include "controls/el/boxes/panel.h"
#include "controls/el/boxes/url_label.h"
#include "controls/el/buttons/popup_button.h"
#include "controls/el/classes.h"
#include "controls/el/forms/form_persist.h"
#include "controls/el/menus/menus.h"
#include "platform/base/filer.h"

namespace quillbox::el {
namespace {

template <class T>
T& CopyThroughStream(T& original, TForm& owner) {
  RegisterElClasses();
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(original);
  stream.SetPosition(0);
  return dynamic_cast<T&>(*TReader(stream).ReadRootComponent(nullptr, TComponent::Info(), &owner));
}

TEST(ElPublished, ComponentsComeBackFromAStream) {
  TForm form;
  auto* panel = new TElPanel(&form);
  panel->SetTopGrabHandle({true, true, 8, ghkResize, bvLowered});
  EXPECT_EQ(CopyThroughStream(*panel, form).GetTopGrabHandle(), panel->GetTopGrabHandle());

  auto* persist = new TElFormPersist(&form);
  persist->MinMaxInfo.MinTrackX = 300;
  persist->PersistOptions = epoActiveControl;
  EXPECT_EQ(CopyThroughStream(*persist, form).MinMaxInfo.MinTrackX, 300);
  EXPECT_EQ(CopyThroughStream(*persist, form).PersistOptions, epoActiveControl);

  auto* colors = new TElColorCombo(&form);
  colors->SetOptions(cco4BitColors);
  colors->SetSelectedColor(clYellow);
  SetProperty(*colors, "ItemIndex", std::int64_t{0});
  EXPECT_EQ(colors->GetText(), "clYellow");
  EXPECT_EQ(CopyThroughStream(*colors, form).GetText(), "clYellow");

  auto* names = new TElAdvancedComboBox(&form, csDropDownList);
  names->Items().SetCommaText("a,b");
  names->SetItemIndex(1);
  EXPECT_EQ(CopyThroughStream(*names, form).GetText(), "b");

  auto* menu = new TElPopupMenu(&form);
  menu->MenuAnimation = maBottomToTop;
  TElMenuItem* item = menu->Items().Add("&File")->Add("&Save");
  item->ShortCut = "Ctrl+S";
  item->SetBreak(mbBarBreak);
  TElPopupMenu& copy = CopyThroughStream(*menu, form);
  EXPECT_EQ(copy.MenuAnimation, maBottomToTop);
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
  button->SetPullDownMenu(new TPopupMenu(&form));
  copy(*button, *other_button);
  EXPECT_EQ(other_button->PopupPlace, ppTop);
  EXPECT_EQ(other_button->GetLinkStyle(), fsBold);

  TElURLLabel *label = new TElURLLabel(&form), *other_label = new TElURLLabel(&form);
  label->URL = "www.example.org";
  copy(*label, *other_label);
  EXPECT_EQ(other_label->URL, label->URL);
}

}  // namespace
}  // namespace quillbox::el
