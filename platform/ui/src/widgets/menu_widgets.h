#pragma once

#include "platform/ui/menus.h"
#include "platform/ui/src/bridge.h"

// The toolkit's menus, made to ask owner-drawn items for their size, their look and their keys.
namespace quillbox {

void Bind(QAction& action, TMenuItem& item);
TMenuItem* ItemOf(const QAction* action);  // null when it has died

class MenuWidget : public QMenu {
 public:
  MenuWidget(const QString& title, QWidget* parent);
  void ShowItemsOf(TMenuItem& parent);
  void BreakIntoColumns();                             // once it has its actions
  int ColumnHeight() const { return column_height_; }  // 0: there is one column
  int wanted_top = 0;                                  // on the screen, of a menu that hangs from no other
  bool right_button_chooses = true;
  TMenuAnimation animation = 0;

 protected:
  void showEvent(QShowEvent* event) override;
  void paintEvent(QPaintEvent* event) override;
  void initStyleOption(QStyleOptionMenuItem* option, const QAction* action) const override;
  void keyPressEvent(QKeyEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void hideEvent(QHideEvent* event) override;

 private:
  void Answer(const TMenuOwnerDraw::CharAnswer& answer);
  void PlaceColumns();
  void Unroll(double share);
  TRef<TMenuItem> holder_;
  int column_height_ = 0;
};

class MenuBarWidget : public QMenuBar {
 public:
  MenuBarWidget();
  void ShowItemsOf(TMenuItem& root);
  int revision = 0;

 protected:
  bool event(QEvent* event) override;
  void initStyleOption(QStyleOptionMenuItem* option, const QAction* action) const override;

 private:
  bool tells_hint_ = false;
};

}  // namespace quillbox
