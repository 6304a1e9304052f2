#pragma once

#include <string>
#include <vector>

#include "platform/ui/pictures.h"

namespace quillbox::el {

using TElFString = std::string;
using TElHTMLImageNeededEvent = TEvent<const TElFString&, const TBitmap*&>;  // the picture stays the handler's
using TElHTMLLinkClickEvent = TEvent<const TElFString&>;

enum RunKind { rkText, rkSoftBreak, rkLineBreak, rkParagraph, rkImage, rkRule, rkBullet, rkListIndent };
enum class LineAlignment { Left, Centre, Right };

// What a font tag changes.
struct TFontSettings {
  std::string name;
  int height = 0;
  TColor text_color = clWindowText, back_color = clNone;
};

// What one run hands on to the next.
struct RunFormat {
  TFontSettings font;
  TFontStyles style = 0;
  std::string reference;
  int ColorDepth = 0;  // above 0: its colours are its own, and stay when a caller paints with others
  int indent = 0;
  bool link = false, subscript = false, superscript = false;
};

// What a run that begins a line has besides.
struct TElHTMLBreakItem {
  LineAlignment alignment = LineAlignment::Left;
  int LineDescent = 0;
  int ListLevel = 0;
  int ListMark = 0;  // -1 on the lines of a bullet
};

// A piece of text in one format, a picture, a rule, or the beginning of a line, whose width and
// height are those of the whole line.
struct TElHTMLItem {
  RunKind Kind = rkText;
  RunFormat format;
  std::string text = {};  // of a picture: its source
  int width = 0, height = 0;
  TElHTMLBreakItem line = {};

  bool StartsLine() const {
    return Kind == rkSoftBreak || Kind == rkLineBreak || Kind == rkParagraph || Kind == rkBullet;
  }
};

// One parsed caption. The base settings count at parsing.
struct TElHTMLData {
  TColor LinkTextColor = clBlue, BaseTextColor = clWindowText, BaseBackColor = clNone;
  TFontStyles LinkFontStyle = fsUnderline, BaseFontStyle = 0;
  int BaseFontHeight = -11;
  int FontCharset = 0;
  std::string BaseFontName = "MS Sans Serif";
  TColor HoverBackColor = clBlack, HoverTextColor = clBlack;
  const TElHTMLItem* HoverRun = nullptr;  // parsing resets it

  std::vector<TElHTMLItem> Runs;
  TRect PaintArea;
  int ExtentWidth = 0, ExtentHeight = 0;

  void SetBaseFont(const TFont& font);
  void DressFont(TFont& font, const RunFormat& format) const;  // all but its colour
  const FontMetrics& MetricsOf(const RunFormat& format) const;
  void LayOut();
};

}  // namespace quillbox::el
