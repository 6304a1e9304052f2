#include <gtest/gtest.h>

#include "controls/entry/color_array.h"
#include "controls/entry/entry_classes.h"
#include "controls/entry/notebook.h"
#include "platform/ui/testing.h"

namespace quillbox {
namespace {

TEST(EntryControls, WhatCanBeSetComesBackFromAStream) {
  RegisterEntryClasses();
  testing::StreamCheck check = testing::StreamCheckOfControls();
  check.prepare = [](TComponent& component) {
    auto* notebook = dynamic_cast<TOvcNotebook*>(&component);
    if (!notebook) return;
    notebook->SetBounds(0, 0, 200, 100);
    notebook->AddPage("First");
  };
  check.change_part = [pictures = check.change_part](TPersistent& part) {
    if (auto* colors = dynamic_cast<TColorArrayClass*>(&part)) return colors->Fill(clRed), true;
    if (auto* commands = dynamic_cast<TOvcCommandProcessor*>(&part)) return commands->NewTable("Own", true) > 0;
    return pictures(part);
  };
  check.exceptions = {{"TOvcNotebook.Hint", "is that of the shown page"},
                      {"TOvcAttachedLabel.FocusControl", "is its Control"},
                      {"TOvcRotatedLabel.Width", "follows AutoSize"},
                      {"TOvcRotatedLabel.Height", "follows AutoSize"}};
  for (const char* place : {"Left", "Top", "Width", "Height"})
    check.exceptions[std::string("TOvcTabPage.") + place] = "is chosen by its notebook";
  EXPECT_EQ(check.Run(), "");
}

}  // namespace
}  // namespace quillbox
