#include "app/report/report_window.h"

#include <gmock/gmock.h>

#include "app/case_editor/coded_text.h"
#include "app/report/kwic_report.h"
#include "engine/memo_reader.h"
#include "platform/base/files.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/find_dialogs.h"
#include "platform/ui/printers.h"
#include "platform/ui/testing.h"
#include "wordproc/ui/base/context.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

void ShowWith(TReportDlg& report, const std::string& text) {
  {
    const wp::BulkUpdate bulk(report.RtfMemo());
    report.AppendText(text, TReportDlg::kContext);
  }
  report.Show();
  ProcessEvents();
}

TMenuItem* OpenedItem(TReportDlg& report, const std::string& caption) {
  for (int i = 0; i < report.ComponentCount(); ++i) {
    auto* bar = dynamic_cast<TMainMenu*>(report.Components(i));
    if (!bar) continue;
    for (TMenuItem* menu : bar->Items().ShownItems()) {
      menu->Click();
      for (TMenuItem* item : menu->ShownItems())
        if (item->Caption == caption) return item;
    }
  }
  throw Exception("There is no such item: " + caption);
}

TEST(ReportWindow, AsksForChangesOnlyAndSavesInTheFormatOfTheName) {
  TReportDlg report(nullptr);
  {
    const wp::BulkUpdate bulk(report.RtfMemo());
    report.AddText("", 300);
    report.AppendText("busy\x02", TReportDlg::kContext);
    report.AppendText("bees", TReportDlg::kKeyword);
  }
  std::vector<int> answers{mrYes, mrCancel};
  SetMessageHandler([&](const std::string&, TMsgDlgType, unsigned) {
    const int answer = answers.at(answers.size() - 1);
    answers.pop_back();
    return answer;
  });
  const std::string name = TempFileName("report", ".html");
  TFileDialog::Answer = [&](TFileDialog&) { return name; };
  report.Show();
  PressKey(report.RtfMemo(), 'Z', {.ctrl = true});  // the filling is no step
  report.Close();
  EXPECT_FALSE(report.GetVisible());

  report.Show();
  TypeText(report.RtfMemo(), "my ");
  report.Close();
  EXPECT_TRUE(report.GetVisible());
  report.Close();
  EXPECT_FALSE(report.GetVisible());
  EXPECT_THAT(ReadFile(name), ::testing::ContainsRegex("FACE=\"Arial\"[^>]*>my busy .*<b>.*bees"));
  TFileDialog::Answer = {};
  SetMessageHandler({});
}

TEST(ReportWindow, AQuotationLeavesItsCodesInTheCaseAndOtherBookmarksStay) {
  TForm window(nullptr);
  CodedText coded(&window);
  wp::TWPRichText other(&window);
  TReportDlg report(nullptr);
  ShowWith(report, "They say: ");
  const std::string text = R"({\rtf1 so {\*\bkmkstart CODE}we {\b left}{\*\bkmkend CODE} then})";
  const auto quote = [&](wp::TWPRichText& source) {
    source.SetAsString(text);
    source.SelectAll();
    source.CopyToClipboard();
    PressKey(report.RtfMemo(), vkEnd, {.ctrl = true});
    PressKey(report.RtfMemo(), 'V', {.ctrl = true});
    return report.RtfMemo().GetAsString();
  };
  EXPECT_THAT(quote(coded), ::testing::Not(HasSubstr("CODE")));
  EXPECT_EQ(report.RtfMemo().GetText(), "They say: so we left then");
  EXPECT_THAT(quote(other), HasSubstr("bkmkstart CODE"));
  report.RtfMemo().SelectAll();
  PressKey(report.RtfMemo(), 'X', {.ctrl = true});
  PressKey(report.RtfMemo(), 'V', {.ctrl = true});
  EXPECT_THAT(report.RtfMemo().GetAsString(), HasSubstr("bkmkstart CODE"));
}

TEST(ReportWindow, SaveAsksForTheNameOnce) {
  const std::string name = TempFileName("report", ".txt");
  int asked = 0;
  const ScopedValue answer(TFileDialog::Answer, [&](TFileDialog&) { return ++asked, name; });
  TReportDlg report(nullptr);
  ShowWith(report, "bees");
  PressKey(report.RtfMemo(), 'S', {.ctrl = true});
  TypeText(report.RtfMemo(), "my ");
  PressKey(report.RtfMemo(), 'S', {.ctrl = true});
  EXPECT_EQ(asked, 1);
  EXPECT_THAT(ReadFile(name), ::testing::StartsWith("my bees"));
  EXPECT_EQ(report.GetCaption(), ExtractFileName(name) + " - Report");
  EXPECT_EQ(report.RtfMemo().PrintParameter().PrintTitle + ".txt", ExtractFileName(name));
  DeleteFile(name);
}

TEST(ReportWindow, TheEndOfASessionLosesNoNotes) {
  const std::string folder = TempFileName("kept", "");
  ForceDirectories(folder);
  const std::string kept = JoinPath(folder, "Study report kept.rtf");
  TReportDlg report(nullptr);
  ShowWith(report, "busy bees");
  report.KeepUnsaved(JoinPath(folder, "Study.DBF"));
  EXPECT_FALSE(FileExists(kept));
  TypeText(report.RtfMemo(), "My note: ");
  report.KeepUnsaved(JoinPath(folder, "Study.DBF"));
  EXPECT_EQ(MemoReader().Text(ReadFile(kept)), "My note: busy bees");
}

TEST(ReportWindow, APageKeepsItsPicturesAndCommentsWhereverItIsSaved) {
  const std::string folder = TempFileName("pages", "");
  for (const char* part : {"first", "second"}) ForceDirectories(JoinPath(folder, part));
  const std::string page = JoinPath(folder, "first/page.html"), copy = JoinPath(folder, "second/copy.html");
  std::string name = page;
  const ScopedValue answer(TFileDialog::Answer, [&](TFileDialog&) { return name; });
  SetMessageHandler([](const std::string&, TMsgDlgType, unsigned) { return mrYes; });  // she replaces the page
  const ScopeExit no_handler([] { SetMessageHandler({}); });
  SaveFile(page, "<p>a<!-- note -->b<img src=\"data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAACAkQBADs=\">");
  TReportDlg report(nullptr);
  report.Show();
  report.RtfMemo().Files.OpenDialog();
  EXPECT_EQ(report.RtfMemo().GetText().substr(0, 2), "ab");
  for (const std::string& saved : {page, copy}) {
    name = saved;
    report.RtfMemo().Files.SaveAsDialog();
    EXPECT_THAT(ReadFile(saved), ::testing::ContainsRegex("<!-- note -->.*<IMG SRC=\"PIC0001.GIF\""));
    EXPECT_TRUE(FileExists(JoinPath(ExtractFilePath(saved), "PIC0001.GIF"))) << saved;
  }
  name = JoinPath(folder, "page.rtf");
  report.RtfMemo().Files.SaveAsDialog();
  EXPECT_THAT(ReadFile(name), ::testing::Not(::testing::HasSubstr("footnote")));
}

void ExpectQuestionBeforeSaving(const std::string& extension, const std::string& document,
                                const std::string& lost_part) {
  const std::string name = TempFileName("foreign", extension);
  SaveFile(name, document);
  const ScopedValue answer(TFileDialog::Answer, [&](TFileDialog&) { return name; });
  std::vector<std::string> questions;
  int reply = mrNo;
  SetMessageHandler([&](const std::string& text, TMsgDlgType, unsigned) {
    questions.push_back(text);
    return reply;
  });
  const ScopeExit no_handler([] { SetMessageHandler({}); });
  TReportDlg report(nullptr);
  report.Show();
  report.RtfMemo().Files.OpenDialog();
  TypeText(report.RtfMemo(), "c");
  EXPECT_FALSE(report.RtfMemo().Files.Save());
  EXPECT_EQ(ReadFile(name), document);
  reply = mrYes;
  for (int time = 0; time < 2; ++time) EXPECT_TRUE(report.RtfMemo().Files.Save());
  EXPECT_THAT(questions, ::testing::ElementsAre(::testing::HasSubstr(lost_part), ::testing::HasSubstr(lost_part)));
  DeleteFile(name);
}

TEST(ReportWindow, ADocumentOfAnotherProgramLosesNothingUnasked) {
  ExpectQuestionBeforeSaving(".rtf", R"({\rtf1 a{\*\annotation note}b})", "comments");
  ExpectQuestionBeforeSaving(".html", "<p>a<span style=\"background: yellow\">b</span>", "marked words");
}

TEST(ReportWindow, AnotherFontIsAChange) {
  TReportDlg report(nullptr);
  ShowWith(report, "bees");
  report.RtfMemo().SetSelection(0, 4);
  const ScopedValue answer(TFontDialog::Answer, [](TFontDialog& dialog) {
    dialog.Font.SetSize(20);
    return true;
  });
  OpenedItem(report, "&Font...")->Click();
  EXPECT_TRUE(report.RtfMemo().GetModified());
}

TEST(ReportWindow, FindNextGoesOnAfterTheDialogIsClosed) {
  TReportDlg report(nullptr);
  ShowWith(report, "bees and bees");
  report.RtfMemo().Search.FindDialog();
  wp::WPContext().FindDialog->CloseDialog();
  const ScopedValue sought(wp::WPContext().FindDialog->FindText, "bees");
  PressKey(report.RtfMemo(), vkF3);
  PressKey(report.RtfMemo(), vkF3);
  EXPECT_EQ(report.RtfMemo().GetSelStart(), 9);
}

TEST(ReportWindow, MenusFollowTheText) {
  TReportDlg report(nullptr);
  ShowWith(report, "bees");
  EXPECT_FALSE(OpenedItem(report, "&Undo")->Enabled);
  EXPECT_FALSE(OpenedItem(report, "Cu&t")->Enabled);
  PressKey(report.RtfMemo(), 'A', {.ctrl = true});
  PressKey(report.RtfMemo(), 'B', {.ctrl = true});
  EXPECT_TRUE(OpenedItem(report, "&Undo")->Enabled);
  EXPECT_TRUE(OpenedItem(report, "Cu&t")->Enabled);
  EXPECT_TRUE(OpenedItem(report, "&Bold")->Checked);
  PressKey(report.RtfMemo(), 'Z', {.ctrl = true});
  EXPECT_FALSE(OpenedItem(report, "&Bold")->Checked);
}

TEST(ReportWindow, NoHeadingEndsAPage) {
  TReportDlg report(nullptr);
  {
    const wp::BulkUpdate bulk(report.RtfMemo());
    for (size_t i = 0; i < 300; ++i) {
      report.AddText("", 300);
      report.AppendText("[Case]", TReportDlg::kHeading);
      report.AddText("", 100 + static_cast<int>(i % 7) * 40);
      report.AppendText("bees", TReportDlg::kContext);
    }
  }
  ShowWith(report, "");
  wp::TextLayout& layout = report.RtfMemo().Engine().Layout;
  ASSERT_GT(layout.PageCount(), 10);
  for (const wp::PageRecord& page : layout.Pages()) EXPECT_EQ(page.first.par->CharAt(0), u'[');
}

TEST(KwicReport, ASentenceEndsWhereItEndsInTheList) {
  EngineOptions options;
  options.ContextDelimitor = ContextDelimiter::Sentences;
  const auto context = [&](const std::string& text, const std::string& keyword = "cat") {
    const ReportContext found = FindReportContext(text, text.find(keyword), keyword.size(), options);
    return text.substr(found.start, found.end - found.start);
  };
  for (const char* sentence :
       {"A cat and J. Miller too.", "J. has a cat.", "Milk, cheese etc. for the cat at 12.50 etc. too!"})
    EXPECT_EQ(context("So it was. " + std::string(sentence) + " So it is."), sentence);
  EXPECT_EQ(context("Milk etc. cat food. So it is."), "cat food.");
  EXPECT_EQ(context("Vitamin C. So it is.", "C"), "Vitamin C.");
  options.CaseSensitive = true;
  EXPECT_EQ(context("Milk etc. for the cat etc. too."), "for the cat etc.");
}

TEST(ReportWindow, ItsSheetIsThePrintersAndStandsInTheMiddle) {
  const ScopeExit old_paper([code = Printer().GetPaper().code] { Printer().SetPaper(code); });
  Printer().SetPaper(11);  // A5
  TReportDlg report(nullptr);
  ShowWith(report, "bees");
  wp::TWPRichText& editor = report.RtfMemo();
  EXPECT_NEAR(editor.GetHeader().GetPageWidth(), 8391, 2);
  for (const wp::TWPAction action : {wp::wpaZoomOut, wp::wpaFitHeight, wp::wpaFitWidth}) {
    editor.Commands.Execute(action);
    ProcessEvents();
    EXPECT_NEAR(editor.Engine().View.ContentWidth(), editor.ClientWidth(), 6) << action;
  }
  EXPECT_LT(editor.Display.GetXOffset(), 30);
  editor.GetHeader().SetLandscape(true);
  ProcessEvents();
  EXPECT_NEAR(editor.Engine().View.ContentWidth(), editor.ClientWidth(), 6);
}

}  // namespace
