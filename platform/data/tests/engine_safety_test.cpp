#include <signal.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <random>

#include "platform/data/engine/files/record_file.h"
#include "platform/data/tests/engine_fixture.h"

namespace quillbox {
namespace {

using Records = std::vector<std::uint32_t>;

class EngineSafety : public EngineTest {
 protected:
  // Runs `work` in a process of its own; true when it says so and ends in peace.
  static bool Elsewhere(const std::function<bool()>& work) {
    const pid_t child = ::fork();
    if (child == 0) ::_exit(work() ? 0 : 1);
    int status = 0;
    ::waitpid(child, &status, 0);
    return status == 0;
  }
  // Every order holds exactly the records of the table, sorted by their field.
  static void ExpectOrdersFit(TAdsHandle table) {
    std::vector<TAdsHandle> orders;
    ASSERT_ADS(AdsGetAllIndexes(table, orders));
    const Records all = Sequence(table);
    for (const TAdsHandle order : orders) {
      std::string field;
      ASSERT_ADS(AdsGetSegmentFieldname(order, 0, field));
      Records expected = all;
      std::map<std::uint32_t, std::string> keys;
      for (const std::uint32_t record : all) {
        ASSERT_ADS(AdsGotoRecord(table, record));
        keys[record] = Field(table, field);
      }
      std::stable_sort(expected.begin(), expected.end(),
                       [&](std::uint32_t a, std::uint32_t b) { return keys[a] < keys[b]; });
      EXPECT_EQ(Sequence(order), expected) << field;
    }
  }
};

TEST_F(EngineSafety, OneProgramWritesOrManyRead) {
  const std::string name = At("ONE.DBF");
  TAdsHandle table = Create("ONE.DBF", "A,C,3,0");
  const auto open = [&](std::uint32_t options) {
    TAdsHandle other = 0;
    return AdsOpenTable(0, name, "", kAdsCdx, kAdsAnsi, 0, 1, options, other);
  };
  EXPECT_TRUE(Elsewhere([&] {
    AdsCloseTable(table);  // what the new process inherited; the lock stays with the old one
    if (open(kAdsReadOnly) != kAdsFileInUse) return false;
    // Some file systems do not tell who it is.
    const std::string text = LastErrorText(), holder = "process " + std::to_string(::getppid());
    return text.find(name) != std::string::npos &&
           (text.find(holder) != std::string::npos || text.find("another program") != std::string::npos);
  }));
  EXPECT_EQ(open(kAdsReadOnly), kAdsFileInUse);
  EXPECT_NE(LastErrorText().find("this program"), std::string::npos);
  TAdsHandle again = 0;
  EXPECT_EQ(AdsCreateTable(0, name, "", kAdsCdx, kAdsAnsi, 0, 1, 0, "B,C,1,0", again), kAdsFileInUse);
  ASSERT_ADS(AdsCloseTable(table));

  table = Open("ONE.DBF", kAdsReadOnly);
  std::uint32_t options = 0;
  ASSERT_ADS(AdsGetTableOpenOptions(table, options));
  EXPECT_EQ(options, kAdsReadOnly);
  EXPECT_EQ(AdsAppendRecord(table), kAdsPermission);
  EXPECT_TRUE(Elsewhere([&] {
    AdsCloseTable(table);
    return open(0) == kAdsFileInUse && open(kAdsReadOnly) == kAdsOk;
  }));
  const TAdsHandle beside = Open("ONE.DBF", 0);  // the same program may share it
  Append(beside, {"x"});
  ASSERT_ADS(AdsGotoTop(table));
  EXPECT_EQ(Field(table, "A"), "x");
}

std::string NoteOf(std::uint32_t record, unsigned version) {
  return "Note of " + std::to_string(record) + ": " + std::string(version % 3000, '.') + " end";
}

// Killed at any moment: the table opens, its orders fit it, no written record is lost, and each has the old
// text or the new one whole.
TEST_F(EngineSafety, AKilledProgramLeavesGoodFiles) {
  ASSERT_ADS(AdsCloseTable(Create("KILL.DBF", "A,C,12,0;B,C,4,0;NOTE,M,10,0")));
  TAdsHandle table = Open("KILL.DBF");
  for (std::uint32_t i = 1; i <= 50; ++i) Append(table, {std::to_string(i), "b", NoteOf(i, i)});
  CreateOrder(table, "", "A", "A", "", kAdsCompound);
  CreateOrder(table, "", "B", "B", "", kAdsCompound);
  ASSERT_ADS(AdsCloseTable(table));
  std::mt19937 random(3);
  for (int round = 0; round < 15; ++round) {
    int written[2];
    ASSERT_EQ(::pipe(written), 0);
    const unsigned seed = random();
    const pid_t child = ::fork();
    if (child == 0) {
      std::mt19937 choice(seed);
      TAdsHandle own = 0;
      if (AdsOpenTable(0, At("KILL.DBF"), "", kAdsCdx, kAdsAnsi, 0, 1, kAdsExclusive, own)) ::_exit(1);
      for (std::uint32_t count = 0;;) {
        AdsGetRecordCount(own, kAdsIgnoreFilters, count);
        if (choice() % 2)
          AdsAppendRecord(own);
        else
          AdsGotoRecord(own, choice() % count + 1);
        AdsSetField(own, "A", std::to_string(choice()));
        AdsSetField(own, "B", std::to_string(choice() % 100));
        bool alone = true;
        const bool with_text = choice() % 8 == 0;
        if (with_text) AdsSetField(own, "NOTE", NoteOf(Record(own), choice()));
        if (AdsWriteRecord(own) || (with_text && AdsSettleChanges(own, alone)) || !alone) ::_exit(1);
        AdsGetRecordCount(own, kAdsIgnoreFilters, count);
        if (::write(written[1], &count, sizeof count) < 0) ::_exit(1);
      }
    }
    ::close(written[1]);
    std::uint32_t told = 0, last = 0;
    for (unsigned i = random() % 400; i > 0 && ::read(written[0], &told, sizeof told) == sizeof told; --i)
      last = told;
    ::usleep(random() % 300);
    ::kill(child, SIGKILL);
    int status = 0;
    ::waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status));
    while (::read(written[0], &told, sizeof told) == sizeof told) last = told;
    ::close(written[0]);

    table = Open("KILL.DBF");
    std::uint32_t count = 0;
    ASSERT_ADS(AdsGetRecordCount(table, kAdsIgnoreFilters, count));
    EXPECT_GE(count, last);
    ExpectOrdersFit(table);
    int notes = 0, in_file = 0;
    for (std::uint32_t record = 1; record <= count; ++record) {
      ASSERT_ADS(AdsGotoRecord(table, record));
      const std::string note = Field(table, "NOTE"), start = NoteOf(record, 0).substr(0, note.find(':') + 1);
      if (note.empty()) continue;
      EXPECT_TRUE(note.starts_with(start) && note.ends_with(" end")) << note;
      ++notes;
    }
    ASSERT_ADS(AdsCloseTable(table));
    const std::string memos = ReadFile(At("KILL.FPT"));
    for (std::size_t at = 0; (at = memos.find("Note of", at)) != memos.npos; ++at) ++in_file;
    EXPECT_LE(in_file, notes + round + 1) << "each kill may leave one text that no record names";
  }
}

TEST_F(EngineSafety, AKilledProgramLeavesNoRecordHalfWritten) {
  constexpr int kFields = 200, kWidth = 250;  // a record of many pages
  std::string fields;
  for (int i = 0; i < kFields; ++i) fields += "F" + std::to_string(i) + ",C,250,0;";
  const TAdsHandle made = Create("WIDE.DBF", fields);
  Append(made, {});
  ASSERT_ADS(AdsCloseTable(made));
  const std::string texts[] = {std::string(kFields * kWidth + 1, 'a'), std::string(kFields * kWidth + 1, 'b')};
  for (int round = 0; round < 40; ++round) {
    const pid_t child = ::fork();
    if (child == 0) {
      RecordFile records(At("WIDE.DBF"));
      records.ReadHeader();
      ::raise(SIGSTOP);
      for (unsigned i = 0;; ++i) records.Overwrite(1, texts[i % 2].data());
    }
    ::waitpid(child, nullptr, WUNTRACED);
    ::kill(child, SIGCONT);
    ::usleep(1000);
    ::kill(child, SIGKILL);
    ::waitpid(child, nullptr, 0);
    const std::string file = ReadFile(At("WIDE.DBF"));
    const std::string_view record =
        std::string_view(file).substr(file.size() - 1 - texts[0].size(), texts[0].size());
    ASSERT_EQ(record.find_first_not_of(record.front()), record.npos);
  }
}

// On a medium that cannot be written everything that only reads still works, new
// orders included.
TEST_F(EngineSafety, AFolderThatCannotBeWrittenIsGoodForReading) {
  TAdsHandle table = Create("CD.DBF", "A,N,3,0;NOTE,M,10,0");
  for (const char* value : {"3", "1", "2"}) Append(table, {value, "text"});
  CreateOrder(table, "HOST.IDX", "HOST", "A");
  ASSERT_ADS(AdsCloseTable(table));
  const std::string before = ReadFile(At("HOST.IDX"));
  namespace fs = std::filesystem;
  fs::permissions(NameToSystem(TempFolder()), fs::perms::all);
  for (const char* file : {"CD.DBF", "CD.FPT", "HOST.IDX"})
    fs::permissions(NameToSystem(At(file)), fs::perms(0444));
  fs::permissions(NameToSystem(folder), fs::perms(0555));
  EXPECT_TRUE(Elsewhere([&] {
    if (::geteuid() == 0 && ::seteuid(65534) != 0) return false;  // root may write everywhere
    TAdsHandle own = 0;
    std::uint32_t options = 0;
    if (AdsOpenTable(0, At("CD.DBF"), "", kAdsCdx, kAdsAnsi, 0, 1, kAdsExclusive, own)) return false;
    AdsGetTableOpenOptions(own, options);
    const TAdsHandle order = CreateOrder(own, "HOST.IDX", "MAIN", "A", "A > 1");
    std::string name;
    AdsGetIndexFilename(order, 2, name);
    const bool in_order = Sequence(order) == Records{3, 1};
    AdsGotoTop(order);
    return in_order && (options & kAdsReadOnly) && !(options & kAdsMayInsert) && name == "HOST.IDX" &&
           Field(own, "NOTE") == "text";
  }));
  fs::permissions(NameToSystem(folder), fs::perms(0755));
  EXPECT_EQ(ReadFile(At("HOST.IDX")), before);
}

TEST_F(EngineSafety, AFullDiskLeavesTheTableAsItWas) {
  ASSERT_TRUE(Elsewhere([&] {
    TAdsHandle table = Create("FULL.DBF", "A,C,100,0;NOTE,M,10,0");
    for (int i = 0; i < 40; ++i) Append(table, {std::to_string(i), "note"});
    CreateOrder(table, "", "A", "A", "", kAdsCompound);
    // From now on no file grows beyond this size.
    ::signal(SIGXFSZ, SIG_IGN);
    const rlimit limit{7000, 7000};
    ::setrlimit(RLIMIT_FSIZE, &limit);
    std::uint32_t before = 0, after = 0, failures = 0;
    for (int i = 0; i < 100; ++i) {
      AdsGetRecordCount(table, kAdsIgnoreFilters, before);
      AdsAppendRecord(table);
      AdsSetField(table, "A", "new " + std::to_string(i * 7919 % 100));
      if (i % 2) AdsSetField(table, "NOTE", std::string(300, 'x'));
      const bool failed = AdsWriteRecord(table) != kAdsOk;
      failures += failed;
      if (failed && LastErrorText().find("FULL") == std::string::npos) return false;
      AdsCancelUpdate(table);
      AdsGetRecordCount(table, kAdsIgnoreFilters, after);
      if (after != before + !failed) return false;
    }
    AdsCloseTable(table);
    table = Open("FULL.DBF");
    ExpectOrdersFit(table);
    return failures > 10 && failures < 100 && !HasFailure();
  }));
}

TEST_F(EngineSafety, AnIntactFileOfAnotherKindIsNotCalledDamaged) {
  std::string table = "Likes,Age\r\n";
  for (int i = 0; i < 3000; ++i) table += "the park and its trees," + std::to_string(i) + "\r\n";
  for (const std::string& contents :
       {std::string("ID,T\n1,a\n"), table, "Date," + table, "\xEF\xBB\xBF" + table, "PK\x03\x04" + table}) {
    SaveFile(At("SURVEY.CSV"), contents);
    TAdsHandle none = 0;
    EXPECT_NE(AdsOpenTable(0, At("SURVEY.CSV"), "", kAdsCdx, kAdsAnsi, 0, 1, kAdsExclusive, none), kAdsOk);
    EXPECT_NE(LastErrorText().find("is no dBASE table"), std::string::npos) << LastErrorText();
  }
}

// A hole costs nothing on the disk or in an archive, but hours and all memory to whoever believes in it.
TEST_F(EngineSafety, AHoleIsNotTakenForRecordsOrTexts) {
  constexpr std::uint32_t kRecords = 1'500'000'000;
  constexpr std::uint64_t kText = 0x70000000;
  for (const int type : {kAdsCdx, kAdsNtx}) {
    const std::string name = type == kAdsCdx ? "HOLE1.DBF" : "HOLE2.DBF";
    const std::string memos = ChangeFileExt(At(name), type == kAdsCdx ? ".FPT" : ".DBT");
    TAdsHandle table = Create(name, "A,C,1,0;NOTE,M,10,0", type);
    Append(table, {"a", "text"});
    ASSERT_ADS(AdsCloseTable(table));
    std::string bytes = ReadFile(memos);
    const std::size_t text = bytes.find("text");
    if (type == kAdsCdx)
      bytes[text - 4] = '\x70';
    else
      std::ranges::replace(bytes, '\x1A', '.');
    SaveFile(memos, bytes);
    std::filesystem::resize_file(NameToSystem(memos), text + kText);
    table = Open(name, kAdsReadOnly);
    std::string value;
    EXPECT_EQ(AdsGetField(table, "NOTE", value), kAdsFileDamaged);
    ASSERT_ADS(AdsCloseTable(table));

    bytes = ReadFile(At(name));
    std::memcpy(&bytes[4], &kRecords, sizeof kRecords);
    SaveFile(At(name), bytes);
    std::filesystem::resize_file(NameToSystem(At(name)), bytes.size() + std::uint64_t{kRecords} * 12);
    EXPECT_EQ(AdsOpenTable(0, At(name), "", type, kAdsAnsi, 0, 1, kAdsExclusive, table), kAdsFileDamaged);
    EXPECT_NE(LastErrorText().find("nearly all are missing"), std::string::npos) << LastErrorText();
  }
}

TEST_F(EngineSafety, AnOrderThatIsStoppedIsNotMade) {
  const TAdsHandle table = Create("STOP.DBF", "A,N,5,0");
  for (int i = 0; i < 20; ++i) Append(table, {std::to_string(i)});
  TProgress progress;
  progress.Stop();
  AdsSetProgress(&progress);
  TAdsHandle order = 0;
  EXPECT_EQ(AdsCreateIndex61(table, "STOP.IDX", "A", "A", "", "", 0, 512, &order), kAdsStopped);
  AdsSetProgress(nullptr);
  EXPECT_FALSE(FileExists(At("STOP.IDX")));
  EXPECT_EQ(Sequence(CreateOrder(table, "STOP.IDX", "A", "-A")).front(), 20u);
}

TEST_F(EngineSafety, DamagedFilesAreRefusedByName) {
  TAdsHandle table = Create("BAD.DBF", "A,C,10,0;NOTE,M,10,0");
  for (int i = 0; i < 200; ++i) Append(table, {std::to_string(i), "some text"});
  CreateOrder(table, "", "A", "A", "", kAdsCompound);
  CreateOrder(table, "", "B", "A", "", kAdsCompound);
  ASSERT_ADS(AdsCloseTable(table));
  const std::string dbf = ReadFile(At("BAD.DBF")), fpt = ReadFile(At("BAD.FPT")), cdx = ReadFile(At("BAD.CDX"));
  const auto patched = [](std::string bytes, std::size_t place, const std::string& patch) {
    return bytes.replace(place, patch.size(), patch);
  };
  const std::string ones(4, '\xFF');
  struct Case {
    const char* what;
    std::string file, contents;
  };
  const std::vector<Case> cases = {
      {"empty", "BAD.DBF", ""},
      {"cut in the header", "BAD.DBF", dbf.substr(0, 60)},
      {"cut in the records", "BAD.DBF", dbf.substr(0, dbf.size() / 2)},
      {"more records than bytes", "BAD.DBF", patched(dbf, 4, ones)},
      {"header longer than the file", "BAD.DBF", patched(dbf, 8, "\xFF\xFF")},
      {"records without length", "BAD.DBF", patched(dbf, 10, std::string(2, '\0'))},
      {"fields longer than the record", "BAD.DBF", patched(dbf, 32 + 16, "\xFF")},
      {"memo file missing its header", "BAD.FPT", "x"},
      {"memo longer than its file", "BAD.FPT", patched(fpt, 512 + 4, ones)},
      {"blocks without size", "BAD.FPT", patched(fpt, 4, std::string(4, '\0'))},
      {"no index at all", "BAD.CDX", "hello"},
      {"list of orders outside the file", "BAD.CDX", patched(cdx, 0, ones)},
      {"two orders of one name", "BAD.CDX", patched(cdx, cdx.size() - 2, "AA")},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    SaveFile(At(c.file), c.contents);
    TAdsHandle bad = 0;
    std::uint32_t code = AdsOpenTable(0, At("BAD.DBF"), "", kAdsCdx, kAdsAnsi, 0, 1, kAdsExclusive, bad);
    std::string text;
    if (code == kAdsOk) code = AdsGetField(bad, "NOTE", text);
    EXPECT_NE(code, kAdsOk);
    EXPECT_NE(LastErrorText().find(c.file), std::string::npos) << LastErrorText();
    EXPECT_EQ(LastErrorText().find("no dBASE table"), std::string::npos) << LastErrorText();
    if (bad) AdsCloseTable(bad);
    SaveFile(At("BAD.DBF"), dbf);
    SaveFile(At("BAD.FPT"), fpt);
    SaveFile(At("BAD.CDX"), cdx);
  }

  SaveFile(At("BAD.DBF"), patched(std::string(512, '\0'), 0, "\1"));
  EXPECT_EQ(AdsOpenTable(0, At("BAD.DBF"), "", kAdsCdx, kAdsAnsi, 0, 1, kAdsExclusive, table), kAdsFileDamaged);
  EXPECT_NE(LastErrorText().find("Save it again"), std::string::npos) << LastErrorText();
  SaveFile(At("BAD.DBF"), dbf);

  // A header that names a free block far away does not blow up the file.
  SaveFile(At("BAD.FPT"), patched(fpt, 0, "\x10"));
  table = Open("BAD.DBF");
  ASSERT_ADS(AdsSetField(table, "NOTE", "changed"));
  ASSERT_ADS(AdsWriteRecord(table));
  ASSERT_ADS(AdsCloseTable(table));
  EXPECT_LT(FileSize(At("BAD.FPT")), static_cast<std::int64_t>(fpt.size()) + 1000);

  // Pages of keys in a circle: the first leaf follows itself.
  const std::size_t leaf = 1024 + 1024 + 512;  // behind the headers and the root
  ASSERT_EQ(cdx[leaf], 2) << "this page should be a leaf";
  SaveFile(At("BAD.CDX"), patched(cdx, leaf + 8, cdx.substr(leaf + 512 + 4, 4)));
  table = Open("BAD.DBF");
  TAdsHandle order = 0;
  ASSERT_ADS(AdsGetIndexHandle(table, "A", order));
  EXPECT_EQ(AdsGotoTop(order), kAdsFileDamaged);
  EXPECT_NE(LastErrorText().find("BAD.CDX"), std::string::npos);
  EXPECT_EQ(AdsDeleteRecord(table), kAdsFileDamaged);
  ASSERT_ADS(AdsReindex61(table, 512));
  EXPECT_EQ(Sequence(order).size(), 200u);
}

TEST_F(EngineSafety, AChangeThatAReadOnlyIndexWouldMissIsRefused) {
  namespace fs = std::filesystem;
  const TAdsHandle table = Create("T.DBF", "A,C,3,0");
  Append(table, {"a"});
  CreateOrder(table, "", "A", "A", "", kAdsCompound);
  ASSERT_ADS(AdsCloseTable(table));
  fs::permissions(NameToSystem(TempFolder()), fs::perms::all);
  fs::permissions(NameToSystem(At("T.DBF")), fs::perms(0666));
  fs::permissions(NameToSystem(At("T.CDX")), fs::perms(0444));
  EXPECT_TRUE(Elsewhere([&] {
    if (::geteuid() == 0 && ::seteuid(65534) != 0) return false;
    const TAdsHandle own = Open("T.DBF");
    return AdsSetField(own, "A", "b") == kAdsOk && AdsWriteRecord(own) == kAdsPermission &&
           LastErrorText().find("T.CDX") != std::string::npos;
  }));
}

TEST_F(EngineSafety, AMemoThatFindsNoRoomIsCutOff) {
  const TAdsHandle table = Create("T.DBF", "NOTE,M,10,0");
  Append(table, {"old"});
  const std::string memos = ReadFile(At("T.FPT"));
  EXPECT_TRUE(Elsewhere([&] {
    ::signal(SIGXFSZ, SIG_IGN);
    const rlimit limit{2000, 2000};
    ::setrlimit(RLIMIT_FSIZE, &limit);
    AdsSetField(table, "NOTE", std::string(5000, 'x'));
    return AdsWriteRecord(table) != kAdsOk;
  }));
  EXPECT_EQ(ReadFile(At("T.FPT")), memos);
}

TEST_F(EngineSafety, AReplacedTableNeverStandsBesideOtherMemos) {
  for (const std::string word : {"one", "two"}) {
    const TAdsHandle draft = Create(word + ".DBF", "A,C,3,0;NOTE,M,10,0");
    Append(draft, {word, word});
    ASSERT_ADS(AdsCloseTable(draft));
  }
  const auto replace_by = [&](const char* draft) {
    TProgress progress;
    bool replaced = false;
    return AdsReplaceTable(At("T.DBF"), At(draft), progress, replaced);
  };
  for (const char* stray : {"T.FPT", "T.fpt"}) std::ofstream(At(stray)) << "of tables that have gone";
  ASSERT_ADS(replace_by("one.DBF"));
  const auto expect_pair = [&] {
    const TAdsHandle table = Open("T.DBF");
    EXPECT_EQ(Field(table, "NOTE"), Field(table, "A"));
    EXPECT_NE(replace_by("two.DBF"), kAdsOk);  // it is open
    ASSERT_ADS(AdsCloseTable(table));
  };
  // Killed just after the old table went.
  SaveFile(At("T.DBF.ready"), ReadFile(At("two.DBF")));
  SaveFile(At("T.FPT.ready"), ReadFile(At("two.FPT")));
  DeleteFile(At("T.DBF"));
  expect_pair();

  std::mt19937 random(5);
  for (int round = 0; round < 60; ++round) {
    const pid_t child = ::fork();
    for (int i = 0; child == 0; ++i) replace_by(i % 2 ? "one.DBF" : "two.DBF");
    ::usleep(random() % 8000);
    ::kill(child, SIGKILL);
    ::waitpid(child, nullptr, 0);
    expect_pair();
  }

  // The next one takes away what they have left, and nothing else.
  for (const char* name : {"T.fpt.ready.a1B2c3", "T.DBF.ready.a1B2c3", "Z.DBF.ready.a1B2c3"})
    SaveFile(At(name), "A");
  ASSERT_ADS(replace_by("one.DBF"));
  EXPECT_EQ(FindFiles(ExtractFileDir(At("T.DBF")), "*.ready*"), std::vector<std::string>{"Z.DBF.ready.a1B2c3"});
  DeleteFile(At("Z.DBF.ready.a1B2c3"));
}

// The new one would wait for the other to go.
TEST_F(EngineSafety, ATableBesideOneOfItsNameInOtherLettersIsNotReplaced) {
  for (const char* name : {"Old.DBF", "new.DBF"}) ASSERT_ADS(AdsCloseTable(Create(name, "A,C,3,0;NOTE,M,10,0")));
  for (const char* twin : {"Old.dbf", "old.DBF"}) {
    std::filesystem::copy_file(At("Old.DBF"), At(twin));
    TProgress progress;
    bool replaced = false;
    EXPECT_NE(AdsReplaceTable(At(twin), At("new.DBF"), progress, replaced), kAdsOk) << twin;
    EXPECT_TRUE(std::filesystem::remove(At(twin))) << twin;
  }
}

TEST_F(EngineSafety, WhatHasASecondNameElsewhereStaysAsItIs) {
  Append(Create("H.DBF", "A,C,3,0;T,M,10,0"), {"one", "old text"});
  ASSERT_ADS(AdsCloseTable(open_.back()));
  for (const char* extension : {".DBF", ".FPT"})
    std::filesystem::create_hard_link(At(std::string("H") + extension), At(std::string("backup") + extension));
  const std::string records = ReadFile(At("backup.DBF")), texts = ReadFile(At("backup.FPT"));
  const TAdsHandle table = Open("H.DBF");
  for (const char* text : {"new text", "newer text"}) {
    ASSERT_ADS(AdsSetField(table, 1, "two"));
    ASSERT_ADS(AdsSetField(table, 2, text));
    ASSERT_ADS(AdsWriteRecord(table));
    EXPECT_EQ(Field(table, 2), text);
  }
  EXPECT_NE(ReadFile(At("H.FPT")).find("newer text"), std::string::npos);
  EXPECT_NE(ReadFile(At("H.DBF")).find("two"), std::string::npos);
  EXPECT_EQ(ReadFile(At("backup.DBF")), records);
  EXPECT_EQ(ReadFile(At("backup.FPT")), texts);
  TAdsHandle other = 0;
  EXPECT_TRUE(Elsewhere([&] {
    AdsCloseTable(table);
    return AdsOpenTable(0, At("H.DBF"), "", kAdsCdx, kAdsAnsi, 0, 1, kAdsReadOnly, other) == kAdsFileInUse;
  }));
}

TEST_F(EngineSafety, ALinkIsNoMemoFileThatWaits) {
  const TAdsHandle table = Create("L.DBF", "NOTE,M,10,0");
  Append(table, {"hers"});
  ASSERT_ADS(AdsCloseTable(table));
  RenameFile(At("L.DBF"), At("L.DBF.ready"));
  RenameFile(At("L.FPT"), At("hers"));
  std::filesystem::create_symlink("hers", NameToSystem(At("L.FPT.ready")));
  TAdsHandle other = 0;
  EXPECT_EQ(AdsOpenTable(0, At("L.DBF"), "", kAdsCdx, kAdsAnsi, 0, 1, 0, other), kAdsFileNotFound);
  EXPECT_FALSE(FileExists(At("L.FPT")));
}

}  // namespace
}  // namespace quillbox
