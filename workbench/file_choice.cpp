#include "workbench/file_choice.h"

#include <algorithm>

#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox::workbench {

std::optional<ChosenFile> ChooseFileAndKind(TSaveDialog& dialog, const std::vector<FileKind>& kinds) {
  for (const FileKind& kind : kinds)
    dialog.Filter += Format("%s%s (*%s)|*%s", {dialog.Filter.empty() ? "" : "|", kind.description,
                                               kind.extensions.front(), kind.extensions.front()});
  if (!dialog.Execute()) return std::nullopt;

  for (size_t kind = 0; kind < kinds.size(); ++kind)
    for (const std::string& extension : kinds[kind].extensions)
      if (AnsiSameText(ExtractFileExt(dialog.FileName), extension)) return ChosenFile{dialog.FileName, kind};
  const size_t kind = std::clamp<int>(dialog.FilterIndex, 1, kinds.size()) - 1;
  const ChosenFile file{dialog.FileName + kinds[kind].extensions.front(), kind};
  if (FileExists(file.name) &&
      !ConfirmYesNo(Format("\"%s\" exists already. Do you want to replace it?", {ExtractFileName(file.name)})))
    return std::nullopt;
  return file;
}

}  // namespace quillbox::workbench
