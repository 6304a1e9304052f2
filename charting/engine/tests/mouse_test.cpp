#include "charting/engine/all_types.h"
#include "charting/engine/tests/chart_fixture.h"
#include "platform/ui/testing.h"

namespace quillbox::chart {
namespace {

class ShownChart : public ::testing::Test {
 protected:
  ShownChart() : chart_(*Make<TChart>(&form_)) {
    chart_.SetAlign(alClient);
    form_.SetClientSize(600, 400);
    points_ = AddSeriesOf<TPointSeries>(chart_, {0, 10, 5, 20, 15});
    form_.Show();
    testing::ProcessEvents();
  }
  TPoint At(double x, double y) const { return {points_->XValueToPixel(x), points_->YValueToPixel(y)}; }
  template <class T>
  T& Tool() {
    return static_cast<T&>(*CreateNewTool(&form_, &chart_, &T::Info()));
  }

  TForm form_;
  TChart& chart_;
  TPointSeries* points_;
};

TEST_F(ShownChart, AFrameZoomsAndOneDrawnBackwardsUndoesIt) {
  testing::Drag(chart_, At(1, 15), At(1, 15) + TPoint{10, 10});
  EXPECT_FALSE(chart_.IsZoomed());
  chart_.Zoom().SetAnimated(true);
  testing::Drag(chart_, At(1, 15), At(3, 5));
  EXPECT_NEAR(chart_.BottomAxis().GetMinimum(), 1, 0.03);
  EXPECT_NEAR(chart_.LeftAxis().GetMaximum(), 15, 0.2);
  testing::Drag(chart_, {300, 300}, {200, 200});
  EXPECT_TRUE(chart_.LeftAxis().GetAutomatic() && chart_.BottomAxis().GetAutomatic());

  chart_.OnMouseDown = [&](TObject*, TMouseButton, TShiftState, int, int) { chart_.CancelMouse = true; };
  testing::Drag(chart_, At(1, 15), At(3, 5));
  EXPECT_FALSE(chart_.IsZoomed());
}

TEST_F(ShownChart, ScrollsAndReportsClicks) {
  int clicked = -1;
  chart_.OnClickSeries = [&](TObject*, TChartSeries*, int index, TMouseButton, TShiftState, int, int) {
    clicked = index;
  };
  testing::Click(chart_, At(3, 20).x, At(3, 20).y);
  EXPECT_EQ(clicked, 3);

  chart_.SetAllowZoom(false);
  chart_.SetScrollMouseButton(mbLeft);
  chart_.SetAllowPanning(TPanningMode::Horizontal);
  const TPoint before = At(2, 5);
  testing::Drag(chart_, {200, 100}, {240, 140});
  EXPECT_NEAR(At(2, 5).x, before.x + 40, 2);
  EXPECT_TRUE(chart_.LeftAxis().GetAutomatic());

  chart_.Legend().SetCheckBoxes(true);
  chart_.EnsureLayout();
  const TPoint box = ToPixel(chart_.Legend().Items()[0].cell.Centre());
  testing::Click(chart_, box.x, box.y);
  EXPECT_FALSE(points_->GetActive());
}

TEST_F(ShownChart, ToolsTakeTheMouseBeforeTheZoom) {
  auto& line = Tool<TColorLineTool>();
  line.SetAxis(&chart_.LeftAxis());
  line.SetValue(8);
  testing::Drag(chart_, At(0.5, 8), At(1.5, 12));
  EXPECT_NEAR(line.GetValue(), 12, 0.1);

  points_->Marks().SetVisible(true);
  Tool<TDragMarksTool>();
  chart_.Repaint();
  const Rect mark = points_->Marks().Positions().GetPosition(2)->Bounds();
  testing::Drag(chart_, ToPixel(mark.Centre()), ToPixel(mark.Centre()) + TPoint{40, 30});
  chart_.Repaint();
  EXPECT_EQ(ToPixels(points_->Marks().Positions().GetPosition(2)->Bounds()), ToPixels(mark).Offset(40, 30));

  auto& tips = Tool<TMarksTipTool>();
  tips.SetMouseDelay(0);
  testing::MoveMouse(chart_, At(1, 10).x, At(1, 10).y);
  EXPECT_EQ(tips.ShownTip(), "10");

  auto& drawing = Tool<TDrawLineTool>();
  testing::Drag(chart_, At(0, 18), At(2, 16));
  ASSERT_EQ(drawing.Lines().size(), 1u);
  EXPECT_NEAR(drawing.Lines()[0].to.y, 16, 0.1);
  EXPECT_FALSE(chart_.IsZoomed());
}

TEST_F(ShownChart, APointWithoutAPointerGivesItsTipAtItsMark) {
  points_->Pointer().SetVisible(false);
  points_->Marks().SetVisible(true);
  auto& tips = Tool<TMarksTipTool>();
  tips.SetMouseDelay(0);
  chart_.Repaint();
  const TPoint mark = ToPixel(points_->Marks().Positions().GetPosition(1)->Bounds().Centre());
  testing::MoveMouse(chart_, mark.x, mark.y);
  EXPECT_EQ(tips.ShownTip(), "10");
}

TEST_F(ShownChart, ArrowsScrollAndTheRotateToolTurnsTheView) {
  Tool<TAxisArrowTool>().SetAxis(&chart_.BottomAxis());
  const int before = At(2, 0).x;
  const TRect plot = chart_.ChartRect();
  testing::Click(chart_, plot.right - 6, plot.bottom);
  EXPECT_NEAR(At(2, 0).x, before - plot.Width() / 10, 4);

  Tool<TRotateTool>();
  chart_.View3DOptions().SetRotation(345);
  testing::Drag(chart_, {300, 200}, {200, 200});
  EXPECT_EQ(chart_.View3DOptions().GetRotation(), 315);
}

TEST_F(ShownChart, WhatWasPlacedByHandKeepsItsSpotInALargerPicture) {
  auto& note = Tool<TAnnotationTool>();
  note.SetText("Note");
  chart_.Title().SetText("Title");
  for (TPlotCustomShape* shape : std::vector<TPlotCustomShape*>{&chart_.Legend(), &note.Shape(), &chart_.Title()}) {
    shape->SetTransparent(false);
    shape->SetColor(clLime);
    shape->SetCustomPosition(true);
    shape->SetLeft(400);
    shape->SetTop(250);
    const auto picture = chart_.CreateBitmapImage({0, 0, 1200, 800});
    EXPECT_EQ(picture->ScanLine(502)[802], 0xFF00FF00) << shape->ClassName();
    shape->SetVisible(false);
  }
}

TEST_F(ShownChart, TextsStandOnUnseenPointsOrAllOfThemBesideDots) {
  points_->Clear();
  points_->Pointer().SetVisible(false);
  TSeriesMarks& marks = points_->Marks();
  marks.SetVisible(true);
  marks.SetTransparent(true);
  marks.SetSkipCrowded(true);
  marks.Arrow().SetVisible(false);
  for (const int at : {0, 2, 4}) points_->AddXY(at, at, "word");
  const auto is_on_point = [&](int index) {
    const TSeriesMarkPosition& mark = *marks.Positions().GetPosition(index);
    return mark.Bounds().Contains(Point(mark.arrow_from.x, mark.arrow_from.y));
  };
  const auto color_at = [&](int index) {
    const TPoint at = marks.Positions().GetPosition(index)->arrow_from;
    return chart_.CreateBitmapImage(chart_.ClientRect())->Canvas().GetPixel(at.x, at.y);
  };
  chart_.Repaint();
  for (const int i : {0, 1, 2}) EXPECT_TRUE(is_on_point(i));

  points_->AddXY(2, 2, "a longer name");
  chart_.Repaint();
  for (const int i : {0, 1, 2, 3}) {
    EXPECT_FALSE(is_on_point(i));
    EXPECT_EQ(color_at(i), marks.Font().GetColor());
  }

  int told = 0;
  chart_.OnLeftOut = [&](TObject*) { told = chart_.MarksLeftOut(*points_); };
  for (int i = 0; i < 100; ++i) points_->AddXY(2, 2, "a name without any room left for it");
  chart_.Repaint();
  for (int i = 0; i < 500 && told == 0; ++i) testing::Wait(20);
  EXPECT_GT(told, 10);
  int shown = 0;
  for (int i = 0; i < points_->GetCount(); ++i) shown += marks.Positions().GetPosition(i) != nullptr;
  EXPECT_EQ(shown + told, points_->GetCount());
}

TEST_F(ShownChart, MarksAvoidEachOtherAndHoldTheirPlacesWhileTheViewTurns) {
  chart_.FreeAllSeries();
  auto* map = AddSeriesOf<TPoint3DSeries>(chart_);
  map->AddXYZ(-1, -1, -1);
  map->AddXYZ(1, 1, 1);
  for (int i = 0; i < 4; ++i) map->AddXYZ(0, 0, i * 0.3, "Keyword");
  map->Marks().SetVisible(true);
  chart_.SetView3D(true);
  chart_.SetChart3DPercent(100);
  TView3DOptions& view = chart_.View3DOptions();
  view.SetOrthogonal(false);
  view.SetRotation(360);
  view.SetElevation(360);
  const auto offsets = [&] {
    chart_.Repaint();
    std::vector<int> sides;
    for (int i = 2; i < map->GetCount(); ++i) {
      const TSeriesMarkPosition& mark = *map->Marks().Positions().GetPosition(i);
      const Point off = mark.Bounds().Centre() - Point(mark.arrow_from.x, mark.arrow_from.y);
      sides.insert(sides.end(), {(off.x > 4) - (off.x < -4), (off.y > 4) - (off.y < -4)});
    }
    return sides;
  };
  const auto rest = [&] {
    chart_.Repaint();
    testing::Wait(700);
  };
  rest();
  const std::vector<int> crowded = offsets();
  for (int i = 3; i < map->GetCount(); ++i)
    for (int k = 2; k < i; ++k)
      EXPECT_FALSE(map->Marks().Positions().GetPosition(i)->Bounds().Overlaps(
          map->Marks().Positions().GetPosition(k)->Bounds()));
  view.SetRotation(290);
  EXPECT_EQ(offsets(), crowded);
  rest();
  EXPECT_NE(offsets(), crowded);
}

TEST_F(ShownChart, MarksOfBarsThatLieDoNotCoverEachOther) {
  chart_.FreeAllSeries();
  for (const double value : {76.2, 71.2, 59.5}) {
    auto* bars = AddSeriesOf<THorizBarSeries>(chart_, {value, 10, 20, 30, 40, 50, 60, 100});
    bars->SetValueFormat("0.00 %");
    bars->Marks().SetVisible(true);
  }
  chart_.Repaint();
  std::vector<Rect> marks;
  for (const TChartSeries* bars : chart_.SeriesList())
    marks.push_back(bars->Marks().Positions().GetPosition(0)->Bounds());
  for (int i : {0, 1, 2}) EXPECT_FALSE(marks[i].Overlaps(marks[(i + 1) % 3])) << i;
}

TEST_F(ShownChart, LongNamesStandBesideTheirSlicesOfAPie) {
  chart_.FreeAllSeries();
  chart_.Legend().SetVisible(false);
  auto* pie = AddSeriesOf<TPieSeries>(chart_);
  for (const double share : {10.9, 15.2, 15.5, 15.9, 9.7, 11.1, 15.0, 6.7})
    pie->Add(share, "A name that is longer than most");
  pie->Marks().SetStyle(TSeriesMarksStyle::Label);
  pie->Marks().SetVisible(true);
  chart_.Repaint();
  const auto bounds = [&](int i) { return pie->Marks().Positions().GetPosition(i)->Bounds(); };
  for (int i = 0; i < pie->GetCount(); ++i) {
    const TPoint from = pie->Marks().Positions().GetPosition(i)->arrow_from;
    EXPECT_LT((bounds(i).Nearest({from.x, from.y}) - Point(from.x, from.y)).Length(), bounds(i).Height()) << i;
    EXPECT_FALSE(bounds(i).Overlaps(bounds((i + 1) % pie->GetCount()))) << i;
  }
}

TEST_F(ShownChart, HeldMarksFollowTheirPointsAlsoIntoAnotherOrder) {
  points_->Marks().SetVisible(true);
  using Offsets = std::map<std::string, TPoint>;
  const auto show = [&](double direction) {
    points_->Clear();
    points_->AddXY(direction * 100, 100, "Far");
    for (const int i : {1, 2, 3, 4, 5}) points_->AddXY(direction * i * i * 0.2, i, "Name " + IntToStr(i));
    chart_.Repaint();
    Offsets offsets;
    for (int i = 0; i < points_->GetCount(); ++i) {
      const TSeriesMarkPosition& mark = *points_->Marks().Positions().GetPosition(i);
      offsets[points_->GetPointLabel(i)] = mark.left_top - mark.arrow_from;
    }
    return offsets;
  };
  const auto farthest_move = [](const Offsets& from, const Offsets& to) {
    int farthest = 0;
    for (const auto& [name, offset] : from)
      farthest = std::max({farthest, std::abs(to.at(name).x - offset.x), std::abs(to.at(name).y - offset.y)});
    return farthest;
  };
  const Offsets before = show(1);
  chart_.HoldMarks();
  EXPECT_LE(farthest_move(before, show(-1)), 1);  // pixels
  testing::Wait(700);
  EXPECT_GT(farthest_move(before, show(-1)), 10);
}

}  // namespace
}  // namespace quillbox::chart
