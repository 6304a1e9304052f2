#pragma once

#include "platform/ui/input.h"

namespace quillbox::memo {

class TKeywordMemo;

// What keys do in a memo. True: the key is used up.
bool HandleKeyDown(TKeywordMemo& memo, int key, TShiftState shift);
void HandleCharacter(TKeywordMemo& memo, char character);

}  // namespace quillbox::memo
