#include <gmock/gmock.h>

#include <filesystem>

#include "platform/base/files.h"
#include "platform/ui/buttons.h"
#include "platform/ui/find_dialogs.h"
#include "wordproc/ui/base/context.h"
#include "wordproc/ui/tests/editor_window.h"

namespace quillbox::wp {
namespace {

class NotingToolBar : public TWPCustomToolCtrl {
 public:
  using TWPCustomToolCtrl::TWPCustomToolCtrl;
  bool SetIconDown(int, int group, int number) override { return std::exchange(down[group + number], true); }
  bool SetIconUp(int, int group, int number) override { return std::exchange(down[group + number], false); }
  bool EnableIcon(int, int group, int number, bool on) override {
    return std::exchange(enabled[group + number], on);
  }
  void UpdateSelection(TWpSelNr kind, const std::string& text, int number) override {
    lists[kind] = text.empty() ? std::to_string(number) : text;
  }
  std::map<int, bool> down, enabled;
  std::map<TWpSelNr, std::string> lists;
};

class RichText : public ::testing::Test, protected EditorWindow<> {
 protected:
  RichText() { editor_.Tools.SetWPToolBar(&bar_); }
  void Do(TWPAction action, const std::string& text = {}) {
    editor_.Commands.Execute(action, text);
    testing::ProcessEvents();
  }
  void Choose(TWpSelNr kind, const std::string& text, int number) {
    editor_.DoToolBarSelection(&bar_, kind, text, number);
  }
  std::vector<int> BordersOfCells() {
    std::vector<int> words;
    for (const TWPParRecord& par : editor_.Document().Body())
      if (par.IsCell()) words.push_back((par.BrdLines - BorderSet{Border::EndOfGroup}).Bits());
    return words;
  }
  static void AnswerFileDialog(const std::string& name, int filter = 1) {
    TFileDialog::Answer = [=](TFileDialog& dialog) {
      dialog.FilterIndex = filter;
      return name;
    };
  }

  NotingToolBar& bar_ = *new NotingToolBar(&form_);
};

// ---- Tools ----

TEST_F(RichText, TheToolBarShowsWhatIsAtTheCursor) {
  Load(R"({\rtf1{\fonttbl{\f0 Arial;}{\f1 Courier New;}}\f0\fs20 plain\par\qc{\b\f1\fs28 bold}})");
  EXPECT_TRUE(bar_.down[wpaLeft] && bar_.down[wpaNorm]);
  EXPECT_FALSE(bar_.enabled[wpaCopy] || bar_.enabled[wpaUndo] || bar_.enabled[wpaInsRow]);
  Press(vkDown);
  EXPECT_TRUE(bar_.down[wpaCenter] && bar_.down[wpaBold]);
  EXPECT_FALSE(bar_.down[wpaLeft] || bar_.down[wpaNorm]);
  EXPECT_EQ(bar_.lists[TWpSelNr::FontName], "Courier New");
  editor_.SetEditOptions(editor_.GetEditOptions() | TWPEditOptions{wpToolBarDisableDifferentFontsInSelections});
  Press('A', kCtrl);
  EXPECT_TRUE(bar_.enabled[wpaCopy] && bar_.down[wpaSellAll]);
  EXPECT_EQ(bar_.lists[TWpSelNr::FontSize], "-1");

  editor_.SetReadOnly(true);
  bar_.down[wpaItalic] = true;  // as the click leaves it
  Do(wpaItalic);
  EXPECT_FALSE(bar_.down[wpaItalic]);
  EXPECT_EQ(changes_, 0);
}

TEST_F(RichText, ToolsFollowTheFocusAndOutliveTheirEditors) {
  auto* second = Make<TWPRichText>(&form_);
  second->SetBounds(0, 0, 50, 50);
  second->Tools.SetWPToolBar(&bar_);
  second->SetFocus();
  testing::ProcessEvents();
  Load(R"({\rtf1\b bold})");
  EXPECT_EQ(bar_.GetRtfEdit(), second);
  EXPECT_EQ(GetActiveRichText(), second);
  EXPECT_FALSE(bar_.down[wpaBold]);
  second->Free();
  EXPECT_EQ(bar_.AttachedEditors, 1);
  editor_.SetFocus();
  testing::ProcessEvents();
  EXPECT_TRUE(bar_.down[wpaBold]);
  EXPECT_EQ(&bar_.Palette(), &editor_.GetHeader().Colors);
  bar_.Free();
  Type("x");
}

TEST_F(RichText, EveryCommandIsOneStepThatUndoTakesBack) {
  Load("one\r\ntwo\r\nthree");
  editor_.SetCursorPosition(13);
  editor_.Tables.InsertTable(3, 2, true);
  Type("cell");
  const int cell = editor_.GetCursorOffset();
  const auto body = [&] {
    std::vector<std::tuple<ParProperties, StyledText, TWPCell>> all;
    for (const TWPParRecord& par : editor_.Document().Body())
      all.emplace_back(par.Properties(), par.Content(), par.Cell() ? *par.Cell() : TWPCell{});
    return all;
  };
  const auto check = [&](TWPAction action) {
    const auto before = body();
    changes_ = 0;
    Do(action, "PAGE");
    editor_.HideSelection();
    const auto after = body();
    EXPECT_TRUE(after != before && changes_ > 0) << std::hex << action;
    Do(wpaUndo);
    EXPECT_TRUE(body() == before) << std::hex << action;
    Do(wpaRedo);
    EXPECT_TRUE(body() == after) << std::hex << action;
    Do(wpaUndo);
  };
  for (const TWPAction action :
       {wpaBold,    wpaSuperscript, wpaHidden,     wpaProtected,  wpaUppercase,    wpaRight,      wpaJustified,
        wpaCut,     wpaPaste,       wpaDeleteText, wpaParProtect, wpaParKeep,      wpaBLeft,      wpaBOuter,
        wpaBullets, wpaNumbers,     wpaIncIndent,  wpaIsOutline,  wpaInsertNumber, wapInsertField}) {
    editor_.SetSelection(1, 5);
    if (action == wpaPaste) Clipboard().SetText("other words");
    check(action);
  }
  for (const TWPAction action :
       {wpaInsRow, wpaDelRow, wpaInsCol, wpaDelCol, wpaSplitCells, wpaCombineCell, wpaBAllOff}) {
    editor_.SetCursorPosition(cell);
    check(action);
  }
}

TEST_F(RichText, TakesChoicesFromTheLists) {
  Load("one\r\ntwo");
  editor_.SetSelection(0, 4);
  Choose(TWpSelNr::FontName, "Georgia", 0);
  Choose(TWpSelNr::FontSize, {}, 18);
  Choose(TWpSelNr::ParagraphColor, {}, 3);
  Choose(TWpSelNr::ParagraphStyle, "title", 0);
  EXPECT_EQ(editor_.SetModeControl.GetStyleName(), "title");
  EXPECT_EQ(Par(1).StyleNo, 0);
  editor_.Undo();
  EXPECT_EQ(editor_.GetHeader().Fonts[Par(0).AttrAt(0).Font].Name, "Georgia");
  EXPECT_EQ(Par(0).AttrAt(0).Size, 18);
  EXPECT_EQ(Par(0).Shading, 100);
  editor_.SetCursorPosition(1);
  changes_ = 0;
  Choose(TWpSelNr::ParagraphColor, {}, 3);
  EXPECT_EQ(changes_, 0);
}

TEST_F(RichText, ListsShareTheirNumbering) {
  Load("a\r\nb\r\nc");
  Do(wpaNumbers);
  const int styles = editor_.Document().NumberStyles.Count();
  editor_.SetCursorPosition(2);
  Do(wpaBullets);
  Do(wpaNumbers);
  editor_.SetCursorPosition(4);
  editor_.SetModeControl.SetOutlineStyle(wp_1);
  EXPECT_EQ(GetNumberingText(editor_.Document(), Par(2)).text, u"3.");
  EXPECT_LE(editor_.Document().NumberStyles.Count(), styles + 1);
  Do(wpaNumbers);
  EXPECT_EQ(Par(2).Number, 0);
}

// As other word processors write them: headings in a list that shows nothing, bullets, numbers.
TEST_F(RichText, NumbersBesideListsOfAnotherProgramBeginAtOneAndAreKept) {
  Load(R"({\rtf1{\*\listtable{\list{\listlevel\levelnfc255{\leveltext\'00;}}\listid1})"
       R"({\list{\listlevel\levelnfc23{\leveltext\'01-;}}\listid2})"
       R"({\list{\listlevel\levelnfc0{\leveltext\'02\'00.;}}\listid3}})"
       R"({\*\listoverridetable{\listoverride\listid1\ls1}{\listoverride\listid2\ls2}{\listoverride\listid3\ls3}})"
       R"({\ls1 Heading\par}{\ls2 a\par b\par}{\ls1 Heading\par}{\ls2 c\par}Text\par{\ls3 d\par e}})");
  EXPECT_FALSE(bar_.down[wpaNumbers]);
  const auto numbers = [this] {
    std::vector<std::string> texts;
    for (const TWPParRecord& par : editor_.Document().Body())
      texts.push_back(Utf16ToAnsi(GetNumberingText(editor_.Document(), par).text));
    return texts;
  };
  for (const int bullet : {1, 2}) {
    editor_.Document().Cursor = {&Par(bullet), 0};
    Do(wpaNumbers);
  }
  editor_.SetSelection(20, 2);  // one that reaches the next line
  Do(wpaNumbers);
  const std::vector<std::string> expected{"", "1.", "2.", "", "1.", "", "1.", "2."};
  EXPECT_EQ(numbers(), expected);
  const std::string saved = editor_.GetAsString();
  EXPECT_TRUE(saved.starts_with("{\\rtf")) << saved;
  Load(saved);
  EXPECT_EQ(numbers(), expected);
}

TEST(Zoom, GoesInRoundSteps) {
  for (const auto& [from, to] : {std::pair{95, 100}, {99, 110}, {200, 220}, {220, 250}, {990, 1000}, {1000, 1000}})
    EXPECT_EQ(ZoomedIn(from), to);
  for (const auto& [from, to] : {std::pair{210, 150}, {100, 80}, {15, 10}}) EXPECT_EQ(ZoomedOut(from), to);
}

// ---- Tables ----

TEST_F(RichText, TablesKeepTheirOuterBorder) {
  editor_.Tables.InsertTable(0, 0, true);
  EXPECT_EQ(changes_, 0);
  editor_.Tables.InsertTable(2, 2, true);
  EXPECT_EQ(BordersOfCells(), (std::vector{21, 53, 29, 61}));
  editor_.Tables.MoveToRow(1);
  editor_.Tables.InsertRow();
  EXPECT_EQ(BordersOfCells(), (std::vector{21, 53, 21, 53, 29, 61}));
  editor_.Tables.DeleteRow();
  EXPECT_EQ(BordersOfCells(), (std::vector{21, 53, 29, 61}));
  editor_.Tables.InsertTable(2, 1, true);  // continues it
  EXPECT_EQ(BordersOfCells(), (std::vector{21, 53, 21, 53, 29, 61}));
  EXPECT_EQ(Par(4).Cell()->TableNo, Par(0).Cell()->TableNo);
  EXPECT_EQ(editor_.Document().ParCount(), 7);
}

// Other word processors give the cells below the first row only a bottom line.
TEST_F(RichText, RowsOfOthersAreKeptApartByLines) {
  constexpr int kTop = 4, kBottom = 8;
  Load(
      R"({\rtf1\trowd\clbrdrt\brdrs\clbrdrb\brdrs\cellx900 a\cell\row\trowd\clbrdrb\brdrs\cellx900 b\cell\row\pard c})");
  const auto lines = [this] {
    std::vector<int> sides;
    for (const int borders : BordersOfCells()) sides.push_back(borders & (kTop | kBottom));
    return sides;
  };
  ASSERT_EQ(lines(), (std::vector{kTop | kBottom, kBottom}));
  editor_.Tables.MoveToRow(1);
  editor_.Tables.InsertRow();
  EXPECT_EQ(lines(), (std::vector{kTop | kBottom, kBottom, kBottom}));
  editor_.Tables.MoveToRow(0);
  editor_.Tables.DeleteRow();
  EXPECT_EQ(lines(), (std::vector{kTop | kBottom, kBottom}));
}

TEST_F(RichText, ANewRowHasTheFontOfTheRowAboveIt) {
  Load(R"({\rtf1{\fonttbl{\f0 Arial;}{\f1 Courier New;}}\trowd\cellx900\intbl{\f1\fs28 a}\cell\row\pard b})");
  editor_.Tables.InsertRow();
  Type("c");
  EXPECT_EQ(Par(1).Text(), u"c");
  EXPECT_EQ(Par(1).AttrAt(0), Par(0).AttrAt(0));
}

TEST_F(RichText, ALongTableIsOneStep) {
  Load("text");
  editor_.Tables.InsertTableWithTitles(7, 101, false, {u"first"});
  EXPECT_EQ(Par(1).Text(), u"first");
  for (int i = 0; i < 7; ++i) EXPECT_EQ(Par(1 + i).Cell()->Width, i < 3 ? 37 : 36);
  editor_.Undo();
  EXPECT_EQ(editor_.GetText(), "text");
}

// ---- Find and replace ----

TEST_F(RichText, FindsInBothDirections) {
  Load("cat Cat catalog cat");
  TFindDialog dialog;
  dialog.FindText = "cat";
  const auto find = [&](unsigned options) {
    dialog.Options = options;
    return editor_.Search.Find(dialog) ? editor_.GetSelStart() : -1;
  };
  EXPECT_EQ(find(frDown), 0);
  EXPECT_EQ(find(frDown | frMatchCase), 8);
  EXPECT_EQ(find(frDown), 16);
  EXPECT_EQ(find(frDown), -1);
  EXPECT_EQ(find(frWholeWord), 4);
  EXPECT_EQ(messages_, std::vector<std::string>{"Text not found"});
}

TEST_F(RichText, ReplacesOnlyWhatItHasShown) {
  Load("keep x and x and x");
  editor_.Search.FindDialog();
  editor_.Search.ReplaceDialog();
  EXPECT_FALSE(WPContext().FindDialog->Window()->Showing());
  TForm& window = *WPContext().ReplaceDialog->Window();
  testing::Find<TControl>(window, "FindText").SetText("x");
  testing::Find<TControl>(window, "ReplaceText").SetText("xx");
  editor_.SetSelection(0, 4);
  testing::Click(testing::Find<TButton>(window, "Replace"));
  EXPECT_EQ(changes_, 0);
  testing::Click(testing::Find<TButton>(window, "Replace"));
  EXPECT_EQ(editor_.GetText(), "keep xx and x and x");
  answer_ = mrNo;
  testing::Click(testing::Find<TButton>(window, "Replace All"));
  EXPECT_EQ(editor_.GetText(), "keep xx and xx and xx");
  EXPECT_FALSE(editor_.HasSelection());
  answer_ = mrYes;
  testing::Find<TControl>(window, "FindText").SetText("xx");
  testing::Find<TControl>(window, "ReplaceText").SetText("y");
  testing::Click(testing::Find<TButton>(window, "Replace All"));
  EXPECT_EQ(editor_.GetText(), "keep y and y and y") << "also what stands before the cursor";
  EXPECT_EQ(messages_.back(), "3 occurrences replaced");
  window.Close();
}

TEST_F(RichText, WhatIsSelectedIsSearchedToo) {
  answer_ = mrYes;
  TReplaceDialog dialog;
  dialog.FindText = "Ann";
  dialog.ReplaceText = "N";
  for (const auto& [start, length] : {std::pair(0, 100), {4, 9}, {0, 3}, {5, 3}, {9, 0}}) {
    Load("Ann, Ann and Ann");
    editor_.SetSelection(start, length);
    dialog.Options = frDown | frReplaceAll;
    editor_.Search.Replace(dialog);
    EXPECT_EQ(editor_.GetText(), "N, N and N") << start << " " << length;
  }
  Load("Ann, Ann and Ann");
  std::vector<int> found;
  for (const unsigned direction : {0U + frDown, 0U}) {
    editor_.SelectAll();
    dialog.Options = direction;
    while (editor_.Search.Find(dialog)) found.push_back(editor_.GetSelStart());
  }
  EXPECT_EQ(found, (std::vector<int>{0, 5, 13, 13, 5, 0}));
}

TEST_F(RichText, ReplaceOpensWithTheWordsAndTheTicksOfTheTextBefore) {
  for (const char* text : {"Ann, Annabel", "Annabel, Ann"}) {
    Load(text);
    editor_.Search.ReplaceDialog();
    TForm& window = *WPContext().ReplaceDialog->Window();
    if (std::string_view(text).starts_with("Ann,")) {
      testing::Find<TControl>(window, "FindText").SetText("ann");
      testing::Find<TControl>(window, "ReplaceText").SetText("P1");
      testing::Find<TCheckBox>(window, "Match whole word only").SetChecked(true);
    }
    testing::Click(testing::Find<TButton>(window, "Replace All"));
    EXPECT_THAT(editor_.GetText(), ::testing::AnyOf("P1, Annabel", "Annabel, P1"));
    window.Close();
  }
}

TEST_F(RichText, AWordHalfInsideABookmarkIsFoundAndReplacedWithIt) {
  editor_.SetAsString("{\\rtf1 a hap{\\*\\bkmkstart JOY}py{\\*\\bkmkend JOY} day}");
  editor_.SetCursorPosition(0);
  TReplaceDialog dialog;
  dialog.FindText = "happy";
  dialog.ReplaceText = "glad";
  dialog.Options = frDown;
  editor_.Search.Replace(dialog);
  EXPECT_EQ(editor_.GetSelLength(), 6);  // with the mark inside
  editor_.Search.Replace(dialog);
  EXPECT_EQ(editor_.GetText(), "a glad day");
  EXPECT_THAT(editor_.GetAsString(), ::testing::HasSubstr("bkmkstart JOY"));
}

TEST_F(RichText, HandsOutWordsForASpellChecker) {
  Load("one tow\r\nthree");
  editor_.Search.SearchStart();
  EXPECT_EQ(editor_.Search.SearchNext(), u"one");
  EXPECT_EQ(editor_.Search.SearchNext(), u"tow");
  editor_.Search.SearchSelect();
  editor_.Search.SearchReplace(u"twain");
  EXPECT_EQ(editor_.Search.SearchNext(), u"three");
  EXPECT_EQ(editor_.Search.SearchNext(), u"");
  EXPECT_EQ(Par(0).Text(), u"one twain");
}

// ---- Files ----

TEST_F(RichText, SavesUnderTheChosenTypeAndNeverOverwritesUnasked) {
  const std::string name = TempFileName("saved", "");
  Type("words");
  AnswerFileDialog(name, 2);
  EXPECT_EQ(editor_.Files.SaveAsDialog(), name + ".HTM");
  EXPECT_NE(ReadFile(name + ".HTM").find("</"), std::string::npos);
  EXPECT_FALSE(editor_.GetModified());

  Type(" more");
  answer_ = mrNo;
  EXPECT_EQ(editor_.Files.SaveAsDialog(), "");
  EXPECT_EQ(ReadFile(name + ".HTM").find("more"), std::string::npos);
  AnswerFileDialog("/no/such/folder/x.rtf");
  EXPECT_EQ(editor_.Files.SaveAsDialog(), "");
  EXPECT_EQ(editor_.IOResult(), IoResult::Failed);
  EXPECT_EQ(messages_.size(), 2u);
  EXPECT_EQ(editor_.Files.GetLastFileName(), name + ".HTM");
  EXPECT_TRUE(editor_.GetModified());
}

TEST_F(RichText, AsksBeforeAFormatLosesWhatTheTextHas) {
  const std::string name = TempFileName("plain", ".txt");
  AnswerFileDialog(name, 3);
  Type("words");
  EXPECT_EQ(editor_.Files.SaveAsDialog(), name);
  EXPECT_TRUE(editor_.Files.Save());
  EXPECT_TRUE(messages_.empty()) << "there is nothing to lose yet";

  editor_.SelectAll();
  Do(wpaBold);
  answer_ = mrNo;
  EXPECT_FALSE(editor_.Files.Save());
  EXPECT_THAT(messages_, ::testing::ElementsAre(::testing::HasSubstr("its formatting")));
  EXPECT_TRUE(editor_.GetModified());
  answer_ = mrYes;
  EXPECT_TRUE(editor_.Files.Save());
}

TEST_F(RichText, AsksBeforeItReplacesTheChangesOfAnotherProgram) {
  const std::string name = TempFileName("shared", ".rtf"), kept = ChangeFileExt(name, " kept.rtf");
  SaveFile(name, R"({\rtf1 ours})");
  editor_.Files.LoadFromFile(name);
  Type("1");
  EXPECT_TRUE(editor_.Files.Save());
  EXPECT_TRUE(messages_.empty());
  const std::string theirs = R"({\rtf1 theirs})";
  SaveFile(name, theirs);
  Type("2");
  answer_ = mrNo;
  EXPECT_FALSE(editor_.Files.Save());
  EXPECT_EQ(ReadFile(name), theirs);
  EXPECT_FALSE(FileExists(kept));
  answer_ = mrYes;
  EXPECT_TRUE(editor_.Files.Save());
  EXPECT_THAT(ReadFile(name), ::testing::HasSubstr("12ours"));
  EXPECT_EQ(ReadFile(kept), theirs);
  EXPECT_TRUE(editor_.Files.Save());
  EXPECT_EQ(messages_.size(), 2u);
}

TEST_F(RichText, WhatWasOpenedThroughALinkIsSavedWhereItLies) {
  const std::string real = TempFileName("real", ".txt"), link = TempFileName("link", ".txt");
  SaveFile(real, "ours");
  std::filesystem::create_symlink(real, link);
  editor_.Files.LoadFromFile(link);
  Type("1");
  EXPECT_TRUE(editor_.Files.Save());
  EXPECT_TRUE(IsLink(link));
  EXPECT_THAT(ReadFile(real), ::testing::HasSubstr("1ours"));
  SaveFile(real, "theirs");
  Type("2");
  answer_ = mrYes;
  EXPECT_TRUE(editor_.Files.Save());
  EXPECT_EQ(ReadFile(ChangeFileExt(real, " kept.txt")), "theirs");
}

TEST_F(RichText, OpenKeepsTheTextUntilAnotherIsRead) {
  const std::string name = TempFileName("opened", ".rtf");
  Type("unsaved");
  AnswerFileDialog(name);
  answer_ = mrCancel;
  EXPECT_FALSE(editor_.Files.OpenDialog());
  EXPECT_EQ(messages_, std::vector<std::string>{"Save changed text?"});
  answer_ = mrNo;
  EXPECT_FALSE(editor_.Files.OpenDialog());  // it is missing
  EXPECT_FALSE(editor_.Files.ReplaceText([](TWPRTFText& text) {
    text.FirstPar()->Append(u"half", text.CurrentAttr);
    return IoResult::Incomplete;
  }));
  EXPECT_EQ(editor_.GetText(), "unsaved");
  EXPECT_TRUE(editor_.GetModified());

  SaveFile(name, R"({\rtf1 whole})");
  EXPECT_TRUE(editor_.Files.OpenDialog());
  EXPECT_EQ(editor_.GetText(), "whole");
  EXPECT_EQ(editor_.Files.GetLastFileName(), name);
  EXPECT_FALSE(editor_.GetModified());
}

// ---- Bookmarks, links, fields ----

TEST_F(RichText, SelectsBookmarksAlsoWithoutAWindow) {
  TWPRichText unseen(nullptr);
  unseen.SetText(R"({\rtf1 {\*\bkmkstart Intro}He{\*\bkmkstart In}l{\*\bkmkend In}lo{\*\bkmkend Intro}})");
  EXPECT_EQ(unseen.Fields.GetBookmarkNames(), (std::vector<std::string>{"Intro", "In"}));
  ASSERT_TRUE(unseen.Fields.BookmarkSelect("INTRO", false));
  EXPECT_EQ(unseen.GetSelLength(), 9);
  ASSERT_TRUE(unseen.Fields.BookmarkSelect("in", true));
  EXPECT_FALSE(unseen.Fields.BookmarkSelect("other", true));
  EXPECT_EQ(unseen.GetSelText(), "l");
  EXPECT_FALSE(unseen.GetFirstParagraph()->Layout);
  unseen.Fields.BookmarkSelect("in", false);
  unseen.ClearSelection();
  EXPECT_EQ(unseen.Fields.GetBookmarkNames(), std::vector<std::string>{"Intro"});
}

TEST_F(RichText, MakesLinksOfTypedAddresses) {
  editor_.SetEditOptions(editor_.GetEditOptions() | TWPEditOptions{wpAutoDetectHyperlinks});
  Type("www.a www.a.org me@x.org, hi ");
  std::string marks;
  for (int i = 0; i < Par(0).Length(); ++i) marks += StyleAt(i).Has(afsHyperLink) ? '^' : ' ';
  EXPECT_EQ(marks, "      ^^^^^^^^^ ^^^^^^^^     ");
}

TEST_F(RichText, ALinkHasOneTarget) {
  Load("see this page");
  editor_.SetSelection(4, 4);
  editor_.SetModeControl.IncludeStyle({afsHyperLink});
  editor_.Fields.SetHyperlinkTarget(u"http://first");
  editor_.Fields.SetHyperlinkTarget(u"http://b");
  Type("!");
  EXPECT_EQ(editor_.Fields.GetHyperlinkTarget({&Par(0), 5}), u"http://b");
  EXPECT_EQ(editor_.GetText(), "see this! page");
}

TEST_F(RichText, TabGoesFromFieldToField) {
  for (const char* name : {"a", "b", "c"}) {
    Type(" ");
    Do(wapInsertField, name);
  }
  editor_.Document().ProtectedProp = {ppAllExceptForEditFields};
  editor_.SetEditOptions(editor_.GetEditOptions() | TWPEditOptions{wpTabToEditFields});
  editor_.SetCursorPosition(0);
  std::string visited;
  for (const bool back : {false, false, false, false, true, true, true}) {
    Press(vkTab, {.shift = back});
    visited += editor_.Fields.GetCurrentEditField();
  }
  EXPECT_EQ(visited, "abccbaa");
  editor_.Engine().Editing.OnEditFieldFocus = [](TObject*, const std::string&, int, bool entering, bool& refuse) {
    refuse = entering;
  };
  Press(vkTab);
  EXPECT_EQ(editor_.Fields.GetCurrentEditField(), "a");
}

}  // namespace
}  // namespace quillbox::wp
