#include "study/words/category_tree.h"

#include <algorithm>
#include <unordered_set>

#include "engine/text_functions.h"
#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"

namespace quillbox::study {

using namespace outline;

std::string EntryWeight(std::string_view text) {
  if (!IsWordEntry(text)) return {};
  text.remove_prefix(EntryName(text).size() + 2);
  return std::string(text.substr(0, text.find(')')));
}

std::string WordEntry(std::string_view word, double weight) {
  std::string number = FloatToStr(weight);
  std::replace(number.begin(), number.end(), Formats().decimal_separator, '.');
  return std::string(word) + " (" + number + ")";
}

std::string CleanWord(std::string_view word, const EngineOptions& options) {
  std::string clean = WordRules(options).Fold(word);
  std::erase_if(clean, [&](char c) {
    return !IsCharAlpha(c) && !IsDigit(c) && options.ValidChar2.find(c) == std::string::npos &&
           std::string_view("_*?").find(c) == std::string_view::npos;
  });
  return clean;
}

TOutlineNodePlus& CategoryBelow(TOutlineTree& tree, TOutlineNodePlus& parent, const std::string& name) {
  for (TOutlineNodePlus* node = parent.FirstChild(); node; node = node->NextSibling())
    if (AnsiUpperCase(node->GetText()) == AnsiUpperCase(name)) return *node;
  return *tree.AddChild(parent, name);
}

int AddWords(TOutlineTree& tree, TOutlineNodePlus& category, std::string_view words, double weight,
             const EngineOptions& options) {
  const WordRules rules(options);
  std::unordered_set<std::string> present;
  for (const TOutlineNodePlus* node = category.FirstChild(); node; node = node->NextSibling())
    if (IsWordEntry(node->GetText())) present.insert(rules.Fold(EntryName(node->GetText())));

  TStringList list;
  SplitOnBlanks(words, list);
  int added = 0;
  tree.BeginUpdate();
  for (int i = 0; i < list.GetCount(); ++i) {
    const std::string word = CleanWord(list.Text(i), options);
    if (word.empty() || !present.insert(word).second) continue;
    tree.AddChild(category, WordEntry(word, weight));
    ++added;
  }
  tree.EndUpdate();
  return added;
}

std::vector<TOutlineNodePlus*> FindEntries(TOutlineTree& tree, const std::vector<std::string>& names,
                                           const EngineOptions& options) {
  const WordRules rules(options);
  std::unordered_set<std::string> wanted;
  for (const std::string& name : names) wanted.insert(rules.Fold(name));

  std::vector<TOutlineNodePlus*> found;
  const auto search = [&](const auto& self, TOutlineNodePlus& parent, const std::string& path) -> void {
    for (TOutlineNodePlus* node = parent.FirstChild(); node; node = node->NextSibling()) {
      const std::string name = rules.Fold(EntryName(node->GetText()));
      const std::string full = path.empty() ? name : path + "/" + name;
      if (wanted.contains(name) || wanted.contains(full))
        found.push_back(node);
      else
        self(self, *node, full);
    }
  };
  search(search, tree.Root(), {});
  return found;
}

// Categories are told apart in no letter case, as CategoryBelow finds them; words may be.
bool HasNamesake(const TOutlineNodePlus& node, std::string_view text) {
  const auto name = [](std::string_view entry) {
    return IsWordEntry(entry) ? std::string(EntryName(entry)) + " (" : AnsiUpperCase(entry);
  };
  const std::string own = name(text);
  for (const TOutlineNodePlus* other = node.Parent()->FirstChild(); other; other = other->NextSibling())
    if (other != &node && name(other->GetText()) == own) return true;
  return false;
}

int LowestLevel(const TOutlineNodePlus& node) {
  int lowest = node.GetLevel();
  for (const TOutlineNodePlus* child = node.FirstChild(); child; child = child->NextSibling())
    lowest = std::max(lowest, LowestLevel(*child));
  return lowest;
}

int EntriesBelow(const TOutlineNodePlus& node) {
  int count = node.ChildCount();
  for (const TOutlineNodePlus* child = node.FirstChild(); child; child = child->NextSibling())
    count += EntriesBelow(*child);
  return count;
}

}  // namespace quillbox::study
