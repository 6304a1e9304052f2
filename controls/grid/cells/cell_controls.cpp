#include <algorithm>

#include "controls/grid/painting/cell_glyphs.h"

// Check boxes and radio buttons inside cells, in each style.
namespace quillbox {
namespace {

constexpr int kStyledGlyph = 16;

unsigned MarkState(bool on, bool enabled) {
  unsigned state = 0;
  if (on) state |= fcChecked;
  if (!enabled) state |= fcInactive;
  return state;
}

void DrawVesperCheck(TCanvas& canvas, const TControlLook& look, const TRect& r, bool checked, bool enabled) {
  canvas.Brush().SetColor(enabled ? clBtnFace : clBtnShadow);
  canvas.Pen().SetColor(clBtnFace);
  canvas.Rectangle(r);
  canvas.Pen().SetColor(clBtnHighlight);
  const TPoint light[] = {{r.left, r.bottom}, {r.left, r.top}, {r.right, r.top}};
  canvas.Polyline(light);
  canvas.Pen().SetColor(clBtnShadow);
  const TPoint dark[] = {{r.right, r.top}, {r.right, r.bottom}, {r.left, r.bottom}};
  canvas.Polyline(dark);
  if (!checked) return;
  canvas.Pen().SetColor(enabled ? static_cast<TColor>(look.Color) : clGray);
  const int half = look.CheckSize / 2;
  const auto line = [&](int x1, int y1, int x2, int y2) {
    canvas.MoveTo(x1, y1);
    canvas.LineTo(x2, y2);
  };
  line(r.left + 2, r.top + half, r.left + 2, r.bottom - 2);
  line(r.left + 3, r.top - 1 + half, r.left + 3, r.bottom - 3);
  line(r.left + 2, r.bottom - 2, r.right - 2, r.top + 2);
  line(r.left + 3, r.bottom - 2, r.right - 1, r.top + 2);
}

void DrawVesperRadio(TCanvas& canvas, const TControlLook& look, int x, int y, bool on) {
  const TPoint diamond[] = {{x + 2, y + 8}, {x + 8, y + 2}, {x + 14, y + 8}, {x + 8, y + 14}};
  canvas.Brush().SetColor(clBtnFace);
  canvas.Pen().SetColor(clBtnFace);
  canvas.Polygon(diamond);
  canvas.Pen().SetColor(on ? clGray : clWhite);
  const TPoint lower[] = {{x + 8, y + 14}, {x + 2, y + 8}, {x + 8, y + 2}};
  canvas.Polyline(lower);
  canvas.Pen().SetColor(on ? clWhite : clGray);
  const TPoint upper[] = {{x + 8, y + 2}, {x + 14, y + 8}, {x + 8, y + 14}};
  canvas.Polyline(upper);
  if (!on) return;
  const TPoint dot[] = {{x + 6, y + 8}, {x + 8, y + 6}, {x + 10, y + 8}, {x + 8, y + 10}};
  canvas.Brush().SetColor(look.Color);
  canvas.Pen().SetColor(look.Color);
  canvas.Polygon(dot);
}

// csWinXP is light with a green mark, csNuvex shaded with a dark one.
void DrawStyledGlyph(TCanvas& canvas, TControlStyle style, TPoint corner, bool round, bool on, bool enabled) {
  const bool light = style == csWinXP;
  const TColor edge = !enabled ? clSilver : light ? RGB(0x1C, 0x51, 0x80) : clGray;
  const TColor mark = !enabled ? clSilver : light ? RGB(0x21, 0xA1, 0x21) : RGB(0x30, 0x30, 0x30);
  const TRect box = TRect::Sized(corner.x + 1, corner.y + 1, kStyledGlyph - 3, kStyledGlyph - 3);
  const SavedCanvas saved(canvas);
  canvas.SetSmoothing(true);
  canvas.Pen().SetColor(edge);
  canvas.Brush().SetColor(light || !enabled ? clWhite : RGB(0xDC, 0xDC, 0xDC));
  round ? canvas.Ellipse(box) : canvas.Rectangle(box);
  if (!on) return;
  canvas.Pen().SetColor(mark);
  canvas.Brush().SetColor(mark);
  if (round) return canvas.Ellipse(box.Inflated(-4, -4));
  const int x = box.left, y = box.top;
  const TPoint tick[] = {{x + 3, y + 5}, {x + 5, y + 7}, {x + 9, y + 3},
                         {x + 9, y + 5}, {x + 5, y + 9}, {x + 3, y + 7}};
  canvas.Polygon(tick);
}

void DrawRadioGlyph(TCanvas& canvas, const TControlLook& look, int x, int y, bool on, bool enabled) {
  unsigned state = MarkState(on, enabled);
  const int size = look.RadioSize;
  TRect r = TRect::Sized(x, y, size, size);
  switch (look.ControlStyle) {
    case csFlat:
      r = r.Inflated(2, 2);
      state |= fcFlat;
      break;
    case csClassic: break;
    case csWinXP:
    case csNuvex: return DrawStyledGlyph(canvas, look.ControlStyle, {x, y}, true, on, enabled);
    case csVesper: return DrawVesperRadio(canvas, look, x, y, on);
    case csGlyph: return DrawTransparentGlyph(canvas, on ? look.RadioOnGlyph : look.RadioOffGlyph, x, y);
    case csTheme:
      if (!ThemesActive()) return;
      break;
  }
  canvas.DrawFrameControl(r, TFrameControl::RadioButton, state);
}

}  // namespace

void DrawCheckGlyph(TCanvas& canvas, const TControlLook& look, const TRect& rect, bool checked, bool enabled) {
  unsigned state = MarkState(checked, enabled);
  const int size = look.CheckSize;
  switch (look.ControlStyle) {
    case csFlat: state |= fcFlat; break;
    case csClassic: break;
    case csWinXP:
    case csNuvex: return DrawStyledGlyph(canvas, look.ControlStyle, rect.TopLeft(), false, checked, enabled);
    case csVesper: return DrawVesperCheck(canvas, look, rect, checked, enabled);
    case csGlyph:
      return DrawTransparentGlyph(canvas, checked ? look.CheckedGlyph : look.UnCheckedGlyph, rect.left, rect.top);
    case csTheme:
      if (!ThemesActive()) return;
      break;
  }
  canvas.DrawFrameControl(
      TRect::Sized(rect.left + (rect.Width() - size) / 2, rect.top + (rect.Height() - size) / 2, size, size),
      TFrameControl::CheckBox, state);
}

void DrawRadioGroup(TAdvStringGrid& grid, TCanvas& canvas, RealCol col, int row, const TRect& rect,
                    const TCellGraphic& graphic, bool enabled) {
  const auto* options = graphic.ObjectAs<TStringList>();
  if (!options) return;
  const TControlLook& look = grid.ControlLook;
  const bool small = look.ControlStyle == csClassic || look.ControlStyle == csFlat;
  const int glyph = small ? static_cast<int>(look.RadioSize) : kStyledGlyph;
  const int text_height = canvas.TextHeight("gh");
  const int line = small ? text_height : std::max(kStyledGlyph, text_height);
  const std::string chosen = graphic.CellIndex < 0 ? grid.GetCellText(col.value, row) : std::string();
  canvas.Brush().SetStyle(bsClear);
  int widths = 0;
  for (int i = 0; i < options->GetCount(); ++i) {
    const std::string& text = options->Text(i);
    const bool on = graphic.CellIndex < 0 ? text == chosen : i == graphic.CellIndex;
    TPoint mark, label;
    if (graphic.CellBoolean) {
      mark = {rect.left + widths + i * glyph + 2, rect.top + (rect.Height() - glyph) / 2};
      label = {mark.x + glyph, mark.y - 2};
      widths += canvas.TextWidth(text);
    } else {
      const int top = rect.top + i * line;
      mark = {text.empty() ? rect.left + (rect.Width() - glyph) / 2 : rect.left + 2, top + 2};
      label = {small ? rect.left + glyph + 6 : rect.left + 20, top};
    }
    DrawRadioGlyph(canvas, look, mark.x, mark.y, on, enabled);
    if (!text.empty()) {
      canvas.Brush().SetStyle(bsClear);
      canvas.TextOut(label.x, label.y, text);
    }
  }
}

}  // namespace quillbox
