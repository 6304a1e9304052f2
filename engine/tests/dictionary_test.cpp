#include "engine/dictionary.h"

#include <gmock/gmock.h>

#include "engine/dictionary_files.h"
#include "engine/entry_forms.h"
#include "engine/tests/fixture.h"
#include "engine/text_functions.h"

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

TEST_F(DictionaryTest, ACountSaysWhichEntriesCannotCount) {
  using ::testing::AllOf, ::testing::ElementsAre, ::testing::HasSubstr, ::testing::Not;
  UseDictionary("OTHER\r\n\tDOG (1)\r\nPASTIME\r\n\tCAT (1)\r\nPETS\r\n\tPUG (1)\r\n\tTHE (1)\r\n");
  UseExclusion("OTHER\r\nPAST*\r\nTHE\r\n");
  EXPECT_EQ(Count({"the dog, the cat, the pug"}), "PETS 1");
  EXPECT_THAT(engine_.Warnings, ElementsAre(AllOf(HasSubstr("OTHER"), HasSubstr("PASTIME"), Not(HasSubstr("PETS"))),
                                            HasSubstr("phrase:\r\n    THE\r\n\r\n")));
  engine_.Options.IncludeLevel = 2;  // each word for itself
  engine_.Options.ExcludeCName = true;
  UseDictionary("PETS\r\n\tDOG (1)\r\n\tTHE_DOG (1)\r\n\tDOG_THE (1)\r\n\tTHE* (1)\r\n");
  EXPECT_EQ(Count({"the dog"}), "DOG 1");
  EXPECT_THAT(engine_.Warnings, ElementsAre(HasSubstr("phrase:\r\n    THE_DOG\r\n\r\n")));
  engine_.Options.ExclusionActive = false;
  Count({"the dog"});
  EXPECT_THAT(engine_.Warnings, ElementsAre());

  UseDictionary("PETS\r\n\tPUG\r\n");
  Count({"the pug"});
  EXPECT_THAT(engine_.Warnings, ElementsAre(HasSubstr("No word of the dictionary has a weight")));

  UseDictionary(
      "BIG CITIES\r\n\tBIG CITIES (1)\r\n\tNEW YORK (1)\r\n\t*TOWN (1)\r\n\tSAN_* (1)\r\n\tPORT*_TOWN (1)\r\n");
  Count({"New York, Chinatown, San Jose, Porto town"});
  EXPECT_THAT(engine_.Warnings,
              ElementsAre(AllOf(HasSubstr("    *TOWN\r\n    NEW YORK\r\n    PORT*_TOWN\r\n\r\n"))));

  engine_.Options.IncludeLevel = 1;
  UseDictionary(
      "X\r\n\tCOVID19 (1)\r\n\tR&D (1)\r\n\tR_D (1)\r\n\tE-MAIL* (1)\r\n\tO\x92NEIL (1)\r\n\t5G_NET (1)\r\n");
  EXPECT_EQ(Count({"covid19, r&d, e-mails, O'Neil, 5g net"}), "COVID 1 G 1 NET 1 X 3");
  EXPECT_THAT(engine_.Warnings, ElementsAre(HasSubstr("    5G_NET\r\n    COVID19\r\n    R&D\r\n\r\n")));
  engine_.Options.ProcessNumeric = true;
  EXPECT_EQ(Count({"covid19, r&d, e-mails, O'Neil, 5g net"}), "X 5");
  EXPECT_THAT(engine_.Warnings, ElementsAre(HasSubstr("written:\r\n    R&D\r\n\r\n")));
}

TEST_F(DictionaryTest, ACountNamesTheWordsWhoseWeightWasForgotten) {
  using ::testing::ElementsAre, ::testing::HasSubstr;
  const std::string full = "CITY\r\n\tGREEN\r\n\r\n\t\tPARK (1)\r\n", empty = "LATER\r\n\tSOON\r\n\tNEVER\r\n";
  UseDictionary(full + empty);
  Count({"the park"});
  EXPECT_THAT(engine_.Warnings, ElementsAre()) << "categories that wait for words";

  UseDictionary(full + "\t\tTREES\r\n\tTRAFFIC\r\n\t\tBUS*(1)\r\n" + empty);
  EXPECT_EQ(Count({"park trees buses"}), "BUSES 1 CITY 1 TREES 1");
  EXPECT_THAT(engine_.Warnings, ElementsAre(HasSubstr("none:\r\n    BUS*(1)\r\n    TREES\r\n\r\n")));

  engine_.Options.IncludeLevel = 2;
  EXPECT_EQ(Count({"park trees"}), "GREEN 2");
  EXPECT_THAT(engine_.Warnings, ElementsAre()) << "names of categories count";
}

TEST_F(DictionaryTest, WhatStandsInATextIsFoundAsTheEntryThatItBecomes) {
  UseStemming("[Exceptions]\r\nmice=mouse\r\nfound=find\r\n[1]\r\ns=\r\n");
  for (const char* written : {"SHOPS_CLOSE_EARLY", "MICE", "Found", "SHOP", "SHOPS_*"}) {
    const std::string entry = EntryForms(engine_.Options).Of(written);
    UseDictionary("X\r\n\t" + entry + " (1)\r\n");
    const std::string text = ReplaceText(ReplaceText(written, "_", " "), "*", "close");
    EXPECT_EQ(Count({text}), "X 1") << entry;
  }
  EXPECT_EQ(EntryForms(engine_.Options).Of("SH?PS"), "SH?PS");
  engine_.Options.StemmingActive = false;
  EXPECT_EQ(EntryForms(engine_.Options).Of("SHOPS_CLOSE"), "SHOPS_CLOSE");
}

TEST_F(DictionaryTest, ACountNamesTheEntriesThatStemmingMisses) {
  UseStemming("[Exceptions]\r\nmice=mouse\r\nwomen=woman\r\n[1]\r\ns=\r\n");
  UseDictionary(
      "PETS\r\n\tDOG (1)\r\n\tdogs (1)\r\n\tCATS (1)\r\n\tCAT* (1)\r\n\tMICE (1)\r\n\tWOMEN_AT_WORK (1)\r\n");
  EXPECT_EQ(Count({"dogs, cats and mice"}), "AND 1 MOUSE 1 PETS 2");
  EXPECT_THAT(engine_.Warnings,
              ::testing::Contains(::testing::HasSubstr("found:\r\n    MICE\r\n    WOMEN_AT_WORK\r\n\r\n")));
  engine_.Options.StemmingActive = false;
  Count({"mice"});
  EXPECT_THAT(engine_.Warnings, ::testing::IsEmpty());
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

  TStringList lines;
  EXPECT_EQ(CategoryLevels(lines), 1);
  lines.SetTextStr("A\n\tB\n\t\t\tC (1)\n\tD\n");
  EXPECT_EQ(CategoryLevels(lines), 4);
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
