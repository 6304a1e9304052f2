#include <gtest/gtest.h>

#include "platform/ui/testing.h"
#include "spell/ui/classes.h"

namespace quillbox::spelling {
namespace {

TEST(SpellingClasses, WhatCanBeSetComesBackFromAStream) {
  RegisterSpellingClasses();
  testing::StreamCheck check = testing::StreamCheckOfControls();
  check.targets.emplace_back([](TComponent* owner) { return new TEdit(owner); });
  EXPECT_EQ(check.Run(), "");
}

}  // namespace
}  // namespace quillbox::spelling
