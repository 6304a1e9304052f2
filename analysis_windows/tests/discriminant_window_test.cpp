#include "analysis_windows/discriminant/discriminant_window.h"

#include <gmock/gmock.h>

#include "analysis_windows/tests/crosstab_fixture.h"
#include "platform/ui/menus.h"

namespace quillbox {
namespace {

using testing::Find;
using ::testing::HasSubstr;
using ::testing::Not;

class DiscriminantWindow : public CrosstabWindowTest {
 protected:
  DiscriminantWindow() {
    window.Show();
    testing::ProcessEvents();
  }
  std::string Results() {
    auto& notebook = Find<TOvcNotebook>(window, "Result");
    notebook.SetPageIndex(1);
    notebook.SetPageIndex(0);
    return listing.GetText();
  }

  TDiscriminantDlg window{bench, Input()};
  TMemo& listing = Find<TMemo>(window, "ClassificationEdit");
  TCheckListBox& predictors = Find<TCheckListBox>(window, "PredList");
};

TEST_F(DiscriminantWindow, ComputesWhenTheResultsAreShownAndOutOfDate) {
  EXPECT_EQ(listing.GetText(), "");
  EXPECT_THAT(Results(), AllOf(HasSubstr("CLASSIFICATION TABLE"), Not(HasSubstr("UNIVARIATE"))));
  EXPECT_THAT(window.StatusLine().StatusText(), ::testing::MatchesRegex("[0-9]+[.][0-9]% of the cases .*"));
  listing.SetText("as it was");
  EXPECT_EQ(Results(), "as it was");
  Find<TCheckBox>(window, "AnovaChk").SetChecked(true);
  EXPECT_THAT(Results(), HasSubstr("UNIVARIATE"));
}

TEST_F(DiscriminantWindow, NamesWhatItsCountComesFrom) {
  EXPECT_THAT(Results(), ::testing::StartsWith("Text variable: TEXT\r\nNumber of cases: 8\r\n\r\nDISCRIMINANT"));
}

TEST_F(DiscriminantWindow, AutomaticComputationFollowsThePredictorsAndNamesWhatIsMissing) {
  Find<TCheckBox>(window, "Automatic computation").SetChecked(true);
  predictors.PopupMenu->Items().Items(1)->Click();
  EXPECT_THAT(window.StatusLine().StatusText(), HasSubstr("No predictor"));
  EXPECT_FALSE(window.ResultsCurrent());
  testing::Click(predictors, 6, 6);
  EXPECT_TRUE(window.ResultsCurrent());
  EXPECT_THAT(listing.GetText(), AllOf(HasSubstr("AND"), Not(HasSubstr("BEES"))));
}

}  // namespace
}  // namespace quillbox
