#pragma once

#include <optional>

#include "platform/ui/controls.h"
#include "platform/ui/pictures.h"
#include "wordproc/document/objects/object.h"

// Between objects, which know no device, and canvases, windows and graphics.
namespace quillbox::wp {

TCanvas* CanvasOf(const TWPObject& object);      // the one that it is being painted on; else null
int PixelOf(const TWPObject& object);            // a pixel of the screen in those of that canvas; at least 1
TWinControl* WindowOf(const TWPObject& object);  // its editor's; null without one
void AssignObjectFont(TFont& font, const TWPObject& object);  // at the editor's zoom

// Of a TBitmap or TMetafile, or a TPicture or TImage with one; empty for an empty one. Anything else has none,
// and the second raises.
//   image.SetPicture(PictureOf(bitmap));
std::optional<Picture> PictureOfGraphic(const TPersistent& source);
Picture PictureOf(const TPersistent& source);

}  // namespace quillbox::wp
