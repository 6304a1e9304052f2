#pragma once

#include <array>

#include "charting/engine/panel/axis_panel.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

enum TChartNavigateBtn { nbFirst, nbPrior, nbNext, nbLast, nbInsert, nbDelete, nbEdit, nbPost, nbCancel };
inline constexpr int kNavigatorButtonCount = 9;
using TNotifyButtonClickedEvent = std::function<void(TChartNavigateBtn)>;

class TCustomChartNavigator;

// Clicks again and again while it is held.
class TChartNavButton : public TSpeedButton {
 public:
  TChartNavButton(TCustomChartNavigator* bar, TChartNavigateBtn index);
  const TChartNavigateBtn Index;
  void Paint() override;
  void CMEnabledChanged() override;

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  void Repeat();
  void StopRepeating();
  TCustomChartNavigator& bar_;
  TTimer* repeat_timer_ = nullptr;
};

// A bar of nine buttons, all disabled at first. A descendant hides those that it has no use for, enables
// the others in EnableButtons, and acts in BtnClick before it calls the inherited one.
class TCustomChartNavigator : public TPanel {
 public:
  explicit TCustomChartNavigator(TComponent* owner);
  TChartNavButton& Button(TChartNavigateBtn index) const { return *buttons_.at(index); }
  TChartNavigateBtn FocusedButton() const { return focused_; }
  TStringList& Hints() { return hints_; }  // entry k, unless empty, replaces the hint of button k
  TNotifyButtonClickedEvent OnButtonClicked;

  virtual void EnableButtons() {}
  virtual void BtnClick(TChartNavigateBtn index);
  void InitHints();

  void SetBounds(int left, int top, int width, int height) override;
  TSize PreferredSize() override;
  TSize MinimumSize() override;
  void Loaded() override;
  void CMEnabledChanged() override;
  unsigned WantedKeys() const override { return kWantArrows; }
  void WMSetFocus(TWinControl* previous) override { Button(focused_).Invalidate(); }
  void WMKillFocus(TWinControl* next) override { Button(focused_).Invalidate(); }

 protected:
  void KeyDown(int& key, TShiftState shift) override;
  void AlignControls(TRect& rect) override { PlaceButtons(); }
  void GetChildren(const std::function<void(TComponent*)>& visit) override {}  // it makes its buttons itself

 private:
  friend class TChartNavButton;
  void CreateButtons();
  int VisibleCount() const;
  void PlaceButtons();
  void ButtonPressed(TChartNavigateBtn index);
  void FocusButton(TChartNavigateBtn index);
  std::array<TChartNavButton*, kNavigatorButtonCount> buttons_{};
  TChartNavigateBtn focused_ = nbFirst;
  TStringList hints_;
};

// Turns the pages of a chart.
class TChartPageNavigator : public TCustomChartNavigator, public IPlotEventListener {
  CHART_CLASS
  explicit TChartPageNavigator(TComponent* owner);
  ~TChartPageNavigator() override;
  TCustomAxisPanel* GetChart() const { return chart_.Get(); }
  void SetChart(TCustomAxisPanel* chart);
  void EnableButtons() override;
  void BtnClick(TChartNavigateBtn index) override;
  void PlotEvent(const TPlotEvent& event) override;

 protected:
  void BeforeDestruction() override;

 private:
  TRef<TCustomAxisPanel> chart_;
};

}  // namespace quillbox::chart
