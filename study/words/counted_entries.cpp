#include "study/words/counted_entries.h"

#include <functional>
#include <unordered_map>
#include <unordered_set>

#include "engine/dictionary.h"
#include "engine/tokenizer.h"
#include "study/words/category_tree.h"

namespace quillbox::study {

using namespace outline;

namespace {

std::vector<std::string> RowOfEachNode(TOutlineTree& dictionary, const EngineOptions& options) {
  TStringList lines;
  ForEachNode(dictionary, [&](const TOutlineNodePlus& node) {
    lines.Add(std::string(static_cast<size_t>(node.GetLevel() - 1), '\t') + node.GetText());
  });
  return CategoriesOfLines(options, lines);
}

class RowSearch {
 public:
  RowSearch(TOutlineTree& dictionary, const std::vector<std::string>& rows, const EngineOptions& options,
            bool checked_only)
      : checked_only_(checked_only) {
    const WordRules rules(options);
    for (const std::string& row : rows) rows_.insert(rules.Fold(row));
    row_of_node_ = RowOfEachNode(dictionary, options);
  }

  void Search(TOutlineNodePlus& parent) {
    for (TOutlineNodePlus* node = parent.FirstChild(); node; node = node->NextSibling()) {
      if (rows_.contains(RowOf(*node)) && IsAllOf(*node, RowOf(*node)))
        found.push_back(node);
      else
        Search(*node);
    }
  }
  std::vector<TOutlineNodePlus*> found;

 private:
  const std::string& RowOf(const TOutlineNodePlus& node) const {
    return row_of_node_[static_cast<size_t>(node.Index() - 1)];
  }
  bool IsAllOf(const TOutlineNodePlus& node, const std::string& row) const {
    if (RowOf(node) != row || (checked_only_ && IsWord(node) && !node.GetChecked())) return false;
    for (const TOutlineNodePlus* child = node.FirstChild(); child; child = child->NextSibling())
      if (!IsAllOf(*child, row)) return false;
    return true;
  }

  const bool checked_only_;
  std::unordered_set<std::string> rows_;
  std::vector<std::string> row_of_node_;
};

}  // namespace

std::vector<TOutlineNodePlus*> EntriesOfRows(TOutlineTree& dictionary, const std::vector<std::string>& rows,
                                             const EngineOptions& options, bool checked_only) {
  RowSearch search(dictionary, rows, options, checked_only);
  search.Search(dictionary.Root());
  return std::move(search.found);
}

std::vector<TOutlineNodePlus*> WordsNamed(TOutlineTree& dictionary, const std::vector<std::string>& names,
                                          const EngineOptions& options) {
  const WordRules rules(options);
  std::unordered_set<std::string> wanted;
  for (const std::string& name : names) wanted.insert(rules.Fold(name));
  std::vector<TOutlineNodePlus*> found;
  const std::function<void(TOutlineNodePlus&)> search = [&](TOutlineNodePlus& parent) {
    for (TOutlineNodePlus* node = parent.FirstChild(); node; node = node->NextSibling()) {
      if (IsWord(*node) && wanted.contains(rules.Fold(NameOf(*node))))
        found.push_back(node);
      else
        search(*node);
    }
  };
  search(dictionary.Root());
  return found;
}

std::map<std::string, std::set<std::string>> RowsOfNamesakes(TOutlineTree& dictionary, const Count& count) {
  EngineOptions options = count.Options();
  if (!options.SubstitutionActive || options.Collapse) return {};
  const std::vector<std::string> rows = RowOfEachNode(dictionary, options);
  options.Collapse = true;
  const std::vector<std::string> paths = RowOfEachNode(dictionary, options);
  std::map<std::string, std::set<std::string>> found;
  ForEachNode(dictionary, [&](const TOutlineNodePlus& node) {
    const auto index = static_cast<size_t>(node.Index() - 1);
    if (!IsWord(node) && node.GetLevel() == options.IncludeLevel) found[rows[index]].insert(paths[index]);
  });
  std::erase_if(found, [&](const auto& row) { return row.second.size() < 2 || !count.IsKeyword(row.first); });
  return found;
}

std::vector<std::string> RowsOfNamesAlone(TOutlineTree& dictionary, const Count& count) {
  const EngineOptions& options = count.Options();
  if (!options.SubstitutionActive || options.ExcludeCName || options.IncludeLevel < 2) return {};
  const TS_StringList& entries = count.WordCategoryList();
  std::unordered_map<std::string, int> entries_of;
  for (int i = 0; i < entries.GetCount(); ++i) ++entries_of[entries.GetCategory(i)];
  const WordRules rules(options);
  std::vector<std::string> rows;
  ForEachNode(dictionary, [&](const TOutlineNodePlus& node) {
    if (IsWord(node) || !node.HasChildren() || node.GetLevel() >= options.IncludeLevel) return;
    const int place = entries.IndexOf(rules.Entry(NameOf(node)));
    if (place < 0) return;
    const std::string& row = entries.GetCategory(place);
    if (entries_of[row] == 1 && count.IsKeyword(row) && WordsNamed(dictionary, {NameOf(node)}, options).empty())
      rows.push_back(row);
  });
  return rows;
}

}  // namespace quillbox::study
