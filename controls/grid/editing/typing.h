#pragma once

#include <optional>
#include <string>

#include "controls/grid/grid_types.h"
#include "platform/ui/text_controls.h"

// Rules for typed text that several editors share.
namespace quillbox {

// Whether the character may go where the selection of `edit` is. Types that are no numbers take all.
// A refusal beeps, except for stray characters in decimal numbers.
bool AcceptsTyped(TEditorType type, const TCustomEdit& edit, char character);

struct Completion {
  int item = 0;
  std::string text;  // as typed, and the rest of the item
};
std::optional<Completion> CompleteFrom(const TStrings& items, const std::string& typed, bool case_sensitive);

}  // namespace quillbox
