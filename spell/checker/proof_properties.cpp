// The published properties of the checker without a window.

#include "platform/base/properties.h"
#include "spell/checker/proof_spell_base.h"

namespace quillbox::spelling {
namespace {

using Spell = TProofSpell3Base;

// No text equals that: the name or path is stored when it was emptied, too.
constexpr bool kAlwaysStored = false;

PropertyInfo ReadOnly(std::string name, bool (Spell::*getter)() const) {
  PropertyInfo property;
  property.name = std::move(name);
  property.kind = PropertyKind::Boolean;
  property.get = [getter](const TPersistent& object) { return (static_cast<const Spell&>(object).*getter)(); };
  return property;
}

}  // namespace

const ClassInfo& SpellSettings::Info() {
  using T = SpellSettings;
  static const std::vector<std::string> options = {
      "soLiveSpelling",  "soLiveCorrect", "soUpcase",   "soNumbers", "soHTML",  "soInternet", "soQuoted",
      "soAbbreviations", "soPrimaryOnly", "soRepeated", "soUser1",   "soUser2", "soUser3",    "soUser4"};
  static const ClassInfo info =
      ClassTable<T>("SpellSettings", TComponent::Info())
          .Enumeration("ConfigStorage", {"csFile", "csRegistry", "csCallback", "csNone"}, &T::GetConfigStorage,
                       &T::SetConfigStorage)
          .Property("ConfigID", &T::GetConfigID, &T::SetConfigID, kAlwaysStored)
          .Property("ConfigFilename", &T::GetConfigFilename, &T::SetConfigFilename, kAlwaysStored)
          .Property("ConfigRegistryKey", &T::GetConfigRegistryKey, &T::SetConfigRegistryKey, kAlwaysStored)
          .Object("ConfigDictionaryDir", &T::ConfigDictionaryDir)
          .Set("ConfigAvailableOptions", options, &T::ConfigAvailableOptions)
          .Field("ConfigUserOption1", &T::ConfigUserOption1)
          .Field("ConfigUserOption2", &T::ConfigUserOption2)
          .Field("ConfigUserOption3", &T::ConfigUserOption3)
          .Field("ConfigUserOption4", &T::ConfigUserOption4)
          .Field("ConfigUseMSWordCustom", &T::ConfigUseMSWordCustom)
          .Object("ConfigDefaultMain", &T::ConfigDefaultMain)
          .Object("ConfigDefaultCustom", &T::ConfigDefaultCustom)
          .Field("ConfigDefaultActiveCustom", &T::ConfigDefaultActiveCustom, kAlwaysStored)
          .Set("ConfigDefaultOptions", options, &T::ConfigDefaultOptions)
          .Field("ConfigDefaultUseMSWordCustom", &T::ConfigDefaultUseMSWordCustom)
          .Enumeration("UILanguage",
                       {"ltEnglish", "ltSwedish", "ltBrPort", "ltAfrikaans", "ltGerman", "ltSpanish", "ltRussian",
                        "ltCzech", "ltDutch", "ltDanish", "ltPolish", "ltNorwegianBok", "ltFrench"},
                       &T::UILanguage);
  return info;
}

const ClassInfo& SpellDictionaries::Info() {
  using T = SpellDictionaries;
  static const ClassInfo info =
      ClassTable<T>("SpellDictionaries", SpellSettings::Info())
          .Field("SuggestionsAutoReplace", &T::SuggestionsAutoReplace)
          .Property("SuggestionsLearning", &T::GetSuggestionsLearning, &T::SetSuggestionsLearning)
          .Property("SuggestionsLearningDict", &T::GetSuggestionsLearningDict, &T::SetSuggestionsLearningDict,
                    kAlwaysStored)
          .Field("MaxSuggestions", &T::MaxSuggestions)
          .Property("KeepDictionariesActive", &T::GetKeepDictionariesActive, &T::SetKeepDictionariesActive)
          .Field("PhoneticSuggestions", &T::PhoneticSuggestions)
          .Property("PhoneticMaxDistance", &T::GetPhoneticMaxDistance, &T::SetPhoneticMaxDistance)
          .Property("PhoneticDivisor", &T::GetPhoneticDivisor, &T::SetPhoneticDivisor)
          .Property("PhoneticDepth", &T::GetPhoneticDepth, &T::SetPhoneticDepth)
          .Property("MappingDictionaryName", &T::GetMappingDictionaryName, &T::SetMappingDictionaryName)
          .Field("MappingAutoReplace", &T::MappingAutoReplace);
  return info;
}

const ClassInfo& TProofSpell3Base::Info() {
  static const ClassInfo info =
      ClassTable<Spell>("TProofSpell3Base", SpellDictionaries::Info())
          .Add(ReadOnly("LiveSpelling", &Spell::LiveSpelling))
          .Add(ReadOnly("LiveCorrect", &Spell::LiveCorrect))
          .Property("QuoteChars", &Spell::GetQuoteChars, &Spell::SetQuoteChars, kAlwaysStored)
          .Enumeration("EndMessage", {"emNever", "emAlways", "emExceptCancel", "emNoDialog"}, &Spell::EndMessage)
          .Enumeration("EndCursorPosition", {"epHome", "epOriginal", "epNoModify"}, &Spell::EndCursorPosition)
          .Field("EndMessageWordCount", &Spell::EndMessageWordCount)
          .Field("MaxUndo", &Spell::MaxUndo)
          .Field("UseExcludeWords", &Spell::UseExcludeWords)
          .Field("UseAutoCorrectFirst", &Spell::UseAutoCorrectFirst)
          .Field("RecheckReplacedWords", &Spell::RecheckReplacedWords)
          .Field("ResumeFromLastPosition", &Spell::ResumeFromLastPosition)
          .Enumeration("UIType", {"suiDialog", "suiSilent"}, &Spell::UIType)
          .ReadOnlyText("Version", Spell::Version());
  return info;
}

}  // namespace quillbox::spelling
