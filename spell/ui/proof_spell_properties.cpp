// The published properties that the checker's dialogs add.

#include "spell/checker/property_table.h"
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
          .Add(EnumerationField("DialogInitialPos", &T::DialogInitialPos,
                                {"ipScreenCenter", "ipUnderSelection", "ipAvoidControl", "ipUserDefined",
                                 "ipLastUserPos", "ipIgnore"}))
          .Add(EnumerationField("DialogSelectionAvoid", &T::DialogSelectionAvoid,
                                {"saNone", "saAvoid", "saAvoidUpDown", "saMove", "saMoveUpDown"}))
          .Field("DialogShowImmediate", &T::DialogShowImmediate)
          .Field("DialogShowModal", &T::DialogShowModal)
          .Field("SynchronousCheck", &T::SynchronousCheck)
          .Field("UseHourglassCursor", &T::UseHourglassCursor)
          .Add(SetField("CommandsVisible", &T::CommandsVisible, commands))
          .Add(SetField("CommandsEnabled", &T::CommandsEnabled, commands))
          .Add(ObjectField("UILanguageFontControls", &T::UILanguageFontControls))
          .Add(ObjectField("UILanguageFontText", &T::UILanguageFontText))
          .Field("UILanguageUseFonts", &T::UILanguageUseFonts);
  return info;
}

const ClassInfo& TNewLabel::Info() {
  static const ClassInfo info = ClassTable<TNewLabel>("TNewLabel", TLabel::Info())
                                    .Property("Caption", &TNewLabel::GetCaption, &TNewLabel::SetCaption);
  return info;
}

}  // namespace quillbox::spelling
