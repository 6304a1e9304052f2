#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "controls/entry/outline.h"
#include "platform/base/filer.h"
#include "platform/ui/testing.h"

namespace quillbox {

using namespace outline;

namespace {

constexpr TShiftState kWithCtrl{.ctrl = true};

class Outline : public ::testing::Test {
 protected:
  Outline() {
    form_.SetClientSize(300, 200);
    tree_ = Make<TOutlineCPlus>(&form_);
    tree_->SetAlign(alClient);
    for (const char* line : {"A", "\tB", "\t\tC", "\tD", "E", "\tF"}) tree_->GetLines().Add(line);
    tree_->SetShowCheckBox(true);
    form_.Show();
    tree_->SetFocus();
  }
  // The text of the selected node; in the highlighted row stands the same one.
  std::string Selected() {
    const TOutlineNodePlus* node = tree_->SelectedNode();
    EXPECT_EQ(node, tree_->Tree().NodeAtRow(tree_->GetRow()));
    return node ? node->GetText() : "";
  }
  std::string Shown() {
    std::string texts;
    for (int row = 0; row < tree_->Tree().RowCount(); ++row) texts += tree_->Tree().NodeAtRow(row)->GetText();
    return texts;
  }
  int RowMiddle(int row) const { return row * tree_->GetItemHeight() + tree_->GetItemHeight() / 2; }
  int TextStart(int level) const { return tree_->GetItemHeight() * (level + 1) + 18 + 6; }

  TForm form_;
  TOutlineCPlus* tree_;
};

TEST_F(Outline, FollowsTheKeys) {
  const struct {
    int key;
    TShiftState shift;
    const char *selected, *shown;
  } steps[] = {
      {vkRight, {}, "A", "AE"},  // collapsed: nothing but a beep
      {vkReturn, {}, "A", "ABDE"},
      {vkRight, {}, "B", "ABDE"},
      {vkDown, kWithCtrl, "D", "ABDE"},
      {vkDown, kWithCtrl, "D", "ABDE"},
      {vkUp, kWithCtrl, "B", "ABDE"},
      {'+', {}, "B", "ABCDE"},
      {vkEnd, {}, "E", "ABCDE"},
      {'*', {}, "E", "ABCDEF"},
      {vkDown, {}, "F", "ABCDEF"},
      {vkLeft, {}, "E", "ABCDEF"},
      {vkLeft, {}, "E", "ABCDEF"},
      {vkHome, {}, "A", "ABCDEF"},
      {'-', {}, "A", "AEF"},
      {vkMultiply, kWithCtrl, "A", "ABCDEF"},
  };
  for (const auto& s : steps) {
    SCOPED_TRACE(s.key);
    if (s.key == '+' || s.key == '-' || s.key == '*')
      testing::TypeText(*tree_, std::string(1, static_cast<char>(s.key)));
    else
      testing::PressKey(*tree_, s.key, s.shift);
    EXPECT_EQ(Selected(), s.selected);
    EXPECT_EQ(Shown(), s.shown);
  }
}

TEST_F(Outline, FollowsTheMouse) {
  std::vector<int> checked;
  int clicks = 0;
  tree_->OnChecked = [&](TObject*, int index) { checked.push_back(index); };
  tree_->OnClick = [&](TObject*) { ++clicks; };
  testing::Click(*tree_, 8, RowMiddle(0));  // the mark for expanding
  EXPECT_EQ(Shown(), "ABDE");
  testing::Click(*tree_, TextStart(2) + 20, RowMiddle(1));
  EXPECT_EQ(Selected(), "B");
  EXPECT_TRUE(checked.empty());
  testing::DoubleClick(*tree_, TextStart(2) + 20, RowMiddle(1));
  EXPECT_EQ(Shown(), "ABCDE");
  testing::Click(*tree_, tree_->GetItemHeight() * 2 + 7, RowMiddle(3));  // the check box of D
  EXPECT_EQ(Selected(), "D");
  EXPECT_THAT(checked, ::testing::ElementsAre(4));
  EXPECT_FALSE(tree_->GetItem(4)->GetChecked());
  EXPECT_EQ(clicks, 4);

  EXPECT_EQ(tree_->GetItemAtPos(5, RowMiddle(4)), 5);
  EXPECT_EQ(tree_->GetItemAtPos(5, RowMiddle(6)), 0);
  tree_->Clear();
  EXPECT_EQ(tree_->GetItemAtPos(5, RowMiddle(0)), -1);
}

TEST_F(Outline, KeepsTheSelectionOnItsNode) {
  EXPECT_EQ(tree_->GetSelectedItem(), 1);
  tree_->FullExpand();
  tree_->SetSelectedItem(3);
  tree_->Insert(1, "first");
  EXPECT_EQ(Selected(), "C");
  tree_->GetItem(2)->SetExpanded(false);
  EXPECT_EQ(Selected(), "A");
  tree_->SetSelectedItem(5);  // hidden
  EXPECT_EQ(Selected(), "A");
  tree_->FullExpand();

  // What is left selected when the selected node is deleted.
  const struct {
    const char *deleted, *selected;
  } steps[] = {{"first", "A"}, {"B", "D"}, {"D", "A"}, {"E", "A"}, {"A", ""}};
  for (const auto& s : steps) {
    int index = 1;
    while (tree_->GetItem(index)->GetText() != s.deleted) ++index;
    tree_->SetSelectedItem(index);
    tree_->Delete(index);
    EXPECT_EQ(Selected(), s.selected);
  }
  EXPECT_EQ(tree_->GetSelectedItem(), 0);
  EXPECT_THROW(tree_->SetSelectedItem(0), EOutlineError);
  tree_->Add(0, "again");
  EXPECT_EQ(Selected(), "again");
}

TEST_F(Outline, CollectsChangesInAnUpdate) {
  tree_->BeginUpdate();
  for (int i = 0; i < 100; ++i) EXPECT_EQ(tree_->Add(0, "x"), -1);
  EXPECT_EQ(tree_->GetRowCount(), 2);
  tree_->EndUpdate();
  EXPECT_EQ(tree_->GetRowCount(), 102);
  EXPECT_EQ(tree_->GetItemCount(), 106);
}

TEST_F(Outline, TellsTheUserOfTooManyLevels) {
  std::string shown;
  Application().OnException = [&](TObject*, const std::exception& error) { shown = error.what(); };
  int index = 6;
  for (int level = 3; level <= 256; ++level) index = tree_->Add(index, "x");
  EXPECT_EQ(index, 260);
  EXPECT_EQ(tree_->Add(index, "x"), 0);
  EXPECT_EQ(shown, "Maximum outline depth exceeded");
  Application().OnException = nullptr;
}

TEST_F(Outline, ScrollsToTheEndOfLongTexts) {
  const auto bar = [&] { return tree_->GetScrollBar(false); };
  EXPECT_LE(bar().max, bar().page);
  tree_->GetItem(2)->SetText(std::string(200, 'w'));
  EXPECT_LE(bar().max, bar().page);  // not shown
  tree_->GetItem(1)->Expand();
  const int width = tree_->Font().Metrics().Width(std::string(200, 'w'));
  EXPECT_GT(bar().max, width);
  EXPECT_LT(bar().max, width + 120);
  testing::Wheel(*tree_, 10, 10, -120 * 1000, {.shift = true});
  EXPECT_EQ(bar().position, bar().max - bar().page);
  tree_->GetItem(1)->SetExpanded(false);
  EXPECT_EQ(bar().position, 0);
}

TEST_F(Outline, TravelsInAComponentStream) {
  tree_->PicturePlus() = TBitmap(15, 15);
  tree_->PictureOpen().SetSize(0, 0);  // none is wanted
  tree_->SetOutlineStyle(osTreeText);
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(*tree_);
  stream.SetPosition(0);
  TOutlineCPlus read(nullptr);
  TReader(stream).ReadRootComponent(&read);
  EXPECT_EQ(read.GetLines().GetTextStr(), tree_->GetLines().GetTextStr());
  EXPECT_EQ(read.GetSelectedItem(), 1);
  EXPECT_EQ(read.GetOutlineStyle(), osTreeText);
  EXPECT_TRUE(read.GetShowCheckBox());
  EXPECT_EQ(read.PicturePlus().GetWidth(), 15);
  EXPECT_TRUE(read.PictureOpen().Empty());
  EXPECT_FALSE(read.PictureClosed().Empty());
}

TEST_F(Outline, MovesADraggedNode) {
  tree_->FullExpand();
  tree_->DragNodes = true;
  const auto drag = [&](int from, int level, int to, int offset) {
    testing::Drag(*tree_, {TextStart(level), RowMiddle(from)}, {TextStart(level) + 5, RowMiddle(to) + offset});
    return std::string(tree_->GetLines().GetTextStr());
  };
  EXPECT_EQ(drag(5, 2, 2, 0), "A\r\n\tB\r\n\t\tC\r\n\t\t\tF\r\n\tD\r\nE\r\n");  // onto C
  EXPECT_EQ(Selected(), "C");                                                   // which is collapsed
  const int edge = tree_->GetItemHeight() / 2 - 1;
  EXPECT_EQ(drag(4, 1, 0, -edge), "E\r\nA\r\n\tB\r\n\t\tC\r\n\t\t\tF\r\n\tD\r\n");  // above A
  EXPECT_EQ(drag(1, 1, 2, 0), "E\r\nA\r\n\tB\r\n\t\tC\r\n\t\t\tF\r\n\tD\r\n");      // not into itself

  // A key that is pressed on the way chooses another node, and does not drag it.
  tree_->OnDragOver = [&](TObject*, TObject*, int, int, bool&) { tree_->SetSelectedItem(3); };
  EXPECT_EQ(drag(4, 2, 0, 0), "E\r\n\tD\r\nA\r\n\tB\r\n\t\tC\r\n\t\t\tF\r\n");
}

TEST_F(Outline, ScrollsUnderWhateverIsDraggedToItsEdge) {
  for (int i = 0; i < 40; ++i) tree_->GetLines().Add("More");
  TListBox words(&form_);
  words.SetParent(&form_);
  words.DragMode = dmAutomatic;
  tree_->OnDragOver = [&](TObject*, TObject* source, int, int, bool& accept) { accept = source == &words; };
  words.BeginDrag(true);
  testing::MoveMouse(*tree_, 40, tree_->ClientHeight() - 4);
  testing::Wait(200);
  EXPECT_GT(tree_->GetTopRow(), 0);
  testing::Click(*tree_, 40, tree_->ClientHeight() - 4);
}

TEST_F(Outline, ASlipDuringAClickMovesNothing) {
  tree_->FullExpand();
  tree_->DragNodes = true;
  const std::string before = tree_->GetLines().GetTextStr();
  const int edge = RowMiddle(3) + tree_->GetItemHeight() / 2 - 1;
  testing::Drag(*tree_, {TextStart(2), edge}, {TextStart(2) + 3, edge + 9});
  EXPECT_EQ(tree_->GetLines().GetTextStr(), before);
}

TEST_F(Outline, TheRightButtonSelectsWhatItsMenuIsFor) {
  testing::Click(*tree_, TextStart(1), RowMiddle(1), mbRight);
  EXPECT_EQ(Selected(), "E");
}

TEST_F(Outline, AsksForItsPlusAndMinus) {
  std::vector<TOutlinePicture> asked;
  tree_->OnGetBitmap = [&](TObject*, TOutlineNodePlus&, TOutlinePicture kind, const TBitmap*&) {
    asked.push_back(kind);
  };
  tree_->SetOutlineStyle(osPlusMinusText);
  testing::GrabImage(form_);
  EXPECT_THAT(asked, ::testing::Contains(opPlus));
}

}  // namespace
}  // namespace quillbox
