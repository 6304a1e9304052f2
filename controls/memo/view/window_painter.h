#pragma once

#include "platform/ui/graphics.h"

namespace quillbox::memo {

class TKeywordMemo;

// What the memo's window shows inside the canvas's clip: ground, lines, selection and marks.
void PaintMemo(TKeywordMemo& memo, TCanvas& canvas);

}  // namespace quillbox::memo
