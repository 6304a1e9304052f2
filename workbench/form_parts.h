#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "platform/ui/captions.h"
#include "platform/ui/forms.h"
#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"

// What the program's windows are put together from.
namespace quillbox::workbench {

// Every command button of the program is made here, so that its look can change in one
// place. `glyph` is a name of NamedGlyph; it, the caption and the hint may be empty.
TButton* AddButton(TWinControl* parent, const std::string& caption, const std::string& glyph,
                   const std::string& hint, std::function<void()> on_click);

// A frame with a caption; returns the column inside it.
TColumn* AddGroup(TWinControl* parent, const std::string& caption);

// A label and the control behind it, which takes the focus for the label's letter.
template <class T, class... Args>
T* MakeLabelled(TWinControl* parent, const std::string& caption, Args&&... args) {
  auto* label = Make<TLabel>(parent, caption);
  T* control = Make<T>(parent, std::forward<Args>(args)...);
  label->FocusControl = control;
  return control;
}

// A labelled drop-down list that stands on its first item.
TComboBox* AddChoice(TWinControl* parent, const std::string& caption, const std::vector<std::string>& items);

// What a result lacks, above or below it. Hidden at first.
TLabel* AddWarning(TWinControl* parent);

// ---- Dialogs ----
//   TColumn* column = MakeDialogFrame(*this, "Export");
//   ...
//   AddOkCancel(column, [this] { CheckEntries(); });

// Gives a form its caption, a dialog's border and its place over the window that opens it;
// returns the column that fills it.
TColumn* MakeDialogFrame(TForm& form, const std::string& caption);

// The default button of a dialog. `check` may raise: the user reads why, and the dialog stays.
TButton* AddOkButton(TButtonRow* row, const std::string& caption, std::function<void()> check = {});
TButtonRow* AddOkCancel(TColumn* column, std::function<void()> check = {});

}  // namespace quillbox::workbench
