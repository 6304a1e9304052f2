// Words as phones, word processors and the web write them, on every road into the program.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sstream>

#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/unicode.h"
#include "study/study.h"
#include "study/testing/study_folder.h"

namespace quillbox::study {
namespace {

// In UTF-8: as it is written in a text, as it is counted, and as a dictionary may have it.
struct Spelling {
  const char *written, *words, *entries;
};
constexpr Spelling kSpellings[] = {
    {"won’t", "WON'T", "won’t"},
    {"sheʼs", "SHE'S", "she's"},
    {"they've", "THEY'VE", "theyʼve"},
    {"don´t", "DON'T", "don't"},
    {"gibt`s", "GIBT'S", "gibt´s"},
    {"war‘s", "WAR'S", "war`s"},
    {"‘park’", "PARK", "park’"},
    {"'lake'", "LAKE", "'lake'"},
    {"“river”", "RIVER", "river"},
    {"hill--really", "HILL REALLY", "hill really-"},
    {"wood- yes", "WOOD YES", "wo* ye*"},
    {"neigh\u00ADbour", "NEIGHBOUR", "neigh\u00ADbour"},
    {"commu\u200Bnity", "COMMUNITY", "commu\u200Bnity"},
    {"o\uFB03ce", "OFFICE", "o\uFB03ce"},
    {"Mu\u0308nchen", "MÜNCHEN", "Mu\u0308nchen"},
    {"quiet\u00A0street", "QUIET STREET", "quiet street"},
    {"well\u2011kept", "WELL-KEPT", "well-*"},
    {"trees \U0001F333 flowers", "TREES FLOWERS", "trees flowers"},
    {"L’école", "L'ÉCOLE", "l'école"},
};

std::vector<std::string> WordsOf(const Spelling& spelling) {
  std::istringstream words(Utf8ToAnsi(spelling.words));
  return {std::istream_iterator<std::string>(words), {}};
}

std::string AsRtf(std::string_view text) {
  std::string rtf = "{\\rtf1 ";
  while (!text.empty()) {
    char32_t code = 0;
    text.remove_prefix(DecodeUtf8(text, code));
    std::u16string units;
    AppendCodePoint(code, units);
    for (const char16_t unit : units)
      rtf += unit < 0x80 ? std::string(1, static_cast<char>(unit))
                         : "\\u" + std::to_string(static_cast<std::int16_t>(unit)) + "?";
  }
  return rtf + "}";
}

class Spellings : public ::testing::TestWithParam<const char*> {};

}  // namespace

TEST_P(Spellings, AreTheSameWordsEverywhere) {
  const std::string road = GetParam();
  TableFolder::Rows rows;
  std::string dictionary;
  for (const Spelling& spelling : kSpellings) {
    const std::string text = std::string(spelling.written) + "; " + spelling.written;
    rows.push_back({road == "formatted" ? AsRtf(text)
                    : road == "UTF-8"   ? text
                                        : Utf8ToAnsi(text, kStandInOfTexts)});
    dictionary += "C" + std::to_string(rows.size()) + "\r\n";
    std::istringstream entries(spelling.entries);
    for (std::string entry; entries >> entry;) dictionary += "\t" + entry + " (1)\r\n";
  }
  const TableFolder folder("TEXT,M,10,0;", rows);
  if (road == "UTF-8") SaveFile(folder.InFolder("Study.cpg"), "UTF-8");
  SaveFile(folder.InFolder("Spellings.CAT"), dictionary);
  Study study(folder.Line());
  TProgress progress;

  ASSERT_TRUE(study.Recount(progress));
  std::vector<std::string> all;
  for (const Spelling& spelling : kSpellings)
    for (const std::string& word : WordsOf(spelling)) all.push_back(word);
  std::vector<std::string> counted;
  for (int i = 0; i < study.LastCount()->CountedWords().GetCount(); ++i)
    counted.push_back(study.LastCount()->CountedWords().Text(i));
  EXPECT_THAT(counted, ::testing::UnorderedElementsAreArray(all));

  const Phrases phrases = study.FindPhrases(progress);
  ASSERT_EQ(phrases.list.Phrases.size(), 1U);  // signs part the other words
  EXPECT_EQ(phrases.list.Phrases[0].Text, "QUIET STREET");

  study.Words().Open(study.Dictionary(), folder.InFolder("Spellings.CAT"));
  ASSERT_TRUE(study.Recount(progress));
  const CountPtr count = study.LastCount();
  const WordRules rules(count->Options());
  for (int record = 1; record <= static_cast<int>(rows.size()); ++record) {
    SCOPED_TRACE(kSpellings[record - 1].written);
    const std::vector<std::string> words = WordsOf(kSpellings[record - 1]);
    const std::string text = study.CaseText(record, 0);

    // The coloured words of the case editor
    std::vector<std::string> coloured;
    for (const DictionaryHits::Hit& hit : count->MakeDictionaryHits()->Find(text))
      coloured.push_back(rules.Fold(text.substr(hit.position, hit.length)));
    std::vector<std::string> twice = words;
    twice.insert(twice.end(), words.begin(), words.end());
    EXPECT_EQ(coloured, twice);

    for (const std::string& word : words) {
      const Contexts contexts = study.FindContexts(word, KwicSource::UserDefined, progress);
      ASSERT_EQ(contexts.rows.size(), 2U) << word;
      const KwicRow& row = contexts.rows[1];
      EXPECT_EQ(row.RecordNumber, record);
      EXPECT_EQ(rules.Fold(text.substr(row.Position, row.Length)), word);
    }

    CaseFilter filter;
    filter.FilterActive = true;
    filter.FilterCategory1 = "C" + std::to_string(record);
    ASSERT_TRUE(study.SetFilter(filter, progress));
    EXPECT_EQ(study.RecordCount(), 1);
    ASSERT_TRUE(study.SetFilter({}, progress));
  }
}

INSTANTIATE_TEST_SUITE_P(Roads, Spellings, ::testing::Values("plain", "UTF-8", "formatted"));

}  // namespace quillbox::study
