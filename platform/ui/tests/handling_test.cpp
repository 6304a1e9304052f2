#include <gtest/gtest.h>

#include <utility>

#include "platform/base/numbers.h"
#include "platform/ui/layout.h"
#include "platform/ui/printers.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"
#include "platform/ui/testing_toolkit.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

constexpr TShiftState kCtrl{.ctrl = true}, kShift{.shift = true};

struct Handling : ::testing::Test {
  TForm form;
  TColumn* column = Make<TColumn>(&form);
  TPanel* AddPanel() {
    auto* panel = Make<TPanel>(column);
    panel->SetMinSize(100, 40);
    return panel;
  }
  void Show() {
    form.Show();
    ProcessEvents();
  }
};

TEST_F(Handling, AnEmbeddedFormIsShownOnceWhenItsPageIsFirstSeen) {
  auto* pages = Make<TPageControl>(column);
  std::string told;
  const auto embed = [&](TWinControl* parent, const std::string& name) {
    auto* inner = Make<TForm>(parent);
    inner->OnShow = [&told, inner, name](TObject*) { told += name + (inner->Showing() ? "! " : " "); };
    inner->SetAlign(alClient);
    inner->Show();
    return inner;
  };
  embed(pages->AddPage("One"), "first");
  TForm* second = embed(pages->AddPage("Two"), "second");
  embed(second, "nested");
  EXPECT_EQ(told, "");
  Show();
  EXPECT_EQ(told, "first ");
  for (const int page : {1, 0, 1}) pages->SetActivePageIndex(page);
  EXPECT_TRUE(second->Showing());
  embed(AddPanel(), "late");
  EXPECT_EQ(told, "first second nested late ");
}

TEST_F(Handling, CtrlTabTurnsTheNearestPagesAndAnInsertedPageLeavesTheFrontOne) {
  auto* outside = Make<TEdit>(column);
  auto* outer = Make<TPageControl>(column);
  auto* inner = Make<TPageControl>(outer->AddPage("A"));
  outer->InsertPage(0, "Before");
  EXPECT_EQ(outer->GetActivePageIndex(), 1);
  EXPECT_EQ(outer->Pages(0)->GetCaption(), "Before");
  auto* memo = Make<TMemo>(inner->AddPage("x"));
  inner->AddPage("y");
  Show();
  memo->SetFocus();
  PressKey(vkTab, kCtrl);
  EXPECT_EQ(inner->GetActivePageIndex(), 1);
  EXPECT_EQ(outer->GetActivePageIndex(), 1);
  outside->SetFocus();
  PressKey(vkTab, kCtrl);
  EXPECT_EQ(outer->GetActivePageIndex(), 0);
}

TEST_F(Handling, TheKeyboardOpensThePopupMenu) {
  auto* edit = Make<TEdit>(column);
  int asked = 0;
  column->OnContextPopup = [&](TObject*, TPoint, bool& handled) { handled = ++asked; };
  Show();
  PressKey(*edit, vkF10);
  EXPECT_EQ(asked, 0);
  PressKey(*edit, vkF10, kShift);
  PressKey(*edit, vkMenu);
  EXPECT_EQ(asked, 2);
  // A control with a menu of its own takes the key, whichever it is.
  int taken = 0;
  edit->OnKeyDown = [&](TObject*, int& key, TShiftState) { taken += std::exchange(key, 0) == vkMenu; };
  PressKey(*edit, vkF10, kShift);
  PressKey(*edit, vkMenu);
  EXPECT_EQ(taken, 2);
  EXPECT_EQ(asked, 2);
}

TEST_F(Handling, AnUpDownStepsWithinItsRange) {
  auto* arrows = Make<TUpDown>(column, 0, 100);
  arrows->Increment = 5;
  arrows->SetPosition(92);
  std::string seen;
  arrows->OnChange = [&](TObject*) { seen += IntToStr(arrows->GetPosition()) + " "; };
  Show();
  PressKey(*arrows, vkUp);
  Click(*arrows, 4, 2);
  Click(*arrows, 4, 2);
  Click(*arrows, 4, arrows->GetHeight() - 2);
  EXPECT_EQ(seen, "97 100 95 ");
}

TEST_F(Handling, AHintIsShownWhole) {
  TPanel* panel = AddPanel();
  panel->SetHint("Filter: PLACE = \"A|B\"");
  std::string shown;
  Application().OnShowHint = [&](TObject*, THintInfo& info) { shown = info.text; };
  Show();
  AskForHint(*panel);
  Application().OnShowHint = nullptr;
  EXPECT_EQ(shown, panel->GetHint());
}

TEST_F(Handling, AutomaticDraggingShowsItsCursorAndLeavesClicksAlone) {
  TPanel *source = AddPanel(), *target = AddPanel();
  source->DragMode = dmAutomatic;
  source->DragCursor = crDragCopy;
  std::string told;
  TCursor shown = crDefault;
  source->OnClick = [&](TObject*) { told += "click "; };
  target->OnDragOver = [&](TObject*, TObject*, int, int, bool&) { shown = Screen().GetCursor(); };
  target->OnDragDrop = [&](TObject*, TObject*, int, int) { told += "drop "; };
  Show();
  Click(*source);
  Drag(*source, {10, 38}, {10, 80});
  EXPECT_EQ(told, "click drop ");
  EXPECT_EQ(shown, crDragCopy);
  EXPECT_EQ(StringToCursor("CRDRAGCOPY"), crDragCopy);
  EXPECT_EQ(StringToCursor(CursorToString(2020)), 2020);
}

TEST_F(Handling, HooksRunNewestFirstMayHoldAnEventBackAndEndWithTheirListener) {
  TPanel* panel = AddPanel();
  std::string told;
  bool hold = false;
  const auto hook = [&](char mark, bool holds) {
    return [&, mark, holds](TControlEvent& event) {
      if (event.kind != TControlEvent::Kind::MouseDown) return;
      told += mark;
      event.handled = holds && hold;
    };
  };
  auto listener = std::make_unique<TComponent>(nullptr);
  panel->AddHook(&form, hook('a', false), hook('A', false));
  panel->AddHook(listener.get(), hook('b', true));
  panel->OnMouseDown = [&](TObject*, TMouseButton, TShiftState, int, int) { told += '-'; };
  Show();
  Click(*panel);
  hold = true;
  Click(*panel);
  listener.reset();
  Click(*panel);
  EXPECT_EQ(told,
            "ba-A"
            "bA"
            "a-A");
}

TEST_F(Handling, FilesAreDroppedOnlyWhereTheyAreWanted) {
  TPanel* panel = AddPanel();
  std::vector<std::string> dropped;
  panel->OnDropFiles = [&](TObject*, const std::vector<std::string>& names, TPoint at) {
    dropped = names;
    EXPECT_EQ(at, (TPoint{7, 9}));
  };
  Show();
  const std::vector<std::string> names{"/tmp/caf\xE9 1.txt", "/tmp/b.rtf"};
  EXPECT_FALSE(DropFiles(*panel, names, {7, 9}));
  panel->SetAcceptFiles(true);
  EXPECT_TRUE(DropFiles(*panel, names, {7, 9}));
  EXPECT_EQ(dropped, names);
}

TEST_F(Handling, TypedCharactersKeepTheirSixteenBits) {
  struct Typist : TCustomControl {
    using TCustomControl::TCustomControl;
    void WMChar(TKeyMessage& m) override { typed += m.wide; }
    std::u16string typed;
  };
  auto* typist = Make<Typist>(column);
  Show();
  typist->SendWideText(u"a\u0416\u4E2D");
  EXPECT_EQ(typist->typed, u"a\u0416\u4E2D");
}

TEST_F(Handling, EditsAndMemosAnswerForLinesAndPlaces) {
  auto* memo = Make<TMemo>(column);
  auto* edit = Make<TEdit>(column, "some words");
  for (int i = 0; i < 50; ++i) memo->Lines().Add("line " + std::to_string(i % 10));
  Show();
  EXPECT_EQ(memo->LineCount(), 50);
  EXPECT_EQ(memo->LineStart(21), 21 * 8);
  EXPECT_EQ(memo->LineStart(50), -1);
  EXPECT_EQ(memo->LineFromPlace(21 * 8 - 2), 20);
  EXPECT_EQ(memo->LineText(21), "line 1");
  memo->ScrollLines(20 - memo->FirstVisibleLine());
  EXPECT_EQ(memo->FirstVisibleLine(), 20);
  EXPECT_EQ(memo->PlaceAt(memo->PointOfPlace(21 * 8 + 3) + TPoint{0, 3}), 21 * 8 + 3);
  EXPECT_EQ(edit->PlaceAt(edit->PointOfPlace(6)), 6);
}

TEST_F(Handling, ADyingComboBoxSaysNothingAndFarPlacesDoNotOverflow) {
  auto* combo = Make<TComboBox>(column, csDropDown);
  Show();
  combo->SetText("typed");
  combo->OnChange = [](TObject*) { ADD_FAILURE() << "told while it died"; };
  combo->Free();
  TLabel label(nullptr);
  label.SetBounds(INT_MAX, INT_MIN, 50, 20);
  EXPECT_EQ(label.GetWidth(), 50);
  EXPECT_GT(label.BoundsRect().right, label.GetLeft());
}

TEST(PrinterSetup, ChangesThePrinterOnlyWithOk) {
  TPrinter printer;
  printer.SetPaper(9);
  for (const int answer : {mrCancel, mrOk}) {
    WhenModal([&](TForm& dialog) {
      Find<TComboBox>(dialog, "Orientations").SetItemIndex(poLandscape);
      auto& papers = Find<TComboBox>(dialog, "Papers");
      papers.SetItemIndex(papers.GetItemIndex() + 1);
      dialog.SetModalResult(answer);
    });
    EXPECT_EQ(printer.SetUp(), answer == mrOk);
    EXPECT_EQ(printer.GetOrientation() == poLandscape, answer == mrOk);
    EXPECT_EQ(printer.GetPaper().code != 9, answer == mrOk);
  }
}

}  // namespace
