#include "study/words/word_file_slips.h"

#include "study/tests/word_files_fixture.h"
#include "study/words/category_tree.h"

using namespace quillbox;
using namespace quillbox::study;
using ::testing::AllOf;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::Not;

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
      {"", "", forgotten.c_str(), "park trees buses", "BUS*(1), TREES\r\nWithout a weight"},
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
    if (!*c.told)
      EXPECT_THAT(told, ElementsAre()) << c.dictionary << c.exclusion;
    else
      EXPECT_THAT(told, ElementsAre(HasSubstr(c.told))) << c.dictionary << c.exclusion;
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
  std::vector<std::string> told;
  const auto note = [&](const std::string& text) { told.push_back(text); };
  TProgress progress;
  for (int session = 0; session < 2; ++session) {
    Study study(folder.Line(), {{}, {}, note});
    study.Recount(progress);
    study.SaveOptions();
  }
  EXPECT_THAT(told, ElementsAre("L'\xC9"
                                "COLE stands in 2 texts, D'\xC9"
                                "COLE in 1. To count them, add them to the dictionary. If all texts are French, "
                                "switch on its stemming instead."));
}

TEST_F(WordFilesTest, AForgottenWeightIsToldOnceButNoCategoryWhoseWordsAreUnticked) {
  SaveFile(pets, "DOG\r\nOWL\r\n");  // a list of words
  Open("Category List=Pets.CAT\r\n");
  EXPECT_EQ(Frequency("CAT"), 1);
  EXPECT_THAT(told, ElementsAre(AllOf(HasSubstr("DOG, OWL"), HasSubstr("Without a weight"))));

  told.clear();
  SaveFile(pets, "PETS\r\n\tDOG (1)\r\n\tCAT\r\n");
  Open("Category List=Pets.CAT\r\n");
  EXPECT_EQ(Frequency("PETS"), 1);
  EXPECT_EQ(Frequency("PETS"), 1);
  EXPECT_THAT(told, ElementsAre(HasSubstr("Without a weight")));

  told.clear();
  SaveFile(pets, "PETS\r\n\tDOG (1)\r\n\tBIRDS\r\n\t\tOWL (1)\r\n");
  Open("Category List=Pets.CAT\r\nSelect items=1\r\nUnselected items=PETS\\BIRDS\\OWL\r\n");
  EXPECT_EQ(Frequency("PETS"), 1);
  EXPECT_EQ(Frequency("OWL"), 1);
  EXPECT_THAT(told, ElementsAre());
}

TEST_F(WordFilesTest, EntriesThatCannotCountAreToldOnce) {
  SaveFile(pets, "PETS\r\n\tDOG (1)\r\n\tIN_CAF\xC3\x89 (1)\r\n");
  SaveFile(folder.InFolder("Own.EXC"), "IN\r\nAND\r\n");
  Open("Category List=Pets.CAT\r\nCategorization=1\r\nExclusion List=Own.EXC\r\nExclusion=1\r\n");
  for (int session = 0; session < 2; ++session) {
    EXPECT_EQ(Frequency("PETS"), 1);
    EXPECT_THAT(told, ElementsAre(HasSubstr("IN_CAF\xC9")));
    study->SaveOptions();
    OpenAgain();
  }
  AddWord("AND_CAT (1)");
  AddWord("OLD DOG (1)");
  Frequency("PETS");
  EXPECT_THAT(told,
              ElementsAre(testing::_, AllOf(HasSubstr("AND_CAT"), HasSubstr("OLD DOG"), Not(HasSubstr("IN_")))));
  study->Dictionary().Tree().Delete(3);  // she mends them one by one
  Frequency("PETS");
  EXPECT_EQ(told.size(), 2u);
  study->ChangeOptions([](Options& options) { options.SubstitutionActive = false; });
  Frequency("DOG");
  study->ChangeOptions([](Options& options) { options.SubstitutionActive = true; });
  Frequency("PETS");
  EXPECT_EQ(told.size(), 2u);
}

TEST_F(WordFilesTest, EntriesAreNotToldAnewAfterTheirFileWasAway) {
  SaveFile(pets, "PETS\r\n\tDOG (1)\r\n\tCAT\r\n\t\xD0\x96\xD0\x96 (1)\r\n");
  Open("Category List=Pets.CAT\r\nCategorization=1\r\n");
  const std::string away = folder.InFolder("away");
  for (const auto& [from, to] : {std::pair(pets, away), {away, pets}}) {
    Frequency("DOG");
    study->SaveOptions();
    study.reset();
    RenameFile(from, to);
    OpenAgain();
  }
  EXPECT_EQ(Frequency("PETS"), 1);
  EXPECT_THAT(told,
              ElementsAre(HasSubstr("holds letters"), HasSubstr("Without a weight"), HasSubstr("is not there")));
}

TEST_F(WordFilesTest, ARowThatHoldsOnlyTheNameOfItsCategoryIsToldOnce) {
  SaveFile(pets, "CAT\r\n\tPETS\r\n\t\tDOG (1)\r\nOWL\r\n\tEMU (1)\r\n\tOWL (1)\r\nGNU\r\n\tYAK (1)\r\n");
  Open("Category List=Pets.CAT\r\n");
  EXPECT_EQ(Frequency("CAT"), 2);
  EXPECT_THAT(told, ElementsAre());
  study->ChangeOptions([](Options& options) { options.IncludeLevel = 2; });
  for (int session = 0; session < 2; ++session) {
    EXPECT_EQ(Frequency("CAT") + Frequency("OWL") + Frequency("PETS"), 3);
    EXPECT_THAT(told, ElementsAre("CAT counts only the word \"cat\"."));
    study->SaveOptions();
    OpenAgain();
  }
}

TEST_F(WordFilesTest, ARowThatAddsUpCategoriesOfOneNameIsToldOnce) {
  SaveFile(pets, "FOOD\r\n\tGOOD\r\n\t\tDOG (1)\r\nSTAFF\r\n\tGOOD\r\n\t\tCAT (1)\r\n\tBAD\r\n\t\tYAK (1)\r\n");
  Open("Category List=Pets.CAT\r\n");
  Frequency("FOOD");
  EXPECT_THAT(told, ElementsAre());
  study->ChangeOptions([](Options& options) { options.IncludeLevel = 2; });
  for (int count = 0; count < 2; ++count) {
    Frequency("GOOD");
    EXPECT_THAT(told,
                ElementsAre("GOOD adds up FOOD/GOOD, STAFF/GOOD. \"Use full path as category name\" counts each "
                            "on its own."));
    study->ChangeOptions([](Options& options) { options.Collapse = !options.Collapse; });
  }
}

TEST_F(WordFilesTest, AnEntryThatNoFileCanHoldDoesNotKeepTheOthersFromBeingSaved) {
  SaveFile(pets, "PETS\r\n\tDOG (1)\r\n");
  Open("Category List=Pets.CAT\r\n");
  EXPECT_THROW(AddWord(std::string(5000, 'A') + " (1)"), Exception);
  EXPECT_TRUE(AddWord("CAT (1)"));
  EXPECT_EQ(ReadFile(pets), "PETS\r\n\tDOG (1)\r\n\tCAT (1)\r\n");
}

TEST_F(WordFilesTest, AnExcludedCategoryIsToldOnceUnlessTheUserExcludesIt) {
  SaveFile(pets, "Pets\r\n\tDOG (1)\r\n");
  SaveFile(folder.InFolder("Own.EXC"), "PE*\r\n");
  Open("Category List=Pets.CAT\r\nExclusion List=Own.EXC\r\n");
  EXPECT_EQ(Frequency("PETS") + Frequency("PETS"), 0);
  EXPECT_THAT(told, ElementsAre(HasSubstr("PETS")));

  told.clear();
  SaveFile(folder.InFolder("Own.EXC"), "OWL\r\n");
  Open("Category List=Pets.CAT\r\nExclusion List=Own.EXC\r\n");
  EXPECT_EQ(Frequency("PETS"), 1);
  study->AddToExclusionList({"PETS"}, ExcludedAs::Words);  // which she types without a thought of the category
  EXPECT_EQ(Frequency("PETS"), 0);
  EXPECT_THAT(told, ElementsAre(HasSubstr("PETS")));

  told.clear();
  SaveFile(folder.InFolder("Own.EXC"), "OWL\r\n");
  Open("Category List=Pets.CAT\r\nExclusion List=Own.EXC\r\n");
  EXPECT_EQ(Frequency("PETS"), 1);
  study->AddToExclusionList({"PETS"});  // she has chosen it among the results
  EXPECT_EQ(Frequency("PETS"), 0);
  EXPECT_THAT(told, ElementsAre());

  study->Words().Edit(study->Dictionary(), [&] { study->Dictionary().Tree().Clear(); });
  Frequency("PETS");
  AddCategory("Pets", "CAT (1)");
  EXPECT_EQ(Frequency("PETS"), 0);
  EXPECT_THAT(told, ElementsAre(HasSubstr("PETS")));
}

// She excludes a plain word of a result; what gets its name later is another matter.
TEST_F(WordFilesTest, WhatIsNamedAfterAnExcludedWordIsTold) {
  SaveFile(pets, "BIRDS\r\n\tOWL\r\n\t\tIN (1)\r\n");
  SaveFile(folder.InFolder("Own.EXC"), "AND\r\n");
  Open("Category List=Pets.CAT\r\nExclusion List=Own.EXC\r\nExclude category names=1\r\n");
  ASSERT_EQ(Frequency("DOG") + Frequency("OWL") + Frequency("CAT"), 3);
  study->AddToExclusionList({"DOG", "OWL", "CAT"});
  study->SaveOptions();
  OpenAgain();
  EXPECT_EQ(Frequency("OWL"), 0);
  EXPECT_THAT(told, ElementsAre());

  AddCategory("Dog", "THE (1)");
  EXPECT_EQ(Frequency("DOG"), 0);
  EXPECT_THAT(told, ElementsAre(HasSubstr("DOG")));
  AddWord("CAT (1)");
  Frequency("CAT");
  EXPECT_THAT(told.back(), AllOf(HasSubstr("CAT"), Not(HasSubstr("DOG"))));
  study->ChangeOptions([](Options& options) { options.IncludeLevel = 2; });
  Frequency("OWL");
  EXPECT_THAT(told.back(), AllOf(HasSubstr("OWL"), Not(HasSubstr("DOG"))));
  for (const int level : {1, 2, 1, 2}) {
    study->ChangeOptions([&](Options& options) { options.IncludeLevel = level; });
    Frequency("OWL");
  }
  EXPECT_EQ(told.size(), 3u);
}

TEST_F(WordFilesTest, WhatACountLeavesOutIsSaidOnce) {
  SaveFile(pets, "CAF\xC9\r\n\tDOG (1)\r\nPETS\r\n\tCAT (1) \t\r\n");
  SaveFile(folder.InFolder("Own.EXC"), "caf\xE9 \r\n");
  Open("Category List=Pets.CAT\r\nExclusion List=Own.EXC\r\n");
  EXPECT_EQ(Frequency("PETS"), 1);
  EXPECT_EQ(Frequency("PETS"), 1);
  EXPECT_THAT(told, ElementsAre(HasSubstr("CAF\xC9")));
}

// Random edits against a plain model: what is excluded is told after the next count, unless she has excluded it by
// a row, with a question that names it.
TEST_F(WordFilesTest, EveryEntryThatStopsCountingIsToldOnce) {
  const std::vector<std::string> names = {"DOG", "CAT", "OWL", "THE"};
  SaveFile(pets, "BIRDS\r\n\tEMU (1)\r\n");
  SaveFile(folder.InFolder("Own.EXC"), "AND\r\n");
  Open("Category List=Pets.CAT\r\nExclusion List=Own.EXC\r\nExclude category names=1\r\n");
  std::map<std::string, std::set<std::string>> categories, counted_categories;  // with their words
  std::set<std::string> excluded, counted_excluded, known, counted;  // "DOG" for a category, "dog" for a word
  std::vector<std::string> counted_lines;
  RandomGenerator random(41);
  const auto node_of = [&](const std::string& path) -> outline::TOutlineNodePlus* {
    outline::TOutlineNodePlus* found = nullptr;
    ForEachNode(study->Dictionary().Tree(), [&](auto& node) {
      if (PathOf(node) == path) found = &node;
    });
    return found;
  };
  const auto troubles = [&] {
    std::set<std::string> all;
    for (const auto& [category, words] : categories) {
      for (const std::string& word : words) {
        if (excluded.contains(word))
          all.insert(AnsiLowerCase(word));
        else if (excluded.contains(category))
          all.insert(category);
      }
    }
    return all;
  };
  for (int step = 0; step < 400; ++step) {
    const std::string name = names[random.Next(4)], word = names[random.Next(4)];
    const int what = random.Next(6);
    SCOPED_TRACE(Format("step %d: %d %s %s", {step, what, name, word}));
    if (what == 0 && !categories.contains(name)) {
      AddCategory(name, word + " (1)");
      categories[name] = {word};
    } else if (what == 1 && categories.contains(name)) {
      study->Words().Edit(study->Dictionary(), [&] { study->Dictionary().Tree().Delete(*node_of(name)); });
      categories.erase(name);
    } else if (what == 2 && categories.contains(name) && categories[name].insert(word).second) {
      study->Words().Edit(study->Dictionary(),
                          [&] { study->Dictionary().Tree().AddChild(*node_of(name), word + " (1)"); });
    } else if (what == 3 && (counted.contains(name) || counted.contains("_" + name))) {
      study->AddToExclusionList({counted.contains(name) ? name : "_" + name});
      excluded.insert(name);
      if (counted.contains(name) && counted_categories.contains(name)) known.insert(name);
      for (const auto& [category, words] : counted_categories)
        for (const std::string& lost : words)
          if ((lost == name || category == name) && !counted_excluded.contains(lost) &&
              !counted_excluded.contains(category))
            known.insert(AnsiLowerCase(lost));
    } else if (what == 4 && excluded.erase(name)) {
      study->Words().Edit(study->ExclusionList(), [&] {
        outline::TOutlineTree& list = study->ExclusionList().Tree();
        for (int i = list.GetItemCount(); i > 0; --i)
          if (list.GetItem(i)->GetText() == name) list.Delete(i);
      });
    } else if (what == 5) {
      if (random.Next(3) == 0) {
        study->SaveOptions();
        OpenAgain();
      }
      told.clear();
      Frequency(name);
      counted.clear();
      for (int i = 0; i < study->LastCount()->CountedWords().GetCount(); ++i)
        counted.insert(study->LastCount()->CountedWords().Text(i));
      counted_categories = categories;
      counted_excluded = excluded;
      std::vector<std::string> lines = study->Dictionary().Lines();
      for (const std::string& line : study->ExclusionList().Lines()) lines.push_back(line);
      std::set<std::string> news;
      const std::set<std::string> all = troubles();
      if (lines != std::exchange(counted_lines, lines))
        std::erase_if(known, [&](const std::string& trouble) { return !all.contains(trouble); });
      for (const std::string& trouble : all)
        if (known.insert(trouble).second) news.insert(trouble);
      EXPECT_EQ(told.empty(), news.empty()) << (told.empty() ? *news.begin() : told[0]);
      for (const std::string& trouble : news) EXPECT_THAT(told, ElementsAre(HasSubstr(AnsiUpperCase(trouble))));
    }
  }
}
