#include <gtest/gtest.h>

#include "controls/grid/classes.h"
#include "platform/ui/testing.h"

namespace quillbox {
namespace {

TEST(GridClasses, WhatCanBeSetComesBackFromAStream) {
  RegisterGridClasses();
  testing::StreamCheck check = testing::StreamCheckOfControls();
  check.targets.emplace_back([](TComponent* owner) -> TPersistent* { return new TImageList(owner); });
  check.exceptions = {{"TAdvStringGrid.ColumnSize.Save", "the widths come from its file"}};
  EXPECT_EQ(check.Run(), "");
}

}  // namespace
}  // namespace quillbox
