#include "wordproc/ui/toolbar/tests/tools_window.h"

namespace quillbox::wp {
namespace {

class RulerTest : public ToolsWindowTest {
 protected:
  RulerTest() { ruler->SetUnits(wrInch); }

  // `y` counts in the marker.
  void Drag(MarkerKind kind, int pixels, int y = 4) {
    const TIndentMarker& marker = ruler->Marker(kind);
    const TPoint from{marker.GetLeft() + marker.GetWidth() / 2, marker.GetTop() + y};
    testing::Drag(*ruler, from, from + TPoint{pixels, 0});
    testing::ProcessEvents();
  }
  int Middle(MarkerKind kind) const {
    const TIndentMarker& marker = ruler->Marker(kind);
    return marker.ClientToScreen({marker.GetWidth() / 2, 0}).x;
  }
  int CaretX() const { return editor->ClientToScreen(editor->Engine().View.CaretRect().TopLeft()).x; }
};

TEST_F(RulerTest, MarkersStandAboveTheTextAtAnyZoomAndInBothLayouts) {
  Load("\\li720\\fi360 text");
  for (const TWPLayoutMode mode : {wplayFullLayout, wplayNormal}) {
    for (const int zoom : {100, 150, 60}) {
      editor->Display.SetLayoutMode(mode);
      editor->SetZooming(zoom);
      testing::ProcessEvents();
      EXPECT_NEAR(Middle(MarkerKind::FirstLine), CaretX(), 1) << zoom;
      EXPECT_NEAR(Middle(MarkerKind::LeftIndent), CaretX() - 24 * zoom / 100, 1) << zoom;
    }
  }
}

TEST_F(RulerTest, TheTipLeavesTheFirstLineAndTheGripTakesItAlong) {
  Load("\\li720 text");
  Drag(MarkerKind::LeftIndent, 48, 6);
  EXPECT_EQ(std::pair(Par().IndentLeft, Par().IndentFirst), std::pair(1440, -720));
  Drag(MarkerKind::LeftIndent, -90, 11);  // until the first line meets the margin
  EXPECT_EQ(std::pair(Par().IndentLeft, Par().IndentFirst), std::pair(720, -720));
  Drag(MarkerKind::RightIndent, -101, 6);  // it snaps
  EXPECT_EQ(Par().IndentRight, 1440);
  Drag(MarkerKind::FirstLine, 96);
  EXPECT_EQ(Par().IndentFirst, 720);
  for (int step = 0; step < 4; ++step) editor->Undo();
  EXPECT_EQ(std::tuple(Par().IndentLeft, Par().IndentFirst, Par().IndentRight), std::tuple(720, 0, 0));
}

TEST_F(RulerTest, WhatChangesNothingDoesNotModify) {
  Load("text");
  Drag(MarkerKind::RightIndent, 30, 6);
  testing::Click(*ruler, ruler->TextOrigin() - 40, 10);
  editor->SetReadOnly(true);
  Drag(MarkerKind::FirstLine, 50);
  testing::Click(*ruler, ruler->TextOrigin() + 100, 10);
  EXPECT_FALSE(editor->GetModified());
  EXPECT_EQ(ruler->Marker(MarkerKind::FirstLine).GetValue(), 0);
  EXPECT_TRUE(Par().Tabs.none());
}

TEST_F(RulerTest, ForgetsAnEditorThatDies) {
  auto* second = Make<TWPRuler>(&form);
  second->SetEditor(editor);  // and the editor does not know of it
  editor->Free();
  EXPECT_TRUE(!second->Editor && !second->Engine && !second->Header && !ruler->Editor);
  testing::Click(*second, 100, 10);
}

TEST_F(RulerTest, AClickSetsATabStopOfTheChosenKindAndAnotherRemovesIt) {
  Load("text");
  testing::Click(ruler->TabKindButton());
  testing::Click(*ruler, ruler->TextOrigin() + 96, 10);
  EXPECT_GE(editor->GetHeader().FindTab(1440, TabKind::Right, Par().Tabs), 0);
  testing::Click(*ruler, ruler->TextOrigin() + 98, 10);
  EXPECT_TRUE(Par().Tabs.none());
}

TEST_F(RulerTest, MarginsOutsideTablesAndBoundsInside) {
  Load("\\margl1440 text");
  Drag(MarkerKind::LeftMargin, -48, 8);  // between the tips of the indent markers
  EXPECT_EQ(editor->GetHeader().Page.LeftMargin, 720);

  editor->Tables.InsertTable(2, 2, true);
  testing::ProcessEvents();
  EXPECT_FALSE(ruler->Marker(MarkerKind::LeftMargin).GetVisible());
  Drag(MarkerKind::TableRight, -96);
  int left = 0, right = 0;
  editor->Document().Tables.GetTableInfo(Par().Cell()->TableNo, left, right);
  EXPECT_EQ(right, 1440);
}

}  // namespace
}  // namespace quillbox::wp
