#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "controls/grid/markup/html_markup.h"
#include "controls/grid/markup/html_renderer.h"
#include "platform/ui/controls.h"

// Between markup and canvas: lines of pieces, each with its look. Private to the renderer.
namespace quillbox {

struct HtmlStyle {
  std::string font;
  int height = 0;
  TFontStyles look = 0;
  int angle = 0;
  TColor text = clBlack, ground = clNone;
  TColor old_text = clBlack, old_ground = clNone;  // before the highlight
  bool subscript = false, superscript = false, shadow = false, error = false, hidden = false;
  int link = 0;             // number of the anchor it is in; 0: none
  std::string_view target;  // of that anchor
};

struct HtmlImage {
  const TGraphic* graphic = nullptr;
  std::shared_ptr<const TBitmap> own;  // when nobody else keeps it
  TSize size;                          // at 96 pixels an inch
  bool listed = false;                 // out of an image list
};
HtmlImage FindHtmlImage(std::string_view tag, std::string_view attribute, const HtmlRequest& request);

struct HtmlPiece {
  enum class Kind { Text, Bullet, Image, Control, Body } kind = Kind::Text;
  int x = 0, width = 0, height = 0;
  int style = 0;          // its number in the layout
  std::string text = {};  // with "&" doubled; of images and the body their tag
  HtmlImage image = {};
  HtmlControl control = {};
};

struct HtmlLine {
  enum class TextPlace { Bottom, Middle, Top };
  std::vector<HtmlPiece> pieces;
  int width = 0, height = 0;
  int below = 0, above = 0;  // room for sub- and superscripts
  TextPlace text_place = TextPlace::Bottom;
  TAlignment align = taLeftJustify;
  int indent = 0;
  TColor ground = clNone;  // of the whole line
  bool rule = false;       // a horizontal line ends it
  int TotalHeight() const { return height + below + above; }
};

class HtmlLayout {
 public:
  // The canvas gives the base font; it is left as it was. The text must outlive the layout.
  HtmlLayout(TCanvas& canvas, std::string_view text, int width, const HtmlRequest& request);
  bool NextLine(HtmlLine& line);
  const HtmlStyle& Style(int number) const { return styles_[static_cast<size_t>(number)]; }
  const FontMetrics& Metrics(const HtmlStyle& style) const;
  int Scaled(int screen_pixels) const;  // in pixels of the device
  int LinkCount() const { return links_; }
  std::string plain_text;

 private:
  enum class Then { Go, EndLine, Wait };  // Wait: the tag belongs to the next line
  Then TakeRun(HtmlLine& line, std::string_view run);
  Then TakeTag(HtmlLine& line, std::string_view tag);
  Then OpenTag(HtmlLine& line, std::string_view tag, char first, char second);
  Then CloseTag(char first, char second);
  Then TakeBlock(HtmlLine& line, HtmlPiece piece);
  Then ListItem(HtmlLine& line);
  void OpenFont(std::string_view tag);
  void OpenLink(std::string_view tag);
  void OpenParagraph(HtmlLine& line, std::string_view tag);
  bool Fits(int width) const { return x_ + Scaled(indent_) + width < width_; }
  HtmlStyle& Change();  // a new style, so far like the current one
  const HtmlStyle& Now() const { return styles_.back(); }
  int TextWidth(std::string_view text);

  TCanvas& canvas_;
  std::string_view text_;
  size_t place_ = 0;  // what stands before it has been laid out
  size_t stop_ = 0;   // the next tag or line end
  int width_;
  const HtmlRequest& request_;
  TColor ground_;
  std::deque<HtmlStyle> styles_;  // they stay where they are; the first is the base, the last the current one
  int links_ = 0;
  int list_level_ = 0;
  TAlignment align_ = taLeftJustify;
  int indent_ = 0;
  TColor paragraph_ = clNone;
  // The line being laid out
  int x_ = 0;
  int trailing_blank_ = 0;
  bool after_blank_ = false;  // a new word may begin here
  bool has_item_ = false;
};

std::string DecodeHtmlText(std::string_view text);  // entities; a literal "&" becomes "&&"

}  // namespace quillbox
