#include "platform/base/files.h"
#include "tableaccess/tests/fixture.h"
#include "wordproc/document/defs/class_registry.h"
#include "wordproc/ui/data_aware/db_rich_text.h"
#include "wordproc/ui/tests/editor_window.h"

namespace quillbox::wp {
namespace {

const std::string kMemo = R"({\rtf1{\*\unknown kept}one {\b two}})";

class FailingWriter : public TWPCustomTextWriter {
 public:
  IoResult Write(TStream& stream) override {
    stream.WriteText("half");
    return IoResult::Failed;
  }
};

class DataAware : public TableTest, protected EditorWindow<TDBWPRichText> {
 protected:
  DataAware() {
    CreatePeople();
    table_.First();
    table_.Edit();
    Note().SetAsString(kMemo);
    table_.Post();
    source_.SetDataSet(&table_);
    editor_.SetDataSource(&source_);
    editor_.SetDataField("NOTE");
  }
  TField& Note() { return table_.FieldByName("NOTE"); }

  TDataSource source_;
};

TEST_F(DataAware, WritesWhatWasTypedAndFollowsTheRecord) {
  for (const bool no_reload : {true, false}) {
    editor_.NoReloadOnEdit = no_reload;
    editor_.SetSelection(4, 3);
    Type(no_reload ? "owt" : "2");
    EXPECT_EQ(table_.State(), TDataSetState::Edit);
    editor_.Commands.Execute(wpaNext);
    EXPECT_EQ(editor_.GetText(), "");
    EXPECT_TRUE(editor_.MemoLoaded() && !editor_.GetModified());
    table_.First();
    EXPECT_EQ(editor_.GetText(), no_reload ? "one owt" : "one 2");
    EXPECT_TRUE(StyleAt(4).Has(afsBold));
  }
  Type("x");
  Press(vkEscape);
  EXPECT_EQ(editor_.GetText(), "one 2");
}

TEST_F(DataAware, AMemoThatWasNotChangedKeepsItsBytes) {
  Press(vkBack);
  table_.CheckBrowseMode();
  EXPECT_EQ(Note().GetAsString(), kMemo);
}

TEST_F(DataAware, RefusesWhatTheDataSetRefuses) {
  int locked = 0;
  editor_.OnNotifyLocked = [&](TObject*) { ++locked; };
  table_.BeforeEdit = [](TObject*) { throw Exception("locked"); };
  Type("x");
  EXPECT_EQ(locked, 1);
  table_.BeforeEdit = nullptr;
  source_.AutoEdit = false;
  Clipboard().SetText("pasted");
  Press('V', kCtrl);
  Press(vkDelete);
  editor_.Tables.InsertTable(1, 1, false);
  EXPECT_EQ(editor_.GetText(), "one two");
  EXPECT_FALSE(editor_.GetModified());
}

TEST_F(DataAware, AFailedWriteLeavesTheFieldAndCanBeRepeated) {
  WPRegisterClass<FailingWriter>("FailingWriter");
  editor_.Io().TextSaveFormat = "FailingWriter";
  Type("new ");
  EXPECT_THROW(table_.Post(), Exception);
  EXPECT_EQ(Note().GetAsString(), kMemo);
  EXPECT_TRUE(editor_.GetModified());
  editor_.Io().TextSaveFormat = "ANSI";
  table_.Post();
  EXPECT_EQ(Note().GetAsString(), "new one two");
}

TEST_F(DataAware, NeverWritesAfterAFailedLoad) {
  editor_.Io().TextLoadFormat = "NoSuchReader";
  table_.Refresh();
  ASSERT_TRUE(editor_.LoadFailed());
  table_.Edit();
  Type("x");
  editor_.InsertText("y");
  editor_.Changed();
  table_.Post();
  EXPECT_EQ(Note().GetAsString(), kMemo);
}

TEST_F(DataAware, NeverWritesWhatItCouldReadOnlyInPart) {
  for (const std::string memo : {R"({\rtf1 cut {\b off)", R"({\rtf1 closed} too early})"}) {
    table_.Edit();
    Note().SetAsString(memo);
    table_.Post();
    Type("x");
    table_.CheckBrowseMode();
    EXPECT_EQ(Note().GetAsString(), memo) << editor_.GetText();
  }
}

TEST_F(DataAware, APlainMemoIsWholeInEveryLoadFormat) {
  for (const char* format : {"AUTO", "RTF", "ANSI"}) {
    editor_.Io().TextLoadFormat = format;
    table_.Edit();
    Note().SetAsString("just\r\nwords");
    table_.Post();
    EXPECT_EQ(editor_.GetText(), "just\r\nwords") << format;
  }
}

TEST_F(DataAware, SavingAsAFileLeavesChangesForTheField) {
  editor_.ChangePageLayout(777, kUnchanged, kUnchanged, kUnchanged, kUnchanged, kUnchanged);
  editor_.Files.SetLastFileName(TempFileName("memo", ".rtf"));
  ASSERT_TRUE(editor_.Files.Save());
  table_.Post();
  EXPECT_NE(Note().GetAsString().find("\\margl777"), std::string::npos);
}

TEST_F(DataAware, ShowsAMemoOnDemand) {
  editor_.SetAutoDisplay(false);
  table_.Refresh();
  Type("x");
  EXPECT_EQ(editor_.GetText(), "(NOTE)");
  Press(vkReturn);
  EXPECT_EQ(editor_.GetText(), "one two");
  EXPECT_EQ(table_.State(), TDataSetState::Browse);
}

TEST_F(DataAware, EditsAnOrdinaryFieldAsPlainText) {
  editor_.SetDataField("NAME");
  const std::string name = table_.FieldByName("NAME").GetAsString();
  Type("x");
  editor_.Commands.Execute(wpaOK);
  EXPECT_EQ(table_.FieldByName("NAME").GetAsString(), "x" + name);
}

}  // namespace
}  // namespace quillbox::wp
