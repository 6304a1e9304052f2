#include "platform/ui/src/widgets/menu_widgets.h"

#include "platform/ui/src/look/style.h"

Q_DECLARE_METATYPE(quillbox::TRef<quillbox::TMenuItem>)

namespace quillbox {
namespace {

// A style is not told which item it measures or draws; it is the one whose option was filled last.
TRef<TMenuItem> g_styled;

int g_styled_gap = 0;  // its height, when that was the empty end of a column

constexpr char kGapHeight[] = "gap_height";

TMenuOwnerDraw* StyledItem() { return g_styled ? g_styled->OwnerDraw() : nullptr; }

TSize SizeOf(TMenuOwnerDraw& item) {
  TBitmap pixel(1, 1);
  TSize size;
  Guarded([&] { size = item.Measure(pixel.Canvas()); });
  return size;
}

TMenuOwnerDraw* DrawerOf(const QAction* action) {
  TMenuItem* item = ItemOf(action);
  return item ? item->OwnerDraw() : nullptr;
}

// The hint of the highlighted item, or none.
void TellHint(const QAction* highlighted) {
  const TMenuItem* item = ItemOf(highlighted);
  Guarded([&] { Application().SetHint(item ? item->Hint : std::string()); });
}

TMenuBreak BreakOf(const QAction* action) { return DrawerOf(action) ? DrawerOf(action)->GetBreak() : mbNone; }

class OwnerDrawnStyle : public Style {
 public:
  int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override {
    if (metric == PM_MenuPanelWidth) return 1;  // items spare the frame
    // The toolkit begins a new column only where the screen ends, less this margin. It passes an option when
    // it lays the items out, and none when it looks for the menu's place.
    const auto* menu = dynamic_cast<const MenuWidget*>(widget);
    if (metric == PM_MenuDesktopFrameWidth && option && menu && menu->ColumnHeight() > 0) {
      const int frame =
          pixelMetric(PM_MenuVMargin, option, widget) + pixelMetric(PM_MenuPanelWidth, option, widget);
      return std::max(0, (menu->screen()->availableGeometry().height() - menu->ColumnHeight()) / 2 - frame);
    }
    return Style::pixelMetric(metric, option, widget);
  }

  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* answer) const override {
    return hint == SH_Menu_Scrollable ? 0 : Style::styleHint(hint, option, widget, answer);
  }

  QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& size,
                         const QWidget* widget) const override {
    if (type == CT_MenuItem && g_styled_gap > 0) return {1, g_styled_gap};
    if ((type != CT_MenuItem && type != CT_MenuBarItem) || !StyledItem())
      return Style::sizeFromContents(type, option, size, widget);
    const TSize wanted = SizeOf(*StyledItem());
    return {wanted.cx, wanted.cy};
  }

  void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                   const QWidget* widget) const override {
    if (element == CE_MenuItem && g_styled_gap > 0) return;
    if ((element != CE_MenuItem && element != CE_MenuBarItem) || !StyledItem())
      return Style::drawControl(element, option, painter, widget);
    const bool lit = option->state & State_Selected;
    const bool hot = lit && element == CE_MenuBarItem && !(option->state & State_Sunken);
    painter->save();
    Guarded([&] {
      const auto canvas = MakePainterCanvas(*painter, nullptr, 96, 96, false);
      StyledItem()->Draw(*canvas, FromQRect(option->rect), {lit && !hot, hot});
    });
    painter->restore();
  }
};

void Dress(QWidget& menu, TMenuItem& holder) {
  static QPointer<QStyle> style;
  if (!holder.OwnerDraw()) return;
  if (!style) {
    style = new OwnerDrawnStyle;
    style->setParent(QCoreApplication::instance());
  }
  if (menu.style() != style) menu.setStyle(style);
}

}  // namespace

void Bind(QAction& action, TMenuItem& item) { action.setData(QVariant::fromValue(TRef<TMenuItem>(&item))); }

TMenuItem* ItemOf(const QAction* action) {
  return action ? action->data().value<TRef<TMenuItem>>().Get() : nullptr;
}

MenuWidget::MenuWidget(const QString& title, QWidget* parent) : QMenu(title, parent) {
  connect(this, &QMenu::hovered, this, TellHint);
}

void MenuWidget::ShowItemsOf(TMenuItem& parent) {
  holder_ = &parent;
  column_height_ = 0;
  Dress(*this, parent);
}

// All columns get the height of the highest, by gaps at their ends.
void MenuWidget::BreakIntoColumns() {
  std::vector<std::pair<QAction*, int>> ends;  // the action behind a column, and the column's height
  int height = 0;
  for (QAction* action : actions()) {
    if (height > 0 && BreakOf(action) != mbNone) ends.emplace_back(action, std::exchange(height, 0));
    if (TMenuOwnerDraw* item = DrawerOf(action)) height += SizeOf(*item).cy;
  }
  if (ends.empty()) return;
  for (const auto& end : ends) height = std::max(height, end.second);
  column_height_ = height;
  setSeparatorsCollapsible(false);
  for (const auto& [next, filled] : ends)
    if (filled < height) insertSeparator(next)->setProperty(kGapHeight, height - filled);
}

void MenuWidget::paintEvent(QPaintEvent* event) {
  QMenu::paintEvent(event);
  QPainter painter(this);
  for (QAction* action : actions()) {
    if (BreakOf(action) != mbBarBreak) continue;
    const QRect first = actionGeometry(action);
    const int x = isRightToLeft() ? first.right() + 1 : first.left() - 1;
    painter.fillRect(x, first.top(), 1, column_height_, ToQColor(clBtnShadow));
  }
}

// The toolkit takes a menu of several columns to be as high as the screen, and puts it at the top.
void MenuWidget::PlaceColumns() {
  int top = wanted_top;
  if (const auto* above = qobject_cast<QMenu*>(parentWidget()))
    top = above->mapToGlobal(above->actionGeometry(menuAction()).topLeft()).y();
  if (const auto* bar = qobject_cast<QMenuBar*>(parentWidget()))
    top = bar->mapToGlobal(bar->actionGeometry(menuAction()).bottomLeft()).y() + 1;
  const QRect area = screen()->availableGeometry();
  move(x(), std::max(area.top(), std::min(top, area.bottom() + 1 - height())));
}

void MenuWidget::showEvent(QShowEvent* event) {
  constexpr int kMilliseconds = 150;
  QMenu::showEvent(event);
  if (column_height_ > 0) PlaceColumns();
  if (animation == 0) return;
  Unroll(0);
  auto* course = new QVariantAnimation(this);
  course->setStartValue(0.0);
  course->setEndValue(1.0);
  course->setDuration(kMilliseconds);
  connect(course, &QVariantAnimation::valueChanged, this,
          [this](const QVariant& share) { Unroll(share.toDouble()); });
  course->start(QAbstractAnimation::DeleteWhenStopped);
}

void MenuWidget::Unroll(double share) {
  if (share >= 1) {
    clearMask();
    return update();
  }
  const auto part = [share](int size) { return std::max(1, qRound(size * share)); };  // an empty mask is none
  QRect seen = rect();
  if (animation & (maLeftToRight | maRightToLeft)) seen.setWidth(part(width()));
  if (animation & (maTopToBottom | maBottomToTop)) seen.setHeight(part(height()));
  if (animation & maRightToLeft) seen.moveRight(rect().right());
  if (animation & maBottomToTop) seen.moveBottom(rect().bottom());
  setMask(seen);
  update();  // the toolkit has painted only what the last mask let through
}

void MenuWidget::initStyleOption(QStyleOptionMenuItem* option, const QAction* action) const {
  g_styled = ItemOf(action);
  g_styled_gap = action ? action->property(kGapHeight).toInt() : 0;
  QMenu::initStyleOption(option, action);
}

void MenuWidget::keyPressEvent(QKeyEvent* event) {
  TMenuOwnerDraw* owner = holder_ ? holder_->OwnerDraw() : nullptr;
  TMenuItem* lit = ItemOf(activeAction());
  if (event->key() == Qt::Key_F1 && lit && lit->OwnerDraw()) return Guarded([lit] { lit->OwnerDraw()->Help(); });
  const std::string typed = FromQString(event->text());
  if (!owner || typed.size() != 1 || static_cast<unsigned char>(typed[0]) <= ' ')
    return QMenu::keyPressEvent(event);
  Guarded([&] { Answer(owner->MenuChar(typed[0], lit)); });
}

void MenuWidget::Answer(const TMenuOwnerDraw::CharAnswer& answer) {
  using Action = TMenuOwnerDraw::CharAnswer::Action;
  if (answer.action == Action::Ignore) return;
  if (answer.action == Action::Close) return hide();
  for (QAction* action : actions())
    if (ItemOf(action) == answer.item) setActiveAction(action);
  if (answer.action != Action::Execute) return;
  QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
  QMenu::keyPressEvent(&enter);
}

// No signal comes when the pointer leaves the items.
void MenuWidget::mouseMoveEvent(QMouseEvent* event) {
  const QPointer<MenuWidget> alive(this);
  QMenu::mouseMoveEvent(event);
  if (alive && isVisible() && !activeAction()) TellHint(nullptr);
}

void MenuWidget::hideEvent(QHideEvent* event) {
  const auto* above = qobject_cast<QMenu*>(parentWidget());
  TellHint(above && above->isVisible() ? above->activeAction() : nullptr);
  QMenu::hideEvent(event);
}

void MenuWidget::mouseReleaseEvent(QMouseEvent* event) {
  if (right_button_chooses || event->button() != Qt::RightButton) QMenu::mouseReleaseEvent(event);
}

MenuBarWidget::MenuBarWidget() {
  connect(this, &QMenuBar::hovered, this, [this](const QAction* highlighted) {
    tells_hint_ = true;
    TellHint(highlighted);
  });
}

void MenuBarWidget::ShowItemsOf(TMenuItem& root) { Dress(*this, root); }

// Nor does one come when nothing in the bar is highlighted any more; it is drawn again then, at the latest.
bool MenuBarWidget::event(QEvent* event) {
  const QPointer<MenuBarWidget> alive(this);
  const bool done = QMenuBar::event(event);
  if (alive && !activeAction() && std::exchange(tells_hint_, false)) TellHint(nullptr);
  return done;
}

void MenuBarWidget::initStyleOption(QStyleOptionMenuItem* option, const QAction* action) const {
  g_styled = ItemOf(action);
  QMenuBar::initStyleOption(option, action);
}

}  // namespace quillbox
