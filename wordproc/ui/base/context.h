#pragma once

#include <functional>
#include <string>

#include "platform/base/component.h"
#include "wordproc/ui/base/tools_context.h"

namespace quillbox {
class TFindDialog;
class TReplaceDialog;
}  // namespace quillbox

namespace quillbox::wp {

class TWPCustomRichText;

// All that the editors of the program share.
struct WordProcContext : ToolsContext {
  WordProcContext();

  TRef<TWPCustomRichText> ActiveEditor;  // activated last: it has the tools and the two dialogs

  // Made when first needed, and owned by the application.
  TRef<TFindDialog> FindDialog;
  TRef<TReplaceDialog> ReplaceDialog;

  // Takes the place of an editor's own open dialog. The editor has asked about unsaved changes by
  // then. True: a text was loaded.
  std::function<bool(TWPCustomRichText& editor, bool insert, bool ask, const std::string& folder)> OpenProcedure;
};

WordProcContext& WPContext();

// That editor, or without one the active one; null when there is neither.
TWPCustomRichText* GetActiveRichText(TWPCustomRichText* editor = nullptr);
inline bool ActiveRichTextAvailable(TWPCustomRichText* editor = nullptr) {
  return GetActiveRichText(editor) != nullptr;
}

}  // namespace quillbox::wp
