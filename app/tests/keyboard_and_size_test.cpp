#include "app/tests/main_window_fixture.h"

using namespace quillbox;
using namespace quillbox::study;
using namespace quillbox::testing;

namespace {

class WithoutAMouse : public MainWindowTest {
 protected:
  WithoutAMouse() { Open(sample.Line()); }
  const SampleFolder sample;
};
using SmallScreen = WithoutAMouse;

}  // namespace

TEST_F(WithoutAMouse, CtrlTabTurnsThePages) {
  TShiftState forward, back;
  forward.ctrl = back.ctrl = back.shift = true;
  PressKey(Find<TCheckBox>(*form, "Stemming:"), vkTab, back);
  EXPECT_EQ(form->Notebook().GetPageIndex(), TForm1::kPhrases);
  for (int i = 0; i < 3; ++i) PressKey(vkTab, forward);
  EXPECT_EQ(form->Notebook().GetPageIndex(), TForm1::kFrequencies);
}

TEST_F(WithoutAMouse, ShiftF10BringsTheMenuOfATable) {
  ClickTab(TForm1::kFrequencies);
  bool asked = false;
  Grid(TForm1::kFrequencies).OnContextPopup = [&](TObject*, TPoint, bool& handled) { asked = handled = true; };
  TShiftState shift;
  shift.shift = true;
  PressKey(Grid(TForm1::kFrequencies), vkF10, shift);
  EXPECT_TRUE(asked);
}

TEST_F(WithoutAMouse, AListKeepsTheFocusFromChoiceToChoice) {
  ClickTab(TForm1::kCrosstab);
  auto& with = Find<TComboBox>(*form, "CrossWith");
  with.SetFocus();
  PressKey(vkDown);
  PressKey(vkDown);
  EXPECT_EQ(with.GetText(), "SEX");
  EXPECT_EQ(Grid(TForm1::kCrosstab).GetColCount(), 3);
}

TEST_F(WithoutAMouse, EscapeClosesTheWindowDefinition) {
  WhenModal([](TForm& dialog) {
    PressKey('3');
    EXPECT_EQ(Find<TSpinEdit>(dialog, "NbWords").GetText(), "3") << "in place of the 5";
    PressKey(vkEscape);
    EXPECT_EQ(dialog.GetModalResult(), mrCancel);
    dialog.Close();
  });
  Choose(*form, "ContextDelimitor", "Window of n words");
  EXPECT_EQ(study->GetOptions().NbWords, 5);
}

TEST_F(WithoutAMouse, WhatIsTypedReplacesTheEntryThatWasReached) {
  ClickTab(TForm1::kOptions);
  PressKey('V', {.alt = true});
  PressKey('X');
  EXPECT_EQ(study->GetOptions().ValidChar2, "X");
  PressKey('S', {.alt = true});
  PressKey(vkTab);
  PressKey('7');
  EXPECT_EQ(study->GetOptions().SkipSize, 7);
}

TEST_F(WithoutAMouse, ACountSaysWhatCameOfItOnAPageWithoutResults) {
  PressKey(Find<TCheckBox>(*form, "Stemming:"), 'R', {.alt = true});
  EXPECT_THAT(Info(), HasSubstr("words counted in 200 cases"));
  study->ChangeOptions([](study::Options& options) { options.StemmingActive = true; });
  EXPECT_EQ(Info(), "") << "it no longer holds";
}

// 800 pixels across, and a screen of 1080 lines at double scale less the window's frame.
TEST_F(SmallScreen, HoldsEveryPage) {
  EXPECT_LE(form->GetWidth(), Screen().WorkArea().Width());
  EXPECT_LE(form->GetHeight(), Screen().WorkArea().Height());
  ClickTab(TForm1::kCrosstab);
  Choose(*form, "StatType", "Gamma");  // with all its switches
  const TSize least = form->Notebook().GetParent()->MinimumSize();
  EXPECT_LE(least.cx, 800);
  EXPECT_LE(least.cy, 500);
}
