#include "charting/editors/common/navigator.h"

#include "charting/editors/common/translate.h"
#include "platform/base/reference_property.h"

namespace quillbox::chart {
namespace {

constexpr int kFirstWidth = 241;  // less what the buttons cannot share evenly
constexpr TSize kLeastButton{20, 18};
constexpr int kFirstPause = 400, kRepeatPause = 100;  // milliseconds
constexpr const char* kHints[kNavigatorButtonCount] = {"First",  "Prior", "Next", "Last",  "Insert",
                                                       "Delete", "Edit",  "Post", "Cancel"};

TBitmap GlyphOf(TChartNavigateBtn button) {
  constexpr int kSize = 14;
  static constexpr const char* kNames[] = {"add", "remove", "edit", "check", "close"};
  if (button >= nbInsert) return NamedGlyph(kNames[button - nbInsert], kSize);
  TBitmap glyph(kSize, kSize);
  glyph.Fill(clNone);
  const bool to_the_end = button == nbFirst || button == nbLast;
  const double way = button >= nbNext ? 1 : -1, middle = kSize / 2.0, tip = middle + way * (to_the_end ? 2 : 3);
  Painter painter(glyph.Canvas());
  painter.Polygon(
      std::array{Point(tip, middle), Point(tip - way * 6, middle - 5), Point(tip - way * 6, middle + 5)}, clBtnText,
      {});
  if (to_the_end) painter.Rectangle(Rect::Between({tip, middle - 5}, {tip + way * 2, middle + 5}), clBtnText, {});
  return glyph;
}

}  // namespace

TChartNavButton::TChartNavButton(TCustomChartNavigator* bar, TChartNavigateBtn index)
    : TSpeedButton(bar), Index(index), bar_(*bar) {
  SetGlyph(GlyphOf(index));
  OnClick = [this](TObject*) { bar_.BtnClick(Index); };
}

void TChartNavButton::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  TSpeedButton::MouseDown(button, shift, x, y);
  bar_.ButtonPressed(Index);
  if (!repeat_timer_) {
    repeat_timer_ = new TTimer(this);
    repeat_timer_->OnTimer = [this](TObject*) { Repeat(); };
  }
  repeat_timer_->SetInterval(kFirstPause);
  repeat_timer_->SetEnabled(true);
}

void TChartNavButton::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  StopRepeating();
  TSpeedButton::MouseUp(button, shift, x, y);
}

void TChartNavButton::StopRepeating() {
  if (repeat_timer_) repeat_timer_->SetEnabled(false);
}

// A button that is disabled while it is held never hears of the release.
void TChartNavButton::CMEnabledChanged() {
  if (!GetEnabled()) {
    StopRepeating();
    pressed_ = false;
  }
  TSpeedButton::CMEnabledChanged();
}

void TChartNavButton::Repeat() {
  repeat_timer_->SetInterval(kRepeatPause);
  try {
    if (pressed_ && GetMouseCapture()) Click();
  } catch (...) {
    StopRepeating();
    throw;
  }
}

void TChartNavButton::Paint() {
  TSpeedButton::Paint();
  if (bar_.Focused() && bar_.FocusedButton() == Index)
    Canvas().DrawFocusRect(ClientRect().Inflated(-3, -3).Offset(pressed_, pressed_));
}

TCustomChartNavigator::TCustomChartNavigator(TComponent* owner) : TPanel(owner) {
  hints_.OnChange = [this](TObject*) { InitHints(); };
  CreateButtons();
  InitHints();
  TCustomChartNavigator::SetBounds(0, 0, kFirstWidth, 25);
}

void TCustomChartNavigator::CreateButtons() {
  for (int i = 0; i < kNavigatorButtonCount; ++i) {
    auto* button = new TChartNavButton(this, static_cast<TChartNavigateBtn>(i));
    button->SetEnabled(false);
    button->SetBounds(kLeastButton.cx * i, 0, kLeastButton.cx, kLeastButton.cy);
    button->SetParent(this);
    buttons_[i] = button;
  }
}

void TCustomChartNavigator::InitHints() {
  for (int i = 0; i < kNavigatorButtonCount; ++i)
    buttons_[i]->SetHint(i < hints_.GetCount() && !hints_[i].empty() ? hints_[i] : Translated(kHints[i]));
}

void TCustomChartNavigator::BtnClick(TChartNavigateBtn index) {
  EnableButtons();
  if (OnButtonClicked) OnButtonClicked(index);
}

void TCustomChartNavigator::Loaded() {
  TPanel::Loaded();
  SetBounds(GetLeft(), GetTop(), GetWidth(), GetHeight());
  InitHints();
  EnableButtons();
}

void TCustomChartNavigator::CMEnabledChanged() {
  TPanel::CMEnabledChanged();
  if (!Loading()) EnableButtons();
}

int TCustomChartNavigator::VisibleCount() const {
  const auto shown = [](const TChartNavButton* button) { return button && button->GetVisible(); };
  return std::max(1, static_cast<int>(std::count_if(buttons_.begin(), buttons_.end(), shown)));
}

TSize TCustomChartNavigator::PreferredSize() { return {VisibleCount() * 26, 25}; }
TSize TCustomChartNavigator::MinimumSize() { return {VisibleCount() * kLeastButton.cx, kLeastButton.cy}; }

void TCustomChartNavigator::SetBounds(int left, int top, int width, int height) {
  if (!Loading()) {
    width = std::max(width, VisibleCount() * kLeastButton.cx);
    height = std::max(height, kLeastButton.cy);
    if (GetAlign() == alNone) width -= width % VisibleCount();
  }
  TPanel::SetBounds(left, top, width, height);
  PlaceButtons();
}

// The pixels that are left over are spread evenly, one to a button.
void TCustomChartNavigator::PlaceButtons() {
  if (Loading() || BeingDestroyed() || !buttons_.back()) return;
  const int count = VisibleCount();
  const int width = std::max(GetWidth() / count, kLeastButton.cx), spare = std::max(0, GetWidth() - width * count);
  const int height = GetHeight() - (GetBorderStyle() == bsSingle ? 4 : 0);
  int balance = count / 2, left = 0;
  for (TChartNavButton* button : buttons_) {
    if (!button->GetVisible()) {
      button->SetBounds(GetWidth() + 1, 0, width, GetHeight());
      continue;
    }
    balance -= spare;
    const int extra = balance < 0 ? 1 : 0;
    balance += extra * count;
    button->SetBounds(left, 0, width + extra, height);
    left += width + extra;
  }
}

void TCustomChartNavigator::FocusButton(TChartNavigateBtn index) {
  Button(std::exchange(focused_, index)).Invalidate();
  Button(index).Invalidate();
}

void TCustomChartNavigator::ButtonPressed(TChartNavigateBtn index) {
  FocusButton(index);
  if (GetTabStop() && !Focused()) FocusIfPossible();
}

void TCustomChartNavigator::KeyDown(int& key, TShiftState shift) {
  TPanel::KeyDown(key, shift);
  if (key == vkSpace && Button(focused_).GetEnabled()) return Button(focused_).Click();
  if (key != vkLeft && key != vkRight) return;
  const int step = key == vkLeft ? -1 : 1, end = key == vkLeft ? nbFirst : nbCancel;
  int next = focused_;
  while (next != end && (next == focused_ || !buttons_[next]->GetVisible())) next += step;
  FocusButton(static_cast<TChartNavigateBtn>(next));
}

const ClassInfo& TChartPageNavigator::Info() {
  static const ClassInfo info = ClassTable<TChartPageNavigator>("TChartPageNavigator", TPanel::Info())
                                    .Add(Reference<TChartPageNavigator, TCustomAxisPanel>(
                                        "Chart", &TChartPageNavigator::GetChart, &TChartPageNavigator::SetChart));
  return info;
}

TChartPageNavigator::TChartPageNavigator(TComponent* owner) : TCustomChartNavigator(owner) {
  for (int i = nbInsert; i <= nbCancel; ++i) Button(static_cast<TChartNavigateBtn>(i)).Hide();
  SetWidth(kFirstWidth);
}

TChartPageNavigator::~TChartPageNavigator() { Destroying(); }

void TChartPageNavigator::BeforeDestruction() {
  SetChart(nullptr);
  TCustomChartNavigator::BeforeDestruction();
}

void TChartPageNavigator::SetChart(TCustomAxisPanel* chart) {
  if (chart_) chart_->RemoveListener(this);
  chart_ = chart;
  if (chart) chart->AddListener(this);
  EnableButtons();
}

void TChartPageNavigator::EnableButtons() {
  if (!chart_) return;
  for (const TChartNavigateBtn back : {nbFirst, nbPrior}) Button(back).SetEnabled(chart_->GetPage() > 1);
  for (const TChartNavigateBtn on : {nbNext, nbLast})
    Button(on).SetEnabled(chart_->GetPage() < chart_->PageCount());
}

void TChartPageNavigator::BtnClick(TChartNavigateBtn index) {
  if (chart_ && index <= nbLast) {
    const int targets[] = {1, chart_->GetPage() - 1, chart_->GetPage() + 1, chart_->PageCount()};
    chart_->SetPage(targets[index]);
  }
  TCustomChartNavigator::BtnClick(index);
}

void TChartPageNavigator::PlotEvent(const TPlotEvent& event) {
  const auto* about_series = dynamic_cast<const TPlotSeriesEvent*>(&event);
  if (dynamic_cast<const TChartChangePage*>(&event) ||
      (about_series && about_series->kind == TSeriesEventKind::DataChanged))
    EnableButtons();
}

}  // namespace quillbox::chart
