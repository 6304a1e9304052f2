#include <sys/resource.h>
#include <csignal>

#include "tableaccess/tests/fixture.h"

namespace quillbox {
namespace {

class EditingTest : public TableTest {};

// Files cannot grow while it lives, as on a full disk.
class FullDisk {
 public:
  explicit FullDisk(std::int64_t size) : old_handler_(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &old_);
    const rlimit limit{static_cast<rlim_t>(size), old_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &old_);
    std::signal(SIGXFSZ, old_handler_);
  }

 private:
  rlimit old_;
  void (*old_handler_)(int);
};

TEST_F(EditingTest, CancelBringsTheRecordBack) {
  CreatePeople();
  table_.GotoRecord(2);
  table_.Edit();
  table_.FieldByName("NAME").SetAsString("Changed");
  table_.FieldByName("NOTE").SetAsString("Changed");
  table_.Cancel();
  EXPECT_EQ(table_.FieldByName("NAME").GetAsString(), "Adam");
  EXPECT_EQ(table_.FieldByName("NOTE").GetAsString(), "");
  table_.Insert();
  table_.FieldByName("NAME").SetAsString("New");
  table_.Cancel();
  EXPECT_EQ(table_.GetRecordNum(), 2);
  table_.Append();
  table_.Cancel();
  EXPECT_EQ(table_.GetRecordNum(), 5);
  EXPECT_EQ(List(), "Eve31 Adam40 Bob25 Adam12 Cleo55");
}

TEST_F(EditingTest, MovingOnPostsWhatWasTyped) {
  CreatePeople();
  table_.First();
  table_.Edit();
  table_.FieldByName("AGE").SetAsInteger(32);
  table_.FieldByName("NOTE").SetAsString("first");
  table_.Next();
  table_.Edit();  // nothing is typed here
  table_.Next();
  EXPECT_EQ(List(), "Eve32 Adam40 Bob25 Adam12 Cleo55");
  table_.First();
  EXPECT_EQ(table_.FieldByName("NOTE").GetAsString(), "first");
  table_.Edit();
  table_.FieldByName("NOTE").Clear();
  table_.Post();
  EXPECT_TRUE(table_.FieldByName("NOTE").IsNull());
}

TEST_F(EditingTest, AFailedPostCanBeRepeated) {
  Create("NAME,C,10,0;AGE,N,4,0;");
  for (const bool dropped : {true, false}) {
    table_.Append();
    table_.FieldByName("NAME").SetAsString("Ann");
    {
      const FullDisk full(FileSize(Path("PEOPLE.DBF")));
      EXPECT_THROW(table_.Post(), EADSDatabaseError);
      EXPECT_THROW(table_.Post(), EADSDatabaseError);
    }
    EXPECT_EQ(table_.State(), TDataSetState::Insert);
    dropped ? table_.Cancel() : table_.Post();
    EXPECT_EQ(table_.GetAdsRecordCount(), dropped ? 0 : 1);
  }
  EXPECT_EQ(MessageOf([&] { table_.FieldByName("NAME").SetAsString("x"); }), "Dataset not in edit mode");
  EXPECT_EQ(MessageOf([&] {
              table_.Edit();
              table_.FieldByName("AGE").SetAsInteger(10000);
            }),
            "Numeric out of range.");
  EXPECT_EQ(List(), "Ann");
}

TEST_F(EditingTest, NewRecordsStartWithTheirDefaults) {
  Create("NAME,C,10,0;AGE,N,4,0;SMALL,INTEGER,4,0;BORN,D,8,0;YES,L,1,0;REAL,DOUBLE,8,0;");
  table_.FieldByName("NAME").DefaultExpression = " 'Ann' ";
  table_.FieldByName("AGE").DefaultExpression = "7";
  table_.FieldByName("BORN").DefaultExpression = "12/31/1999";
  table_.FieldByName("YES").DefaultExpression = ".t.";
  table_.FieldByName("REAL").DefaultExpression = "0.5";
  table_.Append();
  table_.Post();
  std::string values;
  for (int i = 0; i < table_.FieldCount(); ++i) values += table_.Fields(i).GetAsString() + "|";
  EXPECT_EQ(values, "Ann|7|0|12/31/1999|True|0.5|");
  table_.FieldByName("SMALL").DefaultExpression = "-2147483648";
  EXPECT_EQ(MessageOf([&] { table_.Append(); }), "Numeric out of range:-2147483648");
  EXPECT_EQ(table_.State(), TDataSetState::Browse);
}

TEST_F(EditingTest, AReadOnlyTableStaysAsItIs) {
  CreatePeople();
  table_.Close();
  table_.SetReadOnly(true);
  table_.Open();
  EXPECT_THROW(table_.Edit(), EDatabaseError);
  EXPECT_THROW(table_.Append(), EDatabaseError);
  EXPECT_THROW(table_.Delete(), EDatabaseError);
  EXPECT_EQ(List(), "Eve31 Adam40 Bob25 Adam12 Cleo55");
}

TEST_F(EditingTest, MemosAreWrittenOnlyWhileEditing) {
  CreatePeople();
  auto& note = static_cast<TBlobField&>(table_.FieldByName("NOTE"));
  TMemoryStream text("from a stream");
  EXPECT_EQ(MessageOf([&] { note.LoadFromStream(text); }),
            "Table must be in Edit or Insert state to open blob stream in Write Mode.");
  table_.Edit();
  note.LoadFromStream(text);
  EXPECT_EQ(note.GetAsString(), "from a stream");
  table_.Post();
  EXPECT_EQ(note.BlobSize(), 13);
  table_.GotoRecord(1);
  EXPECT_TRUE(note.IsNull());
}

TEST_F(EditingTest, CalculatedFieldsFollowTheRecord) {
  Create("NAME,C,10,0;AGE,N,4,0;");
  Add("Eve", 31);
  Add("Bob", 25);
  table_.Close();
  TStringField name(nullptr);
  name.SetFieldName("NAME");
  TIntegerField age(nullptr), next_year(nullptr);
  age.SetFieldName("AGE");
  next_year.SetFieldName("NEXT");
  next_year.FieldKind = fkCalculated;
  for (TField* field :
       {static_cast<TField*>(&name), static_cast<TField*>(&age), static_cast<TField*>(&next_year)}) {
    field->SetDataSet(&table_);
  }
  table_.OnCalcFields = [&](TObject*) { next_year.SetAsInteger(age.GetAsInteger() + 1); };
  table_.Open();
  EXPECT_EQ(next_year.GetAsInteger(), 32);
  table_.Next();
  EXPECT_EQ(next_year.GetAsInteger(), 26);
  table_.Edit();
  age.SetAsInteger(50);
  EXPECT_EQ(next_year.GetAsInteger(), 51);
  table_.Close();
  EXPECT_EQ(table_.FieldCount(), 3);  // the program's own fields stay
}

// What an edit control sees of the record that it shows.
TEST_F(EditingTest, AControlFollowsItsField) {
  CreatePeople();
  TDataSource source;
  TFieldDataLink link;
  std::string shown, typed;
  link.OnDataChange = [&](TObject*) { shown = link.Field() ? link.Field()->GetText() : "-"; };
  link.OnUpdateData = [&](TObject*) { link.Field()->SetText(typed); };
  link.SetDataSource(&source);
  link.SetFieldName("NAME");
  table_.First();
  source.SetDataSet(&table_);
  EXPECT_EQ(shown, "Eve");
  table_.Next();
  EXPECT_EQ(shown, "Adam");
  EXPECT_TRUE(link.Edit());
  typed = "Abel";
  link.Modified();
  table_.Next();  // takes what was typed along
  EXPECT_EQ(shown, "Bob");
  table_.Prior();
  EXPECT_EQ(shown, "Abel");
  table_.DisableControls();
  table_.Last();
  EXPECT_EQ(shown, "Abel");
  table_.EnableControls();
  EXPECT_EQ(shown, "Cleo");
  table_.Close();
  EXPECT_EQ(shown, "-");
  EXPECT_FALSE(link.Edit());
}

}  // namespace
}  // namespace quillbox
