#pragma once

#include <string>
#include <vector>

#include "engine/record_store.h"
#include "engine/word_list.h"

namespace quillbox {

// A record of the count behind a cell of the heat map: a keyword in one unit of one text.
struct HeatHit {
  int record_number;
  int keyword;  // its place among those that were sought
  int column;
  int text_variable;
};

// The hits of the keywords in the texts of the chosen columns: keyword by keyword, then in the
// order of the cases. `column_of_text` is that of the crosstab's GroupValues.
std::vector<HeatHit> FindHeatHits(const RecordStore& store, const std::vector<int>& column_of_text,
                                  const std::vector<std::string>& keywords,
                                  const std::vector<bool>& chosen_columns);

// What stands for the keywords in a text: they themselves, and those of a count's `matched_words` that are of these
// categories. Phrases have blanks.
std::vector<std::string> WordsOfKeywords(const std::vector<std::string>& keywords,
                                         const TS_StringList& matched_words);

}  // namespace quillbox
