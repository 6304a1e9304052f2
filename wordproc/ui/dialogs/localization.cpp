#include "wordproc/ui/dialogs/localization.h"

#include "platform/base/files.h"
#include "wordproc/document/defs/messages.h"
#include "wordproc/ui/base/context.h"
#include "wordproc/ui/toolbar/action_texts.h"

namespace quillbox::wp {
namespace {

void LoadAllTexts() {
  WPLoadActionTexts();
  const auto& load = WPLocalization().WPLocalizeLoadString;
  if (!load) return;
  WPImportMessages([&load](const std::string& key) -> std::optional<std::string> {
    std::string text;
    if (!load(key, text)) return std::nullopt;
    return text;
  });
}

void SaveAllTexts() {
  WPSaveActionTexts();
  if (const auto& save = WPLocalization().WPLocalizeSaveString) WPExportMessages(save);
}

}  // namespace

Localization BuiltInLocalization() {
  Localization localization;
  localization.WPLocalizeLoadAll = LoadAllTexts;
  localization.WPLocalizeSaveAll = SaveAllTexts;
  localization.LoadFolder = localization.SaveFolder = ProgramFolder();
  return localization;
}

Localization& WPLocalization() { return WPContext().Localize; }

std::string TWPLocalizeForm::GetLocalizeName() const {
  const std::string& name = LocalizeName.empty() ? GetName() : LocalizeName;
  return LocalizePrefix.empty() ? name : LocalizePrefix + "/" + name;
}

void TWPLocalizeForm::LoadLocalization() {
  if (const auto& load = WPLocalization().WPLocalizeLoadForm) load(GetLocalizeName(), *this, true, true, true);
}

void TWPLocalizeForm::SaveLocalization() {
  if (const auto& save = WPLocalization().WPLocalizeSaveForm) save(GetLocalizeName(), *this, true, true, true);
}

void TWPLocalizeForm::FormCreated() {
  if (WPLocalization().WPLocalizeFormsOnCreate && !NoLoad) LoadLocalization();
}

void TWPLocalizeForm::BeforeDestruction() {
  if (WPLocalization().WPLocalizeFormsOnDestroy && !NoSave) SaveLocalization();
  TForm::BeforeDestruction();
}

}  // namespace quillbox::wp
