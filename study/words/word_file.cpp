#include "study/words/word_file.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "engine/dictionary.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/links.h"
#include "platform/base/numbers.h"
#include "platform/base/shared_save.h"
#include "study/data/data_file.h"
#include "study/words/category_tree.h"

namespace quillbox::study {

using namespace outline;

namespace {

bool IsOlderDictionary(const std::string& name) { return AnsiSameText(ExtractFileExt(name), ".SUB"); }

std::string BackupExtension(WordFile::Kind kind) { return kind == WordFile::Kind::Dictionary ? ".~AT" : ".~XC"; }

// A category tree, whose lines begin with a tab for each level below the first.
void CheckLevels(std::string_view text) {
  constexpr size_t kMostLevels = 100;  // no real one has as many, and each word costs time for every level
  std::string above;
  size_t top = 0, level = 0;
  ForEachLine(text, [&](std::string_view line) {
    const size_t indent = line.find_first_not_of(" \t");
    const std::string entry(line.substr(indent));
    if (above.empty()) top = std::min<size_t>(indent, 1);
    if (indent > level + 1 || indent < top)
      throw Exception(Format(
          "\"%s\" does not follow from the line above, \"%s\". Categories stand at the beginning of a line, and "
          "what belongs to them below, with one tab more (no blanks).",
          {entry, above}));
    if (indent >= kMostLevels)
      throw Exception(Format("\"%s\" stands more than %d levels deep.", {entry, kMostLevels}));
    level = indent;
    above = entry;
  });
}

// A list that is edited is written without levels, and a dictionary would lose its categories.
bool IsDictionary(std::string_view text) {
  bool found = false;
  ForEachLine(text, [&](std::string_view line) {
    found |= line.starts_with('\t') && ReadWeight(WordText(line).weight).has_value();
  });
  return found;
}

bool HoldsWords(std::string_view bytes) { return bytes.find_first_not_of(" \t\r\n") != bytes.npos; }

void SaveBeside(const std::string& words, const std::string& name, const std::string& bytes) {
  SharedSave(name, words, [&] { SaveFile(name, bytes); });
}

std::string Numbered(const std::string& path, int number) { return path + " (" + IntToStr(number) + ")"; }

// Stands for all that is or will be in a category.
std::string AllIn(const TOutlineNodePlus& category) { return PathOf(category) + "\\"; }

}  // namespace

// An install may have the user's folder for its own, and must not replace what she has added to the list.
std::string DefaultExclusionList() {
  const std::string own = JoinPath(ProgramFolder(), "Dict/Default.exc");
  const std::string installed = JoinPath(ResourceFolder(), "Lists/Default.exc");
  return FileExists(installed) && !FileExists(own) ? installed : own;
}

WordFile::WordFile(Kind kind) : kind_(kind) { tree_.CheckChildren = true; }

std::string WordFile::BackupName() const { return ChangeFileExt(NameBehindLinks(name_), BackupExtension(kind_)); }

bool WordFile::IsBackup() const { return AnsiSameText(ExtractFileExt(name_), BackupExtension(kind_)); }

// ---- The tree ----

int WordFile::Levels() { return std::max(LowestLevel(tree_.Root()), 1); }

// A branch of which nothing is left is no word, whatever its name looks like. One that is unticked goes as
// well, as its own name would count for the category above it.
std::vector<std::string> WordFile::Lines(bool checked_only) {
  std::vector<std::string> lines;
  int below = 0;  // the level of the line that follows
  for (int index = tree_.GetItemCount(); index > 0; --index) {
    const TOutlineNodePlus& node = *tree_.GetItem(index);
    const bool looks_like_word = node.GetText().find(" (") != std::string::npos;
    const bool counts = node.GetChecked() && (!looks_like_word || IsWord(node));
    if (checked_only && below <= node.GetLevel() && !counts) continue;
    below = node.GetLevel();
    lines.push_back(std::string(below - 1, '\t') + node.GetText());
  }
  std::reverse(lines.begin(), lines.end());
  return lines;
}

// Entries that read the same are numbered: "ANIMALS\DOG (2)".
std::vector<std::string> WordFile::UncheckedPaths() {
  std::unordered_map<std::string, int> namesakes, seen;
  ForEachNode(tree_, [&](const TOutlineNodePlus& node) {
    if (!node.GetChecked()) namesakes[PathOf(node)] = 0;
  });
  std::vector<std::string> paths;
  if (namesakes.empty()) return paths;
  ForEachNode(tree_, [&](const TOutlineNodePlus& node) {
    if (const auto found = namesakes.find(PathOf(node)); found != namesakes.end()) ++found->second;
  });
  ForEachNode(tree_, [&](const TOutlineNodePlus& node) {
    const std::string path = PathOf(node);
    const int number = ++seen[path];
    if (node.GetChecked()) return;
    const bool alone = namesakes[path] == 1;
    paths.push_back(alone ? path : Numbered(path, number));
    if (alone && !IsWord(node) && NothingChecked(node)) paths.push_back(AllIn(node));
  });
  return paths;
}

void WordFile::SetUnchecked(const std::vector<std::string>& paths) {
  if (paths.empty()) return;
  const std::unordered_set<std::string> unchecked(paths.begin(), paths.end());
  std::unordered_map<std::string, int> seen;
  // A mark goes down to all below it, which are visited afterwards.
  ForEachNode(tree_, [&](TOutlineNodePlus& node) {
    const std::string path = PathOf(node);
    const bool checked = !unchecked.contains(path) && !unchecked.contains(Numbered(path, ++seen[path]));
    if (node.GetChecked() != checked) node.SetChecked(checked);
  });
  // Others may have added words to a category of which nothing counts.
  ForEachNode(tree_, [&](TOutlineNodePlus& node) {
    if (node.GetChecked() && node.GetLevel() > 1 && unchecked.contains(AllIn(*node.Parent())))
      node.SetChecked(false);
  });
}

// ---- Reading ----

void WordFile::Close(const std::string& name) {
  name_ = name;
  const bool installed = ExtractFileDir(name) == JoinPath(ResourceFolder(), "Lists");
  copy_to_ = installed ? JoinPath(ProgramFolder(), "Dict") : "";
  open_ = lost_ = backed_up_ = false;
  tree_.Clear();
}

void WordFile::Open(const std::string& name) {
  Close(name);
  if (IsMissing()) return;
  try {
    Reload();
  } catch (...) {
    open_ = lost_ = false;
    tree_.Clear();  // never half of it over the whole file
    throw;
  }
}

void WordFile::Reload() {
  lost_ = open_;
  if (IsMissing()) throw Exception(Format("\"%s\" is no longer there.", {name_}));
  try {
    Read();
  } catch (const Exception& error) {
    throw Exception(Format("\"%s\" could not be opened: %s", {name_, error.Message()}));
  }
  open_ = true;
  lost_ = false;
}

std::string WordFile::Create(const std::string& name) {
  RefuseOlderForm(name);
  const std::string kept = KeepReplaced(name);
  SaveFile(name, "");
  return kept;
}

std::string WordFile::KeepReplaced(const std::string& name) const {
  const std::string replaced = FileExists(name) && !IsLink(name) ? ReadSmallFile(name) : "";
  const std::string kept = HoldsWords(replaced) ? NameToKeep(name) : "";
  if (!kept.empty()) SaveBeside(name, kept, replaced);
  return kept;
}

// Entries that the tree has already stay the same nodes.
void WordFile::Read() {
  using Layout = DictionaryText::Layout;
  std::string bytes = ReadSmallFile(name_);
  if (kind_ == Kind::ExclusionList && (IsOlderDictionary(name_) || IsDictionary(bytes)))
    throw Exception("It is a categorization dictionary, and no exclusion list. Open it beside \"Categorization\".");
  const Layout list = name_ == DefaultExclusionList() ? Layout::ListForAll : Layout::List;
  DictionaryText form(bytes, kind_ == Kind::ExclusionList ? list
                             : IsOlderDictionary(name_)   ? Layout::OlderDictionary
                                                          : Layout::Tree);
  if (kind_ == Kind::Dictionary && !IsOlderDictionary(name_)) CheckLevels(form.Text());
  TOutlineTree read;  // whatever is wrong with the file shows before the tree changes
  form.Load(read);
  const bool first = tree_.GetItemCount() == 0;
  std::vector<EntryRef> unchecked;  // categories: what is new in them does not count either
  ForEachNode(tree_, [&](TOutlineNodePlus& node) {
    if (!IsWord(node) && NothingChecked(node)) unchecked.emplace_back(&node);
  });
  tree_.Follow(read, KeyOf);
  for (const EntryRef& category : unchecked)
    if (category && !NothingChecked(*category)) category->SetChecked(false);
  for (TOutlineNodePlus* node = tree_.Root().FirstChild(); first && node; node = node->NextSibling())
    if (node->HasChildren()) node->Expand();
  form_ = std::move(form);
  bytes_ = std::move(bytes);
  saved_ = form_.Bytes(tree_);
  backed_up_ = false;
}

bool WordFile::Edited() { return open_ && form_.Bytes(tree_) != saved_; }

bool WordFile::IsMissing() const { return name_.empty() || !FileExists(name_); }

bool WordFile::ChangedOutside() const {
  if (!open_ || IsMissing()) return false;
  try {
    return ReadSmallFile(name_) != bytes_;
  } catch (const Exception&) {
    return true;
  }
}

bool WordFile::IsOnlyCopy() const {
  return open_ && tree_.LastNode() && (IsMissing() || (lost_ && ChangedOutside()));
}

// ---- Writing ----

std::string WordFile::NameToSaveUnder() const {
  std::string name = StaysAsItIs() ? JoinPath(copy_to_, ExtractFileName(name_)) : name_;
  const bool dictionary = kind_ == Kind::Dictionary;
  if ((dictionary && IsOlderDictionary(name_)) || IsBackup())
    name = ChangeFileExt(name, dictionary ? ".CAT" : ".EXC");
  // Another study may have made its copy, and the user a tree of her own, under the first name.
  return name == name_ ? name : UnusedName(name);
}

bool WordFile::WouldReplaceChanges() const { return ChangedOutside() && NameToSaveUnder() == name_; }

void WordFile::RefuseOlderForm(const std::string& name) const {
  if (kind_ == Kind::Dictionary && IsOlderDictionary(name))
    throw Exception("Older dictionaries (.SUB) can only be opened. Choose a name that ends in .CAT.");
}

void WordFile::Save() {
  const std::string name = NameToSaveUnder();
  if (name != name_)
    ForceDirectories(ExtractFileDir(name));
  else if (!backed_up_ && FileIsWritable(name_))
    BackUp();
  Write(name);
}

std::string WordFile::SaveAs(const std::string& name) {
  RefuseOlderForm(name);
  std::string kept;
  if (SameFile(name, name_)) {
    Save();
  } else {
    kept = KeepReplaced(name);
    Write(name);
  }
  return kept;
}

// The open file is written wherever it really lies, as it was read there.
void WordFile::Write(const std::string& name) {
  std::string bytes = form_.Bytes(tree_);
  SaveFile(name, bytes, name == name_ ? Links::Follow : Links::Replace);
  name_ = name;
  copy_to_.clear();
  bytes_ = saved_ = std::move(bytes);
  backed_up_ = true;
  lost_ = false;
}

void WordFile::BackUp() const {
  if (!FileExists(name_)) return;
  if (const std::string bytes = ReadSmallFile(name_); HoldsWords(bytes)) SaveBeside(name_, BackupName(), bytes);
}

// No private words for whoever has only a link to them.
std::string WordFile::NameToKeep() const { return NameToKeep(NameBehindLinks(name_)); }

std::string WordFile::NameToKeep(const std::string& name) const {
  return UnusedName(ChangeFileExt(name, " kept" + ExtractFileExt(name)));
}

void WordFile::KeepOwnVersion(const std::string& name) {
  std::string bytes = form_.Bytes(tree_);
  SaveBeside(name_, name, bytes);
  saved_ = std::move(bytes);  // there
}
void WordFile::KeepOtherVersion(const std::string& name) const { SaveBeside(name_, name, ReadSmallFile(name_)); }

}  // namespace quillbox::study
