#include "engine/dictionary.h"

#include <algorithm>
#include <optional>
#include <unordered_map>
#include <unordered_set>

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

std::string WithoutWeight(std::string_view node) { return std::string(node.substr(0, node.find(kWeightMark))); }

std::optional<double> WeightOf(std::string_view node) {
  const std::size_t start = node.find(kWeightMark) + kWeightMark.size();
  const std::size_t end = node.find(')', start);
  return end == node.npos ? std::nullopt : ReadWeight(node.substr(start, end - start));
}

double ValidWeightOf(const std::string& node, int line) {
  if (const std::optional<double> weight = WeightOf(node)) return *weight;
  throw EConvertError(
      "Line " + IntToStr(line) + " of the dictionary has no valid weight: \"" + node +
      "\". Write the weight as a number after the word, for example \"HOUSE (1)\". If it is a category "
      "that has lost its last entry, delete it or rename it without the brackets.");
}

// The nodes from the top level down to the current line.
class TreePath {
 public:
  struct Node {
    std::string text, name;
    bool is_word = false;
  };
  // False for a line without a text. A line inherits its ancestors from the lines
  // before; nothing stays of what stood deeper.
  bool Read(const TStrings& lines, int index) {
    const std::string whole = lines[index], next = index + 1 < lines.GetCount() ? lines[index + 1] : "";
    const std::string_view line = TrimmedRight(whole, kBlanks);
    if (line.empty()) return false;
    const int depth = CountTabFields(line);
    const bool goes_on = CountTabFields(TrimmedRight(next, kBlanks)) > depth;
    nodes_.resize(static_cast<std::size_t>(depth));
    std::string_view rest = line;
    for (int i = 0; i < depth; ++i) {
      std::string text(rest.substr(0, rest.find('\t')));
      rest.remove_prefix(std::min(text.size() + 1, rest.size()));
      if (text.empty()) continue;
      const bool is_word = IsWordEntry(text, i + 1 < depth || goes_on);
      std::string name = is_word ? WithoutWeight(text) : text;
      nodes_[static_cast<std::size_t>(i)] = {std::move(text), std::move(name), is_word};
    }
    return true;
  }
  const Node& Last() const { return nodes_.back(); }

  // What the line counts for.
  std::string Category(const EngineOptions& options) const {
    std::string category = CategoryAtLevel(options);
    return category.empty() ? Last().name : category;
  }

 private:
  // Empty when the line stands above the level.
  std::string CategoryAtLevel(const EngineOptions& options) const {
    int k = options.IncludeLevel;
    if (!options.Collapse) {
      while (options.CatOnly && k > 1 && (At(k).name.empty() || At(k).is_word)) --k;
      return At(k).name;
    }
    std::string path;
    for (k = 1; k <= options.IncludeLevel; ++k) {
      if (!At(k).name.empty()) path += (path.empty() ? "" : "/") + At(k).name;
      if (At(k).is_word) break;
    }
    return path;
  }
  const Node& At(int level) const {
    static const Node none;
    return level <= std::ssize(nodes_) ? nodes_[static_cast<std::size_t>(level) - 1] : none;
  }
  std::vector<Node> nodes_;
};

// The names under which categories are counted. Of a long one the end is enough, unless another ends alike.
class CategoryNames {
 public:
  CategoryNames(const EngineOptions& options, const TStrings& lines) : options_(options), rules_(options) {
    TreePath path;
    for (int i = 0; i < lines.GetCount(); ++i) {
      if (!path.Read(lines, i)) continue;
      const std::string name = rules_.Fold(path.Category(options_));
      if (name.size() <= kLongest) continue;
      const auto [place, is_new] = long_names_.try_emplace(End(name), name);
      if (!is_new && place->second != name) place->second.clear();
    }
  }
  std::string Of(const TreePath& path) const {
    std::string name = rules_.Fold(path.Category(options_));
    if (name.size() <= kLongest || long_names_.at(End(name)).empty()) return name;
    return End(name);
  }

 private:
  static constexpr std::size_t kLongest = 80, kKept = 84;
  static std::string End(const std::string& name) {
    return "..." + name.substr(name.size() - std::min(kKept, name.size()));
  }

  const EngineOptions& options_;
  const WordRules rules_;
  std::unordered_map<std::string, std::string> long_names_;  // by their ends; empty when there are several
};

}  // namespace

std::optional<double> ReadWeight(std::string_view number) {
  std::string text(TrimBlanks(number));
  std::replace(text.begin(), text.end(), ',', '.');
  int wrong = 0;
  const double weight = Val(text, wrong);
  return wrong == 0 ? std::optional(weight) : std::nullopt;
}

bool IsWordEntry(std::string_view text, bool has_entries_below) {
  return text.find(kWeightMark) != text.npos && (!has_entries_below || WeightOf(text));
}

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

void LoadCategories(const EngineOptions& options, const TStrings& lines, TS_StringList& entries,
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

  const CategoryNames names(options, lines);
  TreePath path;
  for (int i = 0; i < lines.GetCount(); ++i) {
    if (!path.Read(lines, i) || !path.Last().is_word) continue;
    const double weight = ValidWeightOf(path.Last().text, i + 1);
    add(rules.Entry(path.Last().name), names.Of(path), weight);
  }

  // The names of categories count as words of theirs.
  if (!options.ExcludeCName && options.IncludeLevel > 1) {
    std::unordered_set<std::string> known;
    for (int i = 0; i < entries.GetCount(); ++i) known.insert(AnsiUpperCase(entries.Text(i)));
    path = {};
    for (int i = 0; i < lines.GetCount(); ++i) {
      if (!path.Read(lines, i) || path.Last().is_word) continue;
      if (const std::string entry = rules.Entry(path.Last().name); known.insert(AnsiUpperCase(entry)).second)
        add(entry, names.Of(path), 1);
    }
  }
  categories.SetSorted(true);
  entries.SetSorted(true);
}

std::vector<std::string> CategoriesOfLines(const EngineOptions& options, const TStrings& lines) {
  const CategoryNames names(options, lines);
  std::vector<std::string> categories;
  TreePath path;
  for (int i = 0; i < lines.GetCount(); ++i) categories.push_back(path.Read(lines, i) ? names.Of(path) : "");
  return categories;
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

}  // namespace quillbox
