#include "analysis/heat_map/hits.h"

#include <algorithm>
#include <set>

namespace quillbox {

std::vector<HeatHit> FindHeatHits(const RecordStore& store, const std::vector<int>& column_of_text,
                                  const std::vector<std::string>& keywords,
                                  const std::vector<bool>& chosen_columns) {
  std::vector<int> keyword_of_word(store.WordCount(), -1);
  for (int k = 0; k < std::ssize(keywords); ++k)
    if (const auto word = store.WordOf(keywords[k]); word != WordTable::kNone) keyword_of_word[word] = k;

  std::vector<HeatHit> hits;
  for (std::uint32_t text = 0; text < column_of_text.size(); ++text) {
    const int column = column_of_text[text];
    if (column < 0 || !chosen_columns[column]) continue;
    const int c = store.CaseOfText(text), variable = store.TextVariableOfText(text);
    for (const RecordStore::CaseRecord& record : store.Records(c, variable))
      if (const int keyword = keyword_of_word[record.word]; keyword >= 0)
        hits.push_back({store.RecordNumber(c), keyword, column, variable});
  }
  std::stable_sort(hits.begin(), hits.end(),
                   [](const HeatHit& a, const HeatHit& b) { return a.keyword < b.keyword; });
  return hits;
}

std::vector<std::string> WordsOfKeywords(const std::vector<std::string>& keywords,
                                         const TS_StringList& matched_words) {
  const std::set<std::string> sought(keywords.begin(), keywords.end());
  std::set<std::string> found = sought;
  for (int i = 0; i < matched_words.GetCount(); ++i)
    if (sought.contains(matched_words.GetCategory(i))) found.insert(matched_words.Text(i));
  std::vector<std::string> words(found.begin(), found.end());
  for (std::string& word : words) std::replace(word.begin(), word.end(), '_', ' ');
  return words;
}

}  // namespace quillbox
