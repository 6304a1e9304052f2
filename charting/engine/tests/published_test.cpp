#include <gtest/gtest.h>

#include "charting/engine/chart.h"
#include "charting/engine/registry/registry.h"
#include "charting/engine/tools/series_tools.h"
#include "platform/base/filer.h"
#include "platform/ui/testing.h"

namespace quillbox::chart {
namespace {

TEST(ChartClasses, WhatCanBeSetComesBackFromAStream) {
  RegisterChartClasses();
  testing::StreamCheck check = testing::StreamCheckOfControls();
  check.prepare = [](TComponent& component) {
    if (auto* tool = dynamic_cast<TCursorTool*>(&component)) {
      tool->SetXValue(1);
      tool->SetYValue(1);
    }
    if (auto* chart = dynamic_cast<TChart*>(&component))
      for (TChartAxis* axis : chart->Axes()) axis->SetMinMax(1, 10);
  };
  check.exceptions = {{"TChartChart", "its table is that of TChart"},
                      {"TCustomAxisPanel.Page", "without points there is one only"}};
  EXPECT_EQ(check.Run(), "");
}

TEST(ChartClasses, AChartKeepsItsPlaceOnAFormAndNotInItsFile) {
  RegisterChartClasses();
  TForm form, copy;
  auto* chart = Make<TChart>(&form);
  chart->SetName("Sales");
  chart->SetBounds(30, 40, 300, 200);
  chart->SetHint("By region");
  chart->SetEnabled(false);
  auto* hidden = Make<TChart>(&form);
  hidden->SetName("Hidden");
  hidden->SetAlign(alBottom);
  hidden->SetVisible(false);
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(form);
  stream.SetPosition(0);
  TReader(stream).ReadRootComponent(&copy);
  auto& read = testing::Find<TChart>(copy, "Sales");
  EXPECT_EQ(read.BoundsRect(), (TRect{30, 40, 330, 240}));
  EXPECT_EQ(read.GetHint(), "By region");
  EXPECT_FALSE(read.GetEnabled());
  auto& read_hidden = testing::Find<TChart>(copy, "Hidden");
  EXPECT_EQ(read_hidden.GetAlign(), alBottom);
  EXPECT_FALSE(read_hidden.GetVisible());

  TChart alone(nullptr);
  alone.SetBounds(0, 0, 300, 200);
  TMemoryStream file, file_of_alone;
  SaveChartToStream(*chart, file, true);
  SaveChartToStream(alone, file_of_alone, true);
  EXPECT_EQ(file.Text(), file_of_alone.Text());
}

}  // namespace
}  // namespace quillbox::chart
