#include "tableaccess/tests/fixture.h"

namespace quillbox {
namespace {

class SearchTest : public TableTest {
 protected:
  void CreateRecords() {
    Create("NAME,C,10,0;AGE,N,4,0;BORN,D,8,0;SCORE,N,8,2;YES,L,1,0;");
    table_.AppendRecord({"Eve", std::int64_t{31}, EncodeDate(1990, 5, 1), 1.25, true});
    table_.AppendRecord({"Adam", std::int64_t{40}, EncodeDate(1920, 12, 31), 2.5, false});
    table_.AppendRecord({"adamant", std::int64_t{25}, EncodeDate(2020, 12, 31), -0.1, true});
    table_.AppendRecord({"A\"b", std::int64_t{12}, Variant(), Variant(), Variant()});
  }
  int Found(const char* fields, const std::vector<Variant>& values, unsigned options = loNone) {
    table_.First();
    return table_.Locate(fields, values, options) ? table_.GetRecordNum() : 0;
  }
};

// The same answers whether an index serves the search or a filter does.
TEST_F(SearchTest, FindsRecordsByValues) {
  CreateRecords();
  for (const bool indexed : {false, true}) {
    if (indexed) {
      table_.CreateIndex("", "N", "NAME", "", "", optCompound);
      table_.CreateIndex("", "A", "AGE", "", "", optCompound);
    }
    EXPECT_EQ(Found("NAME", {"Adam"}), 2);
    EXPECT_EQ(Found("NAME", {"ADAM"}), 0);
    EXPECT_EQ(Found("NAME", {"ADAM"}, loCaseInsensitive), 2);
    EXPECT_EQ(Found("NAME", {"Ada"}), 0);
    EXPECT_EQ(Found("NAME", {"Ada"}, loPartialKey), 2);
    EXPECT_EQ(Found("NAME", {"adama"}, loPartialKey | loCaseInsensitive), 3);
    EXPECT_EQ(Found("NAME", {"A\"b"}), 4);
    EXPECT_EQ(Found("AGE", {std::int64_t{25}}), 3);
    EXPECT_EQ(Found("SCORE", {-0.1}), 3);
    EXPECT_EQ(Found("BORN", {EncodeDate(2020, 12, 31)}), 3);
    EXPECT_EQ(Found("BORN", {EncodeDate(1920, 12, 31)}), 2);
    EXPECT_EQ(Found("NAME;AGE", {"Eve", std::int64_t{31}}), 1);
    EXPECT_EQ(Found("NAME;AGE", {"Eve", std::int64_t{32}}), 0);
    EXPECT_EQ(Found("YES", {false}), 2);
    EXPECT_EQ(Found("SCORE", {Variant()}), 4);
  }
  table_.GotoRecord(3);
  EXPECT_EQ(table_.Lookup("NAME", {"Eve"}, "AGE;YES"), (std::vector<Variant>{std::int64_t{31}, true}));
  EXPECT_TRUE(table_.Lookup("NAME", {"Nobody"}, "AGE").empty());
  EXPECT_EQ(table_.GetRecordNum(), 3);
}

TEST_F(SearchTest, KeepsTheFilterOfTheTable) {
  CreateRecords();
  table_.SetFilter("NAME = \"A*\"");
  table_.SetFiltered(true);
  EXPECT_EQ(List(), "Adam40 A\"b12");
  EXPECT_EQ(Found("NAME", {"Eve"}), 0);
  EXPECT_EQ(Found("AGE", {std::int64_t{12}}), 4);
  EXPECT_EQ(List(), "Adam40 A\"b12");
  table_.CreateIndex("", "N", "NAME", "", "", optCompound);
  EXPECT_EQ(Found("NAME", {"Eve"}), 0);  // the index has it, the filter not
  table_.SetFilter("AGE > 30");
  EXPECT_EQ(List(), "Eve31 Adam40");
  EXPECT_THROW(table_.SetFilter("AGE >"), EADSDatabaseError);
  table_.Close();
  EXPECT_THROW(table_.Open(), EADSDatabaseError);  // the filter is still wrong
  EXPECT_FALSE(table_.GetActive());
  table_.SetFiltered(false);
  table_.Open();
  EXPECT_EQ(List(), "Eve31 Adam40 adamant25 A\"b12");
  table_.SetFilter("AGE < 30");
  EXPECT_TRUE(table_.FindFirst());
  EXPECT_EQ(table_.GetRecordNum(), 3);
  EXPECT_TRUE(table_.FindNext());
  EXPECT_FALSE(table_.FindNext());
  EXPECT_EQ(table_.GetRecordNum(), 4);
}

TEST_F(SearchTest, AHandlerCanRejectRecords) {
  CreateRecords();
  table_.SetOnFilterRecord(
      [this](TObject*, bool& accept) { accept = table_.FieldByName("AGE").GetAsInteger() < 35; });
  table_.SetFiltered(true);
  EXPECT_EQ(List(), "Eve31 adamant25 A\"b12");
  EXPECT_EQ(Found("NAME", {"Adam"}), 0);
  EXPECT_EQ(Found("NAME", {"ada"}, loPartialKey | loCaseInsensitive), 3);
  table_.GotoRecord(2);  // goes on to the next one that passes
  EXPECT_EQ(table_.FieldByName("NAME").GetAsString(), "adamant");
}

TEST_F(SearchTest, ShowsAPartOfAnOrder) {
  CreatePeople();
  EXPECT_EQ(MessageOf([&] { table_.SetScoped(true); }), "Cannot activate scope when there is no active index.");
  table_.SetScopeBegin(std::string(257, 'x'));
  EXPECT_EQ(MessageOf([&] { table_.SetScopeBegin(std::string(258, 'x')); }), "Scope text length exceeded 256");

  table_.CreateIndex("", "N", "NAME", "", "", optCompound);
  table_.SetIndexName("n");
  table_.SetScopeBegin("B");
  table_.SetScopeEnd("C");
  table_.SetScoped(true);
  EXPECT_EQ(List(), "Bob25 Cleo55");
  table_.AdsTableOptions().AdsScopeOptions = RESPECT_SCOPES_WHEN_COUNTING;
  EXPECT_EQ(table_.GetAdsRecordCount(), 2);
  table_.SetScoped(false);
  EXPECT_EQ(List(), "Adam40 Adam12 Bob25 Cleo55 Eve31");

  table_.EditRangeStart(true);
  table_.FieldByName("NAME").SetAsString("Adam");
  table_.Post();
  table_.EditRangeEnd();
  table_.FieldByName("NAME").SetAsString("Cleo");
  table_.Post();
  table_.ApplyRange();
  EXPECT_EQ(List(), "Bob25 Cleo55");
  table_.SetIndexName("");
  EXPECT_EQ(List(), "Eve31 Adam40 Bob25 Adam12 Cleo55");
}

TEST_F(SearchTest, ADetailFollowsItsMaster) {
  CreatePeople();
  table_.CreateIndex("", "N", "NAME", "", "", optCompound);
  table_.SetIndexName("N");
  TAdsTable master;
  Prepare(master, "KEYS.DBF");
  master.CreateTable(Path("KEYS.DBF"), ttAdsCDX, false, 64, "WHO,C,10,0;");
  master.Open();
  for (const char* name : {"Adam", "Nobody", "Eve"}) master.AppendRecord({name});
  TDataSource source;
  source.SetDataSet(&master);
  master.First();
  table_.SetMasterSource(&source);
  table_.SetMasterFields("WHO");
  EXPECT_EQ(List(), "Adam40 Adam12");
  master.Next();
  EXPECT_EQ(List(), "");
  master.Next();
  EXPECT_EQ(List(), "Eve31");
  table_.Append();
  EXPECT_EQ(table_.FieldByName("NAME").GetAsString(), "Eve");
  table_.Cancel();
  table_.SetMasterSource(nullptr);
  EXPECT_EQ(List(), "Adam40 Adam12 Bob25 Cleo55 Eve31");
}

TEST_F(TableTest, BookmarksAndWhileConditionsFollowTheOrder) {
  CreatePeople();
  table_.GotoRecord(1);
  const TBookmark eve = table_.GetBookmark();
  table_.GotoRecord(3);
  const TBookmark bob = table_.GetBookmark();
  EXPECT_EQ(table_.CompareBookmarks(eve, bob), -1);
  table_.CreateIndex("", "AGES", "AGE", "", "", optCompound);
  table_.SetIndexName("AGES");
  EXPECT_EQ(table_.CompareBookmarks(eve, bob), 1);

  table_.GotoRecord(3);
  table_.CreateIndex("", "SOME", "NAME", "AGE <> 31", "AGE < 50", optCompound);
  table_.SetIndexName("SOME");
  EXPECT_EQ(List(), "Adam40 Bob25");
}

}  // namespace
}  // namespace quillbox
