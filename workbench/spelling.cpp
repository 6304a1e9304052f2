#include "workbench/spelling.h"

#include "platform/base/files.h"

namespace quillbox::workbench {

void SetUpSpelling(spelling::TProofSpell3& spell, const EngineOptions& options) {
  using namespace spelling;
  ForceDirectories(JoinPath(ProgramFolder(), "Proof"));
  spell.SetConfigStorage(csNone);
  spell.ConfigDictionaryDir.Put(0, "%AppDir%\\Proof");
  spell.ConfigDictionaryDir.Add(JoinPath(ResourceFolder(), "Proof"));
  spell.ConfigAvailableOptions = {soUpcase, soNumbers, soHTML, soQuoted, soPrimaryOnly, soRepeated};
  spell.ConfigDefaultOptions = {soInternet, soAbbreviations, soRepeated};
  spell.EndMessage = emNever;
  spell.SetKeepDictionariesActive(true);
  const std::string of_study = options.StemmingList + ".adm";
  if (FileExists(ResourceFile("Proof\\" + of_study))) spell.ConfigDefaultMain.Put(0, of_study);
}

}  // namespace quillbox::workbench
