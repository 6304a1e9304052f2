#include "platform/ui/src/core/host_widget.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

// The focus is that of the page control, and is shown on the tab in front.
class Tabs : public QTabBar {
 public:
  using QTabBar::QTabBar;

 protected:
  void paintEvent(QPaintEvent* event) override {
    QTabBar::paintEvent(event);
    if (!parentWidget()->hasFocus()) return;
    QStyleOptionFocusRect outline;
    outline.initFrom(this);
    outline.rect = tabRect(currentIndex()).adjusted(4, 4, -4, -2);
    QPainter painter(this);
    style()->drawPrimitive(QStyle::PE_FrameFocusRect, &outline, &painter, this);
  }
};

// The tabs stand above the pages in a widget of their own.
class PagesHost : public HostWidget {
 public:
  PagesHost(TPageControl& control, QWidget* parent) : HostWidget(control, parent, {}, true), tabs(new Tabs(this)) {
    tabs->setFocusPolicy(Qt::NoFocus);
    tabs->setDrawBase(false);
    tabs->setExpanding(false);
    tabs->setUsesScrollButtons(true);
  }
  QTabBar* tabs;

 protected:
  void focusInEvent(QFocusEvent* event) override {
    tabs->update();
    HostWidget::focusInEvent(event);
  }
  void focusOutEvent(QFocusEvent* event) override {
    tabs->update();
    HostWidget::focusOutEvent(event);
  }
  // The tab in front covers the line above the page.
  void resizeEvent(QResizeEvent*) override {
    const int height = tabs->sizeHint().height();
    tabs->setGeometry(0, control ? control->ClientRect().top - height : 0, width(), height);
  }
};

QTabBar* TabsOf(const TPageControl& pages) {
  auto* host = static_cast<PagesHost*>(ControlAccess::Widget(pages));
  return host ? host->tabs : nullptr;
}

}  // namespace

TTabSheet::TTabSheet(TComponent* owner, const std::string& caption) : TWinControl(owner) {
  text_ = caption;
  control_style_ |= csTransparent | csGrows;
}

void TTabSheet::SetTabVisible(bool on) {
  if (on == tab_visible_) return;
  tab_visible_ = on;
  if (auto* pages = dynamic_cast<TPageControl*>(GetParent())) pages->TabsChanged();
}

void TTabSheet::CMTextChanged() {
  TWinControl::CMTextChanged();
  if (auto* pages = dynamic_cast<TPageControl*>(GetParent())) pages->TabsChanged();
}

TPageControl::TPageControl(TComponent* owner) : TWinControl(owner) {
  SetTabStop(true);
  control_style_ |= csTransparent | csGrows;
}

NativeWidget* TPageControl::CreateNative(NativeWidget* parent) {
  auto* host = new PagesHost(*this, ToWidget(parent));
  QObject::connect(host->tabs, &QTabBar::currentChanged, host,
                   [this](int index) { Guarded([&] { TabChosen(index); }); });
  for (const TTabSheet* page : pages_) {
    const QSignalBlocker quiet(host->tabs);
    const int at = host->tabs->addTab(ToQString(page->GetText()));
    host->tabs->setTabVisible(at, page->tab_visible_);
  }
  const QSignalBlocker quiet(host->tabs);
  host->tabs->setCurrentIndex(active_);
  return ToNative(host);
}

TTabSheet* TPageControl::AddPage(const std::string& caption) {
  auto* page = new TTabSheet(OwnerFor(this), caption);
  page->SetVisible(false);
  page->SetParent(this);
  return page;
}

TTabSheet* TPageControl::InsertPage(int index, const std::string& caption) {
  TTabSheet* page = AddPage(caption);
  MovePage(PageCount() - 1, index);
  return page;
}

void TPageControl::MovePage(int from, int to) {
  TTabSheet* moved = Pages(from);
  const TTabSheet* front = active_ >= 0 ? pages_[active_] : nullptr;
  pages_.erase(pages_.begin() + from);
  pages_.insert(pages_.begin() + std::clamp(to, 0, PageCount()), moved);
  active_ = IndexOfPage(front);
  TabsChanged();
}

int TPageControl::IndexOfPage(const TTabSheet* page) const {
  const auto at = std::find(pages_.begin(), pages_.end(), page);
  return at == pages_.end() ? -1 : static_cast<int>(at - pages_.begin());
}

void TPageControl::ControlAdded(TControl* control) {
  auto* page = dynamic_cast<TTabSheet*>(control);
  if (!page) return;
  pages_.push_back(page);
  TabsChanged();
  if (active_ < 0)
    SetActivePageIndex(0);
  else
    page->SetVisible(false);
}

void TPageControl::ControlRemoved(TControl* control) {
  const auto at = std::find(pages_.begin(), pages_.end(), control);
  if (at == pages_.end()) return;
  const int index = static_cast<int>(at - pages_.begin());
  pages_.erase(at);
  if (BeingDestroyed()) return;
  const bool was_active = index == active_;
  if (index <= active_) --active_;
  TabsChanged();
  if (was_active && !pages_.empty()) {
    active_ = -1;
    SetActivePageIndex(std::min(index, PageCount() - 1));
  }
}

void TPageControl::TabsChanged() {
  QTabBar* tabs = TabsOf(*this);
  if (!tabs) return;
  const QSignalBlocker quiet(tabs);
  while (tabs->count() > PageCount()) tabs->removeTab(tabs->count() - 1);
  for (int i = 0; i < PageCount(); ++i) {
    if (i == tabs->count()) tabs->addTab(QString());
    tabs->setTabText(i, ToQString(pages_[i]->GetText()));
    tabs->setTabVisible(i, pages_[i]->tab_visible_);
  }
  tabs->setCurrentIndex(active_);
}

void TPageControl::SetActivePageIndex(int index) {
  if (index == active_ || index < -1 || index >= PageCount()) return;
  const int old = std::exchange(active_, index);
  if (QTabBar* tabs = TabsOf(*this)) {
    const QSignalBlocker quiet(tabs);
    tabs->setCurrentIndex(index);
  }
  DisableAlign();
  if (old >= 0) pages_[old]->SetVisible(false);
  if (index >= 0) pages_[index]->SetVisible(true);
  EnableAlign();
}

// The user wants another page.
void TPageControl::TabChosen(int index) {
  if (index == active_) return;
  const auto life = Life();
  bool allow = true;
  if (OnChanging) OnChanging(this, allow);
  if (life.expired()) return;
  if (allow && TabsOf(*this)) {
    SetActivePageIndex(index);
    if (!life.expired() && OnChange) OnChange(this);
    return;
  }
  if (QTabBar* tabs = TabsOf(*this)) {
    const QSignalBlocker quiet(tabs);
    tabs->setCurrentIndex(active_);
  }
}

// Ctrl+Tab turns the innermost pages around the focus; where there are none, the first
// pages of the window.
bool TPageControl::CMDialogKey(int key, TShiftState shift) {
  if (key != vkTab || !shift.ctrl || PageCount() < 2) return TWinControl::CMDialogKey(key, shift);
  const TControl* around = ParentForm() ? ParentForm()->GetActiveControl() : nullptr;
  for (; around; around = around->GetParent()) {
    const auto* pages = dynamic_cast<const TPageControl*>(around);
    if (pages && pages->PageCount() > 1) break;
  }
  if (around && around != this) return TWinControl::CMDialogKey(key, shift);
  int next = std::max(active_, 0);
  for (int tries = 0; tries < PageCount(); ++tries) {
    next = (next + (shift.shift ? PageCount() - 1 : 1)) % PageCount();
    if (!pages_[next]->tab_visible_) continue;
    TabChosen(next);
    break;
  }
  return true;
}

void TPageControl::KeyDown(int& key, TShiftState shift) {
  const auto life = Life();
  TWinControl::KeyDown(key, shift);
  if (life.expired() || (key != vkLeft && key != vkRight)) return;
  int next = active_;
  do next += key == vkRight ? 1 : -1;
  while (next >= 0 && next < PageCount() && !pages_[next]->tab_visible_);
  key = 0;
  if (next >= 0 && next < PageCount()) TabChosen(next);
}

bool TPageControl::CMDialogChar(char character) {
  for (int i = 0; i < PageCount(); ++i)
    if (pages_[i]->tab_visible_ && IsAccelerator(character, pages_[i]->GetText())) {
      TabChosen(i);
      return true;
    }
  return TWinControl::CMDialogChar(character);
}

TRect TPageControl::ClientRect() const {
  const int top = Font().Metrics().height + 13;
  return {1, top, std::max(1, GetWidth() - 1), std::max(top, GetHeight() - 1)};
}

// As large as the largest page, so that turning pages never changes the window.
TSize TPageControl::Measure(bool least) {
  TSize size{120, 60};
  for (TTabSheet* page : pages_) {
    const TSize s = least ? ControlAccess::LeastSize(*page) : ControlAccess::WantedSize(*page);
    size = {std::max(size.cx, s.cx), std::max(size.cy, s.cy)};
  }
  return {size.cx + 2, size.cy + ClientRect().top + 1};
}

TSize TPageControl::PreferredSize() { return Measure(false); }
TSize TPageControl::MinimumSize() { return Measure(true); }

void TPageControl::AlignControls(TRect& rect) {
  for (TTabSheet* page : pages_) page->SetBounds(rect.left, rect.top, rect.Width(), rect.Height());
}

void TPageControl::PaintWindow(TCanvas& canvas) {
  const TRect client = ClientRect();
  canvas.Brush().SetColor(clBtnShadow);
  canvas.FrameRect({0, client.top - 1, GetWidth(), GetHeight()});
}

}  // namespace quillbox
