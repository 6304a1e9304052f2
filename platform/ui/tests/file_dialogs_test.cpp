#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/links.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/forms.h"
#include "platform/ui/printers.h"
#include "platform/ui/testing_toolkit.h"

namespace quillbox {
namespace {

constexpr char kTables[] =
    "Workbooks (*.xlsx)|*.xlsx|Pages|*.HTM;*.HTML|Commas|*.csv|Blanks|*.txt|Tabs|*.txt|All files (*.*)|*.*";

class FileWindowTest : public ::testing::Test {
 protected:
  FileWindowTest() { ForceDirectories(folder); }
  ~FileWindowTest() override { SetMessageHandler({}); }

  // Runs the toolkit's own window, and works it as a user does.
  bool Run(TFileDialog& dialog, const std::string& typed, const std::string& type = {}) const {
    if (dialog.InitialDir.empty()) dialog.InitialDir = folder;
    bool accepted = false;
    Application().Post(nullptr, [&] {
      accepted = testing::AnswerFileWindow(typed, type);
      if (!accepted) testing::CancelToolkitWindow();
    });
    EXPECT_EQ(dialog.Execute(), accepted) << typed;
    return accepted;
  }

  const std::string folder = TempFileName("save", "");
};

TEST_F(FileWindowTest, ADotInANameDefeatsNeitherTypeNorEnding) {
  struct Case {
    int offered;
    const char *proposed, *typed, *type, *name;
    int chosen;
  };
  const Case cases[] = {
      {1, "wave 1.2", "", "", "wave 1.2.xlsx", 1},
      {3, "wave 1.2", "", "", "wave 1.2.csv", 3},
      {1, "wave 1.2", "", "Commas", "wave 1.2.csv", 3},
      {5, "", "sheet", "", "sheet.txt", 5},
      {1, "", "rep v2.2", "Pages", "rep v2.2.HTM", 2},
      {1, "", "Rep.html", "", "Rep.html", 2},      // an ending that belongs to a type chooses it
      {5, "", "tabs.TXT", "", "tabs.TXT", 5},      // the chosen one of two types with one ending
      {1, "", "old.xlsx", "Pages", "old.HTM", 2},  // and gives way when another type is chosen
      {1, "", "Dr. Smith", "", "Dr. Smith.xlsx", 1},
      {1, "", "Fig.", "", "Fig.xlsx", 1},
      {1, "", "v1.2", "All", "v1.2.dat", 6},
      {1, "", "list.dic", "All", "list.dic", 6},
  };
  for (const Case& c : cases) {
    TSaveDialog dialog;
    dialog.Filter = kTables;
    dialog.FilterIndex = c.offered;
    dialog.DefaultExt = "dat";
    dialog.FileName = c.proposed;
    EXPECT_TRUE(Run(dialog, c.typed, c.type)) << c.name;
    EXPECT_EQ(dialog.FileName, JoinPath(folder, c.name));
    EXPECT_EQ(dialog.FilterIndex, c.chosen) << c.name;
  }
}

TEST_F(FileWindowTest, SaysWhichTypesThereAreInPlaceOfOneThatItCannotWrite) {
  std::string message;
  SetMessageHandler([&](const std::string& text, TMsgDlgType, unsigned) {
    message = text;
    return mrOk;
  });
  TSaveDialog dialog;
  dialog.Filter = "PNG pictures|*.png|Bitmaps|*.bmp";
  EXPECT_FALSE(Run(dialog, "Figure1.tif"));
  EXPECT_NE(message.find("\".tif\""), message.npos) << message;
  EXPECT_NE(message.find("PNG pictures (.png)\r\nBitmaps (.bmp)"), message.npos) << message;
}

TEST_F(FileWindowTest, AsksBeforeItReplacesAFileInWhateverLetters) {
  SaveFile(JoinPath(folder, "Wave 1.2.CSV"), "x");
  int answer = mrNo, questions = 0;
  SetMessageHandler([&](const std::string& text, TMsgDlgType, unsigned buttons) {
    ++questions;
    EXPECT_TRUE(buttons & mbNoIsDefault);
    EXPECT_NE(text.find("\"Wave 1.2.CSV\""), text.npos) << text;
    return answer;
  });
  const auto save = [&](const std::string& typed) {
    TSaveDialog dialog;
    dialog.Filter = "Commas|*.csv";
    return Run(dialog, typed);
  };
  EXPECT_FALSE(save("wave 1.2"));
  EXPECT_FALSE(save("Wave 1.2.CSV"));
  answer = mrYes;
  EXPECT_TRUE(save("wave 1.2"));
  EXPECT_EQ(questions, 3);
  EXPECT_TRUE(save("wave 1.3"));
  EXPECT_EQ(questions, 3);
}

TEST_F(FileWindowTest, ReplacesNoFileThatIsRefusedAtItsRealPlace) {
  class Refusal : public FileJudge {
   public:
    void Judge(const std::string& name, const std::string& place) override {
      if (!place.ends_with("/real/private.csv")) return;
      names.push_back(ExtractFileName(name));
      throw EAbort();
    }
    std::vector<std::string> names;
  };
  ForceDirectories(JoinPath(folder, "real"));
  SaveFile(JoinPath(folder, "real/private.csv"), "x");
  std::filesystem::create_directory_symlink("real", JoinPath(folder, "results"));
  std::filesystem::create_symlink("real/private.csv", JoinPath(folder, "link.csv"));
  Refusal refusal;
  TSaveDialog saving, replacing_link;
  saving.InitialDir = JoinPath(folder, "results");
  EXPECT_FALSE(Run(saving, "private.csv"));
  EXPECT_EQ(refusal.names, (std::vector<std::string>{"private.csv"}));
  SetMessageHandler([](const std::string&, TMsgDlgType, unsigned) { return mrYes; });
  EXPECT_TRUE(Run(replacing_link, "link.csv"));
}

TEST_F(FileWindowTest, OpensWithTheOfferedType) {
  SaveFile(JoinPath(folder, "pets.CAT"), "x");
  for (const int type : {1, 2}) {
    for (const char* typed : {"pets", "pets.CAT"}) {
      TOpenDialog dialog;
      dialog.Filter = "Dictionaries|*.CAT|All files|*";
      dialog.FilterIndex = type;
      dialog.DefaultExt = "CAT";
      EXPECT_TRUE(Run(dialog, typed)) << typed;
      EXPECT_EQ(dialog.FileName, JoinPath(folder, "pets.CAT"));
      EXPECT_EQ(dialog.FilterIndex, type);
    }
  }
}

TEST_F(FileWindowTest, PrintingToAFileAddsItsEnding) {
  if (!Printer().Printers().empty()) GTEST_SKIP() << "this computer has a printer";
  bool accepted = false;
  Application().Post(nullptr, [&] { accepted = testing::AnswerFileWindow(JoinPath(folder, "wave 1.2")); });
  PrintRange range;
  TPrinter printer;
  EXPECT_TRUE(printer.Choose("A page", range) && accepted);
  PrintJob job(printer, "A page");
  job.Finish();
  EXPECT_TRUE(FileExists(JoinPath(folder, "wave 1.2.pdf"))) << ::testing::PrintToString(FindFiles(folder, "*"));
}

TEST_F(FileWindowTest, PrintingAsksBeforeItReplacesAFileThatIsNamedWithoutItsEnding) {
  if (!Printer().Printers().empty()) GTEST_SKIP() << "this computer has a printer";
  SaveFile(JoinPath(folder, "wave 1.2.pdf"), "an older file");
  bool asked = false;
  Application().Post(nullptr, [&] {
    Application().Post(nullptr, [] { testing::CancelToolkitWindow(); });  // the question
    asked = !testing::AnswerFileWindow(JoinPath(folder, "wave 1.2"));
    if (asked) testing::CancelToolkitWindow();
  });
  PrintRange range;
  TPrinter printer;
  EXPECT_FALSE(printer.Choose("A page", range));
  EXPECT_TRUE(asked);
}

TEST_F(FileWindowTest, EachPrintoutBeginsAnew) {
  if (!Printer().Printers().empty()) GTEST_SKIP() << "this computer has a printer";
  TPrinter printer;
  printer.SetOutputFile(JoinPath(folder, "last.pdf"));
  printer.SetCopies(3);
  printer.SetOrientation(poLandscape);
  bool accepted = false;
  Application().Post(nullptr, [&] { accepted = testing::AnswerFileWindow(""); });
  PrintRange range{.to = 4};
  EXPECT_TRUE(printer.Choose("Words: 1/2", range) && accepted);
  EXPECT_EQ(range.copies, 1);
  EXPECT_EQ(range.LastOf(6), 6);  // all, also when there are more on the paper that was chosen
  EXPECT_EQ(printer.GetOrientation(), poLandscape);
  PrintJob(printer, "Words").Finish();
  EXPECT_EQ(FindFiles(folder, "*"), std::vector<std::string>{"Words 12.pdf"});

  printer.SetCopies(3);
  printer.SetOutputFile("");
  EXPECT_EQ(printer.GetCopies(), 1);
}

TEST(MessageBox, EnterAgreesUnlessWorkWouldBeLost) {
  const auto press_enter = [] { Application().Post(nullptr, testing::PressEnterInToolkitWindow); };
  press_enter();
  EXPECT_TRUE(ConfirmYesNo("Go on?"));
  press_enter();
  EXPECT_FALSE(ConfirmLoss("Throw it away?"));
}

TEST(FontWindow, ChangesNothingWhenItIsAcceptedAsItOpened) {
  for (const char* name : {"Tahoma", "DejaVu Sans Condensed"}) {
    for (const TFontStyles style : {TFontStyles{}, TFontStyles{fsBold}, TFontStyles{fsItalic}, fsBold | fsItalic}) {
      TFontDialog dialog;
      dialog.Font.SetName(name);
      dialog.Font.SetStyle(style);
      Application().Post(nullptr, testing::PressEnterInToolkitWindow);
      EXPECT_TRUE(dialog.Execute());
      EXPECT_EQ(dialog.Font.GetStyle(), style) << name;
    }
  }
}

TEST(MessageBoxes, LongTextsLeaveRoomForTheButtons) {
  std::string shown;
  SetMessageHandler([&](const std::string& text, TMsgDlgType, unsigned) {
    shown = text;
    return mrOk;
  });
  const std::string quoted(100000, 'x'), lines(5000, '\n');
  for (const std::string& middle : {quoted, lines}) {
    ShowMessage("The value \"" + middle + "\" does not fit.");
    EXPECT_LT(shown.size(), 2500u);
    EXPECT_LT(std::count(shown.begin(), shown.end(), '\n'), 45);
    EXPECT_TRUE(shown.starts_with("The value \"") && shown.ends_with("\" does not fit.")) << shown;
  }
  const std::string common(2000, 'y');
  ShowMessage(common);
  EXPECT_EQ(shown, common);
  SetMessageHandler({});
}

}  // namespace
}  // namespace quillbox
