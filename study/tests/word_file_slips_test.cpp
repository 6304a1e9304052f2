#include "study/words/word_file_slips.h"

#include "study/tests/word_files_fixture.h"
#include "study/words/category_tree.h"

using namespace quillbox;
using namespace quillbox::study;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::MatchesRegex;

// What a user is told after the count of a text; the engine's own tests go through all that can become of an entry.
TEST(WordFileSlips, SayWhatHelps) {
  struct Case {
    const char *options, *exclusion, *dictionary, *text, *told;
  };
  const std::string cities = "CITY\r\n\tGREEN\r\n\t\tPARK (1)\r\n", waiting = "LATER\r\n\tSOON\r\n\tNEVER\r\n",
                    forgotten = cities + "\t\tTREES\r\n\tTRAFFIC\r\n\t\tBUS*(1)\r\n" + waiting,
                    unfinished = cities + waiting;
  const Case cases[] = {
      {"", "STREET_LIGHTS\r\n", "SAFE\r\n\tSTREET_LIGHTS (1)\r\n", "street lights",
       "STREET_LIGHTS\r\nThey are on the exclusion list and do not count"},
      {"", "THE\r\n", "PETS\r\n\tTHE_DOG (1)\r\n", "the dog", "THE_DOG (THE)\r\nThey are on"},
      {"", "NOT\r\n", "CODES\r\n\tNOT_CONSIDER (1)\r\n", "NOT_CONSIDER", ""},
      {"", "", "LACK\r\n\tLACK_OF (1)\r\n\tLACK_OF_EXPERIENCE (1)\r\nSKILL\r\n\tEXPERIENCE (1)\r\n",
       "lack of experience", "LACK_OF_EXPERIENCE (LACK_OF)\r\n"},
      {"", "DOG\r\n", "DOG\r\n\tCAT (1)\r\n", "cat",
       "DOG\r\nThe exclusion list holds the names of these categories"},
      {"", "", "PETS\r\n\tPUG\r\n", "the pug", "PUG\r\nWithout a weight"},
      {"", "", unfinished.c_str(), "the park", ""},  // categories that wait for words
      {"", "", forgotten.c_str(), "park trees buses", "TREES, BUS*(1)\r\nWithout a weight"},
      {"Category level=2\r\n", "", forgotten.c_str(), "park trees", ""},  // names of categories count
      {"Select items=1\r\nUnselected items=PETS\\NEW CAT\r\n", "", "PETS\r\n\tDOG (1)\r\n\tNEW CAT (1)\r\n", "dog",
       ""},
      {"", "# mine\r\n2\r\n'S\r\n", "BIG CITIES\r\n\tBIG CITIES (1)\r\n", "big cities", ""},  // a saved cluster
  };
  for (const Case& c : cases) {
    const TableFolder folder("TEXT,M,10,0;", {{c.text}});
    SaveFile(folder.InFolder("Own.CAT"), c.dictionary);
    SaveFile(folder.InFolder("Own.EXC"), c.exclusion);
    folder.WriteOptions(std::string("Category List=Own.CAT\r\nExclusion List=Own.EXC\r\n") + c.options);
    std::vector<std::string> told;
    Study study(folder.Line(), {{}, {}, [&](const std::string& text) { told.push_back(text); }});
    TProgress progress;
    study.Recount(progress);
    const ListRemarks& remarks = study.LastCount()->GetOrigin().word_lists;
    EXPECT_THAT(remarks.text, HasSubstr(c.told)) << c.dictionary << c.exclusion;
    EXPECT_EQ(remarks.text.empty(), !*c.told) << remarks.text;
    EXPECT_THAT(told, ElementsAre());
  }
}

TEST(ElidedWords, AreNamedWithTheStemmingThatFindsThem) {
  const TableFolder folder("TEXT,M,10,0;", {{"L'\xE9"
                                             "cole, l'\xE9"
                                             "cole d'\xE9t\xE9"},
                                            {"l'\xE9"
                                             "cole"},
                                            {"d'\xE9"
                                             "cole, O'Neil"}});
  ForceDirectories(folder.InFolder("installed/Proof"));
  SaveFile(folder.InFolder("installed/Proof/English.lem"), "[]\r\n");
  SaveFile(folder.InFolder("installed/Proof/French.lem"), "[]\r\n[]\r\n[]\r\n[]\r\n[]\r\n[]\r\nl'\r\nd'\r\n");
  SaveFile(folder.InFolder("Own.CAT"),
           "LIEUX\r\n\t\xC9"
           "COLE (1)\r\n\tNEIL (1)\r\n");
  folder.WriteOptions("Category List=Own.CAT\r\nStemming rules=English\r\n");
  Study study(folder.Line());
  TProgress progress;
  study.Recount(progress);
  EXPECT_EQ(study.LastCount()->GetOrigin().word_lists.text,
            "\r\n\r\nL'\xC9"
            "COLE stands in 2 texts, D'\xC9"
            "COLE in 1. To count them, add them to the dictionary. If all texts are French, "
            "switch on its stemming instead.");
}

TEST_F(WordFilesTest, WhatACountKnowsOfTheListsIsThereAsLongAsItHolds) {
  SaveFile(pets, "PETS\r\n\tDOG (1)\r\n\tTHE_OWL (1)\r\n\tBIG DOG (1)\r\nCat\r\n\tOWL (1)\r\n");
  SaveFile(folder.InFolder("Own.EXC"), "THE\r\nC*\r\n");
  const auto remarks = [this] { return study->LastCount()->GetOrigin().word_lists.text; };
  const auto in_short = [this] { return study->LastCount()->GetOrigin().For(Reader::StatusLine); };
  Open("Category List=Pets.CAT\r\nExclusion List=Own.EXC\r\n");
  for (int session = 0; session < 2; ++session) {
    for (int count = 0; count < 2; ++count) EXPECT_EQ(Frequency("PETS"), 1);
    EXPECT_EQ(in_short(),
              ".  CAT is left out: its name is on the exclusion list.  2 entries have no effect: see "
              "\"Statistics...\"");
    EXPECT_THAT(remarks(), MatchesRegex(".*CAT\r\n.*THE_OWL .THE.\r\n.*BIG DOG\r\n.*"));
    study->SaveOptions();
    OpenAgain();
  }
  study->Words().Switch(study->ExclusionList(), false);
  EXPECT_EQ(Frequency("CAT"), 2);
  EXPECT_EQ(in_short(), ".  1 entry has no effect: see \"Statistics...\"");
  study->AddToExclusionList({"PETS"});
  Frequency("PETS");
  EXPECT_THAT(in_short(),
              HasSubstr(".  CAT, PETS are left out: their names are on the exclusion list.  2 entries"));
  study->AddToExclusionList({"DOG"});
  EXPECT_EQ(Frequency("PETS"), 0);
  EXPECT_THAT(remarks(), HasSubstr("DOG, THE_OWL"));
  study->Words().Edit(study->Dictionary(), [&] { study->Dictionary().Tree().Clear(); });
  Frequency("PETS");
  EXPECT_EQ(in_short() + remarks(), "");
  EXPECT_THAT(told, ElementsAre());
}

TEST_F(WordFilesTest, RowsThatCountLessOrMoreThanOneExpectsAreExplained) {
  SaveFile(pets,
           "CAT\r\n\tPETS\r\n\t\tDOG (1)\r\nOWL\r\n\tEMU (1)\r\n\tOWL (1)\r\nFOOD\r\n\tGOOD\r\n\t\tIN (1)\r\n"
           "STAFF\r\n\tGOOD\r\n\t\tTHE (1)\r\n\tBAD\r\n\t\tYAK (1)\r\n");
  Open("Category List=Pets.CAT\r\n");
  Frequency("CAT");
  EXPECT_EQ(study->LastCount()->GetOrigin().word_lists.text, "");
  study->ChangeOptions([](Options& options) { options.IncludeLevel = 2; });
  EXPECT_EQ(Frequency("CAT") + Frequency("OWL") + Frequency("PETS"), 3);
  EXPECT_EQ(
      study->LastCount()->GetOrigin().word_lists.text,
      "\r\n\r\nCAT counts only the word \"cat\".\r\n\r\nGOOD adds up FOOD/GOOD, STAFF/GOOD. \"Use full path as "
      "category name\" counts each on its own.");
  EXPECT_EQ(study->LastCount()->GetOrigin().For(Reader::StatusLine),
            ".  There are remarks on the word lists: see \"Statistics...\"");
}

TEST_F(WordFilesTest, AnEntryThatNoFileCanHoldDoesNotKeepTheOthersFromBeingSaved) {
  SaveFile(pets, "PETS\r\n\tDOG (1)\r\n");
  Open("Category List=Pets.CAT\r\n");
  EXPECT_THROW(AddWord(std::string(5000, 'A') + " (1)"), Exception);
  EXPECT_TRUE(AddWord("CAT (1)"));
  EXPECT_EQ(ReadFile(pets), "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
}
