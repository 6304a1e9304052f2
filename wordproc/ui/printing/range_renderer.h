#pragma once

#include <memory>

#include "platform/base/errors.h"
#include "platform/ui/graphics.h"

namespace quillbox::wp {

class TWPRTFTextPaint;

enum class RenderMode { Measure = 0, Draw = 1, Open = 2, Close = 4 };

// Pours the text into rectangles of any canvas, so many lines into each as fit. Between Open and
// Close it is wrapped only once; the editor's window is afterwards as it was.
class RangeRenderer {
 public:
  explicit RangeRenderer(TWPRTFTextPaint& engine);
  ~RangeRenderer();

  // The number of the first line that is left over; 0 at the end of the text. Raises
  // EWPEngineModeError in the mode rm1440.
  int RenderRange(TCanvas* canvas, const TRect& area, int start_line, RenderMode mode);
  int LastBottom() const { return last_bottom_; }  // of the last line taken, on the canvas

 private:
  class Session;
  TWPRTFTextPaint& engine_;
  std::unique_ptr<Session> session_;
  int last_bottom_ = 0;
};

}  // namespace quillbox::wp
