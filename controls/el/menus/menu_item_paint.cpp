// Measuring and drawing a menu item in the three styles.
#include "controls/el/drawing/fills.h"
#include "controls/el/drawing/frames.h"
#include "controls/el/menus/menus.h"
#include "platform/ui/forms.h"

namespace quillbox::el {
namespace {

constexpr int kCheck = SystemMetrics::menu_check;
constexpr int kAroundGlyph = 3, kBeforeText = 5, kSpareColumn = 16, kAroundBarText = 6;
constexpr unsigned kTextFlags = dtSingleLine | dtExpandTabs;

TColor OfficeGround() { return LighterColor(clBtnFace, 80); }

// "&File" as HTML.
std::string WithUnderline(std::string text) {
  const size_t at = text.find('&');
  if (at == std::string::npos || at + 1 == text.size()) return text;
  const size_t end = text.find_first_of("; &", at + 1);
  if (end != std::string::npos && text[end] == ';') return text;  // an entity
  return text.replace(at, 2, "<u>" + text.substr(at + 1, 1) + "</u>");
}

}  // namespace

class MenuItemPainter {
 public:
  MenuItemPainter(TElMenuItem& item, TCanvas& canvas, bool selected)
      : item_(item),
        menu_(*item.ParentMenu()),
        canvas_(canvas),
        images_(item.ImageList()),
        bar_(item.IsBarItem()),
        office_(menu_.GetDrawStyle() == tdsOfficeXP),
        normal_(menu_.GetDrawStyle() == tdsNormal),
        selected_(selected) {}

  TSize Measure() {
    if (item_.IsSeparator()) return {1, normal_ ? 7 : 2};  // without a width it would be left out
    const TSize glyph = GlyphSize();
    TRect text;
    Caption(item_.Caption + (HasShortCut() ? "  " + item_.ShortCut : ""), kTextFlags | dtCalcRect, text);
    const int height = std::max(glyph.cy, text.Height()) + kAroundGlyph + (office_ || bar_ ? 4 : 0);
    const int ends = bar_ ? 2 * kAroundBarText : kBeforeText + kCheck + kSpareColumn;
    return {GlyphColumn(height) + text.Width() + ends, height};
  }

  void Prepare(const TRect& rect, bool hot) {
    const bool lit = selected_ || hot;
    TColor ground = bar_ ? clBtnFace : normal_ ? clMenu : clWindow, ink = clMenuText, line = ground;
    if (office_ && !bar_) ground = line = OfficeGround();
    if (office_ && lit && item_.Enabled) {
      ground = bar_ && selected_ ? LighterColor(clBtnFace, 10) : LighterColor(clHighlight, 70);
      line = bar_ && selected_ ? DarkerColor(clBtnFace, 200) : clHighlight;
    } else if (!office_ && lit) {
      ground = clHighlight;
      ink = clHighlightText;
    }
    FillSolidRect(canvas_, rect, normal_ ? clMenu : ground);
    canvas_.Font().Assign(menu_.Font());
    canvas_.Font().SetColor(ink);
    canvas_.Brush().SetColor(ground);
    canvas_.Pen().SetColor(line);
  }

  void Draw(const TRect& rect) {
    const int column = GlyphColumn(item_.IsSeparator() ? UsualHeight() : rect.Height());
    const TRect cell = Mirrored({rect.left, rect.top, rect.left + column, rect.bottom}, rect);
    DrawGround(rect, cell);
    if (item_.IsSeparator()) {
      TRect line =
          Mirrored({rect.left + (office_ ? column + kBeforeText : 0), rect.top, rect.right, rect.bottom}, rect);
      return Caption("-", 0, line);
    }
    DrawGlyph(cell);

    const TRect text = Mirrored(
        {rect.left + column + (bar_ ? 1 : kBeforeText), rect.top, rect.right - (bar_ ? 1 : kCheck), rect.bottom},
        rect);
    const bool reversed = menu_.GetRightToLeft();
    const unsigned across = bar_ ? dtCenter : reversed ? dtRight : menu_.TextAlignment();
    TRect place = text;
    Caption(item_.Caption, kTextFlags | dtVCenter | across, place);
    if (HasShortCut())
      Caption(item_.ShortCut, kTextFlags | dtVCenter | (reversed ? dtLeft : dtRight), place = text);
    if (item_.Count() == 0 || bar_) return;
    DrawArrow(canvas_, reversed ? ArrowDirection::Left : ArrowDirection::Right,
              Mirrored({rect.right - kCheck, rect.top, rect.right, rect.bottom}, rect), item_.Enabled,
              canvas_.Font().GetColor());
  }

  void Caption(std::string text, unsigned flags, TRect& rect) {
    const bool measuring = flags & dtCalcRect;
    if (measuring && (text.empty() || text == "&")) text = " ";
    if (text == "-") {
      TRect line = rect.Offset(0, normal_ ? 3 : 0);
      if (!measuring) canvas_.DrawEdge(line, esRaised, esLowered, ebTop);
      return;
    }
    TFont& font = canvas_.Font();
    if (item_.default_) font.SetStyle(font.GetStyle() | fsBold);
    if (!item_.Enabled) font.SetColor(selected_ && !office_ ? clBtnShadow : clGrayText);
    if (menu_.Renderer())
      HtmlCaption(*menu_.Renderer(), WithUnderline(text), flags, rect);
    else
      canvas_.DrawText(text, rect, flags);
  }

 private:
  bool HasShortCut() const { return !item_.ShortCut.empty() && !bar_ && item_.Count() == 0; }
  bool HasImage() const { return images_ && item_.image_index_ >= 0 && item_.image_index_ < images_->Count(); }
  bool HasGlyph() const { return HasImage() || !item_.bitmap_.Empty(); }

  TSize GlyphSize() const {
    if (images_ && (HasImage() || !bar_)) return {images_->GetWidth(), images_->GetHeight()};
    if (!item_.bitmap_.Empty()) return {item_.bitmap_.GetWidth(), item_.bitmap_.GetHeight()};
    return bar_ ? TSize() : TSize{kCheck, kCheck};
  }

  int UsualHeight() const { return std::max(GlyphSize().cy, canvas_.TextHeight()) + kAroundGlyph + 4; }

  int GlyphColumn(int height) const {
    const int width = GlyphSize().cx;
    return width == 0 ? 0 : std::max(width + kAroundGlyph + 1, office_ ? height : 0);
  }

  TRect Mirrored(const TRect& part, const TRect& whole) const {
    const int sum = whole.left + whole.right;
    return menu_.GetRightToLeft() ? TRect{sum - part.right, part.top, sum - part.left, part.bottom} : part;
  }

  void DrawGround(const TRect& rect, const TRect& cell) {
    const bool lit = selected_ && item_.Enabled;
    canvas_.FillRect(rect);
    if (office_ && (bar_ ? item_.Enabled : lit)) {
      if (bar_ && selected_) canvas_.Pen().SetColor(clBtnShadow);
      canvas_.Rectangle(rect);
    } else if (office_ && !bar_) {
      FillSolidRect(canvas_, cell, clBtnFace);
    } else if (normal_ && selected_ && HasGlyph() && !bar_) {
      FillSolidRect(canvas_, cell, clMenu);
      Draw3DRect(canvas_, cell, clBtnHighlight, clBtnShadow);
    }
  }

  void DrawGlyph(const TRect& cell) {
    if (item_.Checked && office_ && !bar_) {
      FillSolidRect(canvas_, cell.Inflated(-1, -1), LighterColor(clHighlight, selected_ ? 55 : 85));
      Draw3DRect(canvas_, cell.Inflated(-1, -1), clHighlight, clHighlight);
    }
    if (HasGlyph())
      DrawPicture(HasImage() ? images_->GetBitmap(item_.image_index_) : item_.bitmap_, cell);
    else if (item_.Checked && !bar_)
      DrawMark(Centred({kCheck, kCheck}, cell));
  }

  static TRect Centred(TSize size, const TRect& cell) {
    const int width = std::min(size.cx, cell.Width()), height = std::min(size.cy, cell.Height());
    return TRect::Sized(cell.left + (cell.Width() - width) / 2, cell.top + (cell.Height() - height) / 2, width,
                        height);
  }

  void DrawPicture(const TBitmap& picture, const TRect& cell) {
    TRect place = Centred({picture.GetWidth(), picture.GetHeight()}, cell);
    if (!item_.Enabled) return canvas_.StretchDraw(place, MakeDisabledImage(picture));
    if (office_ && selected_ && !item_.Checked) {  // it is lifted, and casts a shadow
      canvas_.StretchDraw(place.Offset(1, 1), picture.Silhouette(clBtnShadow));
      place = place.Offset(-1, -1);
    }
    canvas_.StretchDraw(place, picture);
  }

  void DrawMark(const TRect& box) {
    const TColor ink = item_.Enabled ? canvas_.Font().GetColor() : clGrayText;
    const SavedCanvas saved(canvas_);
    canvas_.SetSmoothing(true);
    canvas_.Pen().SetColor(ink);
    if (item_.RadioItem) {
      canvas_.Brush().SetColor(ink);
      return canvas_.Ellipse(office_ ? box.Inflated(-3, -3) : box.Inflated(-2, -2));
    }
    const TPoint tick[] = {box.TopLeft() + TPoint{3, 7}, box.TopLeft() + TPoint{5, 9},
                           box.TopLeft() + TPoint{10, 4}};
    canvas_.Pen().SetWidth(2);
    canvas_.Polyline(tick);
    canvas_.Pen().SetWidth(1);
  }

  void HtmlCaption(TElHTMLRender& render, const std::string& text, unsigned flags, TRect& rect) {
    TElHTMLData& caption = render.OwnCaption;
    caption.SetBaseFont(canvas_.Font());
    render.ParseCaption(text);
    TRect place = TRect::Sized(rect.left, rect.top, caption.ExtentWidth, caption.ExtentHeight);
    if (flags & dtCalcRect) {
      rect = place;
      return;
    }
    const int spare = rect.Width() - place.Width();
    place = place.Offset(flags & dtRight    ? spare
                         : flags & dtCenter ? spare / 2
                                            : 0,
                         (rect.Height() - place.Height()) / 2);
    render.PaintCaption(canvas_, {}, place);
  }

  TElMenuItem& item_;
  TElMenu& menu_;
  TCanvas& canvas_;
  const TImageList* images_;
  const bool bar_, office_, normal_, selected_;
};

void TElMenuItem::MeasureItem(TCanvas& canvas, int& width, int& height) {
  if (!ParentMenu()) return;
  canvas.Font().Assign(ParentMenu()->Font());
  const TSize size = MenuItemPainter(*this, canvas, false).Measure();
  width = size.cx;
  height = size.cy;
  if (OnMeasureItem) OnMeasureItem(this, canvas, width, height);
}

void TElMenuItem::DrawItem(TCanvas& canvas, const TRect& rect, bool selected) {
  if (OnDrawItem)
    OnDrawItem(this, canvas, rect, selected);
  else if (ParentMenu())
    MenuItemPainter(*this, canvas, selected).Draw(rect);
}

void TElMenuItem::DrawCaption(TCanvas& canvas, const std::string& text, unsigned flags, bool selected,
                              TRect& rect) {
  if (ParentMenu()) MenuItemPainter(*this, canvas, selected).Caption(text, flags, rect);
}

TSize TElMenuItem::Measure(TCanvas& canvas) {
  TSize size;
  MeasureItem(canvas, size.cx, size.cy);
  return size;
}

void TElMenuItem::Draw(TCanvas& canvas, const TRect& rect, State state) {
  MenuItemPainter(*this, canvas, state.selected).Prepare(rect, state.hot);
  DrawItem(canvas, rect, state.selected);
}

}  // namespace quillbox::el
