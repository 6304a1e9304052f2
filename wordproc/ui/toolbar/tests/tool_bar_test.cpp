#include <map>

#include "wordproc/ui/base/context.h"
#include "wordproc/ui/dialogs/localization.h"
#include "wordproc/ui/toolbar/action_texts.h"
#include "wordproc/ui/toolbar/tests/tools_window.h"

namespace quillbox::wp {
namespace {

using testing::Click;
using testing::ProcessEvents;
using ToolBarTest = ToolsWindowTest;

// In the order in which the toolkit tells it.
void Choose(TWPTBCombo& list, const std::string& entry) {
  list.SetDroppedDown(true);
  list.SetDroppedDown(false);
  list.SetText(entry);
  list.Click();
  ProcessEvents();
}

TEST(ToolBarIcons, EachHasAPictureAndAHint) {
  for (const TTbBtnSty& icon : WPToolBarIcons) {
    std::string caption, hint;
    EXPECT_FALSE(ToolBarPicture(icon.name).Empty()) << icon.name;
    EXPECT_TRUE(WPGetActionText(icon.group, icon.number, caption, hint)) << icon.name;
  }
  const IconChoice choice{{}, {}, {SelPost}, {}, {SelBAllOn}, {SelParKeep}};
  std::string names;
  for (const TTbBtnSty& icon : choice.Rows()) names += icon.name;
  EXPECT_EQ(names, "WPI_POSTWPI_BONWPI_PARKEEP");
}

TEST(ToolBarFlow, AGroupWrapsAsAWholeUnlessItBeginsTheRow) {
  const std::vector<FlowItem> items{{{20, 20}, 1}, {{20, 20}, 2}, {{20, 20}, 2}, {{20, 20}, 2}, {{20, 20}, 2}};
  const auto rows = [&](bool together) {
    std::vector<int> numbers;
    for (const TPoint place : ArrangeInRows(items, {80, 1, 4, together}).places) numbers.push_back(place.y / 24);
    return numbers;
  };
  EXPECT_EQ(rows(true), (std::vector{0, 1, 1, 1, 2}));
  EXPECT_EQ(rows(false), (std::vector{0, 0, 0, 1, 1}));
}

TEST_F(ToolBarTest, TakesTheHeightOfItsRows) {
  const int one_row = bar->GetHeight();
  form.SetClientSize(300, 400);
  ProcessEvents();
  EXPECT_GT(bar->GetHeight(), one_row + 20);
  EXPECT_EQ(ruler->GetTop(), bar->GetHeight());

  bar->SetListBoxes({});
  bar->SetIcons({{}, {}, {}, {}, {}, {}});
  ProcessEvents();
  EXPECT_EQ(bar->ControlCount(), 0);
  EXPECT_EQ(bar->GetHeight(), 8);
}

TEST_F(ToolBarTest, IconsChangeTheTextAndFollowTheCursor) {
  Load("plain {\\b bold}\\par\\qc middle");
  editor->SetSelection(0, 5);
  Click(*bar->FindIcon(wpaItalic));
  EXPECT_TRUE(editor->GetFirstParagraph()->AttrAt(0).Style.Has(afsItalic));
  Click(*bar->FindIcon(wpaItalic));
  EXPECT_FALSE(editor->GetFirstParagraph()->AttrAt(0).Style.Has(afsItalic));

  editor->HideSelection();
  editor->SetCursorPosition(8);
  ProcessEvents();
  EXPECT_TRUE(bar->FindIcon(wpaBold)->GetDown());
  editor->SetCursorPosition(13);
  ProcessEvents();
  EXPECT_FALSE(bar->FindIcon(wpaBold)->GetDown());
  EXPECT_TRUE(bar->FindIcon(wpaCenter)->GetDown());
  Click(*bar->FindIcon(wpaRight));
  EXPECT_EQ(Par().Align, paralRight);
  EXPECT_FALSE(bar->FindIcon(wpaCenter)->GetDown());
}

TEST_F(ToolBarTest, OnlyAChoiceFromTheOpenListCounts) {
  Load("\\fs12 small");
  TWPTBCombo& sizes = *bar->ListBox(SelFontSize);
  EXPECT_EQ(sizes.Items()[0], " 6");
  EXPECT_EQ(sizes.GetItemIndex(), 0);
  editor->SelectAll();
  testing::PressKey(sizes, vkDown);
  sizes.SetDroppedDown(true);
  sizes.SetItemIndex(5);
  sizes.SetDroppedDown(false);
  ProcessEvents();
  EXPECT_EQ(sizes.GetText(), " 6");
  EXPECT_FALSE(editor->GetModified());

  Choose(sizes, " 14");
  Choose(*bar->ListBox(SelFontColor), "3");
  EXPECT_EQ(Par().AttrAt(0).Size, 14);
  EXPECT_EQ(editor->GetHeader().ColorOfIndex(Par().AttrAt(0).Color), clBlue);

  bar->UpdateSelection(TWpSelNr::FontName, "No Such Face", 0);
  EXPECT_EQ(bar->ListBox(SelFontName)->GetText(), "No Such Face");
  bar->UpdateSelection(TWpSelNr::FontSize, "", -1);
  EXPECT_EQ(sizes.GetItemIndex(), -1);
}

TEST_F(ToolBarTest, OnlyAListThatClosesOnItsEntryIsAnExit) {
  Load("\\fs12 small");
  int exits = 0, changes = 0;
  bar->OnExit = [&](TObject*) { ++exits; };
  bar->OnChange = [&](TObject*) { ++changes; };
  bar->SetFocus();
  editor->SetFocus();
  EXPECT_EQ(exits, 0);
  Choose(*bar->ListBox(SelFontSize), " 6");
  EXPECT_EQ(std::pair(exits, changes), std::pair(1, 1));
  Choose(*bar->ListBox(SelFontSize), " 14");
  EXPECT_EQ(std::pair(exits, changes), std::pair(1, 2));
}

TEST_F(ToolBarTest, AChainPassesRequestsOnAndARingIsCut) {
  auto* next = Make<TWPToolBar>(&form);
  next->SetIcons({.Table = {SelCreateTable, SelBAllOff}});
  bar->NextToolBar = next;
  bar->EnableIcon(0, kTableGroup, -2, false);
  EXPECT_FALSE(next->FindIcon(wpaCreateTable)->GetEnabled());
  EXPECT_TRUE(next->FindIcon(wpaBAllOff)->GetEnabled());

  EXPECT_FALSE(bar->SetIconDown(0, kTableGroup, 2));
  EXPECT_TRUE(bar->SetIconUp(0, kTableGroup, 2));
  EXPECT_TRUE(next->EnableIcon(0, kTableGroup, 2, false));

  next->NextToolBar = bar;
  bar->SetIconDown(0, kDataGroup, 1);
  bar->SetIconDown(0, kDataGroup, 1);
  EXPECT_EQ(messages, std::vector<std::string>{"property NextToolBar was used recursively"});
}

TEST_F(ToolBarTest, IsDisabledWhenItsEditorIsGone) {
  EXPECT_TRUE(bar->GetEnabled());
  editor->Free();
  EXPECT_FALSE(bar->GetEnabled());
  testing::GrabImage(form);  // nothing of the document is drawn any more
}

TEST_F(ToolBarTest, TranslatedHintsReachIt) {
  const ScopedValue hooks(WPLocalization(), BuiltInLocalization());
  std::map<std::string, std::string> store;
  WPLocalization().WPLocalizeSaveStrings = [&](auto& key, auto& lines, int) { store[key] = lines.GetTextStr(); };
  WPLocalization().WPLocalizeLoadStrings = [&](auto& key, auto& lines, int&) {
    lines.SetTextStr(store.at(key));
    return true;
  };
  WPLocalization().WPLocalizeSaveAll();
  const std::string english = std::exchange(store["WPAction/wpaBold"], "C=Fett\nH=Fette Schrift");
  EXPECT_EQ(english, "C=Bold\r\nH=Bold\r\n");
  WPLocalization().WPLocalizeLoadAll();
  EXPECT_EQ(bar->FindIcon(wpaBold)->GetHint(), "Fette Schrift");
  store["WPAction/wpaBold"] = english;
  WPLocalization().WPLocalizeLoadAll();
}

}  // namespace
}  // namespace quillbox::wp
