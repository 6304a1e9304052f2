#include "study/words/word_file_slips.h"

#include "platform/base/counted.h"
#include "study/tests/word_files_fixture.h"
#include "study/words/category_tree.h"

using namespace quillbox;
using namespace quillbox::study;
using ::testing::AllOf;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::Not;

// Each is told with what the text counts, which shows that it really is one.
TEST(WordFileSlips, AreTheEntriesWithoutAnEffect) {
  struct Case {
    const char *options, *exclusion, *dictionary, *text, *counted, *slips;
  };
  const std::string cities = "CITY\r\n\tGREEN\r\n\t\tPARK (1)\r\n", waiting = "LATER\r\n\tSOON\r\n\tNEVER\r\n",
                    forgotten = cities + "\t\tTREES\r\n\tTRAFFIC\r\n\t\tBUS*(1)\r\n" + waiting,
                    unfinished = cities + waiting;
  const char *by_word = "Category level=2\r\nExclude category names=1\r\n", *stemming = "Stemming=1\r\n";
  const char* const signs =
      "X\r\n\tCOVID19 (1)\r\n\tR&D (1)\r\n\tR_D (1)\r\n\tE-MAIL* (1)\r\n\tO\x92NEIL (1)\r\n\t5G_NET (1)\r\n";
  const Case cases[] = {
      {"", "OTHER\r\nPAST*\r\nTHE\r\n",
       "OTHER\r\n\tDOG (1)\r\nPASTIME\r\n\tCAT (1)\r\nPETS\r\n\tPUG (1)\r\n\tTHE (1)\r\n",
       "the dog, the cat, the pug", "PETS 1", "0 OTHER, 0 PASTIME, 1 THE"},
      {by_word, "THE\r\n", "PETS\r\n\tDOG (1)\r\n\tTHE_DOG (1)\r\n\tDOG_THE (1)\r\n\tTHE* (1)\r\n", "the dog",
       "DOG 1", "1 THE_DOG"},
      {by_word, "", "PETS\r\n\tDOG (1)\r\n\tTHE_DOG (1)\r\n", "the dog", "THE_DOG 1", ""},
      {by_word, "AND__\r\n", "PETS\r\n\tDOG (1)\r\n\tCAT__DOG (1)\r\n\tCAT_ (1)\r\n\t_CAT (1)\r\n", "cat and dog",
       "AND 1, CAT 1, DOG 1", "6 AND__, 6 CAT_, 6 CAT__DOG, 6 _CAT"},
      {"", "", "PETS\r\n\tPUG\r\n", "the pug", "PUG 1, THE 1", "3 PUG"},
      {by_word, "",
       "BIG CITIES\r\n\tBIG CITIES (1)\r\n\tNEW YORK (1)\r\n\t*TOWN (1)\r\n\tSAN_* (1)\r\n\tPORT*_TOWN (1)\r\n",
       "New York, Chinatown, San Jose, Porto town", "CHINATOWN 1, NEW 1, PORTO 1, SAN_* 1, TOWN 1, YORK 1",
       "2 *TOWN, 2 NEW YORK, 2 PORT*_TOWN"},
      {"", "", signs, "covid19, r&d, e-mails, O'Neil, 5g net", "COVID 1, G 1, NET 1, X 3",
       "2 5G_NET, 2 COVID19, 2 R&D"},
      {"Numeric characters=1\r\n", "", signs, "covid19, r&d, e-mails, O'Neil, 5g net", "X 5", "2 R&D"},
      {"", "", unfinished.c_str(), "the park", "CITY 1, THE 1", ""},  // categories that wait for words
      {"", "", forgotten.c_str(), "park trees buses", "BUSES 1, CITY 1, TREES 1", "3 BUS*(1), 3 TREES"},
      {"Category level=2\r\n", "", forgotten.c_str(), "park trees", "GREEN 2", ""},  // names of categories count
      {"Select items=1\r\nUnselected items=PETS\\NEW CAT\r\n", "", "PETS\r\n\tDOG (1)\r\n\tNEW CAT (1)\r\n", "dog",
       "PETS 1", ""},
      {stemming, "",
       "PETS\r\n\tDOG (1)\r\n\tdogs (1)\r\n\tCATS (1)\r\n\tCAT* (1)\r\n\tMICE (1)\r\n\tWOMEN_AT_WORK (1)\r\n",
       "dogs, cats, mice", "MOUSE 1, PETS 2", "4 MICE, 4 WOMEN_AT_WORK"},
      {stemming, "AND\r\nDOG\r\nDOGS\r\nMICE\r\n", "", "dogs, cats and mice", "CAT 1, MOUSE 1", "5 MICE"},
      {"", "IN THE END\r\nTHAT, THIS\r\nBIG CITIES\r\n2\r\n'S\r\n",
       "BIG CITIES\r\n\tDOG (1)\r\nPETS\r\n\tCAT (1)\r\n", "that cat in the end",
       "END 1, IN 1, PETS 1, THAT 1, THE 1", "0 BIG CITIES, 2 IN THE END, 2 THAT, THIS"},
      {"", "",
       "STATE\r\n\tNEW_YORK (1)\r\n\tNEW_YORK_STATE (1)\r\nTOWN\r\n\tNEW_YORK_CITY (1)\r\n\tYORK_CITY (1)\r\n",
       "New York City", "CITY 1, STATE 1", "7 NEW_YORK_CITY"},
  };
  for (const Case& c : cases) {
    const TableFolder folder("TEXT,M,10,0;", {{c.text}});
    SaveFile(folder.InFolder("Own.CAT"), c.dictionary);
    SaveFile(folder.InFolder("Own.EXC"), c.exclusion);
    ForceDirectories(folder.InFolder("installed/Proof"));
    SaveFile(folder.InFolder("installed/Proof/Test.lem"),
             "[Exceptions]\r\nmice=mouse\r\nwomen=woman\r\n[1]\r\ns=\r\n");
    folder.WriteOptions(std::string("Category List=Own.CAT\r\nExclusion List=Own.EXC\r\n") + c.options);
    Study study(folder.Line());
    TProgress progress;
    study.Recount(progress);
    const Count& count = *study.LastCount();
    std::vector<std::string> counted, slips;
    for (int i = 0; i < count.CountedWords().GetCount(); ++i)
      counted.push_back(count.CountedWords().Text(i) + " " + FloatToStr(count.CountedWords().GetValue(i, 1)));
    for (const auto& [slip, entry] :
         FindSlips(study.Dictionary(), study.ExclusionList(), study.GetOptions(), count))
      slips.push_back(IntToStr(static_cast<int>(slip)) + " " + entry);
    EXPECT_EQ(SomeOf(counted), c.counted) << c.dictionary;
    EXPECT_EQ(SomeOf(slips), c.slips) << c.dictionary;
  }
}

TEST(WordFileSlips, AreNamedSoThatTheUserFindsThemAll) {
  WordFileSlips slips;
  for (int i = 10; i < 50; ++i) slips.emplace(Slip::NoBaseForm, "WORDS" + IntToStr(i));
  const std::string text = TextOf(slips);
  for (const auto& [slip, entry] : slips) EXPECT_THAT(text, ::testing::HasSubstr(entry));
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
                                "COLE in 1: switch on French stemming."));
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
    EXPECT_THAT(told, ElementsAre(HasSubstr("not the whole category of that name: CAT.")));
    study->SaveOptions();
    OpenAgain();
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
  AddCategory("Pets", "CAT (1)");
  EXPECT_EQ(Frequency("PETS"), 0);
  EXPECT_THAT(told, ElementsAre(HasSubstr("PETS")));
}

// She excludes a plain word of a result; what gets its name later is another matter.
TEST_F(WordFilesTest, WhatIsNamedAfterAnExcludedWordIsTold) {
  SaveFile(pets, "BIRDS\r\n\tOWL\r\n\t\tEMU (1)\r\n");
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

// Random edits against a plain model: what is excluded is told when that begins, unless she has excluded this very
// row.
TEST_F(WordFilesTest, EveryEntryThatStopsCountingIsToldOnce) {
  const std::vector<std::string> names = {"DOG", "CAT", "OWL", "THE"};
  SaveFile(pets, "BIRDS\r\n\tEMU (1)\r\n");
  SaveFile(folder.InFolder("Own.EXC"), "AND\r\n");
  Open("Category List=Pets.CAT\r\nExclusion List=Own.EXC\r\nExclude category names=1\r\n");
  std::map<std::string, std::set<std::string>> categories, counted_categories;  // with their words
  std::set<std::string> excluded, known, counted;  // "DOG" for a category, "dog" for a word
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
        if (excluded.contains(word)) all.insert(AnsiLowerCase(word));
        if (excluded.contains(category) && word != category) all.insert(category);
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
      if (counted.contains(name) && counted_categories.contains(name)) {
        known.insert(name);
        if (counted_categories[name].contains(name)) known.insert(AnsiLowerCase(name));
      }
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
      std::set<std::string> news;
      for (const std::string& trouble : troubles())
        if (known.insert(trouble).second) news.insert(trouble);
      EXPECT_EQ(told.empty(), news.empty()) << (told.empty() ? *news.begin() : told[0]);
      for (const std::string& trouble : news) EXPECT_THAT(told, ElementsAre(HasSubstr(AnsiUpperCase(trouble))));
    }
    std::erase_if(known, [&](const std::string& trouble) {
      const std::string entry = AnsiUpperCase(trouble);
      const bool stands = trouble == entry ? categories.contains(entry)
                                           : std::ranges::any_of(categories, [&](const auto& category) {
                                               return category.second.contains(entry);
                                             });
      return !stands || !excluded.contains(entry);
    });
  }
}
