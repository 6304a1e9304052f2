#pragma once

#include <string>

#include "platform/base/component.h"

namespace quillbox {

// Sees every edited text of the grid that has it as its CellChecker. Descendants do the checking.
class TAdvStringGridCheck : public TComponent {
 public:
  using TComponent::TComponent;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  bool AutoCorrect = false;                                         // the grid calls Correct before OnCellValidate
  bool AutoMarkError = false;                                       // and MarkError after it
  bool GotoCell = false, UseCorrect = false, UseMarkError = false;  // for the descendants
  virtual std::string MarkError(int col, int row, const std::string& value) { return value; }
  virtual std::string Correct(int col, int row, const std::string& value) { return value; }
};

}  // namespace quillbox
