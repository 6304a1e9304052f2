#include "engine/dictionary.h"

#include <algorithm>
#include <set>
#include <unordered_set>

#include "engine/lookup_set.h"
#include "engine/text_functions.h"
#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"

namespace quillbox {

namespace {

constexpr std::string_view kWeightMark = " (";

constexpr std::string_view kBlanks = " \t";  // may stand behind the text of a line that was typed by hand

std::string WithoutWeight(const std::string& node) { return node.substr(0, node.find(kWeightMark)); }
bool IsWordNode(const std::string& node) { return node.find(kWeightMark) != node.npos; }

double WeightOf(const std::string& node, int line) {
  const std::size_t start = node.find(kWeightMark) + kWeightMark.size();
  const std::size_t end = node.find(')', start);
  if (end != node.npos) {
    std::string number(TrimBlanks(std::string_view(node).substr(start, end - start)));
    std::replace(number.begin(), number.end(), ',', '.');
    int wrong = 0;
    const double weight = Val(number, wrong);
    if (wrong == 0) return weight;
  }
  throw EConvertError("Line " + IntToStr(line) + " of the dictionary has no valid weight: \"" + node +
                      "\". Write the weight as a number after the word, for example \"HOUSE (1)\".");
}

// The nodes from the top level down to the current line.
class TreePath {
 public:
  // False for a line without a text. A line inherits its ancestors from the lines
  // before; nothing stays of what stood deeper.
  bool Read(const std::string& whole) {
    const std::string line(TrimmedRight(whole, kBlanks));
    if (line.empty()) return false;
    const std::size_t depth = CountTabFields(line);
    nodes_.resize(depth);
    for (std::size_t i = 0; i < depth; ++i)
      if (std::string node = GetTabField(line, static_cast<int>(i) + 1); !node.empty()) nodes_[i] = std::move(node);
    return true;
  }
  const std::string& Node() const { return nodes_.back(); }

  // The category that the line counts for; empty when it stands above the level.
  std::string CategoryAtLevel(const EngineOptions& options) const {
    std::string category;
    if (options.Collapse) {
      for (int k = 1; k <= options.IncludeLevel; ++k)
        if (!At(k).empty()) category += (category.empty() ? "" : "/") + At(k);
    } else {
      int k = options.IncludeLevel;
      while (options.CatOnly && k > 1 && (At(k).empty() || IsWordNode(At(k)))) --k;
      category = At(k);
    }
    return WithoutWeight(category);
  }

 private:
  const std::string& At(int level) const {
    static const std::string none;
    return level <= static_cast<int>(nodes_.size()) ? nodes_[level - 1] : none;
  }
  std::vector<std::string> nodes_;
};

std::string ShortName(const std::string& category) {
  constexpr std::size_t kLongest = 80, kKept = 84;
  if (category.size() <= kLongest) return category;
  return "..." + category.substr(category.size() - std::min(kKept, category.size()));
}

}  // namespace

void LoadExclusionList(const EngineOptions& options, TS_StringList& exclusion) {
  TS_StringList lines;
  if (options.ExclusionActive && options.ExclusionWords) {
    for (const std::string& word : *options.ExclusionWords) lines.Add(word);
  } else if (options.ExclusionActive) {
    lines.LoadFromTextFile(options.ExclusionL);
  }
  const WordRules rules(options);
  exclusion.Clear();
  exclusion.SetSorted(false);
  for (int i = 0; i < lines.GetCount(); ++i)
    if (const std::string entry = rules.Entry(TrimmedRight(lines.Text(i), kBlanks)); exclusion.IndexOf(entry) < 0)
      exclusion.Add(entry);
  exclusion.SetSorted(true);
}

int LoadCategories(const EngineOptions& options, const TStrings& lines, TS_StringList& entries,
                   TS_StringList& categories) {
  const WordRules rules(options);
  entries.Clear();
  entries.SetSorted(false);
  entries.Duplicates = TDuplicates::Accept;
  categories.Clear();
  categories.SetSorted(false);

  const auto add = [&](const std::string& entry, const std::string& category, double weight) {
    const int index = entries.Add(entry);
    entries.SetCategory(index, category);
    entries.SetValue(index, kEntryWeight, weight);
    int place = categories.IndexOf(category);
    if (place < 0) {
      place = categories.Add(category);
      categories.SetValue(place, kCategoryOrder, place);
    }
    entries.SetValue(index, kCategoryOrder, place);
  };

  TreePath path;
  for (int i = 0; i < lines.GetCount(); ++i) {
    if (!path.Read(lines[i]) || !IsWordNode(path.Node())) continue;
    const std::string entry = WithoutWeight(path.Node());
    const std::string category = path.CategoryAtLevel(options);
    add(rules.Entry(entry), rules.Fold(ShortName(category.empty() ? entry : category)),
        WeightOf(path.Node(), i + 1));
  }

  const int words = entries.GetCount();

  // The names of categories count as words of theirs.
  if (!options.ExcludeCName && options.IncludeLevel > 1) {
    std::unordered_set<std::string> known;
    for (int i = 0; i < entries.GetCount(); ++i) known.insert(AnsiUpperCase(entries.Text(i)));
    path = {};
    for (int i = 0; i < lines.GetCount(); ++i) {
      if (!path.Read(lines[i]) || IsWordNode(path.Node())) continue;
      const std::string& node = path.Node();
      const std::string category = path.CategoryAtLevel(options);
      if (const std::string entry = rules.Entry(node); known.insert(AnsiUpperCase(entry)).second)
        add(entry, rules.Fold(ShortName(category.empty() ? node : category)), 1);
    }
  }
  categories.SetSorted(true);
  entries.SetSorted(true);
  return words;
}

std::vector<std::string> FindOverlaps(const TS_StringList& entries) {
  std::vector<std::string> lines;
  for (int i = 1; i < entries.GetCount(); ++i) {
    const std::string& entry = entries.Text(i);
    if (entry != entries.Text(i - 1) || (i > 1 && entry == entries.Text(i - 2))) continue;
    lines.push_back(entry + " -> " + entries.GetCategory(i - 1) + "  " + entries.GetCategory(i));
  }
  return lines;
}

std::vector<std::string> FindExcludedCategories(const TS_StringList& entries, const TS_StringList& exclusion) {
  const LookupSet excluded(exclusion);
  std::set<std::string> found;
  for (int i = 0; i < entries.GetCount(); ++i) {
    const std::string& category = entries.GetCategory(i);
    // A word that stands for itself is excluded as a word.
    if (category != entries.Text(i) && excluded.LookUp(category).entry >= 0) found.insert(category);
  }
  return {found.begin(), found.end()};
}

}  // namespace quillbox
