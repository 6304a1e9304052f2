#include "engine/dictionary.h"

#include <gtest/gtest.h>

#include "engine/dictionary_files.h"
#include "engine/tests/fixture.h"

namespace quillbox {
namespace {

class DictionaryTest : public EngineTest {
 protected:
  static std::vector<std::string> Lines(const std::string& name) {
    TStringList list;
    list.LoadFromFile(name);
    std::vector<std::string> lines;
    for (int i = 0; i < list.GetCount(); ++i) lines.push_back(list[i]);
    return lines;
  }
};

TEST_F(DictionaryTest, CategoriesAtEveryLevel) {
  TStringList lines;
  lines.SetTextStr("Animals\n\tDogs\n\t\tPoodle (1)\n\tCat (2)\n\nPlants\n\tOak (1)\n");
  struct Case {
    int level;
    bool collapse, cat_only, exclude_names;
    const char *entries, *categories;
  };
  const Case cases[] = {
      {1, false, false, false, "CAT=ANIMALS*2 OAK=PLANTS*1 POODLE=ANIMALS*1", "ANIMALS 0 PLANTS 1"},
      {2, false, false, true, "CAT=CAT*2 OAK=OAK*1 POODLE=DOGS*1", "CAT 1 DOGS 0 OAK 2"},
      {2, false, false, false, "ANIMALS=ANIMALS*1 CAT=CAT*2 DOGS=DOGS*1 OAK=OAK*1 PLANTS=PLANTS*1 POODLE=DOGS*1",
       "ANIMALS 3 CAT 1 DOGS 0 OAK 2 PLANTS 4"},
      {2, false, true, true, "CAT=ANIMALS*2 OAK=PLANTS*1 POODLE=DOGS*1", "ANIMALS 1 DOGS 0 PLANTS 2"},
      {2, true, false, true, "CAT=ANIMALS/CAT*2 OAK=PLANTS/OAK*1 POODLE=ANIMALS/DOGS*1",
       "ANIMALS/CAT 1 ANIMALS/DOGS 0 PLANTS/OAK 2"},
      {3, false, false, true, "CAT=CAT*2 OAK=OAK*1 POODLE=POODLE*1", "CAT 1 OAK 2 POODLE 0"},
      {3, false, true, true, "CAT=ANIMALS*2 OAK=PLANTS*1 POODLE=DOGS*1", "ANIMALS 1 DOGS 0 PLANTS 2"},
  };
  for (const Case& c : cases) {
    EngineOptions options;
    options.IncludeLevel = c.level;
    options.Collapse = c.collapse;
    options.CatOnly = c.cat_only;
    options.ExcludeCName = c.exclude_names;
    TS_StringList entries, categories;
    LoadCategories(options, lines, entries, categories);
    std::string shown;
    for (int i = 0; i < entries.GetCount(); ++i)
      shown +=
          (i ? " " : "") + entries[i] + "=" + entries.GetCategory(i) + "*" + FloatToStr(entries.GetValue(i, 1));
    EXPECT_EQ(shown, c.entries) << c.level;
    EXPECT_EQ(Show(categories, 5), c.categories) << c.level;
  }

  EngineOptions options;
  TS_StringList entries, categories;
  lines.SetTextStr(std::string(16, 'A') + std::string(84, 'B') + "\n\tX (1)\n");
  LoadCategories(options, lines, entries, categories);
  EXPECT_EQ(categories[0], "..." + std::string(84, 'B'));

  const std::string wish = "/" + std::string(90, 'C');
  lines.SetTextStr("GOOD\n\t" + wish.substr(1) + "\n\t\tX (1)\nPOOR\n\t" + wish.substr(1) + "\n\t\tY (1)\n");
  options.IncludeLevel = 2;
  options.Collapse = options.ExcludeCName = true;
  LoadCategories(options, lines, entries, categories);
  EXPECT_EQ(Show(categories, 5), "GOOD" + wish + " 0 POOR" + wish + " 1") << "two long names with one end";
}

TEST_F(DictionaryTest, LinesTypedByHandMayGoOnWithBlanks) {
  UseDictionary("ANIMALS \r\n\tDOGS\t\r\n\r\n\t\tPOODLE (1)\t\r\n\t\tPUG (1) \t \r\n");
  UseExclusion("and\t\r\n");
  engine_.Options.IncludeLevel = 2;
  EXPECT_EQ(Count({"poodle and pug"}), "DOGS 2");
}

TEST_F(DictionaryTest, OnlyTheCheckedItems) {
  UseDictionary("ANIMALS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
  engine_.Options.CanSelect = true;
  engine_.Options.CheckedItems = {"ANIMALS", "\tCAT (1)"};
  EXPECT_EQ(Count({"dog cat"}), "ANIMALS 1 DOG 1");
}

TEST_F(DictionaryTest, ConvertsOldDictionaries) {
  const std::string old = Write("pets.SUB", "ANIMALS\tDOG\t1\r\nANIMALS\tCAT\t2\r\nANIMALSX\tOAK\t1\r\n");
  Write("pets.CAT", "OLD");
  const std::string converted = ConvertSubToCat(old);
  EXPECT_EQ(ExtractFileName(converted), "pets.CAT");
  EXPECT_EQ(Lines(converted),
            (std::vector<std::string>{"ANIMALS", "\tDOG (1)", "\tCAT (2)", "ANIMALSX", "\tOAK (1)"}));
  EXPECT_EQ(ReadFile(ChangeFileExt(old, ".~AT")), "OLD");
  const std::string lower = Write("more.sub", "A\tB\t1\r\n");
  EXPECT_EQ(ConvertSubToCat(lower), lower);
}

TEST_F(DictionaryTest, AddsExclusionsOnceAndKeepsTheLetterCase) {
  const std::string name = Write("words.exc", "and\r\nRun*\r\nthe\r\n");
  engine_.Options.ExclusionL = name;
  EXPECT_EQ(AddExclusionWord(engine_.Options, "RUNNING"), 0);
  EXPECT_EQ(AddExclusionWord(engine_.Options, "The"), 0);
  EXPECT_EQ(AddExclusionText(engine_.Options, "  one two  three one "), 3);
  EXPECT_EQ(Lines(name), (std::vector<std::string>{"and", "Run*", "one", "the", "three", "two"}));

  const std::string list = JoinPath(folder_, "list.txt");
  AppendWordsToFile(" b  a ", list);
  AppendWordsToFile("c", list);
  EXPECT_EQ(Lines(list), (std::vector<std::string>{"b", "a", "c"}));
}

}  // namespace
}  // namespace quillbox
