#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "controls/entry/outline_lines.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox {

using namespace outline;

namespace {

using ::testing::ElementsAre;
using ::testing::HasSubstr;

// Every node as "level:text", with the error that ended the reading.
std::string Read(TOutlineTree& tree, const std::string& bytes) {
  std::string result;
  try {
    TMemoryStream stream(bytes);
    tree.LoadFromStream(stream);
  } catch (const EOutlineError& error) {
    result = error.Message() + "! ";
  }
  for (int i = 1; i <= tree.GetItemCount(); ++i) {
    const TOutlineNodePlus* node = tree.GetItem(i);
    result += (i > 1 ? " " : "") + std::to_string(node->GetLevel()) + ":" + node->GetText();
  }
  return result;
}

std::string Written(TOutlineTree& tree, bool checked_only = false) {
  TMemoryStream stream;
  tree.SaveToStream(stream, checked_only);
  return std::string(stream.Text());
}

TEST(OutlineText, ReadsIndentedLines) {
  const struct {
    std::string bytes, nodes;
  } cases[] = {
      {"", ""},
      {"A\r\n\tB\r\n\t\tC\r\nD\r\n", "1:A 2:B 3:C 1:D"},
      {"A\r\n B\r\n\t C\r\nD", "1:A 2:B 3:C 1:D"},  // blanks are levels too; no end of the last line
      {"A \r\n\r\nB\r\n", "1:A  1: 1:B"},           // blanks behind a text stay; an empty line is a node
      {"A\rB\r\n\nC", "1:A 1:B 1:\nC"},             // CR ends a line, LF is skipped only right behind it
      {"A\nB\n", "1:A\nB\n"},
      {"\tA\r\n\tB\r\n", "1:A 1:B"},
      {"A\r\nB\r\nC\x1A"
       "D\r\nE\r\n",
       "1:A 1:B 1:C"},
      {"A\r\n\x1A"
       "B",
       "1:A"},
      {"A\r\n\t\tB\r\nC", "File load error! 1:A"},
      {"\t\tA\r\nB", "File load error! "},
      {"\tA\r\nB\r\n", "File load error! 1:A"},  // above the level of the first line
      {"A\r\n\tB\r\n\t\tC\r\n\tD\r\nE", "1:A 2:B 3:C 2:D 1:E"},
  };
  for (const auto& c : cases) {
    TOutlineTree tree;
    EXPECT_EQ(Read(tree, c.bytes), c.nodes);
  }
}

TEST(OutlineText, LimitsLinesByTheWindow) {
  const auto line = [](int length) { return std::string(length, 'x') + "\r\n"; };
  const struct {
    std::string bytes;
    int nodes;  // -1: too long
  } cases[] = {
      {line(4094), 1},
      {line(4095), -1},
      {std::string(4095, 'x'), 1},  // everything is there before the window is full
      {line(10) + line(4094) + line(4094), 3},
      {line(0) + line(4092) + "A", 3},
      {line(0) + line(4093) + "A", -1},  // an empty line takes room of the next
      {line(4095) + "\x1A", -1},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.bytes.size());
    TOutlineTree tree;
    const std::string read = Read(tree, c.bytes);
    if (c.nodes < 0)
      EXPECT_THAT(read, HasSubstr("Line too long!"));
    else
      EXPECT_EQ(tree.GetItemCount(), c.nodes);
    EXPECT_EQ(tree.Incomplete(), c.nodes < 0);
  }
}

TEST(OutlineText, WritesWhatItReads) {
  const std::string file = "PLACES\r\n\tGREEN\r\n\t\tPARK (1)\r\n\t\tGARDEN \xC9T\xC9 (0.5)\r\n\r\nPEOPLE \r\n";
  TOutlineTree tree;
  Read(tree, file);
  EXPECT_EQ(Written(tree), file);
}

TEST(OutlineText, WritesWhateverWasRead) {
  RandomGenerator random(3);
  for (int i = 0; i < 3000; ++i) {
    std::string bytes;
    for (int k = random.Next(40); k > 0; --k) bytes += "ABB\t\t \r\r\r\n\n\x1A"[random.Next(12)];
    TOutlineTree tree, again;
    Read(tree, bytes);
    const std::string written = Written(tree);
    ASSERT_EQ(Read(again, written), Read(tree, written));
    ASSERT_FALSE(again.Incomplete());
    ASSERT_EQ(Written(again), written);
  }
}

TEST(OutlineText, KeepsEnteredTextsReadable) {
  TOutlineTree tree;
  tree.AddChild(tree.Root(), " \tone");
  tree.AddChild(tree.Root(),
                "two\r\nthree\x1A"
                "four");
  tree.AddChild(tree.Root(), "x")->SetText("\tfive\rsix");
  EXPECT_EQ(Written(tree), "one\r\ntwo three four\r\nfive six\r\n");
}

TEST(OutlineText, LeavesOutUncheckedEntriesWithAWeight) {
  TOutlineTree tree;
  Read(tree, "USA (North)\r\n\tMAINE (1)\r\n\tOHIO (1)\r\nDOG\r\nCAT (1)\r\n");
  for (int i = 1; i <= 5; ++i) tree.GetItem(i)->SetChecked(i == 2);
  EXPECT_EQ(Written(tree, true), "USA (North)\r\n\tMAINE (1)\r\nDOG\r\n");
}

class OutlineFiles : public ::testing::Test {
 protected:
  static void Load(TOutlineTree& tree, const std::string& name) {
    try {
      tree.LoadFromFile(name);
    } catch (const EOutlineError&) {
    }
  }
  std::string name_ = TempFileName("tree", ".CAT");
};

TEST_F(OutlineFiles, NeverLoseWhatCouldNotBeRead) {
  const std::string damaged = "A\r\nB\r\n\t\t\tC\r\nD\r\n";
  SaveFile(name_, damaged);
  TOutlineTree tree;
  Load(tree, name_);
  EXPECT_EQ(tree.GetItemCount(), 2);
  EXPECT_THROW(tree.SaveToFile(name_), EOutlineError);
  EXPECT_THROW(tree.SaveToFile(ExpandFileName(name_), true), EOutlineError);
  tree.Clear();
  EXPECT_THROW(tree.SaveToFile(name_), EOutlineError);
  EXPECT_EQ(ReadFile(name_), damaged);

  const std::string other = TempFileName("tree", ".CAT");
  tree.SaveToFile(other);
  SaveFile(name_, "A\r\n");
  Load(tree, name_);
  tree.SaveToFile(name_);  // read whole this time
}

TEST_F(OutlineFiles, StayAsTheyAreWhenSavingFails) {
  SaveFile(name_, "A\r\n");
  TOutlineTree tree;
  Load(tree, name_);
  tree.AddChild(tree.Root(), std::string(4095, 'x'));
  EXPECT_THROW(tree.SaveToFile(name_), EOutlineError);
  EXPECT_EQ(ReadFile(name_), "A\r\n");
  EXPECT_THROW(tree.LoadFromFile(name_ + ".missing"), EFOpenError);
  EXPECT_EQ(tree.GetItemCount(), 2);  // untouched
}

TEST(OutlineLines, NestByTheirBlanks) {
  TOutlineTree tree;
  TOutlineStrings lines(tree);
  EXPECT_THROW(lines.Add("\t\ttoo deep"), EOutlineError);
  for (const char* line : {" x", "\ty", "\t\tz", "w", "\t\tonly one below"}) lines.Add(line);
  EXPECT_EQ(lines.GetTextStr(), "x\r\n\ty\r\n\t\tz\r\nw\r\n\tonly one below\r\n");
  EXPECT_THROW(lines.Add("\t\t\t\tv"), EOutlineError);

  tree.GetItem(2)->Data = &tree.Root();
  lines.Put(1, "new");  // with all that was below
  EXPECT_EQ(lines.GetObject(1), &tree.Root());
  lines.Put(3, "last");
  lines.Insert(0, "first");
  EXPECT_EQ(lines.GetTextStr(), "first\r\nx\r\n\tnew\r\nw\r\n\tlast\r\n");
  EXPECT_THROW(lines.Insert(lines.GetCount(), "behind"), EOutlineError);
}

}  // namespace
}  // namespace quillbox
