#include "engine/word_list.h"

#include <gtest/gtest.h>

#include <cmath>

#include "platform/base/files.h"

namespace quillbox {
namespace {

std::vector<std::string> Texts(const TS_StringList& list) {
  std::vector<std::string> texts;
  for (int i = 0; i < list.GetCount(); ++i) texts.push_back(list[i]);
  return texts;
}

TEST(WordList, CountsWordsAndTheirCases) {
  TS_StringList list;
  list.SetSorted(true);
  list.Accumulate("TREE", 7, 1);
  list.Accumulate("HOUSE", 7, 1);
  list.Accumulate("HOUSE", 7, 1);
  const int house = list.Accumulate("HOUSE", 9, 1);
  EXPECT_EQ(house, 0);
  EXPECT_EQ(list.GetValue(house, 1), 3);
  EXPECT_EQ(list.GetValue(house, 2), 2);
  EXPECT_EQ(list.GetValue(house, 3), 9);
  EXPECT_EQ(list.GetValue(house, 4), 2);

  // Case 0 is a new case every time, but not for AccumulateAt.
  for (int i = 0; i < 3; ++i) list.Accumulate("TREE", 0, 0.5);
  list.AccumulateAt(1, 0, 0.5);
  EXPECT_EQ(list.GetValue(1, 1), 3);
  EXPECT_EQ(list.GetValue(1, 2), 4);
  EXPECT_EQ(list.GetValue(-1, 1), 0);
  EXPECT_THROW(list.GetValue(0, 7), EListError);
}

TEST(WordList, TellsTextsApartByTheirBytesWhateverTheOrder) {
  TS_StringList list;
  for (const char* word : {"word", "Word", "BANK", "BANK", "\xC9t\xE9", "BANK"}) list.Add(word);
  EXPECT_EQ(list.IndexOf("Word"), 1);
  EXPECT_EQ(list.IndexOf("WORD"), -1);
  list.Duplicates = TDuplicates::Accept;
  list.SetSorted(true);
  EXPECT_EQ(list.IndexOf("BANK"), 0);
  int place = -1;
  EXPECT_FALSE(list.Find("BANKER", place));
  EXPECT_EQ(place, 3);
  list.Add("ABLE");
  EXPECT_EQ(list.IndexOf("BANK"), 1);  // also after many searches made an index
  for (int i = 0; i < 50; ++i) ASSERT_EQ(list.IndexOf("\xC9t\xE9"), 4);
  list.Delete(0);
  EXPECT_EQ(list.IndexOf("\xC9t\xE9"), 3);
  EXPECT_THROW(list.Put(0, "X"), EStringListError);
}

TEST(WordList, SortsByValueThenByTextOrEnding) {
  TS_StringList list;
  const std::pair<const char*, double> words[] = {{"SING", 3},   {"HUGE", 250000},    {"ABLE", 3.4},
                                                  {"RUNS", 0.3}, {"FISH", 0.1 + 0.2}, {"CATS", 3.5},
                                                  {"BIG", 10},   {"ODD", -7},         {"LOST", std::nan("")}};
  for (const auto& [word, value] : words) list.SetValue(list.Add(word), 1, value);

  list.SortByValue(1, false);
  EXPECT_EQ(Texts(list),
            (std::vector<std::string>{"HUGE", "BIG", "CATS", "ABLE", "SING", "FISH", "RUNS", "ODD", "LOST"}));
  EXPECT_FALSE(list.GetSorted());
  EXPECT_EQ(list.GetValue(list.IndexOf("HUGE"), 1), 250000);
  list.SortByValue(1, true);
  EXPECT_EQ(Texts(list),
            (std::vector<std::string>{"ODD", "FISH", "RUNS", "SING", "ABLE", "CATS", "BIG", "HUGE", "LOST"}));
  for (int i = 0; i < list.GetCount(); ++i) list.SetValue(i, 1, 1);
  list.SortByValueThenEnding(1, false);
  EXPECT_EQ(Texts(list),
            (std::vector<std::string>{"ODD", "HUGE", "ABLE", "BIG", "SING", "FISH", "RUNS", "CATS", "LOST"}));
}

TEST(WordList, AnAddedListBringsWhatItsWordsCarry) {
  TS_StringList list, other;
  list.AddWithWeight("HOUSE", 1, 5);
  other.AddWithWeight("TREE", 7, 2);
  other.SetCategory(0, "PLANTS");
  other.AddWithWeight("HOUSE", 8, 3);
  list.SetSorted(true);
  list.AddStringsFrom(other);
  EXPECT_EQ(Texts(list), (std::vector<std::string>{"HOUSE", "TREE"}));
  EXPECT_EQ(list.GetValue(0, kWordFrequency), 5);  // it was there
  EXPECT_EQ(list.GetValue(1, kWordFrequency), 2);
  EXPECT_EQ(list.GetCategory(1), "PLANTS");

  other.AddStringsFrom(other);
  EXPECT_EQ(other.GetCount(), 4);
  EXPECT_EQ(other.GetCategory(2), "PLANTS");
  EXPECT_EQ(other.GetValue(3, kWordFrequency), 3);
}

TEST(WordList, LongTextsSurviveASort) {
  TS_StringList list;
  const std::string text(1000, 'X');
  list.SetValue(list.Add(text), 2, 5);
  list.Add("A");
  list.SortByValue(2, false);
  EXPECT_EQ(list[0], text);
}

TEST(WordList, LoadsEachLineOnceWhenSorted) {
  const std::string name = TempFileName("words", ".txt");
  SaveFile(name, "pear\r\nApple\napple\r\npear\r\n");
  TS_StringList list;
  list.LoadFromTextFile(name);
  EXPECT_EQ(Texts(list), (std::vector<std::string>{"pear", "Apple", "apple", "pear"}));
  list.SetSorted(true);
  list.LoadFromTextFile(name);
  EXPECT_EQ(Texts(list), (std::vector<std::string>{"apple", "Apple", "pear"}));
  list.LoadFromTextFile(name + ".missing");
  EXPECT_EQ(list.GetCount(), 0);
}

}  // namespace
}  // namespace quillbox
