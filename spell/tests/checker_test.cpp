#include "platform/base/ini_files.h"
#include "spell/reading/string_parser.h"
#include "spell/tests/checker_fixture.h"

namespace quillbox::spelling {
namespace {

class Checker : public SpellFolder {
 protected:
  Checker() {
    Prepare(spell_);
    spell_.OnPromptWord = [this](TObject*, const std::string& word, bool) { asked_.push_back(word); };
  }
  // The words at which a check stops when each is ignored.
  Words Stops(std::string text) {
    asked_.clear();
    for (spell_.CheckString(text); spell_.IsChecking();) spell_.Ignore();
    return asked_;
  }

  TProofSpell3Base spell_{nullptr};
  Words asked_;
};

TEST_F(Checker, StopsAtWhatNoDictionaryAndNoFilterAccepts) {
  const std::tuple<TSpellOptions, const char*, Words> cases[] = {
      {{}, "The CAT x 3.14 paris Paris don't", {"paris"}},
      {{soRepeated}, "the the  the cat cat", {"the the", "cat cat"}},
      {{soInternet}, "foo@bar.org http://a.bc/def www.xy www.xy/zz zz", {"zz"}},
      {{soHTML}, "<aa bb> cc <!--> dd --> <% ee > ff %> &gg; hh <ii", {"cc", "hh"}},
      {{soUpcase, soNumbers}, "NATO 2nd Nato", {"Nato"}},
      {{soAbbreviations}, "e.g. U.S.A. etc. Ph.D.", {"etc", "Ph.D."}},
      {{soQuoted}, "> qq", {}},
      {{soQuoted}, " > qq", {"qq"}}};
  for (const auto& [options, text, stops] : cases) {
    spell_.Configuration().SetSpellOptions(options);
    EXPECT_EQ(Stops(text), stops) << text;
  }
  spell_.ActiveCustomDictionary()->AddExclude("cat");
  EXPECT_EQ(Stops("cat cats"), Words{"cat"});
}

TEST_F(Checker, CarriesEachCommandOutAndTakesItBack) {
  const std::string original = "aa teh bb cc dd teh the the bb cc dd ee";
  std::string text = original;
  spell_.LearnChange("teh", "mat");
  spell_.CheckString(text);
  spell_.Change("zz");  // is asked about in its turn
  spell_.Change("cat");
  spell_.ChangeAll("on");
  spell_.IgnoreAll();
  spell_.Add();
  spell_.AutoCorrect("mat");
  spell_.IgnoreAll();  // not for a repeated word
  spell_.DeleteRepeated();
  EXPECT_EQ(asked_, (Words{"aa", "zz", "teh", "bb", "cc", "dd", "the the", "ee"}));
  EXPECT_EQ(text, "cat on bb cc mat on the bb cc mat ee");

  while (spell_.CanUndo()) spell_.Undo();
  EXPECT_EQ(text, original);
  EXPECT_EQ(spell_.BuildSuggestions("teh", 1), Words{"mat"}) << "as it was learned before";
  EXPECT_EQ(spell_.CurrentWord(), "aa");
  spell_.Cancel();
  EXPECT_TRUE(spell_.Cancelled());
  EXPECT_EQ(Stops("teh bb cc dd"), (Words{"teh", "bb", "cc", "dd"}));
}

TEST_F(Checker, ReadsTheLettersOfTheCodePage) {
  const std::tuple<CodePage, const char*, Words> cases[] = {
      {CodePage::Windows1252, "\x8Cuvres \xA1zola! c\x9Cur \xBCzz", {"\x8Cuvres", "zola", "c\x9Cur", "zz"}},
      {CodePage::Windows1250,
       "\xA3\xF3"
       "d\x9F qq\xBC",
       {"\xA3\xF3"
        "d\x9F",
        "qq\xBC"}}};
  const CodePage before = ProcessCodePage();
  for (const auto& [page, text, stops] : cases) {
    SetProcessCodePage(page);
    spell_.SetParsingEngine(std::make_unique<TMainParsingEngine>());
    EXPECT_EQ(Stops(text), stops);
  }
  SetProcessCodePage(before);
}

TEST_F(Checker, GoesOnAtTheWordInQuestionAfterTheUserWasAway) {
  std::string text = "foo bar";
  spell_.CheckString(text);
  spell_.Ignore();
  spell_.ResyncAfterActivation();
  EXPECT_EQ(asked_, (Words{"foo", "bar", "bar"}));
  spell_.Cancel();
}

class SelectedString : public TStringParser {
 public:
  SelectedString(std::string& text, int from, int to) : TStringParser(text), from_(from), to_(to) {}
  void GetSelectionPosition(TPoint& start, TPoint& end) override {
    start = {from_, 0};
    end = {to_, 0};
  }

 private:
  int from_, to_;
};

TEST_F(Checker, ChecksTheSelectionThenTheRest) {
  spell_.OnPromptWord = [this](TObject*, const std::string& word, bool) {
    asked_.push_back(word);
    word == "teh" ? spell_.Change("thesis") : spell_.Ignore();
  };
  std::string text = "aa teh bb";
  spell_.CheckParser(std::make_unique<SelectedString>(text, 4, 7), CheckMode::SelectionThenRest);
  EXPECT_EQ(asked_, (Words{"teh", "bb", "aa"}));
  EXPECT_EQ(text, "aa thesis bb");
  asked_.clear();
  spell_.CheckParser(std::make_unique<SelectedString>(text, 11, 11), CheckMode::SelectionThenRest);
  EXPECT_EQ(asked_, (Words{"bb", "aa"}));
}

TEST_F(Checker, NeedsNeitherAListenerNorADeepStack) {
  spell_.OnPromptWord = nullptr;
  std::string text;
  for (int i = 0; i < 100000; ++i) text += "zz ";
  spell_.CheckString(text);
  EXPECT_FALSE(spell_.IsChecking());
  EXPECT_EQ(spell_.WordsChecked(), 100000);
  EXPECT_EQ(spell_.WordCountOfString("a http://b.c d"), 2);
}

TEST_F(Checker, RanksSuggestionsAndLearnsFromChanges) {
  EXPECT_EQ(spell_.BuildSuggestions("teh", -1), (Words{"the", "tech", "tea", "ten"}));
  EXPECT_EQ(spell_.BuildSuggestions("reseeve", -1), Words{"receive"});
  EXPECT_EQ(spell_.BuildSuggestions("teh", 0), Words{});
  spell_.LearnChange("tan", "ten");
  spell_.LearnChange("teh", "mat");
  spell_.LearnChange("teh", "cat");
  EXPECT_EQ(spell_.BuildSuggestions("teh", -1), (Words{"cat", "ten", "tech", "tea", "the"}));

  spell_.OpenCustomDictionary("map.adu")->AddAutoCorrect("teh", "mapped");
  spell_.SetMappingDictionaryName("map.adu");
  EXPECT_EQ(spell_.BuildSuggestions("teh", -1), Words{"mapped"});
}

TEST_F(Checker, AWordThatLacksOnlyAccentsOrCapitalsIsFoundFirst) {
  SaveFile(Path("American.adm"),
           CompileDictionary({"muslin", "Muslim", "Gen\xE8ve", "merde", "m\xE8re", "mer", "d\xE9j\xE0",
                              "s\xE9"
                              "curit\xE9",
                              "scurit"},
                             {"French words", 1033}));
  TProofSpell3Base spell(nullptr);
  Prepare(spell);
  const auto first = [&](const std::string& word) { return spell.BuildSuggestions(word, 5).at(0); };
  EXPECT_EQ(first("mere"), "m\xE8re");
  EXPECT_EQ(first("muslim"), "Muslim");
  EXPECT_EQ(first("geneve"), "Gen\xE8ve");
  EXPECT_EQ(first("Deja"), "D\xE9j\xE0");
  EXPECT_EQ(first("SECURITE"),
            "S\xC9"
            "CURIT\xC9");
}

TEST_F(Checker, AWordAddedInOneProgramIsKnownInTheOther) {
  TProofSpell3Base other(nullptr);
  Prepare(other);
  for (TProofSpell3Base* each : {&spell_, &other}) each->SetKeepDictionariesActive(true);
  EXPECT_EQ(Stops("quux"), Words{"quux"});
  other.OnPromptWord = [&](TObject*, const std::string&, bool) { other.Add(); };
  std::string text = "quux";
  other.CheckString(text);
  EXPECT_EQ(Stops("quux"), Words{});

  Words told;
  other.OnSaveFailed = [&](TObject*, const std::string& message) { told.push_back(message); };
  SaveFile(Path("me.adu"), "something else");
  for (text = "zork"; told.size() < 2 && text.size() < 7; text += 'k') other.CheckString(text);
  EXPECT_EQ(told.size(), 1U);
}

TEST_F(Checker, TwoLongChecksLearnFromEachOtherBetweenTheirParts) {
  TProofSpell3Base other(nullptr);
  Prepare(other);
  other.OnPromptWord = [&](TObject*, const std::string&, bool) { other.Add(); };
  for (TProofSpell3Base* each : {&spell_, &other}) each->BeginMultiPartCheck();
  EXPECT_EQ(Stops("quux"), Words{"quux"});
  std::string text = "quux";
  other.CheckString(text);
  EXPECT_EQ(Stops("quux"), Words{});
}

TEST_F(Checker, SpeaksEnglishWhereTheCodePageLacksTheLettersOfItsLanguage) {
  spell_.UILanguage = ltPolish;
  EXPECT_EQ(spell_.GetString(lsSpelling), "Spelling");
  const CodePage before = ProcessCodePage();
  SetProcessCodePage(CodePage::Windows1250);
  EXPECT_EQ(spell_.GetString(lsSpelling), "Pisownia");
  SetProcessCodePage(before);
}

TEST_F(Checker, MakesRenamesAndDeletesUserDictionaries) {
  spell_.NewCustomDictionary("..\\names");
  spell_.ActiveCustomDictionary()->AddIgnore("quux");
  EXPECT_FALSE(spell_.RenameCustomDictionary("me.adu", "names"));
  EXPECT_TRUE(spell_.RenameCustomDictionary("me.adu", "../mine"));
  EXPECT_EQ(spell_.GetAvailableCustomDictionaries(), (Words{"mine.adu", "names.adu"}));
  EXPECT_TRUE(spell_.WordKnown("quux"));
  spell_.DeleteCustomDictionary("mine.adu");
  EXPECT_EQ(spell_.Configuration().GetActiveCustom(), "names.adu");
  EXPECT_EQ(FindFiles(folder_, "*.adu"), Words{"names.adu"});
  EXPECT_FALSE(spell_.WordKnown("quux"));
}

class ToldOfDamage : public TProofSpell3Base {
 public:
  using TProofSpell3Base::TProofSpell3Base;
  Words told;

 protected:
  void DictionaryDamaged(const std::string& message) override { told.push_back(message); }
};

TEST_F(Checker, TellsOfADamagedUserDictionaryAndDeletesIt) {
  SaveFile(Path("me.adu"), "something else");
  ToldOfDamage spell(nullptr);
  Prepare(spell);
  for (int i = 0; i < 2; ++i) {
    std::string text = "cat";
    spell.CheckString(text);
  }
  ASSERT_EQ(spell.told.size(), 1U);
  EXPECT_NE(spell.told[0].find(Path("me.adu")), std::string::npos);
  spell.DeleteCustomDictionary("me.adu");
  EXPECT_FALSE(FileExists(Path("me.adu")));
}

TEST_F(Checker, KeepsItsConfigurationInAFile) {
  const auto prepare = [this](TProofSpell3Base& spell) {
    Prepare(spell);
    spell.SetConfigStorage(csFile);
    spell.SetConfigFilename(Path("deep/Spell.cfg"));
  };
  {
    TProofSpell3Base first(nullptr);
    prepare(first);
    first.Configuration().SetSpellOptions({soHTML, soUser2});
    first.Configuration().SetActiveCustom("other.adu");
    first.Configuration().SetUserData("colour", "red");
  }
  TIniFile(Path("deep/Spell.cfg")).WriteString("me", "_soUpcase", "1");
  prepare(spell_);
  TProofConfig& config = spell_.Configuration();
  EXPECT_EQ(config.GetSpellOptions(), (TSpellOptions{soHTML, soUser2}));
  EXPECT_EQ(config.GetCustomDictionaries().GetCommaText(), "me.adu,other.adu");
  EXPECT_EQ(config.GetUserData("Colour"), "red");
  config.ResetToDefaults();
  EXPECT_EQ(config.GetActiveCustom(), "me.adu");
}

}  // namespace
}  // namespace quillbox::spelling
