#pragma once

#include <memory>
#include <string>

#include "platform/ui/graphics.h"

namespace quillbox {

// Reads, measures and draws the RTF of cells with the word processor's engine, which is made for
// the first such cell. What cannot be read is an empty text.
class RichCellText {
 public:
  RichCellText();
  ~RichCellText();

  std::string Plain(const std::string& rtf);
  // In pixels at 96 to the inch. Width 0: lines end only where paragraphs do.
  TSize Measure(const std::string& rtf, int width);
  // The canvas maps pixels. An ink other than clNone takes the place of all colours of the text.
  void Draw(TCanvas& canvas, const std::string& rtf, const TRect& rect, double pixels_per_inch,
            TColor ink = clNone);

 private:
  struct Engine;
  Engine& Loaded(const std::string& rtf);
  std::unique_ptr<Engine> engine_;
};

}  // namespace quillbox
