#pragma once

#include <functional>

#include "platform/ui/metafile/drawing.h"

namespace quillbox::metafile {

// Keeps what `draw` does on a canvas of this size. (recording_canvas.cpp)
Drawing RecordDrawing(int width, int height, const std::function<void(TCanvas&)>& draw);

}  // namespace quillbox::metafile
