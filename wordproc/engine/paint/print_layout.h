#pragma once

#include "wordproc/engine/paint/text_paint.h"

namespace quillbox {
class TPrinter;
}

namespace quillbox::wp {

// For the time of a print job or a preview, the text is laid out for paper: on the reference
// device, as wide as the page. The window is left alone and is afterwards as it was.
//   const PrintLayout paper(engine);
//   for (int page = 0; page < engine.Layout.PageCount(); ++page) engine.Painter.PaintPage(...);
class [[nodiscard]] PrintLayout {
 public:
  explicit PrintLayout(TWPRTFTextPaint& engine);
  PrintLayout(const PrintLayout&) = delete;
  PrintLayout& operator=(const PrintLayout&) = delete;
  ~PrintLayout();

 private:
  TWPRTFTextPaint& engine_;
  PaintModes paint_mode_;
};

// Its whole sheet, at the printer's resolution.
PagePlacement PlacementOn(const TPrinter& printer);

// All pages, on paper of the document's size.
void PrintToPdf(TWPRTFTextPaint& engine, const std::string& file_name);

}  // namespace quillbox::wp
