// A table and a memo file of its name that do not belong together.
#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <random>

#include "platform/base/byte_order.h"
#include "platform/data/tests/engine_fixture.h"

namespace quillbox {
namespace {

using testing::ContainsRegex;
using testing::HasSubstr;
using Texts = std::vector<std::string>;

struct Pair {
  std::string table, memos;
};

// One text a record, as a spreadsheet saves them: 512 bytes a block, the last one cut behind the text.
Pair OfSpreadsheet(const Texts& texts) {
  constexpr std::size_t kBlock = 512;
  Pair pair{std::string(65, '\0'), std::string(kBlock, '\0')};
  pair.table[0] = '\x83';
  pair.table[2] = pair.table[3] = 1;
  StoreLittle(&pair.table[4], static_cast<std::uint32_t>(texts.size()));
  pair.table[8] = 65;
  pair.table[10] = 11;
  pair.table.replace(32, 4, "NOTE");
  pair.table[43] = 'M';
  pair.table[48] = 10;
  pair.table[64] = '\r';
  const auto fill = [&] { pair.memos.resize((pair.memos.size() + kBlock - 1) / kBlock * kBlock); };
  for (const std::string& text : texts) {
    std::string number(10, ' ');
    if (!text.empty()) {
      fill();
      number = std::to_string(pair.memos.size() / kBlock);
      pair.memos += text + "\x1A\x1A";
    }
    pair.table += ' ' + std::string(10 - number.size(), '0') + number;
  }
  pair.table += '\x1A';
  StoreLittle(&pair.memos[0], static_cast<std::uint32_t>((pair.memos.size() + kBlock - 1) / kBlock));
  return pair;
}

class EngineMemoPairs : public EngineTest {
 protected:
  std::mt19937 random{7};

  void Put(const Pair& pair) {
    std::ofstream(At("S.DBF"), std::ios::binary) << pair.table;  // faster than SaveFile, which waits for the disk
    std::ofstream(At(ending_), std::ios::binary) << pair.memos;
  }
  Pair Saved() const { return {ReadFile(At("S.DBF")), ReadFile(At(ending_))}; }

  std::string NewText() {
    const std::string start = std::to_string(random()) + ' ';
    return random() % 8 == 0 ? "" : start + std::string(random() % (random() % 4 ? 300 : 1600), 'x');
  }
  Texts NewTexts() {
    Texts texts(5 + random() % 60);
    for (std::string& text : texts) text = NewText();
    // No table ends with emptied answers, as a database has them. The mark of the end may lie in the next block.
    texts.back() = "last " + std::to_string(random());
    texts.back().resize(random() % 2 ? 15 : 509 + random() % 5, 'x');
    return texts;
  }
  void Edit(Texts& texts, std::size_t record, const std::string& text) {
    const TAdsHandle table = Open("S.DBF");
    ASSERT_ADS(AdsGotoRecord(table, static_cast<std::uint32_t>(record) + 1));
    ASSERT_ADS(AdsSetField(table, "NOTE", texts[record] = text));
    ASSERT_ADS(AdsWriteRecord(table));
    bool alone = false;
    ASSERT_ADS(AdsSettleChanges(table, alone));
    ASSERT_ADS(AdsCloseTable(table));
  }
  void Edit(Texts& texts) {
    for (int i = random() % 5; i >= 0; --i) {
      const std::size_t record = random() % texts.size();
      Edit(texts, record, NewText());
    }
  }
  // Opens what lies there, unless it is refused.
  bool Opens() {
    TAdsHandle table = 0;
    if (AdsOpenTable(0, At("S.DBF"), "", kAdsCdx, kAdsAnsi, 0, 1, kAdsExclusive, table) == kAdsOk)
      return AdsCloseTable(table) == kAdsOk;
    EXPECT_NE(LastErrorText().find("does not belong"), std::string::npos) << LastErrorText();
    EXPECT_NE(LastErrorText().find(ending_), std::string::npos) << LastErrorText();
    return false;
  }
  std::string TroubleWith(const std::string& name) {
    TAdsHandle table = 0;
    const std::uint32_t code = AdsOpenTable(0, At(name), "", kAdsCdx, kAdsAnsi, 0, 1, kAdsExclusive, table);
    return code == kAdsOk ? AdsCloseTable(table), std::string() : LastErrorText();
  }
  // As the records would show them to somebody who does not ask.
  Texts Shown() {
    const TAdsHandle table = Open("S.DBF", kAdsReadOnly);
    Texts texts;
    std::uint32_t count = 0;
    EXPECT_ADS(AdsGetRecordCount(table, kAdsIgnoreFilters, count));
    for (std::uint32_t record = 1; record <= count; ++record) {
      std::string text;
      EXPECT_ADS(AdsGotoRecord(table, record));
      texts.push_back(AdsGetField(table, "NOTE", text) == kAdsOk ? text : "lost");
    }
    EXPECT_ADS(AdsCloseTable(table));
    return texts;
  }
  void ExpectOnlyTogether(const Pair& a, const Texts& texts_of_a, const Pair& b, const Texts& texts_of_b) {
    for (const bool first : {true, false}) {
      Put(first ? a : b);
      EXPECT_TRUE(Opens()) << LastErrorText();
      EXPECT_EQ(Shown(), first ? texts_of_a : texts_of_b);
      Put(first ? Pair{a.table, b.memos} : Pair{b.table, a.memos});
      const bool harmless = Shown() == (first ? texts_of_a : texts_of_b);
      EXPECT_TRUE(harmless || !Opens());
    }
  }

  std::string ending_ = "S.DBT";
};

TEST_F(EngineMemoPairs, TheMemoFileOfAnotherVersionIsRefusedAndNoOther) {
  for (int round = 0; round < 9; ++round) {
    SCOPED_TRACE(round);
    Texts texts = NewTexts();
    Pair pair = OfSpreadsheet(texts);
    if (round % 3 == 0) {  // the other kind of memo file, by this program
      ending_ = "S.FPT";
      DeleteFile(At("S.DBT"));
      DeleteFile(At("S.DBF"));
      const TAdsHandle table = Create("S.DBF", "NOTE,M,10,0");
      for (const std::string& text : texts) Append(table, {text});
      ASSERT_ADS(AdsCloseTable(table));
      pair = Saved();
    } else {
      ending_ = "S.DBT";
      Texts edited = texts;  // a spreadsheet has saved it again, with one case less or more
      if (round % 3 == 1)
        edited.erase(edited.begin() + static_cast<int>(random() % (edited.size() - 1)));
      else
        edited.insert(edited.begin() + static_cast<int>(random() % edited.size()), "one more");
      ExpectOnlyTogether(pair, texts, OfSpreadsheet(edited), edited);
    }
    Put(pair);
    Texts edited = texts;
    for (int saves = 0; saves < 2; ++saves) {
      const Pair before = Saved();
      const Texts texts_before = edited;
      Edit(edited);
      ExpectOnlyTogether(before, texts_before, Saved(), edited);
      Put(before);
      edited = texts_before;
      Edit(edited);
    }
  }
}

// What a kill leaves: a text in part, or the one that it replaces erased in part.
TEST_F(EngineMemoPairs, ASaveThatWasInterruptedAnywhereLeavesTheTextsInPlace) {
  constexpr std::size_t kPage = 4096;
  Texts texts = NewTexts();
  Put(OfSpreadsheet(texts));
  for (int round = 0; round < 150; ++round) {
    SCOPED_TRACE(round);
    const Pair before = Saved();
    const Texts texts_before = texts;
    const std::size_t record = random() % texts.size();
    Edit(texts, record, std::to_string(round) + std::string(random() % 20000, 'y'));
    Pair left = Saved();
    const std::size_t old_size = before.memos.size(), done = random() % (left.memos.size() / kPage + 1) * kPage;
    if (random() % 2) {
      texts = texts_before;
      left.table = before.table;
      left.memos.resize(std::clamp(done, old_size, left.memos.size()));
      left.memos.replace(0, old_size, before.memos);
    } else if (done < old_size) {
      left.memos.replace(done, old_size - done, before.memos, done);
    }
    Put(left);
    ASSERT_TRUE(Opens());
    ASSERT_EQ(Shown(), texts);
  }
}

// Lost texts are left out. A new one would be written where their records still point.
TEST_F(EngineMemoPairs, NothingIsWrittenIntoAMemoFileThatWasCutOff) {
  for (const std::size_t size : {16 * 1024, 16 * 1024 - 40, 16 * 1024 + 2}) {
    Texts texts;
    for (int i = 0; i < 60; ++i) texts.push_back("the answer of case " + std::to_string(i));
    Pair pair = OfSpreadsheet(texts);
    pair.memos.resize(size);
    Put(pair);
    const TAdsHandle table = Open("S.DBF");
    std::string obstacle;
    ASSERT_ADS(AdsGetObstacleToTexts(table, obstacle));
    EXPECT_NE(obstacle.find("S.DBT"), std::string::npos);
    ASSERT_ADS(AdsGotoRecord(table, 1));
    EXPECT_EQ(Field(table, "NOTE"), texts[0]);
    ASSERT_ADS(AdsSetField(table, "NOTE", "a correction"));
    EXPECT_EQ(AdsWriteRecord(table), kAdsFileDamaged);
    ASSERT_ADS(AdsCloseTable(table));
    EXPECT_EQ(Saved().memos, pair.memos);
  }
}

TEST_F(EngineMemoPairs, OneThatASpreadsheetHasNamedWithCodesGetsItsNameUnlessItIsTaken) {
  const Pair pair = OfSpreadsheet({"one"});
  const auto trouble = [&] { return TroubleWith("My survey.dbf"); };
  const std::string memos = At("My survey.dbt"), with_codes = At("My%20survey.dbt");
  SaveFile(At("My survey.dbf"), pair.table);
  EXPECT_THAT(trouble(), HasSubstr("is missing"));
  SaveFile(with_codes, pair.memos);
  ASSERT_TRUE(ForceDirectories(memos));  // in its way
  EXPECT_THAT(trouble(), HasSubstr("My%20survey.dbt"));
  std::filesystem::remove(memos);
  EXPECT_EQ(trouble(), "");
  EXPECT_EQ(ReadFile(memos), pair.memos);
  EXPECT_FALSE(FileExists(with_codes));

  SaveFile(with_codes, OfSpreadsheet({"new"}).memos);  // it fits as well
  const auto now = std::filesystem::last_write_time(memos);
  std::filesystem::last_write_time(with_codes, now + std::chrono::seconds(1));
  EXPECT_THAT(trouble(), HasSubstr("is an old one"));
  std::filesystem::last_write_time(with_codes, now - std::chrono::seconds(1));
  EXPECT_EQ(trouble(), "");
  EXPECT_EQ(ReadFile(memos), pair.memos);

  SaveFile(At("My%20survey.dbf"), pair.table);  // it belongs to this one
  std::filesystem::last_write_time(with_codes, now + std::chrono::seconds(1));
  EXPECT_EQ(trouble(), "");
  DeleteFile(memos);
  EXPECT_THAT(trouble(), HasSubstr("is missing. Copy it"));
  EXPECT_TRUE(FileExists(with_codes));
}

TEST_F(EngineMemoPairs, ANewerOneWhoseEndingIsInOtherLettersIsAskedForUnlessItHasATable) {
  const Pair pair = OfSpreadsheet({"one"});
  const auto put = [&](const std::string& name, const std::string& bytes, int age) {
    std::ofstream(At(name), std::ios::binary) << bytes;
    std::filesystem::last_write_time(At(name),
                                     std::filesystem::file_time_type::clock::now() - std::chrono::hours(age));
  };
  put("S.DBF", pair.table, 1);
  put("S.DBT", pair.memos, 2);
  EXPECT_EQ(TroubleWith("S.DBF"), "");
  put("S.dbt", pair.memos, 1);
  for (const char* name : {"S.DBF", "s.dbf"})
    EXPECT_THAT(TroubleWith(name), ContainsRegex("S.DBT\" is an old one: .* \"S.dbt\""));
  put("S.dbt", pair.memos, 3);
  EXPECT_EQ(TroubleWith("S.DBF"), "");

  // A spreadsheet that has not found the texts saves an empty one: theirs is still S.DBT.
  put("S.DBF", OfSpreadsheet({""}).table, 1);
  put("S.dbt", OfSpreadsheet({""}).memos, 1);
  EXPECT_EQ(TroubleWith("S.DBF"), "");

  put("S.dbf", pair.table, 3);
  for (const int age : {1, 3}) {
    put("S.dbt", pair.memos, age);
    EXPECT_EQ(TroubleWith("S.DBF") + TroubleWith("S.dbf"), "");
  }
}

}  // namespace
}  // namespace quillbox
