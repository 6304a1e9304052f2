// The coded segments of a study, and memos that cannot be read.
#include <set>

#include "platform/base/collation.h"
#include "platform/base/counted.h"
#include "platform/base/numbers.h"
#include "study/pass.h"
#include "study/study.h"

namespace quillbox::study {
namespace {

struct InTextOrder {
  bool operator()(const std::string& a, const std::string& b) const { return AnsiCompareText(a, b) < 0; }
};

constexpr char kDamaged[] =
    "The formatted text of %s %s is damaged or cut off. Only what could be read of it has been used.\r\n\r\n"
    "Open the text in the program that wrote it, and save it again.";
constexpr char kUnreadable[] =
    "The text of %s %s cannot be read and has been left out: the memo file is damaged or cut off.\r\n\r\n"
    "If you have a copy of the data file and its memo file from before, work with that.";

}  // namespace

std::vector<std::string> Study::FindCodes(TProgress& progress) {
  constexpr int kCasesThatTell = 200;  // when none of them is formatted, the study is a plain one
  constexpr int kCasesBetweenReports = 500;
  if (codes_) return *codes_;
  const Pass pass(*this);
  TableCaseSource& cases = data_.Cases();
  std::set<std::string, InTextOrder> found;
  bool any_formatted = false;
  int read = 0;
  for (cases.First(); !cases.Eof() && !progress.Stopped() && (any_formatted || read < kCasesThatTell);
       cases.Next()) {
    for (int variable = 0; variable < cases.TextVariableCount(); ++variable) {
      const std::string_view stored = cases.StoredText(variable);
      any_formatted |= IsFormattedMemo(stored);
      for (std::string& code : memos_.Codes(stored)) found.insert(std::move(code));
    }
    if (++read % kCasesBetweenReports == 0) progress.Percent(100.0 * read / std::max(RecordCount(), 1));
  }
  std::vector<std::string> codes(found.begin(), found.end());
  if (!progress.Stopped()) codes_ = codes;
  return codes;
}

// The filter may hide the texts that have a code, so all are read until each of the chosen ones was met.
std::vector<std::string> Study::GoneCodes(TProgress& progress) {
  const CodedSegments chosen = options_.Segments.Mode == CodesMode::AllText ? CodedSegments() : options_.Segments;
  std::set<std::string, InTextOrder> sought;
  for (const std::string& code : chosen.Codes)
    if (!codes_in_file_.contains(code)) sought.insert(code);
  if (!sought.empty()) {
    KeepingPlace([&] {
      TAdsTable& table = data_.Table1();
      table.SetIndexByOrder(0);
      for (table.First(); !table.Eof() && !sought.empty() && !progress.Stopped(); table.Next())
        for (int variable = 0; variable < std::ssize(data_.TextVariables()); ++variable)
          for (const std::string& code : memos_.Codes(data_.Cases().StoredText(variable)))
            if (const auto found = sought.extract(code)) codes_in_file_[found.value()] = true;
    });
    if (progress.Stopped()) return {};
    for (const std::string& code : sought) codes_in_file_[code] = false;
  }
  std::vector<std::string> gone;
  for (const std::string& code : chosen.Codes)
    if (!codes_in_file_[code]) gone.push_back(code);
  return gone;
}

void Study::ReportDamagedMemos() {
  const auto report = [this](const char* notice, std::set<int>& records) {
    std::vector<std::string> news;
    for (const int record : std::exchange(records, {}))
      if (damaged_records_.insert(record).second) news.push_back(IntToStr(record));
    if (!news.empty()) Notice(Format(notice, {news.size() == 1 ? "record" : "records", SomeOf(news)}));
  };
  report(kUnreadable, data_.Cases().UnreadableRecords);
  report(kDamaged, data_.Cases().DamagedRecords);
}

}  // namespace quillbox::study
