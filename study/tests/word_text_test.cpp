#include <gtest/gtest.h>

#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "study/words/category_tree.h"
#include "study/words/dictionary_text.h"

using namespace quillbox;
using namespace quillbox::outline;
using namespace quillbox::study;

namespace {

std::string TextOf(TOutlineTree& tree) {
  TMemoryStream stream;
  tree.SaveToStream(stream);
  return std::string(stream.Text());
}

}  // namespace

TEST(CategoryTree, AddsCleanWordsOnce) {
  EngineOptions options;
  TOutlineTree tree;
  TOutlineNodePlus& animals = CategoryBelow(tree, tree.Root(), "ANIMALS");
  tree.AddChild(animals, "dog (2)");
  EXPECT_EQ(&CategoryBelow(tree, tree.Root(), "Animals"), &animals);

  Formats().decimal_separator = ',';
  EXPECT_EQ(AddWords(tree, animals, "  Dog cat,  cat guinea_pig ,, c\xE4sar's wolv* ", 0.5, options), 4);
  Formats().decimal_separator = '.';
  EXPECT_EQ(TextOf(tree),
            "ANIMALS\r\n\tdog (2)\r\n\tCAT (0.5)\r\n\tGUINEA_PIG (0.5)\r\n\tC\xC4SAR'S (0.5)\r\n\tWOLV* (0.5)\r\n");

  options.CaseSensitive = true;
  options.ValidChar2.clear();
  EXPECT_EQ(AddWords(tree, animals, "Dog's", 1, options), 1);
  EXPECT_EQ(animals.LastChild()->GetText(), "Dogs (1)");
}

TEST(CategoryTree, FindsWhatResultsShow) {
  TOutlineTree tree;
  TMemoryStream file(
      "PEOPLE\r\n\tFamily\r\n\t\tMUM (1)\r\n\t\tDAD (1)\r\nANIMALS\r\n\tFAMILY\r\n\t\tLION (1)\r\n\tLION (1)\r\n");
  tree.LoadFromStream(file);
  const std::pair<std::vector<std::string>, std::vector<int>> cases[] = {
      {{"LION"}, {7, 8}},
      {{"FAMILY"}, {2, 6}},
      {{"PEOPLE/FAMILY", "MUM"}, {2}},  // what goes with its category is not listed again
      {{"LIO", "ANIMALS "}, {}},
  };
  for (const auto& [names, indexes] : cases) {
    std::vector<int> found;
    for (const TOutlineNodePlus* node : FindEntries(tree, names, {})) found.push_back(node->Index());
    EXPECT_EQ(found, indexes) << names[0];
  }
  EXPECT_EQ(EntriesBelow(*tree.GetItem(1)), 3);
  EXPECT_EQ(LowestLevel(tree.Root()), 3);
}

TEST(DictionaryText, TakesFilesOfOtherPrograms) {
  const std::pair<std::string, std::string> cases[] = {
      {"A\n\tB (1)\n", "A\r\n\tB (1)\r\n"},
      {"\xEF\xBB\xBF"
       "CAF\xC3\x89\r\n\r\n\t \r\nB",
       "CAF\xC9\r\nB\r\n"},
      {"CAF\xC9\r\n", "CAF\xC9\r\n"},
      {"A\r\n\tB\x1A\r\nC\r\n\x1A", "A\r\n\tB\r\nC\r\n"},
      {"", ""},
  };
  for (const auto& [bytes, text] : cases) EXPECT_EQ(DictionaryText(bytes).Text(), text);
  EXPECT_THROW(DictionaryText(std::string("\x89PNG\r\n\0\n\n", 9)), Exception);
}

TEST(DictionaryText, AnEditedFileKeepsItsForm) {
  struct File {
    std::string bytes, edited;  // with the entry TH\xC9 added
    int lost;
  };
  const File files[] = {
      {"A\n", "A\nTH\xC9\n", 0},
      {"CAF\xC9\r\n", "CAF\xC9\r\nTH\xC9\r\n", 0},
      {"\xEF\xBB\xBF"
       "A\r\n",
       "\xEF\xBB\xBF"
       "A\r\nTH\xC3\x89\r\n",
       0},
      {"\xCE\xB1\n\t\xCE\xB2\n", "\xCE\xB1\n\t\xCE\xB2\nTH\xC3\x89\n", 2},  // both read "?"
      {"\xC4\x8D"
       "aj\r\n",
       "\xC4\x8D"
       "aj\r\nTH\xC3\x89\r\n",
       1},  // a letter became its closest form
  };
  for (const File& file : files) {
    const DictionaryText text(file.bytes);
    EXPECT_EQ(text.EntriesWithLostCharacters(), file.lost);
    EXPECT_EQ(text.Bytes(text.Text()), file.bytes);
    EXPECT_EQ(text.Bytes(text.Text() + "TH\xC9\r\n"), file.edited);
  }
}

TEST(CategoryTree, TextsThatBeginWithALineEndStayOnTheirLevel) {
  for (const char* start : {"\r", "\n", "\r\n\t", "\x1A", "\x1A\r "}) {
    TOutlineTree tree;
    tree.AddChild(tree.Root(), start + std::string("FIRST"));
    tree.AddChild(tree.Root(), "SECOND")->SetText(start + std::string("SEC\nOND"));
    EXPECT_EQ(TextOf(tree), "FIRST\r\nSEC OND\r\n");
  }
}
