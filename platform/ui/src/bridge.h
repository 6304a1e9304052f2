#pragma once

#include <exception>
#include <memory>
#include <string>

#include "platform/ui/controls.h"
#include "platform/ui/forms.h"
#include "platform/ui/graphics.h"
#include "platform/ui/pictures.h"
#include "platform/ui/src/qt_all.h"

// Between Qt's types and ours. Private to platform/ui/src.
namespace quillbox {

// Fonts, text widths and system colours. The application calls it once, as soon as
// Qt's own application object and its palette stand.
void StartGraphics();
void LoadSystemColors();  // again, after a change of the palette

QString ToQString(std::string_view ansi);
std::string FromQString(const QString& text);
QColor ToQColor(TColor color);
TColor FromQColor(const QColor& color);
QFont ToQFont(const FontSpec& spec);
QFont ToQFont(const TFont& font);  // with underline and strike-out
inline QRect ToQRect(const TRect& r) { return {r.left, r.top, r.Width(), r.Height()}; }
inline TRect FromQRect(const QRect& r) { return {r.left(), r.top(), r.right() + 1, r.bottom() + 1}; }
inline QPoint ToQPoint(TPoint p) { return {p.x, p.y}; }
inline TPoint FromQPoint(const QPoint& p) { return {p.x(), p.y()}; }
QImage ToQImage(const TBitmap& bitmap);
void SetQImage(TBitmap& bitmap, const QImage& image);
QImage OnWhite(const QImage& image);                                   // without see-through pixels
QIcon ToQIcon(const TBitmap& glyph, const TBitmap& highlighted = {});  // the second in a selected menu line

// A canvas that draws through `painter`, which the caller begins and ends. The
// image, when there is one, lets pixels be read back. (qt_canvas.cpp)
std::unique_ptr<TCanvas> MakePainterCanvas(QPainter& painter, QImage* image, int ppi_x, int ppi_y, bool printer);

inline QWidget* ToWidget(NativeWidget* native) { return reinterpret_cast<QWidget*>(native); }
inline NativeWidget* ToNative(QWidget* widget) { return reinterpret_cast<NativeWidget*>(widget); }

// While one lives, widgets whose controls die are only hidden; they are deleted when
// the toolkit has finished with them.
struct EventScope {
  EventScope();
  ~EventScope();
  EventScope(const EventScope&) = delete;
  EventScope& operator=(const EventScope&) = delete;
};

// Every call from Qt into our code goes through this: no exception reaches Qt, and a
// control may die inside its own event.
template <class F>
void Guarded(F&& call) {
  const EventScope scope;
  try {
    call();
  } catch (const std::exception& error) {
    Application().HandleException(error);
  }
}

TShiftState ToShiftState(Qt::KeyboardModifiers modifiers, Qt::MouseButtons buttons);
Qt::KeyboardModifiers ToQtModifiers(TShiftState shift);
int ToKeyCode(const QKeyEvent& event);
int ToQtKey(int code);
QCursor ToQCursor(TCursor cursor);

}  // namespace quillbox
