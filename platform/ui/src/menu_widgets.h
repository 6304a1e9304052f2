#pragma once

#include "platform/ui/menus.h"
#include "platform/ui/src/bridge.h"

// The toolkit's menus, made to ask owner-drawn items for their size, their look and their keys.
namespace quillbox {

void Bind(QAction& action, TMenuItem& item);
TMenuItem* ItemOf(const QAction* action);  // null when it has died

class MenuWidget : public QMenu {
 public:
  MenuWidget(const QString& title, QWidget* parent) : QMenu(title, parent) {}
  void ShowItemsOf(TMenuItem& parent);
  bool right_button_chooses = true;

 protected:
  void initStyleOption(QStyleOptionMenuItem* option, const QAction* action) const override;
  void keyPressEvent(QKeyEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;

 private:
  void Answer(const TMenuOwnerDraw::CharAnswer& answer);
  TRef<TMenuItem> holder_;
};

class MenuBarWidget : public QMenuBar {
 public:
  void ShowItemsOf(TMenuItem& root);
  int revision = 0;

 protected:
  void initStyleOption(QStyleOptionMenuItem* option, const QAction* action) const override;
};

}  // namespace quillbox
