#include <string>

#include "benchmark/bench.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "tableaccess/table.h"

// What the comfort of a data set costs over the engine's bare calls.
int main() {
  using namespace quillbox;
  constexpr int kRecords = 500000;
  bench::Group group("records");
  TAdsTable table;
  table.SetDatabaseName(TempFolder());
  table.SetTableName("RECORDS.DBF");
  table.SetTableType(ttAdsCDX);
  table.SetExclusive(true);
  table.CreateTable(JoinPath(TempFolder(), "RECORDS.DBF"), ttAdsCDX, false, 64,
                    "CASENO,N,8,0;WORD,C,30,0;AGE,N,3,0;DAY,D,8,0;ANSWER,M,10,0;");
  table.Open();
  for (int i = 0; i < kRecords; ++i) {
    table.Append();
    table.Fields(0).SetAsInteger(i);
    table.Fields(1).SetAsString("word " + IntToStr(i % 5000));
    table.Post();
  }

  const auto engine_pass = [&] {
    std::string number, word;
    bool at_end = false;
    for (AdsGotoTop(table.Handle()); AdsAtEOF(table.Handle(), at_end), !at_end; AdsSkip(table.Handle(), 1)) {
      AdsGetField(table.Handle(), 1, number);
      AdsGetField(table.Handle(), 2, word);
      bench::Keep(number[0] + word[0]);
    }
  };
  group.Ratio("two fields of a data set / of the engine", 4, engine_pass, [&] {
    const TField& number = table.FieldByName("CASENO");
    const TField& word = table.FieldByName("WORD");
    for (table.First(); !table.Eof(); table.Next()) bench::Keep(number.AsText().size() + word.AsText().size());
  });
  return group.Finish();
}
