#include <cstring>

#include "spell/reading/string_parser.h"
#include "spell/support/paths.h"
#include "spell/tests/checker_fixture.h"
#include "spell/words/edit_distance.h"

namespace quillbox::spelling {
namespace {

TEST(Phonetics, CodesWordsByTheRulesOfTheirLanguage) {
  const std::tuple<int, const char*, const char*> cases[] = {{1033, "phone", "phn"},
                                                             {1033, "Knight", "knt"},
                                                             {1033, "letter", "letr"},
                                                             {1033, "catch", "cax"},
                                                             {1033, "thought", "tht"},
                                                             {1033, "school", "schl"},
                                                             {1033, "a", "a"},
                                                             {1033, "recieve", "resf"},
                                                             {1033, "boxes", "boks"},
                                                             {2057, "definately", "defntl"},
                                                             {0, "phone", "phm"},
                                                             {0, "letter", "ledr"},
                                                             {1036, "catch", "cadk"},
                                                             {1033, "neccessary", "neksr"},
                                                             {1033, "misunderstanding", "misntrst"}};
  TPhoneticsMap map;
  for (const auto& [language, word, code] : cases) {
    map.SetLanguage(language);
    EXPECT_EQ(map.GetPhoneticCode(word), code);
  }
}

TEST(EditDistance, CountsAnExchangeOnceAndIsNeverZeroForTwoWords) {
  const std::tuple<std::string, std::string, int> cases[] = {
      {"form", "from", 1}, {"abc", "abc", 0}, {"kitten", "sitting", 3},
      {"abab", "baba", 1}, {"", "ab", 2},     {std::string(300, 'a'), "aa", 300}};
  for (const auto& [a, b, distance] : cases) EXPECT_EQ(EditDistance(a, b), distance) << a;
}

TEST(Generator, TriesSlipsInTheirOrder) {
  const Words known = {"the", "tech", "te", "eh", "tea", "ten", "Teho", "Hello", "cat", "Sat"};
  const auto generate = [&](const std::string& word, int maximum) {
    Words list;
    TSuggestionsGenerator().GenerateWithCase(
        word, maximum, [&](std::string_view each) { return std::count(known.begin(), known.end(), each) > 0; },
        list);
    return list;
  };
  EXPECT_EQ(generate("teh", -1), (Words{"the", "tech", "te", "eh", "tea", "ten"}));
  EXPECT_EQ(generate("teh", 3).size(), 4U);
  EXPECT_EQ(generate("HeLLp", -1), Words{"Hello"});
  EXPECT_EQ(generate("thecat", -1), Words{"the cat"});
  EXPECT_EQ(generate("the.Sat", -1), Words{"the.  Sat"});
}

TEST_F(SpellFolder, ListsWordsThatSoundOrBeginAlike) {
  TMainDictionary dictionary;
  dictionary.LoadFromFile(Path("American.adm"));
  const auto alike = [&](const std::string& word, TPhoneticsMap&& map, int depth) {
    map.SetLanguage(1033);
    map.SetDepth(depth);
    Words list;
    dictionary.GetPhoneticSuggestions(word, map, list);
    std::sort(list.begin(), list.end());
    return list;
  };
  EXPECT_EQ(alike("phoan", {}, 2), Words{"phone"});
  EXPECT_EQ(alike("reseeve", {}, 2), Words{"receive"});
  EXPECT_EQ(alike("cat", TPrefixMap(), 3), (Words{"cat", "catalogue", "cats"}));
  EXPECT_EQ(alike("catal", TPrefixMap(), 5), Words{"catalogue"});
  EXPECT_EQ(alike("catx", TPrefixMap(), 4), Words{});
}

TEST(Tokenizer, KeepsNumbersAndAbbreviationsWhole) {
  const std::pair<std::string, Words> cases[] = {
      {"It's 3.14 e.g. U.S.A. 1.2.3. end.", {"It", "s", "3.14", "e.g.", "U.S.A.", "1.2.3.", "end"}},
      {"&nbsp;x AT&T e-mail 'word'", {"&nbsp", "x", "AT", "&T", "e", "mail", "word"}},
      {"etc. Ph.D. don\x92t", {"etc", "Ph.D.", "don", "t"}}};
  for (auto [text, words] : cases) {
    TStringParser parser(text);
    TMainParsingEngine engine;
    engine.Initialize(&parser, CheckMode::WholeText);
    Words read;
    for (std::string word; !(word = engine.GetNextWord()).empty();) read.push_back(word);
    EXPECT_EQ(read, words);
  }
}

TEST(PathMacros, AreReplacedOnce) {
  setenv("SPELL_TEST", "x", 1);
  EXPECT_EQ(ExpandPathMacros("%AppName%/%AppName%/50%/%SPELL_TEST%"), "Quillbox/%AppName%/50%/x");
}

// ---- User dictionaries ----

int NumberAt(const std::string& bytes, size_t offset) {
  std::int32_t number = 0;
  std::memcpy(&number, bytes.data() + offset, sizeof number);
  return number;
}

TEST(WordTable, LaysItsFileOutAndGrows) {
  WordTable table;
  table.AddEntry(EntryKind::Ignore, "abc", "");
  EXPECT_EQ(table.ToBytes().size(), 1154U);
  table.AddEntry(EntryKind::AutoCorrect, "teh", "the");
  const std::string bytes = table.ToBytes();
  const std::pair<size_t, int> numbers[] = {{121, 1},   {125, 0},  {129, 1},  {133, 2},
                                            {137, 251}, {1105, 1}, {1113, 6}, {1145, 14}};
  for (const auto& [offset, number] : numbers) EXPECT_EQ(NumberAt(bytes, offset), number) << offset;

  EXPECT_FALSE(table.AddEntry(EntryKind::Exclude, "abc", ""));
  EXPECT_FALSE(table.AddEntry(EntryKind::Ignore, std::string(501, 'x'), ""));
  // So many words come and go that no slot is left that was never used.
  for (int i = 0; i < 5000; ++i) {
    ASSERT_TRUE(table.AddEntry(EntryKind::Ignore, std::to_string(i), ""));
    ASSERT_TRUE(table.RemoveEntry(EntryKind::Ignore, std::to_string(i)));
  }
  for (int count = 3; count <= 63; ++count) {
    table.AddEntry(EntryKind::Exclude, std::to_string(count), "");
    EXPECT_EQ(NumberAt(table.ToBytes(), 137), count < 63 ? 251 : 509);
  }
  EXPECT_EQ(WordTable::FromBytes(table.ToBytes())->FindEntry("teh")->replacement, "the");
}

TEST_F(SpellFolder, TwoUsersOfADictionaryLoseNoWord) {
  std::string replacement;
  {
    TCustomDictionary one, other;
    one.SetFileName(Path("a.adu"));
    other.SetFileName(Path("a.adu"));
    one.AddAutoCorrect("teh", "the");
    one.Save();
    other.AddIgnore("abc");
    one.RemoveAutoCorrect("teh");
    one.AddAutoCorrect("teh", "tech");
  }
  TCustomDictionary later;
  later.SetFileName(Path("a.adu"));
  EXPECT_TRUE(later.IsIgnored("abc"));
  EXPECT_TRUE(later.GetAutoCorrectReplacement("teh", replacement));
  EXPECT_EQ(replacement, "tech");
}

TEST_F(SpellFolder, ADamagedDictionaryIsLeftAloneAndAnotherMakersBannerKept) {
  std::string foreign = WordTable().ToBytes();
  foreign.replace(0, 5, "Other");
  SaveFile(Path("a.adu"), foreign);
  TCustomDictionary words;
  words.SetFileName(Path("a.adu"));
  words.AddIgnore("abc");

  const std::string damaged = foreign.substr(0, 130);
  SaveFile(Path("a.adu"), damaged);
  EXPECT_FALSE(words.Save());
  words.SetActive(false);
  EXPECT_EQ(ReadFile(Path("a.adu")), damaged);
  TCustomDictionary refusing;
  refusing.SetFileName(Path("a.adu"));
  EXPECT_EQ(refusing.GetFileName(), "");

  SaveFile(Path("a.adu"), foreign);
  EXPECT_TRUE(words.Save());
  EXPECT_TRUE(ReadFile(Path("a.adu")).starts_with("Other"));
  EXPECT_TRUE(WordTable::FromBytes(ReadFile(Path("a.adu")))->FindEntry("abc"));
}

}  // namespace
}  // namespace quillbox::spelling
