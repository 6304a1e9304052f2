#include "platform/ui/src/menu_widgets.h"

#include "platform/ui/src/style.h"

Q_DECLARE_METATYPE(quillbox::TRef<quillbox::TMenuItem>)

namespace quillbox {
namespace {

// A style is not told which item it measures or draws; it is the one whose option was filled last.
TRef<TMenuItem> g_styled;

TMenuOwnerDraw* StyledItem() { return g_styled ? g_styled->OwnerDraw() : nullptr; }

class OwnerDrawnStyle : public Style {
 public:
  int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override {
    return metric == PM_MenuPanelWidth ? 1 : Style::pixelMetric(metric, option, widget);  // items spare the frame
  }

  QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& size,
                         const QWidget* widget) const override {
    if ((type != CT_MenuItem && type != CT_MenuBarItem) || !StyledItem())
      return Style::sizeFromContents(type, option, size, widget);
    TBitmap pixel(1, 1);
    TSize wanted;
    Guarded([&] { wanted = StyledItem()->Measure(pixel.Canvas()); });
    return {wanted.cx, wanted.cy};
  }

  void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                   const QWidget* widget) const override {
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

void MenuWidget::ShowItemsOf(TMenuItem& parent) {
  holder_ = &parent;
  Dress(*this, parent);
}

void MenuWidget::initStyleOption(QStyleOptionMenuItem* option, const QAction* action) const {
  g_styled = ItemOf(action);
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

void MenuWidget::mouseReleaseEvent(QMouseEvent* event) {
  if (right_button_chooses || event->button() != Qt::RightButton) QMenu::mouseReleaseEvent(event);
}

void MenuBarWidget::ShowItemsOf(TMenuItem& root) { Dress(*this, root); }

void MenuBarWidget::initStyleOption(QStyleOptionMenuItem* option, const QAction* action) const {
  g_styled = ItemOf(action);
  QMenuBar::initStyleOption(option, action);
}

}  // namespace quillbox
