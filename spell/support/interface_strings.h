#pragma once

#include <cstdint>
#include <string>

namespace quillbox::spelling {

enum TSpellLanguageType : std::uint8_t {
  ltEnglish,
  ltSwedish,
  ltBrPort,
  ltAfrikaans,
  ltGerman,
  ltSpanish,
  ltRussian,
  ltCzech,
  ltDutch,
  ltDanish,
  ltPolish,
  ltNorwegianBok,
  ltFrench
};

// The first ten name the options, in their order.
enum TSpellLanguageString : std::uint8_t {
  lsLiveSpelling,
  lsLiveCorrect,
  lsIgnoreUpcase,
  lsIgnoreNumbers,
  lsIgnoreHtml,
  lsIgnoreInternet,
  lsIgnoreQuoted,
  lsIgnoreAbbreviations,
  lsPrimaryOnly,
  lsPromptRepeated,
  lsConfirmation,
  lsConfirmDelete,
  lsInternalName,
  lsSpelling,
  lsSpellingOptions,
  lsDictionaries,
  lsInternalTitle,
  lsNewTitle,
  lsNotFound,
  lsRepeatedWord,
  lsReplaceWith,
  lsSuggestions,
  lsUndo,
  lsOptions,
  lsIgnoreAll,
  lsIgnore,
  lsChangeAll,
  lsChange,
  lsAdd,
  lsAutoCorrect,
  lsHelp,
  lsCancel,
  lsResetDefaults,
  lsOptionsGroup,
  lsDictionariesGroup,
  lsName,
  lsFilename,
  lsCustomDictionary,
  lsDictionariesButton,
  lsLocate,
  lsChooseFolder,
  lsCustomGroup,
  lsEdit,
  lsDelete,
  lsNew,
  lsOK,
  lsEnterName,
  lsAddedWords,
  lsAddedWordsHint,
  lsIgnoreThisWord,
  lsAutoCorrectPairs,
  lsAutoCorrectHint,
  lsReplace,
  lsWith,
  lsExcludedWords,
  lsExcludedHint,
  lsExcludeThisWord,
  lsComplete,
  lsWordsChecked,
  lsCheckRest,
  lsNoSuggestions,
  lsMenuIgnore,
  lsMenuIgnoreAll,
  lsMenuAdd,
  lsMenuChangeAll,
  lsMenuAutoCorrect,
  lsMenuSpelling
};

// In the process code page, and in English when that lacks the letters of the language. Empty for an unknown number
// or language.
std::string GetInterfaceString(TSpellLanguageString id, TSpellLanguageType language);

}  // namespace quillbox::spelling
