// The published properties of the checker without a window.

#include "spell/checker/proof_spell_base.h"
#include "spell/checker/property_table.h"

namespace quillbox::spelling {
namespace {

using Spell = TProofSpell3Base;

// What can be asked but not set is never stored.
PropertyInfo ReadOnly(std::string name, PropertyKind kind, std::function<PropertyValue(const Spell&)> get) {
  PropertyInfo property;
  property.name = std::move(name);
  property.kind = kind;
  property.get = [get = std::move(get)](const TPersistent& object) {
    return get(static_cast<const Spell&>(object));
  };
  property.stored = [](const TPersistent&) { return false; };
  return property;
}

// A stored version is taken, and changes nothing.
PropertyInfo VersionProperty() {
  PropertyInfo version = ReadOnly("Version", PropertyKind::String, [](const Spell&) { return Spell::Version(); });
  version.set = [](TPersistent&, const PropertyValue&) {};
  return version;
}

}  // namespace

const ClassInfo& SpellSettings::Info() {
  using T = SpellSettings;
  static const std::vector<std::string> options = {
      "soLiveSpelling",  "soLiveCorrect", "soUpcase",   "soNumbers", "soHTML",  "soInternet", "soQuoted",
      "soAbbreviations", "soPrimaryOnly", "soRepeated", "soUser1",   "soUser2", "soUser3",    "soUser4"};
  static const ClassInfo info =
      ClassTable<T>("SpellSettings", TComponent::Info())
          .Add(NamedProperty<T>(
              "ConfigStorage", PropertyKind::Enumeration, {"csFile", "csRegistry", "csCallback", "csNone"},
              [](const T& settings) { return settings.GetConfigStorage(); },
              [](T& settings, unsigned number) { settings.SetConfigStorage(static_cast<TConfigStorage>(number)); }))
          .Property("ConfigID", &T::GetConfigID, &T::SetConfigID)
          .Property("ConfigFilename", &T::GetConfigFilename, &T::SetConfigFilename)
          .Property("ConfigRegistryKey", &T::GetConfigRegistryKey, &T::SetConfigRegistryKey)
          .Add(ObjectField("ConfigDictionaryDir", &T::ConfigDictionaryDir))
          .Add(SetField("ConfigAvailableOptions", &T::ConfigAvailableOptions, options))
          .Field("ConfigUserOption1", &T::ConfigUserOption1)
          .Field("ConfigUserOption2", &T::ConfigUserOption2)
          .Field("ConfigUserOption3", &T::ConfigUserOption3)
          .Field("ConfigUserOption4", &T::ConfigUserOption4)
          .Field("ConfigUseMSWordCustom", &T::ConfigUseMSWordCustom)
          .Add(ObjectField("ConfigDefaultMain", &T::ConfigDefaultMain))
          .Add(ObjectField("ConfigDefaultCustom", &T::ConfigDefaultCustom))
          .Field("ConfigDefaultActiveCustom", &T::ConfigDefaultActiveCustom)
          .Add(SetField("ConfigDefaultOptions", &T::ConfigDefaultOptions, options))
          .Field("ConfigDefaultUseMSWordCustom", &T::ConfigDefaultUseMSWordCustom)
          .Add(EnumerationField(
              "UILanguage", &T::UILanguage,
              {"ltEnglish", "ltSwedish", "ltBrPort", "ltAfrikaans", "ltGerman", "ltSpanish", "ltRussian", "ltCzech",
               "ltDutch", "ltDanish", "ltPolish", "ltNorwegianBok", "ltFrench"}));
  return info;
}

const ClassInfo& SpellDictionaries::Info() {
  using T = SpellDictionaries;
  static const ClassInfo info =
      ClassTable<T>("SpellDictionaries", SpellSettings::Info())
          .Field("SuggestionsAutoReplace", &T::SuggestionsAutoReplace)
          .Property("SuggestionsLearning", &T::GetSuggestionsLearning, &T::SetSuggestionsLearning)
          .Property("SuggestionsLearningDict", &T::GetSuggestionsLearningDict, &T::SetSuggestionsLearningDict)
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
  static const ClassInfo info = ClassTable<Spell>("TProofSpell3Base", SpellDictionaries::Info())
                                    .Add(ReadOnly("LiveSpelling", PropertyKind::Boolean, &Spell::LiveSpelling))
                                    .Add(ReadOnly("LiveCorrect", PropertyKind::Boolean, &Spell::LiveCorrect))
                                    .Property("QuoteChars", &Spell::GetQuoteChars, &Spell::SetQuoteChars)
                                    .Add(EnumerationField("EndMessage", &Spell::EndMessage,
                                                          {"emNever", "emAlways", "emExceptCancel", "emNoDialog"}))
                                    .Add(EnumerationField("EndCursorPosition", &Spell::EndCursorPosition,
                                                          {"epHome", "epOriginal", "epNoModify"}))
                                    .Field("EndMessageWordCount", &Spell::EndMessageWordCount)
                                    .Field("MaxUndo", &Spell::MaxUndo)
                                    .Field("UseExcludeWords", &Spell::UseExcludeWords)
                                    .Field("UseAutoCorrectFirst", &Spell::UseAutoCorrectFirst)
                                    .Field("RecheckReplacedWords", &Spell::RecheckReplacedWords)
                                    .Field("ResumeFromLastPosition", &Spell::ResumeFromLastPosition)
                                    .Add(EnumerationField("UIType", &Spell::UIType, {"suiDialog", "suiSilent"}))
                                    .Add(VersionProperty());
  return info;
}

}  // namespace quillbox::spelling
