// Which cases a study looks at.
#include "platform/base/collation.h"
#include "platform/base/numbers.h"
#include "study/data/filter_condition.h"
#include "study/pass.h"
#include "study/study.h"

namespace quillbox::study {
namespace {

constexpr const char* kConditionKey = "Record filter";
constexpr const char* kFirstCodeKey = "Filter code 1";
constexpr const char* kSecondCodeKey = "Filter code 2";
constexpr const char* kJointKey = "Filter joint";
constexpr const char* kNegationKey = "Filter does not contain";
// A filter by content goes on when the dictionary is switched off or read at another level, so
// the options that it was chosen with are stored with it.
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

struct NoCategory : Exception {
  using Exception::Exception;
};

// As the dictionary writes it now. What may also be a plain word is a category only as it stands.
std::string CategoryIn(const TS_StringList& categories, const std::string& name, bool may_be_word) {
  if (name.empty() || categories.IndexOf(name) >= 0) return name;
  for (int i = 0; i < categories.GetCount() && !may_be_word; ++i)
    if (AnsiSameText(categories.Text(i), name)) return categories.Text(i);
  throw NoCategory("The dictionary has no category " + name + " at this level.");
}

}  // namespace

std::vector<std::string> Study::FilterCategories() {
  RefreshWordFiles();
  if (!RecountNeeded() || !words_.TakesPart(Dictionary())) return TextsOf(count_->IncludedWords());
  Engine engine;
  engine.Options = words_.InOptions(words_.InEffect());
  engine.Options.ExcludeCName = true;  // what would count for its own name alone is no choice
  engine.PrepareDictionaries();
  return TextsOf(engine.IncludedList);
}

// A category is looked for as the present options read words, in the part and at the level of the
// dictionary where it was chosen. A plain word owes its very form to the options, and keeps them, but for those
// that say which parts of the texts are read.
Options Study::OptionsOfFilter(const Options& chosen_with) const {
  Options options = words_.InEffect();
  if (!chosen_with.SubstitutionActive || chosen_with.ForceInclude) {
    options = chosen_with;
    options.Segments = options_.Segments;
    for (const auto field : {&Options::InBracket, &Options::IgnoreBracket, &Options::InBraces})
      options.*field = options_.*field;
    return options;
  }
  options.IncludeLevel = chosen_with.IncludeLevel;
  for (const auto field : {&Options::SubstitutionActive, &Options::CanSelect, &Options::Collapse, &Options::CatOnly,
                           &Options::ForceInclude})
    options.*field = chosen_with.*field;
  return options;
}

bool Study::UseFilter(CaseFilter filter, Options chosen_with, TProgress& progress) {
  std::optional<OverlapAnswer> answer;
  const int begun_at = revision_;
  {
    const Options options = OptionsOfFilter(chosen_with);
    const Pass pass(*this, options.Segments);
    Engine engine;
    if (filter.ByContent()) {
      if (options.SubstitutionActive && !Dictionary().IsOpen())
        throw NoCategory("It needs the categorization dictionary, which is not open.");
      engine.Options = words_.InOptions(options);
      engine.OnOverlaps = [&](const OverlapQuestion& question) { return *(answer = AskAboutOverlaps(question)); };
      engine.PrepareDictionaries();
      if (answer == OverlapAnswer::Abort) return false;
    }
    if (filter.ByContent() && options.SubstitutionActive) {
      try {
        for (std::string* name : {&filter.FilterCategory1, &filter.FilterCategory2})
          *name = CategoryIn(engine.IncludedList, *name, chosen_with.ForceInclude);
        chosen_with.ForceInclude = false;
      } catch (const NoCategory&) {
        if (!chosen_with.ForceInclude) throw;  // else it is a plain word
      }
    }
    const bool built = data_.ChangeOrder([&](const std::string& index_file) {
      return engine.BuildCaseFilterIndex(data_.Table1(), index_file, filter, data_.Cases(), progress);
    });
    if (!built) return false;
  }
  filter_ = std::move(filter);
  without_value_ = data_.PassingWithoutValue(filter_.FilterExpression);
  filter_options_ = std::move(chosen_with);
  codes_.reset();
  if (answer == OverlapAnswer::Yes) options_.Overlap = filter_options_.Overlap = true;
  const bool changed_meanwhile = revision_ != begun_at;
  Outdate();
  filter_revision_ = changed_meanwhile ? begun_at : revision_;
  ReportDamagedMemos();
  return true;
}

bool Study::SetFilter(const CaseFilter& filter, TProgress& progress) {
  RefreshWordFiles();
  const auto chosen_before = [this](const std::string& category) {
    return category.empty() || category == filter_.FilterCategory1 || category == filter_.FilterCategory2;
  };
  const bool as_before = chosen_before(filter.FilterCategory1) && chosen_before(filter.FilterCategory2);
  if (!UseFilter(filter, as_before && filter_.ByContent() ? filter_options_ : words_.InEffect(), progress))
    return false;
  const CaseFilter& hosts = data_.HostFilter();
  filter_is_users_ |= !hosts.FilterActive || filter != hosts;
  return true;
}

// What the texts say, and what the words of a category are, may have changed since.
bool Study::RefreshFilter(TProgress& progress) {
  if (filter_revision_ == revision_ || !filter_.ReadsTexts()) return true;
  try {
    return UseFilter(filter_, filter_options_, progress);
  } catch (const NoCategory& trouble) {
    GiveUpFilter(filter_, trouble.Message(), progress);
    return true;
  }
}

void Study::GiveUpFilter(const CaseFilter& filter, const std::string& trouble, TProgress& progress) {
  const std::string text = FilterText(filter);
  if (filter_.FilterActive) UseFilter({}, options_, progress);
  Notice("The record filter \"" + text + "\" cannot be used; all cases are shown.\r\n\r\n" + trouble);
}

// One that cannot be used now stays stored as it is until she sets another: its dictionary may only be away.
void Study::RestoreFilter(TProgress& progress) {
  if (filter_is_users_ || data_.HostFilter().FilterActive) return;
  const CaseFilter filter = ReadFilter(settings_);
  std::string trouble = "The search for its cases was stopped.";
  try {
    filter_is_users_ =
        !filter.FilterActive ||
        UseFilter(filter, filter.ByContent() ? ReadOptions(settings_, kOptionsPrefix) : options_, progress);
    if (filter_is_users_) return;
  } catch (const Exception& error) {
    trouble = error.Message();
  }
  GiveUpFilter(filter, trouble + "\r\n\r\nIt is tried again at the next start, unless you choose another.",
               progress);
}

void Study::WriteFilterKeys() {
  if (!filter_is_users_) return;
  settings_.WriteString(kConditionKey, filter_.FilterActive ? filter_.FilterExpression : "");
  settings_.WriteString(kFirstCodeKey, filter_.FilterCategory1);
  if (filter_.FilterCategory1.empty()) return;
  settings_.WriteString(kSecondCodeKey, filter_.FilterCategory2);
  settings_.WriteInteger(kJointKey, filter_.CodeBoolean);
  settings_.WriteBool(kNegationKey, filter_.DoNotContains);
  WriteOptions(filter_options_, settings_, kOptionsPrefix);
}

}  // namespace quillbox::study
