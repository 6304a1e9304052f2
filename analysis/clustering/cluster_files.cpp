#include "analysis/clustering/cluster_files.h"

#include <functional>
#include <unordered_map>

#include "engine/result_rows.h"
#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox::clustering {

namespace {

constexpr const char* kLineEnd = "\r\n";

std::string NumberText(double value) { return value == 0 ? "0" : value == 1 ? "1" : FloatToStr(value); }

std::string Joined(const std::vector<std::string>& lines) {
  std::string text;
  for (const std::string& line : lines) text += line + kLineEnd;
  return text;
}

std::string CountAndLabels(const std::vector<std::string>& labels) {
  return IntToStr(static_cast<std::int64_t>(labels.size())) + kLineEnd + Joined(labels);
}

// `line` gives the line of a pair; with `all` every ordered pair has one, else each i < j.
void WritePairs(TStream& stream, const Similarities& items, bool all, TProgress& progress,
                const std::function<std::string(int i, int j)>& line) {
  stream.WriteText(CountAndLabels(items.labels));
  for (int i = 0; i < items.ItemCount(); ++i) {
    if (progress.Stopped()) throw EAbort();
    std::string row;
    for (int j = all ? 0 : i + 1; j < items.ItemCount(); ++j) row.append(line(i, j)).append(kLineEnd);
    stream.WriteText(row);
  }
}

std::string TreeText(const Clustering& clustering) {
  std::vector<std::string> leaves;
  for (const int item : clustering.tree.leaf_order) leaves.push_back(clustering.items.labels[item]);
  std::string text = CountAndLabels(leaves);
  for (const Merge& merge : clustering.tree.merges)
    text += IntToStr(merge.left + 1) + ' ' + IntToStr(merge.right + 1) + kLineEnd;
  return text;
}

void WriteIfPossible(const std::string& name, bool wanted, const std::function<void(TStream&)>& write) {
  DeleteFile(name);
  if (!wanted) return;
  try {
    SaveFile(name, write);
  } catch (const Exception&) {
    // A by-product: the analysis is whole without it.
  }
}

}  // namespace

void WriteClusterFiles(const Clustering& clustering, TProgress& progress) {
  const Similarities& items = clustering.items;
  const bool with_pairs = items.ItemCount() <= kMostItemsInPairFiles;
  WriteIfPossible(JoinPath(TempFolder(), "CROSS.DAT"), with_pairs, [&](TStream& stream) {
    WritePairs(stream, items, true, progress,
               [&](int i, int j) { return NumberText(items.Count(i, j)) + '\t' + NumberText(items.Exact(i, j)); });
  });
  WriteIfPossible(JoinPath(ProgramFolder(), "DATA.MAP"), with_pairs, [&](TStream& stream) {
    WritePairs(stream, items, false, progress,
               [&](int i, int j) { return NumberText(1.0 - items.values.Get(i, j)); });
  });
  WriteIfPossible(JoinPath(TempFolder(), "QUILLBOX.CL3"), true,
                  [&](TStream& stream) { stream.WriteText(MergeListing(clustering)); });
  WriteIfPossible(JoinPath(ProgramFolder(), "DATA.CLU"), true,
                  [&](TStream& stream) { stream.WriteText(TreeText(clustering)); });
}

std::optional<std::string> ForeignListing(bool agglomeration_order) {
  const std::string name = JoinPath(TempFolder(), agglomeration_order ? "QUILLBOX.CL1" : "QUILLBOX.CL2");
  if (!FileExists(name)) return std::nullopt;
  TStringList listing;
  listing.SetTextStr(OemToAnsi(ReadFile(name)));
  return listing.GetTextStr();
}

std::string MergeListing(const Clustering& clustering) {
  return Joined(MergeLines(clustering.tree, clustering.items.labels));
}

std::string ClustersAsDictionary(const Clustering& clustering, int cluster_count, const TS_StringList& entries,
                                 bool names_are_words) {
  const auto line = [](const std::string& word, double weight) {
    return "\t\t" + word + " (" + FloatToStr(weight) + ")" + kLineEnd;
  };
  std::unordered_map<std::string, std::string> words_of;  // a category's lines
  for (int e = 0; e < entries.GetCount(); ++e) {
    std::string& words = words_of[entries.GetCategory(e)];
    if (entries.Text(e).find(' ') ==
        std::string::npos)  // names of categories stand among the entries, and this one is no word
      words += line(entries.Text(e), entries.GetValue(e, kEntryWeight));
  }
  if (names_are_words)
    for (auto& [name, words] : words_of)
      if (entries.IndexOf(name) < 0 && name.find(' ') == std::string::npos) words += line(name, 1);

  const ResultRows rows(entries);
  const std::vector<int> numbers = ClusterNumbers(clustering.tree, cluster_count);
  std::vector<std::string> clusters(cluster_count);
  for (int item = 0; item < clustering.items.ItemCount(); ++item) {
    const ResultRow row = rows(clustering.items.labels[item]);
    clusters[numbers[item] - 1] +=
        '\t' + row.name + (row.is_category ? kLineEnd + words_of.at(row.name) : std::string(" (1)") + kLineEnd);
  }
  std::string text;
  for (int c = 0; c < cluster_count; ++c) text += "CLUSTER" + IntToStr(c + 1) + kLineEnd + clusters[c];
  return text;
}

std::string_view GetTabColumn(std::string_view line, int n) {
  for (; n > 0; --n) line.remove_prefix(line.find('\t') + 1);  // nothing when no TAB is left
  return line.substr(0, line.find('\t'));
}

}  // namespace quillbox::clustering
