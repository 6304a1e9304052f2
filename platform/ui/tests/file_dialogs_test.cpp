#include <gtest/gtest.h>

#include "platform/base/files.h"
#include "platform/ui/dialogs.h"

using namespace quillbox;

TEST(SaveDialog, AsksBeforeItReplacesAFileInOtherLetters) {
  const std::string folder = TempFileName("save", "");
  ForceDirectories(folder);
  SaveFile(JoinPath(folder, "Interviews.DBF"), "x");
  struct Case {
    const char* name;
    int answer, questions;
    bool chosen;
  };
  const Case cases[] = {
      {"interviews.dbf", mrNo, 1, false},
      {"interviews.dbf", mrYes, 1, true},
      {"Interviews.DBF", mrNo, 0, true},  // the window itself has asked
      {"interviews2.dbf", mrNo, 0, true},
  };
  for (const Case& c : cases) {
    int questions = 0;
    SetMessageHandler([&](const std::string& text, TMsgDlgType, unsigned) {
      ++questions;
      EXPECT_NE(text.find("Interviews.DBF"), std::string::npos) << text;
      return c.answer;
    });
    TFileDialog::Answer = [&](TFileDialog&) { return JoinPath(folder, c.name); };
    TSaveDialog dialog;
    EXPECT_EQ(dialog.Execute(), c.chosen) << c.name;
    EXPECT_EQ(questions, c.questions) << c.name;
  }
  SetMessageHandler({});
  TFileDialog::Answer = {};
}
