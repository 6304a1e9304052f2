#include "study/options.h"

#include <algorithm>

#include "platform/base/collation.h"
#include "platform/base/files.h"

namespace quillbox::study {
namespace {

enum class Changes { Counts, ViewsOnly };

struct Switch {
  const char* key;
  bool Options::*field;
  Changes changes = Changes::Counts;
};
constexpr Switch kSwitches[] = {
    {"Categorization", &Options::SubstitutionActive},
    {"Full path", &Options::Collapse},
    {"Categories only", &Options::CatOnly},
    {"Select items", &Options::CanSelect},
    {"Allow overlaps", &Options::Overlap},
    {"Exclude category names", &Options::ExcludeCName},
    {"Skip uncoded words", &Options::UncodedInfo},
    {"Exclusion", &Options::ExclusionActive},
    {"Stemming", &Options::StemmingActive},
    {"Case sensitive", &Options::CaseSensitive},
    {"Numeric characters", &Options::ProcessNumeric},
    {"Only brackets", &Options::InBracket},
    {"Ignore brackets", &Options::IgnoreBracket},
    {"Ignore braces", &Options::InBraces},
    {"Add words", &Options::ForceInclude},
    {"Add words by cases", &Options::MinStatR},
    {"Remove words", &Options::ForceExclude},
    {"Remove words by cases", &Options::MinStatR2},
    {"Random sample", &Options::SampleOnly},
    {"Disable crosstab", &Options::CrossInfo},
    {"Work on disk", &Options::WorkOnDisk},
    {"Paragraph marks", &Options::ParagraphMarks, Changes::ViewsOnly},
    {"KWIC Sentence", &Options::WithinSentence, Changes::ViewsOnly},
};

struct Number {
  const char* key;
  int Options::*field;
  int least, most;
  Changes changes = Changes::Counts;
};
constexpr Number kNumbers[] = {
    {"Category level", &Options::IncludeLevel, 1, 256},
    {"Minimum frequency", &Options::MinStat, 1, 10000},
    {"Removal frequency", &Options::MinStat2, 1, 10000},
    {"Sample size", &Options::SkipSize, 1, 100},
    {"Percent decimals", &Options::PctDecimals, 1, 3, Changes::ViewsOnly},
    {"KWIC Window", &Options::NbWords, 1, 50, Changes::ViewsOnly},
    {"Phrase minimum words", &Options::MinWords, 2, 100, Changes::ViewsOnly},
    {"Phrase maximum words", &Options::MaxWords, 2, 100, Changes::ViewsOnly},
    {"Phrase frequency", &Options::MinFreqPhrase, 2, 9999, Changes::ViewsOnly},
};

template <class Choice>
Choice ReadChoice(const OptionsFile& file, const std::string& key, Choice fallback, Choice last) {
  const int number = file.ReadInteger(key, -1);
  return number >= 0 && number <= static_cast<int>(last) ? static_cast<Choice>(number) : fallback;
}

std::string InstalledStemmingList(const std::string& wanted) {
  const std::vector<std::string> lists = StemmingLists();
  for (const std::string& list : lists)
    if (AnsiSameText(list, wanted)) return list;
  return lists.empty() ? std::string() : lists.front();
}

}  // namespace

std::vector<std::string> StemmingLists() {
  std::vector<std::string> lists;
  for (const std::string& name : FindResources("Proof", "*.lem")) lists.push_back(ChangeFileExt(name, ""));
  return lists;
}

bool CountAlike(const Options& a, const Options& b) {
  for (const Switch& option : kSwitches)
    if (option.changes == Changes::Counts && a.*option.field != b.*option.field) return false;
  for (const Number& option : kNumbers)
    if (option.changes == Changes::Counts && a.*option.field != b.*option.field) return false;
  return a.ValidChar2 == b.ValidChar2 && a.StemmingList == b.StemmingList && a.OccIndicator == b.OccIndicator &&
         a.Segments == b.Segments;
}

Options ReadOptions(const OptionsFile& file, const std::string& prefix) {
  Options options;
  options.SubstitutionActive = options.ExclusionActive = true;  // as soon as there is a file
  for (const Switch& option : kSwitches)
    options.*option.field = file.ReadBool(prefix + option.key, options.*option.field);
  for (const Number& option : kNumbers)
    options.*option.field =
        std::clamp(file.ReadInteger(prefix + option.key, options.*option.field), option.least, option.most);
  options.MaxWords = std::max(options.MaxWords, options.MinWords);
  if (options.IgnoreBracket) options.InBracket = false;
  options.ValidChar2 = file.ReadString(prefix + "Valid characters", options.ValidChar2);
  options.StemmingList = InstalledStemmingList(file.ReadString(prefix + "Stemming rules", ""));
  options.OccIndicator =
      ReadChoice(file, prefix + "Occurrence", OccurrenceUnit::ByCase, OccurrenceUnit::WindowOfWords);
  options.Segments = {ReadChoice(file, prefix + "Codes mode", CodesMode::AllText, CodesMode::WithoutCodes),
                      file.ReadList(prefix + kCodesKey)};
  options.SortWordList = ReadChoice(file, prefix + "Word sort", WordOrder::Frequency, WordOrder::WordEnding);
  options.KWICList = ReadChoice(file, prefix + "KWIC List", KwicSource::Included, KwicSource::UserDefined);
  options.ContextDelimitor =
      ReadChoice(file, prefix + "KWIC Delimiter", ContextDelimiter::None, ContextDelimiter::WindowOfWords);
  return options;
}

void WriteOptions(const Options& options, OptionsFile& file, const std::string& prefix) {
  for (const Switch& option : kSwitches) file.WriteBool(prefix + option.key, options.*option.field);
  for (const Number& option : kNumbers) file.WriteInteger(prefix + option.key, options.*option.field);
  file.WriteString(prefix + "Valid characters", options.ValidChar2);
  file.WriteString(prefix + "Stemming rules", options.StemmingList);
  file.WriteInteger(prefix + "Occurrence", static_cast<int>(options.OccIndicator));
  file.WriteInteger(prefix + "Codes mode", static_cast<int>(options.Segments.Mode));
  file.WriteList(prefix + kCodesKey, options.Segments.Codes);
  file.WriteInteger(prefix + "Word sort", static_cast<int>(options.SortWordList));
  file.WriteInteger(prefix + "KWIC List", static_cast<int>(options.KWICList));
  file.WriteInteger(prefix + "KWIC Delimiter", static_cast<int>(options.ContextDelimitor));
}

}  // namespace quillbox::study
