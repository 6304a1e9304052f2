#include "app/tests/main_window_fixture.h"
#include "platform/ui/list_controls.h"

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

}  // namespace
}  // namespace quillbox
