#include "wordproc/ui/toolbar/action_texts.h"

#include <vector>

#include "wordproc/ui/base/context.h"
#include "wordproc/ui/dialogs/localization.h"
#include "wordproc/ui/toolbar/tool_bar.h"

namespace quillbox::wp {
namespace {

struct Action {
  const char* name;
  int group;
  int number;
  const char* caption;
};

// In the order in which they are saved and loaded.
constexpr Action kActions[] = {
    {"wpaZoomOut", 0x500, 6, "Zoom Out"},
    {"wpaZoomIn", 0x500, 5, "Zoom In"},
    {"wpaBBottom", 0x800, 5, "Bottom Borders"},
    {"wpaBInner", 0x800, 16, "Inner Borders"},
    {"wpaBLeft", 0x800, 3, "Left Borders"},
    {"wpaBAllOff", 0x800, 2, "Switch Borders Off"},
    {"wpaBAllOn", 0x800, 15, "Switch Borders On"},
    {"wpaBOuter", 0x800, 17, "Outer Borders"},
    {"wpaBRight", 0x800, 6, "Right Borders"},
    {"wpaBTop", 0x800, 4, "Top Borders"},
    {"wpaBullets", 0x900, 1, "Bullets"},
    {"wpaCancel", 0x600, 6, "Cancel"},
    {"wpaCenter", 0x200, 4, "Center"},
    {"wpaClose", 0x400, 5, "Close"},
    {"wpaCopy", 0x300, 1, "Copy"},
    {"wpaCreateTable", 0x800, 1, "Create Table"},
    {"wpaCut", 0x300, 2, "Cut"},
    {"wpaDecIndent", 0x900, 4, "Prior Level"},
    {"wpaDelete", 0x600, 4, "Del"},
    {"wpaCombineCell", 0x800, 14, "Combine Cells"},
    {"wpaAdd", 0x600, 3, "Add"},
    {"wpaDelRow", 0x800, 9, "Delete Row"},
    {"wpaEdit", 0x600, 5, "Edit"},
    {"wpaExit", 0x400, 1, "Exit"},
    {"wpaSearch", 0x300, 6, "Find"},
    {"wpaFitHeight", 0x500, 4, "Fit to Page Height"},
    {"wpaFitWidth", 0x500, 3, "Fit to Page Width"},
    {"wpaSellAll", 0x300, 4, "Select All"},
    {"wpaHidden", 0x100, 9, "Hidden"},
    {"wpaIncIndent", 0x900, 3, "Next Level"},
    {"wpaSplitCells", 0x800, 13, "Split Cell"},
    {"wpaInsRow", 0x800, 8, "Insert Row"},
    {"wpaItalic", 0x100, 3, "Italic"},
    {"wpaBold", 0x100, 2, "Bold"},
    {"wpaJustified", 0x200, 3, "Justified"},
    {"wpaLeft", 0x200, 1, "Left"},
    {"wpaProtected", 0x100, 11, "Protected"},
    {"wpaNew", 0x400, 2, "New"},
    {"wpaNext", 0x600, 1, "Next"},
    {"wpaNorm", 0x100, 1, "Normal"},
    {"wpaNumbers", 0x900, 2, "Numbers"},
    {"wpaOpen", 0x400, 3, "Open"},
    {"wpaPaste", 0x300, 3, "Paste"},
    {"wpaOK", 0x600, 9, "Post"},
    {"wpaUndo", 0x300, 9, "Undo"},
    {"wpaToEnd", 0x600, 8, "To End"},
    {"wpaToStart", 0x600, 7, "To Start"},
    {"wpaBack", 0x600, 2, "Previous"},
    {"wpaPrint", 0x500, 1, "Print"},
    {"wpaPriorPage", 0x500, 8, "Prior Page"},
    {"wpaPrinterSetup", 0x500, 2, "Printer Setup"},
    {"wpaNextPage", 0x500, 7, "Next Page"},
    {"wpaReplace", 0x300, 7, "Replace"},
    {"wpaRight", 0x200, 2, "Right"},
    {"wpaRTFCode", 0x100, 10, "RTF-Code"},
    {"wpaSave", 0x400, 4, "Save"},
    {"wpaHideSelection", 0x300, 5, "Hide Selection"},
    {"wpaSelectColumn", 0x800, 12, "Select Column"},
    {"wpaSelectRow", 0x800, 7, "Select Row"},
    {"wpaFindNext", 0x300, 10, "Find Next"},
    {"wpaSpellcheck", 0x300, 8, "Spellcheck"},
    {"wpaUnderline", 0x100, 4, "Underlined"},
    {"wpaStrikeout", 0x100, 6, "Strike Out"},
    {"wpaSubscript", 0x100, 8, "Subscript"},
    {"wpaSuperscript", 0x100, 7, "Superscript"},
    {"wpaInsCol", 0x800, 11, "Insert Column"},
    {"wpaDelCol", 0x800, 10, "Delete Column"},
    {"wpaPrintDialog", 0x500, 9, "Print Dialog"},
    {"wpaDeleteText", 0x300, 11, "Delete Text"},
    {"wpaRedo", 0x300, 12, "Redo"},
    {"wpaInsertNumber", 0xA00, 1, "Insert Number"},
    {"wapInsertField", 0xA00, 2, "Insert Field"},
    {"wpaIsOutline", 0x900, 5, "Include in Outline"},
    {"wpaOutlineUp", 0x900, 6, "Outline Level Up"},
    {"wpaOutlineDown", 0x900, 7, "Outline Level Down"},
    {"wpaEditHyperlink", 0xA00, 3, "Edit Hyperlink"},
    {"wpaHyperlinkStyle", 0x100, 5, "Hyperlink Style"},
    {"wpaSpellAsYouGo", 0x300, 13, "Spell-As-You-Go"},
    {"wpaStartThesaurus", 0x300, 14, "Thesaurus"},
    {"wpaFontSelection", 0xB00, 1, "Font Name"},
    {"wpaFontSizeSelection", 0xB00, 2, "Font Size"},
    {"wpaFontColorSelection", 0xB00, 3, "Font Color"},
    {"wpaFontBKColorSelection", 0xB00, 4, "Character Background"},
    {"wpaParColorSelection", 0xB00, 10, "Paragraph Background"},
    {"wpaParStyleSelection", 0xB00, 84, "Paragraph Style"},
    {"wpaParProtect", 0x700, 1, "Protect Paragraph"},
    {"wpaParKeep", 0x700, 2, "Keep Paragraph together"},
};

struct ActionText {
  Action action;
  std::string caption;
  std::string hint;

  std::string Key() const { return std::string("WPAction/") + action.name; }
};

std::vector<ActionText>& Texts() {
  static std::vector<ActionText> texts = [] {
    std::vector<ActionText> built_in;
    for (const Action& action : kActions) built_in.push_back({action, action.caption, action.caption});
    return built_in;
  }();
  return texts;
}

}  // namespace

bool WPGetActionText(int group, int number, std::string& caption, std::string& hint) {
  caption.clear();
  hint.clear();
  for (const ActionText& text : Texts()) {
    if (text.action.group != group || text.action.number != number) continue;
    caption = text.caption;
    hint = text.hint;
    return true;
  }
  return false;
}

void WPSaveActionTexts() {
  const auto& save = WPLocalization().WPLocalizeSaveStrings;
  if (!save) return;
  for (const ActionText& text : Texts()) {
    TStringList lines;
    lines.Add("C=" + text.caption);
    lines.Add("H=" + text.hint);
    save(text.Key(), lines, 0);
  }
}

void WPLoadActionTexts() {
  const auto& load = WPLocalization().WPLocalizeLoadStrings;
  if (!load) return;
  for (ActionText& text : Texts()) {
    TStringList lines;
    int tag = 0;
    if (!load(text.Key(), lines, tag)) continue;
    text.caption = lines.GetValue("C");
    text.hint = lines.GetValue("H");
  }
  for (TWPToolBar* tool_bar : WPContext().WPToolBarList) tool_bar->UpdateHints();
  if (const auto& listener = WPContext().WPActionTextsChanged) listener();
}

}  // namespace quillbox::wp
