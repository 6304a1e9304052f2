#include "controls/grid/editing/typing.h"

#include "platform/base/ansi.h"
#include "platform/ui/forms.h"

namespace quillbox {

bool AcceptsTyped(TEditorType type, const TCustomEdit& edit, char character) {
  const bool decimal = type == edFloat || type == edFloatEditBtn;
  const bool is_signed = decimal || type == edNumeric || type == edNumericEditBtn;
  if (!is_signed && type != edPositiveNumeric) return true;
  if (static_cast<unsigned char>(character) < ' ' || (character >= '0' && character <= '9')) return true;
  const std::string kept = edit.GetText().erase(edit.GetSelStart(), edit.GetSelLength());
  if (character == '-') {
    if (is_signed && edit.GetSelStart() == 0 && kept.find('-') == std::string::npos) return true;
  } else if (decimal) {
    return (character == '.' || character == ',') && kept.find_first_of(".,") == std::string::npos;
  }
  Beep();
  return false;
}

std::optional<Completion> CompleteFrom(const TStrings& items, const std::string& typed, bool case_sensitive) {
  constexpr size_t kLongestRest = 255;
  if (typed.empty()) return std::nullopt;
  const auto folded = [&](const std::string& text) { return case_sensitive ? text : AnsiUpperCase(text); };
  const std::string wanted = folded(typed);
  for (int i = 0; i < items.GetCount(); ++i) {
    const std::string item = items.Get(i);
    if (folded(item.substr(0, typed.size())) == wanted)
      return Completion{i, typed + item.substr(typed.size(), kLongestRest)};
  }
  return std::nullopt;
}

}  // namespace quillbox
