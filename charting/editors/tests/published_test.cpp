#include <gtest/gtest.h>

#include "charting/editors/classes.h"
#include "charting/editors/series/series_editor.h"
#include "charting/editors/tools/tool_editors.h"
#include "charting/engine/registry/registry.h"
#include "platform/ui/testing.h"

namespace quillbox::chart {
namespace {

TEST(ChartEditorClasses, WhatCanBeSetComesBackFromAStream) {
  RegisterChartEditorClasses();
  // These are registered as soon as an editor opens.
  RegisterChartClasses();
  CreateSeriesEditor({}, nullptr);
  CreateToolEditor({}, nullptr);
  testing::StreamCheck check = testing::StreamCheckOfControls();
  check.exceptions = {{"TForm", "editors are made in code"}};
  for (const char* of_charts : {"TCustomChart", "TCustomChartElement", "TPlotFunction"})
    check.exceptions[of_charts] = "the tests of the engine go through them";
  EXPECT_EQ(check.Run(), "");
}

}  // namespace
}  // namespace quillbox::chart
