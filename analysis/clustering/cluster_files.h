#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "analysis/clustering/cluster_run.h"

namespace quillbox::clustering {

// Above this the two files with a line for every pair are not written.
inline constexpr int kMostItemsInPairFiles = 1000;

// Leaves the run for other programs: CROSS.DAT and QUILLBOX.CL3 in the temporary folder,
// DATA.MAP and DATA.CLU in the program folder. The windows never read them, so a file that
// cannot be written is passed over; no file of an earlier run stays beside those of this one.
void WriteClusterFiles(const Clustering& clustering, TProgress& progress);

// What another program left in the temporary folder for the host's results, in place of the
// merges: QUILLBOX.CL1 for the agglomeration order, else QUILLBOX.CL2.
std::optional<std::string> ForeignListing(bool agglomeration_order);
std::string MergeListing(const Clustering& clustering);  // the text of QUILLBOX.CL3

// A category dictionary with one category for each cluster. An item that is a category of
// `entries` (words with weight and category) keeps its words, and its name when that counts for it as well.
std::string ClustersAsDictionary(const Clustering& clustering, int cluster_count, const TS_StringList& entries,
                                 bool names_are_words);

// Column n (from 0) of a line with TABs; the last one when there are fewer.
std::string_view GetTabColumn(std::string_view line, int n);

}  // namespace quillbox::clustering
