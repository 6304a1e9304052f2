#include "engine/lookup_set.h"

#include <gtest/gtest.h>

namespace quillbox {
namespace {

TEST(Wildcards, FollowTheirRules) {
  struct Case {
    const char *pattern, *text;
    int code;
  };
  const Case cases[] = {
      {"RUN*", "RUNNING", 1}, {"RUN*", "RUN", 1}, {"COL?R", "COLOR", 1}, {"COL?R", "COLOUR", 5},
      {"COL?R", "COLR", 3},   {"", "", 1},        {"", "A", 2},          {"AB*C", "ABXC", 1},
      {"AB*C", "ABXCYC", 2},  {"AB**", "AB", 3},  {"AB**", "ABX", 1},    {"*ING", "SING", 1},
      {"*ING", "SINGING", 2}, {"A*?", "ABC", 3},  {"A*?", "AB?", 1},     {"A*?C", "ABC", 1},
      {"A*?C", "AC", 3},      {"A*B", "AXX", 3},  {"A*", "", 3},         {"*", "", 1},
  };
  for (const Case& c : cases)
    EXPECT_EQ(static_cast<int>(WildcardMatchCode(c.pattern, c.text)), c.code) << c.pattern << " / " << c.text;
}

// What the first word of the text is found as, and how many words it took.
struct Found {
  std::string entry;
  int length;
  bool operator==(const Found&) const = default;
};
void PrintTo(const Found& found, std::ostream* out) { *out << found.entry << "/" << found.length; }

Found Look(const std::vector<std::string>& entries, const std::string& text, const EngineOptions& options = {}) {
  TS_StringList list;
  for (const std::string& entry : entries) list.Add(entry);
  list.SetSorted(true);
  const LookupSet set(list);
  const WordRules rules(options);
  WordTable words;
  TextReader reader(rules, words);
  reader.StartCase();
  const auto read = reader.Read(text);
  const LookupSet::WordMatch match = set.LookUp(std::string(words.Text(read[0].form)));
  int length = 1;
  int entry = set.MatchPhrase(match.phrases, read.subspan(1), words, length);
  if (entry < 0) entry = match.entry;
  return {entry < 0 ? "" : list[entry], length};
}

TEST(Lookup, FindsWordsPatternsAndPhrases) {
  struct Case {
    std::vector<std::string> entries;
    const char* text;
    Found found;
  };
  const Case cases[] = {
      {{"*ING", "?ING"}, "sing", {"", 1}},  // nothing begins with a wildcard
      {{"AB*", "ABC*", "ABCD*"}, "abcde", {"ABCD*", 1}},
      {{"RUN", "RU*"}, "run", {"RUN", 1}},
      {{"NEW_YORK"}, "new york city", {"NEW_YORK", 2}},
      {{"NEW_YORK"}, "New\r\nYork", {"NEW_YORK", 2}},
      {{"NEW_YORK"}, "new jersey", {"", 1}},
      {{"NEW_YORK"}, "new", {"", 1}},
      {{"NEW", "NEW_YORK"}, "new jersey", {"NEW", 1}},
      {{"NEW", "NEW_YORK"}, "new york", {"NEW_YORK", 2}},
      {{"NEW_YORK", "NEW_YORK_CITY"}, "new york city", {"NEW_YORK", 2}},  // the first in order wins
      {{"NEW_YORK_CITY", "NEW_YO*"}, "new york city", {"NEW_YO*", 2}},
      {{"NEW_*"}, "new", {"", 1}},  // a pattern needs a word too
      {{"NEW_", "NEW__YORK"}, "new york", {"", 1}},
      {{"NEW_Y?RK_*"}, "new york city", {"NEW_Y?RK_*", 3}},
      {{"COLO?R_SCHEME"}, "colour scheme", {"", 1}},  // stands before its words
      {{"CAR*_X", "ZOO_X"}, "car x", {"CAR*_X", 2}},
      {{"ZOO_X", "CAR*_X"}, "zoo x", {"ZOO_X", 2}},
      {{"NEW_YORK"}, "new_york", {"NEW_YORK", 1}},                           // written as one word
      {{"\xC0_C\xD4T\xC9", "A_FORTIORI"}, "a fortiori", {"A_FORTIORI", 2}},  // accents stand between the letters
  };
  for (const Case& c : cases) EXPECT_EQ(Look(c.entries, c.text), c.found) << c.entries[0] << " / " << c.text;
}

}  // namespace
}  // namespace quillbox
