// Which cases a study looks at.
#include "study/pass.h"
#include "study/study.h"

namespace quillbox::study {
namespace {

constexpr const char* kConditionKey = "Record filter";
constexpr const char* kFirstCodeKey = "Filter code 1";
constexpr const char* kSecondCodeKey = "Filter code 2";
constexpr const char* kJointKey = "Filter joint";
constexpr const char* kNegationKey = "Filter does not contain";
// A filter by content keeps its cases when the dictionary is switched off or read at another
// level, so the options that found them are stored with it.
constexpr const char* kOptionsPrefix = "Filter: ";

CaseFilter ReadFilter(const OptionsFile& file) {
  CaseFilter filter;
  filter.FilterExpression = file.ReadString(kConditionKey, "");
  filter.FilterCategory1 = file.ReadString(kFirstCodeKey, "");
  filter.FilterActive = !filter.FilterExpression.empty() || !filter.FilterCategory1.empty();
  if (filter.FilterCategory1.empty()) return filter;
  filter.FilterCategory2 = file.ReadString(kSecondCodeKey, "");
  const int joint = file.ReadInteger(kJointKey, CaseFilter::Or);
  if (joint == CaseFilter::And || joint == CaseFilter::Not)
    filter.CodeBoolean = static_cast<CaseFilter::Boolean>(joint);
  filter.DoNotContains = file.ReadBool(kNegationKey, false);
  return filter;
}

std::vector<std::string> TextsOf(const TS_StringList& list) {
  std::vector<std::string> texts;
  for (int i = 0; i < list.GetCount(); ++i) texts.push_back(list.Text(i));
  return texts;
}

}  // namespace

std::vector<std::string> Study::FilterCategories() {
  RefreshWordFiles();
  if (!RecountNeeded() || !options_.SubstitutionActive) return TextsOf(count_->IncludedWords());
  Engine engine;
  engine.Options = WithWordFiles(options_);
  engine.PrepareDictionaries();
  return TextsOf(engine.IncludedList);
}

bool Study::UseFilter(const CaseFilter& filter, const Options& options, TProgress& progress) {
  {
    const Pass pass(*this, options.Segments);
    Engine engine;
    if (!filter.FilterCategory1.empty()) {
      engine.Options = WithWordFiles(options);
      engine.PrepareDictionaries();
    }
    const bool built = data_.ChangeOrder([&](const std::string& index_file) {
      return engine.BuildCaseFilterIndex(data_.Table1(), index_file, filter, data_.Cases(), progress);
    });
    if (!built) return false;
  }
  filter_ = filter;
  filter_options_ = options;
  filter_settled_ = true;
  codes_.reset();
  Outdate();
  ReportDamagedMemos();
  return true;
}

bool Study::SetFilter(const CaseFilter& filter, TProgress& progress) {
  RefreshWordFiles();
  return UseFilter(filter, options_, progress);
}

void Study::RestoreFilter(TProgress& progress) {
  if (std::exchange(filter_settled_, true)) return;
  const CaseFilter filter = ReadFilter(settings_);
  if (!filter.FilterActive) return;
  const bool by_content = !filter.FilterCategory1.empty();
  const Options options = by_content ? ReadOptions(settings_, kOptionsPrefix) : options_;
  std::string trouble = "The search for its cases was stopped.";
  try {
    if (by_content && options.SubstitutionActive && !dictionary_.IsOpen())
      trouble = "It needs the categorization dictionary, which is not open.";
    else if (UseFilter(filter, options, progress))
      return;
  } catch (const Exception& error) {
    trouble = error.Message();
  }
  Notice("The stored record filter \"" + FilterText(filter) + "\" cannot be used; all cases are shown.\r\n\r\n" +
         trouble);
}

void Study::WriteFilterKeys() {
  if (!filter_settled_) return;
  settings_.WriteString(kConditionKey, filter_.FilterActive ? filter_.FilterExpression : "");
  settings_.WriteString(kFirstCodeKey, filter_.FilterCategory1);
  if (filter_.FilterCategory1.empty()) return;
  settings_.WriteString(kSecondCodeKey, filter_.FilterCategory2);
  settings_.WriteInteger(kJointKey, filter_.CodeBoolean);
  settings_.WriteBool(kNegationKey, filter_.DoNotContains);
  WriteOptions(filter_options_, settings_, kOptionsPrefix);
}

std::string FilterText(const CaseFilter& filter) {
  if (!filter.FilterActive) return {};
  const std::string content = filter.Description();
  const bool both = !filter.FilterExpression.empty() && !content.empty();
  return filter.FilterExpression + (both ? " AND " : "") + content;
}

}  // namespace quillbox::study
