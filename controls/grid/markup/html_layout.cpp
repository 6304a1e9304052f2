#include "controls/grid/markup/html_layout.h"

#include <algorithm>
#include <utility>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

constexpr int kListIndent = 12;
constexpr int kFurthest = 10000;

struct Entity {
  std::string_view name;
  std::string_view shown;
  bool any_case;
};
constexpr Entity kEntities[] = {
    {"&nbsp;", " ", false},   {"&lt;", "<", false},     {"&gt;", ">", false},       {"&amp;", "&&", true},
    {"&quot;", "\"", true},   {"&sect;", "\xA7", true}, {"&permil;", "\x89", true}, {"&reg;", "\xAE", true},
    {"&copy;", "\xA9", true}, {"&para;", "\xB6", true}, {"&trade;", "\x99", true},  {"&euro;", "\x80", true},
};

const Entity* EntityAt(std::string_view text) {
  for (const Entity& entity : kEntities) {
    const std::string_view start = text.substr(0, entity.name.size());
    if (start == entity.name || (entity.any_case && LowerCase(start) == entity.name)) return &entity;
  }
  return nullptr;
}

TColor ReadColor(std::string_view value, TColor otherwise) {
  if (value.empty()) return otherwise;
  return value[0] == '#' ? ColorFromHtmlHex(value) : ColorFromHtmlName(value);
}

// Pixels or degrees; texts come from anywhere.
int Bounded(std::int64_t value) { return static_cast<int>(std::clamp<std::int64_t>(value, -kFurthest, kFurthest)); }
int ReadNumber(std::string_view value, int otherwise) { return Bounded(StrToIntDef(value, otherwise)); }

bool Contains(std::string_view text, std::string_view upper_part) {
  return UpperCase(text).find(upper_part) != std::string::npos;
}

}  // namespace

std::string DecodeHtmlText(std::string_view text) {
  std::string shown;
  shown.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    const Entity* entity = text[i] == '&' ? EntityAt(text.substr(i)) : nullptr;
    if (entity) {
      shown += entity->shown;
      i += entity->name.size() - 1;
    } else if (text[i] == '\t') {
      shown.append(4, ' ');
    } else if (text[i] != '\n') {
      shown += text[i];
    }
  }
  return shown;
}

HtmlLayout::HtmlLayout(TCanvas& canvas, std::string_view text, int width, const HtmlRequest& request)
    : canvas_(canvas), text_(text), width_(width), request_(request), ground_(canvas.Brush().GetColor()) {
  const TFont& font = canvas.Font();
  HtmlStyle base;
  base.font = font.GetName();
  base.height = font.GetHeight();
  base.look = font.GetStyle();
  base.text = base.old_text = font.GetColor();
  styles_ = {base, base};
}

const FontMetrics& HtmlLayout::Metrics(const HtmlStyle& style) const {
  return Measurer().Metrics(
      {style.font, style.height, (style.look & fsBold) != 0, (style.look & fsItalic) != 0, false});
}

HtmlStyle& HtmlLayout::Change() {
  styles_.push_back(HtmlStyle(styles_.back()));
  return styles_.back();
}

int HtmlLayout::TextWidth(std::string_view text) {
  const FontMetrics& metrics = Metrics(Now());
  if (text.find('&') == text.npos) return metrics.Width(text);
  int width = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '&' && ++i == text.size()) break;  // "&x" underlines x, "&&" is one "&"
    width += metrics.widths[static_cast<unsigned char>(text[i])];
  }
  return width;
}

// Printed cells are measured on the screen's canvas, so only the request knows the printer.
int HtmlLayout::Scaled(int screen_pixels) const {
  return static_cast<int>(screen_pixels *
                          (request_.printing ? request_.print_scale : canvas_.PixelsPerInchX() / 96.0));
}

// ---- Lines ----

bool HtmlLayout::NextLine(HtmlLine& line) {
  if (place_ >= text_.size()) return false;
  line = {};
  line.height = Metrics(Now()).height;
  line.ground = paragraph_;
  x_ = trailing_blank_ = 0;
  after_blank_ = has_item_ = false;
  Then then = Then::Go;
  while (then == Then::Go && place_ < text_.size()) {
    if (stop_ <= place_) stop_ = std::min(text_.find_first_of("<\r", place_), text_.size());
    size_t end = place_ + 1;
    if (place_ < stop_) {
      std::string_view run = text_.substr(place_, stop_ - place_);
      if (request_.word_wrap) run = run.substr(0, std::min(run.find(' '), run.size() - 1) + 1);  // word by word
      end = place_ + run.size();
      then = TakeRun(line, run);
    } else if (text_[place_] == '\r') {
      plain_text += '\r';
      then = Then::EndLine;
    } else {
      end = std::min(text_.find('>', place_), text_.size() - 1) + 1;
      const std::string_view tag = text_.substr(place_, end - place_);
      if (tag.back() == '>') then = TakeTag(line, tag);  // an open one swallows the rest
    }
    if (then != Then::Wait) place_ = std::max(place_, end);
  }
  line.width = x_ - trailing_blank_;
  line.align = align_;
  line.indent = Scaled(indent_);
  return true;
}

HtmlLayout::Then HtmlLayout::TakeRun(HtmlLine& line, std::string_view run) {
  const HtmlStyle& style = Now();
  const std::string text = DecodeHtmlText(run);
  const int width = style.hidden ? 0 : TextWidth(text);
  const bool fits = Fits(width) || width >= width_;
  if (!style.hidden && !fits && request_.word_wrap && after_blank_) return Then::Wait;

  plain_text += text;
  const FontMetrics& metrics = Metrics(style);
  line.height = std::max(line.height, metrics.height);
  if (style.subscript) line.below = std::max(line.below, metrics.height / 4);
  if (style.superscript) line.above = std::max(line.above, metrics.height / 4);
  if (style.hidden || text.empty()) return Then::Go;

  const int number = static_cast<int>(styles_.size()) - 1;
  HtmlPiece* last = line.pieces.empty() ? nullptr : &line.pieces.back();
  if (last && last->kind == HtmlPiece::Kind::Text && last->style == number && last->x + last->width == x_) {
    last->text += text;
    last->width += width;
  } else {
    line.pieces.push_back({.x = x_, .width = width, .height = metrics.height, .style = number, .text = text});
  }
  x_ += width;
  after_blank_ = text.back() == ' ';
  trailing_blank_ = after_blank_ ? metrics.widths[' '] : 0;
  if (!fits && !request_.word_wrap) place_ = text_.size();  // the run ends in "...", what follows is not seen
  return Then::Go;
}

// Pictures and form controls stand in a line like words.
HtmlLayout::Then HtmlLayout::TakeBlock(HtmlLine& line, HtmlPiece piece) {
  if (!Fits(piece.width) && piece.width < width_ && x_ > 0) return Then::Wait;
  piece.x = x_;
  piece.style = static_cast<int>(styles_.size()) - 1;
  x_ += piece.width;
  line.height = std::max(line.height, piece.height);
  trailing_blank_ = 0;
  line.pieces.push_back(std::move(piece));
  return Then::Go;
}

// ---- Tags: known by their first letters ----

HtmlLayout::Then HtmlLayout::TakeTag(HtmlLine& line, std::string_view tag) {
  const auto letter = [&](size_t place) { return place < tag.size() ? UpperChar(tag[place]) : '\0'; };
  if (tag.size() < 3) return Then::Go;
  if (tag[1] == '/') return tag.size() < 4 ? Then::Go : CloseTag(letter(2), letter(3));
  return OpenTag(line, tag, letter(1), letter(2));
}

HtmlLayout::Then HtmlLayout::OpenTag(HtmlLine& line, std::string_view tag, char first, char second) {
  const auto look = [this](unsigned bit) { Change().look |= bit; };
  switch (first) {
    case 'A': OpenLink(tag); break;
    case 'B':
      if (second == '>') look(fsBold);
      if (second == 'L' && !request_.blink_on) Change().text = ground_;
      if (second == 'O') line.pieces.push_back({.kind = HtmlPiece::Kind::Body, .text = std::string(tag)});
      if (second != 'R') break;
      plain_text += '\r';
      return Then::EndLine;
    case 'C': {
      HtmlPiece piece{.kind = HtmlPiece::Kind::Control, .control = ParseHtmlControl(tag)};
      const std::string& type = piece.control.type;
      const bool box = type == "CHECK" || type == "RADIO";
      piece.width = Scaled(box ? 16 : std::max(0, Bounded(piece.control.width)));
      piece.height = type == "EDIT" ? Metrics(Now()).height + Scaled(6)
                                    : Scaled(box               ? 16
                                             : type == "COMBO" ? 25
                                                               : 24);
      return TakeBlock(line, std::move(piece));
    }
    case 'E': Change().error = true; break;
    case 'F': OpenFont(tag); break;
    case 'H':
      if (second == 'I') {
        HtmlStyle& style = Change();
        style.old_text = std::exchange(style.text, clHighlightText);
        style.old_ground = std::exchange(style.ground, clHighlight);
      }
      if (second != 'R') break;
      line.rule = true;
      return Then::EndLine;
    case 'I':
      if (second == '>') look(fsItalic);
      if (second == 'N') x_ = std::max(x_, Scaled(ReadNumber(HtmlAttribute(tag, "X"), 0)));
      if (second == 'M') {
        HtmlPiece piece{.kind = HtmlPiece::Kind::Image, .text = std::string(tag)};
        piece.image = FindHtmlImage(tag, "SRC", request_);
        piece.width = Scaled(piece.image.size.cx);
        piece.height = Scaled(piece.image.size.cy);
        if (!piece.image.graphic) break;
        if (Contains(tag, "\"TOP")) line.text_place = HtmlLine::TextPlace::Top;
        if (Contains(tag, "\"MIDDLE")) line.text_place = HtmlLine::TextPlace::Middle;
        return TakeBlock(line, std::move(piece));
      }
      break;
    case 'L': return ListItem(line);
    case 'P': OpenParagraph(line, tag); break;
    case 'R': Change().angle = ReadNumber(HtmlAttribute(tag, "A"), 0); break;
    case 'S':
      if (second == '>') look(fsStrikeOut);
      if (second == 'H') Change().shadow = true;
      if (UpperCase(tag) == "<SUB>") Change().subscript = true;
      if (UpperCase(tag) == "<SUP>") Change().superscript = true;
      break;
    case 'U':
      if (second == '>')
        look(fsUnderline);
      else
        ++list_level_;
      break;
    case 'Z': Change().hidden = true; break;
    default: break;
  }
  return Then::Go;
}

HtmlLayout::Then HtmlLayout::CloseTag(char first, char second) {
  const HtmlStyle& base = styles_.front();
  const auto no_look = [this](unsigned bit) { Change().look &= ~bit; };
  switch (first) {
    case 'A': {
      HtmlStyle& style = Change();
      if (!request_.hover_only || style.link == request_.hover_link) style.look &= ~unsigned{fsUnderline};
      if (request_.hover_back_color != clNone) style.ground = clNone;
      if (!request_.selected) style.text = base.text;
      style.link = 0;
      style.target = {};
      break;
    }
    case 'B':
      if (second == '>')
        no_look(fsBold);
      else
        Change().text = base.text;
      break;
    case 'E': Change().error = false; break;
    case 'F': {
      HtmlStyle& style = Change();
      style.font = base.font;
      style.height = base.height;
      style.ground = clNone;
      if (!request_.selected) style.text = base.text;
      break;
    }
    case 'H': {
      HtmlStyle& style = Change();
      style.text = style.old_text;
      style.ground = style.old_ground;
      break;
    }
    case 'I': no_look(fsItalic); break;
    case 'P': paragraph_ = clNone; return Then::EndLine;
    case 'R': Change().angle = 0; break;
    case 'S':
      if (second == 'U') {
        HtmlStyle& style = Change();
        style.subscript = style.superscript = false;
      } else if (second == 'H') {
        Change().shadow = false;
      } else {
        no_look(fsStrikeOut);
      }
      break;
    case 'U':
      if (second != '>' && list_level_ > 0)
        --list_level_;
      else
        no_look(fsUnderline);
      break;
    case 'Z': Change().hidden = false; break;
    default: break;
  }
  return Then::Go;
}

void HtmlLayout::OpenFont(std::string_view tag) {
  constexpr int kLargest = 200;
  HtmlStyle& style = Change();
  if (const std::string_view face = HtmlAttribute(tag, "FACE"); !face.empty()) style.font = face;
  if (const std::string_view size = HtmlAttribute(tag, "SIZE"); !size.empty()) {
    int code = 0;
    const int number = static_cast<int>(std::clamp(Val(size, code), 0.0, double{kLargest}));
    const int points = number >= 1 && number <= 5 ? 6 + 2 * number : number;
    if (points > 0) style.height = -MulDiv(points, canvas_.Font().GetPixelsPerInch(), 72);
  }
  if (request_.selected) return;
  style.text = ReadColor(HtmlAttribute(tag, " COLOR"), style.text);
  style.ground = ReadColor(HtmlAttribute(tag, "BGCOLOR"), style.ground);
}

void HtmlLayout::OpenLink(std::string_view tag) {
  HtmlStyle& style = Change();
  style.link = ++links_;
  const size_t open = tag.find('"'), close = open == tag.npos ? tag.npos : tag.find('"', open + 1);
  if (close != tag.npos) style.target = tag.substr(open + 1, close - open - 1);

  const bool hovered = links_ == request_.hover_link;
  const bool decorated = !request_.hover_only || hovered;
  if (decorated) {
    style.look |= fsUnderline;
    if (request_.hover_back_color != clNone) style.ground = request_.hover_back_color;
    if (request_.hover_text_color != clNone) style.text = request_.hover_text_color;
  }
  const bool own_color = request_.hover_text_color != clNone && hovered && request_.hover_only;
  if (!request_.selected && !own_color) style.text = request_.link_color;
}

void HtmlLayout::OpenParagraph(HtmlLine& line, std::string_view tag) {
  const std::string align = UpperCase(HtmlAttribute(tag, "ALIGN"));
  if (align.find("RIGHT") != align.npos) align_ = taRightJustify;
  if (align.find("LEFT") != align.npos) align_ = taLeftJustify;
  if (align.find("CENTER") != align.npos) align_ = taCenter;
  indent_ = ReadNumber(HtmlAttribute(tag, "INDENT"), indent_);
  const TColor ground = ReadColor(HtmlAttribute(tag, "BGCOLOR"), clNone);
  if (ground != clNone) line.ground = paragraph_ = ground;
}

HtmlLayout::Then HtmlLayout::ListItem(HtmlLine& line) {
  if (has_item_) return Then::Wait;
  has_item_ = true;
  const int level = std::max(1, list_level_);
  HtmlPiece bullet{.kind = HtmlPiece::Kind::Bullet, .text = level % 2 ? "\xB7" : "o"};
  const int indent = std::max(Scaled(kListIndent), Metrics(Now()).Width("o "));
  bullet.x = x_ + indent * (level - 1);
  bullet.height = Metrics(Now()).height;
  bullet.style = static_cast<int>(styles_.size()) - 1;
  line.pieces.push_back(std::move(bullet));
  x_ += indent * level;
  return Then::Go;
}

}  // namespace quillbox
