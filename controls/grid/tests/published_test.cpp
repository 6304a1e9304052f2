#include <gtest/gtest.h>

#include "controls/grid/adv_grid.h"
#include "controls/grid/classes.h"
#include "controls/grid/entry/spin_edit.h"
#include "platform/base/filer.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/testing.h"

namespace quillbox {
namespace {

std::string Written(TComponent& component) {
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(component);
  return std::string(stream.Text());
}

void Read(TComponent& component, const std::string& text) {
  TMemoryStream stream(text);
  TReader(stream).ReadRootComponent(&component);
}

TEST(GridClasses, WhatCanBeSetComesBackFromAStream) {
  RegisterGridClasses();
  testing::StreamCheck check = testing::StreamCheckOfControls();
  check.targets.emplace_back([](TComponent* owner) -> TPersistent* { return new TImageList(owner); });
  check.exceptions = {{"TAdvStringGrid.ColumnSize.Save", "the widths come from its file"},
                      {"TAdvStringGrid.FilterActive", "hides the rows, whose texts are not stored"},
                      {"TAsgEditBtn.Height", "leaves room for a line"},
                      {"TAsgSpinEdit.Height", "leaves room for a line"},
                      {"TAsgSpinEdit.FloatValue", "the text, for one of its types"},
                      {"TAsgSpinEdit.DateValue", "the text, for one of its types"},
                      {"TAsgSpinEdit.TimeValue", "the text, for one of its types"}};
  EXPECT_EQ(check.Run(), "");
}

TEST(GridClasses, AHeightThatFitsTheRowsIsNotFittedAgain) {
  for (const int columns : {3, 20}) {
    TAdvStringGrid grid(nullptr), copy(nullptr);
    grid.SetBounds(0, 0, 250, 300);
    grid.SetColCount(columns);
    grid.SetDefaultRowHeight(16);
    grid.SetIntegralHeight(true);
    Read(copy, Written(grid));
    EXPECT_EQ(copy.GetHeight(), grid.GetHeight()) << columns;
  }
}

TEST(GridClasses, ASortRowThatIsNoHeadingAnyMoreCanBeReadAgain) {
  TAdvStringGrid grid(nullptr), copy(nullptr);
  grid.SetFixedRows(2);
  grid.SortSettings.SetRow(2);
  grid.SetFixedRows(1);
  Read(copy, Written(grid));
  EXPECT_EQ(copy.SortSettings.GetRow(), 2);
  EXPECT_THROW(copy.SortSettings.SetRow(2), Exception);
}

TEST(GridClasses, FewerFixedRowsThanNoneAreNone) {
  TAdvStringGrid grid(nullptr);
  SetProperty(grid, "FixedFooters", std::int64_t{-3});
  EXPECT_EQ(grid.FixedFooters, 0);
  EXPECT_NO_THROW(grid.SortRows());
}

TEST(GridClasses, ADateIsReadInTheMannerOfAnotherCountry) {
  const FormatSettings before = Formats();
  const ScopeExit restore([&] { Formats() = before; });
  TAsgSpinEdit edit(nullptr), copy(nullptr);
  edit.SpinType = sptDate;
  edit.SetDateValue(EncodeDate(2026, 2, 11));
  const std::string text = Written(edit);
  Formats().short_date_format = "dd.MM.yyyy";
  Formats().date_separator = '.';
  Read(copy, text);
  EXPECT_EQ(copy.GetText(), "11.02.2026");
}

TEST(GridClasses, APictureOnTheDiskTellsItsSize) {
  const std::string file = TempFileName("picture", ".bmp");
  TBitmap(6, 3).SaveToFile(file);
  TFilePicture picture;
  SetProperty(picture, "Filename", file);
  EXPECT_EQ(std::get<std::int64_t>(GetProperty(picture, "Width")), 6);
  EXPECT_EQ(std::get<std::int64_t>(GetProperty(picture, "Height")), 3);
  EXPECT_THROW(SetProperty(picture, "Height", std::int64_t{9}), EInvalidOperation);
}

}  // namespace
}  // namespace quillbox
