#pragma once

#include <string>

#include "controls/grid/markup/html_pictures.h"
#include "platform/ui/graphics.h"

namespace quillbox {

// What a text in the small markup is drawn, measured or hit-tested with. The canvas's
// font is the base font, its brush the ground.
struct HtmlRequest {
  const TImageList* images = nullptr;
  const TPictureContainer* container = nullptr;
  THTMLPictureCache* cache = nullptr;
  TPoint hit;           // in canvas coordinates
  int focus_link = -1;  // this anchor + 1 gets a focus rectangle
  int hover_link = 0;   // with hover_only, the anchor that is decorated
  bool hover_only = false;
  bool measure_only = false;  // all lines, also below the rectangle
  bool hit_test_only = false;
  bool selected = false;  // colours of the text give way to those of the selection
  bool blink_on = true;
  bool word_wrap = true;
  bool mouse_down = false;  // a control under the point is drawn pressed
  bool printing = false;    // pictures are stretched by print_scale
  double print_scale = 1;
  int shadow_offset = 1;
  TColor link_color = clBlue;
  TColor hover_back_color = clNone, hover_text_color = clNone;
  TColor shadow_color = clGray;
};

struct HtmlResult {
  bool hit = false;    // the point lies on an anchor or a control
  std::string anchor;  // its target; "ctrl" on a control
  std::string plain_text;
  std::string focus_anchor;
  int width = 0, height = 0;
  int link_count = 0;
  int hit_link = -1;  // number of the anchor, from 1
  TRect hit_link_rect;
  TRect control_rect;
  std::string control_id, control_value, control_type;
};

HtmlResult DrawHtml(TCanvas& canvas, const std::string& text, const TRect& rect, const HtmlRequest& request);

}  // namespace quillbox
