#pragma once

#include <string>

#include "wordproc/engine/editing/par_changes.h"
#include "wordproc/engine/editing/part.h"

namespace quillbox::wp {

inline constexpr int kUnchanged = -1000;  // for a measure that is to stay as it is

enum class CellProp : std::uint8_t { Name, Command, Value };
using CellProps = EnumSet<CellProp, std::uint8_t>;

// Formats of the selection; paragraph formats concern Marking.TargetParagraphs. Measures are twips.
// Each call is one undo step; a ReadOnly engine ignores them all.
class SelectionFormats : public EditingPart {
 public:
  using EditingPart::EditingPart;

  // These two answer false when they were ignored.
  bool ApplyCharAttrs(const TWPCharAttrRecord& attr, AttrChanges mask);
  bool ApplyParAttrs(const ParProperties& record, ParChanges mask);  // the record has the borders too

  // `visible_only`, while a marker is dragged: only paragraphs that begin in the window.
  void SetSelectionIndents(bool visible_only, int first, int left, int right);
  void SetSelectionTabs(const TabSet& slots, bool clear);  // adds them, or takes them away

  // Of the tables that have a cell among the paragraphs. `no_reformat` leaves showing it to the caller.
  void SetSelectedTableBounds(bool no_reformat, int left, int right);
  void SetCellProps(const std::string& name, const std::string& command, CellProps mask, int value);

  void SetPageLayout(int left, int right, int top, int bottom, int width, int height);

 private:
  void Show(bool scroll);
};

}  // namespace quillbox::wp
