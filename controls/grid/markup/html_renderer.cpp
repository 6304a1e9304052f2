#include "controls/grid/markup/html_renderer.h"

#include <algorithm>

#include "controls/grid/markup/html_layout.h"
#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

// Puts the lines of a layout into their rectangle, draws them and finds what lies under
// a point.
namespace quillbox {
namespace {

class HtmlDrawing {
 public:
  HtmlDrawing(TCanvas& canvas, std::string_view text, const TRect& rect, const HtmlRequest& request)
      : canvas_(canvas),
        rect_{rect.left + 1, rect.top, rect.right, rect.bottom},
        request_(request),
        draws_(!request.measure_only && !request.hit_test_only),
        text_height_(canvas.TextHeight()),
        layout_(canvas, text, rect_.Width(), request) {}
  HtmlResult Run();

 private:
  void PlaceLine(const HtmlLine& line);
  TRect TextRect(const HtmlPiece& piece, const HtmlStyle& style) const;
  bool HitsBand(const TRect& r) const {
    return request_.hit.x > r.left && request_.hit.x < r.right && request_.hit.y > r.top &&
           request_.hit.y < r.bottom;
  }
  TRect LinkRect(const HtmlLine& line, int link) const;
  void FindHit(const HtmlLine& line, const HtmlPiece& piece, const TRect& r);

  void DrawGround(const HtmlLine& line);
  void DrawText(const HtmlPiece& piece, const HtmlStyle& style, TRect r);
  void DrawBullet(const HtmlPiece& piece, const HtmlStyle& style, TRect r);
  void DrawImage(const HtmlPiece& piece, const TRect& r);
  void DrawControl(const HtmlPiece& piece);
  void DrawComboArrow(const TRect& r, bool hot);
  void DrawBody(const std::string& tag);
  void DrawErrorMark(const TRect& r);
  void SetFont(const HtmlStyle& style);

  TCanvas& canvas_;
  TRect rect_;
  const HtmlRequest& request_;
  bool draws_;
  int text_height_;  // of the base font
  HtmlLayout layout_;
  HtmlResult result_;
  // The line in hand
  int left_ = 0, top_ = 0, bottom_ = 0;
  int text_bottom_ = 0;
};

HtmlResult HtmlDrawing::Run() {
  top_ = rect_.top;
  HtmlLine line;
  while (layout_.NextLine(line)) {
    PlaceLine(line);
    result_.width = std::max(result_.width, line.width);
    result_.height += line.TotalHeight();
    top_ = bottom_;
    if (!request_.measure_only && top_ + text_height_ > rect_.bottom) break;
  }
  if (result_.height == 0) result_.height = text_height_;
  result_.plain_text = std::move(layout_.plain_text);
  result_.link_count = layout_.LinkCount();
  return std::move(result_);
}

void HtmlDrawing::PlaceLine(const HtmlLine& line) {
  const int spare = std::max(0, rect_.Width() - line.width);
  left_ = rect_.left + line.indent;
  if (line.align == taRightJustify) left_ += spare;
  if (line.align == taCenter) left_ += spare / 2;
  bottom_ = top_ + line.TotalHeight();
  const int raised = line.height - text_height_;
  text_bottom_ = bottom_ - line.below;
  if (line.text_place == HtmlLine::TextPlace::Top) text_bottom_ -= raised;
  if (line.text_place == HtmlLine::TextPlace::Middle) text_bottom_ -= raised / 2;
  if (request_.measure_only) return;

  if (draws_) DrawGround(line);
  for (const HtmlPiece& piece : line.pieces) {
    const HtmlStyle& style = layout_.Style(piece.style);
    const bool text = piece.kind == HtmlPiece::Kind::Text || piece.kind == HtmlPiece::Kind::Bullet;
    const int top = piece.kind == HtmlPiece::Kind::Control ? bottom_ - piece.height : top_;
    const TRect r = text ? TextRect(piece, style) : TRect::Sized(left_ + piece.x, top, piece.width, piece.height);
    FindHit(line, piece, r);
    if (!draws_) continue;
    switch (piece.kind) {
      case HtmlPiece::Kind::Text: DrawText(piece, style, r); break;
      case HtmlPiece::Kind::Bullet: DrawBullet(piece, style, r); break;
      case HtmlPiece::Kind::Image: DrawImage(piece, r); break;
      case HtmlPiece::Kind::Control: DrawControl(piece); break;
      case HtmlPiece::Kind::Body: DrawBody(piece.text); break;
    }
  }
  if (!draws_ || request_.focus_link < 0) return;
  const TRect focus = LinkRect(line, request_.focus_link + 1);
  if (!focus.Empty()) canvas_.DrawFocusRect(focus.Inflated(1, 0));
}

TRect HtmlDrawing::TextRect(const HtmlPiece& piece, const HtmlStyle& style) const {
  const int shift = piece.height / 4;
  const int bottom = text_bottom_ + (style.subscript ? shift : 0) - (style.superscript ? shift : 0);
  return {left_ + piece.x, bottom - piece.height, left_ + piece.x + piece.width, bottom};
}

TRect HtmlDrawing::LinkRect(const HtmlLine& line, int link) const {
  TRect all;
  for (const HtmlPiece& piece : line.pieces) {
    const HtmlStyle& style = layout_.Style(piece.style);
    if (style.link == link && piece.kind == HtmlPiece::Kind::Text) all = all.United(TextRect(piece, style));
  }
  return all;
}

void HtmlDrawing::FindHit(const HtmlLine& line, const HtmlPiece& piece, const TRect& r) {
  const HtmlStyle& style = layout_.Style(piece.style);
  if (style.link != 0 && style.link == request_.focus_link + 1) result_.focus_anchor = style.target;
  if (!HitsBand(r)) return;
  if (piece.kind == HtmlPiece::Kind::Control) {
    result_.hit = true;
    result_.anchor = "ctrl";
    result_.control_rect = r;
    result_.control_id = piece.control.id;
    result_.control_type = piece.control.type;
    result_.control_value = piece.control.value;
  } else if (style.link != 0) {
    result_.hit = true;
    result_.anchor = style.target;
    result_.hit_link = style.link;
    result_.hit_link_rect = LinkRect(line, style.link);
  }
}

// ---- Drawing ----

void HtmlDrawing::SetFont(const HtmlStyle& style) {
  TFont& font = canvas_.Font();
  font.SetName(style.font);
  font.SetHeight(style.height);
  font.SetStyle(style.look);
  font.SetColor(style.text);
  font.SetOrientation(10 * style.angle);
}

void HtmlDrawing::DrawGround(const HtmlLine& line) {
  const TRect whole{rect_.left - 1, top_, rect_.right, bottom_};
  if (line.ground != clNone) {
    canvas_.Brush().SetColor(line.ground);
    canvas_.FillRect(whole);
  }
  if (!line.rule) return;
  canvas_.Pen().SetColor(clBlack);
  canvas_.MoveTo(whole.left, bottom_ + 1);
  canvas_.LineTo(whole.right, bottom_ + 1);
}

void HtmlDrawing::DrawText(const HtmlPiece& piece, const HtmlStyle& style, TRect r) {
  SetFont(style);
  if (style.ground != clNone) {
    canvas_.Brush().SetColor(style.ground);
    canvas_.FillRect(r);
  }
  unsigned flags = dtSingleLine;
  if (!request_.word_wrap && r.right > rect_.right) {
    r.right = rect_.right;
    flags |= dtEndEllipsis;
  }
  if (style.shadow) {
    TRect shadow = r.Offset(request_.shadow_offset, request_.shadow_offset);
    canvas_.Font().SetColor(request_.shadow_color);
    canvas_.DrawText(piece.text, shadow, flags);
    canvas_.Font().SetColor(style.text);
  }
  canvas_.DrawText(piece.text, r, flags);
  if (style.error) DrawErrorMark({r.left, r.top, r.right, bottom_});
}

void HtmlDrawing::DrawErrorMark(const TRect& r) {
  canvas_.Pen().SetColor(clRed);
  int x = r.left & ~1;
  const auto y = [&] { return x % 4 == 0 ? r.bottom + 1 : r.bottom - 1; };
  canvas_.MoveTo(x, y());
  while (x < r.right) {
    x += 2;
    canvas_.LineTo(x, y());
  }
}

void HtmlDrawing::DrawBullet(const HtmlPiece& piece, const HtmlStyle& style, TRect r) {
  SetFont(style);
  canvas_.Font().SetName("Symbol");
  r.right = r.left + canvas_.TextWidth(piece.text);
  canvas_.DrawText(piece.text, r, dtSingleLine | dtNoPrefix);
}

void HtmlDrawing::DrawImage(const HtmlPiece& piece, const TRect& r) {
  HtmlImage image = piece.image;
  if (HitsBand(r) && layout_.Style(piece.style).link != 0) {
    const HtmlImage hovered = FindHtmlImage(piece.text, "ALT", request_);
    if (hovered.graphic) image = hovered;
  }
  canvas_.StretchDraw(TRect::Sized(r.left, r.top, layout_.Scaled(image.size.cx), layout_.Scaled(image.size.cy)),
                      *image.graphic);
}

void HtmlDrawing::DrawControl(const HtmlPiece& piece) {
  const HtmlControl& control = piece.control;
  const auto px = [this](int screen_pixels) { return layout_.Scaled(screen_pixels); };
  const int left = left_ + piece.x, right = left + piece.width, bottom = bottom_;
  const int frame_top = bottom - piece.height + px(3);
  const bool hot = HitsBand(TRect::Sized(left - 2, bottom - piece.height - 2, piece.width, piece.height));
  const unsigned checked = AnsiUpperCase(control.value) == "TRUE" ? unsigned{fcChecked} : 0u;
  SetFont(layout_.Style(piece.style));
  const auto value = [&](TRect r, unsigned flags) {
    canvas_.DrawText(control.value, r, flags | dtSingleLine | dtNoPrefix | dtEndEllipsis);
  };
  const TRect box{left, frame_top, right, bottom + px(1)};
  const auto frame = [&](const TRect& outer) {
    canvas_.Brush().SetColor(clBtnShadow);
    canvas_.FillRect(outer);
    canvas_.Brush().SetColor(clWindow);
    canvas_.FillRect(outer.Inflated(-px(1), -px(1)));
  };
  if (control.type == "EDIT") {
    frame(box);
    value({left + px(2), frame_top + px(1), right, bottom}, 0);
  } else if (control.type == "COMBO") {
    frame(box);
    value({left + px(2), frame_top + px(3), right - px(17), bottom}, 0);
    DrawComboArrow({right - px(19), frame_top + px(3), right - px(3), bottom - px(2)}, hot);
  } else if (control.type == "CHECK") {
    canvas_.DrawFrameControl({left + px(2), bottom - px(15), left + px(15), bottom}, TFrameControl::CheckBox,
                             checked | fcFlat);
  } else if (control.type == "RADIO") {
    canvas_.DrawFrameControl({left + px(2), bottom - px(14), left + px(14), bottom}, TFrameControl::RadioButton,
                             checked | fcFlat);
  } else if (control.type == "BUTTON") {
    const TRect r{left + px(2), bottom - px(20), right - px(2), bottom};
    canvas_.DrawFrameControl(r, TFrameControl::PushButton, hot && request_.mouse_down ? unsigned{fcPushed} : 0u);
    if (request_.printing) frame(r);  // the screen's lines are hairs on paper
    value(r.Inflated(-px(2), -px(2)), dtCenter | dtVCenter);
  }
}

void HtmlDrawing::DrawComboArrow(const TRect& r, bool hot) {
  if (!request_.printing) return canvas_.DrawFrameControl(r, TFrameControl::ComboArrow, hot ? unsigned{fcHot} : 0u);
  const int x = (r.left + r.right) / 2, y = (r.top + r.bottom) / 2, step = r.Width() / 8;
  const TPoint corners[] = {{x - 2 * step, y - step}, {x + 2 * step, y - step}, {x, y + step}};
  canvas_.Pen().SetColor(clBlack);
  canvas_.Brush().SetColor(clBlack);
  canvas_.Polygon(corners);
}

void HtmlDrawing::DrawBody(const std::string& tag) {
  const std::string color = UpperCase(HtmlAttribute(tag, "BGCOLOR"));
  SavedCanvas saved(canvas_);
  canvas_.IntersectClipRect(rect_);
  if (color.find('#') != color.npos || color.find("CL") != color.npos) {
    canvas_.Brush().SetColor(color.find('#') != color.npos ? ColorFromHtmlHex(color) : ColorFromHtmlName(color));
    canvas_.FillRect(rect_);
  }
  const HtmlImage tile = FindHtmlImage(tag, "BACKGROUND", request_);
  if (!tile.graphic || tile.size.cx <= 0 || tile.size.cy <= 0) return;
  for (int y = rect_.top; y < rect_.bottom; y += tile.size.cy) {
    for (int x = rect_.left; x < rect_.right; x += tile.size.cx) canvas_.Draw(x, y, *tile.graphic);
  }
}

}  // namespace

// ---- Images ----

namespace {

int SizeAttribute(std::string_view tag, std::string_view name) {
  constexpr int kLargest = 10000;
  return static_cast<int>(std::clamp<std::int64_t>(StrToIntDef(HtmlAttribute(tag, name), 0), 0, kLargest));
}

HtmlImage SystemIcon(std::string_view name, int size) {
  HtmlImage image;
  image.own = std::make_shared<TBitmap>(NamedGlyph(DirectoryExists(name) ? "folder" : "note", size));
  image.graphic = image.own.get();
  image.listed = true;
  return image;
}

const THTMLPicture* LoadedPicture(THTMLPictureCache& cache, const std::string& url) {
  THTMLPicture* picture = cache.FindPicture(url);
  if (!picture) {
    picture = cache.AddPicture();
    picture->LoadFromURL(url);
  }
  return picture;
}

}  // namespace

HtmlImage FindHtmlImage(std::string_view tag, std::string_view attribute, const HtmlRequest& request) {
  const std::string source = AnsiUpperCase(HtmlAttribute(tag, attribute));
  HtmlImage image;
  if (source.starts_with("IDX:")) {
    const auto index = StrToIntDef(std::string_view(source).substr(4), -1);
    if (!request.images || index < 0 || index >= request.images->Count()) return {};
    image.graphic = &request.images->GetBitmap(static_cast<int>(index));
    image.listed = true;
  } else if (source.starts_with("SSYS:") || source.starts_with("LSYS:")) {
    image = SystemIcon(source.substr(5), source[0] == 'S' ? 16 : 32);
  } else if (source.find(':') == source.npos) {
    const THTMLPicture* named =
        request.container && !source.empty() ? request.container->FindPicture(source) : nullptr;
    if (named) image.graphic = &named->Image();
  } else if (source.find("://") != source.npos) {
    if (request.cache) image.graphic = &LoadedPicture(*request.cache, source)->Image();
  }
  if (!image.graphic || image.graphic->Empty()) return {};
  image.size = {image.graphic->GetWidth(), image.graphic->GetHeight()};
  const int width = SizeAttribute(tag, "WIDTH"), height = SizeAttribute(tag, "HEIGHT");
  if (!image.listed && width > 0 && height > 0) image.size = {width, height};
  return image;
}

// ---- One call ----

HtmlResult DrawHtml(TCanvas& canvas, const std::string& text, const TRect& rect, const HtmlRequest& request) {
  TFont font;
  font.Assign(canvas.Font());
  TPen pen;
  pen.Assign(canvas.Pen());
  const TColor ground = canvas.Brush().GetColor();
  const TBrushStyle style = canvas.Brush().GetStyle();

  // A template's field marker goes, what it encloses stays.
  std::string unmarked;
  if (const size_t open = text.find("<#"); open != text.npos) {
    unmarked = text;
    if (const size_t close = text.find('>', open); close != text.npos) unmarked.erase(close, 1);
    unmarked.erase(open, 2);
  }
  HtmlResult result = HtmlDrawing(canvas, unmarked.empty() ? text : unmarked, rect, request).Run();

  canvas.Font().Assign(font);
  canvas.Pen().Assign(pen);
  canvas.Brush().SetColor(ground);
  canvas.Brush().SetStyle(style);
  return result;
}

}  // namespace quillbox
