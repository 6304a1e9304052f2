#include "controls/grid/painting/cell_glyphs.h"

#include <algorithm>

#include "controls/grid/painting/measure.h"
#include "platform/base/numbers.h"

// Check boxes and radio groups: cell_controls.cpp.
namespace quillbox {

// ---- Where a graphic stands ----

GraphicLayout GetCellGraphicLayout(TAdvStringGrid& grid, RealCol col, int row) {
  GraphicLayout layout;
  TCellGraphic* graphic = grid.GetCellGraphicObject(col.value, row);
  if (!graphic) return layout;
  layout.graphic = graphic;
  layout.valign = graphic->CellVAlign;
  layout.halign = graphic->CellHAlign;
  const TImageList* images = grid.GridImages.Get();
  const auto size = [&](int width, int height) {
    layout.width = width;
    layout.height = height;
  };
  switch (graphic->CellType) {
    case ctBitmap:
    case ctIcon:
      if (const auto* picture = graphic->ObjectAs<TGraphic>()) size(picture->GetWidth(), picture->GetHeight());
      break;
    case ctDataImage: layout.text_shown = false; [[fallthrough]];
    case ctImageList:
      if (images) size(images->GetWidth(), images->GetHeight());
      break;
    case ctRotated:
    case ctRadio:
    case ctProgress: layout.text_shown = false; break;
    case ctDataCheckBox:
    case ctVirtCheckBox: layout.text_shown = false; [[fallthrough]];
    case ctCheckBox: size(grid.ControlLook.CheckSize, grid.ControlLook.CheckSize); break;
    case ctImages:
      if (const auto* list = graphic->ObjectAs<TIntList>(); list && images) {
        const int across = graphic->CellBoolean ? list->Count() : 1,
                  down = graphic->CellBoolean ? 1 : list->Count();
        size(across * images->GetWidth(), down * images->GetHeight());
      }
      break;
    case ctPicture:
    case ctFilePicture: {
      const TPoint cell = grid.GetMergedCellSize(col.value, row);
      const TSize fitted = graphic->PictureSize(cell.x, cell.y);
      size(fitted.cx, fitted.cy);
      break;
    }
    case ctButton:
    case ctBitButton: size(graphic->CellIndex & 0xFFFF, (graphic->CellIndex >> 16) & 0xFFFF); break;
    default: break;
  }
  return layout;
}

namespace {

// Everything that drawing one graphic needs.
struct Glyph {
  TAdvStringGrid& grid;
  TCanvas& canvas;
  int col, row;
  TRect cell;  // inside its lines
  TRect box;   // of the graphic
  TCellGraphic& graphic;
  int text_width;
  CellAlignment align;

  std::string Text() const { return grid.ShownText(col, row); }
  int Value() const { return static_cast<int>(StrToIntDef(Text(), 0)); }  // a wrong text must not stop painting
  bool Enabled() const {
    bool can_edit = true;
    grid.DoCanEditCell(col, row, can_edit);
    return can_edit;
  }
};

int HorizontalPlace(const Glyph& g, int width) {
  const TRect& r = g.cell;
  const int room = r.Width();
  switch (g.graphic.CellHAlign) {
    case haRight: return r.right - 1 - width;
    case haCenter: return width < room ? r.left + (room - width) / 2 : r.left + 1;
    case haBeforeText:
      return g.align.horizontal == taLeftJustify ? r.left + 1
                                                 : std::max(r.left + 1, r.right - g.text_width - width);
    case haAfterText: return g.align.horizontal == taRightJustify ? r.right - 1 - width : r.left + g.text_width;
    default: return r.left + 1;
  }
}

// Check boxes follow the text, not their own alignment.
int CheckPlace(const Glyph& g, int width) {
  const TRect& r = g.cell;
  const int text = g.graphic.CellType == ctCheckBox ? g.text_width : 0;
  int left = r.left + 1;
  if (g.align.horizontal == taRightJustify) left = r.right - text - width - 1;
  if (g.align.horizontal == taCenter) {
    left =
        text < 1 ? r.left + std::max(0, r.Width() - width) / 2 : r.left + std::max(0, r.Width() - text) / 2 - width;
  }
  return std::max(left, r.left + 1);
}

int VerticalPlace(const Glyph& g, int height) {
  const TRect& r = g.cell;
  switch (g.graphic.CellVAlign) {
    case vaBottom: return r.bottom - 1 - height;
    case vaCenter: return height < r.Height() ? r.top + (r.Height() - height) / 2 : r.top + 1;
    case vaUnderText: return r.bottom - height;
    default: return r.top + 1;
  }
}

// ---- Pictures ----

void DrawBitmap(const Glyph& g) {
  const auto* bitmap = g.graphic.ObjectAs<TBitmap>();
  if (!bitmap || bitmap->Empty()) return;
  if (!g.graphic.CellTransparent) return g.canvas.Draw(g.box.left, g.box.top, *bitmap);
  const std::uint32_t key = bitmap->ScanLine(0)[0];
  g.canvas.BrushCopy(g.box, *bitmap, {0, 0, bitmap->GetWidth(), bitmap->GetHeight()},
                     RGB(key >> 16 & 0xFF, key >> 8 & 0xFF, key & 0xFF));
}

void DrawImage(const Glyph& g, int index, int x, int y) {
  const TImageList* images = g.grid.GridImages.Get();
  if (images && index >= 0 && index < images->Count()) images->Draw(g.canvas, x, y, index);
}

void DrawImages(const Glyph& g) {
  const auto* list = g.graphic.ObjectAs<TIntList>();
  const TImageList* images = g.grid.GridImages.Get();
  if (!list || !images) return;
  int x = g.box.left, y = g.box.top;
  for (const int index : list->Items()) {
    DrawImage(g, index, x, y);
    if (g.graphic.CellBoolean)
      x += images->GetWidth();
    else
      y += images->GetHeight();
  }
}

void DrawPicture(const Glyph& g) {
  if (const auto* file = g.graphic.ObjectAs<TFilePicture>()) return file->Draw(g.canvas, g.box);
  const auto* graphic = g.graphic.ObjectAs<TGraphic>();
  if (const auto* picture = g.graphic.ObjectAs<TPicture>()) graphic = picture->GetGraphic();
  if (!graphic || graphic->Empty()) return;
  if (g.graphic.CellAngle != 0)
    g.canvas.StretchDraw(g.box, *graphic);
  else
    g.canvas.Draw(g.box.left, g.box.top, *graphic);
}

// ---- Texts of their own kind ----

// The whole inside of the cell is used: a margin would cut the letters' edges.
void DrawRotated(const Glyph& g) {
  const std::string text = g.Text();
  const TPoint start = RotatedTextOrigin(g.cell, g.graphic.CellAngle, g.canvas.TextExtent(text), g.align.horizontal,
                                         g.align.vertical, {0, 0});
  const TColor ground = g.canvas.Brush().GetColor();
  g.canvas.Brush().SetStyle(bsClear);
  g.canvas.Font().SetOrientation(10 * g.graphic.CellAngle);
  g.canvas.TextRect(g.cell, start.x, start.y, text);
  g.canvas.Font().SetOrientation(0);
  g.canvas.Brush().SetColor(ground);
}

void DrawProgress(const Glyph& g) {
  const TColor ground = g.canvas.Brush().GetColor();
  TRect r = g.cell.Inflated(-2, -2);
  if (r.Empty()) return;
  const int width = r.Width();
  const int done = r.left + static_cast<int>(Round(std::clamp(g.Value(), 0, 100) * width / 100.0));
  const std::string text = g.Text() + "%";
  const TSize size = g.canvas.TextExtent(text);
  const int x = r.left + (width - size.cx) / 2, y = r.top + (r.Height() - size.cy) / 2;
  const auto part = [&](const TRect& rect, TColor color, TColor text_color, int own_text_color) {
    if (rect.Empty()) return;
    g.canvas.Brush().SetColor(color);
    g.canvas.Font().SetColor(g.graphic.CellBoolean ? static_cast<TColor>(own_text_color) : text_color);
    g.canvas.TextRect(rect, x, y, text);
  };
  const auto inverse = [](TColor color) { return static_cast<TColor>(ColorToRGB(color) ^ clWhite); };
  const TColor first = g.graphic.ProgressColor, second = g.graphic.ProgressRestColor;
  part({r.left, r.top, done, r.bottom}, first == clNone ? clHighlight : first,
       first == clNone ? clHighlightText : inverse(first), g.graphic.CellIndex);
  part({done, r.top, r.right, r.bottom}, second == clNone ? clWindow : second,
       second == clNone ? clWindowText : inverse(second), g.graphic.CellAngle);
  g.canvas.Brush().SetColor(clBtnShadow);
  g.canvas.FrameRect(r.Inflated(1, 1));
  g.canvas.Brush().SetColor(ground);
  g.canvas.FrameRect(r.Inflated(2, 2));
}

void DrawComment(const Glyph& g) {
  const TRect& r = g.cell;
  g.canvas.Brush().SetColor(clRed);
  g.canvas.Pen().SetColor(clRed);
  const TPoint corner[] = {{r.right - 7, r.top + 1}, {r.right - 2, r.top + 1}, {r.right - 2, r.top + 6}};
  g.canvas.Polygon(corner);
}

// ---- Outline nodes ----

void DrawNode(const Glyph& g) {
  TCanvas& canvas = g.canvas;
  const TCellNode& look = g.grid.CellNode;
  const bool collapsed = g.graphic.CellBoolean;
  TRect r = g.cell;
  r.left -= g.grid.GetRowIndent(g.row);
  if (look.NodeType == cn3D) {
    canvas.Brush().SetColor(look.Color);
    canvas.FillRect(r);
    canvas.Frame3D(r, clBtnHighlight, clBtnShadow, 1);
  }
  if (look.NodeType == cnLeaf) {
    return canvas.Draw(r.left, r.top, NamedGlyph(collapsed ? "book" : "open", 16));
  }
  if (look.NodeType == cnGlyph && !look.ExpandGlyph.Empty() && !look.ContractGlyph.Empty()) {
    return DrawTransparentGlyph(canvas, collapsed ? look.ContractGlyph : look.ExpandGlyph, r.left, r.top);
  }
  TRect box = TRect::Sized(r.left + 4, r.top + std::max(0, r.Height() - 8) / 2, 8, 8);
  canvas.Brush().SetColor(look.Color);
  if (look.NodeType != cnFlat) {
    canvas.FillRect(box);
    return canvas.DrawEdge(box, esNone, collapsed ? esRaised : esLowered);
  }
  canvas.Pen().SetColor(look.NodeColor);
  canvas.Rectangle(box.Inflated(1, 1));
  canvas.MoveTo(box.left + 1, box.top + 3);
  canvas.LineTo(box.left + 6, box.top + 3);
  if (!collapsed) return;
  canvas.MoveTo(box.left + 3, box.top + 1);
  canvas.LineTo(box.left + 3, box.top + 6);
}

// ---- Buttons ----

void DrawButton(const Glyph& g) {
  const TRect cell = g.grid.GetMergedCellRect(g.col, g.row);
  g.graphic.CellValue = (g.box.left - cell.left) | (g.box.top - cell.top) << 16;  // for the click
  const bool pushed = g.graphic.CellBoolean;
  unsigned state = 0;
  if (pushed) state |= fcPushed;
  if (g.grid.ControlLook.FlatButton) state |= fcFlat;
  g.canvas.DrawFrameControl(g.box, TFrameControl::PushButton, state);
  const int border = pushed ? 3 : 2;
  TRect r = g.box.Inflated(-border, -border);
  if (const auto* glyph = g.graphic.ObjectAs<TBitmap>(); glyph && !glyph->Empty()) {
    DrawTransparentGlyph(g.canvas, *glyph, r.left, r.top);
    r.left += glyph->GetWidth() + 2;
  }
  const TColor text = g.canvas.Font().GetColor();
  g.canvas.Font().SetColor(clBtnText);
  g.canvas.DrawText(g.graphic.CellText, r, dtCenter | dtVCenter | dtSingleLine | dtEndEllipsis);
  g.canvas.Font().SetColor(text);
}

}  // namespace

void DrawTransparentGlyph(TCanvas& canvas, const TBitmap& bitmap, int x, int y) {
  if (bitmap.Empty()) return;
  const int width = bitmap.GetWidth(), height = bitmap.GetHeight();
  const bool see_through = (bitmap.ScanLine(height - 1)[0] >> 24) == 0;
  if (see_through) return canvas.Draw(x, y, bitmap);
  canvas.BrushCopy(TRect::Sized(x, y, width, height), bitmap, {0, 0, width, height}, bitmap.GetTransparentColor());
}

void DrawCellGraphic(TAdvStringGrid& grid, TCanvas& canvas, RealCol col, int row, const TRect& rect,
                     const GraphicLayout& layout, int text_width) {
  if (!layout.graphic) return;
  const int width = layout.width, height = layout.height;
  Glyph g{grid,
          canvas,
          col.value,
          row,
          rect,
          rect,
          *layout.graphic,
          text_width > 0 ? text_width + 2 : 0,
          grid.GetCellAlignment(col.value, row)};
  const TCellType type = g.graphic.CellType;
  const bool check = type == ctCheckBox || type == ctDataCheckBox || type == ctVirtCheckBox;
  const bool full_width = layout.halign == haFull && !check, full_height = layout.valign == vaFull;
  if (!full_width) {
    g.box.left = check ? CheckPlace(g, width) : HorizontalPlace(g, width);
    g.box.right = g.box.left + width;
  }
  if (!full_height) {
    g.box.top = VerticalPlace(g, height);
    g.box.bottom = g.box.top + height;
  }
  SavedCanvas saved(canvas);
  TRect clip = rect.Inflated(1, 1);
  if (type == ctNode) clip.left -= grid.GetRowIndent(row);  // it stands in the indent
  canvas.IntersectClipRect(clip);
  switch (type) {
    case ctBitmap: return DrawBitmap(g);
    case ctIcon:
    case ctPicture:
    case ctFilePicture: return DrawPicture(g);
    case ctImageList: return DrawImage(g, g.graphic.CellIndex, g.box.left, g.box.top);
    case ctDataImage: return DrawImage(g, g.Value() + g.graphic.CellIndex, g.box.left, g.box.top);
    case ctImages: return DrawImages(g);
    case ctRotated: return DrawRotated(g);
    case ctCheckBox:
    case ctDataCheckBox:
    case ctVirtCheckBox: {
      bool checked = false;
      grid.GetCheckBoxState(col.value, row, checked);
      return DrawCheckGlyph(canvas, grid.ControlLook, g.box, checked, g.Enabled());
    }
    case ctRadio: return DrawRadioGroup(grid, canvas, col, row, rect, g.graphic, g.Enabled());
    case ctNode: return DrawNode(g);
    case ctProgress: return DrawProgress(g);
    case ctComment: return DrawComment(g);
    case ctButton:
    case ctBitButton: return DrawButton(g);
    case ctNone:
    case ctEmpty:
    case ctValue: return;
  }
}

}  // namespace quillbox
