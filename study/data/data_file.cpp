#include "study/data/data_file.h"

#include <algorithm>
#include <climits>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <set>

#include "engine/memo_reader.h"
#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/counted.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/ini_files.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/data/engine/engine_api.h"
#include "study/data/filter_condition.h"

namespace quillbox::study {
namespace {

// The letters of formatted memos, which are written in ASCII whatever the table's encoding is. Some
// of them, from all over the table, tell the language.
std::map<char32_t, std::uint64_t> LettersOfFormattedMemos(TAdsHandle table) {
  constexpr std::uint32_t kEnoughRecords = 100;
  std::map<char32_t, std::uint64_t> letters;
  std::uint32_t records = 0;
  int fields = 0;
  AdsGetRecordCount(table, 0, records);
  AdsGetNumFields(table, fields);
  MemoReader reader;
  std::string text;
  for (int field = 1; field <= fields; ++field) {
    int type = 0;
    if (AdsGetFieldType(table, field, type) != kAdsOk || type != kAdsMemo) continue;
    for (std::uint32_t record = 1; record <= records; record += 1 + records / kEnoughRecords)
      if (AdsGotoRecord(table, record) == kAdsOk && AdsGetField(table, field, text) == kAdsOk)
        reader.CountCharacters(text, letters);
  }
  return letters;
}

// A study that is opened through a link to its table is the one at its real place.
std::string TableBehind(const std::string& data_file) {
  return IsLink(data_file) ? NameBehindLinks(data_file) : data_file;
}

}  // namespace

bool HoldsText(TAdsFieldKind kind) {
  return kind == TAdsFieldKind::String || kind == TAdsFieldKind::Memo || kind == TAdsFieldKind::VarChar;
}

bool SameFile(const std::string& a, const std::string& b) {
  if (a.empty() || b.empty()) return false;
  const auto same = [](const std::string& x, const std::string& y) {
    std::error_code error;
    return std::filesystem::equivalent(NameToSystem(x), NameToSystem(y), error);
  };
  if (FileExists(a) || FileExists(b)) return same(a, b);
  return AnsiSameText(ExtractFileName(a), ExtractFileName(b)) && same(ExtractFileDir(a), ExtractFileDir(b));
}

bool UseCodePageOf(const std::string& data_file, const Confirm& confirm) {
  const std::string name = TableBehind(data_file);
  const OutsideFiles outside(name, confirm);
  constexpr int kCompound = 2, kAnsi = 1, kCompatible = 0, kRights = 1;
  TAdsHandle table = 0;
  // A file that cannot be opened gets its message when the program opens it for good.
  const std::uint32_t trouble =
      AdsOpenTable(0, name, "", kCompound, kAnsi, kCompatible, kRights, kAdsReadOnly, table);
  if (trouble == kAdsStopped) throw EAbort();
  if (trouble != kAdsOk) return false;
  CodePage page = ProcessCodePage();
  bool named = false;
  const bool known = AdsGetTableCodePage(table, page, named, LettersOfFormattedMemos(table)) == 0 && named;
  AdsCloseTable(table);
  if (!known || page == ProcessCodePage()) return false;
  SetProcessCodePage(page);
  return true;
}

DataFile::DataFile(const CommandLine& line, const Confirm& confirm)
    : name_(TableBehind(line.data_file)), outside_(name_, confirm) {
  if (DirectoryExists(name_))
    throw Exception(Format("\"%s\" is a folder. Name the data file in it.", {Utf8ToAnsi(NameToSystem(name_))}));
  if (!FileExists(name_)) throw Exception(Format("File \"%s\" not found.", {Utf8ToAnsi(NameToSystem(name_))}));
  AdsSetPlainTextReader([](std::string_view stored) {
    static MemoReader& memos = *new MemoReader;  // it may be asked for as long as the program lives
    return PlainSpelling(std::string(memos.Text(stored)));
  });
  // By their names in the folder, as they are looked at again with each case that is shown. And before anything is
  // read, or what another program writes meanwhile would pass for what was read.
  for (const std::string& file : {name_, FileOfTable(name_, ".FPT"), FileOfTable(name_, ".DBT")})
    if (FileExists(file)) watched_.push_back(NameFromSystem(NameToSystem(file)));
  states_ = States();
  table_.SetDatabaseName(ExtractFileDir(name_));
  table_.SetTableName(ExtractFileName(name_));
  table_.SetTableType(ttAdsCDX);
  table_.SetExclusive(true);
  table_.AdsTableOptions().SetAdsOptimizedFilters(false);
  table_.Open();

  TakeVariables(line);
  std::vector<std::string> texts;
  for (const std::string& name : AllFields())
    if (HoldsText(table_.GetFieldType(name))) texts.push_back(name);
  variables_.Load(name_, texts);
  const auto is_missing = [variables = variables_](const std::string& value, const std::string& variable) {
    return variables.IsMissing(value, variable);
  };
  table_.SetMissingTest(is_missing);
  OpenIndex();
  CountRecords();

  cases_ = std::make_unique<TableCaseSource>(table_, text_variables_, other_variables_);
  cases_->OnValueLabel = [this](const std::string& value, const std::string& variable) {
    return variables_.GetValueLabel(value, variable);
  };
  cases_->OnIsMissing = is_missing;
}

// A host may name any variables as texts. Those without text, and one that is there already, are left out.
void DataFile::TakeVariables(const CommandLine& line) {
  for (const auto* names : {&line.text_variables, &line.variables}) {
    for (const std::string& name : *names) {
      if (table_.FindField(name)) continue;
      throw Exception(Format("The data file \"%s\" has no variable %s.\r\n\r\nIts variables are: %s",
                             {ExtractFileName(name_), name, Listed(AllFields())}));
    }
  }
  other_variables_ = line.variables;
  std::set<const TField*> named;
  std::string no_text, twice;
  for (const std::string& name : line.text_variables) {
    const bool has_text = HoldsText(table_.GetFieldType(name));
    if (has_text && named.insert(table_.FindField(name)).second)
      text_variables_.push_back(name);
    else
      (has_text ? twice : no_text) += " " + name;
  }
  if (text_variables_.empty()) RefuseWithoutText(line);
  if (!no_text.empty())
    notices_.push_back(
        Format("Left out of the texts, as no text is in there:%s\r\n\r\nTo compare groups of cases by a variable, "
               "name it behind a slash: LIKES / AGE",
               {no_text}));
  if (!twice.empty()) notices_.push_back(Format("Named twice as a text, and counted once:%s", {twice}));
}

void DataFile::RefuseWithoutText(const CommandLine& line) {
  std::vector<std::string> texts, others;
  std::string longest;
  int most = 0;
  for (const std::string& name : AllFields()) {
    const TAdsFieldKind kind = table_.GetFieldType(name);
    (HoldsText(kind) ? texts : others).push_back(name);
    const int room = kind == TAdsFieldKind::Memo ? INT_MAX : HoldsText(kind) ? table_.GetFieldLength(name) : 0;
    if (room > most) longest = name, most = room;
  }
  const std::vector<std::string> all = AllFields();
  const auto groups =
      std::ranges::find_if(all, [&](const std::string& name) { return name != longest && MakesGroups(name); });
  throw Exception(NoVariableText(line, texts, others, longest, groups == all.end() ? "" : *groups));
}

// Few enough to read side by side, of more than one case each, and with nearly all cases in them.
bool DataFile::MakesGroups(const std::string& variable) {
  const TField& field = table_.FieldByName(variable);
  if (field.IsBlob()) return false;
  const size_t cases = table_.GetAdsRecordCount();
  const size_t too_many = std::min<size_t>(20, cases / 2 + 1);
  size_t left_out = 0;
  std::set<std::string, std::less<>> values;
  const auto may_be = [&] { return values.size() < too_many && left_out <= cases / 10; };
  VisitRecords([&] {
    const std::string_view value = field.AsText();
    if (value.empty())
      ++left_out;
    else if (!values.contains(value))
      values.emplace(value);
    return may_be();
  });
  return values.size() > 1 && may_be();
}

std::vector<std::string> DataFile::Files() const {
  std::vector<std::string> files = {name_, index_file_};
  for (const char* extension : {".FPT", ".DBT", ".CDX", ".MDX", ".IDX", ".CPG", ".STR", ".VLB"})
    files.push_back(FileOfTable(name_, extension));
  return files;
}

std::vector<FileState> DataFile::States() const {
  std::vector<FileState> states;
  for (const std::string& file : watched_) states.push_back(StateOfFile(file));
  return states;
}

// Are they as this program has left them, but for their times? A network drive may give what it has written
// another time, a little later.
bool DataFile::MayBeLate(const std::vector<FileState>& now) const {
  constexpr std::int64_t kLate = 60;
  return written_ && std::ranges::equal(now, states_, [](const FileState& a, const FileState& b) {
           return a.node == b.node && a.size == b.size && std::abs(a.seconds - b.seconds) <= kLate;
         });
}

bool DataFile::ChangedOutside() const {
  const std::vector<FileState> now = States();
  if (now == theirs_) return true;
  if (now == states_) return false;
  const bool late = MayBeLate(now) && table_.IsAsLeft();
  (late ? states_ : theirs_) = now;
  return !late;
}

// Values that have been read would stand beside texts that have been written anew since.
void DataFile::RefuseToReadChanges() const {
  if (ChangedOutside())
    throw Exception(
        Format("Another program has changed or moved \"%s\" since it was opened, so its cases can no longer be "
               "read.\r\n\r\n"
               "Start Quillbox again.",
               {ExtractFileName(name_)}));
}

// The lock on the table keeps out only programs that ask for it. Writing after any other would put
// old records and counts over its work, or go to a file that has no name any more.
std::string DataFile::ObstacleToWriting() const {
  if (!table_.CanModify())
    return Format(
        "The data file \"%s\" or its memo file is read-only, so no change can be saved.\r\n\r\n"
        "Make them writable, or copy them to a folder of your own, and start Quillbox again.",
        {ExtractFileName(name_)});
  if (ChangedOutside())
    return Format(
        "Another program has changed or moved \"%s\" since it was opened, so no change can be saved, and the "
        "case may have another number now.\r\n\r\n"
        "Copy any text that you want to keep, and start Quillbox again.",
        {ExtractFileName(name_)});
  return table_.ObstacleToTexts();
}

void DataFile::Write(const std::function<void()>& change) {
  if (!written_) table_.IsAsLeft();  // knows the records from now on
  if (const std::string obstacle = ObstacleToWriting(); !obstacle.empty()) throw Exception(obstacle);
  const ScopeExit note([this] {
    states_ = States();
    written_ = true;
  });
  change();
}

void DataFile::SettleChanges() {
  const FileState table = StateOfFile(watched_.front());  // before it is compared with what was written
  const bool alone = table_.SettleChanges();
  (alone ? states_ : theirs_) = States();
  if (alone) states_.front() = table;
}

std::vector<std::string> DataFile::AllFields() {
  std::vector<std::string> names;
  for (int i = 0; i < table_.FieldCount(); ++i) names.push_back(table_.Fields(i).GetFieldName());
  return names;
}

void DataFile::VisitRecords(const std::function<bool()>& visit) {
  const std::string order = table_.GetIndexName();
  const ScopeExit go_back([&] {
    IgnoringErrors([&] {
      table_.SetIndexName(order);
      table_.First();
    });
  });
  table_.SetIndexByOrder(0);
  for (table_.First(); !table_.Eof() && visit(); table_.Next()) {
  }
}

std::vector<std::string> DataFile::ValuesOf(const std::string& variable, size_t most) {
  const TField& field = table_.FieldByName(variable);
  if (field.IsBlob()) return {};
  const TAdsFieldKind kind = table_.GetFieldType(variable);
  const bool by_text = HoldsText(kind) || kind == TAdsFieldKind::Logical;
  std::map<std::string, double, std::less<>> found;
  VisitRecords([&] {
    const std::string_view value = field.AsText();
    if (value.empty() || found.contains(value) || !table_.EvalLogicalExpr("!DELETED()")) return true;
    const std::string text(value);
    found[text] = by_text ? 0 : field.GetAsFloat();
    return found.size() < most;
  });
  std::vector<std::string> values;
  for (const auto& [text, number] : found) values.push_back(text);
  std::sort(values.begin(), values.end(), [&](const std::string& a, const std::string& b) {
    return found[a] != found[b] ? found[a] < found[b] : AnsiCompareText(a, b) < 0;
  });
  return values;
}

// The host names the index that carries its record filter; else the index with the
// data file's name is taken, else an order of our own over all records.
void DataFile::OpenIndex() {
  constexpr size_t kLongestName = 10;  // in the table; a condition may spell out more
  const TIniFile host("Corva32.ini");
  std::string named = host.ReadString("Quillbox", "IndexName", "");
  if (!named.empty() && ExtractFilePath(named).empty()) named = JoinPath(ExtractFileDir(name_), named);
  if (!named.empty()) {
    try {
      if (!FileExists(named)) throw Exception("There is no such file.");
      UseIndex(named);
      // Its list of records holds, whatever functions chose them, when it is one of this table.
      for (const std::string& variable : VariablesIn(table_.GetIndexCondition()))
        if (!table_.FindField(variable) && !table_.FindField(variable.substr(0, kLongestName)))
          throw Exception(Format("The data file has no variable %s.", {variable}));
      CountRecords();  // reads it whole
      return TakeHostFilter(named);
    } catch (const Exception& error) {  // the name may have been left there by another study
      notices_.push_back(
          Format("The index \"%s\" does not fit this data file, so its record filter is not used.\r\n\r\n"
                 "Its name is the IndexName in \"%s\". If it belongs to another study, delete that line.\r\n\r\n%s",
                 {named, host.FileName(), error.Message()}));
    }
  }
  if (const std::string own = FileOfTable(name_, ".IDX"); FileExists(own) && !SameFile(own, named)) {
    try {
      UseIndex(own);
      CountRecords();
      return TakeHostFilter(own);
    } catch (const EAbort&) {
      throw;
    } catch (const Exception& error) {
      throw Exception(
          Format("The index \"%s\", which says which cases belong to the study, cannot be used.\r\n\r\n"
                 "Create it again with the program that made it. To work with all cases, move it to another "
                 "folder; then start Quillbox again.\r\n\r\n%s",
                 {own, error.Message()}));
    }
  }
  index_file_ = TempFileName("order", ".CDX");
  index_is_own_ = true;
  table_.CloseAllIndexes();
  table_.CreateIndex(index_file_, "MAIN", "RECNO()", "!DELETED()", "", optCompound);
  table_.SetIndexName("MAIN");
}

void DataFile::TakeHostFilter(const std::string& index) {
  index_file_ = index;
  host_filter_.FilterExpression = FilterFromCondition(table_.GetIndexCondition());
  host_filter_.FilterActive = !host_filter_.FilterExpression.empty();
}

// The host's order may hold deleted records, which are never shown.
void DataFile::CountRecords() {
  const ScopedValue counting(table_.AdsTableOptions().AdsFilterOptions,
                             index_is_own_ ? IGNORE_WHEN_COUNTING : RESPECT_WHEN_COUNTING);
  record_count_ = table_.GetKeyCount();
}

std::map<std::string, int> DataFile::PassingWithoutValue(const std::string& condition) {
  std::map<std::string, int> passing;
  for (const std::string& variable : VariablesIn(condition)) {
    const TField* field = table_.FindField(variable);
    if (!field || HoldsText(table_.GetFieldType(variable))) continue;
    const std::string name = field->GetFieldName(), is_missing = "MISSING(" + name + ")";
    if (passing.contains(name) || std::ranges::count(other_variables_, name) > 0) continue;
    int& cases = passing[name];
    for (table_.First(); !table_.Eof(); table_.Next()) cases += table_.EvalLogicalExpr(is_missing);
  }
  table_.First();
  return passing;
}

int DataFile::Position() {
  const ScopedValue counting(table_.AdsTableOptions().AdsFilterOptions,
                             index_is_own_ ? IGNORE_WHEN_COUNTING : RESPECT_WHEN_COUNTING);
  return table_.GetKeyNum();
}

void DataFile::UseIndex(const std::string& file) {
  table_.CloseAllIndexes();
  table_.OpenIndex(file);
  table_.SetIndexByOrder(1);
}

// Each order has a file of its own, so that the old one is whole until the new one is.
bool DataFile::ChangeOrder(const std::function<bool(const std::string& index_file)>& build) {
  const std::string file = TempFileName("order", ".CDX");
  const auto go_back = [&] {
    UseIndex(index_file_);
    table_.First();
    DeleteFile(file);
  };
  bool built = false;
  try {
    built = build(file);
  } catch (...) {
    go_back();
    throw;
  }
  if (!built) {
    go_back();
    return false;
  }
  if (index_is_own_) DeleteFile(index_file_);
  index_file_ = file;
  index_is_own_ = true;
  CountRecords();
  return true;
}

}  // namespace quillbox::study
