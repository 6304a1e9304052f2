#include "engine/dictionary_files.h"

#include <algorithm>
#include <set>

#include "engine/lookup_set.h"
#include "engine/text_functions.h"
#include "engine/word_list.h"
#include "platform/base/files.h"

namespace quillbox {

void SubToCatLines(const TStringList& rows, TStrings& tree) {
  std::string category;
  for (int i = 0; i < rows.GetCount(); ++i) {
    const std::string& row = rows.Text(i);
    if (row.empty()) continue;
    if (tree.Empty() || !row.starts_with(category + '\t')) tree.Add(category = GetTabField(row, 1));
    tree.Add('\t' + GetTabField(row, 2) + " (" + GetTabField(row, 3) + ')');
  }
}

std::string ConvertSubToCat(const std::string& name) {
  if (ExtractFileExt(name) != ".SUB") return name;
  TStringList rows, tree;
  rows.LoadFromFile(name);
  SubToCatLines(rows, tree);
  const std::string new_name = ChangeFileExt(name, ".CAT");
  if (FileExists(new_name)) SaveFile(ChangeFileExt(name, ".~AT"), ReadFile(new_name));
  tree.SaveToFile(new_name);
  return new_name;
}

int InsertExclusionWords(const EngineOptions& options, const TStrings& words, TStringList& lines) {
  const WordRules rules(options);
  TS_StringList entries;
  for (int i = 0; i < lines.GetCount(); ++i) entries.Add(rules.Entry(lines.Text(i)));
  entries.SetSorted(true);
  LookupSet known(entries);

  std::set<std::string> taken;  // folded
  std::vector<std::string> added;
  for (int i = 0; i < words.GetCount(); ++i) {
    const std::string word = words[i], folded = rules.Entry(word);
    if (word.empty() || known.LookUp(folded).entry >= 0 || !taken.insert(folded).second) continue;
    added.push_back(word);
    if (folded.find_first_of("*?") == folded.npos) continue;
    entries.Add(folded);  // a pattern answers for words that follow it
    known.Build(entries);
  }

  // Each goes before the first line that is not less, so one walk finds all places.
  std::sort(added.begin(), added.end());
  int place = 0;
  for (const std::string& word : added) {
    while (place < lines.GetCount() && lines.Text(place) < word) ++place;
    lines.Insert(place, word);
  }
  return static_cast<int>(added.size());
}

int AddExclusionWords(const EngineOptions& options, const TStrings& words) {
  TStringList lines;
  if (FileExists(options.ExclusionL)) lines.LoadFromFile(options.ExclusionL);
  const int added = InsertExclusionWords(options, words, lines);
  if (added > 0) lines.SaveToFile(options.ExclusionL);
  return added;
}

int AddExclusionWord(const EngineOptions& options, const std::string& word) {
  TStringList words;
  words.Add(word);
  return AddExclusionWords(options, words);
}

int AddExclusionText(const EngineOptions& options, std::string_view text) {
  TStringList words;
  SplitOnBlanks(text, words);
  return AddExclusionWords(options, words);
}

void AppendWordsToFile(std::string_view text, const std::string& name) {
  if (TrimBlanks(text).empty()) return;
  TStringList words;
  if (FileExists(name)) words.LoadFromFile(name);
  SplitOnBlanks(text, words);
  words.SaveToFile(name);
}

}  // namespace quillbox
