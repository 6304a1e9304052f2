#include "spell/ui/dialog_placement.h"

#include "platform/ui/desktop.h"

namespace quillbox::spelling {

TPoint ClampedToScreen(TPoint corner, TSize dialog, const TRect& screen) {
  return {std::max(screen.left, std::min(corner.x, screen.right - dialog.cx)),
          std::max(screen.top, std::min(corner.y, screen.bottom - dialog.cy))};
}

TPoint NearRect(const TRect& dialog, const TRect& rect, bool horizontal, bool vertical, const TRect& screen) {
  TPoint corner = dialog.TopLeft();
  if (horizontal) corner.x = rect.left;
  if (vertical)
    corner.y = rect.bottom + dialog.Height() <= screen.bottom ? rect.bottom : rect.top - dialog.Height();
  return ClampedToScreen(corner, {dialog.Width(), dialog.Height()}, screen);
}

std::optional<TPoint> BesideControl(TSize dialog, const TRect& control, const TRect& screen) {
  if (control.bottom + dialog.cy <= screen.bottom) return TPoint{control.left, control.bottom};
  if (control.right + dialog.cx <= screen.right) return TPoint{control.right, control.top};
  if (control.top - dialog.cy >= screen.top) return TPoint{control.left, control.top - dialog.cy};
  if (control.left - dialog.cx >= screen.left) return TPoint{control.left - dialog.cx, control.top};
  return std::nullopt;
}

TRect DialogRect(TForm& dialog) {
  const TRect bounds = dialog.NormalBounds();
  if (dialog.GetVisible()) return bounds;
  constexpr TSize kFrame{4, 30};  // about what a desktop adds
  const TSize content = dialog.PreferredSize();
  return TRect::Sized(bounds.left, bounds.top, content.cx + kFrame.cx, content.cy + kFrame.cy);
}

void ClampDialogToScreen(TForm& dialog, int left, int top) {
  const TRect now = DialogRect(dialog);
  const TPoint corner = ClampedToScreen({left, top}, {now.Width(), now.Height()}, WorkAreaAt({left, top}));
  dialog.SetNormalBounds(now.Offset(corner.x - now.left, corner.y - now.top));
}

void PlaceDialogNearRect(TForm& dialog, const TRect& rect, bool horizontal, bool vertical) {
  const TPoint corner = NearRect(DialogRect(dialog), rect, horizontal, vertical, WorkAreaAt(rect.TopLeft()));
  ClampDialogToScreen(dialog, corner.x, corner.y);
}

}  // namespace quillbox::spelling
