#include <gtest/gtest.h>

#include "platform/base/numbers.h"
#include "study/words/category_tree.h"
#include "study/words/counted_entries.h"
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
  EXPECT_EQ(AddWords(tree, animals, "  Dog cat,\r\ncat\tguinea_&_pig ,, c\xE4sar's _wolv* ", 0.5, options), 4);
  Formats().decimal_separator = '.';
  EXPECT_EQ(TextOf(tree),
            "ANIMALS\r\n\tdog (2)\r\n\tCAT (0.5)\r\n\tGUINEA_PIG (0.5)\r\n\tC\xC4SAR'S (0.5)\r\n\tWOLV* (0.5)\r\n");

  options.CaseSensitive = true;
  options.ValidChar2.clear();
  EXPECT_EQ(AddWords(tree, animals, "Dog's", 1, options), 1);
  EXPECT_EQ(animals.LastChild()->GetText(), "Dogs (1)");
}

TEST(CategoryTree, FindsWhatMakesUpARow) {
  TOutlineTree tree;
  TMemoryStream file(
      "PEOPLE\r\n\tFAMILY\r\n\t\tMUM (1)\r\n\t\tDAD (1)\r\n\tTHEY (1)\r\n"  // 1 to 5
      "ANIMALS\r\n\tFAMILY\r\n\t\tLION (1)\r\n\tLION (1)\r\n\t\r\nPEOPLE (1)\r\n");
  tree.LoadFromStream(file);
  tree.Delete(10);
  EngineOptions level1, level2, level3, paths, categories;
  level2.IncludeLevel = paths.IncludeLevel = categories.IncludeLevel = 2;
  level3.IncludeLevel = 3;
  paths.Collapse = categories.CatOnly = true;
  const struct {
    const EngineOptions& options;
    std::vector<std::string> rows;
    std::vector<int> entries;
  } cases[] = {
      {level1, {"people"}, {1, 10}},
      {level2, {"FAMILY"}, {2, 7}},
      {level2, {"PEOPLE"}, {10}},
      {level2, {"LION", "THEY"}, {5, 9}},
      {level3, {"PEOPLE", "LION"}, {8, 9, 10}},
      {level3, {"FAMILY"}, {}},
      {paths, {"PEOPLE/FAMILY"}, {2}},
      {categories, {"PEOPLE"}, {5, 10}},  // but not what counts for FAMILY
      {level1, {"LION"}, {}},
  };
  for (const auto& c : cases) {
    std::vector<int> found;
    for (const TOutlineNodePlus* node : EntriesOfRows(tree, c.rows, c.options, false))
      found.push_back(node->Index());
    EXPECT_EQ(found, c.entries) << c.rows[0] << " at " << c.options.IncludeLevel;
  }
  tree.GetItem(3)->SetChecked(false);
  EXPECT_EQ(EntriesOfRows(tree, {"FAMILY"}, level2, true), (std::vector{tree.GetItem(4), tree.GetItem(7)}));
  EXPECT_EQ(EntriesBelow(*tree.GetItem(1)), 4);
  EXPECT_EQ(LowestLevel(tree.Root()), 3);
  const std::vector lions{tree.GetItem(8), tree.GetItem(9)};
  tree.AddChild(*lions[0], "LION (2)");  // goes with the one above
  EXPECT_EQ(WordsNamed(tree, {"lion"}, level1), lions);
}

TEST(CategoryTree, ChangesOnlyThatPartOfAWord) {
  const struct {
    const char *text, *written;
    std::optional<std::string> name, weight;
    const char *new_text, *new_written;
  } cases[] = {
      {"R&D (0,5) units", "", {}, "2", "R&D (2) units", ""},
      {"Bush (-1)", "", "TREE", {}, "TREE (-1)", ""},
      {"???? (1)",
       "\xCE\x9A\xCE\x91\xCE\x9B\xCE\x9F (1)",
       {},
       "2",
       "???? (2)",
       "\xCE\x9A\xCE\x91\xCE\x9B\xCE\x9F (2)"},
      {"???? (1)", "\xCE\x9A\xCE\x91\xCE\x9B\xCE\x9F (1)", "TH\xC9", {}, "TH\xC9 (1)", "TH\xC3\x89 (1)"},
  };
  for (const auto& c : cases) {
    TOutlineTree tree;
    TOutlineNodePlus& word = *tree.AddChild(tree.Root(), "");
    word.SetText(c.text, c.written);
    ChangeWord(word, c.name, c.weight);
    EXPECT_EQ(word.GetText(), c.new_text);
    EXPECT_EQ(word.GetWritten(), c.new_written);
  }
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
  for (const auto& [bytes, text] : cases) {
    TOutlineTree tree;
    DictionaryText(bytes).Load(tree);
    EXPECT_EQ(TextOf(tree), text);
  }
  EXPECT_THROW(DictionaryText(std::string("\x89PNG\r\n\0\n\n", 9)), Exception);
}

TEST(DictionaryText, AnEditedFileKeepsItsForm) {
  struct File {
    std::string bytes, edited;  // with the first entry behind a new one, TH\xC9
    int lost;
  };
  const File files[] = {
      {"A\nB\n", "B\nTH\xC3\x89\nA\n", 0},  // other studies may read it in another code page
      {"CAF\xC9\r\n", "TH\xC9\r\nCAF\xC9\r\n", 0},
      {"\xEF\xBB\xBF"
       "A\r\n",
       "\xEF\xBB\xBF"
       "TH\xC3\x89\r\nA\r\n",
       0},
      {"\xCE\xB1\n\t\xCE\xB2\n\xCE\xB3\n", "\xCE\xB3\nTH\xC3\x89\n\xCE\xB1\n\t\xCE\xB2\n", 3},  // all read "?"
      {"\xC4\x8D"
       "aj\r\n",
       "TH\xC3\x89\r\n\xC4\x8D"
       "aj\r\n",
       1},  // a letter became its closest form
      {"CAFE\xCC\x81\r\n", "TH\xC3\x89\r\nCAFE\xCC\x81\r\n", 0},
  };
  for (const File& file : files) {
    const DictionaryText text(file.bytes);
    EXPECT_EQ(std::ssize(text.EntriesWithLostCharacters()), file.lost);
    TOutlineTree tree;
    text.Load(tree);
    EXPECT_EQ(text.Bytes(tree), file.bytes);
    TOutlineNodePlus& entry = *tree.AddChild(tree.Root(), "TH\xC9");
    tree.MoveTo(entry, *tree.GetItem(1), oaAdd);
    EXPECT_EQ(text.Bytes(tree), file.edited);
  }
}

TEST(DictionaryText, ReadsWhatItHasWritten) {
  // The last two letters of the first word are a letter in UTF-8 as well.
  for (const char* word : {"KR\xCD\x8E (1)", "TH\xC9 (1)"}) {
    const DictionaryText text("A\r\n");
    TOutlineTree tree, again;
    text.Load(tree);
    tree.AddChild(*tree.GetItem(1), word);
    const DictionaryText written(text.Bytes(tree));
    written.Load(again);
    EXPECT_EQ(TextOf(again), TextOf(tree));
    EXPECT_EQ(written.Bytes(again), text.Bytes(tree));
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
