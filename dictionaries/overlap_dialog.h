#pragma once

#include "engine/engine.h"
#include "platform/ui/forms.h"

namespace quillbox {

// Whether words may count for several categories. Who aborts gets to see them.
OverlapAnswer AskAboutOverlaps(const OverlapQuestion& question);

// "List of Overlaps"
class TOverlapDlg : public TForm {
 public:
  explicit TOverlapDlg(const std::vector<std::string>& lines);
};

}  // namespace quillbox
