// 5,000 keywords in 30,000 short cases, of which most pairs never meet: similarities and
// tree beside summing a full matrix once, the memory of the run, and painting the tree.
#include <sys/resource.h>

#include <cmath>
#include <numeric>
#include <utility>

#include "analysis/clustering/average_linkage.h"
#include "analysis/clustering/cluster_run.h"
#include "analysis_windows/tree/dendrogram_drawing.h"
#include "benchmark/bench.h"
#include "platform/base/numbers.h"
#include "platform/ui/forms.h"
#include "platform/ui/pictures.h"

namespace quillbox::clustering {
namespace {

constexpr int kKeywords = 5000, kCases = 30000, kKeywordsOfCase = 20;
constexpr std::size_t kMatrixCells = std::size_t{kKeywords} * kKeywords;

// The frequency of a word falls with its rank, as in real texts.
void Fill(RecordStore& store, TS_StringList& keywords) {
  RandomGenerator random(1);
  store.Start(1, 0, false);
  for (int i = 0; i < kKeywords; ++i) {
    const std::string word = "W" + IntToStr(random.Next(1000)) + "_" + IntToStr(i);
    store.Words().Add(word);
    keywords.AddWithWeight(word, 0, 0);
  }
  std::vector<int> last_case(kKeywords, -1);
  for (int c = 0; c < kCases; ++c) {
    store.AddCase(c + 1, {});
    for (int added = 0; added < kKeywordsOfCase;) {
      const int word = added == 0 ? c % kKeywords : static_cast<int>(std::pow(kKeywords, random.Next())) - 1;
      if (std::exchange(last_case[word], c) == c) continue;
      store.Add(static_cast<RecordStore::WordId>(word), 1, 1);
      keywords.AccumulateAt(word, c + 1, 1);
      ++added;
    }
    store.EndText(kKeywordsOfCase);
  }
}

double PeakBytes() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return 1024.0 * static_cast<double>(usage.ru_maxrss);
}

void MeasurePainting(bench::Group& group, const Clustering& clustering) {
  Dendrogram dendrogram;
  dendrogram.tree = clustering.tree;
  dendrogram.labels = clustering.items.labels;
  dendrogram.cluster_count = DefaultClusterCount(clustering.tree);
  dendrogram.cluster_numbers = ClusterNumbers(clustering.tree, dendrogram.cluster_count);
  TBitmap screen(1000, 700);
  const DendrogramLayout layout(dendrogram, screen.GetWidth());
  const auto paint = [&](int top) {
    const TRect part = TRect::Sized(0, top, screen.GetWidth(), screen.GetHeight());
    screen.Canvas().SetOrigin(0, -top);
    screen.Canvas().Brush().SetColor(clWhite);  // as the view does
    for (int time = 0; time < 300; ++time) {    // one takes a fifth of a millisecond
      screen.Canvas().FillRect(part);
      DrawDendrogramTree(screen.Canvas(), dendrogram, layout, part);
    }
  };
  // The very first screen has few brackets, and the foot below the rows is no part of the comparison.
  const int last_screen = dendrogram.tree.ItemCount() * layout.row_height - screen.GetHeight();
  group.Ratio(
      "paint the last screen of rows / one near the top", 1.5, [&] { paint(last_screen / 20); },
      [&] { paint(last_screen); });
}

int Run() {
  RecordStore store;
  TS_StringList keywords;
  Fill(store, keywords);
  TProgress progress;
  bench::Group group("clustering");

  const double before = PeakBytes();
  const Clustering clustering = *RunWordClustering(store, keywords, {}, progress);
  group.Value("memory of the run, in full matrices", (PeakBytes() - before) / (kMatrixCells * sizeof(float)), 3);

  const std::vector<float> matrix(kMatrixCells, 0.001f);
  const auto sum = [&] { bench::Keep(std::accumulate(matrix.begin(), matrix.end(), 0.0f)); };
  group.Ratio("Jaccard matrix / summing a matrix", 8, sum,
              [&] { bench::Keep(KeywordSimilarities(store, keywords, {}, progress)->ItemCount()); });
  group.Ratio("average linkage / summing a matrix", 20, sum,
              [&] { bench::Keep(AverageLinkage(clustering.items.values, progress)->ItemCount()); });
  MeasurePainting(group, clustering);
  return group.Finish();
}

}  // namespace
}  // namespace quillbox::clustering

int main(int argc, char** argv) {
  const quillbox::TApplication application(argc, argv);
  return quillbox::clustering::Run();
}
