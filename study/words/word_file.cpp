#include "study/words/word_file.h"

#include <unordered_set>

#include "engine/dictionary_files.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "study/words/category_tree.h"

namespace quillbox::study {

using namespace outline;

namespace {

bool IsOlderDictionary(const std::string& name) { return AnsiSameText(ExtractFileExt(name), ".SUB"); }

std::string TreeOfOlderDictionary(const std::string& text) {
  TStringList rows, tree;
  rows.SetTextStr(text);
  SubToCatLines(rows, tree);
  return tree.GetTextStr();
}

// A plain list has no levels, however its lines begin.
std::string WithoutIndents(const std::string& text) {
  std::string flat;
  ForEachLine(text,
              [&](std::string_view line) { flat.append(line.substr(line.find_first_not_of(" \t"))) += "\r\n"; });
  return flat;
}

bool IsInstalled(const std::string& name) { return ExtractFileDir(name) == JoinPath(ResourceFolder(), "Dict"); }

std::string UnusedName(const std::string& first) {
  std::string name = first;
  for (int number = 2; FileExists(name) || IsLink(name); ++number)
    name = ChangeFileExt(first, " " + IntToStr(number) + ExtractFileExt(first));
  return name;
}

// From top to bottom.
template <class Visit>
void ForEachNode(TOutlineTree& tree, const Visit& visit) {
  for (int index = 1; index <= tree.GetItemCount(); ++index) visit(*tree.GetItem(index));
}

}  // namespace

std::string DefaultExclusionList() { return ResourceFile("Dict/Default.exc"); }

std::string PathOf(const TOutlineNodePlus& node) {
  std::string path(EntryName(node.GetText()));
  for (const TOutlineNodePlus* up = node.Parent(); up && up->GetLevel() > 0; up = up->Parent())
    path = up->GetText() + "\\" + path;
  return path;
}

TOutlineNodePlus* FindPath(TOutlineTree& tree, const std::string& path) {
  for (int index = 1; index <= tree.GetItemCount(); ++index)
    if (PathOf(*tree.GetItem(index)) == path) return tree.GetItem(index);
  return nullptr;
}

WordFile::WordFile(Kind kind) : kind_(kind) { tree_.CheckChildren = true; }

// ---- The tree ----

int WordFile::Levels() {
  int levels = 1;
  ForEachNode(tree_, [&](const TOutlineNodePlus& node) { levels = std::max(levels, node.GetLevel()); });
  return levels;
}

std::string WordFile::TreeText(bool checked_only) {
  TMemoryStream stream;
  tree_.SaveToStream(stream, checked_only);
  return std::string(stream.Text());
}

std::vector<std::string> WordFile::Lines(bool checked_only) {
  std::vector<std::string> lines;
  ForEachLine(TreeText(checked_only), [&](std::string_view line) { lines.emplace_back(line); });
  return lines;
}

std::vector<std::string> WordFile::UncheckedPaths() {
  std::vector<std::string> paths;
  ForEachNode(tree_, [&](const TOutlineNodePlus& node) {
    if (!node.GetChecked()) paths.push_back(PathOf(node));
  });
  return paths;
}

void WordFile::SetUnchecked(const std::vector<std::string>& paths) {
  if (paths.empty()) return;
  const std::unordered_set<std::string> unchecked(paths.begin(), paths.end());
  // A mark goes down to all below it, which are visited afterwards.
  ForEachNode(tree_, [&](TOutlineNodePlus& node) {
    const bool checked = !unchecked.contains(PathOf(node));
    if (node.GetChecked() != checked) node.SetChecked(checked);
  });
}

// Replaces the tree; entries that it had before look as they did.
void WordFile::Show(const std::string& text) {
  const std::vector<std::string> unchecked = UncheckedPaths();
  const bool first = tree_.GetItemCount() == 0;
  std::unordered_set<std::string> expanded;
  ForEachNode(tree_, [&](const TOutlineNodePlus& node) {
    if (node.GetExpanded()) expanded.insert(PathOf(node));
  });
  TMemoryStream stream(text);
  tree_.LoadFromStream(stream);
  SetUnchecked(unchecked);
  ForEachNode(tree_, [&](TOutlineNodePlus& node) {
    if (!node.HasChildren() || !node.IsParentExpanded()) return;
    if (first ? node.GetLevel() == 1 : expanded.contains(PathOf(node))) node.Expand();
  });
}

// ---- Reading ----

void WordFile::Open(const std::string& name) {
  name_ = name;
  open_ = backed_up_ = false;
  tree_.Clear();
  Reload();
}

void WordFile::Reload() {
  open_ = false;
  if (IsMissing()) return tree_.Clear();
  try {
    Read();
    open_ = true;
  } catch (const Exception& error) {
    tree_.Clear();  // never half of it over the whole file
    throw Exception(Format("\"%s\" could not be opened: %s", {name_, error.Message()}));
  }
}

void WordFile::Read() {
  bytes_ = ReadSmallFile(name_);
  form_ = DictionaryText(bytes_);
  if (kind_ == Kind::ExclusionList)
    Show(WithoutIndents(form_.Text()));
  else
    Show(IsOlderDictionary(name_) ? TreeOfOlderDictionary(form_.Text()) : form_.Text());
  accepted_ = text_ = TreeText();
  backed_up_ = false;
}

void WordFile::Accept() { accepted_ = TreeText(); }
void WordFile::Revert() { Show(accepted_); }

bool WordFile::Edited() { return open_ && TreeText() != text_; }

bool WordFile::IsMissing() const { return name_.empty() || !FileExists(name_); }

bool WordFile::ChangedOutside() const {
  if (!open_ || IsMissing()) return false;
  try {
    return ReadSmallFile(name_) != bytes_;
  } catch (const Exception&) {
    return true;
  }
}

// ---- Writing ----

std::string WordFile::BackupName() const {
  return ChangeFileExt(name_, kind_ == Kind::Dictionary ? ".~AT" : ".~XC");
}

std::string WordFile::NameToSaveUnder() const {
  // Another study may have made its copy, and the user a tree of her own, under the first name.
  if (IsInstalled(name_)) return UnusedName(JoinPath(ProgramFolder(), RelativeTo(ResourceFolder(), name_)));
  if (kind_ == Kind::Dictionary && IsOlderDictionary(name_)) return UnusedName(ChangeFileExt(name_, ".CAT"));
  return name_;
}

void WordFile::Save() {
  const std::string name = NameToSaveUnder();
  if (name != name_) {
    ForceDirectories(ExtractFileDir(name));
  } else if (!IsMissing() && FileIsWritable(name_) && (!backed_up_ || ChangedOutside())) {
    SaveFile(BackupName(), ReadSmallFile(name_), Links::Replace);
  }
  SaveAs(name);
}

void WordFile::SaveAs(const std::string& name) {
  std::string text = TreeText();
  std::string bytes = form_.Bytes(text);
  SaveFile(name, bytes);
  name_ = name;
  text_ = std::move(text);
  bytes_ = std::move(bytes);
  backed_up_ = true;
}

void WordFile::SaveAsBackup() { SaveFile(BackupName(), form_.Bytes(TreeText()), Links::Replace); }

}  // namespace quillbox::study
