#include "controls/memo/db_keyword_memo.h"
#include "controls/memo/tests/memo_window.h"
#include "tableaccess/tests/fixture.h"

namespace quillbox::memo {
namespace {

class DbMemo : public TableTest {
 protected:
  DbMemo() {
    CreatePeople();
    table_.First();
    table_.Edit();
    Note().SetAsString(std::string("one\0two", 7));
    table_.Post();
    source_.SetDataSet(&table_);
    memo_->SetDataSource(&source_);
    memo_->SetDataField("NOTE");
    form_.Show();
    memo_->SetFocus();
  }
  TField& Note() { return table_.FieldByName("NOTE"); }

  TDataSource source_;
  TForm form_;
  TDBKeywordMemo* memo_ = Make<TDBKeywordMemo>(&form_);
};

TEST_F(DbMemo, WritesTheWholeTextBackAndFollowsTheRecord) {
  testing::TypeText(*memo_, "x");
  testing::PressKey(*memo_, vkEscape);
  EXPECT_EQ(memo_->GetText(), "one two");
  testing::TypeText(*memo_, "no ");
  table_.Next();
  EXPECT_EQ(memo_->GetText(), "");
  EXPECT_FALSE(memo_->CanUndo());
  table_.First();
  EXPECT_EQ(Note().GetAsString(), "no one two");
}

TEST_F(DbMemo, RefusesEveryEditThatTheDataSetRefuses) {
  source_.AutoEdit = false;
  testing::TypeText(*memo_, "x");
  memo_->SelectAll();
  memo_->SetSelText("y");
  memo_->Paragraphs().Add("z");
  EXPECT_EQ(memo_->GetText(), "one two");
}

TEST_F(DbMemo, ShowsAMemoFieldOnDemand) {
  memo_->SetAutoDisplay(false);
  table_.Next();
  table_.First();
  testing::TypeText(*memo_, "x");
  memo_->SetSelText("y");
  EXPECT_EQ(memo_->GetText(), "(NOTE)");
  testing::PressKey(*memo_, vkReturn);
  EXPECT_EQ(memo_->GetText(), "one two");
}

}  // namespace
}  // namespace quillbox::memo
