#include "study/words/category_tree.h"

#include <algorithm>
#include <unordered_set>

#include "engine/dictionary.h"
#include "engine/text_functions.h"
#include "engine/tokenizer.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"

namespace quillbox::study {

using namespace outline;

// ---- What an entry says ----

bool IsWord(const TOutlineNodePlus& entry) { return IsWordEntry(entry.GetText(), entry.HasChildren()); }

std::string NameOf(const TOutlineNodePlus& entry) {
  return IsWord(entry) ? WordText(entry.GetText()).name : entry.GetText();
}

std::string PathOf(const TOutlineNodePlus& entry) {
  const TOutlineNodePlus* category = entry.Parent();
  return category->GetLevel() > 0 ? PathOf(*category) + "\\" + NameOf(entry) : NameOf(entry);
}

namespace {
// Categories are told apart in no letter case, as CategoryBelow finds them; words may be.
std::string KeyOfName(bool word, const std::string& name) { return word ? name + " (" : AnsiUpperCase(name); }
}  // namespace

std::string KeyOf(const TOutlineNodePlus& entry) {
  const std::string& written = entry.GetWritten();
  if (written.empty()) return KeyOfName(IsWord(entry), NameOf(entry));
  return "\t" + (IsWord(entry) ? KeyOfName(true, WordText(written).name) : written);
}

// ---- Words ----

WordText::WordText(std::string_view text) {
  const size_t mark = std::min(text.find(" ("), text.size());
  const size_t end = std::min(text.find(')', mark), text.size());
  name = text.substr(0, mark);
  if (mark < end) weight = text.substr(mark + 2, end - mark - 2);
  if (end < text.size()) rest = text.substr(end + 1);
}

void ChangeWord(TOutlineNodePlus& word, const std::optional<std::string>& name,
                const std::optional<std::string>& weight) {
  WordText text(word.GetText()), written(word.GetWritten());
  if (name) {
    text.name = *name;
    written.name = AnsiToUtf8(*name);
  }
  if (weight) text.weight = written.weight = *weight;
  word.SetText(text.Joined(), word.GetWritten().empty() ? "" : written.Joined());
}

std::string WeightText(double weight) {
  std::string number = FloatToStr(weight);
  std::replace(number.begin(), number.end(), Formats().decimal_separator, '.');
  return number;
}

std::string CleanWord(std::string_view word, const EngineOptions& options) {
  std::string clean = WordRules(options).Fold(word);
  std::erase_if(clean, [&](char c) {
    return !IsCharAlpha(c) && !IsDigit(c) && options.ValidChar2.find(c) == std::string::npos &&
           std::string_view("_*?").find(c) == std::string_view::npos;
  });
  std::replace(clean.begin(), clean.end(), '_', ' ');
  return AsPhrase(clean);  // without empty words
}

bool NothingChecked(const TOutlineNodePlus& category) {
  if (category.GetChecked()) return false;
  for (const TOutlineNodePlus* child = category.FirstChild(); child; child = child->NextSibling())
    if (!NothingChecked(*child)) return false;
  return true;
}

TOutlineNodePlus& CategoryBelow(TOutlineTree& tree, TOutlineNodePlus& parent, const std::string& name) {
  for (TOutlineNodePlus* node = parent.FirstChild(); node; node = node->NextSibling())
    if (!IsWord(*node) && AnsiUpperCase(node->GetText()) == AnsiUpperCase(name)) return *node;
  const bool checked = parent.GetLevel() == 0 || !NothingChecked(parent);
  TOutlineNodePlus& made = *tree.AddChild(parent, name);
  made.SetChecked(checked);
  return made;
}

int AddWords(TOutlineTree& tree, TOutlineNodePlus& category, std::string_view words, double weight,
             const EngineOptions& options) {
  const WordRules rules(options);
  std::unordered_set<std::string> present;
  for (const TOutlineNodePlus* node = category.FirstChild(); node; node = node->NextSibling())
    if (IsWord(*node) && node->GetWritten().empty()) present.insert(rules.Fold(NameOf(*node)));

  TStringList list;
  SplitOnBlanks(words, list);
  const bool checked = !NothingChecked(category);
  int added = 0;
  tree.BeginUpdate();
  for (int i = 0; i < list.GetCount(); ++i) {
    const std::string word = CleanWord(list.Text(i), options);
    if (word.empty() || !present.insert(word).second) continue;
    tree.AddChild(category, word + " (" + WeightText(weight) + ")")->SetChecked(checked);
    ++added;
  }
  tree.EndUpdate();
  return added;
}

bool HasNamesake(const TOutlineNodePlus& entry, const TOutlineNodePlus& parent) {
  const std::string key = KeyOf(entry);
  for (const TOutlineNodePlus* other = parent.FirstChild(); other; other = other->NextSibling())
    if (other != &entry && KeyOf(*other) == key) return true;
  return false;
}

bool HasNamesake(const TOutlineNodePlus& entry, const std::string& name) {
  const std::string key = KeyOfName(IsWord(entry), name);
  for (const TOutlineNodePlus* other = entry.Parent()->FirstChild(); other; other = other->NextSibling())
    if (other != &entry && KeyOf(*other) == key) return true;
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
