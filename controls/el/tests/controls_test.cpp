#include <gtest/gtest.h>

#include "controls/el/boxes/color_combo.h"
#include "controls/el/boxes/panel.h"
#include "controls/el/boxes/url_label.h"
#include "controls/el/buttons/popup_button.h"
#include "controls/el/forms/form_persist.h"
#include "controls/el/menus/menus.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/layout.h"
#include "platform/ui/testing.h"

namespace quillbox::el {
namespace {

using testing::Click;
using testing::PressKey;

class ElControls : public ::testing::Test {
 protected:
  ElControls() { form.SetClientSize(400, 200); }
  void Show() {
    form.Show();
    testing::ProcessEvents();
  }
  TElPopupButton* Button(const std::string& caption) {
    auto* button = Make<TElPopupButton>(row, caption);
    button->OnClick = Note(caption);
    return button;
  }
  TNotifyEvent Note(const std::string& text) {
    return [this, text](TObject*) { log += text; };
  }
  std::string log;
  TForm form;
  TRow* row = Make<TRow>(&form);
};

TEST_F(ElControls, ButtonIsAButtonToItsDialog) {
  auto* edit = Make<TEdit>(row);
  Button("D")->SetDefault(true);
  Button("C")->Cancel = true;
  TElPopupButton* other = Button("&X");
  other->ModalResult = mrYes;
  Show();
  PressKey(*edit, vkReturn);
  PressKey(*edit, 'X', {.alt = true});
  other->SetFocus();
  for (const int key : {vkReturn, vkSpace, vkEscape}) PressKey(*other, key);
  testing::Drag(*other, {5, 5}, {5, 90});
  other->SetEnabled(false);
  PressKey(*edit, 'X', {.alt = true});
  EXPECT_EQ(log, "D&X&X&XC");
  EXPECT_EQ(form.GetModalResult(), mrYes);
}

TEST_F(ElControls, ButtonsStayDownAndMayDieInTheirClick) {
  TElPopupButton *a = Button("a"), *b = Button("b"), *toggle = Button("t");
  a->SetGroupIndex(1);
  b->SetGroupIndex(1);
  toggle->IsSwitch = true;
  Show();
  for (TElPopupButton* button : {a, b, b, toggle}) Click(*button);
  EXPECT_TRUE(!a->GetDown() && b->GetDown() && toggle->GetDown());
  a->SetAllowAllUp(true);
  Click(*b);
  PressKey(*toggle, vkSpace);
  EXPECT_FALSE(b->GetDown() || toggle->GetDown());
  row->SetEnabled(false);
  EXPECT_EQ(a->State(), ButtonState::Disabled);
  row->SetEnabled(true);
  a->OnClick = [](TObject* self) { static_cast<TComponent*>(self)->Free(); };
  Click(*a);
  EXPECT_EQ(row->ControlCount(), 2);
}

TEST_F(ElControls, ArrowOpensTheMenuAndLinksDoNotPress) {
  TElPopupButton *split = Button("body"), *html = Button("<a href='there'>link</a>");
  auto* menu = new TPopupMenu(&form);
  menu->OnPopup = [&](TObject*) {
    log += "menu";
    menu->Free();  // so that it does not wait for a choice
  };
  split->SetUseArrow(true);
  split->SetPullDownMenu(menu);
  html->SetIsHTML(true);
  html->OnLinkClick = [this](TObject*, const std::string& reference) { log += reference; };
  Show();
  testing::GrabImage(form);
  Click(*split);
  Click(*split, split->GetWidth() - 3, 8);
  Click(*html);
  EXPECT_EQ(log, "bodymenuthere");
  EXPECT_EQ(split->State(), ButtonState::Up);
}

TEST(ElGlyphs, LayoutStripsAndCache) {
  const ContentPlaces places = CalcButtonLayout({0, 0, 91, 20}, {16, 16}, {40, 13}, {blGlyphLeft, -1, -1});
  EXPECT_EQ(places.glyph.left, 11);
  EXPECT_EQ(places.text.left, 38);
  TElButtonGlyph one, two;
  one.SetGlyph(TBitmap(80, 16));
  EXPECT_EQ(one.GetNumGlyphs(), 1);
  one.SetGlyph(TBitmap(64, 16));
  two.SetGlyph(TBitmap(16, 16));
  EXPECT_EQ(one.GetNumGlyphs(), 4);
  EXPECT_EQ(one.CreateButtonGlyph(ButtonState::Down), 0);
  EXPECT_EQ(two.CreateButtonGlyph(ButtonState::Disabled), 1);
  one.InvalidateGlyphs();
  two.InvalidateGlyphs();
  EXPECT_TRUE(GlyphCache()->Empty());
}

TEST(ElHtml, TextColorsAndWrapping) {
  TElHTMLRender render;
  const auto parsed = [&render](const char* text, int width = 0) {
    render.ParseCaption(text, width, width > 0);
    std::string lines;
    for (const TElHTMLItem& run : render.OwnCaption.Runs) lines += run.StartsLine() ? "|" : run.text;
    return lines;
  };
  EXPECT_EQ(parsed(""), "");
  EXPECT_EQ(parsed("a  b&nbsp;&nbsp;&#65;&#x41;&what;</font><!-- > -->c<b"), "|a b  A c");
  EXPECT_EQ(parsed("a<hr>b<ul><li>c<br><li>d</ul>"), "|a||b|c|d|");
  for (const char* text : {"<font color=red>a", "<FONT color='clRed'>a", "<font color=\"#FF0000\">a"}) {
    parsed(text);
    EXPECT_EQ(render.OwnCaption.Runs.back().format.font.text_color, clRed) << text;
  }
  parsed("aaa aa");
  const int width = render.OwnCaption.ExtentWidth;
  EXPECT_EQ(parsed("aaa aaaa", width), "|aaa |aaaa");
  EXPECT_EQ(parsed("abc", 1), "|a|b|c");
}

TEST_F(ElControls, AWindowWhosePlaceAloneIsStoredKeepsItsSize) {
  TElIniFile store;
  form.SetName("Editor");
  auto* persist = new TElFormPersist(&form);
  persist->Storage = &store;
  persist->PersistOptions = epoPosition;
  store.LoadFromBytes("[Editor]\nLeft=90000\nTop=40");
  const TRect before = form.BoundsRect();
  Show();
  EXPECT_EQ(form.BoundsRect(), before.Offset(Screen().WorkArea().right - before.Width(), 40));
}

TEST_F(ElControls, TheBackgroundMovesWithTheScrollBarOfItsHost) {
  struct Follower : TCustomControl, TElMessageReceiver {
    using TCustomControl::TCustomControl;
    bool Receive(const TElMessage& message) override { return told += message.id == EL_BKGNDCHANGED, true; }
    int told = 0;
  };
  auto* host = Make<TPanel>(row);
  host->SetMinSize(50, 50);
  auto* follower = new Follower(host);
  follower->SetParent(host);
  TElImageForm background(host);
  background.SetBackgroundType(bgtVertGradient);
  Show();
  follower->told = 0;
  host->SetScrollBar(true, {0, 500, 50, 1, 20});
  host->Invalidate();
  testing::ProcessEvents();
  EXPECT_EQ(follower->told, 1);
}

TEST_F(ElControls, WindowStateComesBackWithinTheScreen) {
  TElIniFile store;
  form.SetName("Editor");
  (new TElFormPersist(&form))->Storage = &store;
  store.LoadFromBytes("[Editor]\nState=0\nTopmost=false\nWidth=300\nHeight=250\nLeft=90000\nTop=40");
  Show();
  const TRect bounds = form.NormalBounds();
  EXPECT_EQ(bounds, TRect::Sized(Screen().WorkArea().right - 300, 40, 300, 250));
  form.SetWindowState(wsMaximized);
  testing::ProcessEvents();
  store.LoadFromBytes("");
  form.Hide();
  TStringList names;
  store.EnumValues("Editor", names);
  EXPECT_EQ(names.GetCommaText(), "State,Topmost,Width,Height,Left,Top");
  int state = 0, width = 0;
  store.ReadInteger("Editor", "State", state, 0);
  store.ReadInteger("Editor", "Width", width, 0);
  EXPECT_EQ(state, 2);
  EXPECT_EQ(width, 300);
}

TEST_F(ElControls, ColorComboAndCompletion) {
  auto* colors = Make<TElColorCombo>(row);
  auto* names = Make<TElAdvancedComboBox>(row);
  colors->SetOptions(cco4BitColors);
  colors->SetSelectedColor(clYellow);
  colors->SetSelectedColor(clCream);
  names->Items().SetCommaText("clRed,clBlue");
  names->AutoCompletion = true;
  Show();
  EXPECT_EQ(colors->Items().GetCount(), 16);
  EXPECT_EQ(colors->GetText(), "clYellow");
  colors->SetOptions(cco4BitColors | ccoCustomChoice);
  colors->SetSelectedColor(clWhite);
  for (const bool confirmed : {false, true}) {
    TColorDialog::Answer = [confirmed](TColorDialog& dialog) { return dialog.Color = clCream, confirmed; };
    PressKey(*colors, vkDown);
    EXPECT_EQ(colors->GetText(), confirmed ? "Custom ..." : "clWhite");
  }
  TColorDialog::Answer = {};
  EXPECT_EQ(colors->GetSelectedColor(), clCream);
  testing::TypeText(*names, "cl");
  EXPECT_EQ(names->GetText(), "clRed");
  EXPECT_EQ(names->GetSelLength(), 3);
  testing::TypeText(*names, "B");
  EXPECT_EQ(names->GetText(), "clBlue");
}

TEST_F(ElControls, PanelIsMovedByItsHandleAndContinuesTheFormsTiles) {
  row->Free();
  TBitmap tile(10, 10);
  tile.Canvas().SetPixel(0, 0, clRed);
  auto* ground = new TElImageForm(&form);
  ground->SetBackground(tile);
  ground->SetBackgroundType(bgtTileBitmap);
  auto* panel = Make<TElPanel>(&form);
  panel->SetBounds(30, 10, 100, 60);
  panel->SetUseXPThemes(false);
  panel->SetImageForm(ground);
  panel->SetTopGrabHandle({true, true, 8, ghkMove});
  panel->OnMove = Note("moved");
  Show();
  testing::Drag(*panel, {20, 4}, {25, 14});
  EXPECT_EQ(panel->BoundsRect(), TRect::Sized(35, 20, 100, 60));
  EXPECT_EQ(log, "moved");
  TBitmap seen = testing::GrabImage(form);
  for (const int x : {20, 50}) EXPECT_EQ(seen.Canvas().GetPixel(x, 40), clRed);
  ground->Free();
  EXPECT_EQ(panel->GetImageForm(), nullptr);
}

TEST_F(ElControls, APanelTellsWhenThePointerComesAndGoes) {
  TForm form;
  auto* panel = Make<TElPanel>(&form);
  auto* edit = Make<TEdit>(&form);
  panel->SetBounds(0, 0, 100, 40);
  edit->SetBounds(0, 60, 100, 30);
  std::string told;
  panel->OnMouseEnter = [&](TObject*) { told += panel->MouseInPanel() ? "in " : "?"; };
  panel->OnMouseLeave = [&](TObject*) { told += panel->MouseInPanel() ? "?" : "out "; };
  form.Show();
  testing::MoveMouse(*panel, 5, 5);
  testing::MoveMouse(*panel, 9, 5);
  testing::MoveMouse(*edit, 5, 5);
  EXPECT_EQ(told, "in out ");
}

TEST_F(ElControls, MenusKeepTheirRules) {
  auto* bar = new TElMainMenu(&form);
  TElMenuItem* file = bar->Items().Add("&File", Note("file "));
  TElMenuItem *save = file->Add("&Save", Note("save ")), *send = file->Add("&Send"), *sort = file->Add("&Sort");
  save->ShortCut = "Ctrl+S";
  (new TElPopupMenu(&form))->Add("Find", Note("find"))->ShortCut = "Ctrl+F";
  form.SetMenu(bar);
  Show();
  for (const int key : {'S', 'F'}) PressKey(form, key, {.ctrl = true});
  EXPECT_EQ(log, "file save find");
  EXPECT_EQ(file->MenuChar('s', save).item, sort);
  save->SetGroupIndex(2);
  EXPECT_EQ(sort->GroupIndex, 2);
  EXPECT_THROW(send->SetGroupIndex(1), EMenuError);
  EXPECT_THROW(file->Add(save), EMenuError);
  for (TElMenuItem* item : {save, send}) {
    item->SetRadioItem(true);
    item->SetChecked(true);
  }
  EXPECT_FALSE(save->Checked);
  auto* guest = new TElMainMenu(&form);
  TMenuItem* other = guest->Items().Add("Other");
  bar->Merge(guest);
  EXPECT_EQ(bar->Items().ShownItems(), std::vector{other});
}

TEST_F(ElControls, AShortcutGoesToTheItemThatHasItOnceItsMenuIsOpen) {
  TElMenuItem* file = (new TElPopupMenu(&form))->Items().Add("&File");
  TElMenuItem *first = file->Add("First", Note("first")), *second = file->Add("Second", Note("second"));
  first->SetShortCut("Ctrl+S");
  file->OnClick = [&](TObject*) {
    first->SetShortCut("");
    second->SetShortCut("Ctrl+S");
  };
  Show();
  PressKey(form, 'S', {.ctrl = true});
  EXPECT_EQ(log, "second");
}

TEST_F(ElControls, AHandleMovesThePanelThatHoldsItsOwn) {
  row->Free();
  auto* outer = Make<TElPanel>(&form);
  outer->SetBounds(30, 10, 100, 60);
  auto* title = Make<TElPanel>(outer);
  title->SetBounds(0, 0, 100, 20);
  title->SetTopGrabHandle({true, true, 12, ghkMoveParent});
  Show();
  testing::Drag(*title, {20, 4}, {25, 14});
  EXPECT_EQ(outer->BoundsRect(), TRect::Sized(35, 20, 100, 60));
}

TEST_F(ElControls, ATransparentPanelShowsTheFormsPicture) {
  row->Free();
  auto* ground = new TElImageForm(&form);
  ground->SetGradientStartColor(clRed);
  ground->SetGradientEndColor(clRed);
  ground->SetBackgroundType(bgtVertGradient);
  auto* panel = Make<TElPanel>(&form);
  panel->SetBounds(30, 10, 100, 60);
  panel->SetUseXPThemes(false);
  panel->SetTransparent(true);
  Show();
  EXPECT_EQ(testing::GrabImage(form).Canvas().GetPixel(50, 40), clRed);
}

TEST_F(ElControls, ComboKeepsItsLengthAndPassesOnTheDialogsOptions) {
  auto* names = Make<TElAdvancedComboBox>(row);
  auto* colors = Make<TElColorCombo>(row);
  names->MaxLength = 3;
  colors->SetOptions(cco4BitColors | ccoCustomChoice);
  colors->SetSelectedColor(clWhite);
  colors->DialogOptions = cdPreventFullOpen;
  Show();
  testing::TypeText(*names, "abcde");
  EXPECT_EQ(names->GetText(), "abc");
  TColorDialogOptions asked = 0;
  TColorDialog::Answer = [&asked](TColorDialog& dialog) { return asked = dialog.Options, false; };
  PressKey(*colors, vkDown);
  TColorDialog::Answer = {};
  EXPECT_EQ(asked, cdPreventFullOpen);
}

TEST_F(ElControls, ALinkIsAsLargeAsItsTextUnlessItKeepsItsSize) {
  auto* panel = Make<TPanel>(row);
  auto* link = Make<TElURLLabel>(panel, "Home");
  link->SetBounds(0, 0, 500, 50);
  Show();
  const int home = link->GetWidth();
  EXPECT_LT(home, 100);
  link->SetCaption("Home of the program");
  EXPECT_GT(link->GetWidth(), home);
  link->SetAutoSize(false);
  link->SetWidth(70);
  link->SetCaption("Home");
  EXPECT_EQ(link->GetWidth(), 70);
}

TEST(ElLinks, OnlyWebAndMailAddressesOpen) {
  EXPECT_EQ(CompleteURL("www.a.b"), "http://www.a.b");
  EXPECT_EQ(CompleteURL("a@b"), "mailto:a@b");
  EXPECT_EQ(CompleteURL("@b"), "@b");
  EXPECT_FALSE(OpenURL("file:///bin/sh"));
}

}  // namespace
}  // namespace quillbox::el
