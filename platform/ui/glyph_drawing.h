#pragma once

#include "platform/ui/pictures.h"

namespace quillbox {

// A picture in the manner of NamedGlyph, for those who bring their own. Drawings lie on a field
// of 16 x 16:
//   M x y  starts a line            L x y  goes on to there
//   C x y x y x y  is a curve       Z      closes the line
//   O x y r  is a circle            R x y w h r  a rectangle with round corners
//   D x y r  a filled dot           F      fills the shape before it
//   W w  the width of what follows  P p    its opacity, 0 to 1
TBitmap DrawnGlyph(const char* drawing, int size = 16, TColor color = clBtnText);

}  // namespace quillbox
