#include "workbench/spelling.h"

#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "workbench/settings.h"

namespace quillbox::workbench {

using namespace spelling;

namespace {

constexpr char kSection[] = "Spelling";
constexpr char kInUseKey[] = "User dictionaries", kActiveKey[] = "Active user dictionary";
constexpr char kWordListsKey[] = "Word lists", kFoldersKey[] = "Dictionary folders";
constexpr char kLeftKey[] = "Dialog left", kTopKey[] = "Dialog top";
constexpr char kMainKey[] = "Spelling dictionaries";  // of the study; empty: the one of its stemming rules

constexpr std::pair<TSpellOption, const char*> kOptionKeys[] = {
    {soUpcase, "Ignore capitals"},
    {soNumbers, "Ignore numbers"},
    {soHTML, "Ignore markup"},
    {soQuoted, "Ignore quoted lines"},
    {soPrimaryOnly, "Suggest from main dictionaries only"},
    {soRepeated, "Prompt on repeated word"}};

}  // namespace

void SetUpSpelling(spelling::TProofSpell3& spell, const EngineOptions& options) {
  ForceDirectories(JoinPath(ProgramFolder(), "Proof"));
  spell.SetConfigStorage(csNone);
  spell.ConfigDictionaryDir.Put(0, "%AppDir%\\Proof");
  spell.ConfigDictionaryDir.Add(JoinPath(ResourceFolder(), "Proof"));
  for (const auto& [option, key] : kOptionKeys) spell.ConfigAvailableOptions.Set(option, true);
  spell.ConfigDefaultOptions = {soUpcase, soNumbers, soInternet, soAbbreviations, soRepeated};
  spell.EndMessage = emNever;
  spell.SetKeepDictionariesActive(true);
  const std::string of_study = options.StemmingList + ".adm";
  if (FileExists(ResourceFile("Proof\\" + of_study))) spell.ConfigDefaultMain.Put(0, of_study);
}

SpellingChoices::Values SpellingChoices::CurrentValues() const {
  TProofConfig& config = spell_.Configuration();
  Values values = {{kInUseKey, config.GetCustomDictionaries().GetCommaText()},
                   {kActiveKey, config.GetActiveCustom()},
                   {kWordListsKey, config.GetMSWordCustomDictionaries().GetCommaText()},
                   {kFoldersKey, config.GetNewDictionaryPaths().GetCommaText()},
                   {kLeftKey, IntToStr(config.GetDialogX())},
                   {kTopKey, IntToStr(config.GetDialogY())}};
  for (const auto& [option, key] : kOptionKeys) values[key] = config.GetSpellOptions().Has(option) ? "1" : "0";
  return values;
}

void SpellingChoices::Restore() {
  stored_.clear();
  TProofConfig& config = spell_.Configuration();
  const TIniFile ini(ProgramIniPath());
  const auto read_list = [&](const char* key, TStrings& list) {
    list.SetCommaText(ini.ReadString(kSection, key, list.GetCommaText()));
  };
  config.Edit([&] {
    read_list(kInUseKey, config.GetCustomDictionaries());
    read_list(kWordListsKey, config.GetMSWordCustomDictionaries());
    read_list(kFoldersKey, config.GetNewDictionaryPaths());
    config.SetActiveCustom(ini.ReadString(kSection, kActiveKey, config.GetActiveCustom()));
    config.SetDialogX(ini.ReadInteger(kSection, kLeftKey, -1));
    config.SetDialogY(ini.ReadInteger(kSection, kTopKey, -1));
    TSpellOptions options = config.GetSpellOptions();
    for (const auto& [option, key] : kOptionKeys)
      options.Set(option, ini.ReadBool(kSection, key, options.Has(option)));
    config.SetSpellOptions(options);
    RestoreMainDictionaries();
  });
  stored_ = CurrentValues();
}

void SpellingChoices::RestoreMainDictionaries() {
  TStringList& in_use = spell_.Configuration().GetMainDictionaries();
  in_use.SetCommaText(study_.Settings().ReadString(kMainKey, ""));
  // Without any, every word would be in question.
  bool one_opens = false;
  for (int i = 0; i < in_use.GetCount() && !one_opens; ++i)
    one_opens = spell_.OpenMainDictionary(in_use[i]) != nullptr;
  if (!one_opens) in_use.Assign(spell_.ConfigDefaultMain);
  stored_main_ = in_use.GetCommaText();
}

void SpellingChoices::Store() {
  if (stored_.empty()) return;
  TIniFile ini(ProgramIniPath());
  for (const auto& [key, value] : CurrentValues())
    if (std::exchange(stored_[key], value) != value) ini.WriteString(kSection, key, value);

  const std::string main = spell_.Configuration().GetMainDictionaries().GetCommaText();
  if (std::exchange(stored_main_, main) != main)
    study_.Settings().WriteString(kMainKey, main == spell_.ConfigDefaultMain.GetCommaText() ? "" : main);
}

}  // namespace quillbox::workbench
