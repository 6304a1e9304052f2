#include "workbench/spelling.h"

#include <algorithm>

#include "engine/memo_reader.h"
#include "platform/base/ansi.h"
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
constexpr char kMainKey[] = "Spelling dictionaries";  // of the study; empty: the one of its texts

constexpr std::pair<TSpellOption, const char*> kOptionKeys[] = {
    {soUpcase, "Ignore capitals"},
    {soNumbers, "Ignore numbers"},
    {soHTML, "Ignore markup"},
    {soQuoted, "Ignore quoted lines"},
    {soPrimaryOnly, "Suggest from main dictionaries only"},
    {soRepeated, "Prompt on repeated word"}};

// Words of the first texts, in lower case.
std::vector<std::string> SampleOfTexts(study::Study& study) {
  constexpr int kMostTexts = 200;
  constexpr size_t kEnough = 500;
  std::vector<std::string> words;
  std::optional<int> record = study.CaseFrom(1, study::Study::Step::First);
  for (int texts = 0; record && texts < kMostTexts && words.size() < kEnough;
       record = study.CaseFrom(*record, study::Study::Step::Next)) {
    for (int variable = 0; variable < std::ssize(study.Data().TextVariables()); ++variable, ++texts) {
      MemoReader reader;
      const std::string text = AnsiLowerCase(reader.Text(study.StoredCaseText(*record, variable)));
      for (auto at = text.begin(); at != text.end() && words.size() < kEnough;) {
        const auto start = std::find_if(at, text.end(), IsCharAlpha);
        at = std::find_if_not(start, text.end(), IsCharAlpha);
        if (at - start > 1) words.emplace_back(start, at);
      }
    }
  }
  return words;
}

bool IsLanguageOfSystem(int language) {
  constexpr std::pair<const char*, int> kLanguages[] = {{"de", 7}, {"en", 9}, {"es", 10}, {"fr", 12}};
  const std::string locale = LocaleName("LC_MESSAGES");
  return std::ranges::any_of(kLanguages, [&](const auto& each) {
    return locale.starts_with(each.first) && each.second == PrimaryLanguage(language);
  });
}

// The main dictionary that knows the texts, else one in the language of the system; empty when there is neither.
std::string DictionaryFor(TProofSpell3& spell, study::Study& study) {
  const std::vector<std::string> words = SampleOfTexts(study);
  std::string best;
  auto most = std::ssize(words) / 2;
  for (const std::string& file : spell.GetAvailableMainDictionaries()) {
    const std::unique_ptr<TMainDictionary> dictionary = spell.OpenMainDictionary(file);
    if (!dictionary) continue;
    const auto known =
        std::ranges::count_if(words, [&](const std::string& word) { return dictionary->WordExists(word); });
    if (known > most) best = file, most = known;
    if (best.empty() && IsLanguageOfSystem(dictionary->Language())) best = file;
  }
  return best;
}

}  // namespace

void SetUpSpelling(spelling::TProofSpell3& spell, study::Study& study) {
  ForceDirectories(JoinPath(ProgramFolder(), "Proof"));
  spell.SetConfigStorage(csNone);
  spell.ConfigDictionaryDir.Put(0, "%AppDir%\\Proof");
  spell.ConfigDictionaryDir.Add(JoinPath(ResourceFolder(), "Proof"));
  for (const auto& [option, key] : kOptionKeys) spell.ConfigAvailableOptions.Set(option, true);
  spell.ConfigDefaultOptions = {soUpcase, soNumbers, soInternet, soAbbreviations, soRepeated};
  spell.EndMessage = emNever;
  spell.SetKeepDictionariesActive(true);
  const std::string of_texts = DictionaryFor(spell, study);
  if (!of_texts.empty()) spell.ConfigDefaultMain.Put(0, of_texts);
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
