#include <gtest/gtest.h>

#include "charting/engine/chart.h"
#include "charting/engine/registry/registry.h"
#include "charting/engine/tools/series_tools.h"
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

}  // namespace
}  // namespace quillbox::chart
