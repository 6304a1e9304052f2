#include "platform/ui/cursors.h"

#include <map>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/ui/src/bridge.h"

namespace quillbox {
namespace {

struct Standard {
  TCursor cursor;
  const char* name;
  Qt::CursorShape shape;
};
constexpr Standard kStandard[] = {
    {crDefault, "crDefault", Qt::ArrowCursor},
    {crNone, "crNone", Qt::BlankCursor},
    {crArrow, "crArrow", Qt::ArrowCursor},
    {crCross, "crCross", Qt::CrossCursor},
    {crIBeam, "crIBeam", Qt::IBeamCursor},
    {crZoom, "crZoom", Qt::CrossCursor},
    {crSizeNESW, "crSizeNESW", Qt::SizeBDiagCursor},
    {crSizeNS, "crSizeNS", Qt::SizeVerCursor},
    {crSizeNWSE, "crSizeNWSE", Qt::SizeFDiagCursor},
    {crSizeWE, "crSizeWE", Qt::SizeHorCursor},
    {crUpArrow, "crUpArrow", Qt::UpArrowCursor},
    {crHourGlass, "crHourGlass", Qt::WaitCursor},
    {crDrag, "crDrag", Qt::DragMoveCursor},
    {crNoDrop, "crNoDrop", Qt::ForbiddenCursor},
    {crHSplit, "crHSplit", Qt::SplitHCursor},
    {crVSplit, "crVSplit", Qt::SplitVCursor},
    {crMultiDrag, "crMultiDrag", Qt::DragCopyCursor},
    {crRotate, "crRotate", Qt::PointingHandCursor},
    {crNo, "crNo", Qt::ForbiddenCursor},
    {crAppStart, "crAppStart", Qt::BusyCursor},
    {crHelp, "crHelp", Qt::WhatsThisCursor},
    {crHandPoint, "crHandPoint", Qt::PointingHandCursor},
    {crSizeAll, "crSizeAll", Qt::SizeAllCursor},
    {crRightArrow, "crRightArrow", Qt::BitmapCursor},
    {crDragCopy, "crDragCopy", Qt::DragCopyCursor},
    {crOpenHand, "crOpenHand", Qt::OpenHandCursor},
    {crClosedHand, "crClosedHand", Qt::ClosedHandCursor},
};

// Cursors may be defined before the toolkit runs, so its own are made when first shown.
struct Defined {
  TCursor like = crArrow;
  QImage picture;
  TPoint hot_spot;
};
std::map<TCursor, Defined>& DefinedCursors() {
  static std::map<TCursor, Defined> cursors;
  return cursors;
}

std::map<TCursor, QCursor>& Made() {
  static std::map<TCursor, QCursor> made;
  if (made.empty()) qAddPostRoutine([] { made.clear(); });  // they must not outlive the toolkit
  return made;
}

Defined RightArrow() {
  QImage picture(24, 24, QImage::Format_ARGB32_Premultiplied);
  picture.fill(Qt::transparent);
  QPainter painter(&picture);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.translate(0.5, 0.5);
  painter.setBrush(Qt::white);
  painter.drawPolygon(QPolygon{{14, 1}, {14, 17}, {10, 13}, {7, 20}, {5, 19}, {8, 12}, {3, 12}});
  painter.end();
  return {crArrow, picture, {14, 1}};
}

QCursor MakeCursor(TCursor cursor) {
  Defined look{cursor, {}, {}};
  if (const auto own = DefinedCursors().find(cursor); own != DefinedCursors().end()) look = own->second;
  if (look.like == crRightArrow) look = RightArrow();
  if (!look.picture.isNull()) return QCursor(QPixmap::fromImage(look.picture), look.hot_spot.x, look.hot_spot.y);
  for (const Standard& standard : kStandard)
    if (standard.cursor == look.like) return standard.shape;
  return Qt::ArrowCursor;
}

}  // namespace

QCursor ToQCursor(TCursor cursor) {
  auto& made = Made();
  const auto known = made.find(cursor);
  return known != made.end() ? known->second : made.emplace(cursor, MakeCursor(cursor)).first->second;
}

void DefineCursor(TCursor cursor, TCursor like) {
  DefinedCursors()[cursor] = {like, {}, {}};
  Made().erase(cursor);
}

void DefineCursor(TCursor cursor, const TBitmap& picture, TPoint hot_spot) {
  DefinedCursors()[cursor] = {crArrow, ToQImage(picture.WithAlpha()), hot_spot};
  Made().erase(cursor);
}

std::string CursorToString(TCursor cursor) {
  for (const Standard& standard : kStandard)
    if (standard.cursor == cursor) return standard.name;
  return IntToStr(cursor);
}

bool IdentToCursor(const std::string& name, TCursor& cursor) {
  for (const Standard& standard : kStandard) {
    if (LowerCase(standard.name) != LowerCase(name)) continue;
    cursor = standard.cursor;
    return true;
  }
  return false;
}

TCursor StringToCursor(const std::string& text) {
  TCursor cursor = crDefault;
  return IdentToCursor(text, cursor) ? cursor : static_cast<TCursor>(StrToInt(text));
}

std::vector<std::string> CursorNames() {
  std::vector<std::string> names;
  for (const Standard& standard : kStandard) names.emplace_back(standard.name);
  return names;
}

}  // namespace quillbox
