#include <gtest/gtest.h>

#include "app/filter/filter_dialog.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/testing.h"
#include "study/testing/study_folder.h"

using namespace quillbox;
using namespace quillbox::study;
using namespace quillbox::testing;

namespace {

const std::vector<PeopleFolder::Case> kPeople = {{"F", 30, "19991231", "Busy \"Bees\""},
                                                 {"M", 4, "20210102", "Dogs"}};

std::vector<int> Matches(TAdsTable& table, const std::string& condition) {
  std::vector<int> records;
  for (table.First(); !table.Eof(); table.Next())
    if (table.EvalLogicalExpr(condition)) records.push_back(table.GetRecordNum());
  return records;
}

}  // namespace

TEST(FilterDialog, BuildsChecksAndForgets) {
  const PeopleFolder folder(kPeople);
  DataFile data(folder.Line());
  CaseFilter filter;
  const auto ask = [&](std::function<void(TForm&)> use) {
    WhenModal(std::move(use));
    return TOpFilter(data, {"FOOD", "PETS"}).Ask(filter);
  };
  const auto choose = [](TForm& form, const char* name, const char* text) {
    auto& list = Find<TComboBox>(form, name);
    list.SetText(text);
    if (list.OnChange) list.OnChange(&list);
  };

  // A value is chosen by its label; what is no condition is refused.
  std::string error;
  Application().OnException = [&](TObject*, const std::exception& e) { error = e.what(); };
  EXPECT_TRUE(ask([&](TForm& form) {
    auto& condition = Find<TEdit>(form, "Condition1");
    condition.SetText("AGE");
    Click(Find<TButton>(form, "Apply"));
    EXPECT_NE(error.find("no condition"), std::string::npos) << error;
    EXPECT_TRUE(form.GetVisible());
    condition.SetText("AGE>3");
    choose(form, "Variable", "SEX");
    choose(form, "Value", "Female");
    Click(Find<TButton>(form, "Add"));
    choose(form, "CodeList1", "PETS");
    choose(form, "CodeBoolean", "NOT");
    choose(form, "CodeList2", "FOOD");
    Click(Find<TButton>(form, "Apply"));
  }));
  Application().OnException = {};
  EXPECT_TRUE(filter.FilterActive);
  EXPECT_EQ(Matches(data.Table1(), filter.Condition()), std::vector<int>{1}) << filter.Condition();
  EXPECT_EQ(filter.Description(), "PETS NOT FOOD");

  // What is chosen before "Close" leaves the filter as it is.
  EXPECT_FALSE(ask([&](TForm& form) {
    EXPECT_EQ(Find<TComboBox>(form, "CodeList2").GetText(), "FOOD");
    choose(form, "CodeList1", "");
    Click(Find<TButton>(form, "Close"));
  }));
  EXPECT_EQ(filter.Description(), "PETS NOT FOOD");

  EXPECT_TRUE(ask([&](TForm& form) { Click(Find<TButton>(form, "Ignore")); }));
  EXPECT_FALSE(filter.FilterActive);
  EXPECT_EQ(filter.FilterExpression + filter.FilterCategory1 + filter.FilterCategory2, "");
}

TEST(FilterDialog, UsesAComparisonThatWasNotAdded) {
  const PeopleFolder folder(kPeople);
  DataFile data(folder.Line());
  struct Case {
    const char* before;
    int answer;  // 0: nothing is asked
    const char* after;
  };
  for (const auto& [before, answer, after] : {
           Case{"", 0, "SEX==\"M\""},
           {"AGE>3", 0, "AGE>3 AND SEX==\"M\""},
           {"SEX==\"F\"", 0, "SEX==\"M\""},
           {"SEX==\"F\" OR AGE>3", mrYes, "SEX==\"M\""},
           {"Sex<>\"F\"", mrNo, "Sex<>\"F\" AND SEX==\"M\""},
       }) {
    int asked = 0;
    SetMessageHandler([&](const std::string&, TMsgDlgType, unsigned) { return ++asked, answer; });
    WhenModal([](TForm& form) {
      Find<TComboBox>(form, "Value").SetText("Male");
      Click(Find<TButton>(form, "Apply"));
    });
    CaseFilter filter;
    filter.FilterExpression = before;
    EXPECT_TRUE(TOpFilter(data, {}).Ask(filter));
    EXPECT_EQ(filter.FilterExpression, after);
    EXPECT_EQ(asked, answer != 0) << before;
  }
  SetMessageHandler({});
}

TEST(FilterDialog, OffersTheValuesThatOccurWhereThereAreNoLabels) {
  const PeopleFolder folder({{"M", 30, "19991231", "Bees"},
                             {"F", 4, "20210102", "Bees"},
                             {"F", 4, "", "Bees"},
                             {"M", 100, "19980101", "Bees"}});
  DataFile data(folder.Line());
  const std::pair<const char*, const char*> cases[] = {
      {"SEX", "Female, Male"}, {"AGE", "4, 30, 100"}, {"BORN", "01/01/1998, 12/31/1999, 01/02/2021"}, {"TEXT", ""}};
  WhenModal([&](TForm& form) {
    auto& variable = Find<TComboBox>(form, "Variable");
    auto& value = Find<TComboBox>(form, "Value");
    for (const auto& [name, offered] : cases) {
      variable.SetText(name);
      variable.OnChange(&variable);
      value.SetText("3");  // typed before
      value.SetDroppedDown(true);
      std::string list;
      for (int i = 0; i < value.Items().GetCount(); ++i) list += (i ? ", " : "") + value.Items().Text(i);
      EXPECT_EQ(list, offered);
      EXPECT_EQ(value.GetText(), "3");
      value.SetDroppedDown(false);
      value.SetText("");
    }
    Click(Find<TButton>(form, "Close"));
  });
  CaseFilter filter;
  EXPECT_FALSE(TOpFilter(data, {}).Ask(filter));
}
