#include "analysis_windows/maps/view_turner.h"

#include <gtest/gtest.h>

namespace quillbox::maps {
namespace {

TEST(ViewTurner, ADragAcrossTheChartTurnsByAHundredDegrees) {
  ViewTurner turner;
  turner.BeginDrag({0, 200}, {336, 343});
  EXPECT_EQ(turner.DragTo({400, 100}, {400, 200}), (ViewAngles{436, 393}));
}

TEST(ViewTurner, TheFirstSwingIsShortAndAllStayWithinTwentyFiveDegrees) {
  ViewTurner turner;
  turner.StartRocking({100, 200});
  for (int step = 1; step <= 13; ++step) EXPECT_EQ(turner.Rock().rotation, 100 - step);
  EXPECT_EQ(turner.Rock().rotation, 88);
  ViewAngles farthest;
  for (int step = 0; step < 500; ++step) {
    const ViewAngles view = turner.Rock();
    farthest = {std::max(farthest.rotation, std::abs(view.rotation - 100)),
                std::max(farthest.elevation, std::abs(view.elevation - 200))};
  }
  EXPECT_EQ(farthest, (ViewAngles{25, 25}));
}

}  // namespace
}  // namespace quillbox::maps
