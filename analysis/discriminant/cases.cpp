#include "analysis/discriminant/cases.h"

#include <algorithm>
#include <cmath>

#include "analysis/crosstab/groups.h"
#include "platform/base/collation.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

std::vector<std::string> InAlphabeticalOrder(const TS_StringList& keywords) {
  std::vector<std::string> sorted;
  for (int i = 0; i < keywords.GetCount(); ++i) sorted.push_back(keywords.Text(i));
  std::stable_sort(sorted.begin(), sorted.end(),
                   [](const std::string& a, const std::string& b) { return AnsiCompareText(a, b) < 0; });
  return sorted;
}

// A keyword may have several records in a case: one for each text and unit.
void AppendShares(std::vector<DiscriminantCases::Share>& of_case, std::vector<DiscriminantCases::Share>& shares) {
  std::sort(of_case.begin(), of_case.end(), [](const auto& a, const auto& b) { return a.keyword < b.keyword; });
  for (size_t i = 0; i < of_case.size(); ++i) {
    if (i > 0 && of_case[i].keyword == of_case[i - 1].keyword)
      shares.back().value += of_case[i].value;
    else
      shares.push_back(of_case[i]);
  }
}

void NeedTwoCasesEach(const DiscriminantGroups& groups) {
  if (groups.Count() < 2)
    throw ECannotClassify("All cases have the value " + groups.names[0] +
                          ", but the analysis needs at least two groups. Choose another variable under \"With:\".");
  for (int g = 0; g < groups.Count(); ++g)
    if (groups.sizes[g] == 1)
      throw ECannotClassify("Only one case has the value " + groups.names[g] +
                            ", but the analysis needs at least two cases in every group. Filter that case out, "
                            "or choose another variable under \"With:\".");
}

}  // namespace

DiscriminantCases LoadDiscriminantCases(const RecordStore& store, const TS_StringList& keywords, int variable) {
  DiscriminantCases data;
  data.keywords = InAlphabeticalOrder(keywords);
  std::vector<int> keyword_of_word(store.WordCount(), -1);
  for (int k = 0; k < std::ssize(data.keywords); ++k)
    if (const auto word = store.WordOf(data.keywords[k]); word != WordTable::kNone) keyword_of_word[word] = k;

  CrosstabOptions options;
  options.variable = variable;
  const GroupValues groups = GetTempValue(store, keywords, options);
  for (const GroupValue& value : groups.values) data.values.push_back(value.text);

  std::vector<DiscriminantCases::Share> of_case;
  for (int c = 0; c < store.CaseCount(); ++c) {
    const int value = groups.column_of_text[static_cast<size_t>(c) * store.TextVariableCount()];
    if (value < 0) {
      ++data.cases_without_value;
      continue;
    }
    const int words = store.WordTotal(c);
    of_case.clear();
    for (const RecordStore::CaseRecord& record : store.Records(c))
      if (const int keyword = keyword_of_word[record.word]; keyword >= 0 && words > 0)
        of_case.push_back({keyword, store.Weight(record) / words});
    const size_t first = data.shares.size();
    AppendShares(of_case, data.shares);
    data.cases.push_back({store.RecordNumber(c), value, first, data.shares.size()});
  }
  return data;
}

DiscriminantGroups FormGroups(const DiscriminantCases& data) {
  if (data.cases.empty())
    throw ECannotClassify("No case has a value of the variable. Choose another one under \"With:\".");
  std::vector<double> numbers;
  for (const std::string& value : data.values)
    if (double number = 0; TryStrToFloat(value, number) && std::isfinite(number)) numbers.push_back(number);
  // Where two texts stand for one number, they are names.
  const bool names =
      numbers.size() < data.values.size() || std::adjacent_find(numbers.begin(), numbers.end()) != numbers.end();

  DiscriminantGroups groups;
  for (size_t i = 0; i < data.values.size(); ++i) {
    const std::string name = names ? data.values[i] : FloatToStr(std::nearbyint(numbers[i]) + 0.0);  // no "-0"
    if (groups.names.empty() || groups.names.back() != name) groups.names.push_back(name);
    groups.of_value.push_back(static_cast<int>(groups.names.size()) - 1);
  }
  if (groups.names.size() > kMostDiscriminantGroups)
    throw ECannotClassify("The variable has " + IntToStr(std::ssize(groups.names)) +
                          " values, but the analysis takes no more than " + IntToStr(kMostDiscriminantGroups) +
                          " groups. Choose a variable with fewer values under \"With:\".");
  groups.sizes.assign(groups.names.size(), 0);
  for (const DiscriminantCases::Case& c : data.cases) ++groups.sizes[groups.of_value[c.value]];
  NeedTwoCasesEach(groups);
  return groups;
}

}  // namespace quillbox
