#include "engine/entry_fates.h"

#include "engine/tests/fixture.h"
#include "spell/dictionary_compiler.h"

namespace quillbox {
namespace {

using EntryFatesTest = EngineTest;

// Entries that count, and those that only miss in the texts, are no trouble.
std::string Troubles(const std::vector<EntryFate>& fates) {
  const std::pair<Fate, const char*> kNames[] = {
      {Fate::Excluded, "excluded"},
      {Fate::CategoryExcluded, "category excluded"},
      {Fate::Replaced, "replaced"},
      {Fate::NoWord, "no word"},
  };
  std::string text;
  for (const EntryFate& fate : fates)
    for (const auto& [kind, name] : kNames)
      if (fate.fate == kind)
        text += (text.empty() ? "" : ", ") + fate.entry + " " + name + (fate.by.empty() ? "" : " " + fate.by);
  return text;
}

// Each with what the texts count, which shows that it is true.
TEST_F(EntryFatesTest, AreWhatTheCountDoes) {
  const auto none = [](EngineOptions&) {};
  const auto by_word = [](EngineOptions& o) { o.IncludeLevel = 2, o.ExcludeCName = true; };
  const auto numbers = [](EngineOptions& o) { o.ProcessNumeric = true; };
  const auto stemming = [](EngineOptions& o) { o.StemmingActive = true; };
  const std::string signs =
      "X\r\n\tCOVID19 (1)\r\n\tR&D (1)\r\n\tR_D (1)\r\n\tE-MAIL* (1)\r\n\tO\x92NEIL (1)\r\n\t5G_NET (1)\r\n";
  struct Case {
    std::function<void(EngineOptions&)> set;
    std::string exclusion, dictionary, text, counted, fates, exclusion_fates;
  };
  const Case cases[] = {
      {none, "OTHER\r\nPAST*\r\nTHE\r\n",
       "OTHER\r\n\tDOG (1)\r\nPASTIME\r\n\tCAT (1)\r\nPETS\r\n\tPUG (1)\r\n\tTHE (1)\r\n",
       "the dog, the cat, the pug", "PETS 1",
       "CAT category excluded PAST*, DOG category excluded OTHER, THE excluded THE", ""},
      {by_word, "THE\r\n", "PETS\r\n\tDOG (1)\r\n\tTHE_DOG (1)\r\n\tDOG_THE (1)\r\n\tTHE* (1)\r\n", "the dog",
       "DOG 1", "THE_DOG excluded THE", ""},
      {by_word, "", "PETS\r\n\tDOG (1)\r\n\tTHE_DOG (1)\r\n", "the dog", "THE_DOG 1", "", ""},
      {none, "STREET_LIGHTS\r\n", "SAFE\r\n\tSTREET_LIGHTS (1)\r\n", "street lights", "",
       "STREET_LIGHTS excluded STREET_LIGHTS", ""},
      {none, "NOT\r\n", "CODES\r\n\tNOT_CONSIDER (1)\r\n\tNOT_SEEN (1)\r\n", "NOT_CONSIDER, not seen",
       "CODES 1 SEEN 1", "NOT_SEEN excluded NOT", ""},
      {by_word, "AND__\r\n", "PETS\r\n\tDOG (1)\r\n\tCAT__DOG (1)\r\n\tCAT_ (1)\r\n\t_CAT (1)\r\n", "cat and dog",
       "AND 1 CAT 1 DOG 1", "_CAT no word, CAT_ no word, CAT__DOG no word", "AND__ no word"},
      {by_word, "", "TOWN\r\n\tNEW YORK (1)\r\n\t*TOWN (1)\r\n\tSAN_* (1)\r\n\tPORT*_TOWN (1)\r\n",
       "New York, Chinatown, San Jose, Porto town", "CHINATOWN 1 NEW 1 PORTO 1 SAN_* 1 TOWN 1 YORK 1",
       "*TOWN no word, NEW YORK no word, PORT*_TOWN no word", ""},
      {none, "", signs, "covid19, r&d, e-mails, O'Neil, 5g net", "COVID 1 G 1 NET 1 X 3",
       "5G_NET no word, COVID19 no word, R&D no word", ""},
      {numbers, "", signs, "covid19, r&d, e-mails, O'Neil, 5g net", "X 5", "R&D no word", ""},
      {stemming, "",
       "PETS\r\n\tDOG (1)\r\n\tdogs (1)\r\n\tCATS (1)\r\n\tCAT* (1)\r\n\tMICE (1)\r\n\tWOMEN_AT_WORK (1)\r\n",
       "dogs, cats, mice, woman at work", "PETS 4", "", ""},
      {stemming, "AND\r\nDOG\r\nMICE\r\n", "PETS\r\n\tDOGS (1)\r\n", "dogs and mice, a mouse", "A 1 MOUSE 1",
       "DOGS excluded DOG", ""},
      {none, "IN THE END\r\nTHAT, THIS\r\n\xC0,\r\n2\r\n", "PETS\r\n\tCAT (1)\r\n", "that cat in the end",
       "END 1 IN 1 PETS 1 THAT 1 THE 1", "", "2 no word, \xC0, no word, IN THE END no word, THAT, THIS no word"},
      {none, "",
       "STATE\r\n\tNEW_YORK (1)\r\n\tNEW_YORK_STATE (1)\r\nTOWN\r\n\tNEW_YORK_CITY (1)\r\n\tYORK_CITY (1)\r\n",
       "New York City", "CITY 1 STATE 1", "NEW_YORK_CITY replaced NEW_YORK", ""},
      {none, "", "LACK\r\n\tLACK_OF (1)\r\n\tLACK_OF_EXPERIENCE (1)\r\nSKILL\r\n\tEXPERIENCE (1)\r\n",
       "lack of experience", "LACK 1 SKILL 1", "LACK_OF_EXPERIENCE replaced LACK_OF", ""},
  };
  for (const Case& c : cases) {
    engine_.Options = {};
    engine_.Options.MinStat = 1;
    Write("Words.adm", CompileDictionary({"cat", "dog", "mouse", "woman"}, {}));
    UseStemming("[Exceptions]\r\nmice=mouse\r\nwomen=woman\r\n[1]\r\ns=\r\n[2]\r\n[3]\r\n[4]\r\nWords.adm\r\n");
    engine_.Options.StemmingActive = false;
    if (!c.dictionary.empty()) UseDictionary(c.dictionary);
    UseExclusion(c.exclusion);
    c.set(engine_.Options);
    Count({c.text});
    engine_.SortCountedWords(WordOrder::Word);
    EXPECT_EQ(Show(engine_.CountedWords), c.counted) << c.dictionary;
    EXPECT_EQ(Troubles(engine_.EntryFates), c.fates) << c.dictionary;
    EXPECT_EQ(Troubles(engine_.ExclusionFates), c.exclusion_fates) << c.exclusion;
  }
}

TEST_F(EntryFatesTest, SayWhatAnotherExclusionWouldTake) {
  UseDictionary(
      "SAFETY\r\n\tSTREET_LIGHTS (1)\r\n\tSTREET_CRIME (1)\r\n\tDARK* (1)\r\nPETS\r\n\tDOG* (1)\r\n\tCAT (1)\r\n"
      "CODES\r\n\tMY_CODE (1)\r\n");
  UseExclusion("MY\r\n");
  UseStemming("[]\r\ns=\r\n");
  Count({"My street lights, my dogs in the dark, a cat. MY_CODE"});
  const std::pair<std::vector<std::string>, std::vector<std::string>> cases[] = {
      {{"STREET_LIGHTS"}, {"STREET_LIGHTS"}},
      {{"STREET"}, {"STREET_LIGHTS"}},  // whose first word it is; STREET_CRIME stands nowhere
      {{"MY_DOGS"}, {"DOG*"}},
      {{"A_CAT", "IN"}, {"CAT"}},
      {{"PETS"}, {"CAT", "DOG*"}},
      {{"IN_THE", "LIGHTS"}, {}},
      {{"MY_CODE"}, {"MY_CODE"}},
  };
  for (const auto& [words, lost] : cases) EXPECT_EQ(EntriesLostTo(words, engine_), lost) << words[0];
}

}  // namespace
}  // namespace quillbox
