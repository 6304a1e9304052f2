#include "analysis/discriminant/cases.h"

#include <algorithm>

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
  for (const GroupValue& value : groups.values) data.groups.push_back(value.text);

  std::vector<DiscriminantCases::Share> of_case;
  for (int c = 0; c < store.CaseCount(); ++c) {
    const int group = groups.column_of_text[static_cast<size_t>(c) * store.TextVariableCount()];
    if (group < 0) continue;
    const int words = store.WordTotal(c);
    of_case.clear();
    for (const RecordStore::CaseRecord& record : store.Records(c))
      if (const int keyword = keyword_of_word[record.word]; keyword >= 0 && words > 0)
        of_case.push_back({keyword, store.Weight(record) / words});
    const size_t first = data.shares.size();
    AppendShares(of_case, data.shares);
    data.cases.push_back({store.RecordNumber(c), group, first, data.shares.size()});
  }
  return data;
}

std::vector<int> GroupSizes(const DiscriminantCases& data) {
  if (data.cases.empty())
    throw ECannotClassify("No case has a value of the variable. Choose another one under \"With:\".");
  if (data.groups.size() > kMostDiscriminantGroups)
    throw ECannotClassify("The variable has " + IntToStr(std::ssize(data.groups)) +
                          " values, but the analysis takes no more than " + IntToStr(kMostDiscriminantGroups) +
                          " groups. Choose a variable with fewer values under \"With:\".");
  if (data.groups.size() < 2)
    throw ECannotClassify("All cases have the value " + data.groups[0] +
                          ", but the analysis needs at least two groups. Choose another variable under \"With:\".");
  std::vector<int> sizes(data.groups.size());
  for (const DiscriminantCases::Case& c : data.cases) ++sizes[c.group];
  for (size_t g = 0; g < sizes.size(); ++g)
    if (sizes[g] == 1)
      throw ECannotClassify("Only one case has the value " + data.groups[g] +
                            ", but the analysis needs at least two cases in every group. Filter that case out, "
                            "or choose another variable under \"With:\".");
  return sizes;
}

}  // namespace quillbox
