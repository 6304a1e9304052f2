#pragma once

#include "platform/ui/src/core/host_widget.h"

namespace quillbox {

// The window of a form: frame events and the menu bar.
class FormHost : public HostWidget {
 public:
  FormHost(TForm& form, QWidget* parent, Qt::WindowFlags flags) : HostWidget(form, parent, flags) {}
  QPoint ClientOffset() const override { return {0, MenuHeight()}; }
  int MenuHeight() const;
  void SetMenuBar(QMenuBar* bar);  // takes it over; null: none
  QMenuBar* MenuBar() const { return bar_; }
  QRect NormalFrame() const;  // with its border, also while the window is maximised

  // A window that is smaller than its content scrolls it, as on a small screen.
  void PlaceContent(TRect& area);
  void ScrollTo(const TWinControl& control);
  void ScrollByWheel(int delta);

  TRef<TWinControl> worked_in;  // the last control with the focus that is no button
  bool strayed = false;         // the keyboard is elsewhere until that one can have it again

 protected:
  bool event(QEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void moveEvent(QMoveEvent* event) override;
  void closeEvent(QCloseEvent* event) override;
  void showEvent(QShowEvent* event) override;

 private:
  TForm* form() const { return static_cast<TForm*>(control); }
  void MeasureBorder();
  bool HasDialog() const;
  int PlaceBar(bool vertical, int content, const TRect& room);
  QScrollBar* bars_[2] = {};  // across, down; none as long as all is seen
  QPointer<QMenuBar> bar_;
  QMargins border_;  // that the window system puts around a normal window
};

}  // namespace quillbox
