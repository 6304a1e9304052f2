#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/main_form/main_form.h"
#include "app/pages/kwic_page.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/testing.h"
#include "study/testing/study_folder.h"

namespace quillbox {

using ::testing::HasSubstr;

// The main window on a study, driven as the user does it.
class MainWindowTest : public ::testing::Test {
 protected:
  MainWindowTest() {
    SetMessageHandler([this](const std::string& text, TMsgDlgType, unsigned) {
      messages.push_back(text);
      return answer;
    });
    Application().OnException = [this](TObject*, const std::exception& error) {
      messages.emplace_back(error.what());
    };
  }
  ~MainWindowTest() override {
    SetMessageHandler({});
    TFileDialog::Answer = {};
    Application().OnException = {};
  }

  void Open(const study::CommandLine& line) {
    form.reset();
    study.reset();
    study = std::make_unique<study::Study>(line);
    form = std::make_unique<TForm1>(*study);
    form->Show();
    testing::ProcessEvents();
  }
  void ClickTab(TForm1::PageNumber page) {
    const TRect tab = form->Notebook().GetPage(page)->TabBounds;
    testing::Click(form->Notebook(), (tab.left + tab.right) / 2, (tab.top + tab.bottom) / 2);
    testing::ProcessEvents();
    ASSERT_EQ(form->Notebook().GetPageIndex(), page);
  }
  static void Press(TWinControl& parent, const char* button) {
    testing::Click(testing::Find<TButton>(parent, button));
    testing::ProcessEvents();
  }
  std::string Statistics() {
    std::string text;
    testing::WhenModal([&](TForm& dialog) {
      text = testing::Find<TMemo>(dialog, "Text").GetText();
      testing::Click(testing::Find<TButton>(dialog, "Close"));
    });
    Press(*form, "Statistics...");
    return text;
  }
  static void Choose(TWinControl& parent, const char* name, const std::string& item) {
    auto& list = testing::Find<TComboBox>(parent, name);
    list.SetText(item);
    ASSERT_EQ(list.GetText(), item);
    list.OnChange(&list);
  }
  // Does something, once, when a pass has come to this case. The study's variables are asked
  // about for each case.
  void AtCase(int record_number, std::function<void()> action) {
    TableCaseSource& cases = study->Data().Cases();
    cases.OnIsMissing = [&cases, record_number, action](const std::string&, const std::string&) mutable {
      if (action && cases.RecordNumber() == record_number) std::exchange(action, nullptr)();
      return false;
    };
  }

  ResultPage& Results(TForm1::PageNumber page) const { return dynamic_cast<ResultPage&>(form->Page(page)); }
  TAdvStringGrid& Grid(TForm1::PageNumber page) const { return Results(page).Grid(); }
  KwicPage& Kwic() const { return dynamic_cast<KwicPage&>(form->Page(TForm1::kKwic)); }
  std::string Info() const { return testing::Find<workbench::PassBar>(*form, "Info").StatusText(); }
  static int RowOf(const TAdvStringGrid& grid, const std::string& text) {
    for (int row = 1; row < grid.GetRowCount(); ++row)
      if (grid.GetCellText(0, row) == text) return row;
    ADD_FAILURE() << "no row " << text;
    return 1;
  }
  double Frequency(const std::string& word) const {
    const TAdvStringGrid& grid = Grid(TForm1::kFrequencies);
    return grid.GetCellFloat(1, RowOf(grid, word));
  }

  std::vector<std::string> messages;
  int answer = mrYes;
  std::unique_ptr<study::Study> study;
  std::unique_ptr<TForm1> form;
};

}  // namespace quillbox
