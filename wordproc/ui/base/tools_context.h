#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/ui/std_controls.h"
#include "wordproc/document/defs/options.h"
#include "wordproc/ui/printing/printer_wrapper.h"

namespace quillbox::wp {

class TWPToolBar;

// Where a program that wants other texts than the built-in ones keeps them.
struct Localization {
  using FormHook = std::function<void(const std::string& key, TForm&, bool, bool, bool)>;
  FormHook WPLocalizeLoadForm, WPLocalizeSaveForm;
  std::function<bool(const std::string& key, std::string& text)> WPLocalizeLoadString;
  std::function<void(const std::string& key, const std::string& text)> WPLocalizeSaveString;
  std::function<bool(const std::string& key, TStrings&, int& tag)> WPLocalizeLoadStrings;
  std::function<void(const std::string& key, const TStrings&, int tag)> WPLocalizeSaveStrings;
  // All messages and action texts. Who has texts of his own puts himself in front and calls these.
  std::function<void()> WPLocalizeLoadAll, WPLocalizeSaveAll;
  bool WPLocalizeFormsOnCreate = false;
  bool WPLocalizeFormsOnDestroy = false;
  std::string LoadFolder, SaveFolder;
};

// A background: a picture, or without one a grey gradient.
struct Shading {
  bool Plain = false;  // neither
  bool ShadeBothWays = false;
  bool Horizontal = false;
  bool ImageTiled = false;
  TRef<TImage> Image;
};

// What toolbars, dialogs and printing share: a part of WPContext().
struct ToolsContext {
  PrintingState Printing;
  Localization Localize;
  Shading DialogShading{true, false, false, false, {}};
  std::optional<TWPEditUnit> DialogUnit;  // once the user has chosen one
  // Asked before a dialog shows: the editor, whether it may, the window, the dialog component.
  TEvent<TObject*, bool&, TForm&, TComponent&> OnBeforeDialog;
  std::vector<TWPToolBar*> WPToolBarList;
  std::function<void()> WPActionTextsChanged;  // after they were loaded, and the toolbars have them
};

}  // namespace quillbox::wp
