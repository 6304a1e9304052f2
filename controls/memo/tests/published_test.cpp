#include <gtest/gtest.h>

#include "controls/memo/classes.h"
#include "controls/memo/db_keyword_memo.h"
#include "platform/ui/testing.h"

namespace quillbox::memo {
namespace {

TEST(MemoClasses, WhatCanBeSetComesBackFromAStream) {
  RegisterMemoClasses();
  testing::StreamCheck check = testing::StreamCheckOfControls();
  check.targets.emplace_back([](TComponent* owner) { return new TMemoHighlighter(owner); });
  check.targets.emplace_back([](TComponent* owner) { return new TDataSource(owner); });
  check.change_part = [pictures = check.change_part](TPersistent& part) {
    auto* keys = dynamic_cast<TStartStopKeyList*>(&part);
    return keys ? keys->AddStartStopKey("{", "}", kWholeWord, kItalic, 2, 0, clYellow, kNoColor, true) == 0
                : pictures(part);
  };
  check.exceptions = {{"TDBKeywordMemo.Lines", "belong to its field"}};
  EXPECT_EQ(check.Run(), "");
}

}  // namespace
}  // namespace quillbox::memo
