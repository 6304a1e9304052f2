#include "app/report/report_window.h"
#include "app/tests/main_window_fixture.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/list_controls.h"
#include "workbench/case_memo.h"

namespace quillbox {
namespace {

using CodedSegmentsTest = MainWindowTest;

TEST_F(CodedSegmentsTest, AreOfferedWhenTheStudyHasAny) {
  const study::SampleFolder folder;
  Open(folder.Line());
  ClickTab(TForm1::kOptions);
  EXPECT_FALSE(testing::Find<TWinControl>(*form, "CodedSegments").GetVisible());

  Open({folder.InFolder("Interviews.DBF"), {"INTERVIEW"}, {"SEX", "AGEGROUP"}});
  ClickTab(TForm1::kOptions);
  ASSERT_TRUE(testing::Find<TWinControl>(*form, "CodedSegments").GetVisible());
  auto& codes = testing::Find<TCheckListBox>(*form, "Codes");
  ASSERT_EQ(codes.Items().GetCount(), 6);
  EXPECT_EQ(codes.Items().Text(1), "Interviewer");
  ASSERT_TRUE(form->Recount());
  EXPECT_GE(study->LastCount()->CountedWords().IndexOf("LEAVE"), 0);
  EXPECT_FALSE(study->LastCount()->IncludedWords().Empty());
  const int all_words = study->LastCount()->WordsProcessed();

  testing::Click(testing::Find<TRadioButton>(*form, "Only these codes"));
  EXPECT_TRUE(testing::Find<TLabel>(*form, "NoCodeHint").GetVisible());
  codes.SetItemIndex(1);
  testing::TypeText(codes, " ");
  EXPECT_FALSE(testing::Find<TLabel>(*form, "NoCodeHint").GetVisible());
  ASSERT_TRUE(form->RecountIfNeeded());
  const int interviewers_words = study->LastCount()->WordsProcessed();
  EXPECT_LT(study->LastCount()->CountedWords().IndexOf("PATIENTS"), 0);

  testing::Click(testing::Find<TRadioButton>(*form, "Without these codes"));
  ASSERT_TRUE(form->RecountIfNeeded());
  EXPECT_GT(interviewers_words, 0);
  EXPECT_EQ(study->LastCount()->WordsProcessed(), all_words - interviewers_words);
  EXPECT_THAT(messages, ::testing::IsEmpty());
  form.reset();
  study.reset();
}

TEST_F(CodedSegmentsTest, AreThoseOfTheCasesThatPassTheFilter) {
  const study::TableFolder folder("AGE,N,3,0;TEXT,M,10,0;",
                                  {{"1", R"({\rtf1{\*\bkmkstart Cats}cat{\*\bkmkend Cats}})"},
                                   {"2", R"({\rtf1{\*\bkmkstart Dogs}dog{\*\bkmkend Dogs}})"}});
  folder.WriteOptions("Codes mode=2\r\nCodes=Cats\r\n");
  Open(folder.Line());
  ClickTab(TForm1::kOptions);
  auto& codes = testing::Find<TCheckListBox>(*form, "Codes");
  EXPECT_EQ(codes.Items().GetTextStr(), "Cats\r\nDogs\r\n");
  testing::WhenModal([](TForm& filter) {
    testing::Find<TEdit>(filter, "Condition1").SetText("AGE=2");
    testing::Click(testing::Find<TButton>(filter, "Apply"));
  });
  Press(*form, "Filter");
  EXPECT_EQ(codes.Items().GetTextStr(), "Cats (in no case)\r\nDogs\r\n");
  EXPECT_TRUE(codes.GetChecked(0));
  form->Recount();
  EXPECT_THAT(messages, ::testing::IsEmpty()) << "other cases have the code";
  form.reset();
  study.reset();
}

TEST_F(CodedSegmentsTest, CopiedContextsShowNothingThatHasJustBeenLeftOut) {
  const study::TableFolder folder(
      "TEXT,M,10,0;",
      {{R"({\rtf1 {\*\bkmkstart Secret}Ann Lee{\*\bkmkend Secret} has bees})"}, {"No bees, no bees"}});
  Open(folder.Line());
  form->ShowKeyword("BEES", KwicSource::UserDefined);
  const auto copy = [&](int rows) {
    Clipboard().SetText("");
    Kwic().Grid().ClearRowSelection();
    Kwic().Grid().SelectRows(1, rows);
    testing::PressKey(Kwic().Grid(), 'C', {.ctrl = true});
    return Clipboard().GetText();
  };
  EXPECT_THAT(copy(3), HasSubstr("Ann Lee"));
  const auto choose = [&](const CodedSegments& segments) {
    study->ChangeOptions([&](study::Options& options) { options.Segments = segments; });
  };
  choose({CodesMode::WithoutCodes, {"Secret"}});
  EXPECT_THAT(copy(3), ::testing::AllOf(HasSubstr("[...] has"), HasSubstr("No bees, no")));
  choose({});
  EXPECT_EQ(copy(1), "") << "it may be another row now";
  EXPECT_THAT(messages, ::testing::ElementsAre(HasSubstr("has been made again")));
  EXPECT_THAT(copy(1), HasSubstr("Ann Lee"));
  form.reset();
  study.reset();
}

TEST_F(CodedSegmentsTest, TheReportOfContextsShowsNothingThatWasLeftOut) {
  std::string words;
  for (int i = 0; i < 60; ++i) words += "many words ";
  const study::TableFolder folder(
      "TEXT,M,10,0;",
      {{R"({\rtf1 Never. {\*\bkmkstart Secret}He left{\*\bkmkend Secret} )" + words + "and bees " + words + "}"}});
  folder.WriteOptions("Codes mode=2\r\nCodes=Secret\r\nKWIC Delimiter=2\r\n");
  Open(folder.Line());
  form->ShowKeyword("BEES", KwicSource::UserDefined);
  const auto& below = testing::Find<workbench::CaseMemo>(Kwic(), "CaseText");
  EXPECT_THAT(below.GetText(), ::testing::StartsWith("Never. [...] many words"));
  EXPECT_EQ(below.GetSelText(), "bees");
  std::string report;
  testing::WhenModal([&](TForm& window) {
    report = dynamic_cast<TReportDlg&>(window).RtfMemo().GetText();
    window.Close();
  });
  Press(Kwic(), "ReportBTN");
  EXPECT_THAT(report, HasSubstr("Without coded segments: Secret"));
  EXPECT_THAT(report, HasSubstr("[...] many words"));
  EXPECT_THAT(report, ::testing::Not(::testing::AnyOf(HasSubstr("left "), HasSubstr("Never"))));
  form.reset();
  study.reset();
}

}  // namespace
}  // namespace quillbox
