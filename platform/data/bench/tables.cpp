#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <string>
#include <vector>

#include "benchmark/bench.h"
#include "platform/base/files.h"
#include "platform/data/engine/engine_api.h"

// A table of a million interviews: ten fields, one of them a memo.
namespace {

using namespace quillbox;

constexpr std::uint32_t kRecords = 1000000;

void Check(std::uint32_t code) {
  if (code == kAdsOk) return;
  std::string text;
  AdsGetLastError(code, text);
  std::fprintf(stderr, "tables: %s\n", text.c_str());
  std::exit(2);
}

TAdsHandle MakeTable(const std::string& name) {
  TAdsHandle table = 0;
  Check(AdsCreateTable(0, name, "", kAdsCdx, kAdsAnsi, 0, 1, 64,
                       "CASENO,N,8,0;WORD,C,30,0;TOWN,C,20,0;AGE,N,3,0;SEX,C,1,0;DAY,D,8,0;WEIGHT,N,8,3;"
                       "OK,L,1,0;GROUP,C,10,0;ANSWER,M,10,0",
                       table));
  std::mt19937 random(1);
  const std::string letters = "etaoinshrdlucmfwypvbgk";
  const auto text = [&](std::size_t length) {
    std::string word(length, ' ');
    for (char& c : word) c = letters[random() % letters.size()];
    return word;
  };
  const std::string answer = text(60) + ' ' + text(60) + ' ' + text(60);
  for (std::uint32_t i = 1; i <= kRecords; ++i) {
    Check(AdsAppendRecord(table));
    Check(AdsSetField(table, 1, std::to_string(i)));
    Check(AdsSetField(table, 2, text(3 + random() % 15)));
    Check(AdsSetField(table, 3, "Town"));
    Check(AdsSetField(table, 4, std::to_string(18 + i % 70)));
    Check(AdsSetField(table, 10, std::string_view(answer).substr(random() % 60)));
    Check(AdsWriteRecord(table));
  }
  return table;
}

void ReadFile(const std::string& name) {
  std::FILE* file = std::fopen(NameToSystem(name).c_str(), "rb");
  std::vector<char> buffer(64 * 1024);
  while (std::fread(buffer.data(), 1, buffer.size(), file) > 0) bench::Keep(buffer[0]);
  std::fclose(file);
}

template <class Read>
void Pass(TAdsHandle order, Read read) {
  Check(AdsGotoTop(order));
  for (bool eof = false; !eof; AdsAtEOF(order, eof)) {
    read();
    Check(AdsSkip(order, 1));
  }
}

}  // namespace

int main() {
  bench::Group group("tables");
  const std::string name = JoinPath(TempFolder(), "MILLION.DBF");
  const TAdsHandle table = MakeTable(name);
  const auto read_files = [&] {
    ReadFile(name);
    ReadFile(ChangeFileExt(name, ".FPT"));
  };
  std::string word, answer;
  group.Ratio("pass over two fields / reading the files", 3, read_files, [&] {
    Pass(table, [&] {
      Check(AdsGetField(table, 2, word));
      Check(AdsGetField(table, 4, answer));
      bench::Keep(word[0]);
    });
  });
  group.Ratio("pass over a field and the memo / reading the files", 3, read_files, [&] {
    Pass(table, [&] {
      Check(AdsGetField(table, 2, word));
      Check(AdsGetField(table, 10, answer));
      bench::Keep(answer[0]);
    });
  });

  std::vector<std::string> keys;
  Pass(table, [&] {
    Check(AdsGetField(table, 2, word));
    keys.push_back(word);
  });
  group.Ratio(
      "creating an index / sorting its keys", 4,
      [&] {
        std::vector<std::string> sorted = keys;
        std::sort(sorted.begin(), sorted.end());
        bench::Keep(sorted[0]);
      },
      [&] { Check(AdsCreateIndex61(table, "", "WORDS", "WORD", "", "", kAdsCompound, 512)); }, 3);

  TAdsHandle order = 0;
  Check(AdsGetIndexHandle(table, "WORDS", order));
  const auto positions_at = [&](std::uint32_t place) {
    Check(AdsSetRelKeyPos(order, static_cast<double>(place) / kRecords));
    std::uint32_t position = 0;
    for (int i = 0; i < 5000000; ++i) {
      Check(AdsGetKeyNum(order, kAdsIgnoreFilters, position));
      bench::Keep(position);
    }
    if (position != place) std::fprintf(stderr, "tables: place %u instead of %u\n", position, place);
  };
  group.Ratio(
      "position at record 999,990 / at record 10", 1.5, [&] { positions_at(10); }, [&] { positions_at(999990); });
  return group.Finish();
}
