// The published properties that the checker's dialogs add.

#include "platform/base/properties.h"
#include "spell/ui/dialog_control.h"
#include "spell/ui/new_label.h"
#include "spell/ui/proof_spell.h"

namespace quillbox::spelling {

const ClassInfo& TProofSpell3::Info() {
  using T = TProofSpell3;
  static const std::vector<std::string> commands = {"sdcIgnore",
                                                    "sdcIgnoreAll",
                                                    "sdcChange",
                                                    "sdcChangeAll",
                                                    "sdcAdd",
                                                    "sdcAutoCorrect",
                                                    "sdcUndo",
                                                    "sdcHelp",
                                                    "sdcCancel",
                                                    "sdcOptions",
                                                    "sdcCustomDictionary",
                                                    "sdcCustomDictionaries",
                                                    "sdcConfigOK",
                                                    "sdcAddedEdit",
                                                    "sdcAutoCorrectEdit",
                                                    "sdcExcludedEdit",
                                                    "sdcInternalEdit",
                                                    "sdcMainDictFolderBrowse",
                                                    "sdcResetDefaults"};
  const PropertyValue no_help = std::int64_t{0};
  static const ClassInfo info =
      ClassTable<T>("TProofSpell3", TProofSpell3Base::Info())
          .Field("HelpFile", &T::HelpFile)
          .Field("HelpCtxSpellDialog", &T::HelpCtxSpellDialog, no_help)
          .Field("HelpCtxConfigDialog", &T::HelpCtxConfigDialog, no_help)
          .Field("HelpCtxDictionariesDialog", &T::HelpCtxDictionariesDialog, no_help)
          .Field("HelpCtxDictionaryEditDialog", &T::HelpCtxDictionaryEditDialog, no_help)
          .Enumeration("DialogInitialPos",
                       {"ipScreenCenter", "ipUnderSelection", "ipAvoidControl", "ipUserDefined", "ipLastUserPos",
                        "ipIgnore"},
                       &T::DialogInitialPos)
          .Enumeration("DialogSelectionAvoid", {"saNone", "saAvoid", "saAvoidUpDown", "saMove", "saMoveUpDown"},
                       &T::DialogSelectionAvoid)
          .Field("DialogShowImmediate", &T::DialogShowImmediate)
          .Field("DialogShowModal", &T::DialogShowModal)
          .Field("SynchronousCheck", &T::SynchronousCheck)
          .Field("UseHourglassCursor", &T::UseHourglassCursor)
          .Set("CommandsVisible", commands, &T::CommandsVisible)
          .Set("CommandsEnabled", commands, &T::CommandsEnabled)
          .Object("UILanguageFontControls", &T::UILanguageFontControls)
          .Object("UILanguageFontText", &T::UILanguageFontText)
          .Field("UILanguageUseFonts", &T::UILanguageUseFonts);
  return info;
}

const ClassInfo& TConfigurationDialogCtrl::Info() {
  static const ClassInfo info = ClassTable<TConfigurationDialogCtrl>("TConfigurationDialogCtrl", TComponent::Info())
                                    .ReadOnlyText("Version", Version());
  return info;
}

const ClassInfo& TNewLabel::Info() {
  static const ClassInfo info = ClassTable<TNewLabel>("TNewLabel", TLabel::Info())
                                    .Property("Caption", &TNewLabel::GetCaption, &TNewLabel::SetCaption);
  return info;
}

}  // namespace quillbox::spelling
