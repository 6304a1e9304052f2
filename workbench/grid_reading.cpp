#include "workbench/grid_reading.h"

#include "platform/ui/forms.h"

namespace quillbox::workbench {
namespace {

struct WorkStopped {};

// Stands between a grid and whoever reads its cells.
class CellWatch {
 public:
  CellWatch(TAdvStringGrid& grid, TProgress& progress)
      : grid_(grid),
        progress_(progress),
        texts_(grid.OnGetDisplText),
        file_progress_(grid.OnFileProgress),
        enabled_(grid.GetEnabled()) {
    grid_.SetEnabled(false);
    grid_.OnGetDisplText = [this](TObject* sender, int col, int row, std::string& text) {
      if (texts_) texts_(sender, col, row, text);
      if (!reporting_) Report(row);
    };
    // A workbook is still being packed when all cells have been read.
    grid_.OnFileProgress = [this](TObject*, int percent) {
      if (percent < 100 || reporting_) return;
      percent_ = 0;
      Report(grid_.GetRowCount());
    };
  }
  ~CellWatch() {
    grid_.OnGetDisplText = texts_;
    grid_.OnFileProgress = file_progress_;
    grid_.SetEnabled(enabled_);
  }
  CellWatch(const CellWatch&) = delete;
  CellWatch& operator=(const CellWatch&) = delete;

 private:
  void Report(int row) {
    reporting_ = true;  // the windows live, and may look at the grid
    const int percent = static_cast<int>(100.0 * row / grid_.GetRowCount());
    if (percent != std::exchange(percent_, percent)) progress_.Percent(std::max(percent, 1));
    const bool stopped = progress_.Stopped();
    reporting_ = false;
    if (stopped) throw WorkStopped{};
  }

  TAdvStringGrid& grid_;
  TProgress& progress_;
  const TEvent<int, int, std::string&> texts_;
  const TEvent<int> file_progress_;
  const bool enabled_;
  bool reporting_ = false;
  int percent_ = 0;
};

}  // namespace

bool ReadGridWithProgress(TAdvStringGrid& grid, TProgress& progress, const std::function<void()>& work) {
  const CellWatch watch(grid, progress);
  try {
    work();
    return true;
  } catch (const WorkStopped&) {
    return false;
  }
}

}  // namespace quillbox::workbench
