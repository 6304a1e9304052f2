#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "platform/base/ansi.h"
#include "study/study.h"
#include "study/testing/study_folder.h"

namespace quillbox::study {
namespace {

using ::testing::AllOf;
using ::testing::ElementsAre;
using ::testing::HasSubstr;

constexpr const char* kCoded =
    R"({\rtf1 old {\*\bkmkstart Pets}dog{\*\bkmkend Pets} sleeps, {\*\bkmkstart Pets}grey cat{\*\bkmkend Pets}})";

TEST(CodedSegments, HoldInEveryPass) {
  const TableFolder folder("TEXT,M,10,0;",
                           {{kCoded}, {kCoded}, {R"({\rtf1{\*\bkmkstart Farm}dog{\*\bkmkend Farm}})"}, {"dog"}});
  SaveFile(folder.InFolder("Pets.CAT"), "BARKS\r\n\tDOG (1)\r\nFALSE\r\n\tDOG_GREY (1)\r\n\tDOG_* (1)\r\n");
  TProgress progress;
  {
    Study study(folder.Line());
    EXPECT_THAT(study.FindCodes(progress), ElementsAre("Farm", "Pets"));
    ASSERT_TRUE(study.Recount(progress));
    EXPECT_EQ(study.LastCount()->WordsProcessed(), 12);
    study.ChangeOptions([](Options& options) { options.Segments = {CodesMode::OnlyCodes, {"Gone", "Pets"}}; });
    EXPECT_TRUE(study.RecountNeeded());
    study.SaveOptions();
  }
  Study study(folder.Line());
  ASSERT_TRUE(study.Recount(progress));
  EXPECT_EQ(study.LastCount()->WordsProcessed(), 6);

  const Contexts contexts = study.FindContexts("CAT", KwicSource::UserDefined, progress);
  ASSERT_EQ(contexts.rows.size(), 2U);
  EXPECT_EQ(study.CaseText(1, 0).substr(0, contexts.rows[0].Position), "old dog sleeps, grey ");

  EXPECT_EQ(contexts.rows[0].Left, "[...] dog [...] grey");

  const Phrases phrases = study.FindPhrases(progress);
  ASSERT_EQ(phrases.list.Phrases.size(), 1U);  // none across the gap
  EXPECT_EQ(phrases.list.Phrases[0].Text, "GREY CAT");

  study.Words().Open(study.Dictionary(), folder.InFolder("Pets.CAT"));
  CaseFilter filter;
  filter.FilterActive = true;
  filter.FilterCategory1 = "BARKS";
  ASSERT_TRUE(study.SetFilter(filter, progress));
  EXPECT_EQ(study.RecordCount(), 2);
  filter.FilterCategory1 = "FALSE";
  ASSERT_TRUE(study.SetFilter(filter, progress));
  EXPECT_EQ(study.RecordCount(), 0);
}

TEST(CodedSegments, NamesOutsideTheCodePageStayApart) {
  const TableFolder folder("TEXT,M,10,0;", {{R"({\rtf1{\*\bkmkstart \u1076?}yes{\*\bkmkend \u1076?} but\par )"
                                             R"({\*\bkmkstart \u1085?}no never{\*\bkmkend \u1085?}})"}});
  TProgress progress;
  {
    Study study(folder.Line());
    const std::vector<std::string> codes = study.FindCodes(progress);
    ASSERT_EQ(codes.size(), 2U);
    study.ChangeOptions([&](Options& options) {
      options.Segments = {CodesMode::OnlyCodes, {codes[0]}};
      options.ContextDelimitor = ContextDelimiter::None;
    });
    study.SaveOptions();
  }
  Study study(folder.Line());
  ASSERT_TRUE(study.Recount(progress));
  EXPECT_EQ(study.LastCount()->WordsProcessed(), 1);
  EXPECT_EQ(study.FindContexts("YES", KwicSource::UserDefined, progress).rows.at(0).Right, "[...]");

  for (const std::vector<std::string>& chosen : {std::vector<std::string>{}, {"Of another question"}}) {
    study.ChangeOptions([&](Options& options) { options.Segments.Codes = chosen; });
    study.Recount(progress);
    EXPECT_THAT(study.LastCount()->NoKeywordText(), HasSubstr("No ticked code has words"));
  }
}

TEST(CodedSegments, ChosenCodesStayWhenNewerDataBringAnotherCodePage) {
  const TableFolder folder("TEXT,M,10,0;",
                           {{R"({\rtf1{\*\bkmkstart \u201?t\u1078?}yes{\*\bkmkend \u201?t\u1078?} no})"}});
  TProgress progress;
  for (const CodePage page : {CodePage::Windows1252, CodePage::Windows1251, CodePage::Windows1252}) {
    SetProcessCodePage(page);
    Study study(folder.Line());
    if (study.GetOptions().Segments.Codes.empty())
      study.ChangeOptions([&](Options& options) {
        options.Segments = {CodesMode::WithoutCodes, study.FindCodes(progress)};
      });
    ASSERT_TRUE(study.Recount(progress));
    EXPECT_EQ(study.LastCount()->WordsProcessed(), 1) << static_cast<int>(page);
    study.SaveOptions();
  }
}

TEST(CodedSegments, AChosenCodeThatIsGoneIsNamedBesideTheResult) {
  const TableFolder folder("AGE,N,3,0;TEXT,M,10,0;", {{"1", kCoded}, {"2", "a dog"}});
  folder.WriteOptions("Codes mode=2\r\nCodes=PETS\tFarm\r\nRecord filter=AGE=2\r\n");
  Study study(folder.Line());
  TProgress progress;
  study.RestoreFilter(progress);
  for (int i = 0; i < 2; ++i) ASSERT_TRUE(study.Recount(progress));
  EXPECT_EQ(study.LastCount()->CasesProcessed(), 1);
  for (const Origin& origin : {study.LastCount()->GetOrigin(), study.FindPhrases(progress).origin})
    EXPECT_EQ(origin.For(Reader::StatusLine), ".  No text has the code Farm");
}

TEST(CodedSegments, AFilterByAWordReadsWhatIsReadNow) {
  const std::string coded = R"({\rtf1 dog {\*\bkmkstart Pets}cat{\*\bkmkend Pets}})";
  const TableFolder folder("TEXT,M,10,0;", {{coded}, {"a cat"}, {"a [cat]"}});
  Study study(folder.Line());
  TProgress progress;
  study.ChangeOptions([](Options& options) {
    options.Segments = {CodesMode::WithoutCodes, {"Pets"}};
    options.IgnoreBracket = true;
  });
  CaseFilter filter;
  filter.FilterActive = true;
  filter.FilterCategory1 = "CAT";
  ASSERT_TRUE(study.SetFilter(filter, progress));
  EXPECT_EQ(study.RecordCount(), 1);
  study.ChangeOptions([](Options& options) { options.Segments = {}; });
  ASSERT_TRUE(study.Recount(progress));
  EXPECT_EQ(study.RecordCount(), 2);
  study.ChangeOptions([](Options& options) { options.IgnoreBracket = false; });
  ASSERT_TRUE(study.SetFilter(filter, progress));
  EXPECT_EQ(study.RecordCount(), 3);
}

TEST(CodedSegments, HoldInTheTextsBesideAResult) {
  const TableFolder folder("AGE,N,3,0;TEXT,M,10,0;NOTES,M,10,0;", {{"30", kCoded, "plain"}});
  Study study(folder.Line());
  EngineOptions only, without;
  only.Segments = {CodesMode::OnlyCodes, {"Pets"}};
  without.Segments = {CodesMode::WithoutCodes, {"Pets"}};
  EXPECT_EQ(study.FieldText(1, "TEXT", {}), "old dog sleeps, grey cat");
  EXPECT_EQ(study.FieldText(1, "Text", only), "[...] dog [...] grey cat");
  EXPECT_EQ(ShownPart(study.CaseText(1, 0, without)), "old [...] sleeps, [...]");
  EXPECT_EQ(study.FieldText(1, "NOTES", only), "[...]");
  EXPECT_EQ(study.FieldText(1, "AGE", only), "30");
}

TEST(FormattedMemos, ADamagedOneIsNamed) {
  const TableFolder folder("TEXT,M,10,0;",
                           {{kCoded}, {R"({\rtf1{\fonttbl{\f0 Ari)"}, {R"({\rtf1 half \'g1 lost})"}});
  std::vector<std::string> notices;
  Study study(folder.Line());
  study.SetQuestions({{}, {}, [&](const std::string& text) { notices.push_back(text); }});
  TProgress progress;
  ASSERT_TRUE(study.Recount(progress));
  EXPECT_EQ(study.LastCount()->WordsProcessed(), 6);
  study.FindPhrases(progress);
  EXPECT_THAT(notices, ElementsAre(HasSubstr("records 2, 3 is damaged")));
}

TEST(StudyWithACutMemoFile, IsCountedWithoutTheLostText) {
  const TableFolder folder("TEXT,M,10,0;", {{"one dog"}, {"two dogs"}, {std::string(3000, 'x') + " three"}});
  const std::string memos = NameToSystem(ChangeFileExt(folder.DataFileName(), ".FPT"));
  std::filesystem::resize_file(memos, std::filesystem::file_size(memos) - 600);
  std::vector<std::string> notices;
  Study study(folder.Line());
  study.SetQuestions({{}, {}, [&](const std::string& text) { notices.push_back(text); }});
  TProgress progress;
  ASSERT_TRUE(study.Recount(progress));
  EXPECT_EQ(study.LastCount()->WordsProcessed(), 4);
  EXPECT_THAT(notices, ElementsAre(HasSubstr("record 3 cannot be read")));
  EXPECT_EQ(study.StoredCaseText(3, 0), "");
  EXPECT_EQ(study.CaseText(2, 0), "two dogs");
}

}  // namespace
}  // namespace quillbox::study
