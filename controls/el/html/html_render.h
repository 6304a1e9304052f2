#pragma once

#include <optional>
#include <string_view>

#include "controls/el/html/html_data.h"

namespace quillbox::el {

// Colours of a caller for the runs that have none of their own.
struct CaptionColors {
  TColor text = clWindowText, back = clNone, hover_text = clHighlightText, hover_back = clHighlight;
};

// Parses, paints and hit-tests captions in a small HTML: b, i, u, strikeout, sub, sup, font, a, p, br,
// hr, img, ul, li. `origin` is how far the caption is scrolled; points count from the area's corner.
class TElHTMLRender : public TObject {
 public:
  void ParseCaption(std::string_view text, int max_width = 0, bool wrap_words = false) {
    if (ActiveCaption) ParseCaptionInto(text, max_width, wrap_words, *ActiveCaption);
  }
  void ParseCaptionInto(std::string_view text, int max_width, bool wrap_words, TElHTMLData& target);

  // Text colours are made to stand out against `adjust_from`, unless that is clNone.
  void PaintCaption(TCanvas& canvas, TPoint origin, const TRect& area, TColor adjust_from = clNone) {
    PaintCaptionColored(canvas, origin, area, std::nullopt, adjust_from);
  }
  void PaintCaptionColored(TCanvas& canvas, TPoint origin, const TRect& area,
                           const std::optional<CaptionColors>& colors, TColor adjust_from);

  const TElHTMLItem* RunAt(TPoint point, TPoint origin, const TRect& area) const;
  bool LinkAt(TPoint point, TPoint origin, const TRect& area, std::string& reference) const;
  virtual void RequestImage(const std::string& source, const TBitmap*& image);

  TElHTMLData OwnCaption;
  TElHTMLData* ActiveCaption = &OwnCaption;  // a caller may point it at one of his own
  TElHTMLImageNeededEvent OnImageNeeded;
};

TColor AdjustTextColor(TColor color, TColor against);

}  // namespace quillbox::el
