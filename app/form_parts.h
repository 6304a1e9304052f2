#pragma once

#include <string>
#include <utility>
#include <vector>

#include "platform/ui/std_controls.h"

namespace quillbox {

// A label and the control behind it, which takes the focus for the label's letter.
template <class T, class... Args>
T* MakeLabelled(TWinControl* parent, const std::string& caption, Args&&... args) {
  auto* label = Make<TLabel>(parent, caption);
  T* control = Make<T>(parent, std::forward<Args>(args)...);
  label->FocusControl = control;
  return control;
}

// A labelled drop-down list that stands on its first item.
inline TComboBox* AddChoice(TWinControl* parent, const std::string& caption,
                            const std::vector<std::string>& items) {
  auto* list = MakeLabelled<TComboBox>(parent, caption);
  for (const auto& item : items) list->Items().Add(item);
  list->SetItemIndex(items.empty() ? -1 : 0);
  return list;
}

}  // namespace quillbox
